import { expect, test } from 'vitest';
import {
  bandera,
  conNombres,
  enOrden,
  entero,
  esNegativa,
  fecha,
  filasDe,
  imagen,
  mismoValor,
  momento,
  real,
  seleccion,
  texto,
} from './filas.ts';
import { sentencia } from './sentencia.ts';

const tabla = {
  codigo: texto('CODE'),
  saldo: real('BALANCE'),
  lista: entero('PRICELIST'),
  inactivo: bandera('INACTIVE'),
};
const columnas = enOrden(tabla);

const leer = (respuesta: unknown) => filasDe(JSON.stringify(respuesta), columnas);

test('a statement leaves in one line, with what the user typed as he typed it', () => {
  const { sql } = sentencia`FROM SIST_Lista
    WHERE NOMBRE = ${"Pan  d'oro\n"}
      AND CORP = ${'01'}`;
  expect(sql).toBe("FROM SIST_Lista WHERE NOMBRE = 'Pan  d''oro\n' AND CORP = '01'");
});

test('a row holds what its columns promise, whatever the server sent', () => {
  expect(
    leer([
      { c1: 'A', c2: -1.5, c3: '7', c4: 'true' },
      { c1: 12, c2: null, c4: false },
      null,
      { c1: null, c2: '1,250.50', c3: '' },
      { otra: 1 },
    ]),
  ).toEqual([
    { codigo: 'A', saldo: -1.5, lista: 7, inactivo: true },
    { codigo: '12', saldo: Number.NaN, lista: Number.NaN, inactivo: false },
    { codigo: '', saldo: Number.NaN, lista: Number.NaN, inactivo: false },
  ]);
  expect(leer([])).toEqual([]);
});

test('a picture that the server breaks into lines is read', () => {
  const leida = filasDe('[{"c1":"iVBOR\r\nw0KG\n","c2":"1"}]', { foto: imagen('c1') });
  expect(leida).toEqual([{ foto: 'iVBORw0KG' }]);
});

test('a text is read with the tabs and line breaks that the server writes as they are', () => {
  const leida = filasDe('[{"c1":"Abarrotes\tEl Roble\r\n\u0007"}]', { nombre: texto('c1') });
  expect(leida).toEqual([{ nombre: 'Abarrotes El Roble ' }]);
  const conComillas = '[\r\n{"c1":"Tubo \\"1/2\\" \\\\\nB\\nC"},\n{"c1":"D"}]';
  expect(filasDe(conComillas, { nombre: texto('c1') })).toEqual([
    { nombre: 'Tubo "1/2" \\\nB\nC' },
    { nombre: 'D' },
  ]);
  expect(filasDe('[{"c1":"C:\\\n"}]', { nombre: texto('c1') }), 'a broken text').toBeUndefined();
});

test('a moment is one whether its hour has one digit or two', () => {
  const leida = (c1: string) => filasDe(JSON.stringify([{ c1 }]), { c1: momento('c1') })?.[0]?.c1;
  expect(leida('2025-03-04 8:05')).toEqual(new Date(2025, 2, 4, 8, 5));
  expect(leida('2025-03-04 18:05')).toEqual(new Date(2025, 2, 4, 18, 5));
  expect(leida('')).toEqual(new Date(Number.NaN));
});

test.each([
  ['03/15/26', '15/03/2026'],
  ['02-09-70', '09/02/1970'],
  ['09-02-2026', '09/02/2026'],
  ['00/00/00', '00/00/00'],
  ['15/03/26', '15/03/26'],
  ['02/09/2026', '02/09/2026'],
  ['2026-02-09', '2026-02-09'],
])('a day that comes as %s is %s', (c1, dia) => {
  expect(filasDe(JSON.stringify([{ c1 }]), { c1: fecha('c1') })).toEqual([{ c1: dia }]);
});

test.each([[[{ ERR: 'x' }]], [[{ c1: 'ERR: sin permiso' }]], [[null]], [[{}]], [{ c1: 'A' }], [null]])(
  '%j is no answer, which differs from an empty one',
  (respuesta) => {
    expect(leer(respuesta)).toBeUndefined();
  },
);

test.each([
  ['[{"c1":"ERROR: no existe la columna"},{}]', true],
  ['{"Error":"no"}', true],
  ['Error al guardar', true],
  ['Error: 0x80', true],
  ['{"error":"0"}', true],
  ['{"error":false,"id":12}', false],
  ['[{"error": "" }]', false],
  ['<html></html>', true],
  ['[{"c1":"1"},{}]', false],
  ['[]', false],
])('%s refuses a change: %s', (respuesta, esperado) => {
  expect(esNegativa(respuesta)).toBe(esperado);
});

test('a row that was kept by places gets its names, and keeps what else it holds', () => {
  const con = { codigo: 'A', saldo: 2, lista: 3, inactivo: true, cantidad: 5 };
  expect(conNombres(tabla, { c1: 'A', c2: 2, c3: 3, c4: true, cantidad: 5 })).toEqual(con);
  expect(conNombres(tabla, con)).toEqual(con);
});

test('a day that an earlier version kept short is read as one from the server', () => {
  expect(conNombres({ vence: fecha('PAY_DATE') }, { c1: '02/09/26' })).toEqual({ vence: '09/02/2026' });
});

test('the last row of the second server is none', () => {
  const dos = enOrden({ codigo: texto('id') });
  const respuesta = (filas: (object | null)[]) => filasDe(JSON.stringify(filas), dos, { conCierre: true });
  expect(respuesta([{ c1: 'A' }, { c1: 'FIN' }])).toEqual([{ codigo: 'A' }]);
  expect(respuesta([{ c1: 'FIN' }])).toEqual([]);
  expect(respuesta([])).toEqual([]);
  expect(respuesta([null])).toEqual([]);
  expect(respuesta([null, null])).toBeUndefined();
});

test('a statement names each column and types its variable', () => {
  expect(seleccion(tabla, sentencia`FROM CLNT WHERE CORP = ${"O'1"}`).sql).toBe(
    "SELECT CODE, BALANCE, PRICELIST, INACTIVE FROM CLNT WHERE CORP = 'O''1' INTO :atGen1, :arGen2, :alGen3, :abGen4",
  );
});

test.each([
  ['r', '10.05', 10.05, true],
  ['r', '10.50', 10.5, true],
  ['r', '10.05', 10.5, false],
  ['r', '50.35', 50.3499984741, true],
  ['r', '1000000.10', 1000000.12, false],
  ['r', '', Number.NaN, true],
  ['l', '9:05:03', 32_703, true],
  ['d', '05/01/2026', '2026-01-05 00:00:00', true],
  ['d', '5/1/2026', '05/01/2026', true],
  ['b', 'false', true, false],
  ['t', 'Uno\nDos ', 'Uno\r\nDos', true],
  ['t', 'juan', 'Juan', false],
] as const)('a server that was given "%s: %s" and gives back %s: %s', (variable, escrito, leido, igual) => {
  expect(mismoValor(variable, escrito, leido)).toBe(igual);
});
