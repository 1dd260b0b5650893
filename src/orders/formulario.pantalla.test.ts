import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { conLineasAnteriores } from '../../tests/borradores.ts';
import { listo, tocar, volverManana } from '../../tests/manos.ts';
import {
  abrirFormulario,
  agregar,
  elegirCliente,
  enviar,
  llenar,
  teclear,
  texto,
} from '../../tests/pedidos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

test('the assistant opens what the page has', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  const direccion = pagina.url();
  for (const [consulta, vista] of [
    ['Cambio=NuevoPedido', 'v_pedido_nuevo'],
    ['Cambio=ConfirmaPedid', 'v_pedidos_realizados'],
    ['vista=_COTIZACION&Cambio=PendientCotiz', 'v_pedidos_pendientes'],
    ['Cambio=NuevaCotiz', 'v_menu'],
  ]) {
    await pagina.goto(`${direccion}?${consulta}`);
    await pagina.locator('#num_pedidos_pendientes:text-is("0")').waitFor({ state: 'attached' });
    // The command comes after the counters.
    if (vista === 'v_menu') await pagina.waitForTimeout(300);
    await pagina.locator(`#${vista}`).waitFor();
    expect(await pagina.locator('body > .vista:visible').count()).toBe(1);
  }
});

test('lines need a complete head, and the head stays as it is while there are lines', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await abrirFormulario(pagina);
  await tocar(pagina, 'Escanear producto');
  await pagina.evaluate(() => window.aparato.escanear('ABA0001'));
  await pagina.locator('.falta').first().waitFor();
  await pagina.tap('#tab1');
  expect(await pagina.locator('.falta').count(), 'customer, contact and delivery date').toBe(3);
  expect(await pagina.isVisible('#pn_pestana0')).toBe(true);

  await elegirCliente(pagina, 'C0017');
  await pagina.getByText('clasificado para no permitir ingreso de Pedidos').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  expect(await texto(pagina, 'pn_cliente'), 'a tapped customer is not a taken one').not.toContain('C0017');

  await pagina.tap('#pn_fecha_entrega');
  await tocar(pagina, 'Mes anterior');
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('no puede ser anterior a la fecha de pedido').waitFor();
  await tocar(pagina, 'Ok');
  // The day before the last of a month may lie before it in the next one.
  for (let mes = 0; mes < 2; mes++) await tocar(pagina, 'Mes siguiente');
  await tocar(pagina, 'Aceptar');
  const pedido = await texto(pagina, 'pn_fecha_pedido');
  await pagina.tap('#pn_fecha_pedido');
  for (let mes = 0; mes < 2; mes++) await tocar(pagina, 'Mes siguiente');
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('no puede ser anterior a la fecha de pedido').waitFor();
  await tocar(pagina, 'Ok');
  // The calendar is there again, and going back leaves it alone.
  await pagina.getByRole('button', { name: 'Mes siguiente' }).waitFor();
  await pagina.evaluate(() => window.aparato.atras());
  expect(await texto(pagina, 'pn_fecha_pedido')).toBe(pedido);
  await elegirCliente(pagina, 'C0002');
  await pagina.fill('#pn_contacto', 'Rosa');
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0001');

  await pagina.tap('#tab0');
  expect(await pagina.isDisabled('#pn_bodega')).toBe(true);
  await pagina.tap('#pn_cliente');
  await pagina.getByText('Edición de factura deshabilitada').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.evaluate(() => window.aparato.atras());
  await pagina.getByText('Sus cambios se borrarán').waitFor();
});

test('an order is written with the keys alone', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', ancho: 1280 });
  const { keyboard } = pagina;
  /** Goes on with Tab to the element, and presses it. */
  const pulsar = async (selector: string) => {
    const enFoco = () => pagina.evaluate((uno) => document.activeElement?.matches(uno), selector);
    // What was pressed last may be gone; the keyboard goes on in the view in sight, not at the top of the page.
    await pagina.locator('.vista:not([hidden]):focus-within, dialog:focus-within').first().waitFor();
    for (let n = 0; n < 40 && !(await enFoco()); n++) await keyboard.press('Tab');
    expect(await enFoco(), selector).toBe(true);
    await keyboard.press('Enter');
  };
  await pulsar('button:has(#tit_new)');
  await listo(pagina);
  await pulsar('#pn_cliente');
  await pagina.locator('#modcli_bus:focus').waitFor();
  await keyboard.type('C0002', { delay: 70 });
  await keyboard.press('Enter');
  await pagina.locator('#modcli_clientes .ficha').waitFor();
  await pulsar('#modcli_clientes .ficha');
  await pulsar('.row_active button');
  await pulsar('#pn_contacto');
  await keyboard.type('Rosa', { delay: 70 });
  await pulsar('#pn_fecha_entrega');
  await keyboard.press('Enter');
  await pulsar('#tab1');
  await pulsar('#var_items_busq');
  await pagina.locator('#modinv_b_var:focus').waitFor();
  await keyboard.type('ABA0005', { delay: 70 });
  await keyboard.press('Enter');
  await pagina.locator('#modinv_b_items .producto').waitFor();
  await listo(pagina);
  await pulsar('#modinv_b_items .producto');
  await pulsar('.row_active button');
  await listo(pagina);
  await pulsar('#pn_productos .cantidad');
  await keyboard.type('12', { delay: 70 });
  await keyboard.press('Enter');
  await listo(pagina);
  await pulsar('#pn_productos .producto');
  await pagina.getByRole('button', { name: 'Datos adicionales' }).waitFor();
  expect(await texto(pagina, 'pn_productos')).toContain('12 PZA');
});

test('only a salesperson of the company writes orders, and others are told why', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'brenda' });
  app.kiv3.ejecutar(`UPDATE SIST_LISTA_1 SET BOL1 = 'true' WHERE CODE = 'V04'`);
  await pagina.tap('#tit_new');
  await pagina.getByText('Sus permisos de vendedor no corresponden').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.evaluate(() => localStorage.setItem('pedidos_vendedor', ''));
  await pagina.tap('#tit_new');
  await pagina.getByText('No tiene permisos de vendedor').waitFor();
  expect(await pagina.isVisible('#v_menu')).toBe(true);
});

test('a company that records positions takes no order without one', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'ricardo' });
  await pagina.evaluate(() => window.aparato.cambiar({ permisos: { avisos: true, ubicacion: false } }));
  await pagina.tap('#tit_new');
  await pagina.getByText('GPS desactivado.').waitFor();
  await pagina.locator('#v_menu').waitFor();
});

test('odd lists leave a form that says what is missing, and no old discount', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await abrirFormulario(pagina);
  await pagina.fill('#pn_descuento_porc', '5');
  await tocar(pagina, 'Volver');
  app.kiv3.averias.push(
    { en: /DescuentoMaximoFactura/, respuesta: [null] },
    { en: /CURRENCY NAME1/, respuesta: [{ c1: null }] },
    { en: 'Get_Lista_Bodegas', respuesta: [null, { cod: 'B01', nom: null }] },
  );
  await pagina.tap('#tit_new');
  await listo(pagina);
  await tocar(pagina, 'Ok');
  expect(await pagina.inputValue('#pn_descuento_porc')).toBe('0');
  expect(await pagina.inputValue('#pn_bodega')).toBe('B01');

  // A list that didn't come is asked for again by whoever needs it.
  await tocar(pagina, 'Volver');
  app.kiv3.averias.length = 0;
  app.kiv3.averias.push(
    { en: 'Get_Lista_Bodegas', falla: 'error 500', veces: 1 },
    { en: /DescuentoMaximoFactura/, falla: 'error 500', veces: 1 },
  );
  await pagina.tap('#tit_new');
  await tocar(pagina, 'Ok');
  await listo(pagina);
  await pagina.tap('#tab1');
  await pagina.locator('#pn_bodega option[value="B01"]').waitFor({ state: 'attached' });
  await pagina.locator('#pn_descuento_porc:enabled').waitFor();
});

test('an order that an earlier version left unfinished is sent with the lines that it had', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const deAntes = {
    ...{ c1: 'ABA0002', c2: 'Frijol de antes', c3: 'PZA', c5: 'Venta', c8: 90, c10: 31.5, c11: false },
    ...{ id: 'ABA0002', nombre: 'Frijol de antes', indice: 'F', pu: 31.5, moneda: 'pesos', stock: 'Venta' },
    cantidad: 4,
  };
  await conLineasAnteriores(pagina, 'en curso pedidos_movil.db', [deAntes], 'lineas', 'adjuntos');
  await pagina.getByText('Frijol de antes').first().waitFor();
  expect(await pagina.textContent('#pn_productos')).toMatch(/126\.00.*31\.50 pesos.*4\s+PZA/s);
  await pagina.tap('#tab2');
  await enviar(pagina);
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
  const [linea] = app.kiv3.filas('SELECT * FROM SRV_Pedidos_Lineas ORDER BY CONTRATO_NUM DESC');
  expect(linea).toMatchObject({ PRODUCT_ID: 'ABA0002', CANTIDAD: 4, PRECIO: 31.5 });
});

test('an order that comes back on another day has what holds then, and says what that changed', async () => {
  let pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await pagina.evaluate(() => localStorage.setItem('Modf_prom_User', '1'));
  await llenar(pagina);
  const nuevo = 2 * Number(await texto(pagina, 'pn_fact_9'));
  // He has taken away one of the two free units that twelve bring.
  await pagina.tap('#tab1');
  for (const [lista, cantidad] of Object.entries({ pn_productos: '12', pn_productos_promo: '1' })) {
    await pagina.locator(`#${lista} button.cantidad`).tap();
    await teclear(pagina, cantidad);
    await listo(pagina);
  }
  app.kiv3.ejecutar("UPDATE SRV_Precios SET PRECIO = PRECIO * 2 WHERE PRODUCT_ID = 'ABA0005'");
  app.kiv3.averias.push({ en: 'Produc_precio_Ped2', falla: 'error 500' });
  await pagina.context().addInitScript(() => {
    const { now } = Date;
    Date.now = () => now() + 3 * 86_400_000;
  });
  const dias = await pagina.evaluate(() =>
    [0, 3].map((dia) => new Date(Date.now() + dia * 86_400_000).toLocaleDateString('en-GB')),
  );
  pagina = await reabrir(pagina);
  await pagina
    .getByText(`Pedido del ${dias[0]}: lleva la fecha de hoy, conserva los precios de ese día`)
    .waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('#pn_cliente').waitFor();
  await pagina.tap('#tab1');
  await pagina.tap('#pn_fecha_entrega');
  await tocar(pagina, 'Aceptar');
  await pagina.tap('#tab1');
  await pagina.locator('#pn_pestana1').getByText(`Precios del ${dias[0]}`).waitFor();

  app.kiv3.averias.length = 0;
  await pagina.tap('#tab2');
  await pagina
    .getByText(`cuesta ahora ${nuevo.toFixed(2)} y cambiaron las unidades gratis de Lenteja`)
    .waitFor();
  await tocar(pagina, 'Ok');
  await enviar(pagina);
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
  const enviado = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'movil_ped').at(-1)?.valores;
  expect(JSON.parse(enviado?.get('vData2') ?? '')).toMatchObject([
    { id_prod: 'ABA0005', cant: 12, precio_unit: nuevo, pr_preciovta_orig: nuevo },
    { id_prod: 'ABA0005', cant: 2, precio_unit: nuevo, promo: '1' },
  ]);
  const cabeza = enviado?.get('vData')?.split('|') ?? [];
  expect(cabeza.filter((campo) => campo.includes('/'))).toEqual([dias[1], dias[1]]);
});

test('an order that stays open overnight asks for its delivery before it leaves', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  await pagina.tap('#pn_confirmar');
  await pagina.getByText('¿Está seguro de realizar el pedido?').waitFor();
  await volverManana(pagina);
  await tocar(pagina, 'OK');
  await pagina.getByText('lleva la fecha de hoy y hay que elegir otra vez la fecha de entrega').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#pn_confirmar');
  await pagina.locator('.falta #pn_fecha_entrega').tap();
  await tocar(pagina, 'Aceptar');
  // He may have taken the wrong day.
  await pagina.tap('#pn_fecha_entrega');
  await tocar(pagina, 'Aceptar');
  await pagina.tap('#tab2');
  await enviar(pagina);
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
});
