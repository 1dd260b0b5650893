import { html, type TemplateResult } from 'lit-html';
import { Plus } from 'lucide';
import type { Catalogo } from '../expenses/catalogo.ts';
import type { Gasto } from '../expenses/gastos.datos.ts';
import { verGasto } from '../expenses/mod_det_gastos.ts';
import { type Nuevo, sinRegistrar } from '../expenses/nuevoregistro.ts';
import { libre, renglonesGasto } from '../expenses/registros.vistas.ts';
import { icono } from '../shell/iconos.ts';
import type { ConFaltas } from '../shell/record/formulario.ts';
import type { Paso } from '../shell/record/pasos.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Abierta } from '../shell/vista.ts';
import { vacia } from '../shell/vistas.ts';
import { elegirGastos } from './elegirgastos.ts';
import { codigos, reunir } from './registros.datos.ts';
import { renglones, tarjetaReunida } from './registros.vistas.ts';

/** What the forms of a new report and of a new budget have in common. */
export interface Formulario extends Nuevo, ConFaltas {
  pestana: number;
  fecha: string;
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
  pestana: 0,
  fecha: tiempo.corta(new Date()),
  desde: '',
  hasta: '',
  comentario: '',
  elegidos: [],
  enlazados: [],
});

/** Whether something would be lost with the form. */
export const empezado = ({ desde, hasta, comentario, elegidos }: Formulario): boolean =>
  Boolean(desde || hasta || comentario || elegidos.length);

export const boton = (nombre: string, dibujo: typeof Plus, visible: boolean, alTocar: () => void) => html`
  <button class="simple" aria-label=${nombre} ?hidden=${!visible} @click=${alTocar}>${icono(dibujo)}</button>
`;

/** The button that leads to the free expenses. */
export const botonGastos = <E extends Formulario>(
  una: Abierta<E>,
  visible: boolean,
  ver = (codigo: string): unknown => verGasto(codigo),
): TemplateResult =>
  boton('Agregar gastos', Plus, visible, () =>
    elegirGastos({
      tiene: ({ codigo }) => codigos(una.estado.elegidos).includes(codigo),
      agregar: (gasto) => una.poner({ elegidos: [...una.estado.elegidos, gasto] } as Partial<E>),
      ver,
    }),
  );

/** The expenses that were chosen, each with a way out. */
export const gastosElegidos = <E extends Formulario>(una: Abierta<E>, titulo: string): TemplateResult => {
  const { elegidos, catalogo } = una.estado;
  if (!elegidos.length) return vacia('Sin registros');
  const quitar = (gasto: Gasto) =>
    una.poner({ elegidos: una.estado.elegidos.filter((otro) => otro !== gasto) } as Partial<E>);
  return html`<div class="reunidas">
    ${elegidos.map((gasto) =>
      tarjetaReunida({
        titulo,
        nombre: gasto.codigo,
        quitar: () => quitar(gasto),
        contenido: renglones(
          renglonesGasto(gasto, catalogo, {
            categoria: 'Categoria de gasto',
            conFecha: false,
            estatus: libre,
          }),
        ),
      }),
    )}
  </div>`;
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
