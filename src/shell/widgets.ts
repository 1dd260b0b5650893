import './widgets.css';
import { html } from 'lit-html';
import { hablar } from '../platform/voz.ts';
import { elemento, porId } from './fragmento.ts';
import { type Carrusel, carrusel } from './record/carrusel.ts';
import { sesion } from './sesion.ts';

/** What the product module and the carousel of its photos know of each other. */
export interface FotosProducto {
  /** Number of the photo, once it was shown. */
  img_position_1: number | '';
  img_position_2: number | '';
  img_position_3: number | '';
  /** The photo in use, counted from 0. */
  tabs_select: number;
  /** "ALMACEN" is the maintenance of photos. */
  tipo_html: string;
}

const carruseles = new WeakMap<Element, Carrusel>();

function anotarFoto(fotos: FotosProducto, posicion: number): void {
  const numero = posicion + 1;
  fotos.tabs_select = posicion;
  if (numero === 1 || numero === 2 || numero === 3) fotos[`img_position_${numero}`] = numero;
  if (fotos.tipo_html !== 'ALMACEN') return;
  for (const n of [0, 1, 2]) porId(`modinv_tab${n}`)?.setAttribute('aria-selected', String(n === posicion));
}

const ultimoToque = new WeakMap<EventTarget, number>();

/** Opens or closes a drop-down. The second tap of a hasty finger counts as the same one. */
function alternarLista({ currentTarget, timeStamp }: Event): void {
  const objetivo = currentTarget as HTMLElement;
  if (timeStamp - (ultimoToque.get(objetivo) ?? Number.NEGATIVE_INFINITY) < 300) return;
  ultimoToque.set(objetivo, timeStamp);
  const fondo = porId('droplist_modal') as HTMLElement;
  fondo.hidden = !fondo.hidden;
  (objetivo.firstElementChild as HTMLElement).hidden = fondo.hidden;
}

function cerrarListas(): void {
  for (const abierta of document.querySelectorAll<HTMLElement>('.droplist, #droplist_modal'))
    abierta.hidden = true;
}

const crecen = new WeakSet<HTMLTextAreaElement>();

function crecer({ currentTarget }: Event): void {
  const campo = currentTarget as HTMLTextAreaElement;
  const { lineHeight, paddingTop, paddingBottom } = getComputedStyle(campo);
  campo.rows = 4;
  const alto = campo.scrollHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom);
  campo.rows = Math.max(4, Math.round(alto / Number.parseFloat(lineHeight)));
}

let inicioDesliz = 0;

const empezarDesliz = ({ changedTouches }: TouchEvent): void => {
  inicioDesliz = changedTouches[0]?.clientX ?? 0;
};

function terminarDesliz(toque: TouchEvent): void {
  // Without this the browser makes a click of a tap, which would turn the switch on.
  toque.preventDefault();
  const entrada = (toque.currentTarget as Element).firstElementChild as HTMLInputElement;
  const marcado = (toque.changedTouches[0]?.clientX ?? 0) > inicioDesliz;
  if (marcado === entrada.checked) return;
  entrada.checked = marcado;
  entrada.dispatchEvent(new Event('change', { bubbles: true }));
}

/** Behaviour that page markup gets by its classes. Markup that is added later gets it by another call. */
export const init = {
  /** Lets every new field of class `auto` grow with its text, never below four rows once it is typed into. */
  texarea(filas = 0): void {
    for (const campo of document.querySelectorAll<HTMLTextAreaElement>('textarea.auto')) {
      if (crecen.has(campo)) continue;
      crecen.add(campo);
      campo.rows = filas >= 2 ? filas : 4;
      campo.addEventListener('input', crecer);
    }
  },

  /** Makes a carousel of the children of the page's element of class `slider`, or turns it to that photo. */
  slider(primera = 0, fotos?: FotosProducto): void {
    const pista = document.querySelector<HTMLElement>('.slider');
    if (!pista) return;
    const hecho = carruseles.get(pista);
    if (hecho) return hecho.irA(primera);
    const nuevo = carrusel(pista, {
      desde: primera,
      idPunto: (posicion) => `circle_${posicion + 1}`,
      alCambiar: (posicion) => fotos && anotarFoto(fotos, posicion),
    });
    carruseles.set(pista, nuevo);
  },

  /** Every element of class `droplist_cont` opens and closes its first child, a list of class `droplist`. */
  droplist(): void {
    init.droplist_opciones();
    for (const objetivo of document.querySelectorAll('.droplist_cont'))
      objetivo.addEventListener('click', alternarLista);
  },

  /** The layer behind open lists, which closes them, for pages that open theirs on their own. */
  droplist_opciones(): void {
    if (!porId('droplist_modal'))
      document.body.append(elemento(html`<div id="droplist_modal" hidden @click=${cerrarListas}></div>`));
  },

  /** Switches of class `checkbox` follow a swipe: to the right is on, to the left or no movement is off. */
  checkbox(): void {
    for (const interruptor of document.querySelectorAll<HTMLElement>('.checkbox')) {
      interruptor.addEventListener('touchstart', empezarDesliz, { passive: true });
      interruptor.addEventListener('touchend', terminarDesliz);
    }
  },
};

export { cerrar_modal } from './assistant/modal.ts';

/** Says a short message aloud. A device that can't speak stays silent. */
export const text_voz = (texto: string): Promise<void> =>
  hablar(texto, 'es-ES', 1.4).catch((error) => console.warn('voz:', error));

/** Says how a scan went to people who look at the goods and not at the screen, unless they have switched that off. */
export const avisoVoz = (texto: string): void => {
  if (sesion.leer('msj_audio') === 'true') text_voz(texto);
};
