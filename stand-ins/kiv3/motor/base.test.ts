/*
 * Runs statements in the server's dialect against an in-memory SQLite database and checks the
 * rows, the form of the values and the refusals. The tables are filled once and shared, so the
 * tests depend on their order: the join expects a single group, and a later test adds a second
 * one. `correr` goes through translation and result variables, while the set-up uses SQLite's own
 * SQL.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Base } from './base.ts';

const base = new Base();
afterAll(() => base.cerrar());

const trampa = "it's; -- INTO [x] :atGen1 {FN TRUE} 100% ñ";

beforeAll(() => {
  base.crearTabla('Fichas', {
    CODIGO: 'text',
    'NOMBRE LARGO': 'text',
    ALTA: 'date',
    HORA: 'time',
    SALDO: 'real',
    ACTIVO: 'bool',
    FOTO: 'picture',
  });
  // `insertar` names the columns of the first record for every row, so a key left out of a later
  // one would go in as NULL, not as the column's default.
  const ficha = { HORA: '', SALDO: 0, ACTIVO: false, FOTO: '' };
  base.insertar('Fichas', [
    { ...ficha, CODIGO: 'A1', 'NOMBRE LARGO': 'Peña', ALTA: '05/03/2024', HORA: '08:05:09', SALDO: 10.5 },
    { ...ficha, CODIGO: 'b2', 'NOMBRE LARGO': trampa, ALTA: '20/01/2024' },
    { ...ficha, CODIGO: 'C3', 'NOMBRE LARGO': '', ALTA: '' },
  ]);
  // `ejecutar` skips the translation, so the value must be quoted text: a bare TRUE is 1 to
  // SQLite, which the column's CHECK refuses.
  base.ejecutar(`UPDATE Fichas SET ACTIVO = 'true' WHERE CODIGO = 'A1'`);
  base.crearTabla('Grupos', { CODIGO: 'text', GRUPO: 'text' });
  base.insertar('Grupos', [{ CODIGO: 'a1', GRUPO: 'Uno' }]);
  base.funcion('doble', (numero) => Number(numero) * 2);
});

const correr = (sentencia: string) => base.sentencia(sentencia, (dia) => dia);
/** The first column of the rows that fit a condition. */
const codigos = (condicion: string) =>
  correr(`SELECT CODIGO FROM Fichas WHERE ${condicion} INTO :atGen1`).map(({ c1 }) => c1);

// Dates compare as year * 10000 + month * 100 + day: 20/01/2024 gives 20240120, below 20240305,
// though its text sorts higher. An empty date counts as 0, hence `ALTA <> ''` to keep C3 out.
test.each([
  ['a literal full of traps', `[NOMBRE LARGO] = '${trampa.replaceAll("'", "''")}'`, ['b2']],
  ['letter case of names and values', `codigo = 'B2' or CODIGO in ('a1')`, ['A1', 'b2']],
  ['LIKE with letters beyond A to Z', `[nombre largo] LIKE '%PEÑ%'`, ['A1']],
  ['LIKE with signs that mean something elsewhere', `[NOMBRE LARGO] LIKE '%; -- INTO [x]%'`, ['b2']],
  ['a date without leading zeros', `ALTA = '5/3/2024'`, ['A1']],
  ['a later day in an earlier month', `ALTA < '05/03/2024' AND ALTA <> ''`, ['b2']],
  ['a range of dates', `ALTA BETWEEN '01/01/2024' AND '05/03/2024' ORDER BY ALTA`, ['b2', 'A1']],
  ['a boolean and its text', `ACTIVO = TRUE AND ACTIVO = 'true' AND ACTIVO <> false`, ['A1']],
  ['the parts of a date', `MONTH(ALTA) = 3 AND YEAR(ALTA) = 2024 AND DAY(ALTA) = 5`, ['A1']],
  ['ordered, limited', `ALTA <> '' ORDER BY 1 DESC LIMIT 1`, ['b2']],
])('finds the rows: %s', (_, condicion, esperados) => {
  expect(codigos(condicion)).toEqual(esperados);
});

test('types each column by its variable and numbers it by its place', () => {
  const columnas = 'CODIGO, ALTA, HORA, SALDO, SALDO, ACTIVO, FOTO, ALTA';
  const variables = ':atGen7,:adGen7,:aLGen1,:arGen1,:alGen1,:abGen1,:apGen1,:atgen1';
  // 08:05:09 is 8 * 3600 + 5 * 60 + 9 = 29109 seconds, and an integer variable cuts 10.5 to 10.
  // The number in a variable's name has no effect on its place.
  expect(correr(`SELECT ${columnas} FROM Fichas WHERE CODIGO = 'A1' INTO ${variables}`)).toEqual([
    { c1: 'A1', c2: '05/03/2024', c3: 29_109, c4: 10.5, c5: 10, c6: 'true', c7: '', c8: '05/03/2024' },
  ]);
  expect(correr(`SELECT ALTA, ACTIVO FROM Fichas WHERE CODIGO='C3' INTO :adGen1,:abGen1`)).toEqual([
    { c1: '00/00/0000', c2: 'false' },
  ]);
});

test('joins tables by comma, joins texts and calls functions of the server', () => {
  // 'A1' meets 'a1' because text columns ignore case; `doble` turns 10.5 into 21.
  const sentencia = `SELECT CONCAT(MONTH(ALTA),'/',GRUPO), {FN doble(SALDO) AS NUMERIC} FROM Fichas, Grupos
    WHERE Fichas.CODIGO = [Grupos].CODIGO INTO :atGen1, :arGen1`;
  expect(correr(sentencia)).toEqual([{ c1: '3/Uno', c2: 21 }]);
});

test('says OK for a change that was carried out, whether it found a record or not', () => {
  expect(correr(`UPDATE Fichas SET SALDO = 3, ACTIVO = 'false' WHERE CODIGO = 'C3';`)[0]?.c1).toMatch(/^OK/);
  expect(correr(`UPDATE Fichas SET SALDO = 3 WHERE CODIGO = 'nadie'`)).toEqual([{ c1: 'OK' }]);
  // INTO is cut off only for SELECT, so this one reaches SQLite whole.
  expect(correr(`INSERT INTO Grupos (CODIGO, GRUPO) VALUES ('c3', 'INTO :atGen1')`)[0]?.c1).toMatch(/^OK/);
  expect(base.filas(`SELECT GRUPO FROM Grupos WHERE CODIGO = 'C3'`)).toEqual([{ GRUPO: 'INTO :atGen1' }]);
});

test.each([
  ['a column that does not exist', 'SELECT NOMBRE FROM Fichas INTO :atGen1'],
  ['a text in the wrong quotes', 'SELECT CODIGO FROM Fichas WHERE CODIGO = "A1" INTO :atGen1'],
  [
    'fewer variables than columns, even without rows',
    'SELECT CODIGO, ALTA FROM Fichas WHERE 1 = 2 INTO :atGen1',
  ],
  ['no variables', 'SELECT CODIGO FROM Fichas'],
  ['a text that does not end', `SELECT CODIGO FROM Fichas WHERE CODIGO = 'O'Hara' INTO :atGen1`],
  ['a second statement', `UPDATE Fichas SET SALDO = 0; DELETE FROM Fichas`],
  ['another kind of statement', 'DROP TABLE Fichas'],
  ['a date in another form', `UPDATE Fichas SET ALTA = '2024-03-05'`],
  ['a boolean that is none', `UPDATE Fichas SET ACTIVO = 'si'`],
])('refuses %s', (_, sentencia) => {
  expect(() => correr(sentencia)).toThrow();
  // The refused UPDATEs have no WHERE and would touch each record, so the count shows that none
  // was lost.
  expect(codigos(`CODIGO <> ''`)).toHaveLength(3);
});
