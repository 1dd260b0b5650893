import { borrador } from '../borrador.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { modmensajes } from '../dialogs/modmensajes.ts';
import type { Vista } from '../vista.ts';
import { type Guardados, leido } from './guardados.datos.ts';

/** What the form of a document knows of its place among those that wait. */
interface ConLugar {
  id?: number;
  /** When it left without an answer. */
  enviado: string;
  /** When it was last about to leave. */
  sale?: string;
}

interface OpcionesEnCurso<E> {
  /** Whom it's for, if that is known yet. */
  para(estado: E): string | undefined;
  /** Whether there is anything in the form. */
  empezado(estado: E): boolean;
  /** Whether it was changed since the document left last. */
  cambiado(estado: E): boolean;
}

const borradorDe = <E extends object, C extends string>({ archivo }: Guardados<C>) =>
  borrador<E>(`en curso ${archivo}`, 'id_emp_kiv', 'id_suc_kiv');

/** Said of a form whose document went from the device as it was before its last changes. */
export const yaSalio =
  'Este documento ya se envió o se eliminó desde la lista, como estaba antes de tus últimos cambios. Quita lo que ya está en el KIV3 y envía lo que falta.';

/** Whether a document was being written when the app or the session ended. */
export const hayEnCurso = <C extends string>(guardados: Guardados<C>): Promise<boolean> =>
  borradorDe(guardados).hay();

/** Keeps the form of a document from the first field on, whatever ends the app or the session. */
export function documentoEnCurso<E extends ConLugar, C extends string>(
  guardados: Guardados<C>,
  vista: Vista<E>,
  { para, empezado, cambiado }: OpcionesEnCurso<E>,
) {
  const enCurso = borradorDe<E, C>(guardados).mantener(vista, (estado) =>
    empezado(estado) ? estado : undefined,
  );

  /**
   * The form as it goes on, after whatever became meanwhile of what had left from it; nothing when it waits among the others
   * as it is, or is gone from there.
   */
  async function revisar(uno: E): Promise<E | undefined> {
    const { id = null, sale = null } = uno;
    const filas = await leido(
      guardados.filas(guardados.tablas.pendientes, 'AND (id = ? OR enviado = ?)', id, sale),
    );
    // What can't be read now is looked at once more before the document leaves.
    if (!filas) return uno;
    const suya = filas.find((fila) => fila.id === id);
    // The app ended before the form knew the document's new place.
    if (filas.some((fila) => fila !== suya)) return undefined;
    if (id === null) return uno;
    if (!suya || suya.cola) {
      if (!cambiado(uno)) return undefined;
      alerta(yaSalio);
      return { ...uno, id: undefined, enviado: '' };
    }
    return suya.enviado && !cambiado(uno) ? undefined : { ...uno, enviado: suya.enviado };
  }

  return {
    /** Closes the form for good. */
    soltar: enCurso.soltar,

    /** Begins to keep it. The result is what was being written; one that was on its way waits among the others instead. */
    async retomar(): Promise<E | undefined> {
      const antes = await enCurso.retomar();
      if (!antes || vista.actual()) return undefined;
      const ahora = await revisar(antes);
      if (!ahora) {
        await enCurso.soltar();
        return undefined;
      }
      const nombre = para(ahora);
      modmensajes.fn.mensaje(`Sigue donde te quedaste${nombre ? `: ${nombre}` : ''}`, 'var(--bien)', 4000);
      return ahora;
    },
  };
}
