import { html } from 'lit-html';
import { LoaderCircle } from 'lucide';
import { sleep } from './dialogs/modmensajes.ts';
import { elemento, porId } from './fragmento.ts';
import { icono } from './iconos.ts';

const velo = () => porId('modmenuespera') ?? ponerVelo();

function ponerVelo(): HTMLElement {
  const nuevo =
    elemento(html`<div id="modmenuespera" class="espera" role="status" aria-label="Espera un momento" hidden>
    ${icono(LoaderCircle, 'girando')}
    <p></p>
  </div>`);
  nuevo.addEventListener('wheel', (giro) => desplazar(giro, giro.deltaY), { passive: true });
  let altura = 0;
  nuevo.addEventListener('touchstart', ({ touches }) => {
    altura = touches[0]?.clientY ?? 0;
  });
  nuevo.addEventListener('touchmove', ({ touches: [dedo] }) => {
    if (dedo) desplazar(dedo, altura - dedo.clientY);
    altura = dedo?.clientY ?? 0;
  });
  document.addEventListener('click', detenerTecla, true);
  return document.body.appendChild(nuevo);
}

/** The veil stops fingers, not keys. Where Enter searches, the browser taps the button; a dialog lies over the veil. */
function detenerTecla(toque: MouseEvent): void {
  const deTecla = toque.isTrusted && toque.detail === 0;
  const { target } = toque;
  if (!deTecla || !esperaVisible() || (target instanceof Element && target.closest('dialog, [role=search]')))
    return;
  toque.preventDefault();
  toque.stopPropagation();
}

/** Whoever waits for long may read on below the veil. */
function desplazar({ clientX, clientY }: { clientX: number; clientY: number }, cuanto: number): void {
  if (!velo().classList.contains('larga')) return;
  for (const uno of document.elementsFromPoint(clientX, clientY)) {
    const antes = uno.scrollTop;
    uno.scrollTop += cuanto;
    if (uno.scrollTop !== antes) return;
  }
}

/** How many pieces of work hold the veil up until they end. */
let trabajos = 0;

/** What is going on, for a user who waits for long. */
const avisos: string[] = [];

/** When the user began to wait, and when he last could go on. */
let desde = 0;
let hasta = Number.NEGATIVE_INFINITY;
let turno: ReturnType<typeof setTimeout> | undefined;

/** After so many milliseconds the user wants to know what takes so long. */
const paciencia = 3000;

function dibujar(): void {
  const lugar = velo();
  const esperando = trabajos > 0;
  const texto = lugar.querySelector('p');
  if (texto) texto.textContent = avisos.at(-1) ?? '';
  if (esperando !== lugar.hidden) return;
  const ahora = performance.now();
  if (!esperando) hasta = ahora;
  // Short steps that follow each other are one wait for the user.
  else if (ahora - hasta > 100) desde = ahora;
  lugar.style.animationDelay = `${Math.max(0, 250 - (ahora - desde))}ms`;
  lugar.hidden = !esperando;
  lugar.classList.toggle('larga', esperando && ahora - desde > paciencia);
  clearTimeout(turno);
  turno = setTimeout(() => lugar.classList.toggle('larga', trabajos > 0), paciencia - (ahora - desde));
}

export const esperaVisible = (): boolean => porId('modmenuespera')?.hidden === false;

/** Names what is going on while the work runs, for a user who waits for long. */
export async function diciendo<T>(aviso: string, trabajo: () => Promise<T>): Promise<T> {
  avisos.push(aviso);
  dibujar();
  try {
    return await trabajo();
  } finally {
    avisos.splice(avisos.lastIndexOf(aviso), 1);
    dibujar();
  }
}

/**
 * Holds the wait veil up while the work runs, however it ends. Nobody else can take it down: until then the user can
 * neither leave the view nor tap in it. The work has to end by itself, as every request does. `aviso` is what he reads
 * when it takes long, with the page in sight behind it.
 */
export async function conEspera<T>(trabajo: () => Promise<T>, aviso?: string): Promise<T> {
  trabajos++;
  dibujar();
  try {
    return await (aviso ? diciendo(aviso, trabajo) : trabajo());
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

/**
 * Waits for work that would end with the page, no longer than somebody has to who wants to leave it. True when it's
 * over.
 */
export const acabaPronto = (trabajo: Promise<unknown>): Promise<boolean> =>
  Promise.race([trabajo.then(() => true), sleep(5000).then(() => false)]);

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
