import { html, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { boleanos } from '../shell/listas.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado, seccion, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { tiempo } from '../shell/tiempo.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { campoDe, type NombreCampo, secciones, type Valores } from './activos.campos.ts';
import type { Componente, Custodia, FilaActivo, Listas } from './activos.datos.ts';

export const filaListado = ({ codigo, nombre, modelo, sucursal }: FilaActivo): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', codigo)} ${renglon('Nombre', html`<strong>${nombre}</strong>`)} ${renglon('Modelo', modelo)}
      ${renglon('Sucursal', sucursal)}
    </dl>
  </div>
`;

export const filaIndice = ({ nombre }: FilaActivo): TemplateResult => html`
  <div class="ficha nombre"><div class="datos">${nombre}</div></div>
`;

export const filaMiniatura = ({ codigo, nombre }: FilaActivo): TemplateResult => html`
  <div class="ficha">
    ${celdaMiniatura('ACTV', codigo, 'grande')}
    <div class="datos"><strong>${codigo}</strong><p><b>${nombre}</b></p></div>
  </div>
`;

/** The asset on show, as far as the server has told it. */
export interface Activo {
  codigo: string;
  pestana: number;
  /** Everything was asked for, and has come or won't. */
  leido: boolean;
  /** `null` when the company has no such asset. */
  valores?: Valores | null;
  /** What its codes stand for. */
  nombres: Listas;
  componentes?: Componente[];
  custodias?: Custodia[];
  /** The photo in base64 once it has come, empty without one. */
  foto: Promise<string>;
}

interface Acciones {
  volver(): void;
  reintentar(): void;
  elegir(pestana: number): void;
  editar?: (() => void) | undefined;
}

/** The name of a code; the code itself as long as nobody knows it. */
export function nombreCodigo(valores: Valores, nombres: Listas, nombre: NombreCampo): string {
  const codigo = valores[nombre];
  const { lista } = campoDe(nombre);
  return (lista && nombres[lista]?.find(([otro]) => otro === codigo)?.[1]) || codigo;
}

function valorVisible(valores: Valores, nombres: Listas, nombre: NombreCampo): string {
  if (nombre === 'estatus') return boleanos(valores.estatus);
  const { lista } = campoDe(nombre);
  if (lista && !valores[nombre]) return nombre === 'suc' ? '' : 'Ninguno';
  return nombreCodigo(valores, nombres, nombre);
}

const fichaActivo = (codigo: string, valores: Valores, nombres: Listas) =>
  secciones.map(([titulo, unos], n) =>
    seccion(
      titulo,
      html`${n ? '' : dato('Código Activo', codigo, 'activos_detalles_codigo')}
      ${unos.map((uno) =>
        dato(
          uno === 'obser' ? '' : campoDe(uno).etiqueta,
          valorVisible(valores, nombres, uno),
          `activos_detalles_${uno}`,
        ),
      )}`,
    ),
  );

export const tarjetasComponentes = (componentes: Componente[]): TemplateResult =>
  tarjetas(
    componentes.map(
      (uno) => html`<dl class="tarjeta">
        ${dato('Fecha', uno.fecha)} ${dato('Marca', uno.marca)} ${dato('Modelo', uno.modelo)}
        ${dato('N° Serie', uno.serie)} ${dato('Cantidad', cifra(uno.cantidad))}
        ${dato('Descripción', uno.descripcion)}
      </dl>`,
    ),
  );

const cuando = (fecha: string, hora: number) =>
  `${fecha} ${Number.isNaN(hora) ? '' : tiempo.hora(hora)}`.trim();

export const tarjetasCustodias = (custodias: Custodia[]): TemplateResult =>
  tarjetas(
    custodias.map(
      (una) => html`<div class="tarjeta">
        ${seccion(
          'Entrega',
          html`${dato('Fecha', cuando(una.fecha, una.hora))} ${dato('Referencia', una.referencia)}
          ${dato('Nombre', una.nombre)} ${dato('Responsable', una.responsable)}
          ${dato('Observación', una.observacion)}`,
        )}
        ${seccion(
          'Recepción',
          html`${dato('Fecha', cuando(una.fechaRecepcion, una.horaRecepcion))}
          ${dato('Referencia', una.referenciaRecepcion)} ${dato('Nombre', una.nombreRecepcion)}
          ${dato('Responsable', una.responsableRecepcion)} ${dato('Observación', una.observacionRecepcion)}`,
        )}
      </div>`,
    ),
  );

export function vistaActivo(uno: Activo, { editar, reintentar, volver, elegir }: Acciones): TemplateResult {
  const { codigo, valores, nombres, componentes, custodias, leido } = uno;
  const pendiente = () => noCargado(leido, reintentar);
  const ficha = valores === null ? vacia('Sin registros') : pendiente();
  return vistaDetalle({
    id: 'activos_detalles',
    idTitulo: 'activos_detalles_titulo',
    titulo: valores?.nombre || codigo,
    volver,
    controles:
      editar &&
      html`<button id="activo_edit" class="simple" aria-label="Editar" ?hidden=${!valores} @click=${editar}>
        ${icono(Pencil)}
      </button>`,
    ids: { contenido: 'activos_contenido', pagina: 'activos_pestana', boton: 'activos_tab' },
    pestana: uno.pestana,
    alElegir: elegir,
    pestanas: [
      [
        'Activo',
        html`${retrato('Imagen', 'activos_detalles_imagen')}
          <div class="secciones">${valores ? fichaActivo(codigo, valores, nombres) : ficha}</div>`,
      ],
      [
        'Componentes',
        html`<div id="activos_detalles_componentes">${componentes ? tarjetasComponentes(componentes) : pendiente()}</div>`,
      ],
      [
        'Responsables',
        html`<div id="activos_detalles_responsables">${custodias ? tarjetasCustodias(custodias) : pendiente()}</div>`,
      ],
    ],
  });
}
