import { html, type TemplateResult } from 'lit-html';
import type { Catalogo } from '../expenses/catalogo.datos.ts';
import type { Gasto } from '../expenses/gastos.datos.ts';
import { verGasto } from '../expenses/mod_det_gastos.ts';
import { deHoy, type Fechado, type Nuevo, sinRegistrar } from '../expenses/nuevoregistro.ts';
import type { ConFaltas } from '../shell/record/formulario.ts';
import type { Paso } from '../shell/record/pasos.ts';
import type { Abierta } from '../shell/vista.ts';
import { vacia } from '../shell/vistas.ts';
import { elegirGastos } from './elegirgastos.ts';
import { codigos, reunir, sinGasto } from './registros.datos.ts';
import { agregar, gastosPorReunir } from './registros.vistas.ts';

/** What the forms of a new report and of a new budget have in common. */
export interface Formulario extends Nuevo, Fechado, ConFaltas {
  pestana: number;
  desde: string;
  hasta: string;
  comentario: string;
  catalogo?: Catalogo;
  elegidos: Gasto[];
  /** Codes of the expenses that an earlier attempt may have attached. */
  enlazados: string[];
}

export const sinLlenar = (): Formulario => ({
  ...sinRegistrar,
  ...deHoy(),
  pestana: 0,
  desde: '',
  hasta: '',
  comentario: '',
  elegidos: [],
  enlazados: [],
});

/** Whether something would be lost with the form. */
export const empezado = ({ desde, hasta, comentario, elegidos }: Formulario): boolean =>
  Boolean(desde || hasta || comentario || elegidos.length);

const quitar = <E extends Formulario>(una: Abierta<E>, gasto: Gasto): void =>
  una.poner({ elegidos: sinGasto(una.estado.elegidos, gasto) } as Partial<E>);

/** Opens the list of free expenses. */
export const elegirPara = <E extends Formulario>(una: Abierta<E>): void =>
  elegirGastos({
    elegidos: () => una.estado.elegidos,
    agregar: (gasto) =>
      una.poner({ elegidos: [...sinGasto(una.estado.elegidos, gasto), gasto] } as Partial<E>),
    quitar: (gasto) => quitar(una, gasto),
    ver: verGasto,
  });

/** The expenses that were chosen, each with a way out. */
export const gastosElegidos = <E extends Formulario>(una: Abierta<E>, titulo: string): TemplateResult => {
  const { elegidos, catalogo } = una.estado;
  const elegir = agregar('Agregar gastos', () => elegirPara(una));
  if (!elegidos.length) return html`${vacia('Todavía sin gastos')}${elegir}`;
  return html`${elegir}${gastosPorReunir(elegidos, catalogo, titulo, (gasto) => quitar(una, gasto))}`;
};

/** Attaches what was chosen to the new record, which the server must have by then. */
export const enlazarElegidos =
  <E extends Formulario>(una: Abierta<E>): Paso =>
  async () => {
    const { codigo, elegidos, enlazados } = una.estado;
    const quitar = enlazados.filter((uno) => !codigos(elegidos).includes(uno));
    if (!elegidos.length && !quitar.length) return true;
    una.poner({ enlazados: [...quitar, ...codigos(elegidos)] } as Partial<E>);
    const reunidos = await reunir(codigo, elegidos, quitar);
    if (reunidos) una.poner({ elegidos: reunidos, enlazados: codigos(reunidos) } as Partial<E>);
    return reunidos !== undefined;
  };
