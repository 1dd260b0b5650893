import { fragmento, porId } from '../shell/fragmento.ts';
import { opciones } from './formulario.vistas.ts';
import type { Codigo } from './pedidos.tipos.ts';

type Campo = HTMLInputElement | HTMLTextAreaElement;

export const valor = (id: string): string => porId<Campo>(id)?.value ?? '';

export function ponerValor(id: string, texto: string): void {
  const campo = porId<Campo>(id);
  if (campo) campo.value = texto;
}

/** The chosen entry of a list; nothing when none is chosen. */
export function elegido(id: string): Codigo | undefined {
  const opcion = porId<HTMLSelectElement>(id)?.selectedOptions[0];
  return opcion && { id: opcion.value, nombre: opcion.text };
}

/** Chooses the entry with a code, or none. */
export function elegir(id: string, codigo?: string): void {
  const lista = porId<HTMLSelectElement>(id);
  if (lista) lista.selectedIndex = [...lista.options].findIndex(({ value }) => value === codigo);
}

/** Fills a list and chooses its first entry. */
export function llenar(id: string, codigos: Codigo[]): void {
  porId(id)?.replaceChildren(fragmento(opciones(codigos)));
  elegir(id, codigos[0]?.id);
}

export function bloquear(ids: string[], bloqueado: boolean): void {
  for (const id of ids) porId<HTMLSelectElement>(id)?.toggleAttribute('disabled', bloqueado);
}

/** Customer and dates are marked themselves, every other field with its label. */
const conMarcaPropia = ['pn_cliente', 'pn_fecha_pedido', 'pn_fecha_entrega'];

/** Paints a field that must be filled, or takes the paint away. */
export function marcarFalta(id: string, falta: boolean): void {
  const control = porId(id);
  const lugar = conMarcaPropia.includes(id) ? control : control?.closest('.campo');
  lugar?.classList.toggle('falta', falta);
}
