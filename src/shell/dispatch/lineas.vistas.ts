import './lineas.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { Barcode } from 'lucide';
import { icono } from '../iconos.ts';
import { celdaMiniatura } from '../list/modcache.ts';
import { filaConOpciones, type Opcion } from '../list/opciones.ts';
import { cabe } from '../vistas.ts';

/** One side of a card's foot: what is counted, and how much of it there is. With `alTocar` it is a button. */
interface Cuenta {
  rotulo: unknown;
  valor: unknown;
  alTocar?: () => void;
}

interface Tarjeta {
  codigo: string;
  nombre: string;
  /** The code that was read last is on this product. */
  leida?: boolean;
  /** What else tells the product from others. */
  datos: unknown;
  /** Stands between what the product is and how much of it there is. */
  nota?: unknown;
  cuentas: Cuenta[];
  /** What a tap offers. Without any the card is only to be read. */
  opciones?: Opcion[];
}

const cuenta = ({ rotulo, valor, alTocar }: Cuenta) => {
  // Two numbers may stand in two lines.
  const numeros = ['string', 'number'].includes(typeof valor) && `${valor}`.match(/\S+\s*/g)?.map(cabe);
  const dicho = html`<small>${rotulo}</small><b>${numeros || valor}</b>`;
  return alTocar
    ? html`<button class="secundario" @click=${alTocar}>${dicho}</button>`
    : html`<p>${dicho}</p>`;
};

/** A product of a document, found by its picture, with what there is to count of it. */
export const tarjeta = ({
  codigo,
  nombre,
  leida = false,
  datos,
  nota,
  cuentas,
  opciones,
}: Tarjeta): TemplateResult => html`
  <div class="tarjeta-linea ${leida ? 'leida' : ''}">
    ${filaConOpciones(
      'ficha',
      opciones,
      html`${celdaMiniatura('I', codigo, 'grande')}
        <div class="datos">
          <strong>${codigo}</strong>
          <span class="marca" role="img" aria-label="Leído" ?hidden=${!leida}>${icono(Barcode)}</span>
          <p><strong>${nombre}</strong></p>
          ${datos}
        </div>`,
    )}
    ${nota ?? nothing}
    <div class="cuentas">${cuentas.map(cuenta)}</div>
  </div>
`;

/** Draws a line only when it differs from what stands there: a document has hundreds, and a code changes one of them. */
export const sinCambios = (linea: object, leida: boolean, dibujar: (leida: boolean) => TemplateResult) =>
  guard([linea, leida], () => dibujar(leida));
