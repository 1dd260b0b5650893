import { inflateSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { entrar } from '../../../tests/entrar.ts';
import { tocar } from '../../../tests/manos.ts';
import { crc16 } from './logozpl.ts';

const app = usarApp();

test('the check sum is the one that printers work out', () => {
  expect(crc16('123456789')).toBe('31C3');
});

test('the warehouses edition keeps the company logo for its labels, turned a quarter clockwise', async () => {
  const pagina = await app.abrir('index', { aparato: { edicion: 'warehouses' } });
  // Black in its upper left quarter, on no background.
  const logo = await pagina.evaluate(() => {
    const hoja = document.createElement('canvas');
    Object.assign(hoja, { width: 500, height: 80 });
    hoja.getContext('2d')?.fillRect(0, 0, 250, 40);
    return hoja.toDataURL().replace(/^.*,/, '');
  });
  app.kiv3.averias.push({ en: 'miniaturas', respuesta: [{ c1: '01', c2: logo, c3: 1 }] });
  await entrar(pagina);

  const guardado = await pagina.evaluate(() => localStorage.getItem('logo_zpl') ?? '');
  const [, datos = '', suma] = /^2700,2700,15,:Z64:([^+:]+):([\dA-F]{4})$/.exec(guardado) ?? [];
  expect(crc16(datos.replaceAll('*', '+'))).toBe(suma);
  const puntos = inflateSync(Buffer.from(datos.replaceAll('*', '+'), 'base64'));
  const filas = Array.from({ length: 180 }, (_, y) =>
    Array.from(puntos.subarray(y * 15, y * 15 + 15), (byte) => byte.toString(2).padStart(8, '0')).join(''),
  );
  const esperadas = filas.map((_, y) => (y < 90 ? '0'.repeat(60) + '1'.repeat(60) : '0'.repeat(120)));
  expect(filas).toEqual(esperadas);

  // He goes to another company, and back with a logo that can't be read any more.
  await pagina.goto(pagina.url().replace(/inicio.*/, 'opciones.html?_Opciones'));
  await tocar(pagina, /Cambiar de empresa/);
  app.kiv3.averias.splice(0, 1, { en: 'miniaturas', respuesta: [{ c1: '01', c2: btoa('no'), c3: 1 }] });
  for (const [empresa, sucursal, sincronizar] of [
    ['02', 'Tlaquepaque', 'Cancelar'],
    ['01', 'Guadalajara', 'Aceptar'],
  ] as const) {
    await pagina.selectOption('#emp', empresa);
    await pagina.locator('#suc option', { hasText: sucursal }).first().waitFor({ state: 'attached' });
    await tocar(pagina, 'Cambiar');
    await Promise.all([pagina.waitForEvent('load'), tocar(pagina, sincronizar)]);
  }
  expect(await pagina.evaluate(() => localStorage.getItem('logo_zpl'))).toBe(guardado);
  app.kiv3.averias.length = 0;
});

test('a logo that cannot be read does not make the next login a first one again', async () => {
  const pagina = await app.abrir('index', { aparato: { edicion: 'warehouses' } });
  app.kiv3.averias.push({ en: 'miniaturas', respuesta: [{ c1: '01', c2: btoa('no picture'), c3: 1 }] });
  await entrar(pagina);
  app.kiv3.peticiones.length = 0;
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await entrar(pagina);
  expect(app.kiv3.peticiones.filter(({ valores }) => valores.get('vCat') === 'Emp')).toEqual([]);
  app.kiv3.averias.length = 0;
});
