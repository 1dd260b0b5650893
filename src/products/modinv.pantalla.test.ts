import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { teclear } from '../../tests/lector.ts';
import { escanear, listo, tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = (pagina: string) => app.abrir(pagina, { usuario: 'demo', aparato: { forma: 'terminal' } });

async function buscar(pagina: Page, texto: string): Promise<void> {
  await pagina.fill('#modinv_b_var', texto);
  await pagina.press('#modinv_b_var', 'Enter');
}

const filas = (pagina: Page) => pagina.locator('#modinv_b_items .producto');
const cuenta = (pagina: Page) => pagina.textContent('#modinv_b_num');
const contar = (pagina: Page, cuantas: string) =>
  pagina.locator('#modinv_b_num').getByText(cuantas, { exact: true }).waitFor();
const pedidas = (servicio: string) => app.kiv3.peticiones.filter((una) => una.servicio === servicio);

test('a search shows the products with their prices, sorted by name, and a text too short for one leaves them', async () => {
  const pagina = await abrir('inventario');
  await buscar(pagina, 'leche');
  await contar(pagina, '5');
  expect(await filas(pagina).first().innerText()).toMatch(
    /^LAC0002\s+Leche deslactosada.*PZA\s+29.50 Pesos$/s,
  );
  expect(await pagina.locator('#modinv_b_var:focus').count(), 'no keyboard over them').toBe(0);
  expect(await pagina.innerText('#modinv_b_items'), 'nothing stands above so few').toMatch(/^\s*LAC0002/);

  const antes = pedidas('v17_busq_prod').length;
  await buscar(pagina, 'le');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  expect(await cuenta(pagina)).toBe('--');
  await tocar(pagina, 'Vistas');
  await tocar(pagina, 'Índice ABC');
  await contar(pagina, '5');
  expect(await pagina.locator('#modinv_indices button:visible').allInnerTexts()).toEqual(['L']);
  expect(pedidas('v17_busq_prod').length).toBe(antes);
  expect(await pagina.evaluate(() => localStorage.getItem('modinv_render'))).toBe('2');
});

test.each([
  ['inventario', { fil_vtas: '0' }],
  ['catalogo', { vNoBloq: '1 ', fil_vtas: '1' }],
])('%s sends the searched text whole, whatever signs it has', async (direccion, filtro) => {
  const pagina = await abrir(direccion);
  await buscar(pagina, 'a&b#c=50%+ñ');
  await pagina.locator('#modinv_b_items').getByText('Sin registros').waitFor();
  const { vSesion, vBusq, ...resto } = Object.fromEntries(pedidas('v17_busq_prod').at(-1)?.valores ?? []);
  expect(vBusq?.trim()).toBe('a&b#c=50%+ñ');
  expect(resto).toEqual(filtro);
});

test('a scanned code opens its product, and the next code the next one', async () => {
  const pagina = await abrir('inventario');
  const titulo = pagina.locator('#modinv_d_titulo');
  app.kiv3.averias.push({ en: /Saldos.*LAC0001/, espera: 15_000, veces: 1 });
  for (const [codigo, nombre] of [
    ['LAC0001', 'Leche entera'],
    ['BEB0003', 'Agua mineral'],
  ] as const) {
    await escanear(pagina, codigo);
    await titulo.getByText(nombre).waitFor();
  }
  // Nobody waits any more for the stock of the first one.
  await listo(pagina);
  await escanear(pagina, 'LAC000');
  await contar(pagina, '9');
  expect(await titulo.isVisible(), 'several products stay a list').toBe(false);
  await buscar(pagina, 'LAC0001');
  await contar(pagina, '1');
  expect(await titulo.isVisible(), 'a typed code stays a list').toBe(false);
});

const buscados = () => pedidas('v17_busq_prod').map(({ valores }) => valores.get('vBusq')?.trim());

test('a reader that types finds the picker ready for each code, and another document finds it empty', async () => {
  const pagina = await abrir('transfer_bodegas');
  await pagina.evaluate(() => localStorage.setItem('fabricante', 'CHAINWAY'));
  await pagina.reload();
  await tocar(pagina, 'Nueva transferencia');
  await listo(pagina);
  await pagina.tap('#tab1');
  await tocar(pagina, 'Agregar');
  const antes = buscados().length;
  for (const codigo of ['LAC000', '750', 'AB 1234', 'BEB000']) {
    await teclear(pagina, `${codigo}\r`);
    await expect.poll(() => buscados().at(-1)).toBe(codigo);
  }
  await filas(pagina).getByText('BEB0003').waitFor();
  expect(buscados().slice(antes)).toEqual(['LAC000', '750', 'AB 1234', 'BEB000']);
  await teclear(pagina, 'nada de esto');
  await pagina.getByText('Sin registros').waitFor();
  expect(await pagina.inputValue('#modinv_b_var')).toBe('');

  const soltar = await retener(pagina, /Produc_precio_Ped2/);
  const pedida = pagina.waitForRequest(/Produc_precio_Ped2/);
  await teclear(pagina, 'LAC000\r');
  await pedida;
  // The document changes while its products are on their way.
  await pagina.locator('#tab0').evaluate((pestana: HTMLElement) => pestana.click());
  await soltar();
  await listo(pagina);
  expect(await pagina.textContent('#modinv_b_items')).toContain('Escribe 3 letras');
  expect(await pagina.inputValue('#modinv_b_var')).toBe('');
});

test('the newest search wins, whichever answer comes last', async () => {
  const pagina = await abrir('inventario');
  const soltar = await retener(pagina, /LAC000/);
  await escanear(pagina, 'LAC000');
  await escanear(pagina, 'BEB000');
  await pagina.getByText('BEB0001').waitFor();
  await soltar();
  expect(await pagina.getByText('LAC0001').count()).toBe(0);
  await listo(pagina);
});

test('an old server lists by a statement, and a store gets only what the company sells', async () => {
  app.kiv3.ejecutar(`UPDATE SIST_Parametros_1 SET NivelBusquedaProd = 5 WHERE CORP = '01'`);
  app.kiv3.ejecutar(`UPDATE INVT_Ficha_Principal SET PRODUCT_TYPE = 'Consumo' WHERE PRODUCT_ID = 'ABA0001'`);
  app.kiv3.averias.push({ en: 'movil_invt', falla: '404' });
  const pagina = await abrir('catalogo');
  await tocar(pagina, 'Listar todos');
  const [vendibles] = app.kiv3.filas<{ n: number }>(
    `SELECT count(*) n FROM INVT_Ficha_Principal WHERE corp = '01' AND PRODUCT_TYPE = 'Venta'
       AND ESTATUS_PRODUCTO = 'false' AND INACTIVE = 'false'`,
  );
  await contar(pagina, String(vendibles?.n));
  expect(await pagina.getByText('ABA0001').count()).toBe(0);
});

test('when a list does not come, the user is told and the products stay', async () => {
  const pagina = await abrir('inventario');
  await buscar(pagina, 'leche');
  await contar(pagina, '5');
  for (const [falla, aviso] of [
    ['corte', 'No hay conexión con el servidor. Intente nuevamente'],
    ['error 500', 'El servidor no pudo responder'],
    ['rechazo', 'El servidor no pudo responder'],
  ] as const) {
    app.kiv3.averias.splice(0, 1, { en: 'movil_invt', falla });
    await tocar(pagina, 'Listar todos');
    await pagina.getByText(aviso).waitFor();
    await tocar(pagina, 'Ok');
    await listo(pagina);
    expect(await filas(pagina).count()).toBe(5);
  }
  // The server was started anew and knows nobody any more.
  app.kiv3.averias.splice(0, 1, { en: 'movil_invt', respuesta: [{ ERR: 'Sesion no valida' }] });
  await tocar(pagina, 'Listar todos');
  await pagina.getByText('ha reiniciado el Servidor').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index/);
});

test('odd rows and missing prices leave the others as they are, and no product costs 0.00 by mistake', async () => {
  const pagina = await abrir('inventario');
  const rara = { c1: 'RARO;1', c2: null, c8: null, c12: 'true' };
  const respuesta = [rara, null, {}, { c2: 'Sin código' }, { c1: 'LAC0001', c2: 7, c3: 'PZA', c8: '3' }];
  app.kiv3.averias.push(
    { en: 'v17_busq_prod', respuesta },
    { en: 'movil_invt', respuesta },
    // One more than there are products.
    { en: 'Produc_precio_Ped2', respuesta: [{ c2: '1,250.50' }, { c2: '8' }, { c2: '0' }], veces: 1 },
  );
  await buscar(pagina, 'leche');
  await contar(pagina, '2');
  expect(await filas(pagina).allInnerTexts()).toEqual([
    expect.stringMatching(/^RARO;1\s+—\s*$/),
    expect.stringMatching(/^LAC0001\s+7\s+3 PZA\s+8.00 Pesos$/),
  ]);
  await buscar(pagina, 'leche');
  await filas(pagina).last().getByText('27.50 Pesos').waitFor();
  // The server was asked for another code, and gives 0 for one that it doesn't know.
  expect(await filas(pagina).first().innerText()).toMatch(/^RARO;1\s+—\s*$/);
  await tocar(pagina, 'Listar todos');
  await listo(pagina);
  expect(await filas(pagina).last().innerText()).toContain('27.50 Pesos');
  app.kiv3.averias.push({ en: 'Produc_precio_Ped2', falla: 'corte' });
  await tocar(pagina, 'Listar todos');
  await pagina.getByText('No se pudieron consultar los precios.').waitFor();
  await listo(pagina);
  expect(await filas(pagina).last().innerText()).toMatch(/3 PZA\s*$/);
});

test('the labels edition lists without a session, unpriced and in the order of the server, and opens what was tapped', async () => {
  const pagina = await abrir('inventario');
  await pagina.evaluate(() => {
    localStorage.setItem('app', 'labels');
    localStorage.removeItem('id_emp_kiv');
  });
  await pagina.reload();
  await tocar(pagina, 'Listar todos');
  await pagina.getByText('ABA0001').waitFor();
  expect([...(pedidas('movil_invt').at(-1)?.valores.keys() ?? [])]).toEqual([]);
  expect(await filas(pagina).first().innerText()).toContain('ABA0001');
  // Another company has the same code, too, and comes first.
  app.kiv3.ejecutar(
    `INSERT INTO INVT_Ficha_Principal (rowid, PRODUCT_ID, PRODUCT_ID_CORP, corp, PRODUCT_NAME)
     VALUES (-1, 'ABA0005', 'ABA0005-02', '02', 'Ajeno')`,
  );
  await filas(pagina).getByText('ABA0005').tap();
  await pagina.locator('#modinv_d_titulo').getByText('Lenteja').waitFor();
  await pagina.getByRole('tab', { name: 'Relacionados' }).tap();
  await pagina.locator('#modinv_d_alternativos').getByText('ABA0001').first().waitFor();
  expect(await pagina.locator('#modinv_d_alternativos .producto').count()).toBe(1);
});
