import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

declare global {
  interface Window {
    /** Where the hand stands in the film's picture, 640 pixels wide; 0 is out of it. */
    mano: number;
  }
}

/** Holds a film of a hand before the camera. */
function filmar(): void {
  const lienzo = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
  const pincel = lienzo.getContext('2d') as CanvasRenderingContext2D;
  // Without shades the detector takes it for a drawing.
  const parte = (x: number, y: number, ancho: number, alto: number, giro = 0, redondo = ancho / 2) => {
    pincel.save();
    pincel.translate(x, y);
    pincel.rotate(giro);
    const piel = pincel.createLinearGradient(-ancho / 2, 0, ancho / 2, 0);
    piel.addColorStop(0, '#b97d5d');
    piel.addColorStop(0.4, '#e8b593');
    piel.addColorStop(1, '#b97d5d');
    pincel.fillStyle = piel;
    pincel.beginPath();
    pincel.roundRect(-ancho / 2, -alto, ancho, alto + 20, redondo);
    pincel.fill();
    pincel.restore();
  };
  window.mano = 0;
  setInterval(() => {
    pincel.fillStyle = '#dfe6ea';
    pincel.fillRect(0, 0, 640, 480);
    const x = window.mano;
    if (!x) return;
    parte(x - 42, 210, 27, 95, -0.18);
    parte(x - 14, 200, 29, 112, -0.05);
    parte(x + 15, 202, 28, 104, 0.07);
    parte(x + 42, 215, 24, 78, 0.22);
    parte(x - 52, 280, 32, 85, -0.85);
    parte(x, 480, 72, 180);
    parte(x, 310, 116, 115, 0, 40);
  }, 33);
  navigator.mediaDevices.getUserMedia = async () => lienzo.captureStream(30);
}

test('a hand before the camera drags the panes as a finger does', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.addInitScript(filmar);
  await pagina.goto(pagina.url().replace('inicio', '1'));
  // Without a graphics chip the detector leaves the page hardly any time, so the page itself moves the hand and looks.
  const visto = await pagina.evaluate(async () => {
    const marco = document.querySelector('#panes') as HTMLElement;
    const [primera, segunda] = marco.children as unknown as HTMLElement[];
    const tocado = (tipo: string) =>
      new Promise((listo) => marco.addEventListener(tipo, listo, { once: true }));
    window.mano = 200;
    await tocado('touchstart');
    window.mano = 280;
    let arrastrada = '';
    // The picture is a mirror's.
    while (!/-[2-9]\d/.test(arrastrada)) {
      await tocado('touchmove');
      arrastrada = primera?.style.transform ?? '';
    }
    window.mano = 0;
    await tocado('touchend');
    return { arrastrada, enVista: segunda?.style.transform };
  });
  expect(visto).toEqual({ arrastrada: expect.stringMatching(/-[2-9]\d/), enVista: 'translateX(0%)' });
}, 120_000);

test('without a camera a finger turns the panes, each drag in its own direction', async () => {
  const pagina = await app.abrir('1');
  await pagina.getByText('No se pudo usar la cámara').waitFor();
  const raton = await pagina.context().newCDPSession(pagina);
  const arrastrar = async (dx: number, dy: number) => {
    const en = (parte: number) => [{ x: 200 + dx * parte, y: 300 + dy * parte }];
    await raton.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: en(0) });
    for (const parte of [0.3, 0.6, 1])
      await raton.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: en(parte) });
    await raton.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };
  const enVista = () =>
    pagina.evaluate(() => document.elementFromPoint(200, 200)?.textContent?.trim().slice(0, 3));
  await arrastrar(-60, 0);
  await expect.poll(enVista).toBe('1.1');
  await arrastrar(-120, 10);
  await expect.poll(enVista).toBe('2.1');
  await arrastrar(10, -120);
  await expect.poll(enVista).toBe('2.2');
  await pagina.getByRole('link', { name: 'Volver al kiosco' }).waitFor();
});
