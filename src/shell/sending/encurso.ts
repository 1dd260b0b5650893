import { borrador } from '../borrador.ts';
import { modmensajes } from '../dialogs/modmensajes.ts';
import type { Vista } from '../vista.ts';
import { type Guardados, leido } from './guardados.datos.ts';

/** What the form of a document knows of its place among those that wait. */
interface ConLugar {
  id?: number | undefined;
  /** When it was last about to leave. */
  sale?: string;
}

interface OpcionesEnCurso<E> {
  /** Whether there is anything in the form. */
  empezado(estado: E): boolean;
  /** Whether it was changed since the document left last. */
  cambiado(estado: E): boolean;
}

const borradorDe = <E extends object, C extends string>({ archivo }: Guardados<C>) =>
  borrador<E>(`en curso ${archivo}`, 'id_emp_kiv', 'id_suc_kiv');

/** Whether a document was being written when the app or the session ended. */
export const hayEnCurso = <C extends string>(guardados: Guardados<C>): Promise<boolean> =>
  borradorDe(guardados).hay();

/** Keeps the form of a document from the first field on, whatever ends the app or the session. */
export function documentoEnCurso<E extends ConLugar, C extends string>(
  guardados: Guardados<C>,
  vista: Vista<E>,
  { empezado, cambiado }: OpcionesEnCurso<E>,
) {
  const enCurso = borradorDe<E, C>(guardados).mantener(vista, (estado) =>
    empezado(estado) ? estado : undefined,
  );

  /** Whether it waits among the others as the form has it, or is gone from there. */
  async function salio(uno: E): Promise<boolean> {
    const { id = null, sale = null } = uno;
    const filas = await leido(
      guardados.filas(guardados.tablas.pendientes, 'AND (id = ? OR enviado = ?)', id, sale),
    );
    // What can't be read now is looked at once more before the document leaves.
    if (!filas) return false;
    const suya = filas.find((fila) => fila.id === id);
    // The app ended before the form knew the document's new place.
    if (filas.some((fila) => fila !== suya)) return true;
    if (id === null) return false;
    return !suya || Boolean(suya.cola) || (suya.enviado !== '' && !cambiado(uno));
  }

  return {
    /** Closes the form for good. */
    soltar: enCurso.soltar,

    /** Begins to keep it. The result is what was being written; one that was on its way waits among the others instead. */
    async retomar(): Promise<E | undefined> {
      const antes = await enCurso.retomar();
      if (!antes || vista.actual()) return undefined;
      if (await salio(antes)) {
        await enCurso.soltar();
        return undefined;
      }
      modmensajes.fn.mensaje('Sigue donde te quedaste', 'var(--bien)', 4000);
      return antes;
    },
  };
}
