import { html } from 'lit-html';
import { trasCamara } from '../platform/camara.ts';
import { alLeerCodigo, dispositivoListo } from '../platform/dispositivo.ts';
import { type OpcionesLectura, puente } from '../platform/puente.ts';
import { handheld_universal } from './dialogs/campos.ts';
import { alerta } from './dialogs/dialogos.ts';
import { modmensajes } from './dialogs/modmensajes.ts';
import { conEspera } from './espera.ts';
import { elemento } from './fragmento.ts';
import { Rafaga } from './lector.reglas.ts';
import { vistaEnFrente } from './pila.ts';
import { sesion } from './sesion.ts';
import { avisoVoz } from './voz.ts';

type Receptor = (codigo: string) => void;

const receptores = new Map<string, Receptor>();

/** Views that keep what is read until it can count, with what goes on once a question is answered. */
const cuentan = new Map<string, () => void>();

/** How many codes were read since the question was asked. */
let enPregunta = 0;

const hayDialogo = (salvo: string): boolean => document.querySelector(`dialog[open]:not(${salvo})`) !== null;

/** A question waits for its answer; a mere notice doesn't stop the next code, nor does a missing network. */
export const preguntaAbierta = (): boolean => hayDialogo('.aviso, .sin-red');

const receptor = (): Receptor | undefined => receptores.get(vistaEnFrente() ?? '');

const cuenta = (): boolean => cuentan.has(vistaEnFrente() ?? '');

/** What a code is only looked up for is asked of the server. */
const esperaCodigo = (): boolean => receptor() !== undefined && (cuenta() || !hayDialogo('.aviso'));

/**
 * From now on the codes that are read while this view is in sight are for `recibir`: each whole and once, whether the
 * handheld's own reader tells it or one types it, with or without Enter, into a field or beside it. The next one may
 * come while the last is still at work. The result is who got them before.
 */
export function alLeerEn(vista: string, recibir: Receptor): Receptor | undefined {
  if (!receptores.size) escuchar();
  const anterior = receptores.get(vista);
  receptores.set(vista, recibir);
  return anterior;
}

/**
 * Like `alLeerEn`, for a view where each code stands for something that is there, and its reader may look at the goods
 * and not at the screen. `recibir` gets each code the moment it is read, whatever lies over the view, and keeps it. What
 * can't count while `preguntaAbierta()` does so in `seguir`, which runs once the user has answered.
 */
export function contarEn(vista: string, recibir: Receptor, seguir: () => void): void {
  alLeerEn(vista, recibir);
  cuentan.set(vista, seguir);
}

const avisar = (texto: string, color: string): void => {
  modmensajes.fn.finmensaje();
  modmensajes.fn.mensaje(texto, color, 3000);
};

function entregar(codigo: string): void {
  const recibir = receptor();
  if (recibir && cuenta()) {
    const teclado = document.querySelector<HTMLDialogElement>('dialog.marco-teclado[open]');
    teclado?.close();
    recibir(codigo);
    if (preguntaAbierta()) avisar(`Códigos que esperan tu respuesta: ${++enPregunta}`, 'var(--bien)');
    else if (teclado) avisar('El teclado se cerró sin cambiar la cantidad.', 'var(--mal)');
  } else if (recibir && esperaCodigo()) recibir(codigo);
  else {
    // What is said now stays, though it takes the place of how many wait.
    enPregunta = 0;
    avisoVoz('Error');
    avisar(recibir ? 'Termina aquí y vuelve a leer el código.' : 'Aquí no se leen códigos.', 'var(--mal)');
  }
}

/** Whoever asked has acted on the answer, which may have led away from where the codes were read. */
function trasPregunta(): void {
  if (preguntaAbierta()) return;
  if (enPregunta) modmensajes.fn.finmensaje();
  enPregunta = 0;
  cuentan.get(vistaEnFrente() ?? '')?.();
}

function escuchar(): void {
  alLeerCodigo(entregar);
  escucharTeclas();
  document.addEventListener('close', () => setTimeout(trasPregunta), true);
  // A page that starts switches the reader off first.
  dispositivoListo.then(() => setTimeout(() => puente?.lector?.abrir()));
}

/** Handhelds of these makers type what they read into the field that has the focus. */
export const escribeCodigos = (fabricantes = ['CHAINWAY']): boolean =>
  fabricantes.includes(sesion.leer('fabricante'));

/** Whether the device has a reader of its own, whose codes need no field. */
export const hayLector = puente?.lector !== undefined;

/** Gives the next code an empty field, where a reader types into it. */
export function prepararLectura(idCampo: string): void {
  if (escribeCodigos()) handheld_universal(idCampo);
}

const escriben = ['CHAINWAY', 'Honeywell'];

/** Names another maker whose readers type on this page. Elsewhere they may be phones, on which people write. */
export const tambienEscribe = (fabricante: string): void => void escriben.push(fabricante);

const escribeDeMano = (): boolean => escribeCodigos(escriben);

/** Finds the codes among what is typed. A handheld has no keys that a person could type as fast on. */
export const nuevaRafaga = (): Rafaga => new Rafaga(escribeDeMano() ? 3 : 4);

/** What has a value that keys change. */
type Campo = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const campoEn = (lugar: EventTarget | null): Campo | undefined =>
  lugar instanceof Element && lugar.matches('input, textarea, select') ? (lugar as Campo) : undefined;

const esTexto = (lugar: EventTarget | null): boolean =>
  campoEn(lugar)?.matches('textarea, input:not([type=checkbox], [type=radio])') ?? false;

/** Separates the groups of a code; readers type it as Ctrl and ]. */
const separador = '\x1d';

function signoDe({ key, ctrlKey, altKey, metaKey }: KeyboardEvent): string {
  if (ctrlKey && key === ']') return separador;
  return key.length === 1 && !ctrlKey && !altKey && !metaKey ? key : '';
}

/**
 * Some handhelds can only write into a field. While no other has the focus, one out of sight does; it calls up no
 * keyboard.
 */
function mantenerCampo(): HTMLInputElement {
  const campo = elemento<HTMLInputElement>(
    html`<input aria-label="Lector de códigos" inputmode="none" autocomplete="off" tabindex="-1"
      style="position: fixed; top: 0; width: 1px; height: 1px; opacity: 0; pointer-events: none" />`,
  );
  // Whoever has real keys answers a notice with Enter.
  campo.addEventListener('keydown', ({ key }) => {
    if (key === 'Enter')
      campo.closest('dialog.aviso:not(.firme)')?.querySelector<HTMLElement>('[autofocus]')?.click();
  });
  // A view that closes takes the focus with it and tells nobody. Text that is being copied would lose its selection.
  setInterval(() => {
    const libre = document.activeElement === campo || !campoEn(document.activeElement);
    if (!libre || !receptor() || document.getSelection()?.type === 'Range') return;
    // Nothing can be written beside a dialog.
    const lugar = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body;
    if (campo.parentNode !== lugar) lugar.append(campo);
    campo.focus({ preventScroll: true });
  }, 300);
  return campo;
}

function escucharTeclas(): void {
  const deMano = escribeDeMano();
  const propio = deMano && mantenerCampo();
  const rafaga = nuevaRafaga();
  let pausa: ReturnType<typeof setTimeout>;
  /** The field that the code is being typed into, as it was before. */
  let antes: { campo: Campo; valor: string } | undefined;
  /** The last key's sign, which its field tells once more. */
  let contado = '';
  /** When the last key was pressed that didn't tell its sign: a busy page gets what it writes later. */
  let pulsada: number | undefined;
  let ultimaLectura = Number.NEGATIVE_INFINITY;

  function agregar(signos: string, momento: number, lugar: EventTarget | null): void {
    if (!rafaga.sigue(momento)) {
      // The code before this one may still be here, where a busy page got the keys of both at once.
      terminar();
      const campo = campoEn(lugar);
      antes = campo && { campo, valor: campo.value };
    }
    rafaga.agregar(signos, momento);
    esperarFin();
  }

  function esperarFin(): void {
    clearTimeout(pausa);
    // The second pause lets in the keys that a busy page has kept waiting.
    pausa = setTimeout(() => {
      pausa = setTimeout(terminar);
    }, 150);
  }

  /** Empties the field out of sight. A code that was pasted or composed stands only there: no key told it. */
  function tomarEscrito(): string {
    const codigo = propio ? propio.value.trim() : '';
    if (propio) propio.value = '';
    return codigo;
  }

  /** Ends what is being typed. True when it's a code, which then stands in no field. `cierre`: the key after it. */
  function terminar(cierre?: number): boolean {
    clearTimeout(pausa);
    const codigo = rafaga.terminar(cierre, antes && antes.campo === propio ? 1 : undefined);
    // The field may have got the focus in the middle of a code: its end is no code of its own.
    const escrito = tomarEscrito();
    if (!codigo && escrito) {
      ultimaLectura = performance.now();
      entregar(escrito);
      return true;
    }
    // Where nobody waits for codes, a field gets them as text.
    const enTexto = antes !== undefined && antes.campo !== propio && esTexto(antes.campo);
    if (!codigo || (enTexto && !esperaCodigo())) return false;
    if (antes && antes.campo.value !== antes.valor) {
      antes.campo.value = antes.valor;
      for (const tipo of ['input', 'change']) antes.campo.dispatchEvent(new Event(tipo, { bubbles: true }));
    }
    ultimaLectura = performance.now();
    entregar(codigo);
    return true;
  }

  if (propio) propio.addEventListener('input', esperarFin);
  document.addEventListener(
    'keydown',
    (tecla) => {
      const { key, keyCode, repeat, target, timeStamp } = tecla;
      contado = signoDe(tecla);
      // Those of a keyboard on the screen. A trigger has no name either, and writes nothing.
      pulsada = key === 'Unidentified' && keyCode === 229 ? timeStamp : undefined;
      if (key === 'Enter' || key === 'Tab') {
        terminar(timeStamp);
        // Some readers take their time for the last key.
        if (timeStamp - ultimaLectura > 500) return;
        tecla.preventDefault();
        tecla.stopPropagation();
      } else if (contado && !repeat) {
        // A blank would press the button that has the focus, and a letter would choose from a list.
        const deLector = contado === ' ' ? rafaga.sigue(timeStamp) : rafaga.enSeguida(timeStamp);
        if (deLector && !esTexto(target)) tecla.preventDefault();
        agregar(contado, timeStamp, target);
      }
    },
    true,
  );
  // Some readers write without keys, the whole code at once. So do keyboards with the words that they offer, which have a
  // blank or no digit.
  document.addEventListener(
    'beforeinput',
    ({ data, inputType, isComposing, target, timeStamp }) => {
      const momento = pulsada ?? timeStamp;
      pulsada = undefined;
      if (inputType !== 'insertText' || isComposing || !data || data === contado) return;
      const esCodigo = deMano && !/^ | $/.test(data) && (/\d/.test(data) || target === propio);
      if (data.length === 1 || esCodigo) agregar(data, momento, target);
    },
    true,
  );
}

export const hayLectorCamara = puente?.camara?.leerCodigo !== undefined;

/** Reads a code that the user holds before the camera; nothing when he gave up. `fallo` stands before why it can't. */
export async function leerConCamara(
  fallo = '',
  opciones: OpcionesLectura = { conCambio: true },
): Promise<string | undefined> {
  const { lector, camara } = puente ?? {};
  lector?.cerrar();
  try {
    return await conEspera(async () => camara?.leerCodigo?.(opciones));
  } catch (error) {
    alerta(fallo + (error instanceof Error ? error.message : error));
    return undefined;
  } finally {
    trasCamara();
    lector?.abrir();
  }
}
