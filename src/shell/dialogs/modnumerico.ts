import './modnumerico.css';
import { html, type TemplateResult } from 'lit-html';
import { elemento, escribir, porId } from '../fragmento.ts';
import { nuevaRafaga } from '../lector.ts';
import { alerta } from './dialogos.ts';
import { aceptable, numeroTecleado, pulsar, teclaDe } from './modnumerico.reglas.ts';

const vars = {
  /** The numeric keypad is on the page. */
  render: false,
  /** A grade keypad is on the page. */
  rendercalf: false,
  cantidad: '' as string | number,
  /** What OK does: it reads the display, and closes the keypad when it takes the value. */
  callback: (): void => {},
  /** The caller's row. */
  num: 0,
};

/** How the numeric keypad behaves since it was last opened. */
let modo = '';

interface Ids {
  teclado: string;
  fondo: string;
  pantalla: string;
  rotulo: string;
}

const numerico: Ids = {
  teclado: 'modnumericotemplate',
  fondo: 'modnumericomodal',
  pantalla: 'modnumericototal',
  rotulo: 'modnumericounidad',
};

const calificaciones: Ids = {
  teclado: 'modclasifictemplate',
  fondo: 'modcalificmodal',
  pantalla: 'modcalifictotal',
  rotulo: 'modcalificunidad',
};

const leer = (ids: Ids): string => porId(ids.pantalla)?.textContent ?? '';

/** Writes a text as large as it fits: `signos` is how many of it stand in a line. */
function poner(id: string, texto: string, signos: number): void {
  escribir(id, texto);
  porId(id)?.style.setProperty('--signos', String(signos));
}

const mostrar = (ids: Ids, texto: string): void => poner(ids.pantalla, texto, texto.length);

const marcoDe = (ids: Ids) => porId(ids.teclado)?.closest('dialog');

const cerrar = (ids: Ids): void => marcoDe(ids)?.close();

function agregar(
  ids: Ids,
  nombre: string,
  teclas: TemplateResult,
  alTeclear?: (tecla: KeyboardEvent) => void,
): HTMLElement {
  return document.body.appendChild(
    elemento(html`
      <dialog class="marco-teclado" aria-label=${nombre} @keydown=${alTeclear}>
        <div id=${ids.fondo} class="teclado-fondo" @click=${() => cerrar(ids)}></div>
        <p class="que-se-teclea"></p>
        <div id=${ids.teclado} class="teclado" tabindex="-1" autofocus>
          <output id=${ids.pantalla}></output>
          <span id=${ids.rotulo} class="unidad"></span>
          ${teclas}
        </div>
      </dialog>
    `),
  );
}

/** The last grade keypad. A caller may have taken its keys away, but never what holds them. */
let ultimasNotas: HTMLElement | undefined;

interface Apertura {
  cantidad: string | number | null | undefined;
  num: number;
  callback: () => void;
  rotulo: string;
  /** What the value is for, above the keys. */
  nombre?: string;
}

function abrir(ids: Ids, { cantidad, num, callback, rotulo, nombre = '' }: Apertura): void {
  Object.assign(vars, { cantidad: cantidad ?? '', num, callback });
  mostrar(ids, String(vars.cantidad));
  poner(ids.rotulo, rotulo, Math.max(...rotulo.split(/\s/).map(({ length }) => length)));
  const marco = marcoDe(ids);
  if (!marco) return;
  (marco.querySelector('.que-se-teclea') as HTMLElement).textContent = nombre;
  if (!marco.open) marco.showModal();
}

function aceptar(vale: boolean, motivo: string): void {
  if (vale) vars.callback();
  else alerta(motivo);
}

const aceptarNumero = (): void => aceptar(aceptable(leer(numerico), modo), 'El valor no puede ser 0.');

const tecla = (texto: string, alTocar: () => void, clase = '') =>
  html`<button type="button" class=${clase} @click=${alTocar}>${texto}</button>`;

const teclaNumerica = (texto: string, clase = '') =>
  tecla(texto, () => mostrar(numerico, pulsar(leer(numerico), texto, modo)), clase);

const teclasNumericas = () => html`
  ${['7', '8', '9'].map((digito) => teclaNumerica(digito))} ${teclaNumerica('C', 'borrar')}
  ${['4', '5', '6'].map((digito) => teclaNumerica(digito))}
  ${tecla('OK', aceptarNumero, 'aceptar')}
  ${['1', '2', '3'].map((digito) => teclaNumerica(digito))}
  ${teclaNumerica('-1', 'paso')} ${teclaNumerica('0')} ${teclaNumerica('+1', 'paso')} ${teclaNumerica('.')}
`;

const teclasCalificacion = (notas: string[]) => html`
  ${notas.map((nota) => tecla(nota, () => mostrar(calificaciones, nota), nota.length > 4 ? 'larga' : ''))}
  ${tecla('C', () => mostrar(calificaciones, ''), 'borrar')}
  ${tecla('OK', () => aceptar(leer(calificaciones) !== '', 'El valor no puede estar en blanco.'), 'aceptar')}
`;

/** Keys of a real keyboard. A code that a reader types is no number: what it changed is taken back. */
function escucharTeclado(): (tecla: KeyboardEvent) => void {
  const rafaga = nuevaRafaga();
  let antes = '';
  let pausa: ReturnType<typeof setTimeout>;
  const esCodigo = (cierre?: number): boolean => {
    clearTimeout(pausa);
    if (!rafaga.terminar(cierre)) return false;
    mostrar(numerico, antes);
    return true;
  };
  return (evento) => {
    const { key, ctrlKey, altKey, metaKey, repeat, timeStamp } = evento;
    if (ctrlKey || altKey || metaKey) return;
    if (key === 'Enter') {
      evento.preventDefault();
      if (!esCodigo(timeStamp) && !repeat) aceptarNumero();
      return;
    }
    // A key that is held down is as fast as a reader.
    if (key.length === 1 && !repeat) {
      if (!rafaga.sigue(timeStamp)) antes = leer(numerico);
      rafaga.agregar(key, timeStamp);
      clearTimeout(pausa);
      pausa = setTimeout(esCodigo, 100);
    }
    const pulsada = teclaDe(key);
    if (pulsada) mostrar(numerico, pulsar(leer(numerico), pulsada, modo));
  };
}

/** What a number is asked for with. */
interface PeticionNumero {
  inicio?: string | number;
  /** What the number is for: a product, a box. */
  nombre?: string;
  unidad?: string;
  /** One of the keypad's modes; only in "cont_fisico" the number may be 0. */
  modo?: string;
  /** Why a number can't be taken. The user is told, and goes on typing. */
  revisar?(numero: number): string | undefined;
}

/** Asks for a number with the keypad. Nothing comes back when the user gives up. */
export function teclearNumero({
  inicio = '',
  nombre,
  unidad = '',
  modo: teclas = '',
  revisar,
}: PeticionNumero): Promise<number | undefined> {
  return new Promise((listo) => {
    const tomar = () => {
      const numero = numeroTecleado(leer(numerico));
      const motivo = numero === undefined ? 'Escribe un número.' : revisar?.(numero);
      if (motivo) return void alerta(motivo);
      listo(numero);
      cerrar(numerico);
    };
    modnumerico.fn.iniciar(inicio, 0, tomar, unidad, teclas, nombre);
    const marco = marcoDe(numerico);
    marco?.addEventListener('close', function alCerrar() {
      // The browser tells it late: by now the next number may be asked for.
      if (marco.open) return;
      marco.removeEventListener('close', alCerrar);
      listo(undefined);
    });
  });
}

/**
 * Keypads over the page, for people who type with one thumb. The typed text stays in the display, where the
 * caller's callback reads it; only the callback, or going back, closes it.
 */
export const modnumerico = {
  vars,
  fn: {
    iniciar(
      cantidad: string | number,
      num: number,
      callback: () => void,
      unidad = '',
      modoTeclas = '',
      nombre = '',
    ): void {
      modo = modoTeclas;
      if (!vars.render) agregar(numerico, 'Teclado numérico', teclasNumericas(), escucharTeclado());
      vars.render = true;
      abrir(numerico, { cantidad, num, callback, rotulo: unidad, nombre });
    },

    ocultar: (): void => cerrar(numerico),

    /** Each call offers its own grades, twenty at most. */
    inicia_calif(
      cantidad: string | number,
      num: number,
      callback: () => void,
      titulo: string,
      notas: string[],
    ): void {
      ultimasNotas?.remove();
      const ofrecidas = notas.slice(0, 20);
      ultimasNotas = agregar(calificaciones, titulo, teclasCalificacion(ofrecidas));
      porId(calificaciones.teclado)?.classList.add('calificaciones');
      ultimasNotas.style.setProperty('--filas', String(2 + Math.ceil(ofrecidas.length / 4)));
      vars.rendercalf = true;
      abrir(calificaciones, { cantidad, num, callback, rotulo: titulo });
    },

    ocultar_calif: (): void => cerrar(calificaciones),
  },
};
