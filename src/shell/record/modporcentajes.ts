import { html, svg } from 'lit-html';
import { elemento, porId } from '../fragmento.ts';

const vars = {
  size: 150,
  lineWidth: 15,
  /** Degrees clockwise from the top. */
  rotate: 0,
  colorfondo: '#efefef',
  color: '#555555',
};

/** A download that announces no total gives no number, or an infinite one; its ring is full. */
const parteDe = (valor: number): number => (Number.isNaN(valor) ? 1 : Math.min(1, Math.max(0, valor / 100)));

function anillo(valor: number): SVGElement {
  const { size, lineWidth, rotate, colorfondo, color } = vars;
  const centro = size / 2;
  const arco = (trazo: string, parte: number) => svg`
    <circle cx=${centro} cy=${centro} r=${(size - lineWidth) / 2} transform="rotate(${rotate - 90} ${centro} ${centro})"
      fill="none" stroke=${trazo} stroke-width=${lineWidth} stroke-linecap="round"
      pathLength="1" stroke-dasharray="${parte} 1" />`;
  const parte = parteDe(valor);
  const texto = `${valor}%`;
  return elemento<SVGElement>(html`
    <svg class="anillo" width=${size} height=${size} style="display: block; margin: auto; overflow: visible">
      ${arco(colorfondo, 1)}${parte > 0 ? arco(color, parte) : ''}
      <text x=${centro} y=${centro} text-anchor="middle" dominant-baseline="central"
        font-family="sans-serif" font-size=${Math.min(40, 220 / texto.length)} fill=${color}>${texto}</text>
    </svg>
  `);
}

/** Shows how much of a picture has arrived, in the box where it will appear. */
export const modporcentajes = {
  vars,
  fn: {
    /** Draws the ring in place of an earlier one; something else that the box shows first, as an icon, stays. */
    porcentaje(valor: number, id: string): void {
      const caja = porId(id);
      if (!caja) return;
      const anterior = caja.querySelector(':scope > .anillo');
      if (!caja.firstElementChild || caja.firstElementChild === anterior) caja.replaceChildren();
      else anterior?.remove();
      caja.append(anillo(valor));
    },
  },
};
