import { expect, test } from 'vitest';
import { sentencia } from './sentencia.ts';
import type { ValoresSesion } from './sesion.ts';
import { deEmpresas, momentoYek, tablasYek, visibles } from './yek.acceso.ts';

function conSesion(valores: ValoresSesion): void {
  const textos: Record<string, string | undefined> = { id_emp_kiv: '02', id_suc_kiv: '005', ...valores };
  Object.assign(globalThis, { localStorage: { getItem: (clave: string) => textos[clave] ?? null } });
}

const T = sentencia`T`;
const dosEmpresas = '[{"emp":"1","suc":"1,00007"},{"emp":"2","suc":"9"}]';

test.each<[string, ValoresSesion, string, string | undefined]>([
  [
    'a KIV3 server that is its own second server',
    { YEK_interno: 'true', KIV_comp: '100', lista_emp_suc_yek: dosEmpresas },
    'CRM_SIS_USUARIOS',
    "T.ID_Empresa IN ('02') AND T.ID_Sucursal IN ('02005')",
  ],
  [
    'a version that only says so from an earlier login',
    { YEK_interno: 'true', KIV_comp: '17', lista_emp_suc_yek: dosEmpresas },
    'YEK_SIS_USUARIOS',
    "T.ID_Empresa IN ('1') AND T.ID_Sucursal IN ('1','00007')",
  ],
  ['no company', { YEK_interno: 'false', KIV_comp: '21' }, 'YEK_SIS_USUARIOS', undefined],
  ['an empty list', { lista_emp_suc_yek: '[{"emp":"","suc":""}]' }, 'YEK_SIS_USUARIOS', undefined],
])('tables, companies and branches of %s', (_, valores, usuarios, condicion) => {
  conSesion(valores);
  expect(tablasYek().usuarios.sql).toBe(usuarios);
  expect(deEmpresas(T)?.sql).toBe(condicion);
});

test.each([
  ['7,12', '7', '7,12'],
  ['7) OR (1=1', '7', '7'],
  ['', "x' OR '", "'x'' OR '''"],
])('with %s supervised, user %s sees the records of %s', (registros_todos, id_user_yek1, ids) => {
  conSesion({ registros_todos, id_user_yek1 });
  expect(visibles(T).sql).toBe(
    `(T.User_Asig IN (${ids}) OR T.User_Super IN (${ids}) OR T.User_GER IN (${ids}))`,
  );
});

test.each([
  ['2024-03-05T00:00:00.000Z', 725, '05/03/2024 0:12:05'],
  ['2024-03-05T00:00:00.000Z', 86_399, '05/03/2024 23:59:59'],
  ['2024-03-05T00:00:00.000Z', Number.NaN, '05/03/2024'],
  ['0000-00-00T00:00:00.000Z', 0, ''],
])('%s and %d seconds are %s', (fecha, segundos, escrito) => {
  expect(momentoYek(fecha, segundos)).toBe(escrito);
});
