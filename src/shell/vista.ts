import { render, type TemplateResult } from 'lit-html';
import { conEspera, conEsperaHasta } from './espera.ts';
import { porId } from './fragmento.ts';
import { alcanzable, cerrarVista, enFrente, verVista } from './pila.ts';

/**
 * One opening of a view, with what it shows. Whoever loads or saves for it holds on to it: what comes late changes the
 * opening that asked, never the one that the user sees by then.
 */
export interface Abierta<E> {
  readonly estado: Readonly<E>;
  /** Changes what the view shows. */
  poner(cambios: Partial<E>): void;
  /** Whether the user is still there. Only then may its work lead him elsewhere. */
  visible(): boolean;
  /** Holds the wait veil up until the work is done, however it ends, or until the opening is over. */
  esperar<T>(trabajo: Promise<T>): Promise<T>;
  /** Sends a change, once however often it's tapped. True when the server has it and the user is still there. */
  guardar(cambio: () => Promise<boolean>): Promise<boolean>;
}

const observadores = new Set<() => void>();

/** Names what runs after any view was opened, changed or closed. The result ends it. */
export function alCambiarVistas(operacion: () => void): () => void {
  observadores.add(operacion);
  return () => void observadores.delete(operacion);
}

export type Vista<E extends object> = ReturnType<typeof crearVista<E>>;

/**
 * A view of the page that is drawn from what it shows. Only what differs is touched, so fields, scrolling and the
 * button under a finger stay. The first opening puts it on the page, under its id; each lies over the view before.
 */
export function crearVista<E extends object>(id: string, dibujar: (una: Abierta<E>) => TemplateResult) {
  const nodos = document.createDocumentFragment();
  let actual: Abierta<E> | undefined;
  let terminar = () => {};
  const avisarCambio = () => {
    for (const avisar of observadores) avisar();
  };

  function nueva(estado: E): Abierta<E> {
    let guardando = false;
    terminar();
    const fin = new Promise<void>((listo) => {
      terminar = listo;
    });
    const una: Abierta<E> = {
      estado,
      poner(cambios) {
        Object.assign(estado, cambios);
        if (una === actual) {
          render(dibujar(una), nodos);
          alcanzable(id);
        }
        avisarCambio();
      },
      visible: () => una === actual && enFrente(id),
      esperar: (trabajo) => conEsperaHasta(fin, trabajo),
      async guardar(cambio) {
        if (guardando) return false;
        guardando = true;
        try {
          return (await conEspera(cambio)) && una.visible();
        } finally {
          guardando = false;
        }
      },
    };
    return una;
  }

  return {
    abrir(inicial: E): Abierta<E> {
      const una = nueva(inicial);
      actual = una;
      una.poner({});
      document.body.append(...nodos.children);
      verVista(id);
      // Another record begins at its top.
      for (const caja of porId(id)?.querySelectorAll('.contenido') ?? []) caja.scrollTo(0, 0);
      return una;
    },

    /** Closes it and shows the view below. */
    cerrar(): void {
      actual = undefined;
      terminar();
      cerrarVista(id);
      avisarCambio();
    },

    /** The opening that is on the page, in sight or behind another view. */
    actual: () => actual,
  };
}
