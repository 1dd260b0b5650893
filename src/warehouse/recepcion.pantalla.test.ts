import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { boton, escanear, esperarServidor, listo, tocar } from '../../tests/manos.ts';
import { teclear } from '../../tests/pedidos.ts';
import { cortar, retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = () =>
  app.abrir('recep_merca', { usuario: 'demo', ancho: 360, alto: 640, aparato: { forma: 'terminal' } });
const elegir = (pagina: Page, numero: string) =>
  pagina.locator('#modprep_pedidos .ficha', { hasText: numero }).tap();
const porRecibir = (pagina: Page) => pagina.locator('.cuentas button b').allTextContents();
const recibidas = () =>
  app.kiv3.filas<{ datos: string; producto: string; cantidad: number }>(
    'SELECT DATOS datos, PRODUCT_ID producto, CANTIDAD cantidad FROM SRV_Recepciones JOIN SRV_Recepciones_Lineas USING (NUMERO) ORDER BY NUMERO, PRODUCT_ID',
  );

/** A box of the n-th product with so many units in it. */
const caja = (n: number, unidades: number, serie: string) => `01175012340000${n}421${serie}\x1d37${unidades}`;

test('boxes are read faster than the server answers, and each of them counts once', async () => {
  const pagina = await abrir();
  const llegan = await retener(pagina, /OC_Get_Prod/);
  await elegir(pagina, '5202');
  const cajas = Array.from({ length: 50 }, (_, n) => caja(1 + (n % 2), 1, `S${n}`));
  await escanear(pagina, ...cajas, cajas[7] ?? '');
  await llegan();
  await pagina.getByText(/El serial .S7. ya fue escaneado!/).waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#modcont1');
  expect((await porRecibir(pagina)).slice(0, 3)).toEqual(['25', '25', '0']);
  await pagina.locator('.tarjeta-linea').nth(2).getByRole('button', { name: 'Recepcionar' }).tap();
  await teclear(pagina, '999');
  await pagina.getByText('Debe digitar una cantidad menor o igual a la disponible').waitFor();
  await tocar(pagina, 'Ok');
  expect((await porRecibir(pagina))[2]).toBe('0');
});

test('what was counted outlives the app and is received once, and what is read meanwhile is told', async () => {
  let pagina = await abrir();
  await elegir(pagina, '5202');
  await pagina.fill('#memo_ord_compra', 'Dos "tarimas" & media');
  await escanear(pagina, caja(1, 25, 'A'), caja(2, 25, 'B'));
  await pagina.tap('#modcont1');
  pagina = await reabrir(pagina);
  await pagina.getByText('Orden Compra # 5202').waitFor();
  expect((await porRecibir(pagina)).slice(0, 3)).toEqual(['25', '25', '0']);

  const responde = await retener(pagina, /Recep_Inven/);
  await tocar(pagina, 'Recibir mercadería');
  await boton(pagina, 'OK').waitFor();
  await escanear(pagina, caja(3, 2, 'a tiempo'));
  await tocar(pagina, 'OK');
  await pagina.locator('#modmenuespera').waitFor();
  await boton(pagina, 'Recibir mercadería').press('Enter');
  expect(await pagina.locator('dialog[open]').count(), 'the veil stops keys too').toBe(0);
  await escanear(pagina, caja(3, 1, 'tarde'));
  await responde();
  await pagina.getByText('¡La recepción ha sido creada correctamente!').waitFor();
  await tocar(pagina, 'OK');
  await pagina.getByText(/Leídos después de enviarla[\s\S]*tarde/).waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('#modprep_pedidos .ficha').first().waitFor();
  const filas = recibidas();
  expect(filas.map(({ producto, cantidad }) => [producto, cantidad])).toEqual([
    ['ABA0001', 25],
    ['ABA0002', 25],
    ['ABA0003', 2],
  ]);
  expect(JSON.parse(filas[0]?.datos ?? '')).toMatchObject({
    opcion: 1,
    doc_num: '5202',
    bod_cod: 'B01',
    memo: 'Dos "tarimas" & media',
    cod_cal: 'C1',
    cod_sup: '',
  });
});

test('a reception that may exist is never made again without a word', async () => {
  const pagina = await abrir();
  await pagina.getByText('Factura', { exact: true }).tap();
  await elegir(pagina, '40317');
  await pagina.locator('#fact_memo_recep').waitFor();
  await pagina.tap('#modcont1');
  expect(await pagina.locator('.campo.falta b').allTextContents()).toEqual(Array(4).fill('Falta'));
  for (const id of ['fact_memo_recep', 'pn_nomb_embarcacion', 'pn_procedencia', 'pn_transporte'])
    await pagina.fill(`#${id}`, 'Andén 2');
  await pagina.tap('#modcont1');
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await pagina.getByText('Usted no ha ingresado ninguna Unidad en Recepción').waitFor();
  await tocar(pagina, 'OK');

  await pagina.locator('.cuentas button').first().tap();
  await teclear(pagina, '4');
  const antes = recibidas().length;
  app.kiv3.averias.push(
    { en: 'Recep_Inven', respuesta: { Resul1: 'Ok: creada', Resul2: 'OK' }, veces: 1 },
    { en: 'Recep_Inven', falla: 'a medias', veces: 1 },
  );
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await pagina.getByText('Ok: creada').waitFor();
  await tocar(pagina, 'OK');
  // Nobody can look whether it was made.
  app.kiv3.averias.push({ en: 'Factu_Productos', falla: 'error 500' });
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await pagina.getByText('Es posible que el servidor ya tenga el documento').waitFor();
  await tocar(pagina, 'Ok');
  expect(await porRecibir(pagina)).toContain('4');
  expect(recibidas().length).toBe(antes + 1);

  await esperarServidor(pagina);
  await tocar(pagina, 'Recibir mercadería');
  await pagina.getByText('no llegó respuesta').waitFor();
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Cancelar');
  expect(await porRecibir(pagina), 'who stays loses nothing').toContain('4');
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'Cancelar');
  const [producto] = app.kiv3.filas<{ codigo: string }>(
    "SELECT substr(CODE_PROV_O_ALT, 1, 12) codigo FROM INVT_Ficha_Principal WHERE PRODUCT_ID = 'LIM0003' AND CORP = '01'",
  );
  await escanear(pagina, `011${producto?.codigo}0\x1d371`);
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.getByText('se enviaron 0, contaste 1').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText('Orden de compra', { exact: true }).waitFor();
  expect(recibidas().length).toBe(antes + 1);
});

test('what had not come when the device ended the app comes when it is opened again', async () => {
  let pagina = await abrir();
  // An address without https has no locks.
  await pagina.context().addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'locks'));
  await pagina.reload();
  await retener(pagina, /GNSUP/);
  await elegir(pagina, '5204');
  await pagina.locator('#pn_almacen').waitFor();
  pagina = await reabrir(pagina);
  await pagina.selectOption('#fact_supervisor', 'S2');
});

test('a reception that was changed is not left without a word, whatever was changed', async () => {
  const pagina = await abrir();
  const cambios = [
    () => pagina.selectOption('#pn_almacen', { index: 1 }),
    () => pagina.selectOption('#fact_supervisor', 'S2'),
    () => pagina.selectOption('#fact_calificador', { index: 0 }),
    () => pagina.fill('#hora_rod_comp', '03:17'),
  ];
  for (const cambiar of cambios) {
    await elegir(pagina, '5204');
    await pagina.locator('#pn_almacen').waitFor();
    await cambiar();
    await tocar(pagina, 'Volver');
    await tocar(pagina, 'OK');
  }
  await elegir(pagina, '5204');
  await pagina.locator('#pn_almacen').waitFor();
  await tocar(pagina, 'Volver');
  await pagina.locator('#modprep_pedidos .ficha').first().waitFor();
});

test('goods are counted although the head of their order does not come, and received once it has', async () => {
  const pagina = await abrir();
  app.kiv3.averias.push({ en: ({ valores }) => valores.has('vCon2'), falla: 'error 500', veces: 1 });
  await elegir(pagina, '5204');
  await tocar(pagina, 'Ok');
  await pagina.tap('#modcont1');
  await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
  await teclear(pagina, '1');
  await tocar(pagina, 'Recibir mercadería');
  await pagina.getByText('Info Orden Compra').waitFor();
  await pagina.tap('#modcont1');
  await tocar(pagina, 'Recibir mercadería');
  await pagina.getByText('¿Está seguro de realizar la recepción?').waitFor();
});

test('one tap makes one reception, also when the connection breaks in place of the answer', async () => {
  const pagina = await abrir();
  await elegir(pagina, '5204');
  await pagina.tap('#modcont1');
  await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
  await teclear(pagina, '1');
  const antes = recibidas().length;
  app.kiv3.averias.push({ en: 'Recep_Inven', falla: 'sin respuesta', veces: 1 });
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await pagina.getByText('¡La recepción ha sido creada correctamente!').waitFor();
  expect(recibidas().length).toBe(antes + 1);
});

test('a reception that is refused was not made, although a colleague has received as much meanwhile', async () => {
  const pagina = await abrir();
  await elegir(pagina, '5204');
  await pagina.tap('#modcont1');
  await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
  await teclear(pagina, '1');
  app.kiv3.ejecutar(
    `UPDATE SRV_Compras_Lineas SET RECIBIDO = RECIBIDO + 1 WHERE rowid = (
       SELECT min(linea.rowid) FROM SRV_Compras_Lineas linea JOIN SRV_Compras USING (DOC_ID) WHERE NUMERO = '5204')`,
  );
  const motivo = 'Error: la bodega está cerrada';
  for (const respuesta of [{ Resul1: motivo }, { Resul1: motivo, Resul2: '' }]) {
    app.kiv3.averias.push({ en: 'Recep_Inven', respuesta, veces: 1 });
    await tocar(pagina, 'Recibir mercadería');
    await tocar(pagina, 'OK');
    expect(await pagina.getByText(/está cerrada|ha sido creada/).innerText()).toBe(motivo);
    await tocar(pagina, 'OK');
  }
  // Half an agreement leaves it open, and an empty text is no reason.
  app.kiv3.averias.push({ en: 'Recep_Inven', respuesta: { Resul1: 'OK', Resul2: '' }, veces: 1 });
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await pagina.getByText('Es posible que el servidor ya tenga el documento').waitFor();
});

test('a reception that was on its way when the device ended the app is found, and its user hears what it lacks', async () => {
  let pagina = await abrir();
  await elegir(pagina, '5204');
  await pagina.locator('#pn_almacen').waitFor();
  await pagina.tap('#modcont1');
  await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
  await teclear(pagina, '2');
  const antes = recibidas().length;
  app.kiv3.averias.push({ en: 'Recep_Inven', falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await expect.poll(() => recibidas().length).toBe(antes + 1);
  pagina = await reabrir(pagina);
  await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
  await teclear(pagina, '3');
  await tocar(pagina, 'Recibir mercadería');
  await pagina.getByText('¡La recepción ha sido creada correctamente!').waitFor();
  await tocar(pagina, 'OK');
  await pagina.getByText('se enviaron 2, contaste 3').waitFor();
  // The list is in sight for a moment before the page begins anew.
  const deNuevo = pagina.waitForEvent('load');
  await tocar(pagina, 'Ok');
  await deNuevo;
  expect(recibidas().length).toBe(antes + 1);
  await pagina.locator('#modprep_pedidos .ficha').first().waitFor();
  expect(await pagina.locator('#modrecep_detal').count()).toBe(0);
});

test.each(['at once', 'after leaving it', 'behind the question', 'behind the question, unseen'])(
  'a reception that the server makes late is not made again %s',
  async (cuando) => {
    const pagina = await abrir();
    await pagina.clock.install();
    const contar = async () => {
      await elegir(pagina, '5204');
      await pagina.locator('#pn_almacen').waitFor();
      await pagina.tap('#modcont1');
      await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
      await teclear(pagina, '1');
    };
    await contar();
    const antes = recibidas().length;
    const llegar = await cortar(pagina, /Recep_Inven/);
    await tocar(pagina, 'Recibir mercadería');
    await tocar(pagina, 'OK');
    await pagina.getByText('Es posible que el servidor ya tenga el documento').waitFor();
    await tocar(pagina, 'Ok');
    if (cuando === 'after leaving it') {
      await tocar(pagina, 'Volver');
      await tocar(pagina, 'OK');
      await pagina.locator('#modprep_pedidos .ficha').first().waitFor();
      await pagina.reload();
      await contar();
    }
    await tocar(pagina, 'Recibir mercadería');
    await pagina.getByText('Esperando al servidor').waitFor();
    if (cuando.startsWith('behind the question')) {
      await pagina.clock.runFor(20_000);
      await boton(pagina, 'Enviar otra vez').waitFor();
      await llegar();
      if (cuando.endsWith('unseen'))
        app.kiv3.averias.push(
          { en: 'OC_Get_Prod', falla: 'error 500', veces: 1 },
          { en: 'Recep_Inven', respuesta: { Resul1: 'Error', Resul2: '' }, veces: 1 },
        );
      await tocar(pagina, 'Enviar otra vez');
    } else {
      await pagina.clock.runFor(8000);
      await llegar();
      await pagina.clock.runFor(4000);
    }
    await pagina.getByText('¡La recepción ha sido creada correctamente!').waitFor();
    expect(recibidas().length).toBe(antes + 1);
  },
);

test('a reception that arrived before its order is opened again is told of, once', async () => {
  const pagina = await abrir();
  const abrirOrden = async () => {
    await elegir(pagina, '5204');
    await pagina.locator('#pn_almacen').waitFor();
  };
  await abrirOrden();
  await pagina.tap('#modcont1');
  await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
  await teclear(pagina, '1');
  const llegar = await cortar(pagina, /Recep_Inven/);
  await tocar(pagina, 'Recibir mercadería');
  await tocar(pagina, 'OK');
  await pagina.getByText('Es posible que el servidor ya tenga el documento').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'OK');
  await llegar();
  await abrirOrden();
  await pagina.getByText(/La recepción que enviaste el \d\d\/\d\d\/\d{4} \d\d:\d\d:\d\d sí llegó/).waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await abrirOrden();
  await listo(pagina);
  expect(await pagina.getByRole('dialog').count()).toBe(0);
});

test('what has come of a product is split into batches, as far as it goes', async () => {
  const pagina = await abrir();
  await elegir(pagina, '5203');
  await pagina.locator('#pn_almacen').waitFor();
  await pagina.tap('#modcont1');
  await pagina.locator('.tarjeta-linea .ficha').first().tap();
  await tocar(pagina, 'Cantidad');
  await teclear(pagina, '10');
  await pagina.locator('.cuentas button', { hasText: 'L' }).first().tap();
  const agregar = async (cantidad: string) => {
    await pagina.fill('#recmerca_cant_neta', cantidad);
    await tocar(pagina, 'Agregar lote');
  };
  const total = () => pagina.textContent('#recepPmerc_total');
  await agregar('6');
  await agregar('4');
  expect(await total()).toBe('Total cantidad: 10');
  await agregar('1');
  await pagina
    .getByText('Existe diferencia entre la cantidad inicial (10) y la sumatoria de la distribución (11)')
    .waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('#lotes_add_productos .ficha').last().tap();
  await tocar(pagina, 'Eliminar lote');
  expect(await total()).toBe('Total cantidad: 6');
  await tocar(pagina, 'Volver');
  await pagina.locator('.cuentas button', { hasText: 'L' }).first().tap();
  expect(await total(), 'batches stay while the page is open').toBe('Total cantidad: 6');
});
