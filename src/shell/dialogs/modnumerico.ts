import './modnumerico.css';
import { html, type TemplateResult } from 'lit-html';
import { elemento, escribir, porId } from '../fragmento.ts';
import { nuevaRafaga } from '../lector.ts';
import { alerta } from './dialogos.ts';
import { aceptable, numeroTecleado, type Pantalla, pulsar, teclaDe } from './modnumerico.reglas.ts';

/** How the numeric keypad behaves since it was last opened. */
let modo = '';
let pantalla: Pantalla = { texto: '', intacto: false };
/** What OK does with the text of the display. */
let tomar = (_texto: string): void => {};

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

function mostrarNumero(nueva: Pantalla): void {
  pantalla = nueva;
  mostrar(numerico, pantalla.texto);
  porId(numerico.pantalla)?.classList.toggle('intacto', pantalla.intacto);
}

const pulsarTecla = (tecla: string): void => mostrarNumero(pulsar(pantalla, tecla, modo));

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
          <output><span id=${ids.pantalla}></span></output>
          <span id=${ids.rotulo} class="unidad"></span>
          ${teclas}
        </div>
      </dialog>
    `),
  );
}

interface Apertura {
  rotulo: string;
  /** What the value is for, above the keys. */
  nombre?: string;
  /** Gets the text at OK; true when it was taken. */
  tomar(texto: string): boolean;
}

/** Shows a keypad until a value is taken. Nothing comes back when the user gives up. */
function abrir(ids: Ids, { rotulo, nombre = '', ...resto }: Apertura): Promise<string | undefined> {
  const marco = marcoDe(ids) as HTMLDialogElement;
  poner(ids.rotulo, rotulo, Math.max(...rotulo.split(/\s/).map(({ length }) => length)));
  (marco.querySelector('.que-se-teclea') as HTMLElement).textContent = nombre;
  if (!marco.open) marco.showModal();
  return new Promise((listo) => {
    tomar = (texto) => {
      if (!resto.tomar(texto)) return;
      listo(texto);
      cerrar(ids);
    };
    marco.addEventListener('close', function alCerrar() {
      // The browser tells it late: by now the next number may be asked for.
      if (marco.open) return;
      marco.removeEventListener('close', alCerrar);
      listo(undefined);
    });
  });
}

function aceptar(ids: Ids, vale: (texto: string) => boolean, motivo: string): void {
  const texto = leer(ids);
  if (vale(texto)) tomar(texto);
  else alerta(motivo);
}

const aceptarNumero = (): void =>
  aceptar(numerico, (texto) => aceptable(texto, modo), 'El valor no puede ser 0.');

const tecla = (texto: string, alTocar: () => void, clase = '') =>
  html`<button type="button" class=${clase} @click=${alTocar}>${texto}</button>`;

const teclaNumerica = (texto: string, clase = '') => tecla(texto, () => pulsarTecla(texto), clase);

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
  ${tecla('OK', () => aceptar(calificaciones, Boolean, 'El valor no puede estar en blanco.'), 'aceptar')}
`;

/** Keys of a real keyboard. A code that a reader types is no number: what it changed is taken back. */
function escucharTeclado(): (tecla: KeyboardEvent) => void {
  const rafaga = nuevaRafaga();
  let antes = pantalla;
  let pausa: ReturnType<typeof setTimeout>;
  const esCodigo = (cierre?: number): boolean => {
    clearTimeout(pausa);
    if (!rafaga.terminar(cierre)) return false;
    mostrarNumero(antes);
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
      if (!rafaga.sigue(timeStamp)) antes = pantalla;
      rafaga.agregar(key, timeStamp);
      clearTimeout(pausa);
      pausa = setTimeout(esCodigo, 150);
    }
    const pulsada = teclaDe(key);
    if (pulsada) pulsarTecla(pulsada);
  };
}

/** What a number is asked for with. */
interface PeticionNumero {
  /** Stands there until the first digit. */
  inicio?: string | number;
  /** What the number is for: a product, a box. */
  nombre?: string | undefined;
  unidad?: string;
  /** One of the keypad's modes; only in "cont_fisico" the number may be 0. */
  modo?: string;
  /** Said when there is none yet. */
  vacio?: string;
  /** Why a number can't be taken. The user is told, and goes on typing. */
  revisar?(numero: number): string | undefined;
}

/**
 * Asks for a number with keys for people who type with one thumb, and gives it as it was typed, zeros in front too. Nothing
 * comes back when the user gives up.
 */
export function teclearTexto({
  inicio = '',
  nombre = '',
  unidad = '',
  modo: teclas = '',
  vacio = 'Escribe un número.',
  revisar,
}: PeticionNumero): Promise<string | undefined> {
  if (!porId(numerico.teclado)) agregar(numerico, 'Teclado numérico', teclasNumericas(), escucharTeclado());
  modo = teclas;
  mostrarNumero({ texto: String(inicio), intacto: inicio !== '' });
  return abrir(numerico, {
    rotulo: unidad,
    nombre,
    tomar(texto) {
      const numero = numeroTecleado(texto);
      const motivo = numero === undefined ? vacio : revisar?.(numero);
      if (motivo) alerta(motivo);
      return !motivo;
    },
  });
}

/** The same for callers that compute with it. */
export async function teclearNumero(peticion: PeticionNumero): Promise<number | undefined> {
  const texto = await teclearTexto(peticion);
  return texto === undefined ? undefined : numeroTecleado(texto);
}

/** Lets the user choose one of these grades, twenty at most. */
export function calificar(inicio: string, titulo: string, notas: string[]): Promise<string | undefined> {
  const ofrecidas = notas.slice(0, 20);
  marcoDe(calificaciones)?.remove();
  const marco = agregar(calificaciones, titulo, teclasCalificacion(ofrecidas));
  porId(calificaciones.teclado)?.classList.add('calificaciones');
  marco.style.setProperty('--filas', String(2 + Math.ceil(ofrecidas.length / 4)));
  mostrar(calificaciones, inicio);
  return abrir(calificaciones, { rotulo: titulo, tomar: () => true });
}
