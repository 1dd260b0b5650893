import { html, nothing, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { cifra, divisas } from '../shell/numeros.ts';
import { apartado, noCargado, seccion, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar, conPropia, type Opcion } from '../shell/record/formulario.ts';
import { dato, vacia } from '../shell/vistas.ts';
import type { Cambios, Componente, Escrita, Listas, Orden, Producto } from './ordenes.datos.ts';
import { estatus, nombreDe } from './ordenes.reglas.ts';

/** The order on show, as far as the server has told it. */
export interface OrdenAbierta {
  id: number;
  /** The product of the line that it was opened from. */
  codigo: string;
  /** It may be changed here. */
  edicion: boolean;
  pestana: number;
  /** The fields of the page in sight can be written in. */
  editando: boolean;
  /** The order was asked for, and has come or won't. */
  leido: boolean;
  /** `null` when it isn't open any more. */
  orden?: Orden | null;
  listas?: Listas | undefined;
  producto?: Producto | undefined;
  /** `null` when they didn't come. */
  componentes?: Componente[] | null | undefined;
  /** What was written or chosen and isn't stored. */
  escrito: Cambios;
  /** Choices that didn't leave, or nobody knows so. They wait until their user says whether they still hold. */
  dejado: Cambios;
}

interface Acciones {
  volver(): void;
  reintentar(): void;
  elegir(pestana: number): void;
  editar(): void;
  grabar(): void;
  escribir(campo: Escrita, valor: string): void;
  /** Stores a choice at once. */
  cambiar(campo: Escrita, valor: string): void;
}

type Campo = [campo: Escrita, etiqueta: string, id: string, idEdicion: string];

const elegidos: Campo[] = [
  ['tipo', 'Tipo de orden', 'tipo_orden', 'tipo_orden_edicion'],
  ['prioridad', 'Prioridad', 'prioridad', 'prioridad_edicion'],
  ['estatus', 'Estatus', 'estatus', 'estatus_edicion'],
];

const documento: Campo[] = [
  ['documento', 'Documento', 'doc_num', 'doc_num_edicion'],
  ['lote', 'Lote', 'lone_num', 'lone_num_edicion'],
];

const memos: Campo[] = [
  ['memoGeneral', 'General', 'memogeneral', 'memogeneral1'],
  ['memoBodega', 'Bodega', 'memobodega', 'memobodega1'],
  ['memoResponsable', 'Responsable', 'memoresponsable', 'memoresponsable1'],
  ['memoAvance', 'Avance', 'memoavance', 'memoavance1'],
];

/** Stored as soon as they are chosen. */
export const elecciones = elegidos.map(([campo]) => campo);

/** The texts that one button stores together. */
export const textosDocumento = documento.map(([campo]) => campo);
export const textosMemos = memos.map(([campo]) => campo);

function opcionesDe(listas: Listas | undefined, campo: Escrita): Opcion[] | undefined {
  if (campo === 'estatus') return estatus;
  if (campo === 'tipo') return listas?.tipos;
  return listas?.prioridades.map(({ codigo, nombre }) => [codigo, nombre]);
}

const sinCodigo = (campo: Escrita) => (campo === 'prioridad' ? 'Ninguna' : 'Ninguno');

/** Asks whether choices hold that the order doesn't have. */
export const preguntaDejado = ({ listas, dejado }: OrdenAbierta, orden: Orden): TemplateResult => {
  const nombre = (campo: Escrita, codigo = '') =>
    nombreDe(opcionesDe(listas, campo), codigo, sinCodigo(campo));
  return html`<p>Quedó sin guardar:</p>
    <ul>
      ${elegidos
        .filter(([campo]) => dejado[campo] !== undefined)
        .map(
          ([campo, etiqueta]) =>
            html`<li>${etiqueta}: ${nombre(campo, dejado[campo])}. Ahora tiene: ${nombre(campo, orden[campo])}.</li>`,
        )}
    </ul>
    <div class="botones"><button value="descartar">Descartar</button><button value="guardar" autofocus>Guardar</button></div>`;
};

/** The fields of a group: as values, or to be written in. */
function grupo(
  { editando, escrito, listas }: OrdenAbierta,
  orden: Orden,
  campos: Campo[],
  { escribir, cambiar }: Acciones,
): unknown[] {
  return campos.map(([campo, etiqueta, id, idEdicion]) => {
    const esLista = elegidos === campos;
    const opciones = esLista ? opcionesDe(listas, campo) : undefined;
    const guardado = orden[campo];
    if (!editando)
      return dato(etiqueta, esLista ? nombreDe(opciones, guardado, sinCodigo(campo)) : guardado, id);
    const comun = { id: idEdicion, etiqueta, guardado, valor: escrito[campo] ?? guardado };
    return esLista
      ? editable({
          ...comun,
          forma: 'lista',
          opciones: conPropia(opciones ?? [], guardado),
          marcador: sinCodigo(campo),
          bloqueado: !opciones,
          escribir: (valor) => cambiar(campo, valor),
        })
      : editable({
          ...comun,
          forma: campos === memos ? 'parrafo' : 'linea',
          escribir: (valor: string) => escribir(campo, valor),
        });
  });
}

const conCampos = ({ editando }: OrdenAbierta, id: string, titulo: string, campos: unknown) =>
  editando
    ? apartado(titulo, html`<div id=${id} class="datos-registro">${campos}</div>`)
    : seccion(titulo, campos);

const general = (una: OrdenAbierta, orden: Orden, a: Acciones): TemplateResult => html`
  ${conCampos(
    una,
    'ordenes_edicion',
    'Orden',
    html`${grupo(una, orden, elegidos, a)} ${grupo(una, orden, documento, a)}`,
  )}
  ${seccion(
    'Pedido',
    html`${dato('Número', cifra(orden.id), 'num_orden')} ${dato('Cliente', orden.cliente, 'cliente')}
    ${dato('Tipo de pedido', 'Ninguno', 'tipo_pedido')}
    ${dato('Ref. producción', orden.referenciaProduccion, 'ref_prod')}
    ${dato('Observación', orden.observacion, 'observaciones')}
    ${dato('Referencia', orden.referencia, 'referencia')}`,
  )}
  ${seccion(
    'Producto',
    html`${dato('Código', orden.codigo, 'cod_producto')} ${dato('Nombre', orden.producto, 'nombre_prod')}
    ${dato('Unidad', una.producto?.um, 'um')} ${dato('Tipo', una.producto?.tipo, 'tipo_uso')}
    ${dato('Categoría', una.producto?.categoria, 'categoria')}`,
  )}
  ${seccion(
    'Unidades',
    html`${dato('A elaborar', divisas(orden.elaborar), 'elaborar')}
    ${dato('Elaboradas', divisas(orden.elaboradas), 'elaboradas_reg')}
    ${dato('Por elaborar', divisas(orden.porElaborar), 'pendientes_elab')}
    ${dato('Entregadas', divisas(orden.entregadas), 'entregadas')}
    ${dato('Por entregar', divisas(orden.porEntregar), 'pendientes_entre')}
    ${dato('Caja inicial', divisas(orden.cajaInicial), 'caja_inicial')}
    ${dato('Unidad de control', cifra(orden.unidadControl), 'unidad_control')}`,
  )}
  ${seccion(
    'Fechas',
    html`${una.edicion ? dato('Ingreso', orden.ingreso, 'fecha_ingreso') : nothing}
    ${dato('Requerida', orden.requerida, 'fecha_requerida')}
    ${dato('Entrega al cliente', orden.entregaCliente, 'fecha_cliente')}
    ${dato('Inicio previsto', orden.inicioPrevisto, 'fecha_programa')} ${dato('Fin probable', orden.finProbable)}
    ${dato('Entrega estimada', orden.entregaEstimada, 'fecha_prog')}
    ${dato('Tiempo ejecución', cifra(orden.tiempoEjecucion), 'tiempo_eje')}
    ${dato('Inicio real', orden.inicioReal, 'fecha_real')} ${dato('Fin del proceso', orden.fin, 'fecha_fin')}
    ${dato('Cierre', orden.cierre, 'fecha_cierre')}`,
  )}
`;

const tarjetaComponente = ({ codigo, nombre, um, disponible, receta }: Componente) => html`
  <dl class="tarjeta">
    ${dato('Código', codigo)} ${dato('Nombre', nombre)} ${dato('UM', um)}
    ${dato('Disponible', cifra(disponible))} ${dato('Receta', cifra(receta))}
  </dl>
`;

const observaciones = (una: OrdenAbierta, orden: Orden, a: Acciones) => html`
  ${seccion(
    'Pedido',
    html`${dato('Observación', orden.observacion, 'obser_pedidos_produc')}
    ${dato('Referencia', orden.referencia, 'refe_pedidos_produc')}`,
  )}
  ${conCampos(una, 'edit_memo_2', 'Memos', grupo(una, orden, memos, a))}
`;

/** The page in sight can be written in. */
const escribible = ({ edicion, orden, pestana }: OrdenAbierta) => edicion && orden && pestana !== 1;

export function vistaOrden(una: OrdenAbierta, a: Acciones): TemplateResult {
  const { orden, leido, componentes } = una;
  const con = (dibujar: (orden: Orden) => unknown) =>
    orden ? dibujar(orden) : orden === null ? vacia('Sin registros') : noCargado(leido, a.reintentar);
  return vistaDetalle({
    id: 'ordenes_detalles',
    idTitulo: 'ordenes_detalles_titulo',
    titulo: orden?.producto ?? '',
    volver: a.volver,
    controles:
      escribible(una) && !una.editando
        ? html`<button class="simple" aria-label="Editar" @click=${a.editar}>${icono(Pencil)}</button>`
        : nothing,
    pie: escribible(una) && una.editando ? barraEnviar('Guardar', a.grabar) : nothing,
    ids: { contenido: 'ordenes_contenido', pagina: 'ordenes_pestana', boton: 'ordenes_tab' },
    pestana: una.pestana,
    alElegir: a.elegir,
    pestanas: [
      ['General', html`<div class="secciones">${con((orden) => general(una, orden, a))}</div>`],
      [
        'Componentes',
        html`<div id="g_componentes">
          ${con(() => (componentes ? tarjetas(componentes.map(tarjetaComponente)) : noCargado(componentes === null, a.reintentar)))}
        </div>`,
      ],
      ['Memos', html`${con((orden) => observaciones(una, orden, a))}`],
    ],
  });
}
