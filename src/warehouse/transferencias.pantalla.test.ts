import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';
import { boton, listo, tocar } from '../../tests/manos.ts';
import { teclear } from '../../tests/pedidos.ts';
import { cortar, retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
  app.kiv3.ejecutar("UPDATE SRV_Transferencias SET ESTADO = 'abierta'");
});

const abrirPagina = () =>
  app.abrir('transfer_bodegas', { usuario: 'demo', ancho: 360, alto: 640, aparato: { forma: 'terminal' } });

async function elegir(pagina: Page, numero: string): Promise<void> {
  await tocar(pagina, 'Recibir transferencias');
  await pagina.locator('#datos_listaIngresos .ficha', { hasText: numero }).tap();
}
async function abrir(numero: string): Promise<Page> {
  const pagina = await abrirPagina();
  await elegir(pagina, numero);
  return pagina;
}
async function confirmar(pagina: Page): Promise<void> {
  await pagina.tap('#tab_ing2');
  await tocar(pagina, 'Confirmar');
  await tocar(pagina, 'OK');
}
const leer = (pagina: Page, codigos: string[]) =>
  pagina.evaluate(async (unos) => {
    for (const uno of unos) {
      await window.aparato.escanear(uno);
      await new Promise((seguir) => setTimeout(seguir, 40));
    }
  }, codigos);
const escribir = async (pagina: Page, linea: number, cantidad: string) => {
  await pagina.locator('.cuentas button').nth(linea).tap();
  await teclear(pagina, cantidad);
};
const enPantalla = (pagina: Page) => pagina.locator('#ing_productos .cuentas button b').allTextContents();
const enServidor = (numero: number) =>
  app.kiv3
    .filas<{ c: number }>('SELECT CANTIDAD c FROM SRV_Transferencias_Lineas WHERE NUMERO = ? ORDER BY ID', [
      numero,
    ])
    .map(({ c }) => c);
const estado = (numero: number) =>
  app.kiv3.filas('SELECT ESTADO e FROM SRV_Transferencias WHERE NUMERO = ?', [numero])[0]?.e;

/** A box of one of the products, with so many units in it. */
const caja = (producto: '11' | '12' | '21' | '43', unidades: number) =>
  `0117501234000${producto}4\x1d37${unidades}`;

test('boxes are read faster than a slow line answers, and each of them counts once', async () => {
  const pagina = await abrir('3301');
  await pagina.locator('#ing_productos .ficha').first().waitFor({ state: 'attached' });
  app.kiv3.averias.push(
    { en: 'ST_ManejoCantidad', espera: 400, veces: 5 },
    { en: 'ST_ManejoCantidad', falla: 'a medias', veces: 1 },
    { en: 'ST_ManejoCantidad', falla: 'error 500', veces: 1 },
    { en: 'ST_ManejoCantidad', espera: 400 },
  );
  const productos = ['11', '12', '21'] as const;
  const cajas = Array.from({ length: 50 }, (_, n) => caja(productos[n % 3] ?? '11', 1 + (n % 2)));
  await leer(pagina, [...cajas, caja('11', 0).slice(0, 16), '7501234000017', '0199999999999999\x1d376']);
  await expect
    .poll(() => pagina.locator('.aviso p').allTextContents())
    .toEqual([
      `Esta etiqueta no dice cuánto contiene. Escribe la cantidad.\n${caja('11', 0).slice(0, 16)}`,
      'Este código no es de una caja:\n7501234000017',
      '¡No existe el producto escaneado!\n0199999999999999 376',
    ]);
  await tocar(pagina, 'Ok');
  await expect.poll(() => enPantalla(pagina), { timeout: 20_000 }).toEqual(['25', '26', '24', '0', '0']);
  expect(enServidor(3301)).toEqual([25, 26, 24, 0, 0]);
});

test('a quantity that the server refuses is there to be corrected, and a keypad gives way to the next box', async () => {
  const pagina = await abrir('3301');
  await pagina.tap('#tab_ing1');
  // The warehouse that sends has 499.
  await escribir(pagina, 0, '500');
  await pagina.getByText('Error: en la bodega de origen hay 499').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('dialog[open] #modnumericototal', { hasText: '500.00' }).waitFor();
  await teclear(pagina, '3.5');
  await pagina.locator('.cuentas button').nth(1).tap();
  await tocar(pagina, '9');
  await leer(pagina, ['0117501234000114\x1d3102000125']);
  await expect.poll(async () => (await enPantalla(pagina)).slice(0, 2)).toEqual(['4.75', '0']);
  await pagina.locator('.marco-teclado').waitFor({ state: 'hidden' });
  // What was looked up gives way too.
  await pagina.locator('#ing_productos .ficha').nth(2).tap();
  await tocar(pagina, 'Ver producto');
  await pagina.locator('#modinv_detalles').waitFor();
  await leer(pagina, [caja('12', 1)]);
  await pagina.locator('#modinv_detalles').waitFor({ state: 'hidden' });
  await expect.poll(async () => (await enPantalla(pagina)).slice(0, 2)).toEqual(['4.75', '1']);
});

test('a transfer outlives the session, and what is read while it ends is told', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Transferencias_Lineas SET CANTIDAD = 6 WHERE NUMERO = 3301');
  const pagina = await abrir('3301');
  await pagina.locator('#ing_productos .ficha').first().waitFor({ state: 'attached' });
  app.kiv3.averias.push({
    en: 'ST_ManejoCantidad',
    respuesta: [{ ERR: 'Sesion no valida' }],
    veces: 1,
  });
  await leer(pagina, [caja('11', 1)]);
  await pagina.getByText('ha reiniciado el Servidor').waitFor();
  await tocar(pagina, 'Ok');
  await entrar(pagina);
  await pagina.goto(pagina.url().replace('inicio', 'transfer_bodegas'));
  await expect.poll(() => enPantalla(pagina)).toEqual(['1', '0', '0', '0', '0']);
  await pagina.tap('#tab_ing2');
  expect(await pagina.locator('#ing_pestana2 dd').allTextContents()).toEqual(['5', '1.00', '1']);

  const responde = await retener(pagina, /ST_Confirmar/);
  await tocar(pagina, 'Confirmar');
  await boton(pagina, 'OK').waitFor();
  await leer(pagina, [caja('21', 2)]);
  const enCamino = pagina.waitForRequest(/ST_Confirmar/);
  await tocar(pagina, 'OK');
  await enCamino;
  await leer(pagina, [caja('12', 1)]);
  await responde();
  await pagina.getByText('Confirmación Finalizada').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText(/Leídos mientras se enviaba[\s\S]*0117501234000124 371/).waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByRole('button', { name: 'Recibir transferencias' }).waitFor();
  // What others had counted of it before goes along.
  expect([enServidor(3301), estado(3301)]).toEqual([[1, 6, 2, 6, 6], 'confirmada']);
});

test('boxes that wait when the app ends count as far as they fit, and the others are told', async () => {
  let pagina = await abrir('3301');
  await pagina.locator('#ing_productos .ficha').first().waitFor({ state: 'attached' });
  app.kiv3.averias.push({ en: 'ST_ManejoCantidad', falla: 'error 500' });
  await leer(pagina, [caja('11', 300), caja('11', 150), caja('11', 100)]);
  await pagina.getByText('3 por enviar').waitFor();
  app.kiv3.averias.length = 0;
  pagina = await reabrir(pagina);
  await pagina.getByText(/en la bodega de origen hay \d+\s+Atún/).waitFor();
  await expect.poll(async () => (await enPantalla(pagina))[0]).toBe('450');
});

test('a document is neither confirmed nor left while the server lacks what was counted, and annulled at once', async () => {
  const pagina = await abrir('3302');
  await pagina.tap('#tab_ing1');
  app.kiv3.averias.push({ en: 'ST_ManejoCantidad', falla: 'error 500' });
  await escribir(pagina, 0, '7');
  await pagina.getByText('1 por enviar').waitFor();
  await pagina.tap('#tab_ing2');
  await tocar(pagina, 'Confirmar');
  await tocar(pagina, 'OK');
  await pagina.getByText('Cantidades por enviar: 1. Inténtalo').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await pagina.getByText('Si sales, no contarán').waitFor();
  await tocar(pagina, 'Cancelar');
  expect(estado(3302)).toBe('abierta');

  app.kiv3.averias.push({ en: 'ST_Anular', respuesta: 'No se puede anular', veces: 1 });
  await tocar(pagina, 'Anular');
  await tocar(pagina, 'OK');
  await pagina.getByText('No se puede anular').waitFor();
  app.kiv3.averias.length = 0;
  await tocar(pagina, 'Ok');
  await expect.poll(() => enServidor(3302)).toEqual([7, 0]);
  await tocar(pagina, 'Volver');
  await pagina.locator('#datos_listaIngresos .ficha', { hasText: '3302' }).tap();
  await pagina.tap('#tab_ing1');
  await expect.poll(() => enPantalla(pagina)).toEqual(['0', '0']);
  await pagina.tap('#tab_ing2');
  await tocar(pagina, 'Anular');
  await tocar(pagina, 'OK');
  await pagina.getByText('Anulación Finalizada').waitFor();
  expect(estado(3302)).toBe('anulada');
});

test('what was counted or proposed before the document was opened stays in it', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Transferencias_Lineas SET CANTIDAD = 5 WHERE NUMERO = 3302');
  const pagina = await abrir('3302');
  await pagina.tap('#tab_ing1');
  await escribir(pagina, 0, '7');
  await expect.poll(() => enPantalla(pagina)).toEqual(['7.00', '0']);
  await tocar(pagina, 'Volver');
  await pagina.locator('#datos_listaIngresos .ficha', { hasText: '3302' }).tap();
  await pagina.tap('#tab_ing2');
  for (const [accion, servicio] of [
    ['Anular', 'ST_Anular'],
    ['Confirmar', 'ST_Confirmar'],
  ] as const) {
    app.kiv3.averias.push({ en: servicio, respuesta: 'Ahora no', veces: 1 });
    await tocar(pagina, accion);
    await tocar(pagina, 'OK');
    await pagina.getByText('Ahora no').waitFor();
    await tocar(pagina, 'Ok');
    expect([accion, enServidor(3302)]).toEqual([accion, [7, 5]]);
  }
  // Until its user takes it out, as the question says.
  await pagina.tap('#tab_ing1');
  for (const linea of [0, 1]) await escribir(pagina, linea, '0');
  await expect.poll(() => enServidor(3302)).toEqual([0, 0]);
  await pagina.tap('#tab_ing2');
  await tocar(pagina, 'Confirmar');
  await pagina.getByText(/ el ajuste #3302\?$/).waitFor();
});

test('a document is confirmed with what was counted, though the server gets to an earlier quantity late', async () => {
  const pagina = await abrir('3302');
  await pagina.clock.install();
  await pagina.tap('#tab_ing1');
  const llegar = await cortar(pagina, /ST_ManejoCantidad/);
  await escribir(pagina, 0, '1');
  await pagina.getByText('1 por enviar').waitFor();
  await pagina.clock.runFor(3000);
  await expect.poll(() => enPantalla(pagina)).toEqual(['1.00', '0']);
  await escribir(pagina, 0, '4');
  await expect.poll(() => enServidor(3302)[0]).toBe(4);
  await confirmar(pagina);
  await pagina.clock.runFor(5000);
  await pagina.getByText('Esperando a que el servidor termine').waitFor();
  await llegar();
  expect([enServidor(3302)[0], estado(3302)]).toEqual([1, 'abierta']);
  await leer(pagina, [caja('43', 9999), caja('43', 6)]);
  await pagina.clock.runFor(20_000);
  // What was read meanwhile counts too, as far as it fits. Its user decides about the rest.
  await pagina.getByText('en la bodega de origen hay').waitFor();
  await tocar(pagina, 'Ok');
  await listo(pagina);
  expect([enServidor(3302)[1], estado(3302)]).toEqual([6, 'abierta']);
  await confirmar(pagina);
  await pagina.getByText('Confirmación Finalizada').waitFor();
  expect(enServidor(3302)).toEqual([4, 6]);
});

test('whoever confirms hears of a quantity that somebody else has counted since', async () => {
  const contar = (cantidad: number) =>
    app.kiv3.ejecutar(`UPDATE SRV_Transferencias_Lineas SET CANTIDAD = ${cantidad} WHERE NUMERO = 3302`);
  contar(0);
  const pagina = await abrir('3302');
  await pagina.tap('#tab_ing1');
  await escribir(pagina, 0, '5');
  await expect.poll(() => enServidor(3302)).toEqual([5, 0]);
  contar(3);
  await confirmar(pagina);
  // The other product was only counted there.
  await pagina
    .getByText(/¿Confirmar con lo que tiene el KIV3\?\n\n.+: contaste 5, el KIV3 tiene 3$/)
    .waitFor();
  await tocar(pagina, 'Cancelar');
  await listo(pagina);
  expect(estado(3302)).toBe('abierta');
  await pagina.tap('#tab_ing1');
  await escribir(pagina, 0, '2.35');
  await expect.poll(() => enServidor(3302)).toEqual([2.35, 3]);
  // Some servers keep it as near as they can.
  app.kiv3.ejecutar('UPDATE SRV_Transferencias_Lineas SET CANTIDAD = 2.3499999046 WHERE CANTIDAD = 2.35');
  await confirmar(pagina);
  await pagina.getByText('Confirmación Finalizada').waitFor();
});

test.each(['before', 'after'])(
  'a quantity that was given up, and is stored %s the document is opened again, does not stay in it',
  async (cuando) => {
    app.kiv3.ejecutar('UPDATE SRV_Transferencias_Lineas SET CANTIDAD = 5 WHERE NUMERO = 3302');
    const pagina = await abrir('3302');
    await pagina.clock.install();
    await pagina.tap('#tab_ing1');
    const llegar = await cortar(pagina, /ST_ManejoCantidad/, 2);
    await escribir(pagina, 0, '7');
    await pagina.getByText('1 por enviar').waitFor();
    await tocar(pagina, 'Volver');
    await boton(pagina, 'Salir').waitFor();
    await leer(pagina, [caja('43', 3)]);
    await tocar(pagina, 'Salir');
    await pagina.getByText(/Códigos leídos que no se contaron:\s+0117501234000434 373/).waitFor();
    await tocar(pagina, 'Ok');
    if (cuando === 'before') await llegar();
    await pagina.reload();
    await elegir(pagina, '3302');
    await pagina.tap('#tab_ing1');
    await escribir(pagina, 1, '2');
    await expect.poll(() => enServidor(3302)).toEqual([cuando === 'before' ? 7 : 5, 2]);
    if (cuando === 'after') await llegar();
    await pagina.tap('#tab_ing2');
    await tocar(pagina, 'Confirmar');
    await pagina.getByText(/que ahora no contaste[^\d]+0:\n[^\d]+: 5$/).waitFor();
    await tocar(pagina, 'OK');
    await pagina.clock.runFor(20_000);
    await pagina.getByText('Confirmación Finalizada').waitFor();
    expect(enServidor(3302)).toEqual([5, 2]);
  },
);

test('a silent server holds nobody who counts, or wants to leave', async () => {
  const pagina = await abrir('3302');
  await pagina.clock.install();
  await pagina.tap('#tab_ing1');
  const responde = await retener(pagina, /ST_ManejoCantidad/);
  await escribir(pagina, 0, '7');
  await pagina.clock.runFor(5000);
  await listo(pagina);
  await tocar(pagina, 'Volver');
  await pagina.clock.runFor(5000);
  await pagina.getByText('Si sales, no contarán').waitFor();
  // It answers after all, and there is nothing left to ask.
  await responde();
  await pagina.locator('#datos_listaIngresos .ficha').first().waitFor();
  expect(enServidor(3302)[0]).toBe(7);
});

test('a document that was ended while the device ended the app is not taken up again', async () => {
  let pagina = await abrir('3303');
  await pagina.tap('#tab_ing1');
  await escribir(pagina, 0, '2');
  await pagina.tap('#tab_ing2');
  app.kiv3.averias.push({ en: 'ST_Confirmar', falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Confirmar');
  await tocar(pagina, 'OK');
  await expect.poll(() => estado(3303)).toBe('confirmada');
  pagina = await reabrir(pagina);
  await pagina.getByText('El ajuste #3303 ya está terminado en el servidor').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByRole('button', { name: 'Recibir transferencias' }).waitFor();
});

const unPunto =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

test('a transfer is prepared with its warehouses, lines, quantities and pictures', async () => {
  const pagina = await abrirPagina();
  const opciones = (id: string) => pagina.locator(`#${id} option`).allTextContents();
  const tomar = async (codigo: string) => {
    await pagina.fill('#var_items_busq', codigo);
    await pagina.press('#var_items_busq', 'Enter');
    await pagina.locator('#modinv_b_items .producto').tap();
    await tocar(pagina, 'Agregar');
  };
  const lineas = () => pagina.locator('#pn_productos .cuentas button b').allTextContents();
  await tocar(pagina, 'Nueva transferencia');
  await expect.poll(() => opciones('pn_bodega_salida')).toEqual(['bodega principal', 'cámara fría']);
  await expect.poll(() => opciones('pn_bodega_destino')).toContain('mermas y devoluciones');
  // The branch that was chosen last decides, whichever answer comes last.
  const responde = await retener(pagina, /Codigo_Local[^&]*002/);
  await pagina.locator('#pn_suc_destino').evaluate((lista: HTMLSelectElement) => {
    for (const sucursal of ['002', '003']) {
      lista.value = sucursal;
      lista.dispatchEvent(new Event('change'));
    }
  });
  await expect.poll(() => opciones('pn_bodega_destino')).toEqual(['bodega león']);
  await responde();
  expect(await opciones('pn_bodega_destino')).toEqual(['bodega león']);
  await tocar(pagina, 'Agregar imagen');
  await tocar(pagina, 'Capturar imagen');
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), unPunto);
  expect(await pagina.inputValue('#pn_adjuntos input')).toMatch(/^Imagen_\d\d\/\d\d\/\d{4}_\d\d:\d\d:\d\d$/);

  await pagina.tap('#tab1');
  for (const codigo of ['ABA0001', 'ABA0001', 'ENL0001']) await tomar(codigo);
  await expect.poll(lineas).toEqual(['1', '0']);
  await pagina.locator('#pn_productos .cuentas button').first().tap();
  await teclear(pagina, '');
  await pagina.getByText('El valor no puede ser 0.').waitFor();
  await tocar(pagina, 'Ok');
  await teclear(pagina, '2.346');
  await expect.poll(lineas).toEqual(['2.34', '0']);
  expect(await pagina.textContent('#pn_p_subtotal')).toBe('Total: 2.35');
  await pagina.tap('#tab2');
  await tocar(pagina, 'Confirmar');
  await pagina.getByText('En Desarrollo').waitFor();
  await tocar(pagina, 'Ok');
  // Its products stand nowhere else.
  const dejar = [
    () => tocar(pagina, 'Volver'),
    async () => {
      await pagina.evaluate(() => window.aparato.menu());
      await pagina.getByRole('link', { name: 'Inicio' }).last().tap();
    },
  ];
  for (const salir of dejar) {
    await salir();
    await pagina.getByText('Sus cambios se borrarán').waitFor();
    await tocar(pagina, 'Cancelar');
  }
  await pagina.evaluate(() => window.aparato.atras());

  await pagina.tap('#tab1');
  for (const nombre of ['Arroz blanco súper extra Don Mateo 1 kg', 'Atún en agua Mar Adentro 140 g']) {
    await pagina.locator('#pn_productos .ficha').first().tap();
    await tocar(pagina, 'Quitar');
    await pagina.getByText(`¿Está seguro de que desea eliminar ${nombre}?`).waitFor();
    await tocar(pagina, 'OK');
  }
  await pagina.getByText('Subtotal: 0.00').waitFor();
  await tocar(pagina, 'Volver');
  await boton(pagina, 'Nueva transferencia').waitFor();
});

test('a transfer that was annulled after all is not said to be confirmed', async () => {
  app.kiv3.ejecutar('UPDATE SRV_Transferencias_Lineas SET CANTIDAD = 0 WHERE NUMERO = 3302');
  const pagina = await abrir('3302');
  await pagina.clock.install();
  await pagina.tap('#tab_ing2');
  // The server gets to it later.
  const llegar = await cortar(pagina, /ST_Anular/);
  await tocar(pagina, 'Anular');
  await tocar(pagina, 'OK');
  await pagina.getByText('hasta ahora no tiene el cambio').waitFor();
  await tocar(pagina, 'Ok');
  app.kiv3.averias.push({ en: 'ST_Confirmar', falla: 'sin respuesta', veces: 1 });
  await tocar(pagina, 'Confirmar');
  await tocar(pagina, 'OK');
  llegar();
  await expect.poll(() => estado(3302)).toBe('anulada');
  const dicho = pagina.locator('dialog[open]', { hasText: /Búscalo|Finalizada/ });
  await expect
    .poll(
      async () => {
        await pagina.clock.fastForward(2000);
        return dicho.count();
      },
      // Faster, and the app would take a busy server for a silent one.
      { interval: 500 },
    )
    .toBe(1);
  expect(await dicho.innerText()).not.toContain('Finalizada');
  await tocar(pagina, 'Ok');
  await pagina.getByText('El ajuste #3302 ya está terminado en el servidor.').waitFor();
});
