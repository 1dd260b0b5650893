import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { abrirFormulario } from '../../tests/pedidos.ts';

const app = usarApp();

/** The browser keeps the page that its user leaves, and shows it when he goes back. Tells whether it's seen then, and stays. */
const dejarYVolver = (pagina: Page, entretanto: object = {}) =>
  pagina.evaluate((valores) => {
    let sigue = true;
    window.navigation.addEventListener('navigate', () => {
      sigue = false;
    });
    dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }));
    Object.assign(localStorage, valores);
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    return { seVe: document.body.checkVisibility(), sigue };
  }, entretanto);

test('who goes back finds his order as he left it, also without a signal', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await abrirFormulario(pagina);
  expect(await dejarYVolver(pagina)).toEqual({ seVe: true, sigue: true });
});

test('who goes back after another login sees nothing of the user before', async () => {
  const pagina = await app.abrir('mensajes', { usuario: 'demo' });
  await pagina.waitForLoadState('networkidle');
  expect(await dejarYVolver(pagina, { sesion_kiv: 'otra' })).toEqual({ seVe: false, sigue: false });
});
