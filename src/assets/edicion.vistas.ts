import { html, type TemplateResult } from 'lit-html';
import { Camera, Plus, ScanLine } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { hayLectorCamara } from '../shell/lector.ts';
import { boleanos } from '../shell/listas.ts';
import { apartado, noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import type { Editado, FotoEditada } from '../shell/record/edicion.reglas.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar, conPropia, type Opcion } from '../shell/record/formulario.ts';
import { fotoEditable } from '../shell/record/fotoeditable.ts';
import { dato, mensajeLista } from '../shell/vistas.ts';
import {
  campoDe,
  categorias,
  type NombreCampo,
  secciones,
  sucursales,
  type Valores,
} from './activos.campos.ts';
import type { Componente, Custodia, Listas } from './activos.datos.ts';
import { nombreCodigo, tarjetasComponentes, tarjetasCustodias } from './activos.vistas.ts';

export interface Edicion extends Valores, Editado<Valores>, FotoEditada {
  /** The key of every write. */
  codigo: string;
  /** What the stored codes stand for. */
  nombres: Listas;
  /** What the fields offer, once it was asked for. */
  listas?: Listas;
  componentes?: Componente[] | undefined;
  custodias?: Custodia[] | undefined;
  /** Both have come, or won't. */
  leido: boolean;
  pestana: number;
  /** The barcode comes from a scan. */
  escaneado: boolean;
}

interface Acciones {
  volver(): void;
  elegir(pestana: number): void;
  escribir(nombre: NombreCampo, valor: string): void;
  guardar(): void;
  nuevaFoto(): void;
  cancelarFoto(): void;
  escanear(): void;
  cargarListas(): void;
  agregarComponente(): void;
  agregarCustodia(): void;
  reintentar(): void;
}

const ninguno: Opcion = ['', 'Ninguno'];

function campoEditable(uno: Edicion, nombre: NombreCampo, escribir: Acciones['escribir']): TemplateResult {
  const { listas, nombres } = uno;
  const { etiqueta, lista } = campoDe(nombre);
  const valor = uno[nombre];
  const guardado = uno.guardado[nombre];
  const comun = {
    id: `activos_edicion_${nombre}`,
    etiqueta,
    escribir: (nuevo: string) => escribir(nombre, nuevo),
  };
  if (nombre === 'estatus')
    return editable({
      ...comun,
      forma: 'bandera',
      valor: valor === 'true',
      guardado: guardado === 'true',
      nota: boleanos(valor),
      escribir: (nuevo) => escribir(nombre, String(nuevo)),
    });
  if (!lista)
    return editable({
      ...comun,
      forma: nombre === 'obser' ? 'parrafo' : 'linea',
      bajoTitulo: nombre === 'obser',
      valor,
      guardado: nombre === 'barras' && uno.escaneado ? undefined : guardado,
    });
  const leidas = listas?.[lista];
  const todas = [...(lista === sucursales ? [] : [ninguno]), ...(leidas ?? [])];
  return editable({
    ...comun,
    forma: 'lista',
    valor,
    guardado,
    bloqueado: !leidas,
    opciones: conPropia(todas, guardado, nombreCodigo(uno.guardado, nombres, nombre)),
  });
}

const formulario = (uno: Edicion, { escribir }: Acciones) =>
  secciones.map(([titulo, nombres], n) =>
    apartado(
      titulo,
      html`${n ? '' : html`<dl class="datos-registro">${dato('Código Activo', uno.codigo)}</dl>`}
      <div class="datos-registro">${nombres.map((nombre) => campoEditable(uno, nombre, escribir))}</div>`,
    ),
  );

const faltanListas = ({ listas }: Edicion) =>
  listas && ([...categorias, sucursales] as const).some((categoria) => !listas[categoria]);

const boton = (id: string, nombre: string, dibujo: typeof Plus, hacer: () => void) =>
  html`<button id=${id} class="simple" aria-label=${nombre} @click=${hacer}>${icono(dibujo)}</button>`;

export function vistaEdicion(uno: Edicion, a: Acciones): TemplateResult {
  const { componentes, custodias } = uno;
  return vistaDetalle({
    id: 'activos_edicion',
    idTitulo: 'activos_edicion_titulo',
    titulo: uno.guardado.nombre || uno.codigo,
    volver: a.volver,
    controles: html`
      ${boton('nueva_foto', 'Nueva foto', Camera, a.nuevaFoto)}
      ${hayLectorCamara ? boton('bar_code', 'Escanear código de barras', ScanLine, a.escanear) : ''}
    `,
    pie: [
      barraEnviar('Guardar', a.guardar),
      barraEnviar('Agregar componente', a.agregarComponente, Plus),
      barraEnviar('Agregar responsable', a.agregarCustodia, Plus),
    ][uno.pestana],
    ids: {
      contenido: 'activos_edicion_contenido',
      pagina: 'activos_edicion_p',
      boton: 'activos_edicion_tab',
    },
    pestana: uno.pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        'Activo',
        html`${fotoEditable('Imagen', uno, { cambiarImagen: a.nuevaFoto, cancelarImagen: a.cancelarFoto })}
          ${faltanListas(uno) ? mensajeLista('No se pudieron cargar las listas', a.cargarListas) : ''}
          <div class="secciones">${formulario(uno, a)}</div>`,
      ],
      [
        'Componentes',
        html`${componentes ? tarjetasComponentes(componentes) : noCargado(uno.leido, a.reintentar)}`,
      ],
      [
        'Responsables',
        html`${custodias ? tarjetasCustodias(custodias) : noCargado(uno.leido, a.reintentar)}`,
      ],
    ],
  });
}
