import { borrador } from '../borrador.ts';
import { alCaducar } from '../caducidad.ts';

interface Formulario<E> {
  /** The record that it's for. */
  registro: string;
  /** What was entered; nothing when the form is empty or closed. */
  leer(): E | undefined;
  poner(entradas: E): void;
}

/** Keeps what was entered for a record when the session ends, until the form is opened for that record again. */
export function conBorrador<E>(nombre: string): (formulario: Formulario<E>) => Promise<void> {
  const guardados = borrador<{ registro: string; entradas: E }>(nombre);
  return async ({ registro, leer, poner }) => {
    alCaducar(async () => {
      const entradas = leer();
      if (entradas) await guardados.guardar({ registro, entradas });
    });
    const guardado = await guardados.tomar();
    if (guardado?.registro === registro) poner(guardado.entradas);
    else if (guardado) await guardados.guardar(guardado);
  };
}
