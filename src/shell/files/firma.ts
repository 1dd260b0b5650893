import './firma.css';
import { html } from 'lit-html';
import { Undo2 } from 'lucide';
import { elemento } from '../fragmento.ts';
import { icono } from '../iconos.ts';

export interface Firma {
  /** Nobody has signed yet. */
  vacia(): boolean;
  /** What was drawn, as the address of a PNG picture. */
  imagen(): string;
}

type Punto = [x: number, y: number];

/**
 * Makes a signature pad in a box, as wide as the box. The last stroke can be taken back with the pad's own
 * control, whose id is given.
 */
export function crearFirma(caja: HTMLElement, idDeshacer: string): Firma {
  const lienzo = elemento<HTMLCanvasElement>(html`<canvas aria-label="Firma"></canvas>`);
  const aviso = elemento(html`<p aria-hidden="true">Firma aquí</p>`);
  const deshacer = elemento<HTMLButtonElement>(
    html`<button id=${idDeshacer} class="secundario">${icono(Undo2)}Deshacer</button>`,
  );
  caja.replaceChildren(elemento(html`<div class="firma">${lienzo}${aviso}</div>`), deshacer);
  const ancho = caja.clientWidth;
  const alto = 200;
  const escala = window.devicePixelRatio;
  lienzo.style.height = `${alto}px`;
  Object.assign(lienzo, { width: ancho * escala, height: alto * escala });
  const tinta = lienzo.getContext('2d') as CanvasRenderingContext2D;
  tinta.scale(escala, escala);
  Object.assign(tinta, { lineWidth: 2.5, lineCap: 'round', lineJoin: 'round', strokeStyle: '#16324a' });

  const trazos: Punto[][] = [];
  function dibujar(): void {
    tinta.clearRect(0, 0, ancho, alto);
    aviso.hidden = trazos.length > 0;
    deshacer.disabled = !trazos.length;
    for (const trazo of trazos) {
      tinta.beginPath();
      // A tap is a dot.
      for (const punto of [...trazo.slice(0, 1), ...trazo]) tinta.lineTo(...punto);
      tinta.stroke();
    }
  }
  const seguir = (dedo: PointerEvent) => {
    const pasos = dedo.getCoalescedEvents?.() ?? [];
    // Who turns the phone has a wider or narrower pad on the screen.
    const estirado = ancho / lienzo.clientWidth;
    for (const { offsetX, offsetY } of pasos.length ? pasos : [dedo])
      trazos.at(-1)?.push([offsetX * estirado, offsetY]);
    dibujar();
  };
  lienzo.addEventListener('pointerdown', (dedo) => {
    lienzo.setPointerCapture(dedo.pointerId);
    trazos.push([]);
    seguir(dedo);
  });
  lienzo.addEventListener('pointermove', (dedo) => {
    if (lienzo.hasPointerCapture(dedo.pointerId)) seguir(dedo);
  });
  deshacer.addEventListener('click', () => {
    trazos.pop();
    dibujar();
  });
  dibujar();
  return {
    vacia: () => !trazos.length,
    imagen() {
      // Many viewers and converters put black under what is transparent.
      Object.assign(tinta, { globalCompositeOperation: 'destination-over', fillStyle: '#fff' });
      tinta.fillRect(0, 0, ancho, alto);
      tinta.globalCompositeOperation = 'source-over';
      return lienzo.toDataURL();
    },
  };
}
