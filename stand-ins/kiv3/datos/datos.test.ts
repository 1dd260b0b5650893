/*
 * Checks that the demo database agrees with itself and with the program that reads it. The
 * statements look for broken links and wrong totals, and the other tests compare pictures, denied
 * rights and sales with what the code expects. Most tests share one small database opened when the
 * module loads; the last one opens and closes a large one of its own.
 */
import { afterAll, expect, test } from 'vitest';
import { listadoAccesos } from '../../../src/shell/menu/menu.entradas.ts';
import { leerImagen } from '../dibujos/index.ts';
import { baseDemo } from './index.ts';
import { usuariosDemo } from './usuarios.ts';

/**
 * Sharing one database works because the tests only read from it; a test that writes would change
 * what the later ones see.
 */
const base = baseDemo(false);
afterAll(() => base.cerrar());

/** Codes that point to nothing. Each statement gives the records whose link is broken. */
test.each([
  [
    'zones of customers',
    `SELECT CODIGO_CLIENTE FROM CLNT_Ficha_Principal LEFT JOIN SIST_LISTA_1
       ON CODE = ZONA AND GROUP_CATEGORY = 'CZONE' AND CORP = EMPRESA WHERE CODE IS NULL`,
  ],
  [
    'salespeople of customers',
    `SELECT CODIGO_CLIENTE FROM CLNT_Ficha_Principal LEFT JOIN SIST_LISTA_1
       ON CODE = SALESMAN AND GROUP_CATEGORY = 'SELLm' AND CORP = EMPRESA WHERE CODE IS NULL`,
  ],
  [
    'cities of customers',
    `SELECT CODIGO_CLIENTE FROM CLNT_Ficha_Principal c LEFT JOIN SIST_LISTA_5 z ON GROUP_CATEGORY = 'CIUDA'
       AND CODE1_STRNG_10 = Codigo_pais AND CODE2_STRNG_10 = Codigo_estado AND CODE3_STRNG_25 = Codigo_ciudad
       AND z.CORP = EMPRESA WHERE z.CORP IS NULL`,
  ],
  [
    'price lists of customers',
    `SELECT CODIGO_CLIENTE FROM CLNT_Ficha_Principal WHERE PRICELIST NOT IN (SELECT LISTA FROM SRV_Precios)`,
  ],
  [
    'balances of customers',
    `SELECT CODIGO_CLIENTE FROM CLNT_Ficha_Principal c WHERE abs(balance - (SELECT total(q.BALANCE)
       FROM CLNT_Factura_Cuotas q WHERE q.CODIGO_CLIENTE_EMPRESA = c.CODIGO_CLIENTE_EMPRESA)) > 0.01`,
  ],
  [
    'stock of each product in each warehouse',
    `SELECT PRODUCT_ID, WARE_CODE FROM INVT_Ficha_Principal p JOIN INVT_Bodegas_Lista b ON p.corp = b.CORP
       LEFT JOIN INVT_Bodegas_Saldos s ON s.PRODUCT_ID_CORP = p.PRODUCT_ID_CORP
       AND s.WARE_CODE_CORP = b.WARE_CODE_CORP WHERE s.OH IS NULL`,
  ],
  [
    'groups and subgroups of products',
    `SELECT PRODUCT_ID FROM INVT_Ficha_Principal WHERE SUB_GROUP_CODE NOT IN
       (SELECT [SUB GROUP CODE] FROM INVT_Grupo_SubGrupo_Lista WHERE [GROUP CODE] = GROUP_CODE)`,
  ],
  [
    'default customers of branches',
    `SELECT CODE FROM SIST_Lista_3 l LEFT JOIN CLNT_Ficha_Principal ON CODIGO_CLIENTE = CodigoCliente
       AND EMPRESA = l.CORP WHERE CodigoCliente <> '' AND CODIGO_CLIENTE IS NULL`,
  ],
  [
    'departments of users',
    `SELECT USER_NAME FROM SIST_Usuario_Principal WHERE StartUpDept NOT IN (SELECT DEP_CODE FROM RSRV_Departments)`,
  ],
  [
    'categories and types of expenses',
    `SELECT Doc_id_Corp FROM MOVIL_RegistroGastos g LEFT JOIN SIST_Lista_7 t ON t.Grupo_Categoria = 'GASTP'
       AND t.codigo = Tipo_Gasto AND t.Codigo_Relacionado = Codigo_Categoria AND t.Empresa = g.Empresa
       WHERE t.codigo IS NULL`,
  ],
  [
    'budgets and reports of expenses, with the totals of the reports',
    `SELECT g.Codigo_Pres_Informe FROM MOVIL_RegistroGastos g LEFT JOIN Movil_presupuesto_Informe p
       ON p.Doc_id_Corp = g.Codigo_Pres_Informe AND p.empresa = g.Empresa AND p.CODIGO_USUARIO = g.CODIGO_USUARIO
       WHERE g.Codigo_Pres_Informe <> '' GROUP BY 1
       HAVING p.empresa IS NULL OR (Tipo_Pres_Inf = 'INF' AND abs(sum(Valor) - Valor_Presupuesto) > 0.001)`,
  ],
  [
    'products and customers of orders',
    `SELECT contrato_id FROM CLNT_Pedidos_Principal LEFT JOIN SRV_Pedidos_Lineas ON CONTRATO_NUM = contrato_id
       LEFT JOIN CLNT_Ficha_Principal ON CODIGO_CLIENTE_EMPRESA = CLIENT_ID_CORP
       WHERE CANTIDAD IS NULL OR ASIGNADO > CANTIDAD OR CODIGO_CLIENTE IS NULL`,
  ],
])('the demo company is whole: %s', (_, sql) => {
  // A statement selects the faulty records, so a healthy database returns no rows and a failure
  // prints the offending keys. Most of them use a LEFT JOIN and keep the rows whose other side is
  // null. Sums are compared with a small tolerance because adding decimals leaves tiny remainders,
  // and total gives 0 for a customer without instalments, where sum would give null.
  expect(base.filas(sql)).toEqual([]);
});

test('every picture can be drawn', () => {
  // DISTINCT draws a picture shared by several records only once.
  const imagenes = base.filas<{ Fotografia: string }>('SELECT DISTINCT Fotografia FROM SIST_Imagenes');
  // The result must begin the way a PNG in base64 does. The second argument of expect makes a
  // failure name the picture that could not be drawn.
  for (const { Fotografia } of imagenes) expect(leerImagen(Fotografia), Fotografia).toMatch(/^iVBORw0KGgo/);
});

test('users lack only rights that the app knows', () => {
  // The known codes come from the menu of the app itself, so renaming a right there makes this
  // test fail until the demo users follow.
  const conocidos = new Set(listadoAccesos.map(({ cod_acceso }) => cod_acceso));
  // A user without `negados` lacks nothing and adds no codes.
  const negados = usuariosDemo.flatMap((uno) => uno.negados ?? []);
  // Comparing the leftover codes with an empty list, instead of a yes or no, shows which ones are
  // unknown.
  expect(negados.filter((codigo) => !conocidos.has(codigo))).toEqual([]);
});

test('both companies of the large demo have sold something', () => {
  // Built here and not at the top, so that only this test pays for the large database.
  const grande = baseDemo(true);
  const ventas = grande.filas<{ empresa: string }>(
    'SELECT DISTINCT CORP empresa FROM CLNT_Pedidos_Principal ORDER BY CORP',
  );
  // Closed before the expectation, so a failing comparison does not leave it open. The rows have
  // already been read.
  grande.cerrar();
  // The ORDER BY of the statement makes this comparison independent of the order in which orders
  // were stored.
  expect(ventas.map(({ empresa }) => empresa)).toEqual(['01', '02']);
});
