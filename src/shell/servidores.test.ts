import { beforeEach, expect, test } from 'vitest';
import { cerrarSesion, guardarSesion, leerServidores, restaurarSesion, type Servidor } from './servidores.ts';
import { haySesion, olvidar, sesion } from './sesion.ts';

/** A key-value store like the browser's, whose keys are its own members. */
const almacenVacio = (): Record<string, string> =>
  Object.create({
    getItem(this: Record<string, string>, clave: string) {
      return this[clave] ?? null;
    },
    setItem(this: Record<string, string>, clave: string, texto: string) {
      this[clave] = texto;
    },
    removeItem(this: Record<string, string>, clave: string) {
      delete this[clave];
    },
  });

beforeEach(() => {
  Object.assign(globalThis, { localStorage: almacenVacio() });
});

const elegir = (serial: string) =>
  restaurarSesion(leerServidores()?.find((uno) => uno.serial === serial) as Servidor);

const conServidores = (...servidores: object[]) =>
  sesion.escribir('servidores', JSON.stringify(servidores.map((uno) => ({ nombre_server: 'Uno', ...uno }))));

test('a session begins with what the last one left, and with nothing of those before', () => {
  conServidores({ serial: 'a', ip_kiv: 'http://a' });
  elegir('a');
  sesion.escribirTodo({
    sesion_kiv: 'T1',
    lista_accesos: '{}',
    id_emp_kiv: '01',
    empresa_GS1: '750',
    modinv_render: '2',
    impresora: 'BT',
  });
  guardarSesion();
  // Another company has no prefix.
  olvidar('empresa');
  sesion.escribirTodo({ id_emp_kiv: '02', ip_kiv: 'http://192.168.0.9' });
  cerrarSesion();
  expect(haySesion()).toBe(false);
  expect(sesion.tiene('id_emp_kiv')).toBe(false);
  // It is the device's, whoever works with it, and where.
  sesion.escribir('impresora', 'BT nueva');

  elegir('a');
  expect(haySesion()).toBe(false);
  expect({ ...localStorage }).toEqual({
    servidores: sesion.leer('servidores'),
    server: 'a',
    serial: 'a',
    nombre_server: 'Uno',
    ip_kiv: 'http://a',
    impresora: 'BT nueva',
    modinv_render: '2',
    id_emp_kiv: '02',
    recordarme: 'false',
  });
});

test('records of earlier versions are read, and lose their tokens', () => {
  conServidores(
    {
      serial: 'a',
      ip_kiv: 'http://a',
      KIV_comp: '21',
      user_kiv: 'ana',
      impresora: 'BT',
      sesion_kiv: 'T1',
      sesion_yek1: 'T2',
      kiv_zonas: '{}',
    },
    { nombre_server: null, ip_kiv: 7 },
  );
  expect(leerServidores()).toEqual([
    {
      nombre_server: 'Uno',
      serial: 'a',
      ip_kiv: 'http://a',
      KIV_comp: '21',
      sesion: { user_kiv: 'ana', impresora: 'BT' },
    },
  ]);
  elegir('a');
  expect(sesion.leer('impresora')).toBe('BT');
  sesion.escribir('servidores', '[{');
  expect(leerServidores()).toBeUndefined();
});

test('a logout goes to the server that the session ran on, and ends it also when that record is gone', () => {
  conServidores({ serial: 'a', ip_kiv: 'http://a' }, { serial: 'b', ip_kiv: 'http://b' });
  elegir('a');
  sesion.escribirTodo({ sesion_kiv: 'T1', lista_accesos: '{}', user_kiv: 'ana' });
  // Another tab of the login page makes another server the quick one, and removes this one.
  sesion.escribir('server_fast', 'b');
  conServidores({ serial: 'b', ip_kiv: 'http://b' });
  cerrarSesion();
  expect(haySesion()).toBe(false);
  expect(leerServidores()).toEqual([expect.objectContaining({ serial: 'b', sesion: {} })]);
});

test('a second tap on the way out leaves what the first one kept', () => {
  conServidores({ serial: 'a', ip_kiv: 'http://a' });
  elegir('a');
  sesion.escribirTodo({ sesion_kiv: 'T1', lista_accesos: '{}', user_kiv: 'ana' });
  cerrarSesion();
  cerrarSesion();
  expect(leerServidores()?.[0]?.sesion.user_kiv).toBe('ana');
});
