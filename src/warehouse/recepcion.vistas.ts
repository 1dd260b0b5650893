import './recepcion.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Calculator, Eraser, PackageCheck, ScanSearch, Search } from 'lucide';
import { sinCambios, tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import { codigoLegible } from '../shell/gs1.ts';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { cifra, toFixedDown } from '../shell/numeros.ts';
import { noCargado, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar, type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato, vacia } from '../shell/vistas.ts';
import type { ConLecturas } from './lecturas.ts';
import type { Cabecera, Documento } from './recepcion.datos.ts';
import type { Cuenta, Linea } from './recepcion.reglas.ts';

/** A document that goods are being received against. What the server hasn't told yet is missing. */
export interface Recepcion extends ConFaltas, ConLecturas {
  documento: Documento;
  lineas?: Linea[] | undefined;
  /** What the server proposed to receive of each. */
  propuesto?: readonly number[] | undefined;
  seriales: Cuenta['seriales'];
  cabecera?: Cabecera | undefined;
  bodegas?: Opcion[] | undefined;
  supervisores?: Opcion[] | undefined;
  calificadores?: Opcion[] | undefined;
  moneda: string;
  importacion: string;
  pestana: number;
  /** All of it has come, or won't. */
  leido: boolean;
  fecha: string;
  /** The time when it was opened. */
  abierta: string;
  /** What the user says of the reception. */
  hora: string;
  bodega: string;
  supervisor: string;
  calificador: string;
  memo: string;
  embarcacion: string;
  procedencia: string;
  externo: string;
  transporte: string;
  /** The code that was read last, and the lines that it was counted on. */
  codigo: string;
  leidas: readonly number[];
  enviando: boolean;
  /** When it was sent and no answer came, and what was in it. */
  enviado: string;
  salio?: Linea[] | undefined;
}

interface Acciones {
  atras(): void;
  reintentar(): void;
  tabs(pestana: number): void;
  cantidades(linea: number): void;
  vaciar(linea: number): void;
  datos_lotes(linea: number): void;
  producto_detalle(codigo: string): void;
  parseCodBarras(): void;
  confirmar(): void;
}

export const filaDocumento = ({
  codigo,
  proveedor,
  numero,
  fecha,
  esOrden,
}: Documento): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('Código', codigo)} ${renglon('Proveedor', html`<strong>${proveedor}</strong>`)}
      ${renglon(esOrden ? 'O. Compra' : 'Factura', html`<strong>${numero}</strong>`)} ${renglon('Fecha', fecha)}
    </dl>
  </div>
`;

/** Whether there is enough to have the server receive goods. They can be counted before. */
export const completa = ({ cabecera, lineas, bodegas }: Recepcion): boolean =>
  Boolean(cabecera && lineas && bodegas);

/** Who is the only one needs no choosing. */
export const elUnico = ([unico, otro]: Opcion[]): string => (otro ? '' : (unico?.[0] ?? ''));

/** Whether the user has counted, typed or chosen something. */
export const hayCambios = (uno: Recepcion): boolean => {
  const { lineas = [], propuesto, porContar, bodegas = [], supervisores = [], calificadores = [] } = uno;
  return (
    porContar.length > 0 ||
    [uno.memo, uno.embarcacion, uno.procedencia, uno.externo, uno.transporte].some(Boolean) ||
    uno.hora !== uno.abierta ||
    uno.bodega !== (bodegas[0]?.[0] ?? '') ||
    uno.supervisor !== elUnico(supervisores) ||
    uno.calificador !== elUnico(calificadores) ||
    lineas.some(({ recibir }, n) => recibir !== propuesto?.[n])
  );
};

export function vistaRecepcion(una: Abierta<Recepcion>, a: Acciones): TemplateResult {
  const { documento, lineas, pestana, leido } = una.estado;
  return vistaDetalle({
    id: 'modrecep_detal',
    idTitulo: 'modtitulo',
    titulo: documento.esOrden ? `Orden Compra # ${documento.numero}` : `Factura No. ${documento.numero}`,
    volver: a.atras,
    ids: { contenido: 'modrecep_merca', pagina: 'modclipesta', boton: 'modcont' },
    pestana,
    alElegir: a.tabs,
    pestanas: [
      ['Documento', completa(una.estado) ? encabezado(una) : noCargado(leido, a.reintentar)],
      ['Productos', lineas ? productos(una.estado, a) : noCargado(leido, a.reintentar)],
    ],
  });
}

function encabezado(una: Abierta<Recepcion>): TemplateResult {
  const { documento, cabecera, moneda, importacion } = una.estado;
  const { esOrden } = documento;
  if (!cabecera) return html``;
  const { codigo, proveedor, ciudad, estado, pais, memo, fiscal } = cabecera;
  return html`
    ${seccion(
      html`<span id="info_fact">${esOrden ? 'Info Orden Compra' : 'Info Factura'}</span>`,
      html`${dato('Código', codigo, 'fact_codigo_prov')} ${dato('Proveedor', proveedor, 'fact_prov')}
        ${dato('Lugar', `${ciudad} / ${estado} / ${pais}`, 'fact_pais')}
        ${dato('Fecha', cabecera.fecha, 'fech_fact')} ${dato('Moneda', moneda, 'fact_moneda')}
        ${esOrden ? dato('RFC', fiscal, 'ord_comp_rfc') : nothing}
        ${dato('Memo', memo, esOrden ? 'ord_comp_memo' : 'fact_memo')}
        ${importacion ? dato('Importación', importacion, 'info_ord_compra') : nothing}`,
    )}
    <h2 class="titulo-seccion">Recepción</h2>
    ${formulario(una)}
  `;
}

const ninguno: Opcion = ['', 'Ninguno'];

function formulario(una: Abierta<Recepcion>): TemplateResult {
  const { documento, fecha, bodegas, supervisores = [], calificadores = [] } = una.estado;
  const { esOrden } = documento;
  /** Its mark outlives the writing. */
  const fijo = (nombre: 'memo' | 'embarcacion' | 'procedencia' | 'transporte', id: string) => ({
    ...ligado(una, nombre),
    id,
    escribir: (valor: string) => una.poner({ [nombre]: valor }),
  });
  return html`
    <div class="formulario marcas-fijas recepcion">
      ${campo({ ...ligado(una, 'bodega'), id: 'pn_almacen', forma: 'lista', etiqueta: 'Almacén', opciones: bodegas })}
      ${campo({
        ...fijo('memo', esOrden ? 'memo_ord_compra' : 'fact_memo_recep'),
        forma: 'parrafo',
        etiqueta: 'Memo de recepción',
      })}
      ${campo({ ...fijo('embarcacion', 'pn_nomb_embarcacion'), etiqueta: 'Nombre de embarcación' })}
      ${campo({ ...fijo('procedencia', 'pn_procedencia'), etiqueta: 'Procedencia' })}
      ${campo({ ...fijo('transporte', 'pn_transporte'), etiqueta: 'Transporte / chofer' })}
      ${campo({ ...ligado(una, 'externo'), id: 'pn_doc_externo', etiqueta: 'Documento externo' })}
      <div class="pareja">
        ${campo({
          ...ligado(una, 'supervisor'),
          id: 'fact_supervisor',
          forma: 'lista',
          etiqueta: 'Supervisor',
          opciones: [ninguno, ...supervisores],
        })}
        ${campo({
          ...ligado(una, 'calificador'),
          id: 'fact_calificador',
          forma: 'lista',
          etiqueta: 'Calificador',
          opciones: [ninguno, ...calificadores],
        })}
      </div>
      <div class="pareja">
        ${campo({
          id: esOrden ? 'fecha_ord_compra' : 'fecha_factura',
          etiqueta: 'Fecha de recepción',
          valor: fecha,
          bloqueado: true,
          escribir() {},
        })}
        ${campo({
          ...ligado(una, 'hora'),
          id: esOrden ? 'hora_rod_comp' : 'hora_Factura',
          forma: 'hora',
          etiqueta: 'Hora',
        })}
      </div>
    </div>
  `;
}

function productos({ lineas = [], leidas, codigo }: Recepcion, a: Acciones): TemplateResult {
  return html`
    ${
      codigo
        ? html`<button class="secundario ultimo-codigo" @click=${a.parseCodBarras}>
            <span><small>Último código</small><output id="caja_det_cod_barras">${codigoLegible(codigo)}</output></span>
            ${icono(ScanSearch)}
          </button>`
        : nothing
    }
    <div id="recep_merca_prod" class="tarjetas-linea">
      ${lineas.length ? lineas.map((linea, n) => sinCambios(linea, leidas.includes(n), (leida) => producto(linea, n, leida, a))) : vacia('Sin registros')}
    </div>
    ${barraEnviar('Recibir mercadería', a.confirmar, PackageCheck)}
  `;
}

function producto(linea: Linea, n: number, leida: boolean, a: Acciones): TemplateResult {
  const { codigo, nombre, unidad, cantidad, pendiente, recibir, porLotes } = linea;
  const teclear = () => a.cantidades(n);
  return tarjeta({
    codigo,
    nombre,
    leida,
    datos: html`<p>Unidad de medida: ${unidad}</p>
      <p>Cantidad: ${cifra(cantidad)}</p>
      ${leida && porLotes ? html`<p class="por-lotes">Recepcionar: ${toFixedDown(recibir, 2)}</p>` : nothing}`,
    cuentas: [
      { rotulo: 'Pendiente:', valor: cifra(pendiente) },
      porLotes
        ? { rotulo: 'Lotes', valor: html`<span class="por-lotes">L</span>`, alTocar: () => a.datos_lotes(n) }
        : { rotulo: 'Recepcionar:', valor: toFixedDown(recibir, 2), alTocar: teclear },
    ],
    opciones: [
      { nombre: 'Cantidad', icono: Calculator, alTocar: teclear },
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
      { nombre: 'Borrar cantidad', icono: Eraser, alTocar: () => a.vaciar(n) },
    ],
  });
}
