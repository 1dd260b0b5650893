import { alLeerCodigo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { alerta } from './dialogs/dialogos.ts';
import { conEspera } from './espera.ts';
import { Rafaga } from './lector.reglas.ts';
import { vistaEnFrente } from './pila.ts';
import { sesion } from './sesion.ts';

type Receptor = (codigo: string) => void;

const receptores = new Map<string, Receptor>();

/** A question waits for its answer; a mere notice doesn't stop the next code. */
const preguntaAbierta = () => document.querySelector('dialog[open]:not(.aviso)') !== null;

const receptor = (): Receptor | undefined =>
  preguntaAbierta() ? undefined : receptores.get(vistaEnFrente() ?? '');

/**
 * From now on the codes that are read while this view is in sight are for `recibir`: each whole and once, whether the
 * handheld's own reader tells it or one types it, with or without Enter, into a field or beside it.
 */
export function alLeerEn(vista: string, recibir: Receptor): void {
  if (!receptores.size) escuchar();
  receptores.set(vista, recibir);
}

function escuchar(): void {
  alLeerCodigo((codigo) => receptor()?.(codigo));
  escucharTeclas();
}

/** Handhelds of these makers type what they read into the field that has the focus. */
export const escribeCodigos = (fabricantes = ['CHAINWAY']): boolean =>
  fabricantes.includes(sesion.leer('fabricante'));

type Campo = HTMLInputElement | HTMLTextAreaElement;

const esCampo = (objetivo: EventTarget | null): objetivo is Campo =>
  objetivo instanceof HTMLInputElement || objetivo instanceof HTMLTextAreaElement;

/** Separates the groups of a code; readers type it as Ctrl and ]. */
const separador = '\x1d';

function signoDe({ key, ctrlKey, altKey, metaKey }: KeyboardEvent): string | undefined {
  if (ctrlKey && key === ']') return separador;
  return key.length === 1 && !ctrlKey && !altKey && !metaKey ? key : undefined;
}

function escucharTeclas(): void {
  // A handheld has no keys that a person could type as fast on.
  const rafaga = new Rafaga(escribeCodigos(['CHAINWAY', 'Honeywell']) ? 3 : 4);
  let pausa: ReturnType<typeof setTimeout>;
  /** The field that the code is being typed into, as it was before. */
  let antes: { campo: Campo; valor: string } | undefined;

  function agregar(signos: string, { timeStamp, target }: Event): void {
    if (rafaga.agregar(signos, timeStamp))
      antes = esCampo(target) ? { campo: target, valor: target.value } : undefined;
    clearTimeout(pausa);
    pausa = setTimeout(terminar, 100);
  }

  /** True when a code was read, which then is in no field. */
  function terminar(): boolean {
    clearTimeout(pausa);
    const recibir = receptor();
    const codigo = rafaga.terminar();
    if (!codigo || !recibir) return false;
    if (antes) {
      antes.campo.value = antes.valor;
      antes.campo.dispatchEvent(new Event('input', { bubbles: true }));
    }
    recibir(codigo);
    return true;
  }

  // Inside a field the text itself counts: some readers send it without keys. Words that a phone's keyboard completes
  // are composed.
  document.addEventListener(
    'beforeinput',
    (entrada) => {
      if (entrada.inputType === 'insertText' && !entrada.isComposing && entrada.data)
        agregar(entrada.data, entrada);
    },
    true,
  );
  document.addEventListener(
    'keydown',
    (tecla) => {
      if (tecla.key === 'Enter' || tecla.key === 'Tab') {
        if (!terminar()) return;
        tecla.preventDefault();
        tecla.stopPropagation();
        return;
      }
      const signo = signoDe(tecla);
      if (signo && (signo === separador || !esCampo(tecla.target))) agregar(signo, tecla);
    },
    true,
  );
}

export const hayLectorCamara = puente?.camara?.leerCodigo !== undefined;

/** Reads a code that the user holds before the camera; nothing when he gave up. */
export async function leerConCamara(): Promise<string | undefined> {
  const { lector, camara } = puente ?? {};
  lector?.cerrar();
  try {
    return await conEspera(async () => camara?.leerCodigo?.());
  } catch (error) {
    alerta(error instanceof Error ? error.message : String(error));
    return undefined;
  } finally {
    lector?.abrir();
  }
}
