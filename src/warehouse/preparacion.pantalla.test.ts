import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { escanear, listo, tocar } from '../../tests/manos.ts';
import { teclear } from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = () =>
  app.abrir('prepa_pedidos', { usuario: 'demo', ancho: 360, alto: 640, aparato: { forma: 'terminal' } });
const fichas = (pagina: Page) => pagina.locator('#modprep_pedidos .ficha');
/** Products and prepared quantities, as the cards have them. */
const preparado = (pagina: Page) =>
  pagina
    .locator('.tarjeta-linea')
    .evaluateAll((unas) =>
      unas.map(
        (una) => `${una.querySelector('strong')?.textContent} ${una.querySelector('button b')?.textContent}`,
      ),
    );

/** An open order of the branch, whose products are known. */
function prepararPedido(): void {
  app.kiv3.ejecutar(`INSERT INTO CLNT_Pedidos_Principal (contrato_id, client_id, CLIENT_ID_CORP, Tipo_Doc_OC_PE_CT,
      CONFIRMED, fecha_desde, FECHA_ENTREGA, Preparacion_Impreso, Status, Mensaje_2, embarque_listo, CORP, ORIGIN)
    VALUES (9001, 'C0002', 'C0002-01', 'PE', 'true', '01/02/2026', '00/00/00', 'true', '2100', 'Frío', 'true', '01', '001')`);
  app.kiv3.ejecutar(`INSERT INTO CLNT_Pedidos_Detalle (CONTRATO_NUM, PRODUCT_ID, PRODUCT_NAME, UM, QUANTITY)
    SELECT 9001, PRODUCT_ID, PRODUCT_NAME, UM, 30 FROM INVT_Ficha_Principal
    WHERE PRODUCT_ID IN ('ABA0001', 'ABA0002', 'BEB0001') AND corp = '01' ORDER BY PRODUCT_NAME DESC`);
  app.kiv3.ejecutar("UPDATE INVT_Ficha_Principal SET CODE_PROV_O_ALT = '' WHERE PRODUCT_ID = 'BEB0001'");
}

test('an order is picked by its codes, each counted once, whatever the server takes its time for', async () => {
  prepararPedido();
  const pagina = await abrir();
  const ficha = fichas(pagina).filter({ hasText: '9001' });
  await ficha.waitFor();
  expect(await ficha.innerText()).toMatch(/Fecha entrega\s+—\s+Días desde la entrega\s+—/);
  const luces = ficha.locator('[role=img][aria-hidden=false]');
  expect(await luces.evaluateAll((unas) => unas.map((una) => una.ariaLabel))).toEqual([
    'Mensaje de bodega',
    'Hoja impresa',
    'Listo',
    'Advertencia grave',
    'Transporte',
  ]);
  await ficha.tap();
  await listo(pagina);
  expect(await pagina.locator('.tarjeta-linea.leida').count(), 'nothing was read yet').toBe(0);
  await pagina.getByText('Sumar uno').tap();
  await tocar(pagina, 'Volver');

  app.kiv3.averias.push({ en: 'movil_prepaPedidosINVT', falla: 'error 500', veces: 1 });
  await ficha.tap();
  await pagina.getByText('El servidor no pudo responder').waitFor();
  await escanear(pagina, '7501234000017', '7501234000024');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await pagina.getByText(/que no se contaron:\s+7501234000017\s+7501234000024/).waitFor();
  await tocar(pagina, 'Ok');

  const llegan = await retener(pagina, /movil_prepaPedidosINVT/);
  await ficha.tap();
  await escanear(pagina, ...Array(20).fill(['7501234000017', '7501234000024']).flat(), '7501234000031');
  await llegan();
  await pagina.getByText('Arroz').first().waitFor();
  expect(await preparado(pagina)).toEqual(['ABA0001 20', 'ABA0002 20', 'BEB0001 ']);
  await pagina.getByText('no se encuentran en este pedido').waitFor();
  await tocar(pagina, 'Ok');
  const desconocidos = (...codigos: string[]) =>
    expect
      .poll(() => pagina.locator('.aviso p').allTextContents())
      .toEqual([['No existe el Producto registrado en el sistema:', ...codigos].join('\n')]);
  await escanear(pagina, '999', '999');
  await desconocidos('999 (2 veces)');
  await escanear(pagina, '998');
  await desconocidos('999 (2 veces)', '998');
  await tocar(pagina, 'Ok');
  await escanear(pagina, ...Array(11).fill('7501234000017'));
  await pagina.getByText('El pedido es de (30) unidades, no puede asignar (31)').waitFor();
  await tocar(pagina, 'Ok');
  expect((await preparado(pagina))[0]).toBe('ABA0001 30');

  await pagina.getByText('Nombre', { exact: true }).tap();
  await pagina
    .locator('.tarjeta-linea', { hasText: 'BEB0001' })
    .getByRole('button', { name: 'Preparado' })
    .tap();
  await teclear(pagina, '31');
  await pagina.getByText('no puede asignar (31)').waitFor();
  await tocar(pagina, 'Ok');
  await teclear(pagina, '2.7');
  expect(await preparado(pagina)).toContain('BEB0001 2');
  expect(await pagina.locator('.totales-linea').innerText()).toContain('Preparadas: 3');

  // It stands nowhere else, so it isn't left without a word, whichever way leads on.
  await tocar(pagina, 'Volver');
  await pagina.getByText('Sus cambios se borrarán').waitFor();
  // Some readers end a code with Enter.
  await escanear(pagina, '7501234000024\r\n');
  await tocar(pagina, 'Cancelar');
  await expect.poll(() => preparado(pagina)).toContain('ABA0002 21');
  await pagina.evaluate(() => window.aparato.menu());
  await pagina.getByRole('link', { name: 'Inicio' }).last().tap();
  await tocar(pagina, 'Cancelar');
  await pagina.evaluate(() => window.aparato.atras());
  expect(await preparado(pagina)).toContain('ABA0002 21');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'OK');
  await ficha.waitFor();
});

test('older servers have the same orders, and a search is for the orders of the choice', async () => {
  const pagina = await abrir();
  const numeros = async () => {
    await listo(pagina);
    return fichas(pagina).locator('.entero:first-child strong').allTextContents();
  };
  await fichas(pagina).first().waitFor();
  const impresos = await numeros();
  app.kiv3.averias.push({ en: 'movil_list_prepaPedidos', falla: 'error 500', veces: 1 });
  await pagina.getByRole('radiogroup').getByText('Todos').tap();
  await tocar(pagina, 'Ok');
  expect(await numeros(), 'printed orders do not stand for all').toEqual([]);
  app.kiv3.averias.push(
    { en: 'movil_list_prepaPedidos', falla: '404', veces: 1 },
    { en: 'movil_prepaPedidosINVT', falla: '404' },
  );
  await tocar(pagina, 'Reintentar');
  const todos = await numeros();
  expect(todos.length).toBeGreaterThan(impresos.length);
  await pagina.evaluate(() => localStorage.setItem('KIV_comp', '19'));
  await pagina.getByText('Hoja impresa').tap();
  expect(await numeros()).toEqual(impresos);
  await tocar(pagina, 'Listar todos');
  expect(await numeros()).toEqual(todos);
  expect(await pagina.getByRole('radio', { name: 'Todos' }).isChecked()).toBe(true);
  await pagina.getByText('Hoja impresa').tap();
  expect(await numeros()).toEqual(impresos);

  await fichas(pagina).first().tap();
  await listo(pagina);
  const codigo = (await pagina.locator('.tarjeta-linea strong').first().textContent()) ?? '';
  await escanear(pagina, codigo);
  await pagina.locator('.tarjeta-linea.leida', { hasText: codigo }).first().waitFor();
  await tocar(pagina, 'Volver');

  await pagina.fill('#modconteo_bus', impresos[1]?.slice(0, 3) ?? '');
  await pagina.press('#modconteo_bus', 'Enter');
  expect(await numeros()).toContain(impresos[1]);
  expect(await pagina.inputValue('#modconteo_bus')).toBe('');
});
