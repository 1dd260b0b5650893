import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { usarImpresora } from '../../tests/impresoras.ts';
import { teclear } from '../../tests/lector.ts';
import { escanear, listo } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
const linea = usarImpresora(app);

/** One of the company's own labels. */
const etiqueta = (packing: number, caja: string | number) =>
  `01975012340004163202002580${21}${String(packing).padStart(7, '0')}${caja}`;

const impresas = () => linea.relevo.etiquetas.map(({ caja }) => caja);

const cajas = (orden: number, condicion = 'TRUE') =>
  app.kiv3.filas(
    `SELECT NUMERO, IMPRESIONES, CALIFICACION, TEMPERATURA, COMENTARIO FROM SRV_Cajas
     WHERE ORDEN = ${orden} AND ${condicion} ORDER BY NUMERO`,
  );

async function abrirPacking(numero: string, claves: Record<string, string> = {}, bluetooth = '') {
  const pagina = await linea.abrir('monitor_linea', { claves, bluetooth });
  await buscarPacking(pagina, numero);
  return pagina;
}

async function buscarPacking(pagina: Page, numero: string) {
  await pagina.fill('#moni_bus', numero);
  await pagina.press('#moni_bus', 'Enter');
  await pagina.locator('#moni_lista .ficha').first().tap();
}

const dialogo = (pagina: Page) => pagina.locator('dialog[open]').last();

test('a line labels each box as it is read, in that order, and goes on by itself', async () => {
  const pagina = await abrirPacking('4812', { msj_audio: 'true' });
  // The second reading of a box comes while the first one is still at work.
  const responde = await retener(pagina, /RecuperaInfoCaja/);
  for (const caja of [1, 1, 7]) await escanear(pagina, etiqueta(4812, caja));
  await teclear(pagina, `${etiqueta(4812, 9)}\r`);
  await responde();
  await expect.poll(impresas).toEqual(['1', '1', '7', '9']);
  // Box 1 has a customer with a label of his own.
  const [principal, delCliente] = linea.relevo.etiquetas
    .map(({ zpl }) => zpl)
    .sort((a, b) => a.length - b.length)
    .slice(-2);
  for (const zpl of [principal, delCliente])
    expect(zpl).toMatch(/\(01\)97501234\d{6}\(3202\)\d{6}\(21\)0004812\d\^/);
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0').map(({ NUMERO }) => NUMERO)).toEqual([1, 7, 9]);
  await expect.poll(() => pagina.locator('#moni_caja').innerText()).toContain('—');
  expect(await pagina.evaluate(() => window.aparato.estado.hablado)).toEqual([]);
});

test('a box that is missing or did not print holds up the next one until the user has seen it', async () => {
  const pagina = await abrirPacking('4812');
  const responde = await retener(pagina, /RecuperaInfoCaja/);
  await escanear(pagina, etiqueta(4812, 99));
  await escanear(pagina, etiqueta(4812, 8));
  await responde();
  await expect.poll(() => dialogo(pagina).innerText()).toContain('No se encontró la caja #99!');
  expect(impresas()).toEqual([]);
  await pagina.keyboard.press('Enter');
  await expect.poll(impresas).toEqual(['8']);

  linea.relevo.averias.push({ en: 'PrinterZebra/printerZebra.php', falla: 'error 500', veces: 1 });
  await escanear(pagina, etiqueta(4812, 10));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('impresora (500)');
  expect(await pagina.locator('#moni_caja').innerText(), 'it stays for another try').toContain('10');
  expect(cajas(4812, 'NUMERO = 10')).toMatchObject([{ IMPRESIONES: 0 }]);
});

test('what is graded is stored for the box that was looked up, and typed values survive a refusal', async () => {
  const pagina = await abrirPacking('4813', { printML_config: 'manual', msj_audio: 'true' });
  await pagina.tap('#moni_grabar');
  await expect.poll(() => dialogo(pagina).innerText()).toContain('¡No ha ingresado o escaneado la caja!');
  await pagina.keyboard.press('Enter');
  await pagina.tap('#moni_caja');
  await pagina.keyboard.type('12', { delay: 80 });
  await pagina.keyboard.press('Enter');
  await expect.poll(() => pagina.locator('#moni_detalle .celdas').first().innerText()).toContain('Manzana');
  await pagina.tap('#moni_calificacion');
  await pagina.getByRole('button', { name: 'B', exact: true }).tap();
  await pagina.getByRole('button', { name: 'OK' }).tap();
  await pagina.tap('#moni_temperatura');
  await pagina.keyboard.type('4.5', { delay: 80 });
  await pagina.keyboard.press('Enter');
  await pagina.fill('#moni_comentario', 'Golpeada & húmeda #2');

  // The next look-up never gets an answer: the screen keeps box 12, and so does what is stored.
  app.kiv3.averias.push({ en: 'RecuperaInfoCaja', falla: 'error 500', veces: 1 });
  await escanear(pagina, etiqueta(20571, 13));
  await dialogo(pagina).waitFor();
  await pagina.keyboard.press('Enter');
  app.kiv3.averias.push({ en: 'ActualizarInfoCaja', respuesta: 'La caja está en uso', veces: 1 });
  await pagina.tap('#moni_grabar');
  await expect.poll(() => dialogo(pagina).innerText()).toContain('La caja está en uso');
  await pagina.keyboard.press('Enter');
  // The server stores it, but its answer gets lost.
  app.kiv3.averias.push({ en: 'ActualizarInfoCaja', falla: 'sin respuesta', veces: 1 });
  await pagina.tap('#moni_grabar');
  await expect.poll(() => pagina.locator('#moni_caja').innerText()).toContain('—');
  expect(cajas(4813, "CALIFICACION <> ''")).toEqual([
    { NUMERO: 12, IMPRESIONES: 0, CALIFICACION: 'B', TEMPERATURA: '4.5', COMENTARIO: 'Golpeada & húmeda #2' },
  ]);
  expect(await pagina.evaluate(() => window.aparato.estado.hablado)).toEqual(['Error', 'Error']);
});

test('a label by Bluetooth is the same, and a box that is only read gets none', async () => {
  const movil = 'AC:3F:A4:52:10:9C';
  const pagina = await abrirPacking('4816', {}, movil);
  await escanear(pagina, etiqueta(4816, 2));
  const hojas = () => pagina.evaluate(() => window.aparato.estado.bluetooth.hojas);
  await expect.poll(async () => (await hojas()).length).toBe(1);
  const [hoja] = await hojas();
  expect(hoja).toMatchObject({ zpl: expect.stringContaining('(21)00048162^') });
  await pagina.selectOption('#scan_modo', '02');
  await escanear(pagina, etiqueta(4816, 3));
  await expect.poll(() => cajas(4816, 'IMPRESIONES > 0').map(({ NUMERO }) => NUMERO)).toEqual([2, 3]);
  expect(await hojas()).toHaveLength(1);
});

test('of two labels by Bluetooth the one that failed is printed later, and alone', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = 0');
  const pagina = await abrirPacking('4812', {}, 'AC:3F:A4:52:10:9C');
  const ponerPapel = (papel: number) =>
    pagina.evaluate((papel) => {
      for (const uno of window.aparato.estado.bluetooth.cercanos) uno.papel = papel;
    }, papel);
  const hojas = () => pagina.evaluate(() => window.aparato.estado.bluetooth.hojas);
  await ponerPapel(1);
  await escanear(pagina, etiqueta(4812, 1));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('Caja #1. Falta la etiqueta del cliente.');
  expect(await hojas()).toHaveLength(1);
  expect(cajas(4812, 'IMPRESIONES > 0')).toEqual([]);
  await pagina.keyboard.press('Enter');
  await ponerPapel(5);
  await porHacer(pagina).locator('summary').tap();
  await porHacer(pagina).getByText('Caja #1').tap();
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0')).toMatchObject([{ NUMERO: 1 }]);
  const [principal, delCliente, ...otras] = await hojas();
  expect(delCliente).not.toEqual(principal);
  expect(otras).toEqual([]);
});

test('boxes of an inventory movement are labelled under its number, one by one and all at once', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = 0');
  const pagina = await linea.abrir('monitor_linea');
  await pagina.getByRole('radio', { name: 'Movimiento de inventario' }).tap();
  await pagina.fill('#moni_bus', '91008');
  await pagina.press('#moni_bus', 'Enter');
  await pagina.locator('#moni_lista .ficha').tap();
  // Its label still names the purchase order that it came with.
  await escanear(pagina, etiqueta(4816, 2));
  await expect.poll(impresas).toEqual(['2']);
  await pagina.locator('#moni_caja', { hasText: '—' }).waitFor();
  await pagina.tap('#moni_printer_masiv');
  await dialogo(pagina).getByRole('button', { name: 'Imprimir', exact: true }).tap();
  await pagina.getByText('Terminado: 4 de 4').waitFor();
  const series = linea.relevo.etiquetas.map(({ zpl }) => /\(21\)\d+/.exec(zpl)?.[0]);
  expect(series).toEqual([2, 1, 2, 3, 4].map((caja) => `(21)0091008${caja}`));
  await expect.poll(() => cajas(4816).map(({ IMPRESIONES }) => IMPRESIONES)).toEqual([1, 2, 1, 1]);
});

test('the box query finds a box by its own label alone, and prints only when asked', async () => {
  const pagina = await linea.abrir('monitor_linea?_Search_Cajas');
  await escanear(pagina, etiqueta(20571, 300));
  const titulo = () => pagina.locator('#moni_titulo').innerText();
  await expect.poll(titulo).toBe('Consulta de Caja # 300');
  expect(await pagina.locator('#moni_grabar, #moni_printer_masiv, #scan_modo').count()).toBe(0);
  await pagina.getByLabel('Ver contenido del código').tap();
  await expect.poll(() => dialogo(pagina).innerText()).toMatch(/SERIAL\s+Contenido\s+0020571300/);
  await pagina.keyboard.press('Enter');
  expect(impresas()).toEqual([]);
  await pagina.tap('#moni_prov_btn');
  await expect.poll(() => dialogo(pagina).innerText()).toContain('realizado correctamente');
  expect(impresas()).toEqual(['300']);
  await expect.poll(titulo).toBe('Consulta de Caja');
  await escanear(pagina, '7501234567893');
  await expect.poll(() => dialogo(pagina).innerText()).toContain('¡AI inválido!');
});

test('a run of many boxes tells the truth of each, and prints none twice', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET ORDEN = 0 WHERE ORDEN = 4813 AND NUMERO > 52');
  const pagina = await abrirPacking('4813', { printML_config: 'manual', speed_print: '4' });
  const servicio = 'PrinterZebra/printerZebra_Masiv.php';
  app.kiv3.averias.push({ en: 'RecuperaInfoCaja', respuesta: 'La caja está en uso', veces: 1 });
  // The first batch is refused; the second one is printed, but its answer is lost.
  linea.relevo.averias.push(
    { en: servicio, respuesta: [{ resp: 'Sin papel', caja: 2 }], veces: 1 },
    { en: servicio, falla: 'sin respuesta', veces: 1 },
  );
  await pagina.locator('#moni_printer_masiv').evaluate((boton: HTMLElement) => {
    boton.click();
    boton.click();
  });
  await expect.poll(() => dialogo(pagina).innerText()).toContain('¿Imprimir 52 etiquetas?');
  expect(impresas()).toEqual([]);
  await dialogo(pagina).getByRole('button', { name: 'Imprimir', exact: true }).tap();
  const estado = pagina.locator('#modalFlotPrinterMasiv [role=status]');
  await expect.poll(() => estado.innerText()).toBe('Terminado: 11 de 52');
  const nota = (texto: string) => pagina.locator('#table_status_printer tr', { hasText: texto }).count();
  expect([await nota('en uso'), await nota('No se imprimió'), await nota('Sin respuesta')]).toEqual([
    1, 20, 20,
  ]);
  expect(await pagina.locator('#table_status_printer .bien').count()).toBe(11);
  expect(new Set(impresas()).size).toBe(31);
  expect(impresas()).toHaveLength(31);
  expect(cajas(4813, 'IMPRESIONES > 0 AND NUMERO > 41')).toHaveLength(11);

  await dialogo(pagina).getByRole('button', { name: 'OK' }).tap();
  await pagina.check('#box_1');
  await pagina.getByRole('button', { name: 'Imprimir las marcadas (1)' }).tap();
  await expect.poll(() => estado.innerText()).toBe('Terminado: 12 de 52');
  expect(impresas().slice(31)).toEqual(['1']);

  // Neither the next box nor a new start takes the list away, and nothing is printed over again.
  await escanear(pagina, etiqueta(4813, 3));
  await expect.poll(() => pagina.locator('#moni_caja').innerText()).toContain('3');
  await listo(pagina);
  expect(await estado.isVisible()).toBe(true);
  const otra = await reabrir(pagina);
  await buscarPacking(otra, '4813');
  await otra.tap('#moni_printer_masiv');
  await otra.getByText('Terminado: 12 de 52').waitFor();
  expect(await otra.getByRole('button', { name: 'Imprimir las que faltan (40)' }).count()).toBe(1);
  expect(impresas()).toHaveLength(32);

  // Meanwhile one gets its label by itself, others are packed, and those without an answer are found.
  await otra.getByRole('button', { name: 'Cerrar' }).tap();
  await otra.selectOption('#scan_modo', '01');
  await escanear(otra, etiqueta(4813, 3));
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET ORDEN = 4813 WHERE ORDEN = 0 AND NUMERO <= 64');
  await escanear(otra, etiqueta(4813, 60));
  await expect.poll(impresas).toHaveLength(34);
  // The open packing doesn't know yet of the new ones.
  await otra.tap('#moni_printer_masiv');
  await otra.getByRole('button', { name: 'Cerrar' }).tap();
  await otra.getByLabel('Volver').last().tap();
  await buscarPacking(otra, '4813');
  await otra.tap('#moni_printer_masiv');
  await otra.getByText('Terminado: 14 de 64').waitFor();
  await otra.getByRole('button', { name: 'Ya salieron (20)' }).tap();
  await otra.getByRole('button', { name: 'Sí' }).tap();
  await expect.poll(() => cajas(4813, 'IMPRESIONES > 0')).toHaveLength(34);
  await otra.getByRole('button', { name: 'Imprimir las que faltan (30)' }).tap();
  await otra.getByText('Terminado: 64 de 64').waitFor();
  expect(new Set(impresas()).size).toBe(64);
  expect(impresas()).toHaveLength(64);
});

const porHacer = (pagina: Page) => pagina.locator('.por-hacer');

test('the code of a product is told, and takes no place among the boxes that lack something', async () => {
  const pagina = await abrirPacking('4812');
  linea.relevo.averias.push({ en: 'PrinterZebra/printerZebra.php', falla: 'error 500', veces: 1 });
  await escanear(pagina, etiqueta(4812, 7));
  await porHacer(pagina).waitFor();
  for (const [modo, codigo, motivo] of [
    ['GS1', '0117501234567890', '¡AI inválido!'],
    ['ScanCaja', '7501234567893', 'No se encontró la caja'],
  ] as const) {
    await pagina.evaluate((modo) => localStorage.setItem('modo_scan', modo), modo);
    await escanear(pagina, codigo);
    await expect.poll(() => dialogo(pagina).innerText()).toContain(motivo);
    expect(await dialogo(pagina).innerText()).toContain(`Código ${codigo}`);
  }
  await escanear(pagina, '8');
  await expect.poll(impresas).toEqual(['8']);
  await porHacer(pagina).locator('summary').tap();
  expect(await porHacer(pagina).innerText()).toMatch(/terminar: 1\s[^#]*Caja #7\s+Revisa[^#]*$/);
});

test('a box with the label of another packing gets none, until its user says that it belongs here', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = 0');
  const pagina = await abrirPacking('4812', { msj_audio: 'true' });
  await escanear(pagina, etiqueta(20571, 7));
  await escanear(pagina, etiqueta(20571, 9));
  await escanear(pagina, etiqueta(4812, 8));
  await expect.poll(impresas).toEqual(['8']);
  expect(await pagina.evaluate(() => window.aparato.estado.hablado)).toEqual(['Error', 'Error']);
  await expect.poll(() => porHacer(pagina).innerText()).toContain('Cajas por terminar: 2');
  const pregunta = pagina.locator('dialog[open]', { hasText: '¿Las cajas del 20571' });
  expect(await pregunta.innerText()).toContain('4812');
  await pregunta.getByRole('button', { name: 'Sí' }).tap();
  await expect.poll(impresas).toEqual(['8', '7', '9']);
  await escanear(pagina, etiqueta(20571, 10));
  await expect.poll(impresas).toEqual(['8', '7', '9', '10']);
  await expect.poll(() => porHacer(pagina).count()).toBe(0);
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0')).toHaveLength(4);
});

test('a box keeps waiting for the one label that did not come out, also after a new start', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = 0');
  const pagina = await abrirPacking('4812');
  linea.relevo.averias.push({
    en: 'PrinterZebra/printerZebra.php',
    respuesta: { resp: 'Sin papel' },
    veces: 1,
  });
  await escanear(pagina, etiqueta(4812, 1));
  await expect.poll(() => dialogo(pagina).innerText()).toMatch(/Caja #1\. Falta la etiqueta/);
  expect(impresas()).toEqual(['1']);
  expect(cajas(4812, 'IMPRESIONES > 0')).toEqual([]);
  const otra = await reabrir(pagina);
  await otra.getByText('Quedó sin terminar').waitFor();
  await otra.keyboard.press('Enter');
  await buscarPacking(otra, '4812');
  await porHacer(otra).locator('summary').tap();
  await porHacer(otra).getByText('Caja #1').tap();
  await expect.poll(impresas).toEqual(['1', '1']);
  const [una, dos] = linea.relevo.etiquetas;
  expect(una?.zpl).not.toBe(dos?.zpl);
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0')).toMatchObject([{ NUMERO: 1 }]);
  await expect.poll(() => porHacer(otra).count()).toBe(0);
});

test('labels whose answers are lost are printed once, and their user looks for them', async () => {
  const pagina = await abrirPacking('4812');
  await escanear(pagina, etiqueta(4812, 7));
  await expect.poll(impresas).toEqual(['7']);
  await pagina.getByText('realizado correctamente').waitFor();
  linea.relevo.averias.push({ en: 'PrinterZebra/printerZebra.php', falla: 'sin respuesta', veces: 2 });
  await escanear(pagina, etiqueta(4812, 1));
  await pagina
    .getByText('Caja #1. Revisa si salió la etiqueta principal y la etiqueta del cliente')
    .waitFor();
  expect(impresas()).toEqual(['7', '1', '1']);
  await pagina.keyboard.press('Enter');
  // One of them is refused now, and nobody knows of the other one.
  const en = 'PrinterZebra/printerZebra.php';
  linea.relevo.averias.push(
    { en, respuesta: { resp: 'Sin papel' }, veces: 1 },
    { en, respuesta: 'Notice: Undefined index {"resp":"OK"}', veces: 1 },
  );
  await escanear(pagina, etiqueta(4812, 1));
  await expect.poll(() => dialogo(pagina).innerText()).toContain('Revisa si salió');
});

test('a run of all boxes leaves the label of a customer missing where it is', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = 0');
  const pagina = await abrirPacking('4812');
  linea.relevo.averias.push({
    en: 'PrinterZebra/printerZebra.php',
    respuesta: { resp: 'Sin papel' },
    veces: 2,
  });
  await escanear(pagina, etiqueta(4812, 1));
  await dialogo(pagina).waitFor();
  await pagina.keyboard.press('Enter');
  await pagina.tap('#moni_printer_masiv');
  await dialogo(pagina).getByRole('button', { name: 'Imprimir', exact: true }).tap();
  await pagina.getByText('Terminado: 12 de 12').waitFor();
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0')).toHaveLength(12);
  await pagina.getByRole('button', { name: 'Cerrar' }).tap();
  await porHacer(pagina).locator('summary').tap();
  await expect.poll(() => porHacer(pagina).innerText()).toMatch(/Caja #1\s+Falta la etiqueta del cliente/);
  await porHacer(pagina).getByText('Caja #1').tap();
  await expect.poll(impresas).toHaveLength(13);
  await expect.poll(() => porHacer(pagina).count()).toBe(0);
});

test('the line does not wait for the server to note its labels, and notes them later where it has to', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = 0');
  const pagina = await abrirPacking('4812');
  const responde = await retener(pagina, /ActualizarInfoCaja/, (ruta) => ruta.abort());
  for (const caja of [7, 8, 9]) await escanear(pagina, etiqueta(4812, caja));
  await expect.poll(impresas).toEqual(['7', '8', '9']);
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0')).toHaveLength(2);
  await responde().catch(() => {});
  await escanear(pagina, etiqueta(4812, 10));
  await expect.poll(() => cajas(4812, 'IMPRESIONES > 0')).toHaveLength(4);
  await expect.poll(() => porHacer(pagina).count()).toBe(0);
});

test('what was written about a box waits for it while others are read', async () => {
  const pagina = await abrirPacking('4812', { printML_config: 'manual' });
  await escanear(pagina, etiqueta(4812, 7));
  await expect.poll(() => pagina.locator('#moni_caja').innerText()).toContain('7');
  await pagina.fill('#moni_comentario', 'Esquina rota');
  await escanear(pagina, etiqueta(4812, 8));
  await expect.poll(() => pagina.locator('#moni_caja').innerText()).toContain('8');
  await expect.poll(() => pagina.inputValue('#moni_comentario')).toBe('');
  // Meanwhile a colleague grades it.
  const deOtro = { CALIFICACION: 'Rechazo', TEMPERATURA: '9', PESO_VERIFICADO: '20' };
  const valores = Object.entries(deOtro).map(([columna, valor]) => `${columna} = '${valor}'`);
  app.kiv3.ejecutar(`UPDATE SRV_Cajas SET ${valores} WHERE ORDEN = 4812 AND NUMERO = 7`);
  await porHacer(pagina).locator('summary').tap();
  await porHacer(pagina).getByText('Caja #7').tap();
  await expect.poll(() => pagina.inputValue('#moni_comentario')).toBe('Esquina rota');
  await pagina.tap('#moni_grabar');
  await expect
    .poll(() => app.kiv3.filas("SELECT * FROM SRV_Cajas WHERE ORDEN = 4812 AND COMENTARIO <> ''"))
    .toMatchObject([{ NUMERO: 7, ...deOtro }]);
  await expect.poll(() => porHacer(pagina).count()).toBe(0);
});
