import type { Opcion } from '../shell/record/editable.ts';
import { cadenaZonas, type NombreCampo } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';
import { anteriores } from './codigos.ts';
import { controles } from './modclienteedicion.campos.ts';

export const editables = Object.keys(controles) as NombreCampo[];

type Valores = Partial<Record<NombreCampo, string>>;

/** The fields of one customer in the editor. */
export interface Formulario {
  /** What the server has, as far as this editor knows: each step that it stores moves this on. */
  guardado: Valores;
  /** What the user typed or chose since the editor was opened. */
  escrito: Valores;
  /** The options that have come, each list by its `claveLista`. */
  listas: Record<string, Opcion[]>;
}

/** The text or code of a field as a form holds it; a price list that was never given is number 0. */
function textoDe(cliente: Cliente, nombre: NombreCampo): string {
  const valor = cliente[nombre];
  return typeof valor === 'object' ? String(valor.id || '') : String(valor).replaceAll('\r', '');
}

export const formularioDe = (cliente: Cliente): Formulario => ({
  guardado: Object.fromEntries(editables.map((nombre) => [nombre, textoDe(cliente, nombre)])),
  escrito: {},
  listas: {},
});

const superiores = (nombre: NombreCampo): NombreCampo[] => anteriores<NombreCampo>(cadenaZonas, nombre);

/** The zones that a zone's list lies in. */
export const padresDe = (uno: Formulario, nombre: NombreCampo): string[] =>
  superiores(nombre).map((zona) => valorDe(uno, zona));

/** A zone has another list in each place. */
export const claveLista = (uno: Formulario, nombre: NombreCampo): string =>
  [nombre, ...padresDe(uno, nombre)].join('|');

/** What a field holds now. Where the zone above it was changed, a zone keeps its code only if the new one has it. */
export function valorDe(uno: Formulario, nombre: NombreCampo): string {
  const { guardado, escrito, listas } = uno;
  const codigo = guardado[nombre] ?? '';
  if (escrito[nombre] !== undefined) return escrito[nombre];
  if (superiores(nombre).every((zona) => valorDe(uno, zona) === guardado[zona])) return codigo;
  return listas[claveLista(uno, nombre)]?.some(([opcion]) => opcion === codigo) ? codigo : '';
}

/** Whether a save would write the field. The stored sector stays until the user chooses one. */
export const cambiado = (uno: Formulario, nombre: NombreCampo): boolean =>
  (nombre !== 'sector' || uno.escrito.sector !== undefined) && valorDe(uno, nombre) !== uno.guardado[nombre];

/** The changed fields with their new values. */
export const cambios = (uno: Formulario): [NombreCampo, string][] =>
  editables
    .filter((nombre) => cambiado(uno, nombre))
    .map((nombre): [NombreCampo, string] => [nombre, valorDe(uno, nombre)]);

/** What was typed or chosen. A choice inside a zone ends with the choice of another zone. */
export function escribir(
  { escrito }: Formulario,
  nombre: NombreCampo,
  valor: string,
): Pick<Formulario, 'escrito'> {
  const quedan = Object.entries(escrito).filter(
    ([otro]) => !superiores(otro as NombreCampo).includes(nombre),
  );
  return { escrito: { ...Object.fromEntries(quedan), [nombre]: valor } };
}
