import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { usarImpresora } from '../../tests/impresoras.ts';
import { escanear } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
const linea = usarImpresora(app);

/** A label of the company, with the product's number in its GTIN. */
const etiqueta = (producto: string, packing: number, caja: number) =>
  `0197501234${producto}0320200258021${String(packing).padStart(7, '0')}${caja}`;

async function abrirProducto(pedido: string, producto: string, claves: Record<string, string> = {}) {
  const pagina = await linea.abrir('cajas_generales', { claves });
  await pagina.getByLabel('Listar todos').tap();
  await pagina.locator('#modcajas_lista [role=button]', { hasText: pedido }).tap();
  await pagina.locator('#modcajas_detal .ficha', { hasText: producto }).tap();
  return pagina;
}

const dialogo = (pagina: Page) => pagina.locator('dialog[open]').last();
const hablado = (pagina: Page) => pagina.evaluate(() => window.aparato.estado.hablado);

const delPedido = (pedido: number) =>
  app.kiv3.filas(`SELECT REGISTRO, IMPRESIONES FROM SRV_Cajas WHERE PEDIDO = ${pedido} ORDER BY REGISTRO`);

/** "Mercadito El Faro" waits for three boxes of tomatoes, and for nothing else. */
test('read boxes go to their order with their labels, until it has all and the list comes back', async () => {
  const pagina = await abrirProducto('7304', 'Jitomate');
  for (const caja of [261, 262, 263, 264]) await escanear(pagina, etiqueta('00054', 20571, caja));
  await expect
    .poll(() => delPedido(7304))
    .toEqual([
      { REGISTRO: 273, IMPRESIONES: 1 },
      { REGISTRO: 274, IMPRESIONES: 1 },
      { REGISTRO: 275, IMPRESIONES: 1 },
    ]);
  expect(linea.relevo.etiquetas[2]?.zpl).toMatch(/\(01\)9750123400054\d\(3202\)\d{6}\(21\)0020571263\^/);
  await expect.poll(() => pagina.locator('#modprepbusq').isVisible()).toBe(true);
  await expect.poll(() => pagina.locator('#modprepbusq').innerText()).not.toContain('7304');
  await expect.poll(() => dialogo(pagina).innerText()).toContain('La caja 264 no se asignó');
  expect(await hablado(pagina)).toEqual(['Ok', 'Ok', 'Ok', 'Error']);
});

test('a box that is given by hand gets its label before the one that is read meanwhile', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate');
  await pagina.tap('#gen_caja');
  await pagina.keyboard.type('265', { delay: 80 });
  await pagina.keyboard.press('Enter');
  await pagina.tap('#gen_buscar');
  await expect.poll(() => pagina.locator('#gen_asignar').isEnabled()).toBe(true);
  const responde = await retener(pagina, /AsignacionCajasGenerales/);
  await pagina.tap('#gen_asignar');
  await pagina.getByText('tu cambio sigue en camino').waitFor();
  await escanear(pagina, etiqueta('00054', 20571, 266));
  await responde();
  await expect.poll(() => linea.relevo.etiquetas.map(({ caja }) => caja)).toEqual(['265', '266']);
});

test('only the box that was checked is given away, and one with a status waits for its user', async () => {
  const pagina = await abrirProducto('7302', 'Manzana', { msj_audio: 'false' });
  const asignar = pagina.locator('#gen_asignar');
  await escanear(pagina, etiqueta('00051', 20571, 4));
  await expect.poll(() => asignar.isEnabled()).toBe(true);
  expect(await hablado(pagina)).toEqual(['Alerta']);
  expect(await pagina.locator('#modcajas_gen').innerText()).toContain('RET');
  await pagina.tap('#gen_caja');
  await pagina.keyboard.type('5', { delay: 80 });
  await pagina.keyboard.press('Enter');
  expect(await asignar.isEnabled(), 'another number is another box').toBe(false);

  await escanear(pagina, etiqueta('00099', 20571, 6));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('(00099) no es igual');
  await escanear(pagina, etiqueta('00051', 20571, 1));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('La caja ya está en el pedido 7302');
  expect(delPedido(7302)).toHaveLength(1);

  // What the server couldn't do may be tried again.
  app.kiv3.averias.push({ en: 'AsignacionCajasGenerales', falla: 'error 500', veces: 1 });
  await escanear(pagina, etiqueta('00051', 20571, 7));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('no guardó');
  await pagina.keyboard.press('Enter');
  expect(await asignar.isEnabled()).toBe(true);
});

test('one of several boxes is picked, and its labels are chosen by hand until they come out', async () => {
  const pagina = await abrirProducto('7301', 'Bistec', { printCG_config: 'manual' });
  await pagina.tap('#gen_caja');
  await pagina.keyboard.type('3', { delay: 80 });
  await pagina.keyboard.press('Enter');
  await pagina.tap('#gen_buscar');
  const elegir = async (documento: string) => {
    await pagina.locator('#modal_list_cajas .ficha', { hasText: documento }).tap();
    await pagina.getByRole('button', { name: 'Elegir' }).tap();
    await expect.poll(() => pagina.locator('#gen_asignar').isEnabled()).toBe(true);
  };
  // Whoever picked the wrong one looks again, and nothing asks for that one any more.
  await elegir('C4812');
  await pagina.tap('#gen_buscar');
  await pagina.locator('#modal_list_cajas .ficha').first().waitFor();
  // The label of a box may be read instead of picking one.
  const verificadas = () =>
    app.kiv3.peticiones.filter(({ servicio }) => servicio === 'VerificarInfoAntesAsignacion').length;
  const antes = verificadas();
  await escanear(pagina, etiqueta('00040', 4812, 3));
  await expect.poll(verificadas).toBe(antes + 1);
  await elegir('A4816');
  await expect.poll(() => pagina.locator('#modcajas_gen .por-hacer').count()).toBe(0);
  app.kiv3.averias.push({ en: 'RecuperaInfoCaja', falla: 'error 500', veces: 1 });
  await pagina.tap('#gen_asignar');
  await expect.poll(() => dialogo(pagina).innerText()).toContain('le falta la etiqueta');
  await pagina.keyboard.press('Enter');
  await pagina.locator('#modcajas_gen .por-hacer summary').tap();
  await pagina.locator('#modcajas_gen .por-hacer').getByText('Caja #3').tap();
  linea.relevo.averias.push({
    en: 'PrinterZebra/printerZebra.php',
    respuesta: { resp: 'Sin papel' },
    veces: 1,
  });
  await pagina.getByRole('button', { name: 'Cliente' }).last().tap();
  await expect.poll(() => dialogo(pagina).innerText()).toContain('Error de configuración');
  await pagina.keyboard.press('Enter');
  await pagina.getByRole('button', { name: 'Ambos' }).tap();
  await expect.poll(() => linea.relevo.etiquetas.length).toBe(2);
  const caja = () =>
    app.kiv3.filas('SELECT PEDIDO, IMPRESIONES FROM SRV_Cajas WHERE ORDEN = 4816 AND NUMERO = 3');
  await expect.poll(caja).toEqual([{ PEDIDO: 7301, IMPRESIONES: 1 }]);
  expect(
    app.kiv3.peticiones.filter(({ servicio }) => servicio === 'RecuperaInfoCaja').at(-1)?.consulta,
  ).toMatch(/&vTipoDoc=MA&vEntradaDoc=A4816&vModulo=CG$/);
  expect(await pagina.locator('#modcajas_gen').innerText()).toContain('Cajas por asignar: 0');
});

test('a label that fails stops no box, and waits in sight until it is out', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0, IMPRESIONES = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate');
  linea.relevo.averias.push({ en: 'PrinterZebra/printerZebra.php', falla: 'error 500', veces: 1 });
  for (const caja of [261, 262, 263]) await escanear(pagina, etiqueta('00054', 20571, caja));
  await expect.poll(() => linea.relevo.etiquetas.map(({ caja }) => caja)).toEqual(['262', '263']);
  await expect.poll(() => delPedido(7304)).toHaveLength(3);
  // The order is complete and gone from the list; its box isn't.
  await pagina.locator('#modprepbusq .por-hacer').waitFor();
  const otra = await reabrir(pagina);
  await otra.getByText('Cajas por terminar: 1').tap();
  await otra.getByText('Caja #261').tap();
  await expect.poll(() => linea.relevo.etiquetas.map(({ caja }) => caja)).toEqual(['262', '263', '261']);
  await expect.poll(() => otra.locator('.por-hacer').count()).toBe(0);
});

test('a box whose assignment got no answer is counted and labelled all the same', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate');
  const cuentas = () => pagina.locator('#modcajas_gen .ficha').innerText();
  expect(await cuentas()).toMatch(/asignadas: 0\s+Cajas por asignar: 3/);
  const en = 'AsignacionCajasGenerales';
  app.kiv3.averias.push({ en, falla: 'a medias', veces: 1 });
  await escanear(pagina, etiqueta('00054', 20571, 261));
  await expect.poll(cuentas).toMatch(/asignadas: 1\s+Cajas por asignar: 2/);
  await expect.poll(() => linea.relevo.etiquetas.map(({ caja }) => caja)).toEqual(['261']);
  // An answer that ends in the middle of its words refuses nothing.
  app.kiv3.averias.push({ en, alterar: () => '[{"c1":"O', veces: 1 });
  await escanear(pagina, etiqueta('00054', 20571, 262));
  await expect.poll(cuentas).toMatch(/asignadas: 2\s+Cajas por asignar: 1/);
  await expect.poll(() => linea.relevo.etiquetas.map(({ caja }) => caja)).toEqual(['261', '262']);
  // Where nobody could look for it, reading it again goes on with it: to the server it has its order already.
  app.kiv3.averias.push({ en, falla: 'a medias', veces: 1 }, { en: 'RecuperaInfoCaja', falla: 'error 500' });
  await escanear(pagina, etiqueta('00054', 20571, 263));
  await pagina.getByText('Caja #263.').waitFor({ timeout: 40_000 });
  app.kiv3.averias.length = 0;
  await escanear(pagina, etiqueta('00054', 20571, 263));
  await expect.poll(() => linea.relevo.etiquetas.map(({ caja }) => caja)).toEqual(['261', '262', '263']);
});

test('without a printer boxes are assigned all the same, and none waits for a label', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate');
  await pagina.evaluate(() => localStorage.setItem('server', 'otro'));
  const aviso = pagina.locator('dialog[open]', { hasText: 'No se ha encontrado una Impresora' });
  for (const caja of [261, 262]) await escanear(pagina, etiqueta('00054', 20571, caja));
  await expect.poll(() => delPedido(7304)).toHaveLength(2);
  await aviso.getByRole('button').tap();
  expect(await hablado(pagina), 'it is said once').toEqual(['Ok', 'Alerta', 'Ok']);
  expect(await pagina.locator('.por-hacer').count()).toBe(0);

  // By hand its user is asked first, and may want none.
  await pagina.evaluate(() => localStorage.setItem('printCG_config', 'manual'));
  await escanear(pagina, etiqueta('00054', 20571, 263));
  await pagina.tap('#gen_asignar');
  await pagina.getByRole('button', { name: 'Cliente' }).tap();
  await aviso.getByRole('button').tap();
  await pagina.getByRole('button', { name: 'No imprimir' }).tap();
  await expect.poll(() => delPedido(7304)).toHaveLength(3);
  await expect.poll(() => pagina.locator('.por-hacer').count()).toBe(0);
  expect(linea.relevo.etiquetas).toEqual([]);
});

test('a code that names no box is told, and leaves nothing among the boxes that lack something', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate');
  for (const [modo, codigo, motivo] of [
    ['GS1', '0117501234567890', '¡AI inválido!'],
    ['ScanCaja', '7501234567893', 'No se encontró'],
  ] as const) {
    await pagina.evaluate((modo) => localStorage.setItem('modo_scanCG', modo), modo);
    await escanear(pagina, codigo);
    await expect.poll(() => dialogo(pagina).innerText()).toContain(motivo);
    expect(await dialogo(pagina).innerText()).toContain(`Código ${codigo}`);
  }
  await escanear(pagina, '262');
  await expect.poll(() => delPedido(7304)).toMatchObject([{ REGISTRO: 274 }]);
  await expect.poll(() => pagina.locator('.por-hacer').count()).toBe(0);
});

test('a box that nobody could check is taken up again from the list of orders', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate');
  app.kiv3.averias.push({ en: 'VerificarInfoAntesAsignacion', falla: 'error 500', veces: 1 });
  await escanear(pagina, etiqueta('00054', 20571, 261));
  // What the server says goes before words of the app's own.
  await expect.poll(() => dialogo(pagina).innerText()).toContain('Internal Server Error');
  const otra = await reabrir(pagina);
  await otra.locator('.por-hacer summary').tap();
  await otra.locator('.por-hacer').getByText('Caja #261').tap();
  await expect.poll(() => delPedido(7304)).toMatchObject([{ REGISTRO: 273 }]);
  await expect.poll(() => otra.locator('.por-hacer').count()).toBe(0);
});

test('a reader that can only write into a field is heard', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304');
  const pagina = await abrirProducto('7304', 'Jitomate', { fabricante: 'google' });
  await pagina.locator('input[inputmode=none]:focus').waitFor({ state: 'attached' });
  await pagina.keyboard.insertText(etiqueta('00054', 20571, 262));
  await expect.poll(() => delPedido(7304)).toMatchObject([{ REGISTRO: 274 }]);
  await expect.poll(() => linea.relevo.etiquetas).toHaveLength(1);
});

test('a box gets no label of another one that has its number', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7301');
  const pagina = await abrirProducto('7301', 'Bistec', { msj_audio: 'true' });
  // Only box 2 of 4816 is free; the one that is read has the same number in packing 4812.
  app.kiv3.ejecutar("UPDATE SRV_Cajas SET ENTRADA = 'C4816' WHERE ORDEN = 4816");
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 7399 WHERE ORDEN = 4812 AND NUMERO = 2');
  await escanear(pagina, etiqueta('00041', 4812, 2));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('del packing 4812');
  await pagina.keyboard.press('Enter');
  expect(delPedido(7301)).toEqual([]);
  await pagina.getByLabel('Actualizar').last().tap();

  // Its label fails, and then the other box with that number is typed.
  linea.relevo.averias.push({ en: 'PrinterZebra/printerZebra.php', falla: 'error 500', veces: 1 });
  const teclearCaja = async () => {
    await pagina.tap('#gen_caja');
    await pagina.keyboard.type('2', { delay: 80 });
    await pagina.keyboard.press('Enter');
    await pagina.tap('#gen_buscar');
    await expect.poll(() => pagina.locator('#gen_asignar').isEnabled()).toBe(true);
    await pagina.tap('#gen_asignar');
  };
  await teclearCaja();
  await expect.poll(() => dialogo(pagina).innerText()).toContain('Revisa si salió');
  await pagina.keyboard.press('Enter');
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET PEDIDO = 0 WHERE ORDEN = 4812 AND NUMERO = 2');
  await teclearCaja();
  await expect.poll(() => linea.relevo.etiquetas.length).toBe(1);
  expect(linea.relevo.etiquetas[0]?.zpl).toContain('(21)00048122');
  await pagina.locator('#modcajas_gen .por-hacer').getByText('Cajas por terminar: 1').tap();
  await pagina.locator('#modcajas_gen .por-hacer').getByText('Caja #2').tap();
  await expect.poll(() => linea.relevo.etiquetas.at(-1)?.zpl).toContain('(21)00048162');
});
