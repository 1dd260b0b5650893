import { html, type TemplateResult } from 'lit-html';
import { CircleCheck } from 'lucide';
import { type Catalogo, leerCatalogo } from '../expenses/catalogo.ts';
import { leerUsuario, type Registro, unica } from '../expenses/detalle.ts';
import { type Gasto, gastosDe } from '../expenses/gastos.datos.ts';
import { leerPresupuesto, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { anexos } from '../expenses/registros.vistas.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { noCargado, seccion } from '../shell/record/detalle.ts';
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
  catalogo: () => leerCatalogo(),
};

/** No service settles a record, so nobody may believe that it was done. */
export async function confir_liq(codigo: string): Promise<void> {
  if (await confirmar(`¿Esta seguro que desea liquidar el Informe ${codigo} ?`, 'OK', 'Cancelar'))
    await alerta(`${codigo} no se puede liquidar desde aquí. No cambió nada.`);
}

export const botonLiquidar = ({
  estado: { codigo, datos },
}: Abierta<Registro<DatosRegistro>>): TemplateResult => html`
  <button class="simple" aria-label="Liquidar" ?hidden=${!datos.registro} @click=${() => confir_liq(codigo)}>
    ${icono(CircleCheck)}
  </button>
`;

/** What the server has no column for. */
export const sinLocalizacion = 'Añadir en Tabla Informes';

/** The record's own lines, or why there are none. */
export const conRegistro = (
  { datos: { registro }, leido }: Registro<DatosRegistro>,
  reintentar: () => void,
  dibujar: (registro: Presupuesto) => unknown,
): unknown => {
  if (registro) return dibujar(registro);
  return registro === null ? vacia('Sin registros') : noCargado(leido, reintentar);
};

export const comentario = (texto: string): TemplateResult => seccion('Comentario', dato('', texto));

/** The page with the expenses that a record holds, under their total. */
export const paginaGastos = (
  { datos: { gastos, catalogo }, leido }: Registro<DatosRegistro>,
  reintentar: () => void,
  total: unknown,
): TemplateResult => html`
  <h2 class="titulo-seccion">Total Gastos</h2>
  ${filaTotal('Total', total, 'total_gastos')}
  <h2 class="titulo-seccion">Detalle de Gastos</h2>
  ${gastos ? gastosReunidos(gastos, catalogo) : noCargado(leido, reintentar)}
`;

export const paginaAnexos = (
  { anexos: unos, datos: { registro }, leido }: Registro<DatosRegistro>,
  { reintentar, verFoto }: { reintentar(): void; verFoto(): void },
): TemplateResult =>
  html`${anexos(unos, leido, reintentar, ({ texto }) => [registro?.desde, texto], verFoto)}`;
