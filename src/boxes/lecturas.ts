import { avisosLeidos, cerrarAvisos } from '../shell/dialogs/dialogos.ts';
import { contarEn, preguntaAbierta } from '../shell/lector.ts';

/** What is to be done with a box. True when all of it went well. */
type Trabajo = () => Promise<boolean>;

/** Settles once no question is open. Its user expects that the boxes wait for his answer. */
async function sinPregunta(): Promise<void> {
  while (preguntaAbierta())
    await new Promise((cerrada) =>
      document.addEventListener('close', cerrada, { capture: true, once: true }),
    );
}

/** Gives a view every code that is read, whatever lies over it. Its turn may come later. */
export const leerTodoEn = (vista: string, leer: (codigo: string) => void): void =>
  contarEn(vista, leer, () => {});

/**
 * Works off what a line reads and what is tapped for its boxes, in that order: a box is done with before the next one is
 * begun, so that the labels come out as the boxes pass. What comes twice, by the same name, while its box is waiting
 * counts once. When something went wrong, the next box waits until the user has read it, or has gone on by reading
 * another code.
 */
export function porTurnos(): (nombre: string, trabajo: Trabajo) => Promise<void> {
  const pendientes = new Map<string, Trabajo>();
  return async (nombre, trabajo) => {
    cerrarAvisos();
    if (pendientes.has(nombre)) return;
    pendientes.set(nombre, trabajo);
    if (pendientes.size > 1) return;
    for (const [uno, hacer] of pendientes) {
      await sinPregunta();
      const bien = await hacer().catch((error) => {
        reportError(error);
        return false;
      });
      pendientes.delete(uno);
      if (!bien && pendientes.size) await avisosLeidos();
    }
  };
}
