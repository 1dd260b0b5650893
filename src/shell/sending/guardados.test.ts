import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Base, Fila, Sentencia } from '../../platform/sqlite.ts';
import { Guardados } from './guardados.datos.ts';
import { purgaPendientes } from './guardados.reglas.ts';

const { oo1 } = await sqlite3InitModule();

function baseEnMemoria(): Base {
  const db = new oo1.DB();
  const correr = (sentencia: Sentencia) => {
    const [sql, ...bind] = typeof sentencia === 'string' ? [sentencia] : sentencia;
    return db.exec({
      sql,
      ...(bind.length && { bind }),
      rowMode: 'object',
      returnValue: 'resultRows',
    }) as Fila[];
  };
  return {
    ejecutar: async (...sentencia) => correr(sentencia),
    transaccion: async (sentencias) => db.transaction(() => sentencias.map(correr)),
  };
}

const memoria = new Map<string, string>();
let base: Base;
let guardados: Guardados;

beforeEach(async () => {
  vi.stubGlobal('localStorage', {
    getItem: (clave: string) => memoria.get(clave) ?? null,
    setItem: (clave: string, valor: string) => memoria.set(clave, valor),
  });
  memoria.clear();
  entrarEn('01', '001');
  base = baseEnMemoria();
  guardados = new Guardados(
    {
      archivo: 'prueba.db',
      pendientes: 'Pendientes',
      realizados: 'Realizados',
      columnas: ['empresa', 'sucursal', 'cliente', 'fecha', 'id_pedido', 'transp'],
      numero: 'id_pedido',
      dia: 'fecha',
      vence: (semana, actual) => semana === actual - 6,
    },
    base,
  );
  await guardados.crear();
});
afterEach(() => vi.unstubAllGlobals());

function entrarEn(empresa: string, sucursal: string) {
  memoria.set('id_emp_kiv', empresa).set('id_suc_kiv', sucursal);
}

test('the document of one branch is neither counted, read nor purged in another', async () => {
  const id = await guardados.guardar({ cliente: 'Ana', fecha: '22/01/2024' });
  entrarEn('01', '002');
  expect(await guardados.contar()).toEqual({ pendientes: 0, realizados: 0 });
  expect(await guardados.fila('Pendientes', id)).toBeUndefined();
  await guardados.purgar(new Date(2024, 2, 4));
  entrarEn('01', '001');
  expect(await guardados.fila('Pendientes', id)).toMatchObject({ cliente: 'Ana', transp: null });
});

test('an accepted document leaves the waiting ones in the same step', async () => {
  const [uno, otro] = [
    await guardados.guardar({ cliente: 'Ana' }),
    await guardados.guardar({ cliente: 'Luis' }),
  ];
  await guardados.anotarEnvio(uno, 'hoy');
  await guardados.aceptar({ cliente: 'Ana', id_pedido: '815' }, uno);
  expect((await guardados.filas('Pendientes')).map(({ id }) => id)).toEqual([otro]);
  expect(await guardados.filas('Realizados')).toMatchObject([{ cliente: 'Ana', id_pedido: '815' }]);
  expect(await guardados.envioSinRespuesta(uno)).toBeUndefined();
});

test('a copy that cannot be kept leaves the waiting document where it is', async () => {
  const id = await guardados.guardar({ cliente: 'Ana' });
  await base.ejecutar('DROP TABLE Realizados');
  await expect(guardados.aceptar({ cliente: 'Ana' }, id)).rejects.toThrow();
  expect(await guardados.fila('Pendientes', id)).toMatchObject({ cliente: 'Ana' });
});

test('an unsent document outlives its purge until its user has been warned', async () => {
  // Written in week 4; week 10 is the one in which it is purged.
  const id = await guardados.guardar({ cliente: 'Ana', fecha: '22/01/2024' });
  await guardados.aceptar({ cliente: 'Luis', fecha: '22/01/2024' });
  const lunes = new Date(2024, 2, 4);
  expect(await guardados.purgar(lunes)).toBe(true);
  expect(await guardados.contar()).toEqual({ pendientes: 1, realizados: 0 });
  expect(await guardados.purgar(lunes), 'told once a day').toBe(false);
  expect(await guardados.purgar(new Date(2024, 2, 5))).toBe(false);
  expect(await guardados.fila('Pendientes', id)).toBeUndefined();
});

const [lunes, jueves, domingo] = [new Date(2024, 2, 4), new Date(2024, 2, 7), new Date(2024, 2, 10)];
const viejo = { id: 1, dia: '22/01/2024' };
const nuevo = { id: 2, dia: '01/03/2024' };
const nada = { aviso: '', alerted: '' };

test.each([
  ['nothing waits', [], jueves, nada, [], false],
  ['something waits on a Monday', [nuevo], lunes, nada, [], false],
  ['something waits on a Thursday', [nuevo], jueves, nada, [], true],
  ['another page warned today', [nuevo], jueves, { aviso: '', alerted: '07/03/2024' }, [], false],
  [
    'another page warned today and one is old',
    [viejo],
    jueves,
    { aviso: '', alerted: '07/03/2024' },
    [],
    true,
  ],
  ['the warning was last week', [viejo, nuevo], lunes, { aviso: '29/02/2024', alerted: '' }, [1], false],
  [
    'it was in the first days of last week',
    [viejo],
    domingo,
    { aviso: '26/02/2024', alerted: '' },
    [1],
    true,
  ],
  ['it was two weeks ago', [viejo], lunes, { aviso: '25/02/2024', alerted: '' }, [], true],
  ['it was this morning', [viejo], lunes, { aviso: '04/03/2024', alerted: '04/03/2024' }, [], false],
])('when %s', (_, documentos, hoy, avisos, borrar, avisar) => {
  const vence = (semana: number, actual: number) => semana === actual - 6;
  expect(purgaPendientes(documentos, vence, hoy, avisos)).toEqual({ borrar, avisar });
});
