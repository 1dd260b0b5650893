import './carrusel.css';
import { html } from 'lit-html';
import { ChevronLeft, ChevronRight } from 'lucide';
import { elemento } from '../fragmento.ts';
import { icono } from '../iconos.ts';

export interface Carrusel {
  /** Jumps, without showing the slides between. */
  irA(posicion: number): void;
}

/**
 * Turns an element whose children are slides into a carousel: swiped by hand, with a dot for each slide and
 * buttons for the next and the one before. The browser does the swiping itself, so it stays smooth.
 */
export function carrusel(
  pista: HTMLElement,
  opciones: { desde?: number; alCambiar?(posicion: number): void; idPunto?(posicion: number): string },
): Carrusel {
  const laminas = [...pista.children];
  let actual = -1;
  const ir = (posicion: number) => pista.scrollTo({ left: posicion * pista.clientWidth, behavior: 'smooth' });
  const puntos = laminas.map((_, n) =>
    elemento(html`<button class="punto" aria-label="Lámina ${n + 1}" @click=${() => ir(n)}></button>`),
  );
  const anterior = elemento(
    html`<button class="simple" aria-label="Anterior" @click=${() => ir(actual - 1)}>${icono(ChevronLeft)}</button>`,
  );
  const siguiente = elemento(
    html`<button class="simple" aria-label="Siguiente" @click=${() => ir(actual + 1)}>${icono(ChevronRight)}</button>`,
  );
  const marcar = (posicion: number) => {
    // A carousel that is taken away still reports its last movement.
    if (posicion === actual || !pista.isConnected) return;
    actual = posicion;
    puntos.forEach((punto, n) => {
      punto.classList.toggle('actual', n === posicion);
    });
    anterior.style.visibility = posicion === 0 ? 'hidden' : 'visible';
    siguiente.style.visibility = posicion === laminas.length - 1 ? 'hidden' : 'visible';
    opciones.alCambiar?.(posicion);
  };
  pista.classList.add('carrusel');
  pista.after(
    elemento(html`<div class="carrusel-mandos">${anterior}<span>${puntos}</span>${siguiente}</div>`),
  );
  puntos.forEach((punto, n) => {
    if (opciones.idPunto) punto.id = opciones.idPunto(n);
  });
  pista.addEventListener('scroll', () => marcar(Math.round(pista.scrollLeft / pista.clientWidth)));
  const colocar = () => pista.scrollTo({ left: actual * pista.clientWidth, behavior: 'instant' });
  const irA = (posicion: number) => {
    marcar(posicion);
    colocar();
  };
  irA(opciones.desde ?? 0);
  // While it's hidden nothing can move, and a turned phone has other widths. A picture that comes changes only the height.
  let ancho = pista.clientWidth;
  new ResizeObserver(() => {
    if (pista.clientWidth === ancho) return;
    ancho = pista.clientWidth;
    colocar();
  }).observe(pista);
  return { irA };
}
