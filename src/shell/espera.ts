import { html } from 'lit-html';
import { LoaderCircle } from 'lucide';
import { elemento, porId } from './fragmento.ts';
import { icono } from './iconos.ts';

const velo = () =>
  porId('modmenuespera') ??
  document.body.appendChild(
    elemento(html`<div id="modmenuespera" class="espera" role="status" aria-label="Espera un momento" hidden>
      ${icono(LoaderCircle, 'girando')}
    </div>`),
  );

/** How many pieces of work hold the veil up until they end. */
let trabajos = 0;

/** When the user began to wait, and when he last could go on. */
let desde = 0;
let hasta = Number.NEGATIVE_INFINITY;

function dibujar(): void {
  const lugar = velo();
  const esperando = trabajos > 0;
  if (esperando !== lugar.hidden) return;
  const ahora = performance.now();
  if (!esperando) hasta = ahora;
  // Short steps that follow each other are one wait for the user.
  else if (ahora - hasta > 100) desde = ahora;
  lugar.style.animationDelay = `${Math.max(0, 250 - (ahora - desde))}ms`;
  lugar.hidden = !esperando;
}

export const esperaVisible = (): boolean => porId('modmenuespera')?.hidden === false;

/**
 * Holds the wait veil up while the work runs, however it ends. Nobody else can take it down: until then the user can
 * neither leave the view nor tap in it. The work has to end by itself, as every request does.
 */
export async function conEspera<T>(trabajo: () => Promise<T>): Promise<T> {
  trabajos++;
  dibujar();
  try {
    return await trabajo();
  } finally {
    trabajos--;
    dibujar();
  }
}

/** The same for work that may lose its point: the user waits no longer than until `fin`. */
export async function conEsperaHasta<T>(fin: Promise<void>, trabajo: Promise<T>): Promise<T> {
  await conEspera(() => Promise.race([trabajo, fin]));
  return trabajo;
}

/** Makes an operation that a second tap doesn't begin again while the first one is at work. */
export function sinRepetir(hacer: () => Promise<void>): () => Promise<void> {
  let enCurso = false;
  return async () => {
    if (enCurso) return;
    enCurso = true;
    try {
      await hacer();
    } finally {
      enCurso = false;
    }
  };
}
