import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import type { Peticion } from '../../stand-ins/kiv3/motor/http.ts';
import { usarApp } from '../../tests/app.ts';
import { retener } from '../../tests/retener.ts';
import { tiempo } from '../shell/tiempo.ts';

const app = usarApp();
beforeEach(() => {
  app.kiv3.averias.length = 0;
  app.kiv3.peticiones.length = 0;
  app.kiv3.ejecutar(`UPDATE SRV_Procesos SET AVANCE = 0, PASO = 100, AVISO = '', USUARIOS = 2`);
});

const ordenes = () =>
  app.kiv3.peticiones
    .filter(({ servicio }) => /cnvr_mnd|revalorizacion/i.test(servicio))
    .map(({ consulta }) => consulta.replace(/^.*?vComan=/, ''))
    .filter((orden) => orden !== 'termo');

const abrirModo = async (pagina: Page, nombre: string) => {
  await pagina.getByRole('button', { name: nombre }).click();
  return pagina.getByRole('switch');
};

test('a conversion is started once however often its switches are touched, and followed to its end', async () => {
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  const iniciar = await abrirModo(pagina, 'Asientos #');
  await pagina.fill('#desde', '100');
  await iniciar.click();
  await pagina.locator('.falta #hasta').waitFor();
  expect(await iniciar.isChecked()).toBe(false);
  await pagina.fill('#hasta', '250');
  const soltar = await retener(pagina, /vComan=Exe/);
  await iniciar.click();
  await pagina.getByLabel('Volver').click();
  expect(await (await abrirModo(pagina, 'Revertir Todo')).isDisabled()).toBe(true);
  // It would say so for a moment only.
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET PASO = 0');
  await soltar();
  await pagina.getByText('Leyendo asientos').waitFor();
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET PASO = 100');
  await pagina.getByText('Conversión de Moneda Finalizada').waitFor();
  await expect
    .poll(() => pagina.getByRole('status').last().innerText())
    .toBe('Asientos convertidos: 128\nAsientos sin cambio: 4\nErrores: 0');
  expect(ordenes()).toEqual(['Exe&numero1=100&numero2=250&tipo=2', 'fin']);
});

test('a start without an answer is looked up, not repeated; a refused one frees the switch', async () => {
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  const iniciar = await abrirModo(pagina, 'Nuevos Asientos');
  await expect.poll(() => app.kiv3.peticiones.some(({ servicio }) => servicio === 'Cnvr_mnd')).toBe(true);
  const arranque = ({ consulta }: Peticion) => /vComan=exe/i.test(consulta);
  app.kiv3.averias.push({ en: arranque, falla: 'rechazo', veces: 1 });
  await iniciar.click();
  await pagina.getByText('El servidor no aceptó la petición').waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await expect.poll(() => iniciar.isChecked()).toBe(false);
  app.kiv3.averias.push({
    en: arranque,
    falla: 'a medias',
    veces: 1,
    alterar(respuesta) {
      app.kiv3.averias.push({ en: 'Cnvr_mnd', falla: 'corte', veces: 2 });
      return respuesta;
    },
  });
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET PASO = 1');
  await iniciar.click();
  await pagina.getByText('Conversión de Moneda en Proceso').waitFor();
  expect(ordenes()).toEqual(['exe&Tipo=1', 'exe&Tipo=1']);
  // An error on the way is told, and isn't taken for progress.
  app.kiv3.ejecutar(`UPDATE SRV_Procesos SET AVISO = '40 asientos sin moneda'`);
  await pagina.getByText('40 asientos sin moneda').waitFor();
  expect(await pagina.getByText('40%').count()).toBe(0);
});

const termo = ({ consulta }: Peticion) => /vComan=termo/.test(consulta);

test.each([
  ['Error', 'Falta la tasa del 17/03'],
  ['Avance', ''],
  ['Avance', '-1'],
])('where the server says "%s %s" a conversion can be started, and a revaluation not', async (c1, c2) => {
  app.kiv3.averias.push({ en: termo, respuesta: [{ c1, c2 }] });
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  const leerError = async () => {
    if (c1 === 'Error') await pagina.locator('dialog', { hasText: c2 }).getByRole('button').click();
  };
  await leerError();
  await (await abrirModo(pagina, 'Nuevos Asientos')).click();
  await pagina.getByText('Conversión de Moneda en Proceso').waitFor();
  expect(ordenes()).toEqual(['exe&Tipo=1']);
  await pagina.goto(pagina.url().replace('conver_moneda', 'ejec_revalorizar'));
  await leerError();
  await pagina.getByText('No se pudo saber si el servidor está libre').waitFor();
  expect(await pagina.getByRole('switch').isDisabled()).toBe(true);
});

test('who waits for the answer to a start is told what the server says instead, and can start again', async () => {
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  const iniciar = await abrirModo(pagina, 'Nuevos Asientos');
  app.kiv3.averias.push({ en: ({ consulta }) => /vComan=exe/.test(consulta), falla: 'corte', veces: 1 });
  app.kiv3.averias.push({ en: termo, respuesta: [{ c1: 'Error', c2: 'Falta la tasa del 17/03' }] });
  await pagina.clock.install();
  await iniciar.click();
  await expect.poll(ordenes).toEqual(['exe&Tipo=1']);
  await expect
    .poll(async () => {
      await pagina.clock.fastForward(2000);
      return pagina.getByText('Falta la tasa').count();
    })
    .toBe(1);
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await iniciar.click();
  await pagina.getByText('El último inicio quedó sin respuesta').waitFor();
  await pagina.getByRole('button', { name: 'Iniciar', exact: true }).click();
  await pagina.getByText('Conversión de Moneda en Proceso').waitFor();
  expect(ordenes().length).toBe(2);
});

test('a start that was still unanswered when the app ended is not followed by a second one unasked', async () => {
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  let preparado = () => {};
  const hasta = new Promise<void>((listo) => {
    preparado = listo;
  });
  app.kiv3.averias.push({ en: ({ consulta }) => /vComan=exe/.test(consulta), hasta, veces: 1 });
  await (await abrirModo(pagina, 'Revertir Todo')).click();
  await expect.poll(ordenes).toEqual(['exe&Tipo=4']);
  await pagina.reload();
  const iniciar = await abrirModo(pagina, 'Revertir Todo');
  await iniciar.click();
  await pagina.getByText('El último inicio quedó sin respuesta').waitFor();
  await pagina.getByRole('button', { name: 'Cancelar' }).click();
  await expect.poll(() => iniciar.isChecked()).toBe(false);
  preparado();
  await expect.poll(() => app.kiv3.filas('SELECT * FROM SRV_Procesos WHERE AVANCE > 0').length).toBe(1);
  await iniciar.click();
  await pagina.getByText('Conversión de Moneda Finalizada').waitFor();
  expect(ordenes()).toEqual(['exe&Tipo=4', 'fin']);
});

test('a process shows while its start is still unanswered, and says how it ended or that nobody knows', async () => {
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  const iniciar = await abrirModo(pagina, 'Revertir Todo');
  const fin = ({ consulta }: Peticion) => /vComan=fin/.test(consulta);
  app.kiv3.averias.push({ en: fin, falla: 'corte', veces: 1 });
  app.kiv3.averias.push({ en: fin, respuesta: [{ c1: 'Error', c2: '12 asientos sin cambio' }], veces: 1 });
  await retener(pagina, /vComan=exe/);
  await iniciar.click();
  await expect.poll(() => iniciar.isDisabled()).toBe(true);
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET AVANCE = 40');
  await pagina.getByText('12 asientos sin cambio').waitFor();
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET AVANCE = 101');
  app.kiv3.averias.push({ en: fin, falla: 'corte', veces: 9 });
  await pagina.reload();
  await pagina.getByText('No llegó el resumen del servidor').waitFor();
});

test('who revalues while others work is asked twice, and finds the process again on the next visit', async () => {
  const pagina = await app.abrir('ejec_revalorizar', { usuario: 'demo' });
  const responder = (nombre: string) => pagina.getByRole('button', { name: nombre }).click();
  const elegirFechas = async () => {
    for (const fecha of ['#fecha1', '#fecha2']) {
      await pagina.locator(fecha).click();
      await responder('Aceptar');
    }
  };
  await elegirFechas();
  const iniciar = pagina.getByRole('switch');
  await iniciar.click();
  await pagina.getByText('Revaloriza el Costo').waitFor();
  await responder('Aceptar');
  await pagina.getByText('más de 1 usuario').waitFor();
  await responder('Cancelar');
  await expect.poll(() => iniciar.isChecked()).toBe(false);
  expect(ordenes()).toEqual(['fCount_Users']);
  // It's still under way when he comes back.
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET USUARIOS = 1, PASO = 0');
  await iniciar.click();
  await responder('Aceptar');
  await pagina.getByText('Revalorización Costo de Venta en Proceso').waitFor();
  await pagina.reload();
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET PASO = 100');
  await pagina.getByText('Revalorización Fin: 214 productos revalorizados').waitFor();
  expect(ordenes().filter((orden) => orden.startsWith('Exe')).length).toBe(1);

  // Who goes on although others work starts it, too.
  app.kiv3.peticiones.length = 0;
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET USUARIOS = 2');
  await pagina.reload();
  await elegirFechas();
  await iniciar.click();
  await responder('Aceptar');
  await pagina.getByText('más de 1 usuario').waitFor();
  await responder('Aceptar');
  await pagina.getByText('Revalorización Fin: 214 productos revalorizados').waitFor();
  const hoy = encodeURIComponent(tiempo.fecha(new Date()));
  expect(ordenes()).toEqual(['fCount_Users', `Exe&fecha1=${hoy}&fecha2=${hoy}`, 'fin']);
});

test('who is faster than the first answer starts nothing beside a process that runs, and reads its end', async () => {
  const pagina = await app.abrir('conver_moneda', { usuario: 'demo' });
  await expect.poll(() => app.kiv3.peticiones.some(({ servicio }) => servicio === 'Cnvr_mnd')).toBe(true);
  app.kiv3.ejecutar('UPDATE SRV_Procesos SET AVANCE = 40');
  const soltar = await retener(pagina, /vComan=termo/);
  await pagina.reload();
  await (await abrirModo(pagina, 'Nuevos Asientos')).click();
  await soltar();
  await expect
    .poll(() => pagina.getByRole('status').last().innerText())
    .toContain('Asientos convertidos: 128');
  expect(ordenes()).toEqual(['fin']);
});
