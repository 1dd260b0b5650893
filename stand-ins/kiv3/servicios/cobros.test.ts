/*
 * Sends collections to a running server over HTTP and checks the answers against its database. The
 * tests share one server and one session, and their order matters: the first leaves the queue's
 * delay at 0, which the refusals after it rely on, and the last turns on the older behaviour
 * without turning it off again.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { iniciarKiv3, type Kiv3 } from '../servidor.ts';

let kiv3: Kiv3;
let vSesion: string;

beforeAll(async () => {
  kiv3 = await iniciarKiv3();
  // The token is in `c2` of the first row. The call after it sets company and branch in that
  // session.
  vSesion = (await pedir('login?vUserID=3&vUserNom=joaquin&vUserPass=COBROS'))[0].c2;
  await fetch(`${kiv3.direccion}/kivmovil/Val_Login?vSesion=${vSesion}&vEmpre_Cod=01&vSucur_Cod=001`);
});
afterAll(() => kiv3.cerrar());

const pedir = async (ruta: string) => (await fetch(`${kiv3.direccion}/kivmovil/${ruta}`)).json();

interface Deuda {
  ref: string;
  cuota: number;
  cliente: number;
}

/**
 * Takes an instalment above 100, so that the default collection of 100.00 fits into it.
 */
const debe = () =>
  kiv3.filas<Deuda>(
    `SELECT NumeroEnTextoFactura ref, q.BALANCE cuota, c.balance cliente FROM CLNT_Factura_Cuotas q
     JOIN CLNT_Ficha_Principal c USING (CODIGO_CLIENTE_EMPRESA) WHERE CODIGO_CLIENTE = 'C0002' AND q.BALANCE > 100`,
  )[0] as Deuda;

async function cobrar({ valor = '100.00', cant = 100, subtipo = 'EFE', ref = debe().ref } = {}) {
  // The fields count by their place, so the empty ones must stay. %E9 is é as a single byte, not
  // UTF-8, and %2B is a plus sign; the first test expects them back as 'José' and 'a+b'.
  const datos = `C0002|05/03/2026|MN|EF|${subtipo}|Jos%E9|||web|a%2Bb|${valor}|001|K01|`;
  const facturas = JSON.stringify([{ ref, cant, cuota: 1, tipo_doc: 'FACT', suc: '001' }]);
  const detalle = JSON.stringify({ num_ck: '', fecha: '05/03/2026' });
  const [primera, segunda] = await pedir(
    `movil_cob?vSesion=${vSesion}&vData=${datos}&vData2=${facturas}&vData3=${detalle}`,
  );
  return [primera.c2, segunda.c2] as [string, string];
}
const consultar = async (cola: string) =>
  (await pedir(`movil_cob_consul?vSesion=${vSesion}&vLong1=${cola}`)).Resul1 as string;

test('a collection waits in the queue, gets its number and lowers what is owed, once', async () => {
  const antes = debe();
  // The delay keeps the collection waiting long enough for the next query to find it unprocessed;
  // setting it to 0 then lets the polling succeed.
  kiv3.ejecutar('UPDATE SRV_Cobros_Ajustes SET DEMORA = 200');
  const [respuesta, cola] = await cobrar();
  expect(respuesta).toBe('OK: creado registro en SIST_API');
  expect(await consultar(cola)).toBe('Error: API todavia no se ha procesado. ');
  kiv3.ejecutar('UPDATE SRV_Cobros_Ajustes SET DEMORA = 0');
  await expect.poll(() => consultar(cola)).toMatch(/^OK:.*Numero de Cobro : .{28}\d+$/);
  // Asks again after the success: a second booking would lower the balances by 200 and fail the
  // checks below.
  await consultar(cola);
  expect(debe().cuota).toBeCloseTo(antes.cuota - 100, 2);
  expect(debe().cliente).toBeCloseTo(antes.cliente - 100, 2);
  expect(kiv3.filas('SELECT NOMBRE, NOTAS, COBRADOR FROM SRV_Cobros')).toEqual([
    { NOMBRE: 'José', NOTAS: 'a+b', COBRADOR: 'K01' },
  ]);
});

// Each case changes one thing of a valid collection; the first spreads 101 over an invoice when
// 100.00 was collected.
test.each([
  ['more than was collected', { cant: 101 }],
  ['an invoice of somebody else', { ref: 'A-1' }],
  ['more than is owed', { valor: '99999999.00', cant: 99_999_999 }],
  ['a kind of payment that the form has not', { subtipo: 'CKL' }],
])('refuses %s and takes nothing off', async (_, cambios) => {
  const antes = debe();
  const [, cola] = await cobrar(cambios);
  // The lookahead rules out 'Error: API todavia…', the answer while waiting, so only a real
  // refusal passes.
  expect(await consultar(cola)).toMatch(/^Error: (?!API)/);
  expect(debe()).toEqual(antes);
});

// The second row then holds the result itself in place of a queue number.
test('an older server numbers a collection at once', async () => {
  kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'true'`);
  expect((await cobrar())[1]).toMatch(/Numero de Cobro : .{28}\d+$/);
});
