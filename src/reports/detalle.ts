import { html, type TemplateResult } from 'lit-html';
import { CircleCheck } from 'lucide';
import { type Catalogo, leerCatalogoPropio } from '../expenses/catalogo.datos.ts';
import {
  type AccionesRegistro,
  type DescripcionDetalle,
  leerUsuario,
  nombreCompleto,
  type Registro,
  unica,
} from '../expenses/detalle.ts';
import { type Gasto, gastosDe } from '../expenses/gastos.datos.ts';
import { leerPresupuesto, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { crearRegistros } from '../expenses/registros.ts';
import { anexos, registrado, tarjeta, tarjetaConFoto } from '../expenses/registros.vistas.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { type Aspecto, enIndice, enListado, enMiniaturas } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { importe } from '../shell/numeros.ts';
import { noCargado, seccion } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { filaTotal, gastosReunidos } from './registros.vistas.ts';

/** What the detail of a report or budget shows; `null` for what the server doesn't have. */
export interface DatosRegistro {
  registro: Presupuesto | null;
  gastos: Gasto[];
  usuario: DetalleUsuario | null;
  catalogo: Catalogo;
}

export const leerDatosRegistro = {
  registro: (codigo: string) => unica(leerPresupuesto(codigo)),
  gastos: gastosDe,
  usuario: leerUsuario,
  catalogo: () => leerCatalogoPropio(),
};

/** No service settles a record, so nobody may believe that it was done. */
async function confir_liq(codigo: string): Promise<void> {
  if (await confirmar(`¿Está seguro de que desea liquidar el Informe ${codigo}?`, 'OK', 'Cancelar'))
    await alerta(`${codigo} no se puede liquidar desde aquí. No cambió nada.`);
}

const botonLiquidar = ({
  estado: { codigo, datos },
}: Abierta<Registro<DatosRegistro>>): TemplateResult => html`
  <button class="simple" aria-label="Liquidar" ?hidden=${!datos.registro} @click=${() => confir_liq(codigo)}>
    ${icono(CircleCheck)}
  </button>
`;

const lineaIndice = (texto: string) =>
  html`<div class="ficha nombre"><div class="datos">${texto}</div></div>`;

/** The looks of a list of reports or budgets: by what they are named and filed, and the day beside their picture. */
const aspectosRegistro = (
  etiqueta: string,
  nombre: (registro: Presupuesto) => string,
  dia: (registro: Presupuesto) => string,
): Aspecto<Presupuesto>[] => [
  enListado(({ codigo, fecha, valor }) =>
    tarjeta(html`
      ${renglon(etiqueta, codigo)} ${renglon('Fecha Registro', fecha)}
      ${renglon('Valor', html`<strong>${importe(valor)}</strong>`)} ${registrado}
    `),
  ),
  enIndice((registro) => lineaIndice(nombre(registro))),
  enMiniaturas((registro) =>
    tarjetaConFoto(registro.codigo, registro.codigo, dia(registro), importe(registro.valor)),
  ),
];

/** Whose record it is, and its days. `conIds` gives each value its element id. */
export function datosComunes(
  etiqueta: string,
  { codigo, fecha, desde, hasta }: Presupuesto,
  usuario: DetalleUsuario | null | undefined,
  conIds = false,
): TemplateResult {
  const id = (nombre: string) => (conIds ? nombre : undefined);
  return html`
    ${dato(etiqueta, codigo, id('cod_pres'))} ${dato('Nombre', nombreCompleto(usuario), id('nombre'))}
    ${dato('Departamento', usuario?.departamento, id('departamento'))}
    ${dato('Fecha Registro', fecha, id('fecha_reg'))} ${dato('Fecha Desde', desde, id('fecha_desde'))}
    ${dato('Fecha Hasta', hasta, id('fecha_hasta'))}
  `;
}

/** The record's own lines, or why there are none. */
export const conRegistro = (
  { datos: { registro }, leido }: Registro<DatosRegistro>,
  reintentar: () => void,
  dibujar: (registro: Presupuesto) => unknown,
): unknown => {
  if (registro) return dibujar(registro);
  return registro === null ? vacia('Sin registros') : noCargado(leido, reintentar);
};

/** The first page: the picture, what the record says of itself, and the comment. */
const paginaInformacion = (
  uno: Registro<DatosRegistro>,
  reintentar: () => void,
  [titulo, etiqueta]: [titulo: string, etiqueta: string],
  valores: (registro: Presupuesto) => unknown,
): TemplateResult => html`
  ${retrato('Imagen', 'modcli_imagen')}
  <div class="secciones">
    ${conRegistro(
      uno,
      reintentar,
      (registro) => html`
        ${seccion(
          titulo,
          html`${datosComunes(etiqueta, registro, uno.datos.usuario)} ${valores(registro)}
          ${dato('Localización', '')}`,
        )}
        ${seccion('Comentario', dato('', registro.comentario))}
      `,
    )}
  </div>
`;

/** The page with the expenses that a record holds, under their total. */
const paginaGastos = (
  { datos: { gastos, catalogo }, leido }: Registro<DatosRegistro>,
  reintentar: () => void,
  total: unknown,
): TemplateResult => html`
  <h2 class="titulo-seccion">Total Gastos</h2>
  ${filaTotal('Total', total, 'total_gastos')}
  <h2 class="titulo-seccion">Detalle de Gastos</h2>
  ${gastos ? gastosReunidos(gastos, catalogo) : noCargado(leido, reintentar)}
`;

const paginaAnexos = (
  { anexos: unos, datos: { registro }, leido }: Registro<DatosRegistro>,
  { reintentar, verFoto }: AccionesRegistro,
): TemplateResult =>
  html`${anexos(unos, leido, reintentar, ({ texto }) => [registro?.desde, texto], verFoto)}`;

interface Clase<D extends DatosRegistro> {
  titulo: string;
  marcador: string;
  /** What a record's code is called in the list. */
  etiqueta: string;
  /** Files and sorts the records. */
  nombre(registro: Presupuesto): string;
  /** The day beside a record's picture. */
  dia(registro: Presupuesto): string;
  /** Those whose code holds a text, or all of them. */
  buscar(texto?: string): Promise<Presupuesto[] | undefined>;
  tituloDetalle(codigo: string): string;
  leer: DescripcionDetalle<D>['leer'];
  /** Heads the record's own lines, and says what its code is called there. */
  informacion: [titulo: string, etiqueta: string];
  valores(registro: Presupuesto, datos: Partial<D>): unknown;
  /** Stands below the comment. */
  despues?(uno: Registro<D>, reintentar: () => void): unknown;
  total(datos: Partial<D>): unknown;
  tituloAnexos: string;
  editable(datos: Partial<D>): boolean;
  editar(uno: Abierta<Registro<D>>): void;
}

/** The list of the user's reports or budgets in this company, with the detail of each. */
export const crearListaRegistros = <D extends DatosRegistro>({
  etiqueta,
  nombre,
  dia,
  buscar,
  tituloDetalle,
  leer,
  informacion,
  valores,
  despues,
  total,
  tituloAnexos,
  editable,
  editar,
  ...lista
}: Clase<D>) =>
  crearRegistros<Presupuesto, D>({
    ...lista,
    aspectos: aspectosRegistro(etiqueta, nombre, dia),
    nombre,
    listar: () => buscar(),
    buscar,
    detalle: {
      titulo: ({ codigo }) => tituloDetalle(codigo),
      propia: 'registro',
      leer,
      controles: botonLiquidar,
      editable,
      editar,
      pestanas({ estado }, acciones) {
        const { datos } = estado;
        const { reintentar } = acciones;
        return [
          [
            'Información',
            html`${paginaInformacion(estado, reintentar, informacion, (registro) => valores(registro, datos))}
            ${despues?.(estado, reintentar)}`,
          ],
          ['Gastos', paginaGastos(estado, reintentar, total(datos))],
          [tituloAnexos, paginaAnexos(estado, acciones)],
        ];
      },
    },
  });
