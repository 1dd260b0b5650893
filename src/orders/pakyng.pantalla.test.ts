import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { esperarServidor, listo, tocar } from '../../tests/manos.ts';
import { agregar, llenarCabeza, texto } from '../../tests/pedidos.ts';

const app = usarApp();

const cargado = async (pagina: Page) => {
  await pagina.locator('#pn_bodega option').first().waitFor({ state: 'attached' });
  await listo(pagina);
};

async function teclear(pagina: Page, campo: string, teclas: string): Promise<void> {
  await pagina.tap(campo);
  for (const tecla of [...teclas, 'OK']) await tocar(pagina, tecla);
}

const cajas = (pagina: Page) => pagina.locator('.caja-empacada[role=button]').allInnerTexts();

test('boxes are packed beside an order, which leaves only when its head and lines are there', async () => {
  const pagina = await app.abrir('pakyng', { usuario: 'demo', ancho: 360, alto: 640 });
  await cargado(pagina);
  await pagina.tap('#tab2');
  await tocar(pagina, 'Agregar caja');
  await pagina.getByText('No ha ingresado una Caja').waitFor();
  await tocar(pagina, 'Ok');
  await teclear(pagina, '#pk_caja', '');
  await pagina.getByText('El valor ingresado no puede estar vacío').waitFor();
  await tocar(pagina, 'Ok');
  for (const tecla of ['7', '.', '9', 'OK']) await tocar(pagina, tecla);
  await teclear(pagina, '#pk_peso', '12.5');
  await tocar(pagina, 'Agregar caja');
  await tocar(pagina, 'Enviar pedido');
  expect(await pagina.locator('.campo.falta:visible b').count()).toBe(3);

  await llenarCabeza(pagina);
  await pagina.tap('#tab2');
  await tocar(pagina, 'Enviar pedido');
  await pagina.getByText('Agrega productos a tu pedido').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0005');
  await pagina.tap('#tab2');
  await teclear(pagina, '#pk_peso', '10');
  await tocar(pagina, 'Agregar caja');
  expect(await cajas(pagina)).toEqual(['7\n12.5', '1\nLenteja Don Mateo 500 g\n10']);
  expect(await pagina.locator('.caja-empacada').last().innerText()).toMatch(/2\s+Total: 2\s+22.5/);
  expect([await texto(pagina, 'pk_caja'), await texto(pagina, 'pk_peso')]).toEqual(['2', '']);
  await pagina.locator('.caja-empacada[role=button]').first().tap();
  await tocar(pagina, 'Quitar');

  await tocar(pagina, 'Enviar pedido');
  await pagina.getByText('¿Está seguro de realizar el pedido? Abarrotes Doña Lupita').waitFor();
  await tocar(pagina, 'OK');
  await pagina.getByText(/Pedido # \d+/).waitFor();
  await pagina.tap('#tit_new');
  await listo(pagina);
  await pagina.tap('#tab2');
  expect((await cajas(pagina)).length, 'boxes outlive their document').toBe(1);
});

test('an order that was being packed is there again when the device ended the app', async () => {
  let pagina = await app.abrir('pakyng', { usuario: 'demo' });
  await cargado(pagina);
  await llenarCabeza(pagina);
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0005');
  pagina = await reabrir(pagina);
  await pagina.getByText('ABA0005').first().waitFor();
  await pagina.tap('#tab2');
  app.kiv3.averias.push({ en: 'movil_ped', falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Enviar pedido');
  await tocar(pagina, 'OK');
  await expect.poll(() => app.kiv3.averias).toEqual([]);

  // No empty form lies over the menu: he would pack it again.
  pagina = await reabrir(pagina);
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await esperarServidor(pagina);
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Enviar otra vez');
  await pagina.getByText(/Pedido # \d+/).waitFor();
});

test('for labels a product is packed without an order, a company or a salesperson', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.evaluate(() => {
    localStorage.setItem('app', 'labels');
    for (const clave of ['id_emp_kiv', 'id_suc_kiv', 'pedidos_vendedor']) localStorage.removeItem(clave);
  });
  await pagina.reload();
  await tocar(pagina, 'Menú');
  await tocar(pagina, 'Ventas');
  await pagina.locator('#VEEmpPed a', { hasText: /^Empacar$/ }).tap();
  await pagina.locator('#pk_producto').waitFor();
  expect(await pagina.locator('#pn_confirmar, #pn_bodega').count()).toBe(0);
  await pagina.tap('#pk_producto');
  await pagina.fill('#modinv_b_var', 'ABA0005');
  await pagina.press('#modinv_b_var', 'Enter');
  await pagina.locator('#modinv_b_items .producto').tap();
  await tocar(pagina, 'Agregar');
  await teclear(pagina, '#pk_caja', '0');
  await pagina.getByRole('button', { name: 'Agregar caja' }).dblclick();
  expect(await cajas(pagina)).toEqual([expect.stringContaining('Lenteja')]);
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Menú');
  await tocar(pagina, 'Cerrar sesión');
  await pagina.getByText('Sus cambios se borrarán').waitFor();
});

test('an order that was packed without a connection is sent from here: not everybody has the page of the orders', async () => {
  const pagina = await app.abrir('pakyng', { usuario: 'demo', aparato: { edicion: 'warehouses' } });
  await cargado(pagina);
  await llenarCabeza(pagina);
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0005');
  await pagina.tap('#tab2');
  await pagina.evaluate(() => window.aparato.conectar(false));
  await tocar(pagina, 'Omitir');
  await tocar(pagina, 'Enviar pedido');
  await tocar(pagina, 'OK');
  await pagina.getByText('No existe comunicación al KIV3 ERP').waitFor();
  await tocar(pagina, 'OK');
  await pagina.evaluate(() => window.aparato.conectar(true));
  await expect.poll(() => texto(pagina, 'num_pedidos_pendientes')).toBe('1');
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await pagina.locator('#pd_geo').waitFor();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('¿Está seguro de confirmar el pedido? Pedido de Abarrotes Doña Lupita').waitFor();
  await tocar(pagina, 'OK');
  await pagina.getByText(/Pedido # \d+/).waitFor();
  expect(await texto(pagina, 'num_pedidos_pendientes')).toBe('0');
});
