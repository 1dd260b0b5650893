import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('the arc runs clockwise from the top, whatever the value, and a later ring takes the place of the earlier one', async () => {
  const pagina = await app.abrir('modporcentajes.muestra', { alto: 1200 });
  const foto = (await pagina.screenshot()).toString('base64');
  /** Each ring's text, and whether its arc covers it at three angles from the top. */
  const anillos = await pagina.evaluate(async (png) => {
    const imagen = new Image();
    imagen.src = `data:image/png;base64,${png}`;
    await imagen.decode();
    const lienzo = new OffscreenCanvas(imagen.width, imagen.height).getContext('2d');
    lienzo?.drawImage(imagen, 0, 0);
    return [...document.querySelectorAll('.anillo')].map((anillo) => {
      const { x, y } = anillo.getBoundingClientRect();
      const cubierto = [45, 135, 350].map((grados) => {
        const angulo = ((grados - 90) * Math.PI) / 180;
        const punto = [x + 75 + 67.5 * Math.cos(angulo), y + 75 + 67.5 * Math.sin(angulo)].map(Math.round);
        const [rojo = 0] = lienzo?.getImageData(punto[0] ?? 0, punto[1] ?? 0, 1, 1).data ?? [];
        return rojo < 128;
      });
      return [anillo.textContent?.trim(), ...cubierto];
    });
  }, foto);
  expect(anillos).toEqual([
    ['0%', false, false, false],
    ['25%', true, false, false],
    ['150%', true, true, true],
    ['-10%', false, false, false],
    ['NaN%', true, true, true],
    ['Infinity%', true, true, true],
    ['41%', true, true, false],
    ['41%', true, true, false],
  ]);
  expect(await pagina.locator('#con-icono > .icono').count()).toBe(1);
});
