import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from './app.ts';
import { llenarCobro } from './cobros.ts';
import { entrar } from './entrar.ts';
import { dice, escanear, tocar } from './manos.ts';
import { enviar, llenar, teclear } from './pedidos.ts';

const app = usarApp();

/** Opens a page on a device that has little room left. `llenarlo` takes that, too: no page can store anything more. */
async function abrirConPoco(
  direccion: string,
  errores?: string[],
): Promise<{ pagina: Page; llenarlo(sobra?: number): Promise<void> }> {
  // The room is as small as this page says, while it's there. It writes nothing: a browser goes for half a minute by the
  // room that it found at the first write.
  const relleno = await app.abrir('vacia', { usuario: 'demo', aparato: { forma: 'terminal' }, errores });
  const origin = await relleno.evaluate(() => location.origin);
  const navegador = await relleno.context().newCDPSession(relleno);
  const limitar = (quotaSize: number) =>
    navegador.send('Storage.overrideQuotaForOrigin', { origin, quotaSize });
  const poco = 4_000_000;
  await limitar(poco);
  const pagina = await relleno.context().newPage();
  await pagina.goto(`${origin}/${direccion}`);
  return {
    pagina,
    async llenarlo(sobra = 0) {
      const { usage } = await navegador.send('Storage.getUsageAndQuota', { origin });
      // 0 would be no limit.
      await limitar((usage || 1) + sobra);
      // For what is larger than the room that it knows of the browser looks again.
      const cabe = await relleno.evaluate(
        (tamano) =>
          new Promise((listo) => {
            const apertura = indexedDB.open('relleno');
            apertura.onupgradeneeded = () =>
              apertura.result.createObjectStore('relleno').put('x'.repeat(tamano), 1);
            apertura.onsuccess = () => listo(true);
            apertura.onerror = () => listo(false);
          }),
        poco,
      );
      expect(cabe).toBe(false);
    },
  };
}

test('who logs in on a full device is still there when he opens the app again', async () => {
  const { pagina, llenarlo } = await abrirConPoco('inicio.html');
  await tocar(pagina, 'Menú');
  await pagina.getByText('Cerrar sesión').tap();
  await pagina.waitForURL(/index/);
  await llenarlo();
  await entrar(pagina);
  const otra = await reabrir(pagina);
  await otra.waitForLoadState('networkidle');
  expect(otra.url()).toContain('inicio');
});

test('who counts on a full device is told at once that nothing is kept, whatever he types or reads meanwhile', async () => {
  // The list of finished counts can't be opened.
  const { pagina, llenarlo } = await abrirConPoco('conteo_fisico.html?_Conteo', []);
  await llenarlo();
  await pagina.locator('#modconteo_conteos .ficha', { hasText: '7103' }).tap();
  await dice(pagina, 'Este dispositivo está lleno.');
  await pagina.keyboard.type('uno dos', { delay: 90 });
  await escanear(pagina, 'LIM0001');
  await dice(pagina, 'Abre primero el producto');
  await tocar(pagina, 'Ok');
  await dice(pagina, 'Este dispositivo está lleno.');
  await tocar(pagina, 'Ok');
  // Once is enough.
  for (const cantidad of ['8', '9']) {
    await pagina.locator('.cuentas button').first().tap();
    await teclear(pagina, cantidad);
  }
});

/** Sends what a user has written when nothing more can be kept, and no answer comes. He wants to keep it, and goes back. */
async function perderRespuesta(
  direccion: string,
  escribir: (pagina: Page) => Promise<void>,
  servicio: string,
  conservar: string,
): Promise<Page> {
  const { pagina, llenarlo } = await abrirConPoco(direccion, []);
  await escribir(pagina);
  await llenarlo();
  app.kiv3.averias.push({ en: servicio, falla: 'sin respuesta', veces: 1 });
  await enviar(pagina);
  await dice(pagina, 'Es posible que el servidor ya tenga el documento');
  await tocar(pagina, conservar);
  await dice(pagina, /no se pudo guardar/i);
  await tocar(pagina, 'Ok');
  await dice(pagina, 'Este dispositivo está lleno.');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  return pagina;
}

test('an order that a full device could not keep is not given up unasked, nor said to wait', async () => {
  const pagina = await perderRespuesta('pedidos.html', llenar, 'movil_ped', 'OK');
  await dice(pagina, 'Sus cambios se borrarán');
  // The page begins anew when there is nothing more to tell.
  const otraVez = pagina.waitForEvent('load');
  await tocar(pagina, 'OK');
  await otraVez;
});

test('money that a full device could not keep is not given up unasked', async () => {
  const pagina = await perderRespuesta('cobros_clnt.html', llenarCobro, 'movil_cob', 'Cancelar');
  await dice(pagina, 'Sus cambios se borrarán');
});

test('a store that is full of copies is nothing to who sends an order', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  await pagina.evaluate(() => {
    let copia = '';
    for (let mas = 2 ** 22; mas; mas >>= 1)
      try {
        localStorage.setItem('sin_enviar conteos.db', copia + 'x'.repeat(mas));
        copia += 'x'.repeat(mas);
      } catch {}
  });
  await enviar(pagina);
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').waitFor();
});

test('a device that is nearly full can be cleared of its pictures', async () => {
  const { pagina, llenarlo } = await abrirConPoco('memoria.muestra.html');
  await pagina.evaluate(async () => {
    const base = window.abrirBase('miniaturas.db');
    await base.ejecutar('CREATE TABLE miniaturas (ref, tam, img, emp, cat, version)');
    await base.ejecutar(
      "INSERT INTO miniaturas (tam, img, emp, cat) VALUES (1e6, zeroblob(1e6), '01 ' || ?, 'I')",
      localStorage.ip_kiv,
    );
  });
  await pagina.goto(pagina.url().replace(/memoria.*/, 'opciones.html?_Opciones'));
  await tocar(pagina, 'Miniaturas');
  await pagina.locator('#miniaturas_I', { hasText: 'Kb' }).waitFor();
  await llenarlo(300_000);
  await pagina.getByRole('button', { name: 'Productos' }).tap();
  await tocar(pagina, 'Aceptar');
  await expect.poll(() => pagina.locator('#miniaturas_I').textContent()).toBe('');
});
