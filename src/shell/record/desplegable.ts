import type { Codigo } from '../company/monedas.datos.ts';
import type { Abierta } from '../vista.ts';
import type { ConFaltas, Opcion } from './formulario.ts';

interface Oferta<E, O> {
  leer(): Promise<O[] | undefined>;
  /** Where the form keeps what there is to choose from. */
  guardar(opciones: O[]): Partial<E>;
  /** What is chosen for a user who has chosen nothing that is offered: the first one, unless another is named. */
  inicial?(opciones: O[]): string;
  /** The field whose choice decides what there is to choose here. */
  segun?: keyof E;
}

const codigoDe = (opcion: Codigo | Opcion | undefined): string =>
  (Array.isArray(opcion) ? opcion[0] : opcion?.id) ?? '';

/** By form, the lists that are on their way. */
const enCamino = new WeakMap<object, Map<string, Promise<void>>>();

/**
 * Loads what a drop-list offers, and chooses for the user where he hasn't. However often it's asked for, it is loaded
 * once at a time, and a choice that it still offers stays. An answer for a choice of before counts no more.
 */
export function cargarLista<
  E extends ConFaltas & Record<N, string>,
  N extends keyof E & string,
  O extends Codigo | Opcion,
>(una: Abierta<E>, campo: N, { leer, guardar, inicial, segun }: Oferta<E, O>): Promise<void> {
  const suyas = enCamino.get(una) ?? new Map<string, Promise<void>>();
  enCamino.set(una, suyas);
  const pedido = () => `${campo} ${segun ? una.estado[segun] : ''}`;
  const este = pedido();
  const cargar = async () => {
    const opciones = await leer().finally(() => suyas.delete(este));
    if (!opciones || este !== pedido()) return;
    const { [campo]: elegida, faltas }: E = una.estado;
    const sigue = elegida && opciones.some((opcion) => codigoDe(opcion) === elegida);
    const otra = inicial ? inicial(opciones) : codigoDe(opciones[0]);
    una.poner({
      ...guardar(opciones),
      ...(!sigue && { [campo]: otra, faltas: faltas?.filter((falta) => falta !== campo || !otra) }),
    });
  };
  const trabajo = suyas.get(este) ?? cargar();
  suyas.set(este, trabajo);
  return trabajo;
}
