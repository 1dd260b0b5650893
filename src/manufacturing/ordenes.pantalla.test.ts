import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { recordarSesion } from '../../tests/entrar.ts';
import { dice, tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const ficha = (pagina: Page, id: number) => pagina.locator('.ficha', { hasText: String(id) });
const orden = (id: number) =>
  app.kiv3.filas('SELECT * FROM INVT_AJUSTES_PRINCIPAL WHERE Doc_ID = ?', [id])[0] as Record<string, unknown>;

async function editar(id: number): Promise<Page> {
  const pagina = await app.abrir('manufactura_edicion', { usuario: 'demo' });
  await ficha(pagina, id).tap();
  await tocar(pagina, 'Editar');
  await pagina.getByLabel('Tipo de orden').and(pagina.locator(':enabled')).waitFor();
  return pagina;
}

test('open orders are found by day, number and product, and tell what they are made of', async () => {
  const pagina = await app.abrir('manufactura', { usuario: 'demo' });
  await expect.poll(() => pagina.locator('#ordenes_num').textContent()).toBe('12');
  // While they don't come, no order of another day or of a search stands under the title.
  const averia = { en: /^SELECT.*INVT_AJ/s, falla: 'error 500', veces: 1 } as const;
  app.kiv3.averias.push({ ...averia });
  await pagina.getByText('Mañana').tap();
  await tocar(pagina, 'Ok');
  await dice(pagina, 'Órdenes - Mañana');
  await tocar(pagina, 'Reintentar');
  await expect.poll(() => pagina.locator('.ficha').count()).toBe(1);
  await ficha(pagina, 502).waitFor();

  app.kiv3.ejecutar(`UPDATE INVT_AJUSTES_PRINCIPAL SET NOMBRE_PRODUCTO_PRODUC = 'Salsa D''Angelo 50%'
    WHERE Doc_ID = 503`);
  for (const buscado of ['503', "d'angelo 50%"]) {
    await pagina.getByPlaceholder('Buscar órdenes...').fill(buscado);
    await pagina.keyboard.press('Enter');
    await ficha(pagina, 503).getByText('ID:').waitFor();
    expect(await pagina.locator('.ficha').count()).toBe(1);
    app.kiv3.averias.push({ ...averia });
    await tocar(pagina, 'Actualizar');
    await tocar(pagina, 'Ok');
    await tocar(pagina, 'Reintentar');
    await ficha(pagina, 502).waitFor();
  }

  // The server of a large plant takes its time.
  const responder = await retener(pagina, /Doc_ID%20%3D%20502/);
  await pagina.clock.install();
  await ficha(pagina, 502).tap();
  await pagina.clock.fastForward(60_000);
  await responder();
  await expect.poll(() => pagina.locator('#prioridad').textContent()).toBe('Media');
  expect(await pagina.locator('#estatus').textContent()).toBe('Planificado en Espera');
  expect(await pagina.locator('#caja_inicial').textContent()).toBe('1,100.00');
  expect(await pagina.getByRole('button', { name: 'Editar' }).count()).toBe(0);
  await pagina.getByRole('tab', { name: 'Componentes' }).tap();
  await dice(pagina, 'Tapa metálica');
  expect(await pagina.getByText('Producto terminado').count(), 'what comes out of it').toBe(0);
});

test('a choice is stored at once, and goes back when the server refuses it', async () => {
  const pagina = await editar(506);
  const estatus = pagina.getByLabel('Estatus');
  // It has neither a type nor a status, and no field pretends that it has.
  expect(await estatus.inputValue()).toBe('');
  expect(await pagina.getByLabel('Tipo de orden').inputValue()).toBe('');
  // Whatever the server takes for the first one, the last choice counts.
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, espera: 300, veces: 1 });
  await estatus.selectOption('Planificado');
  await estatus.selectOption('En Proceso');
  await expect.poll(() => orden(506).STATUS_PROCESO_PROD).toBe('PP');
  expect(await estatus.inputValue()).toBe('PP');

  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, respuesta: [{ c1: 'Sin permiso' }], veces: 1 });
  await estatus.selectOption('Finalizado');
  await dice(pagina, 'Sin permiso');
  await tocar(pagina, 'Ok');
  await expect.poll(() => estatus.inputValue()).toBe('PP');

  app.kiv3.ejecutar(`UPDATE INVT_AJUSTES_PRINCIPAL SET Confirmed = 'true' WHERE Doc_ID = 506`);
  await estatus.selectOption('Finalizado');
  await dice(pagina, 'Esta orden ya no está abierta. No se guardó nada.');
  expect(orden(506).STATUS_PROCESO_PROD).toBe('PP');

  // Whoever has gone on to another order is told which one is meant.
  await tocar(pagina, 'Ok');
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, falla: 'rechazo', veces: 1 });
  app.kiv3.ejecutar(`UPDATE INVT_AJUSTES_PRINCIPAL SET Confirmed = 'false' WHERE Doc_ID = 506`);
  const responder = await retener(pagina, /UPDATE.{1,3}INVT_AJ/);
  await estatus.selectOption('Finalizado');
  await tocar(pagina, 'Volver');
  await ficha(pagina, 503).tap();
  await responder();
  await dice(pagina, 'Orden 506: El servidor no aceptó la petición');
});

test('a choice that was stored is forgotten, also when its user had gone on to another order', async () => {
  let pagina = await editar(506);
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, espera: 600, veces: 1 });
  // Until the order was read again the choice may come back.
  const releida = pagina.waitForResponse(/UPDATE/).then(() => pagina.waitForResponse(/506/));
  await pagina.getByLabel('Estatus').selectOption('Planificado');
  await tocar(pagina, 'Volver');
  await ficha(pagina, 503).tap();
  await releida;
  expect(orden(506).STATUS_PROCESO_PROD).toBe('PL');
  await pagina.locator('#ordenes_detalles').getByText('503').first().waitFor();
  app.kiv3.ejecutar(`UPDATE INVT_AJUSTES_PRINCIPAL SET STATUS_PROCESO_PROD = 'F' WHERE Doc_ID = 506`);
  pagina = await reabrir(pagina);
  await ficha(pagina, 506).tap();
  await tocar(pagina, 'Editar');
  await expect.poll(() => pagina.getByLabel('Estatus').inputValue()).toBe('F');
  expect(orden(506).STATUS_PROCESO_PROD).toBe('F');

  // Or had only looked once more at this one.
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, espera: 1500, veces: 1 });
  await pagina.getByLabel('Estatus').selectOption('Planificado');
  await tocar(pagina, 'Volver');
  await ficha(pagina, 506).tap();
  await tocar(pagina, 'Volver');
  await expect.poll(() => orden(506).STATUS_PROCESO_PROD).toBe('PL');
  await tocar(pagina, 'Menú');
  await pagina.getByRole('link', { name: 'Inicio' }).last().tap();
  await pagina.waitForURL(/inicio/);
  await pagina.goto(pagina.url().replace('inicio', 'manufactura_edicion'));
  await ficha(pagina, 506).tap();
  await expect.poll(() => pagina.locator('#estatus').textContent()).toBe('Planificado');
});

test('nobody is held by choices that a silent server doesn’t take, and they don’t undo what a colleague chose later', async () => {
  let pagina = await editar(507);
  app.kiv3.ejecutar(
    `UPDATE INVT_AJUSTES_PRINCIPAL SET STATUS_PROCESO_PROD = 'PP', Tipo_Prioridad_OP = '' WHERE Doc_ID = 507`,
  );
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, falla: 'corte', hasta: new Promise(() => {}) });
  await pagina.getByLabel('Prioridad').selectOption('Urgente');
  await pagina.getByLabel('Estatus').selectOption('Planificado');
  await pagina.getByLabel('Lote').fill('L9');
  await pagina.clock.install();
  await tocar(pagina, 'Guardar');
  await pagina.clock.fastForward(5000);
  await tocar(pagina, 'Dejar para después');
  expect(await pagina.getByLabel('Lote').inputValue()).toBe('L9');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'OK');
  await ficha(pagina, 507).tap();
  await expect.poll(() => pagina.locator('#estatus').textContent()).toBe('En Proceso');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Menú');
  await pagina.getByRole('link', { name: 'Inicio' }).last().tap();
  await pagina.clock.fastForward(5000);
  await tocar(pagina, 'Esperar');
  await pagina.clock.fastForward(5000);
  await tocar(pagina, 'Dejar para después');
  await pagina.waitForURL(/inicio/);

  app.kiv3.averias.length = 0;
  const enviados = () =>
    app.kiv3.peticiones.filter(({ valores }) => /^UPDATE INVT_AJ/.test(valores.get('vSQL') ?? '')).length;
  const antes = enviados();
  app.kiv3.ejecutar(
    `UPDATE INVT_AJUSTES_PRINCIPAL SET STATUS_PROCESO_PROD = 'F', Tipo_Prioridad_OP = 'P3' WHERE Doc_ID = 507`,
  );
  await pagina.goto(pagina.url().replace('inicio', 'manufactura_edicion'));
  await dice(pagina, 'Orden 507');
  await tocar(pagina, 'Entendido');
  await ficha(pagina, 507).tap();
  // The priority is what he chose, whoever stored it.
  const pregunta = pagina.getByRole('dialog').getByRole('listitem');
  await expect
    .poll(() => pregunta.allInnerTexts())
    .toEqual(['Estatus: Planificado. Ahora tiene: Finalizado.']);
  expect(enviados()).toBe(antes);
  await tocar(pagina, 'Descartar');
  pagina = await reabrir(pagina);
  await ficha(pagina, 507).tap();
  await tocar(pagina, 'Editar');
  await expect.poll(() => pagina.getByLabel('Estatus').inputValue()).toBe('F');
  expect(enviados()).toBe(antes);
});

test('a choice that met the end of the session is offered in the next one', async () => {
  const pagina = await app.abrir('manufactura_edicion', { usuario: 'demo' });
  const volverAEntrar = await recordarSesion(pagina);
  await ficha(pagina, 508).tap();
  await tocar(pagina, 'Editar');
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 });
  await pagina.getByLabel('Estatus').selectOption('En Proceso en Espera');
  await dice(pagina, 'ha reiniciado el Servidor');
  await tocar(pagina, 'Ok');
  await volverAEntrar('manufactura_edicion');
  await tocar(pagina, 'Entendido');
  await ficha(pagina, 508).tap();
  await tocar(pagina, 'Guardar');
  await expect.poll(() => orden(508).STATUS_PROCESO_PROD).toBe('EE');
});

test('texts stay in their fields until the server has them', async () => {
  const pagina = await editar(504);
  await pagina.getByLabel('Lote').fill("L'1 & 50% + #2");
  // Another page closes the form and stores nothing; what was written is still there.
  await pagina.getByRole('tab', { name: 'Memos' }).tap();
  await pagina.getByRole('tab', { name: 'General' }).tap();
  expect(await pagina.locator('#lone_num').textContent()).toBe('L004');
  await tocar(pagina, 'Editar');
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'El servidor no guardó el cambio');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await dice(pagina, 'Sus cambios se borrarán');
  await tocar(pagina, 'Cancelar');
  expect(await pagina.getByLabel('Lote').inputValue()).toBe("L'1 & 50% + #2");
  await tocar(pagina, 'Guardar');
  await expect.poll(() => pagina.locator('#lone_num').textContent()).toBe("L'1 & 50% + #2");
  expect(orden(504)).toMatchObject({ 'LOTE PRODUCCION': "L'1 & 50% + #2", 'DOC REF PRODUCC': 'REF-504' });

  // The form closes once the order has what was chosen there.
  await tocar(pagina, 'Editar');
  const responder = await retener(pagina, /UPDATE.{1,3}INVT_AJ/);
  await pagina.getByLabel('Estatus').selectOption('Finalizado');
  await tocar(pagina, 'Guardar');
  expect(await pagina.locator('#estatus').count()).toBe(0);
  await responder();
  expect(await pagina.locator('#estatus').textContent()).toBe('Finalizado');

  await pagina.getByRole('tab', { name: 'Memos' }).tap();
  const leida = pagina.waitForResponse(/Doc_ID%20%3D%20504/);
  await tocar(pagina, 'Editar');
  await pagina.getByLabel('Avance').fill('Dos líneas\nlistas');
  await (await leida).finished();
  // A colleague writes beside him.
  app.kiv3.ejecutar(`UPDATE INVT_AJUSTES_PRINCIPAL SET MEMO_BODEGA_PRODUC = 'Falta tapa' WHERE Doc_ID = 504`);
  // He doesn't wait long for what is read afterwards.
  const lectura = /vSQL=SELECT.*Doc_ID%20%3D%20504/;
  await retener(pagina, lectura);
  await pagina.clock.install();
  await Promise.all([pagina.waitForRequest(lectura), tocar(pagina, 'Guardar')]);
  await pagina.clock.fastForward(15_000);
  await expect.poll(() => pagina.locator('#memoavance').textContent()).toBe('Dos líneas\nlistas');
  expect(orden(504)).toMatchObject({
    MEMO_AVANCE_PRODUC: 'Dos líneas\nlistas',
    MEMO_BODEGA_PRODUC: 'Falta tapa',
    MEMO_RESPONSABLE_PRODUC: 'Turno de la mañana',
  });
});

test('a memo outlives the session that it was written in', async () => {
  const pagina = await app.abrir('manufactura_edicion', { usuario: 'demo' });
  const volverAEntrar = await recordarSesion(pagina);
  await ficha(pagina, 505).tap();
  await pagina.getByRole('tab', { name: 'Memos' }).tap();
  await tocar(pagina, 'Editar');
  await pagina.getByLabel('Avance').fill('Mitad');
  app.kiv3.averias.push({ en: /^UPDATE INVT_AJ/, respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'ha reiniciado el Servidor');
  await tocar(pagina, 'Ok');
  await volverAEntrar('manufactura_edicion');
  await tocar(pagina, 'Entendido');
  await ficha(pagina, 505).tap();
  await pagina.getByRole('tab', { name: 'Memos' }).tap();
  await tocar(pagina, 'Editar');
  await expect.poll(() => pagina.getByLabel('Avance').inputValue()).toBe('Mitad');
});

test('the Gantt view draws open orders in the colours of their priorities, and anew when the phone is turned', async () => {
  const pagina = await app.abrir('manu_Gantt', { usuario: 'demo' });
  const fila = (id: number) => pagina.locator('.gantt .fila', { hasText: String(id) });
  await expect.poll(() => fila(503).locator('.barra').getAttribute('style')).toContain('#c42d2c');
  await tocar(pagina, 'Columnas');
  await pagina.locator('#activos_droplist').getByText('Estatus').tap();
  await fila(502).getByRole('img', { name: 'Planificado en espera' }).waitFor();
  await pagina.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => pagina.getByRole('img', { name: 'Planificado en espera' }).count()).toBe(0);
  await fila(502).waitFor();
});
