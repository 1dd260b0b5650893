import { html, nothing, type TemplateResult } from 'lit-html';
import { CircleCheck, CircleX, Info, TriangleAlert } from 'lucide';
import { elemento } from '../fragmento.ts';
import { icono } from '../iconos.ts';

interface OpcionesDialogo {
  id?: string;
  /** A tap beside the dialog leaves it open, so that no answer or typed text is lost to a slip. */
  firme?: boolean;
  /** It only says or asks something. Other dialogs wait until it is answered, and it waits for other messages. */
  mensaje?: boolean;
  /** Closes the dialog without an answer. */
  hasta?: AbortSignal;
  /** How many milliseconds after it came it goes by itself. */
  dura?: number;
}

/** The last message that was shown. */
let mensajeEnVista: HTMLDialogElement | undefined;
const enEspera: (() => void)[] = [];

/** The user reads one thing at a time. */
function enTurno(mostrar: () => void): void {
  if (mensajeEnVista?.open) enEspera.push(mostrar);
  else mostrar();
}

/** While a new dialog's content takes no taps yet, one inside reaches the dialog itself, as one beside it always does. */
function estaAlLado(marco: HTMLElement, { target, clientX, clientY }: MouseEvent): boolean {
  const { left, right, top, bottom } = marco.getBoundingClientRect();
  return target === marco && (clientX < left || clientX > right || clientY < top || clientY > bottom);
}

/**
 * Shows a dialog over everything and settles with the value of the button that closed it, or with the empty
 * text when the user went back without an answer.
 */
export function dialogo(
  contenido: TemplateResult,
  clase = '',
  { id, firme = false, mensaje = false, hasta, dura }: OpcionesDialogo = {},
): Promise<string> {
  const marco = elemento<HTMLDialogElement>(
    html`<dialog id=${id ?? nothing} class="dialogo ${clase} ${firme ? 'firme' : ''}"><form method="dialog">${contenido}</form></dialog>`,
  );
  let abierto = 0;
  // An Enter that is still held was meant for what lay below.
  marco.addEventListener('keydown', (tecla) => {
    const enBoton = (tecla.target as Element).closest('button') !== null;
    if (tecla.key === 'Enter' && tecla.repeat && enBoton) tecla.preventDefault();
  });
  marco.addEventListener('click', (toque) => {
    // The second tap of a hasty finger was meant for the button that opened the dialog.
    if (!firme && estaAlLado(marco, toque) && toque.timeStamp - abierto > 300) marco.close('');
  });
  return new Promise((listo) => {
    hasta?.addEventListener('abort', () => {
      marco.close('');
      listo('');
    });
    marco.addEventListener('close', () => {
      listo(marco.returnValue);
      marco.remove();
      for (const mostrar of enEspera.splice(0)) enTurno(mostrar);
    });
    enTurno(() => {
      if (hasta?.aborted) return;
      if (mensaje) mensajeEnVista = marco;
      document.body.append(marco);
      marco.showModal();
      abierto = performance.now();
      if (dura !== undefined) setTimeout(() => marco.close(''), dura);
    });
  });
}

/** What is told now, by its text. */
const abiertas = new Map<string, { leida: Promise<void>; repetir(): void }>();

/** Tells the user something. What happens again before he has read it is told once, with how often it was. */
export function alerta(texto: string, boton = 'Ok', dibujo?: Dibujo): Promise<void> {
  const abierta = abiertas.get(texto);
  if (abierta) {
    abierta.repetir();
    return abierta.leida;
  }
  let veces = 1;
  const cuenta = elemento(html`<p role="status"></p>`);
  const leida = dialogo(
    html`${dibujo && icono(dibujos[dibujo], dibujo)}
      <p>${texto}</p>
      ${cuenta}
      <div class="botones"><button value="ok" autofocus>${boton}</button></div>`,
    `alerta aviso ${dibujo ? 'con-icono' : ''}`,
    { mensaje: true },
  ).then(() => {
    abiertas.delete(texto);
  });
  const repetir = () => {
    cuenta.textContent = `${++veces} veces`;
  };
  abiertas.set(texto, { leida, repetir });
  return leida;
}

/** Tells what requests that run side by side find out together. How many they were is nothing to the user. */
export const alertaComun = (texto: string): Promise<void> => abiertas.get(texto)?.leida ?? alerta(texto);

/** Settles when the user has read all alerts, also those that wait for their turn: leaving the page would take them away. */
export const alertasLeidas = (): Promise<unknown> =>
  Promise.all([...abiertas.values()].map(({ leida }) => leida));

/**
 * Asks a question that has a yes and a no; going back counts as no. `alPaso`: codes that are read meanwhile go on to the
 * page, for a question that they needn't wait for.
 */
export async function confirmar(
  texto: string,
  si = 'Aceptar',
  no = 'Cancelar',
  { alPaso = false, hasta }: Pick<OpcionesDialogo, 'hasta'> & { alPaso?: boolean } = {},
): Promise<boolean> {
  const respuesta = await dialogo(
    html`<p>${texto}</p>
      <div class="botones"><button value="">${no}</button><button value="si" autofocus>${si}</button></div>`,
    alPaso ? 'alerta aviso' : 'alerta',
    { mensaje: true, firme: alPaso, hasta },
  );
  return respuesta === 'si';
}

/** Asks whether what was entered may go, before its form is left. `perdida` says what would be wrong then. */
export const dejarCambios = (perdida = 'Sus cambios se borrarán.'): Promise<boolean> =>
  confirmar(`${perdida} ¿Está seguro?`, 'OK');

/**
 * Lets the user pick one of several actions; the result is its place in the list, or nothing. `actual` is the place
 * of the one that is in force.
 */
export async function hojaAcciones(
  titulo: string,
  acciones: string[],
  actual?: number,
): Promise<number | undefined> {
  const elegida = await dialogo(
    html`${titulo ? html`<p>${titulo}</p>` : nothing}
      ${acciones.map((accion, n) => html`<button value=${n} aria-current=${n === actual}>${accion}</button>`)}
      <button value="" class="cancelar">Cancelar</button>`,
    'acciones',
    { mensaje: true },
  );
  return elegida === '' ? undefined : Number(elegida);
}

/**
 * Asks for a text; nothing comes back when the user gives up. `revisar` may refuse what was typed by saying why,
 * and the dialog stays open with it.
 */
export async function pedirTexto(
  titulo: string,
  opciones: {
    valor?: string;
    marcador?: string;
    boton?: string;
    /** Room for several lines. */
    largo?: boolean;
    revisar?(texto: string): string | undefined;
  } = {},
): Promise<string | undefined> {
  const { valor = '', marcador = '', boton = 'Aceptar', largo = false, revisar } = opciones;
  const campo = elemento<HTMLInputElement | HTMLTextAreaElement>(
    largo
      ? html`<textarea rows="4" placeholder=${marcador} aria-label=${titulo} .value=${valor} autofocus></textarea>`
      : html`<input placeholder=${marcador} aria-label=${titulo} .value=${valor} autocomplete="off" autofocus />`,
  );
  const motivo = elemento(html`<p class="error" role="alert"></p>`);
  const comprobar = (toque: Event) => {
    motivo.textContent = revisar?.(campo.value) ?? '';
    if (!motivo.textContent) return;
    toque.preventDefault();
    campo.focus();
  };
  const respuesta = await dialogo(
    html`<h2>${titulo}</h2>
      ${campo}${motivo}
      <div class="botones">
        <button type="button" @click=${cerrarSinRespuesta}>Cancelar</button>
        <button value="si" @click=${comprobar}>${boton}</button>
      </div>`,
    'con-texto',
    { firme: true },
  );
  return respuesta === 'si' ? campo.value : undefined;
}

/** For a button that the keyboard's Enter must not press. */
const cerrarSinRespuesta = (toque: Event) =>
  (toque.currentTarget as HTMLElement).closest('dialog')?.close('');

const dibujos = { warning: TriangleAlert, error: CircleX, success: CircleCheck, info: Info };

export type Dibujo = keyof typeof dibujos;

export const conIcono = (dibujo: Dibujo, titulo: string): TemplateResult =>
  html`${icono(dibujos[dibujo], dibujo)}<h2>${titulo}</h2>`;

let ultimoResultado: AbortController | undefined;

/**
 * Tells how something went, until the user has read it or the next result takes its place. What went well goes by
 * itself. True when the user says that he has read it.
 */
export async function avisoResultado(dibujo: Dibujo, titulo: string, texto = ''): Promise<boolean> {
  ultimoResultado?.abort();
  ultimoResultado = new AbortController();
  const respuesta = await dialogo(
    html`${conIcono(dibujo, titulo)} ${texto && html`<p>${texto}</p>`}
      <div class="botones"><button value="ok" autofocus>OK</button></div>`,
    'con-icono aviso',
    { mensaje: true, hasta: ultimoResultado.signal, ...(dibujo === 'success' && { dura: 4000 }) },
  );
  return respuesta === 'ok';
}

/** What only tells something. What is `firme` lets codes through too, but has an answer to give or work to show. */
const soloAvisos = 'dialog.aviso:not(.firme)[open]';

/** Takes away what only tells something: whoever reads the next code has gone on. */
export function cerrarAvisos(): void {
  for (const aviso of document.querySelectorAll<HTMLDialogElement>(soloAvisos)) aviso.close('');
}

/** Settles once nothing is in sight that only tells something. */
export async function avisosLeidos(): Promise<void> {
  const aviso = document.querySelector(soloAvisos);
  if (!aviso) return;
  await new Promise((cerrado) => aviso.addEventListener('close', cerrado, { once: true }));
  await avisosLeidos();
}

/** Tells how something went. It needs no answer and goes by itself. */
export async function avisoBreve(dibujo: Dibujo, titulo: string, milisegundos = 3000): Promise<void> {
  await dialogo(conIcono(dibujo, titulo), 'con-icono aviso', { mensaje: true, dura: milisegundos });
}
