/*
 * Tests the pricing and the intake of orders against a running server. The login gives the
 * session, and Val_Login then sets its company and branch, which the orders are checked and stored
 * with. The tests share one database, so they compare counts before and after instead of expecting
 * fixed ones.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { iniciarKiv3, type Kiv3 } from '../servidor.ts';

let kiv3: Kiv3;
let vSesion: string;

beforeAll(async () => {
  kiv3 = await iniciarKiv3();
  vSesion = (await pedir('login?vUserID=2&vUserNom=ricardo&vUserPass=VENTAS'))[0].c2;
  await pedir(`Val_Login?vSesion=${vSesion}&vEmpre_Cod=01&vSucur_Cod=001`);
});
afterAll(() => kiv3.cerrar());

async function pedir(ruta: string, body?: FormData) {
  const respuesta = await fetch(`${kiv3.direccion}/kivmovil/${ruta}`, {
    method: body ? 'POST' : 'GET',
    body,
  });
  const texto = await respuesta.text();
  // Some services answer with a bare sentence, so only what looks like JSON is parsed.
  return texto.startsWith('[') || texto.startsWith('{') ? JSON.parse(texto) : texto;
}

const linea = { id_prod: 'ABA0005', cant: 12, precio_unit: 10, cod_promo: '' };
/**
 * Twelve units earn two free ones, as the pricing test shows, so this line asks for exactly what
 * is allowed.
 */
const gratis = { ...linea, cant: 2, cod_promo: '5X1' };

const pedido = (cambios: string[] = [], lineas: object[] = [linea]) => {
  // Twelve fields in the order of camposPedido. The contact and the notes are already escaped: %E9
  // is é as a single Latin-1 byte, and %2B keeps the plus from being read as a blank.
  const datos = 'C0002|05/03/2026|09:05|V01|B01|08/03/2026|MN|Jos%E9%20%2F%20Co|a%2Bb|5|web|ninguno'.split(
    '|',
  );
  // An empty text leaves the field as it was, so a change can reach the fifth field without
  // touching the first four.
  for (const [n, valor] of cambios.entries()) if (valor) datos[n] = valor;
  return pedir(`movil_ped?vSesion=${vSesion}&vData=${datos.join('|')}&vData2=${JSON.stringify(lineas)}`);
};
const guardados = () => kiv3.filas('SELECT * FROM CLNT_Pedidos_Principal').length;

test('prices the lines for the customer, with free units, taxes and the discount of the document', async () => {
  const cuerpo = new FormData();
  const productos = [
    { codigo: 'ABA0005', cantidad: 12 },
    { codigo: 'BEB0001', cantidad: 2 },
  ];
  cuerpo.set('vSesion', vSesion);
  cuerpo.set(
    'vJSON',
    JSON.stringify({ corp: '01', cliente: 'C0002', lista: 1, moneda: 'MN', descuento: '10', productos }),
  );
  const [totales, promocion, refresco] = await pedir('WS_Pedido_Precios', cuerpo);
  expect(promocion).toMatchObject({ pr_cod: 'ABA0005', uni_gra: 2, prom_cod: '5X1-ABA0005', imp1: 'false' });
  expect(refresco).toMatchObject({ pr_cod: 'BEB0001', uni_gra: 0, prom_cod: '', imp1: 'true' });
  const [a, b] = [promocion.pr_preciofinal_con_dscto * 12, refresco.pr_preciofinal_con_dscto * 2];
  expect(totales.sub_tot_1).toBeCloseTo(a + b, 2);
  expect(totales.sub_tot_2).toBeCloseTo((a + b) * 0.9, 1);
  // Only the second product is taxed, so the 16% falls on its part alone, after the 10% discount.
  expect(totales.tot_impuesto).toBeCloseTo(b * 0.9 * 0.16, 1);
  expect(totales.tot_fin).toBeCloseTo(totales.sub_tot_2 + totales.tot_impuesto, 2);
});

test('numbers an order and stores it as it was typed', async () => {
  const [, { c2 }] = await pedido([], [linea, gratis]);
  const numero = Number(/^Numero de pedido = (\d+)$/.exec(c2)?.[1]);
  expect(kiv3.filas('SELECT * FROM CLNT_Pedidos_Principal WHERE contrato_id = ?', [numero])).toMatchObject([
    {
      client_id: 'C0002',
      Tipo_Doc_OC_PE_CT: 'PE',
      Nombre_solicitante: 'José / Co',
      Memo: 'a+b',
      ORIGIN: '001',
    },
  ]);
  expect(
    kiv3.filas('SELECT PRODUCT_ID, QUANTITY FROM CLNT_Pedidos_Detalle WHERE CONTRATO_NUM = ?', [numero]),
  ).toEqual([
    { PRODUCT_ID: 'ABA0005', QUANTITY: 12 },
    { PRODUCT_ID: 'ABA0005', QUANTITY: 2 },
  ]);
});

// Each case departs from a valid order in one respect, so the refusal has a single cause.
test.each<[string, string[], object[]]>([
  ['an unknown customer', ['X1'], [linea]],
  ['a customer blocked for orders', ['C0017'], [linea]],
  ['an unknown warehouse', ['', '', '', '', 'B99'], [linea]],
  ['an order without lines', [], []],
  ['a line without quantity', [], [{ ...linea, cant: 0 }]],
  ['more free units than the promotion gives', [], [linea, { ...gratis, cant: 3 }]],
])('refuses %s and stores nothing', async (_, cambios, lineas) => {
  const antes = guardados();
  expect((await pedido(cambios, lineas))[0].c2).toMatch(/^Error: /);
  expect(guardados()).toBe(antes);
});
