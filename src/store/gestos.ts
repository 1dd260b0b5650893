import './gestos.css';
import { html, render } from 'lit-html';
import { HandTouch } from './manos.ts';
import { PaneCarousel } from './paneles.ts';

const kiosko = 'kiosko.html?_KIOSKO';
const cinco = [1, 2, 3, 4, 5];

render(
  html`
    <header class="cabecera">
      <a href=${kiosko} aria-label="Volver al kiosco">‹ Kiosco</a>
      <h1>Gestos</h1>
    </header>
    <main class="gestos">
      <div id="panes">
        ${cinco.map(
          (columna) => html`
            <div class="pane columna${columna}">
              ${cinco.map(
                (fila) =>
                  html`<div class="pane" style="--sombra-pane: ${(fila - 1) * 0.2}">${columna}.${fila}</div>`,
              )}
            </div>
          `,
        )}
      </div>
      <p id="estado" role="status">Arrastra con el dedo, o mueve la mano frente a la cámara</p>
      <video width="320" height="240" playsinline muted></video>
      <canvas width="320" height="240"></canvas>
    </main>
  `,
  document.body,
);

const marco = document.querySelector('#panes') as HTMLElement;
new PaneCarousel(marco, 'horizontal');
for (const columna of marco.children) new PaneCarousel(columna as HTMLElement, 'vertical');

/** The next shopper finds the kiosk's start. A hand before the camera touches the page too. */
let regreso: ReturnType<typeof setTimeout>;
function esperarGesto(segundos = 30): void {
  clearTimeout(regreso);
  regreso = setTimeout(() => location.replace(kiosko), segundos * 1000);
}
for (const gesto of ['touchstart', 'touchmove', 'pointerdown', 'keydown'])
  document.addEventListener(gesto, () => esperarGesto(), { passive: true });
// On a slow tablet the detector takes its time to load, and the shopper stands there.
esperarGesto(120);

/** The whole range of the camera's picture is a large screen, so that a small move of the hand drags far. */
HandTouch.start(
  marco,
  document.querySelector('video') as HTMLVideoElement,
  document.querySelector('canvas') as HTMLCanvasElement,
  {
    transform: (mano, video, target) => ({
      x: ((mano.left + mano.width / 2) / video.width) * 1920,
      y: ((mano.top + mano.height / 2) / video.height) * 1200,
      target,
    }),
  },
)
  .catch((error) => {
    console.warn('manos:', error);
    (document.querySelector('#estado') as HTMLElement).textContent =
      'No se pudo usar la cámara. Arrastra con el dedo.';
  })
  .finally(() => esperarGesto());

performance.mark('usable');
