import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { listo } from '../../tests/manos.ts';

const app = usarApp();

test('the keyboard stays beside a framed app when its user goes on there', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  const direccion = pagina.url();
  const marco = `<input aria-label="Frase"><iframe src="${direccion}" width="360" height="640"></iframe>`;
  await pagina.route(/marco/, (ruta) => ruta.fulfill({ contentType: 'text/html', body: marco }));
  await pagina.goto(direccion.replace(/\w+\.html/, 'marco'));
  await pagina.frameLocator('iframe').locator('#tit_pendientes').tap();
  await pagina.getByLabel('Frase').tap();
  await listo(pagina);
  await pagina.keyboard.type('Existencias', { delay: 50 });
  expect(await pagina.getByLabel('Frase').inputValue()).toBe('Existencias');
  // Back in the app, it goes on in the view in sight.
  await pagina.frameLocator('iframe').locator('#tit_pendi').tap();
  await expect
    .poll(() => pagina.frames()[1]?.evaluate(() => document.activeElement?.closest('section')?.id))
    .toBe('v_pedidos_pendientes');
});
