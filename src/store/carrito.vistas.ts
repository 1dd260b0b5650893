import '../shell/sending/guardados.css';
import './carrito.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { Save, Send, Trash2 } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { filaConOpciones, type Opcion } from '../shell/list/opciones.ts';
import { cifra, divisas } from '../shell/numeros.ts';
import { barraEnviar, type Campo, campo } from '../shell/record/formulario.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { type Linea, totales } from './carrito.reglas.ts';

/** The tabs at the foot of both views of the store. */
export const pestanas = (
  elegida: 0 | 1,
  idPiezas: string,
  piezas: number,
  elegir: (cual: 0 | 1) => void,
): TemplateResult => html`
  <nav class="pestanas" role="tablist">
    <button role="tab" aria-selected=${elegida === 0} @click=${() => elegir(0)}>Catálogo</button>
    <button role="tab" aria-selected=${elegida === 1} @click=${() => elegir(1)}>
      Carrito <span id=${idPiezas} class="insignia">${piezas}</span>
    </button>
  </nav>
`;

const linea = (una: Linea, moneda: string, opciones: Opcion[]) => html`
  <li>
    ${filaConOpciones(
      'ficha',
      opciones,
      html`<div class="datos">
          <span class="suave">${una.codigo}</span>
          <strong>${una.nombre}</strong>
          <span>Precio unitario: ${divisas(una.precio)} <span class="moneda">${moneda}</span></span>
          <span>Cantidad: <b>${cifra(una.cantidad)}</b> ${una.unidad}</span>
        </div>
        <b class="importe">${divisas(una.valor)}</b>`,
    )}
  </li>
`;

interface Mandos {
  guardar(): void;
  enviar(): void;
  eliminar(): void;
  tabs_cata(cual: 0 | 1): void;
  /** What there is to do with a line. */
  opciones(linea: Linea): Opcion[];
}

interface Mostrado {
  lineas: Linea[];
  referencia: Campo;
  moneda: string;
  /** It lies on the device, where it can be deleted. */
  guardado: boolean;
}

export const vistaCarrito = (
  { lineas, referencia, moneda, guardado }: Mostrado,
  mandos: Mandos,
): TemplateResult => {
  const { subtotal, piezas } = totales(lineas);
  return html`
    <section id="carrito" class="vista">
      ${cabecera('Carrito', {
        controles: html`
          <button id="carrito_elim" class="simple" aria-label="Eliminar carrito" ?hidden=${!guardado} @click=${mandos.eliminar}>
            ${icono(Trash2)}
          </button>
          <button class="simple" aria-label="Guardar" @click=${mandos.guardar}>${icono(Save)}</button>
        `,
      })}
      <div class="formulario referencia-carrito">${campo(referencia)}</div>
      <ul id="carrito_productos" class="contenido">
        ${
          lineas.length
            ? repeat(
                lineas,
                ({ codigo }) => codigo,
                (una) => linea(una, moneda, mandos.opciones(una)),
              )
            : html`<li>${vacia('Sin registros')}</li>`
        }
      </ul>
      <footer id="carrito_subtotal">Subtotal: ${divisas(subtotal)}</footer>
      ${lineas.length ? barraEnviar('Enviar', mandos.enviar, Send) : nothing}
      ${pestanas(1, 'carrito_num_2', piezas, mandos.tabs_cata)}
    </section>
  `;
};
