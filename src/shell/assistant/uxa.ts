import './asistente.css';
import { esIOS } from '../../platform/dispositivo.ts';
import { direccion } from '../../platform/red.ts';
import { oido, vibrar } from '../../platform/voz.ts';
import { apertura } from '../apertura.ts';
import { sesionPerdida } from '../caducidad.ts';
import { edicionActual } from '../ediciones.ts';
import { elemento, escribir, porId } from '../fragmento.ts';
import { marcadoSeguro } from '../marcado.ts';
import { link } from '../menu/accesos.ts';
import { sesion } from '../sesion.ts';
import { pedirConSesion } from '../solicitud.ts';
import { atributosAccion, direccionAccion } from './acciones.reglas.ts';
import { esperando, vistaModal } from './asistente.vistas.ts';
import { cerrar_modal } from './modal.ts';

const { edicion, segundaMarca } = edicionActual();

const opciones =
  edicion === 'kiosk' && !segundaMarca
    ? { idioma: 'es-ES', alternativas: 1, ventana: false }
    : { idioma: 'es-ES', alternativas: 10, ventana: true };

const mostrarEscucha = (escucha: boolean): void => {
  porId('button_uxa')?.setAttribute('aria-pressed', String(escucha));
};

/** Settles when the user has said all that he was asked for. */
let dicho: Promise<void> = Promise.resolve();

/** The phrase on the screen. What is answered to an earlier one comes too late. */
const frases = apertura();

/** An iPhone listens no longer than its button is held, which may be over before it has begun. */
let pulsado = false;

/** A device that is told to stop listening still gives the last of what it heard. */
const escuchas = apertura();

/** Shows the assistant's window over the page, with the side menu behind it. */
export function verModal(): HTMLElement {
  const modal =
    porId('uxa_modal') ?? document.body.appendChild(elemento(vistaModal(() => uxa.cerrar_modal())));
  modal.hidden = false;
  porId('modmenu_modal')?.style.setProperty('z-index', '19');
  return modal;
}

async function preguntar(frase: string): Promise<void> {
  const vigente = frases.abrir();
  const modal = verModal();
  const lugar = modal.querySelector('#uxa_content') as HTMLElement;
  escribir('uxa_search', frase);
  lugar.replaceChildren(elemento(esperando()));
  const solicitud = await pedirConSesion(
    direccion(sesion.leer('ip_kiv'), 'kivmovil/Uxa', { vSesion: sesion.leer('sesion_kiv') }),
    { cuerpo: frase.toLowerCase(), limite: 60_000 },
  ).desenlace;
  const sigue = () => vigente() && !modal.hidden;
  if (!sigue()) return;
  if (sesionPerdida(solicitud.texto)) return cerrar_modal();
  const respuesta = await marcadoSeguro(solicitud.texto, atributosAccion);
  if (!sigue()) return;
  const accion = [...respuesta.querySelectorAll<HTMLElement>('[data-accion]')]
    .map(({ dataset }) => direccionAccion(dataset.accion, dataset.valores))
    .find((una) => una !== undefined);
  if (respuesta.textContent?.trim() || respuesta.querySelector('img')) lugar.replaceChildren(respuesta);
  else lugar.textContent = 'El asistente no respondió. Inténtalo de nuevo.';
  if (!accion) return;
  // The next word may make another request of it.
  await dicho;
  if (sigue()) link(accion);
}

/** The voice assistant: it listens while its button is held, and shows or does what the server answers. */
export const uxa = {
  /** What was heard last, where it isn't sent before the button is let go. */
  comando: '',

  /** What a phrase does where the server isn't asked; the kiosk sets it. */
  ordenar: (_frase: string): void => {},

  press(): Promise<void> {
    pulsado = true;
    uxa.comando = '';
    return uxa.uxa_active();
  },

  press_up(): void {
    pulsado = false;
    mostrarEscucha(false);
    if (!esIOS) return;
    uxa.stop_uxa();
    if (!uxa.comando) return;
    vibrar(800);
    // The last words may still be on their way.
    setTimeout(() => uxa.comando && uxa.enviar(uxa.comando), 1000);
  },

  async uxa_active(): Promise<void> {
    if (!oido) return;
    try {
      await oido.disponible();
      if (!(await oido.permitido()) && !(await pedirPermiso())) return;
    } catch {
      return;
    }
    if (esIOS && !pulsado) return;
    if (esIOS) vibrar(800);
    mostrarEscucha(true);
    const vigente = escuchas.abrir();
    dicho = oido
      .escuchar(opciones, ([frase = '']) => {
        if (esIOS) uxa.comando = frase;
        else if (frase && vigente()) uxa.enviar(frase);
      })
      .catch(() => {})
      .finally(() => mostrarEscucha(false));
  },

  stop_uxa(): void {
    escuchas.cerrar();
    oido?.detener().catch(() => {});
  },

  /** Does what a phrase asks for. */
  enviar(frase: string): void {
    if (edicion === 'kiosk') return uxa.ordenar(frase);
    if (!esIOS) {
      vibrar(800);
      mostrarEscucha(false);
    }
    preguntar(frase);
  },

  /** Takes a phrase as if it had been heard. */
  test(frase: string): void {
    mostrarEscucha(true);
    uxa.enviar(frase);
  },

  cerrar_modal,
};

async function pedirPermiso(): Promise<boolean> {
  try {
    await oido?.pedirPermiso();
    return true;
  } catch {
    escribir('uxa_input', 'Sin los permisos necesarios');
    setTimeout(() => escribir('uxa_input', 'Asistente Uxa'), 15_000);
    return false;
  }
}
