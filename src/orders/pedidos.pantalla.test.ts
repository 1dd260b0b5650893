import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { conLineasAnteriores } from '../../tests/borradores.ts';
import { listo, tocar } from '../../tests/manos.ts';
import {
  abrirFormulario,
  agregar,
  cuentas,
  enviar,
  llenar,
  llenarCabeza,
  teclear,
  texto,
} from '../../tests/pedidos.ts';
import { lugarDe } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const recibidos = () =>
  app.kiv3.filas<{ numero: number; tipo: string }>(
    'SELECT contrato_id numero, Tipo_Doc_OC_PE_CT tipo FROM CLNT_Pedidos_Principal ORDER BY contrato_id',
  );

test('an order goes from the customer to the confirmed list, with its promotion', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0001', 'ABA0005', 'ABA0005']);
  await pagina.tap('#tab1');
  expect(await pagina.locator('#pn_productos .producto').count(), 'one line for each product').toBe(2);
  await pagina.locator('#pn_productos .producto').nth(1).tap();
  await tocar(pagina, 'Cantidad');
  await teclear(pagina, '12');
  await listo(pagina);
  await pagina.getByText('Promoción Gratis').waitFor();
  await pagina.tap('#tab2');
  expect([await texto(pagina, 'pn_articulos'), await texto(pagina, 'pn_piezas')]).toEqual(['2', '13']);
  const total = await texto(pagina, 'pn_fact_9');
  await enviar(pagina);

  await pagina.locator('#v_menu').waitFor();
  const numero = recibidos().at(-1)?.numero;
  await pagina.getByText(`Pedido # ${numero}`).waitFor();
  await pagina.tap('#tit_confirm');
  const ficha = pagina.locator('.guardado');
  expect(await ficha.textContent()).toContain(String(numero));
  expect(await ficha.textContent()).toContain(total);
  expect(
    app.kiv3.filas('SELECT PRODUCT_ID id, QUANTITY n FROM CLNT_Pedidos_Detalle WHERE CONTRATO_NUM = ?', [
      numero ?? 0,
    ]),
  ).toEqual([
    { id: 'ABA0001', n: 1 },
    { id: 'ABA0005', n: 12 },
    { id: 'ABA0005', n: 2 },
  ]);

  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Gráficos');
  for (const id of ['hoy', 'semana']) await pagina.locator(`#grafico_${id} canvas`).waitFor();
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Mejores clientes');
  await pagina.locator('#t_clientes tr', { hasText: /^1\s*C0002.*Lupita\s*1$/s }).tap();
  await pagina.getByText('Comercializadora Abarrotes Doña Lupita').waitFor();
});

test('an order without prices says so before it leaves, on the form and later', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  app.kiv3.averias.push({ en: 'WS_Pedido_Precios', falla: 'error 500' });
  await abrirFormulario(pagina);
  await llenarCabeza(pagina);
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0005');
  await pagina.getByText('No se pudieron calcular los precios').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab2');
  expect(await texto(pagina, 'pn_fact_9')).toBe('Sin calcular');
  app.kiv3.averias.push({ en: 'movil_ped', falla: 'error 500', veces: 1 });
  await pagina.tap('#pn_confirmar');
  await pagina.getByText('El KIV3 no ha calculado los precios').waitFor();
  await tocar(pagina, 'OK');
  await tocar(pagina, 'OK');
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('El KIV3 no ha calculado los precios').waitFor();
});

test('the menu takes no order away unasked', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const irAClientes = async () => {
    await pagina.evaluate(() => window.aparato.menu());
    const clientes = pagina.locator('#COClient a');
    if (!(await clientes.isVisible())) await pagina.getByRole('button', { name: 'Consultas' }).tap();
    await clientes.tap();
  };
  await irAClientes();
  await pagina.getByText('Sus cambios se borrarán').waitFor();
  await tocar(pagina, 'Cancelar');
  expect(pagina.url()).toContain('pedidos');
  await pagina.evaluate(() => window.aparato.menu());
  await irAClientes();
  await tocar(pagina, 'OK');
  await pagina.waitForURL(/clientes/);
});

test('a refused order stays on the form, to be mended and sent again', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  app.kiv3.averias.push({
    en: 'movil_ped',
    respuesta: [{ c2: 'OK' }, { c2: 'Error: límite de crédito excedido' }],
    veces: 1,
  });
  await enviar(pagina);
  await pagina.getByText('Error: límite de crédito excedido').waitFor();
  await tocar(pagina, 'OK');
  expect(await pagina.isVisible('#v_pedido_nuevo')).toBe(true);
  // A number in the answer is an acceptance, whatever its status.
  await pagina.route(/movil_ped/, async (ruta) =>
    ruta.fulfill({ response: await ruta.fetch({ url: lugarDe(ruta.request()) }), status: 502 }),
  );
  await enviar(pagina);
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
});

test('what the server says of an order that it neither took nor refused is told, and the order stays in doubt', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const dicho = 'Pedido 815 registrado, en espera de autorización';
  app.kiv3.averias.push({ en: 'movil_ped', respuesta: [{ c2: 'OK' }, { c2: dicho }], veces: 1 });
  await enviar(pagina);
  await pagina.getByText(new RegExp(`^${dicho}\\s+Es posible que el servidor ya tenga`)).waitFor();
  await tocar(pagina, 'Ok');
  expect(await pagina.isVisible('#v_pedido_nuevo')).toBe(true);
});

test('a quotation is numbered, kept apart from the orders, and mailed', async () => {
  app.kiv3.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET E_MAIL = 'compras@correo.mx ' WHERE CODIGO_CLIENTE = 'C0002'`,
  );
  const pagina = await app.abrir('pedidos?vista=_COTIZACION', { usuario: 'demo' });
  await llenar(pagina);
  expect(await pagina.isDisabled('#pn_descuento_porc'), 'it would not reach the customer').toBe(true);
  const total = await texto(pagina, 'pn_fact_9');
  // One of an earlier version, which offered a discount, was left unfinished.
  await conLineasAnteriores(pagina, 'en curso cotizacion_movil.db', '5', 'descuento');
  await pagina.tap('#tab2');
  await listo(pagina);
  expect(await texto(pagina, 'pn_fact_9')).toBe(total);
  await enviar(pagina);
  const oferta = await pagina.getByText('Desea enviar por correo la Cotización').textContent();
  const { numero, tipo } = recibidos().at(-1) ?? {};
  expect([oferta, tipo]).toEqual([`¿Desea enviar por correo la Cotización # ${numero}?`, 'CT']);
  await tocar(pagina, 'OK');
  await pagina.fill('#correo_cop1', '');
  await tocar(pagina, 'Enviar');
  const correos = () => app.kiv3.filas('SELECT * FROM SRV_Correos').length;
  expect(correos()).toBe(0);
  await pagina.fill('#correo_cop1', 'ventas@ceiba.com.mx');
  app.kiv3.averias.push({ en: 'gen_pdf', falla: 'sin respuesta', veces: 1 });
  await tocar(pagina, 'Enviar');
  await pagina.getByText('Verifica tu conexión').waitFor();
  await tocar(pagina, 'Ok');
  expect(correos(), 'the browser sends nothing a second time').toBe(1);
  app.kiv3.averias.push({ en: 'gen_pdf', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Enviar');
  await pagina.getByText('fue enviada a compras@correo.mx').waitFor();
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  await pagina.goto(pagina.url().replace(/\?.*/, ''));
  await pagina.locator('#num_pedidos_realizados:text-is("0")').waitFor();
});
