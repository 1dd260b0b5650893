import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { tocar } from '../../../tests/manos.ts';
import { retener } from '../../../tests/retener.ts';

const app = usarApp();

/** Says something while the button is held. */
async function hablar(pagina: Page, frase: string): Promise<void> {
  await tocar(pagina, 'Menú');
  const boton = pagina.locator('#button_uxa');
  await boton.dispatchEvent('pointerdown', { pointerId: 1 });
  await pagina.evaluate((frase) => window.aparato.decir(frase), frase);
  await boton.dispatchEvent('pointerup', { pointerId: 1 });
}

const preguntas = () =>
  app.kiv3.peticiones.filter(({ servicio }) => servicio === 'Uxa').map(({ cuerpo }) => cuerpo);

test('the answer to the last phrase shows, and its action opens a page', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  // Each word more is a phrase of its own.
  const soltar = await retener(pagina, /Uxa/);
  await hablar(pagina, 'Existencias de Arroz');
  const respuesta = pagina.locator('#uxa_content li').getByText('Arroz blanco');
  await respuesta.waitFor();
  await soltar();
  expect(await respuesta.isVisible()).toBe(true);
  expect(await pagina.textContent('#uxa_search')).toBe('Existencias de Arroz');
  expect(preguntas()).toContain('existencias de arroz');
  const atras = () => pagina.evaluate(() => window.aparato.atras());
  await atras();
  expect(await pagina.isVisible('#uxa_modal')).toBe(false);
  await atras();
  await hablar(pagina, 'Nuevo pedido');
  await pagina.waitForURL(/pedidos\.html\?Cambio=NuevoPedido/);
});

test('a long answer can be read to its end', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  const lineas = Array.from({ length: 100 }, (_, n) => `<li>Línea ${n}</li>`);
  app.kiv3.averias.push({ en: 'Uxa', respuesta: `<ul>${lineas.join('')}</ul>`, veces: 1 });
  await hablar(pagina, 'Hola');
  const ultima = pagina.getByText('Línea 99');
  await ultima.scrollIntoViewIfNeeded();
  const { y = 0, height = 0 } = (await ultima.boundingBox()) ?? {};
  const caja = await pagina.locator('#uxa_modal > .caja').boundingBox();
  expect(y + height).toBeLessThanOrEqual((caja?.y ?? 0) + (caja?.height ?? 0));
  expect((caja?.y ?? 0) + (caja?.height ?? 0)).toBeLessThanOrEqual(844);
});

test('an answer neither runs nor loads anything, and opens no page that its user may not', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  const pedidas: string[] = [];
  pagina.on('request', (una) => pedidas.push(una.url()));
  await pagina.evaluate(() => localStorage.setItem('lista_accesos', '{"VEPedido":0}'));
  const respuesta = `<script>document.title = 'roto'</script><p style="position: fixed" onclick="x()">Hola</p>
    <img src="http://ajeno.test/x.png" onerror="document.title = 'roto'"><iframe src="http://ajeno.test/"></iframe>
    <form><input></form><a href="javascript:x()">ir</a><i data-accion="borrar"></i>
    <i data-accion="OpcionesPedidos" data-valores='["NuevoPedido"]'></i>`;
  app.kiv3.averias.push({ en: 'Uxa', respuesta, veces: 1 });
  await hablar(pagina, 'Hola');
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
  expect(await pagina.title()).toBe('Usuarios');
  expect(pedidas.filter((una) => una.includes('ajeno'))).toEqual([]);
  expect(await pagina.innerHTML('#uxa_content')).not.toMatch(/<(a|form|input|iframe|script)|style|on\w+=/);
});

test('on iOS the phrase leaves after the button is let go', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo', aparato: { plataforma: 'iOS' } });
  const antes = preguntas().length;
  await hablar(pagina, 'Existencias de atún');
  expect(preguntas().length).toBe(antes);
  await pagina.locator('#uxa_content li').first().waitFor();
  expect(preguntas().slice(antes)).toEqual(['existencias de atún']);
});

test.each(['at once', 'after a moment'])(
  'on iOS nothing listens once the button is let go %s',
  async (cuando) => {
    const pagina = await app.abrir('usuarios', { usuario: 'demo', aparato: { plataforma: 'iOS' } });
    await tocar(pagina, 'Menú');
    const escucha = await pagina.locator('#button_uxa').evaluate(
      async (boton, pausa) => {
        const seguir = (milisegundos: number) => new Promise((listo) => setTimeout(listo, milisegundos));
        boton.dispatchEvent(new PointerEvent('pointerdown', { pointerId: 1 }));
        if (pausa) await seguir(pausa);
        boton.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 }));
        await seguir(200);
        return window.aparato.escucha !== undefined;
      },
      cuando === 'at once' ? 0 : 200,
    );
    expect(escucha).toBe(false);
  },
);

test('without a microphone the assistant says so', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await pagina.evaluate(() => window.aparato.cambiar({ microfono: false }));
  await tocar(pagina, 'Menú');
  await pagina.locator('#button_uxa').dispatchEvent('pointerdown', { pointerId: 1 });
  await pagina.getByText('Sin los permisos necesarios').waitFor();
});
