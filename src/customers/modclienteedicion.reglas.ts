import { type Editado, sinEnviar } from '../shell/record/edicion.reglas.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import type { Ficha } from './cliente.campos.ts';
import { cadenaZonas, zonasSobre } from './fichas.ts';
import { type Editable, editables } from './modclienteedicion.campos.ts';

export type Valores = Partial<Record<Editable, string>>;

/** The fields of one customer in the editor. */
export interface Formulario extends Editado<Valores> {
  /** What the user typed or chose since the editor was opened. */
  escrito: Valores;
  /** The options that have come, each list by its `claveLista`. */
  listas: Record<string, Opcion[]>;
}

/** A field as a form holds it. A price list that was never given is number 0. */
const textoDe = (ficha: Ficha, nombre: Editable): string =>
  nombre === 'listaprecios' && ficha[nombre] === '0' ? '' : String(ficha[nombre]).replace(/\r\n?/g, '\n');

export const formularioDe = (ficha: Ficha): Formulario => ({
  guardado: Object.fromEntries(editables.map((nombre) => [nombre, textoDe(ficha, nombre)])),
  escrito: {},
  ...sinEnviar,
  listas: {},
});

/** The codes of the zones that a zone's list lies in. */
export const dentroDe = (uno: Formulario, nombre: Editable): string[] =>
  zonasSobre(nombre).map((zona) => valorDe(uno, zona));

/** A zone has another list in each place. */
export const claveLista = (uno: Formulario, nombre: Editable): string =>
  [nombre, ...dentroDe(uno, nombre)].join('|');

/** Whether a zone has to be found anew, because one above it was changed. Without a city a sector stays as it is. */
const enOtraZona = (uno: Formulario, nombre: Editable): boolean =>
  uno.escrito[nombre] === undefined &&
  zonasSobre(nombre).some((zona) => distinto(uno, zona)) &&
  (nombre !== 'sector' || valorDe(uno, 'ciudad') !== '');

/** What a field holds now. In another place a zone keeps its code only if the list there has it. */
export function valorDe(uno: Formulario, nombre: Editable): string {
  const { guardado, escrito, listas } = uno;
  const valor = escrito[nombre] ?? guardado[nombre] ?? '';
  if (!enOtraZona(uno, nombre)) return valor;
  return listas[claveLista(uno, nombre)]?.some(([codigo]) => codigo === valor) ? valor : '';
}

const distinto = (uno: Formulario, nombre: Editable): boolean =>
  valorDe(uno, nombre) !== uno.guardado[nombre];

/** Whether a save would write the field. */
const cambiado = (uno: Formulario, nombre: Editable): boolean =>
  uno.inciertos.includes(nombre) || distinto(uno, nombre);

/** What is written of a field. An Enter after a name would stay in it, unseen. */
function escribible(uno: Formulario, nombre: Editable): string {
  const valor = valorDe(uno, nombre);
  return ['nombre', 'rfc', 'nombreextenso'].includes(nombre) ? valor.replace(/\n\s*$/, '') : valor;
}

/** The changed fields with their new values. */
export const cambios = (uno: Formulario): Valores =>
  Object.fromEntries(
    editables.filter((nombre) => cambiado(uno, nombre)).map((nombre) => [nombre, escribible(uno, nombre)]),
  );

/** What the user wrote and the server lacks. What it has already, others may change before he is back. */
export const sinGuardar = (uno: Formulario): Valores =>
  Object.fromEntries(Object.entries(uno.escrito).filter(([nombre]) => cambiado(uno, nombre as Editable)));

/** The zone whose list is missing where the customer is moved to: nobody knows what a save would have to write. */
export const zonaDesconocida = (uno: Formulario): (typeof cadenaZonas)[number] | undefined =>
  cadenaZonas.find((zona) => enOtraZona(uno, zona) && !uno.listas[claveLista(uno, zona)]);

/** What was typed or chosen. A choice inside a zone ends with the choice of another zone. */
export function escribir({ escrito }: Formulario, nombre: Editable, valor: string): Valores {
  const quedan = Object.entries(escrito).filter(([otro]) => !zonasSobre(otro).includes(nombre as 'pais'));
  return { ...Object.fromEntries(quedan), [nombre]: valor };
}
