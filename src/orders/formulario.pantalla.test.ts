import { afterEach, expect, test, vi } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { abrirFormulario, agregar, elegirCliente, listo, llenar, texto, tocar } from '../../tests/pedidos.ts';

const app = usarApp();
// A whole document is many steps on a busy machine.
vi.setConfig({ testTimeout: 60_000 });
afterEach(() => {
  app.kiv3.averias.length = 0;
});

test.each([
  ['pedidos?Cambio=NuevoPedido', 'v_pedido_nuevo'],
  ['pedidos?Cambio=ConfirmaPedid', 'v_pedidos_realizados'],
  ['pedidos?vista=_COTIZACION&Cambio=PendientCotiz', 'v_pedidos_pendientes'],
  ['pedidos?Cambio=NuevaCotiz', 'v_menu'],
])('%s opens %s', async (direccion, vista) => {
  const pagina = await app.abrir(direccion, { usuario: 'demo' });
  await pagina
    .locator('#num_pedidos_pendientes:text-is("0")')
    .waitFor({ state: 'attached', timeout: 30_000 });
  // The command comes after the purge of old documents.
  await pagina.waitForTimeout(300);
  await pagina.locator(`#${vista}`).waitFor();
  expect(await pagina.locator('body > .vista:visible').count()).toBe(1);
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
  await pagina.getByText('clasificado para no perrmitir ingreso de Pedidos').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  expect(await texto(pagina, 'pn_cliente'), 'a tapped customer is not a taken one').not.toContain('C0017');

  await pagina.tap('#pn_fecha_entrega');
  await tocar(pagina, 'Mes anterior');
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('no puede ser anterior a la fecha de pedido').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Mes siguiente');
  await tocar(pagina, 'Aceptar');
  await elegirCliente(pagina, 'C0002');
  await pagina.fill('#pn_contacto', 'Rosa');
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0001');

  await pagina.tap('#tab0');
  expect(await pagina.isDisabled('#pn_bodega')).toBe(true);
  await pagina.tap('#pn_cliente');
  await pagina.getByText('Edicion de factura deshabilitada').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.evaluate(() => window.aparato.atras());
  await pagina.getByText('Sus cambios de borraran').waitFor();
});

test('an order is written with the keys alone', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', ancho: 1280 });
  const { keyboard } = pagina;
  /** Goes on with Tab to the element, and presses it. */
  const pulsar = async (selector: string) => {
    const enFoco = () => pagina.evaluate((uno) => document.activeElement?.matches(uno), selector);
    for (let n = 0; n < 40 && !(await enFoco()); n++) await keyboard.press('Tab');
    expect(await enFoco(), selector).toBe(true);
    await keyboard.press('Enter');
  };
  await pulsar('button:has(#tit_new)');
  await listo(pagina);
  await pulsar('#pn_cliente');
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
  await keyboard.type('ABA0005', { delay: 70 });
  await keyboard.press('Enter');
  await pagina.locator('#modinv_b_items .producto').waitFor();
  await listo(pagina);
  await pulsar('#modinv_b_items .producto');
  await pulsar('.row_active button');
  await listo(pagina);
  await pulsar('#pn_productos .cantidad');
  await keyboard.type('2', { delay: 70 });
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
  await pagina.getByText('Error GPS desactivado.').waitFor();
  await pagina.locator('#v_menu').waitFor();
});

test('what is asked for a line stays with that line', async () => {
  app.kiv3.ejecutar(`UPDATE SRV_Campos_Linea SET OBLIGATORIO = 'true' WHERE NUMERO = 7`);
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0001', 'ABA0002']);
  await pagina.tap('#tab1');
  const lineas = pagina.locator('#pn_productos .linea');
  const abrir = async (n: number) => {
    await lineas.nth(n).locator('.producto').tap();
    await tocar(pagina, 'Datos adicionales');
    await pagina.locator('#nomb_der1').waitFor();
  };
  await abrir(0);
  const precio = Number.parseFloat((await texto(pagina, 'pd_prec_refer')) ?? '');
  await pagina.fill('#pn_soli', '.');
  expect(await pagina.inputValue('#pn_desc_sol'), 'no price asks for no discount').toBe('');
  await pagina.fill('#pn_desc_sol', '10');
  expect(Number(await pagina.inputValue('#pn_soli'))).toBeCloseTo(precio * 0.9, 1);
  await pagina.fill('#pn_mot_sol', 'Cliente nuevo');
  await Promise.all([pagina.waitForResponse(/WS_CamposAdicionalesLinea/), tocar(pagina, 'Guardar')]);
  await pagina.waitForTimeout(100);
  expect(await pagina.isVisible('#nomb_der1'), 'a required field is empty').toBe(true);
  await pagina.fill('#nomb_der1', 'Caja | doble');
  await tocar(pagina, 'Guardar');
  await lineas.nth(0).getByText('Descuento solicitado').waitFor();
  await listo(pagina);

  await abrir(1);
  expect(await pagina.inputValue('#pn_mot_sol')).toBe('');
  await pagina.getByRole('button', { name: 'Volver' }).tap();
  await abrir(0);
  expect([await pagina.inputValue('#pn_mot_sol'), await pagina.inputValue('#nomb_der1')]).toEqual([
    'Cliente nuevo',
    'Caja  doble',
  ]);
});

test('a code that the handheld reads is a product to add, with the picker open or closed', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', aparato: { forma: 'terminal' }, alto: 420 });
  await llenar(pagina, ['ABA0001']);
  await pagina.tap('#tab1');
  const productos = app.kiv3.filas<{ id: string; codigo: string }>(
    `SELECT PRODUCT_ID id, CODE_PROV_O_ALT codigo FROM INVT_Ficha_Principal WHERE PRODUCT_ID IN ('ABA0002', 'ABA0003')`,
  );
  for (const { id, codigo } of productos) {
    app.kiv3.peticiones.length = 0;
    await pagina.evaluate((leido) => window.aparato.escanear(leido), codigo);
    await pagina.locator('#modinv_b_items').getByText(id).waitFor();
  }
  expect(app.kiv3.peticiones.filter(({ servicio }) => servicio === 'v17_busq_prod')).toHaveLength(1);
  await pagina.locator('#modinv_b_items .producto').tap();
  await tocar(pagina, 'Agregar');
  await listo(pagina);
  const [linea, suma] = await Promise.all(
    ['#pn_productos .linea:nth-child(2)', '#pn_p_subtotal'].map((una) => pagina.locator(una).boundingBox()),
  );
  expect(await texto(pagina, 'pn_productos')).toContain('ABA0003');
  expect((linea?.y ?? 0) + (linea?.height ?? 0), 'the new line is in sight').toBeLessThanOrEqual(
    Math.ceil(suma?.y ?? 0),
  );

  await pagina.locator('#pn_productos .producto').first().tap();
  await tocar(pagina, 'Cantidad');
  await pagina.evaluate(() => window.aparato.escanear('ABA0002'));
  await pagina.waitForTimeout(200);
  expect(await pagina.isHidden('#modinv_busqueda'), 'the keypad is in front').toBe(true);
});

test('the list shows the product that was read last, however slowly an earlier one is priced', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', aparato: { forma: 'terminal' } });
  await llenar(pagina, ['ABA0001']);
  await pagina.tap('#tab1');
  // The picker asks for its own prices first, then the order for the customer's.
  app.kiv3.averias.push(
    { en: 'Produc_precio_Ped2', espera: 1, veces: 1 },
    { en: 'Produc_precio_Ped2', espera: 1500, veces: 1 },
  );
  await pagina.evaluate(() => window.aparato.escanear('ABA0002'));
  await expect.poll(() => app.kiv3.averias.length).toBe(0);
  await pagina.evaluate(() => window.aparato.escanear('ABA0003'));
  await pagina.waitForTimeout(1800);
  expect(await texto(pagina, 'modinv_b_items')).toContain('ABA0003');
});

test('a product whose price did not come is not sold for nothing', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0001']);
  await pagina.tap('#tab1');
  app.kiv3.averias.push({ en: 'Produc_precio_Ped2', respuesta: [{ c1: 'x', c2: null }] });
  await pagina.fill('#var_items_busq', 'ABA0002');
  await tocar(pagina, 'Agregar');
  await pagina.locator('#modinv_b_items .producto').tap();
  await tocar(pagina, 'Agregar');
  await pagina.getByText('Este producto no tiene precio').waitFor();
});

test('an order goes with the promotion of its last quantity, however slow the prices are', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', aparato: { forma: 'terminal' } });
  await llenar(pagina, ['ABA0005']);
  await pagina.tap('#tab1');
  const pedir = async (cantidad: string) => {
    await pagina.locator('#pn_productos .producto').tap();
    await tocar(pagina, 'Cantidad');
    for (const tecla of ['C', ...cantidad, 'OK']) await tocar(pagina, tecla);
  };
  await pedir('12');
  await listo(pagina);
  app.kiv3.averias.push({ en: 'WS_Pedido_Precios', espera: 8000, veces: 1 });
  await pedir('3');
  // The search for a code that is read meanwhile takes the veil down.
  await pagina.evaluate(() => window.aparato.escanear('ABA0002'));
  await pagina.locator('#modinv_b_items .producto').waitFor();
  await listo(pagina);
  await pagina.evaluate(() => window.aparato.atras());
  await pagina.tap('#tab2');
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'OK');
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
});

test('only prices of the document as it is count, and none is left unpriced', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0001']);
  const total = Number(await texto(pagina, 'pn_fact_9'));
  await pagina.tap('#tab0');
  app.kiv3.averias.push({ en: 'WS_Pedido_Precios', espera: 1200, veces: 1 });
  await pagina.fill('#pn_descuento_porc', '1');
  await pagina.fill('#pn_descuento_porc', '10');
  await listo(pagina);
  await pagina.tap('#tab2');
  expect(Number(await texto(pagina, 'pn_fact_9'))).toBeCloseTo(total * 0.9, 1);

  await pagina.tap('#tab0');
  for (const demasiado of ['26', '26-']) {
    await pagina.fill('#pn_descuento_porc', demasiado);
    expect(await pagina.inputValue('#pn_descuento_porc'), 'more than the user may give').toBe('');
  }
  await listo(pagina);
  // The field is left by this very tap, which must not be lost.
  await pagina.tap('#tab2');
  expect(Number(await texto(pagina, 'pn_fact_9'))).toBeCloseTo(total, 1);
  await pagina.tap('#tab0');
  expect(await pagina.inputValue('#pn_descuento_porc')).toBe('0');

  app.kiv3.peticiones.length = 0;
  await pagina.selectOption('#pn_transporte', { index: 1 });
  await expect
    .poll(() => app.kiv3.peticiones.filter(({ servicio }) => servicio === 'WS_Pedido_Precios').length)
    .toBe(1);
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
});

test('the user may take free units away, never add to them', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0005']);
  await pagina.tap('#tab1');
  const teclear = async (lugar: string, teclas: string) => {
    await pagina.tap(`#${lugar} .cantidad`);
    for (const tecla of `C${teclas}`) await tocar(pagina, tecla);
    await tocar(pagina, 'OK');
  };
  await teclear('pn_productos', '15');
  await listo(pagina);
  await teclear('pn_productos_promo', '4');
  await pagina.getByText('no puede ser Mayor a la cantidad gratis').waitFor();
  await tocar(pagina, 'Ok');
  await teclear('pn_productos_promo', '2');
  await listo(pagina);
  expect(await texto(pagina, 'pn_productos_promo')).toContain('2 PZA');
});
