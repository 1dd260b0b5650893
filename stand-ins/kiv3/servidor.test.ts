/*
 * Tests the KIV3 server from outside, by real HTTP requests, next to a separate second server.
 * Both start once and are shared by all tests, as are the session opened at the start and the
 * database, so what one test writes is still there for the next. Tests that need a failure push it
 * onto `kiv3.averias`, and the list is emptied after each test. Some checks go past HTTP and look
 * at the sessions or the tables directly.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { iniciarYek } from '../yek/servidor.ts';
import type { Averia } from './motor/http.ts';
import type { ServidorDatos } from './motor/servidor.ts';
import { iniciarKiv3, type Kiv3 } from './servidor.ts';

let yek: ServidorDatos;
let kiv3: Kiv3;
let vSesion: string;

beforeAll(async () => {
  yek = await iniciarYek();
  // The second server has to be running already, because its address is written into user profiles
  // while this one starts.
  kiv3 = await iniciarKiv3({ yek: yek.direccion });
  vSesion = (await entrar(1, 'demo', 'DEMO'))[0].c2;
});
afterEach(() => {
  // Empties the list in place, so that a failure which a broken test never used up can't hit the
  // next one.
  kiv3.averias.length = 0;
});
afterAll(() => Promise.all([kiv3.cerrar(), yek.cerrar()]));

/**
 * Sends all values in the query string, to the KIV3 server unless another one is given.
 */
const pedir = (ruta: string, valores: Record<string, string> = {}, servidor: { direccion: string } = kiv3) =>
  fetch(`${servidor.direccion}/${ruta}?${new URLSearchParams(valores)}`);
const pedirFilas = async (...datos: Parameters<typeof pedir>) => (await pedir(...datos)).json();
/**
 * With the default product the session comes in c2 of the first row; the labels product further
 * down gets it in c1.
 */
const entrar = (vUserID: number, vUserNom: string, vUserPass: string, vTipoProd = 'MOV FULL') =>
  pedirFilas('kivmovil/login', { vUserID: String(vUserID), vUserNom, vUserPass, vTipoProd });
/**
 * The answer names its columns c1, c2 and so on, in the order in which the statement selects them.
 */
const sentencia = (vSQL: string) => pedirFilas('kivmovil/', { vSesion, vSQL });

test('lets in who may, with the companies of that user', async () => {
  const filas = await entrar(2, 'RICARDO', 'VENTAS');
  expect(filas[1]).toEqual({ c1: 2, c2: 'Ricardo Mendoza Luna' });
  expect(filas[4].c2).toBe('V01,true,0,MON1=MN,MON2=US,0,Pesos,Dólares,');
  // Companies begin at the eighth row, after seven rows about the user and the settings.
  expect(filas.slice(7)).toEqual([{ c1: '01', c2: 'Distribuidora La Ceiba, S.A. de C.V.' }]);

  const [etiquetas] = await entrar(0, 'demo', 'DEMO', ' MOV LABELS');
  expect(kiv3.sesiones.has(etiquetas.c1)).toBe(true);
});

// In the second case name and password are right, as the start of the session shows, but the code
// belongs to RICARDO: all three must fit together.
test.each([
  ['a wrong password', 1, 'demo', 'OTRA'],
  ["another user's code", 2, 'demo', 'DEMO'],
  ['a revoked user', 8, 'elena', 'REVOCADA'],
])('refuses %s', async (_, codigo, usuario, clave) => {
  expect(await entrar(codigo, usuario, clave)).toEqual([{ c1: -1, c2: expect.any(String) }]);
});

// Covers a bare statement, a named service and the route of the second server, which must all
// refuse with the same row.
test('answers nobody whose session it does not know', async () => {
  const error = [{ ERR: 'Sesion no valida' }];
  for (const ruta of ['kivmovil/', 'kivmovil/cht_getsinleer', 'wsql/'])
    expect(await pedirFilas(ruta, { vSesion: 'otra', vSQL: 'SELECT 1 INTO :alGen1' })).toEqual(error);
});

test('tells of a statement that it cannot run, in the answer and on the console', async () => {
  // Silences the expected message and records it for the checks below.
  const consola = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await sentencia('SELECT NOMBRE FROM SIST_LISTA_5 INTO :atGen1')).toEqual([
    { ERR: expect.stringMatching('NOMBRE') },
  ]);
  expect(consola).toHaveBeenCalledWith(expect.stringContaining('SELECT NOMBRE'));
  // The session opens the server to whoever has it, so it mustn't show up in the log along with
  // the statement.
  expect(consola).not.toHaveBeenCalledWith(expect.stringContaining(vSesion));
  consola.mockRestore();
});

test('takes a statement as a form, because pictures are too long for an address', async () => {
  const body = new FormData();
  // Seven characters 400,000 times make 2.8 million. The + and / have to come back unchanged,
  // though + would turn into a space if the text were read as a URL-encoded value.
  const foto = 'iVBOR+/'.repeat(400_000);
  body.set('vSesion', vSesion);
  body.set('vSQL', `INSERT INTO SIST_Imagenes (Referencia, Fotografia) VALUES ('G1-01', '${foto}')`);
  const respuesta = await fetch(`${kiv3.direccion}/kivmovil/`, { method: 'POST', body });
  expect(await respuesta.json()).toEqual([{ c1: 'OK' }]);
  const consulta = `SELECT Fotografia FROM SIST_Imagenes WHERE Referencia = 'G1-01' INTO :apGen1`;
  expect(await sentencia(consulta)).toEqual([{ c1: foto }]);
});

test('works as its own second server, whose answers end with a row without data', async () => {
  const vSQL =
    'SELECT ID_CASO, Fecha_Solicitud, Cierre_Fecha FROM CRM_CASOS WHERE ID_CASO = 2041 INTO :alGen1,:adGen1,:adGen2';
  // The first row is the case, with a date of zeros where it has no closing date. What remains
  // must be exactly one row without c1, so readers can't count every row as a record.
  const [fila, ...resto] = await pedirFilas('wsql/', { vSesion, vSQL });
  expect(fila).toEqual({
    c1: 2041,
    c2: expect.stringMatching(/^\d{4}-\d\d-\d\dT00:00:00/),
    c3: '0000-00-00T00:00:00.000Z',
  });
  expect(resto).toHaveLength(1);
  expect(resto[0]).not.toHaveProperty('c1');
});

test('sends one user to the separate second server, where the password of the profile opens', async () => {
  const [{ c1 }] = await sentencia(
    `SELECT CRM_Acceso FROM SIST_Usuario_Principal WHERE USER_NAME = 'tomas' INTO :atGen1`,
  );
  // The profile holds user, password and address in its first three pieces between semicolons; the
  // rest is ignored here.
  const [v_user, v_pass, direccion] = c1.split(';');
  const [ingreso] = await pedirFilas('portalv2/login', { v_user, v_pass }, { direccion });
  // Looking in the sessions of `yek` proves that the separate server answered, since the KIV3
  // server knows the same login route.
  expect(yek.sesiones.has(ingreso.id)).toBe(true);
});

test('stores a position once, however often its batch comes', async () => {
  const posicion = {
    id: 'p1',
    fecha: '2024-05-01T15:00:00Z',
    latitud: 20.6,
    longitud: -103.3,
    altitud: 1500,
  };
  const medida = { velocidad: 4, rumbo: 90, bateria: 71, enCarga: true };
  const extras = { emp_id: '01', device_id: 'equipo', user_id: '2', cod_rel: 'Equipo de Ricardo' };
  const body = JSON.stringify([{ ...posicion, ...medida, ...extras }]);
  // Sends the identical batch twice; a second row in the result would mean that the repeated id
  // was stored again. The result also shows conversions: user_id '2' comes back as a number and
  // enCarga as the text 'true'.
  for (const _ of ['first', 'again'])
    await fetch(`${kiv3.direccion}/kivmovil/movil_act?vSesion=${vSesion}`, { method: 'POST', body });
  expect(
    await sentencia(`SELECT codigo_usuario, Latitud, EnCarga, codigo_secundario FROM MOVIL_Actividades
      WHERE codigo_dispositivo = 'equipo' INTO :alGen1,:arGen1,:abGen1,:atGen1`),
  ).toEqual([{ c1: 2, c2: 20.6, c3: 'true', c4: 'Equipo de Ricardo' }]);
});

const anotar = `UPDATE SIST_Parametros_1 SET GS1_Empresa = 'x' WHERE CORP = '01'`;
/**
 * Reads the table directly, so a failure ordered for requests can't distort the check.
 */
const anotado = () => kiv3.filas(`SELECT 1 FROM SIST_Parametros_1 WHERE GS1_Empresa = 'x'`).length === 1;

// The last column tells whether the update took effect. Only 'silencio' carries it out and then
// says nothing, so a client without an answer can't conclude that nothing happened.
test.each<[Averia['falla'], esperado: unknown, hecho: boolean]>([
  ['rechazo', [{ ERR: expect.any(String) }], false],
  ['error 500', 500, false],
  ['404', 404, false],
  ['corte', 'sin respuesta', false],
  ['silencio', 'sin respuesta', true],
])('fails as ordered: %s', async (falla, esperado, hecho) => {
  // Clears the mark, because each case ends with an update that succeeds and sets it.
  kiv3.ejecutar(`UPDATE SIST_Parametros_1 SET GS1_Empresa = ''`);
  // One time only, so that the same statement goes through when it is sent again at the end.
  kiv3.averias.push({ en: /GS1_Empresa/, falla, veces: 1 });
  const solicitud = fetch(`${kiv3.direccion}/kivmovil/?${new URLSearchParams({ vSesion, vSQL: anotar })}`, {
    signal: AbortSignal.timeout(700),
  });
  const resultado = await solicitud.then(
    (respuesta) => (respuesta.ok ? respuesta.json() : respuesta.status),
    () => 'sin respuesta',
  );
  expect(resultado).toEqual(esperado);
  expect(anotado()).toBe(hecho);
  expect((await sentencia(anotar))[0].c1).toBe('OK');
});

test('delays one service and answers what a test wants, while the others go on', async () => {
  kiv3.averias.push({ en: 'kiv_ver', espera: 300, respuesta: 'OK' });
  const llegadas: string[] = [];
  // The login carries no credentials and gets an error, but at once. It must arrive before the 300
  // ms of kiv_ver are over, though it was asked for second.
  await Promise.all(
    ['kivmovil/kiv_ver', 'portalv2/login'].map(async (ruta) =>
      llegadas.push(await (await pedir(ruta)).text()),
    ),
  );
  expect(llegadas).toEqual([expect.stringContaining('Error'), 'OK']);
});

test('survives a request that it cannot read', async () => {
  const consola = vi.spyOn(console, 'error').mockImplementation(() => {});
  // The session is part of the address here, so logging the failed request whole would reveal it.
  const lugar = `${kiv3.direccion}/kivmovil/movil_act?vSesion=${vSesion}`;
  expect((await fetch(lugar, { method: 'POST', body: 'nada' })).status).toBe(500);
  expect(consola).not.toHaveBeenCalledWith(expect.stringContaining(vSesion));
  consola.mockRestore();
  // One broken body mustn't stop the server for the requests that follow.
  expect((await pedir('kivmovil/kiv_ver')).status).toBe(200);
});
