import './modnumerico.css';
import { html, type TemplateResult } from 'lit-html';
import { elemento, escribir, porId } from '../fragmento.ts';
import { alerta, alertDismissed } from './dialogos.ts';
import { aceptable, pulsar } from './modnumerico.reglas.ts';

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

function agregar(ids: Ids, nombre: string, teclas: TemplateResult): void {
  document.body.append(
    elemento(html`<div id=${ids.fondo} class="teclado-fondo" @click=${() => mostrar(ids, false)}></div>`),
    elemento(html`
      <div id=${ids.teclado} class="teclado" role="dialog" aria-label=${nombre}>
        <output id=${ids.pantalla}></output>
        <span id=${ids.rotulo} class="unidad"></span>
        ${teclas}
      </div>
    `),
  );
}

function mostrar(ids: Ids, abierto: boolean): void {
  porId(ids.fondo)?.classList.toggle('abierto', abierto);
  const teclado = porId(ids.teclado);
  if (teclado) teclado.hidden = !abierto;
}

function abrir(ids: Ids, cantidad: string | number, num: number, callback: () => void, rotulo: string): void {
  Object.assign(vars, { cantidad, num, callback });
  escribir(ids.pantalla, cantidad);
  escribir(ids.rotulo, rotulo);
  mostrar(ids, true);
}

function aceptar(vale: boolean, motivo: string): void {
  if (vale) vars.callback();
  else alerta(motivo).then(alertDismissed);
}

const tecla = (texto: string, alTocar: () => void, clase = '') =>
  html`<button class=${clase} @click=${alTocar}>${texto}</button>`;

const teclaNumerica = (texto: string, clase = '') =>
  tecla(texto, () => escribir(numerico.pantalla, pulsar(leer(numerico), texto, modo)), clase);

const teclasNumericas = () => html`
  ${['7', '8', '9'].map((digito) => teclaNumerica(digito))} ${teclaNumerica('C', 'borrar')}
  ${['4', '5', '6'].map((digito) => teclaNumerica(digito))}
  ${tecla('OK', () => aceptar(aceptable(leer(numerico), modo), 'El valor no puede ser 0.'), 'aceptar')}
  ${['1', '2', '3'].map((digito) => teclaNumerica(digito))}
  ${teclaNumerica('-1', 'paso')} ${teclaNumerica('0')} ${teclaNumerica('+1', 'paso')} ${teclaNumerica('.')}
`;

const teclasCalificacion = (notas: string[]) => html`
  ${notas.map((nota) => tecla(nota, () => escribir(calificaciones.pantalla, nota), nota.length > 4 ? 'larga' : ''))}
  ${tecla('C', () => escribir(calificaciones.pantalla, ''), 'borrar')}
  ${tecla('OK', () => aceptar(leer(calificaciones) !== '', 'El valor no puede estar en blanco.'), 'aceptar')}
`;

/**
 * Keypads over the page, for people who type with one thumb. The typed text stays in the display, where the
 * caller's callback reads it; only the callback, or a tap beside the keypad, closes it.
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
    ): void {
      modo = modoTeclas;
      if (!vars.render) agregar(numerico, 'Teclado numérico', teclasNumericas());
      vars.render = true;
      abrir(numerico, cantidad, num, callback, unidad);
    },

    ocultar: (): void => mostrar(numerico, false),

    /** Each call offers its own grades, twenty at most. */
    inicia_calif(
      cantidad: string | number,
      num: number,
      callback: () => void,
      titulo: string,
      notas: string[],
    ): void {
      porId(calificaciones.teclado)?.remove();
      porId(calificaciones.fondo)?.remove();
      agregar(calificaciones, titulo, teclasCalificacion(notas.slice(0, 20)));
      porId(calificaciones.teclado)?.classList.add('calificaciones');
      vars.rendercalf = true;
      abrir(calificaciones, cantidad, num, callback, titulo);
    },

    ocultar_calif: (): void => mostrar(calificaciones, false),
  },
};
