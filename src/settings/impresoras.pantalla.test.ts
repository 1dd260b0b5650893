import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { iniciarRelevo } from '../../stand-ins/relay/servidor.ts';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

const abrir = (aparato = {}) => app.abrir('opciones?_Opciones', { usuario: 'demo', aparato });
const tocar = (pagina: Page, nombre: string) => pagina.getByRole('button', { name: nombre }).last().click();
const dialogo = (pagina: Page) => pagina.locator('dialog[open]').innerText();
const impresora = (pagina: Page) => pagina.evaluate(() => localStorage.getItem('impresora'));

/** Waits for a text, while the pauses that Bluetooth needs between two steps pass at once. */
const pronto = (pagina: Page, texto: string) =>
  expect
    .poll(async () => {
      await pagina.clock.runFor(500);
      return pagina.getByText(texto, { exact: true }).isVisible();
    })
    .toBe(true);

test('paired devices are taken in once, also after all printers were deleted', async () => {
  const pagina = await abrir();
  const vinculadas = pagina.locator('#impresoras_bluetooth .impresora');
  await pagina.reload();
  await tocar(pagina, 'Impresoras de etiquetas');
  await expect.poll(() => vinculadas.count()).toBe(3);
  await tocar(pagina, 'Borrar todas');
  await tocar(pagina, 'Borrar');
  await pagina.locator('#opciones2').waitFor();
  await tocar(pagina, 'Impresoras de etiquetas');
  await expect.poll(() => vinculadas.count()).toBe(3);
});

test('a printer is dragged to what it prints, and takes that from the one before', async () => {
  const pagina = await abrir();
  const uso = (id: string) => pagina.locator(`#${id} .impresora`).allInnerTexts();
  const arrastrar = async (impresora: string, id: string) => {
    await pagina
      .locator('.disponibles .impresora', { hasText: impresora })
      .locator('.asa')
      .dragTo(pagina.locator(`#${id}`), { steps: 4 });
    await expect.poll(() => uso(id)).toEqual([expect.stringContaining(impresora)]);
  };
  await tocar(pagina, 'Impresoras de etiquetas');
  await tocar(pagina, 'Agregar de red');
  await tocar(pagina, 'Aceptar');
  expect(await dialogo(pagina)).toContain('¡Ingrese la dirección IP!');
  await pagina.getByPlaceholder('Dirección IP').fill('192.168.1.50');
  await tocar(pagina, 'Aceptar');
  await tocar(pagina, 'OK');
  await arrastrar('Etiquetas móvil', 'mod_lin_ind');
  await arrastrar('192.168.1.50', 'mod_lin_masiv');
  await arrastrar('192.168.1.50', 'mod_lin_ind');

  await pagina.reload();
  await tocar(pagina, 'Impresoras de etiquetas');
  await expect.poll(() => uso('mod_lin_masiv')).toEqual(['192.168.1.50']);
  expect(await uso('mod_lin_ind')).toEqual(['192.168.1.50']);
  await pagina.locator('#mod_lin_ind').getByRole('button').click();
  await expect.poll(() => uso('mod_lin_ind')).toEqual([]);
  expect(await uso('mod_lin_masiv')).toHaveLength(1);
});

test('labels and receipts are tried on the printers that the settings name', async () => {
  const relevo = await iniciarRelevo();
  const pagina = await abrir();
  await tocar(pagina, 'Imprimir etiqueta de prueba');
  await pagina.getByPlaceholder('Dirección IP').fill('192.168.1.51');
  await tocar(pagina, 'Aceptar');
  expect(await dialogo(pagina)).toContain('Falta la dirección');
  await tocar(pagina, 'OK');
  await tocar(pagina, 'Impresoras de etiquetas');
  await tocar(pagina, 'Servidor de impresión');
  await pagina.getByPlaceholder('http://').fill(relevo.direccion);
  await tocar(pagina, 'Aceptar');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Imprimir etiqueta de prueba');
  await pagina.getByText('La impresión se ha realizado correctamente').waitFor();
  expect(relevo.etiquetas).toEqual([
    { impresora: 'Bodega', caja: '5', zpl: expect.stringMatching(/\^PR8,7.*Prueba.*\^PQ1,0,1,Y\^XZ$/) },
  ]);
  await tocar(pagina, 'OK');
  await relevo.cerrar();

  await pagina.clock.install();
  await tocar(pagina, 'Impresora de recibos');
  await tocar(pagina, 'Audífonos');
  await pronto(pagina, '¡Se ha producido un error al conectar la impresora!');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Recibos 58 mm');
  await pronto(pagina, 'Conectado');
  expect(await impresora(pagina)).toBe('Recibos 58 mm');
  const [hoja] = await pagina.evaluate(() => window.aparato.estado.bluetooth.hojas);
  expect(hoja).toMatchObject({ trozos: [{ texto: 'Conexion exitosa a Impresora Recibos 58 mm\n\n' }] });
});

test('a receipt printer that never answers lets its user go on', async () => {
  const pagina = await abrir();
  await pagina.clock.install();
  await pagina.evaluate(() => {
    for (const uno of window.aparato.estado.bluetooth.cercanos) uno.demora = 3_600_000;
  });
  await tocar(pagina, 'Impresora de recibos');
  await tocar(pagina, 'Recibos 58 mm');
  await pagina.clock.runFor(31_000);
  await pagina.getByText('¡Se ha producido un error al conectar la impresora!').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  expect(await impresora(pagina), 'it is not the one in use').toBeFalsy();
});

test('an iPhone looks for the receipt printer around it', async () => {
  const pagina = await abrir({ plataforma: 'iOS' });
  await pagina.clock.install();
  await tocar(pagina, 'Impresora de recibos');
  await pronto(pagina, 'Seleccione dispositivo Bluetooth');
  await pagina.getByText('Bluetooth5B:90:E2:17:C3:08').waitFor();
  await tocar(pagina, 'Recibos 58 mm');
  await pronto(pagina, 'Recibos 58 mm conectado con éxito');
  await tocar(pagina, 'Ok');
  await pronto(pagina, 'Conectado');
  expect(await impresora(pagina)).toBe('66:12:AB:04:7E:31');

  await tocar(pagina, 'Volver');
  await pagina.evaluate(() => Object.assign(window.aparato.estado.bluetooth, { encendido: false }));
  await tocar(pagina, 'Impresora de recibos');
  await pronto(pagina, 'Habilite el Bluetooth en las configuraciones del dispositivo Móvil');
});
