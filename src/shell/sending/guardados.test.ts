import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Base, Fila, Sentencia } from '../../platform/sqlite.ts';
import { trasRotulo } from './envio.reglas.ts';
import { type Canal, enviarDocumento } from './envio.ts';
import { Guardados } from './guardados.datos.ts';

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

const columnas = ['empresa', 'sucursal', 'cliente', 'fecha', 'id_pedido', 'transp'] as const;
type Columna = (typeof columnas)[number];

const memoria = new Map<string, string>();
let base: Base;
let guardados: Guardados<Columna>;

beforeEach(async () => {
  vi.stubGlobal('localStorage', {
    getItem: (clave: string) => memoria.get(clave) ?? null,
    setItem: (clave: string, valor: string) => memoria.set(clave, valor),
    removeItem: (clave: string) => memoria.delete(clave),
  });
  vi.stubGlobal('reportError', () => {});
  memoria.clear();
  const servidores = ['matriz', 'pruebas'].map((serial) => ({ serial, ip_kiv: `http://${serial}` }));
  memoria.set('servidores', JSON.stringify(servidores)).set('sesion_kiv', 'A1').set('lista_accesos', '{}');
  entrarEn('matriz', '01', '001');
  base = baseEnMemoria();
  guardados = abrir();
  await guardados.crear();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const abrir = () =>
  new Guardados<Columna>(
    {
      archivo: 'prueba.db',
      pendientes: 'Pendientes',
      realizados: 'Realizados',
      columnas,
      numero: 'id_pedido',
      dia: 'fecha',
      vence: (semana, actual) => semana === actual - 6,
      plazo: 21,
    },
    base,
  );

function entrarEn(servidor: string, empresa: string, sucursal: string) {
  memoria.set('server', servidor).set('id_emp_kiv', empresa).set('id_suc_kiv', sucursal);
}

test.each([
  ['another branch', 'matriz', '01', '002'],
  ['the same branch on a training server', 'pruebas', '01', '001'],
])('a kept document is neither counted, read, sent nor purged in %s', async (_, ...lugar) => {
  const id = await guardados.guardar({ cliente: 'Ana', fecha: '22/01/2024' }, { avisado: '01/02/2024' });
  entrarEn(...lugar);
  expect(await guardados.contar()).toEqual({ pendientes: 0, realizados: 0 });
  expect(await guardados.fila('Pendientes', id)).toBeUndefined();
  await guardados.purgar(new Date(2024, 2, 4));
  entrarEn('matriz', '01', '001');
  expect(await guardados.fila('Pendientes', id)).toMatchObject({ cliente: 'Ana', transp: '' });
});

test('documents of an earlier version belong to the server of the first opening, with what was known of them', async () => {
  await base.transaccion([
    'DROP TABLE Pendientes',
    'CREATE TABLE Pendientes (id INTEGER PRIMARY KEY, empresa, sucursal, cliente, fecha, transp)',
    "INSERT INTO Pendientes VALUES (7, '01', '001', 'Ana', '22/01/2024', NULL), (8, '01', '001', 'Luis', '', '')",
    'CREATE TABLE Envios (id INTEGER PRIMARY KEY, momento)',
    "INSERT INTO Envios VALUES (7, 'ayer')",
  ]);
  guardados = abrir();
  await guardados.crear();
  entrarEn('pruebas', '01', '001');
  await abrir().crear();
  expect(await guardados.contar()).toMatchObject({ pendientes: 0 });
  entrarEn('matriz', '01', '001');
  expect((await guardados.filas('Pendientes')).map(({ id, enviado }) => [id, enviado])).toEqual([
    [7, 'ayer'],
    [8, ''],
  ]);
});

test('documents of a server that came back under another address are found, and follow it', async () => {
  const enLista = (...nombres: string[]) =>
    memoria.set(
      'servidores',
      JSON.stringify(nombres.map((serial) => ({ serial, ip_kiv: `http://${serial}` }))),
    );
  await guardados.guardar({ cliente: 'Ana', fecha: '22/01/2024' }, { avisado: '01/02/2024' });
  await guardados.aceptar({ cliente: 'Luis' });
  entrarEn('pruebas', '01', '001');
  await guardados.guardar({ cliente: 'Eva' });
  expect(await guardados.abandonados(), 'both are on the list').toEqual([]);
  enLista('pruebas', 'nueva');
  entrarEn('nueva', '01', '001');
  expect(await guardados.abandonados()).toEqual([{ servidor: 'http://matriz', cuantos: 1 }]);
  await guardados.adoptar('http://matriz');
  await guardados.purgar(new Date(2024, 2, 4));
  expect(await guardados.contar(), 'its purge is announced anew').toEqual({ pendientes: 1, realizados: 1 });
  expect(await guardados.abandonados()).toEqual([]);
});

test('a copy without its number completes itself, or waits again when the server did not keep it', async () => {
  memoria.set('id_kiv', '3');
  for (const cliente of ['Ana', 'Luis']) {
    const id = await guardados.guardar({ cliente });
    await guardados.aceptar({ cliente, id_pedido: 'Sin número' }, id, `cola de ${cliente}`);
  }
  const [ana, luis] = await guardados.sinNumerar();
  expect(luis?.cola).toBe('cola de Luis');
  await guardados.numerar(ana?.id ?? 0, { id_pedido: '815' });
  // The number is asked for by whoever is there.
  memoria.set('id_kiv', '4');
  await guardados.devolver(luis?.id ?? 0, 'ayer');
  expect(await guardados.sinNumerar()).toEqual([]);
  expect(await guardados.filas('Realizados')).toMatchObject([{ cliente: 'Ana', id_pedido: '815' }]);
  const deLuis = { cliente: 'Luis', enviado: 'ayer', cola: '', usuario: '3' };
  expect(await guardados.filas('Pendientes')).toMatchObject([deLuis]);
});

test('an unsent document is purged three weeks after its own first warning, a copy without one', async () => {
  const jueves = (semanas: number) => new Date(2024, 0, 25 + 7 * semanas);
  // Both were written in week 4; week 10 is the one in which they are purged.
  const avisada = await guardados.guardar({ cliente: 'Ana', fecha: '22/01/2024' });
  await guardados.aceptar({ cliente: 'Luis', fecha: '22/01/2024' });
  expect(await guardados.purgar(new Date(2024, 0, 24)), 'on a Wednesday').toBe(false);
  expect(await guardados.purgar(jueves(0))).toBe(true);
  expect(await guardados.purgar(jueves(0)), 'once a day').toBe(false);
  const reciente = await guardados.guardar({ cliente: 'Eva', fecha: '22/01/2024' });
  await guardados.purgar(jueves(4));
  expect(await guardados.contar()).toEqual({ pendientes: 2, realizados: 1 });
  await guardados.purgar(jueves(6));
  expect(await guardados.fila('Pendientes', avisada)).toBeUndefined();
  expect(await guardados.fila('Pendientes', reciente), 'two weeks after its warning').toBeDefined();
  expect(await guardados.contar()).toEqual({ pendientes: 1, realizados: 0 });
  await guardados.anotar(reciente, { avisado: '25/01/2024' });
  memoria.delete('alerted');
  expect(await guardados.purgar(jueves(6)), 'none is left to warn of').toBe(false);
  expect(await guardados.contar()).toMatchObject({ pendientes: 0 });
});

test('nobody is warned of the documents of another user, which wait until he has been', async () => {
  const jueves = (semanas: number) => new Date(2024, 0, 25 + 7 * semanas);
  memoria.set('id_kiv', '3');
  await guardados.guardar({ cliente: 'Ana', fecha: '22/01/2024' });
  memoria.set('id_kiv', '4');
  expect(await guardados.purgar(jueves(0))).toBe(false);
  await guardados.purgar(jueves(6));
  expect(await guardados.contar()).toMatchObject({ pendientes: 1 });
  memoria.set('id_kiv', '3');
  expect(await guardados.purgar(jueves(6))).toBe(true);
});

/** What the server answers to each document, in turn; silence is a broken connection. */
function servidor(...respuestas: (string | undefined)[]) {
  const pedidos = vi.fn(async () => {
    const respuesta = respuestas.shift();
    if (respuesta === undefined) throw new TypeError('red');
    return new Response(respuesta);
  });
  vi.stubGlobal('fetch', pedidos);
  vi.stubGlobal('navigator', { onLine: true });
  return pedidos;
}

const aceptado = (numero: string) => JSON.stringify([{ c2: 'OK' }, { c2: `Numero = ${numero}` }]);
const rechazado = JSON.stringify([{ c2: 'Error: sin saldo' }]);
const canal = (mas: Partial<Canal<Columna>> = {}): Canal<Columna> => ({
  guardados,
  numero: trasRotulo('Numero = '),
  ...mas,
});
const encargo = {
  direccion: 'http://matriz/',
  copia: (id_pedido: string) => ({ cliente: 'Ana', id_pedido }),
};

test('a document stays on disk with the doubt that it arrived, until it is accepted', async () => {
  servidor(undefined, rechazado, aceptado('815'));
  const perdido = await enviarDocumento(canal(), { ...encargo, enviado: '', fila: { cliente: 'Ana' } });
  expect(perdido).toMatchObject({ fin: 'sin respuesta', pudoLlegar: true });
  expect(perdido.enviado).not.toBe('');
  const { id } = perdido;

  // A refusal says nothing of the first attempt.
  const otro = await enviarDocumento(canal(), { ...encargo, ...perdido });
  expect(otro).toMatchObject({ fin: 'rechazado', enviado: perdido.enviado, id });
  expect(await guardados.filas('Pendientes')).toMatchObject([{ id, enviado: perdido.enviado }]);

  expect(await enviarDocumento(canal(), { ...encargo, ...otro })).toMatchObject({ fin: 'aceptado' });
  expect(await guardados.contar()).toEqual({ pendientes: 0, realizados: 1 });
});

test('where its user’s word settles the doubt, a refusal doesn’t bring it back', async () => {
  servidor(undefined, rechazado);
  const perdido = await enviarDocumento(canal({ reemplaza: true }), { ...encargo, enviado: '' });
  const { id } = perdido;
  const otro = await enviarDocumento(canal({ reemplaza: true }), {
    ...encargo,
    ...perdido,
    fila: { cliente: 'Eva' },
  });
  expect(otro).toMatchObject({ fin: 'rechazado', enviado: '', id });
  expect(await guardados.filas('Pendientes')).toMatchObject([{ id, cliente: 'Eva', enviado: '' }]);
});

test.each([
  ['can’t be reached', [], false],
  ['can, and its answer is lost', ['', undefined], true],
])(
  'a device that says it has no network leaves a doubt only when the server %s',
  async (_, respuestas, pudoLlegar) => {
    servidor(...respuestas);
    vi.stubGlobal('navigator', { onLine: false });
    expect(await enviarDocumento(canal(), { ...encargo, enviado: '' })).toMatchObject({ pudoLlegar });
  },
);

test.each([
  ['an error page’s status', 500, [{ c2: 'Error: sin existencias' }], { motivo: 'Error: sin existencias' }],
  [
    'an empty error',
    200,
    [{ c1: 'Error:', c2: 'Error: sin existencias' }],
    { motivo: 'Error: sin existencias' },
  ],
  ['error number 0', 200, [{ c1: 'Error: 0' }, { c2: 'Numero = 815' }], { fin: 'aceptado', numero: '815' }],
  ['both', 500, [{ c1: 'Error: 0' }, { c2: 'Numero = 815' }], { fin: 'aceptado', numero: '815' }],
  ['no word of the document', 200, [{ c1: 'Error: 7' }], { fin: 'rechazado', motivo: 'Error: 7' }],
])('what the server says of a document counts, though it comes with %s', async (_, status, dicho, hecho) => {
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(dicho), { status }));
  vi.stubGlobal('navigator', { onLine: true });
  expect(await enviarDocumento(canal(), { ...encargo, enviado: '' })).toMatchObject(hecho);
});

test('a document that another page has sent, or is sending, is not sent again', async () => {
  const pedidos = servidor(undefined, aceptado('1'), aceptado('2'));
  const id = await guardados.guardar({ cliente: 'Ana' });
  await enviarDocumento(canal(), { ...encargo, id, enviado: '' });
  expect(await enviarDocumento(canal(), { ...encargo, id, enviado: '' })).toMatchObject({ fin: 'ajeno' });
  await guardados.eliminar([id]);
  expect(await enviarDocumento(canal(), { ...encargo, id, enviado: '' })).toMatchObject({ fin: 'ajeno' });
  expect(pedidos).toHaveBeenCalledTimes(1);
});

test('a document in the queue of its server is only asked for, and one that the queue refuses later may be there', async () => {
  const pedidos = servidor(aceptado('Q7'));
  const seguir = vi
    .fn<NonNullable<Canal<Columna>['seguir']>>()
    .mockRejectedValueOnce(new Error('the app dies'))
    .mockResolvedValueOnce({ fin: 'rechazado', motivo: 'sin saldo' });
  const id = await guardados.guardar({ cliente: 'Ana' });
  await expect(enviarDocumento(canal({ seguir }), { ...encargo, id, enviado: '' })).rejects.toThrow();
  const [espera] = await guardados.filas('Pendientes');
  expect(espera).toMatchObject({ cola: 'Q7' });

  await enviarDocumento(canal({ seguir }), { ...encargo, id, enviado: '', ...espera });
  expect(seguir).toHaveBeenLastCalledWith('Q7');
  expect(pedidos).toHaveBeenCalledTimes(1);
  expect(await guardados.filas('Pendientes')).toMatchObject([
    { cola: '', enviado: espera?.enviado, rechazo: 'sin saldo' },
  ]);
});

test('an acceptance that two pages learn of is kept once', async () => {
  const id = await guardados.guardar({ cliente: 'Ana' }, { cola: 'Q7' });
  const seguir = async () => ({ fin: 'aceptado', numero: '815' }) as const;
  const sacar = () => enviarDocumento(canal({ seguir }), { ...encargo, id, enviado: '', cola: 'Q7' });
  const otra = sacar();
  const [espera] = await guardados.filas('Pendientes');
  await Promise.all([
    otra,
    enviarDocumento(canal({ seguir }), { ...encargo, id, enviado: espera?.enviado ?? '', cola: 'Q7' }),
  ]);
  expect(await guardados.contar()).toEqual({ pendientes: 0, realizados: 1 });
});

test('a document belongs to where it left from, though its user logs out before the answer', async () => {
  memoria.set('id_kiv', '3');
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('fetch', async () => {
    for (const clave of ['server', 'id_emp_kiv', 'id_suc_kiv', 'id_kiv']) memoria.delete(clave);
    return new Response(aceptado('815'));
  });
  const id = await guardados.guardar({ cliente: 'Ana' });
  await enviarDocumento(canal(), { ...encargo, id, enviado: '' });
  entrarEn('matriz', '01', '001');
  expect(await guardados.filas('Pendientes')).toEqual([]);
  expect(await guardados.filas('Realizados')).toMatchObject([{ id_pedido: '815', usuario: '3' }]);
});

test('a copy that cannot be kept leaves the waiting document where it is', async () => {
  const id = await guardados.guardar({ cliente: 'Ana' });
  await base.ejecutar('DROP TABLE Realizados');
  await expect(guardados.aceptar({ cliente: 'Ana' }, id)).rejects.toThrow();
  expect(await guardados.fila('Pendientes', id)).toMatchObject({ cliente: 'Ana' });
});

test('what waits comes back when the browser deleted the database, and only then', async () => {
  const id = await guardados.guardar({ cliente: 'Ana' }, { enviado: '05/03/2026 10:00' });
  await guardados.guardar({ cliente: 'Luis' });
  base = baseEnMemoria();
  await abrir().crear();
  expect(await abrir().filas('Pendientes')).toMatchObject([
    { id, cliente: 'Ana', enviado: '05/03/2026 10:00' },
    { cliente: 'Luis' },
  ]);
  await abrir().eliminar([id]);
  await abrir().crear();
  expect(await abrir().filas('Pendientes')).toMatchObject([{ cliente: 'Luis' }]);
  // Its user deleted the file, and the browser was killed before it had written that the copy went too.
  base = baseEnMemoria();
  await base.ejecutar('PRAGMA user_version = 1');
  await abrir().crear();
  expect(await abrir().filas('Pendientes')).toEqual([]);
});
