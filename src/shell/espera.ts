import { html } from 'lit-html';
import { LoaderCircle } from 'lucide';
import { elemento, porId } from './fragmento.ts';
import { icono } from './iconos.ts';

/** Counts the requests of `GET_generico`; a collection whose requests never answer is freed by it. */
let acum_reloj = 1;

const velo = () =>
  porId('modmenuespera') ??
  document.body.appendChild(
    elemento(html`<div id="modmenuespera" class="espera" role="status" aria-label="Espere un momento" hidden>
      ${icono(LoaderCircle, 'girando')}
      <span id="mod_espera_generico" hidden></span>
    </div>`),
  );

/**
 * Shows or hides the wait veil, which takes every touch while it shows. There is one for the page and the last
 * call decides; it is no lock, so a save is made with `sinRepetir`.
 */
export function espera(mostrar: boolean): void {
  clearTimeout(bajada);
  velo().hidden = !mostrar;
}

let bajada: ReturnType<typeof setTimeout> | undefined;

/** Takes the veil down in a while, unless it is needed again before. */
export function quitarEsperaLuego(milisegundos: number): void {
  clearTimeout(bajada);
  bajada = setTimeout(() => espera(false), milisegundos);
}

export const esperaVisible = (): boolean => porId('modmenuespera')?.hidden === false;

/** Shows the veil while the work runs and takes it down however the work ends. */
export async function conEspera<T>(trabajo: () => Promise<T>): Promise<T> {
  espera(true);
  try {
    return await trabajo();
  } finally {
    espera(false);
  }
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

export function charging_watch(): void {
  acum_reloj++;
  const contador = velo().querySelector('span');
  if (contador) contador.textContent = String(acum_reloj);
  if (acum_reloj === 30) {
    espera(false);
    acum_reloj = 0;
    myStopReloj();
  }
}

export function myStopReloj(): void {
  const contador = porId('mod_espera_generico');
  if (contador) contador.hidden = true;
}
