import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { ServidorDatos } from '../../stand-ins/kiv3/motor/servidor.ts';
import { iniciarYek } from '../../stand-ins/yek/servidor.ts';
import { usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';
import { tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
let yek: ServidorDatos;

beforeAll(async () => {
  yek = await iniciarYek();
});
afterEach(() => {
  app.kiv3.averias.length = 0;
  yek.averias.length = 0;
});
afterAll(() => yek.cerrar());

const filas = (pagina: Page) => pagina.locator('.tanda > *');

async function listarTodos(pagina: Page): Promise<void> {
  await tocar(pagina, 'Listar todos');
  await filas(pagina).first().waitFor();
}

async function buscar(pagina: Page, texto: string): Promise<void> {
  await pagina.getByRole('searchbox').fill(texto);
  await pagina.keyboard.press('Enter');
}

const comentario = (pagina: Page) => pagina.getByRole('textbox', { name: /^Comentario/ });

/** The value beside a label in the view in sight. */
const valor = (pagina: Page, etiqueta: string) =>
  pagina.locator('.dato:visible', { has: pagina.getByText(etiqueta, { exact: true }) }).locator('dd');

async function elegirArchivo(pagina: Page, name: string, buffer: Buffer): Promise<void> {
  const eleccion = pagina.waitForEvent('filechooser');
  await tocar(pagina, 'Elegir archivo');
  await (await eleccion).setFiles({ name, mimeType: 'application/pdf', buffer });
}

/** The bytes of the only copy that lies on the device. */
const copia = (pagina: Page) =>
  pagina.evaluate(async () => {
    const { disco } = window.aparato;
    const rutas = await disco.todas();
    const archivo = await disco.leer(rutas[0] ?? '');
    return { rutas, bytes: [...new Uint8Array((await archivo?.arrayBuffer()) ?? new ArrayBuffer())] };
  });

test('a list of everything keeps to company, status and owner; a search only to what the user may see', async () => {
  const { kiv3 } = app;
  kiv3.ejecutar(`UPDATE CRM_OPORTUNIDADES SET ID_Empresa = '02' WHERE id_oportunidad = 'OP0002'`);
  kiv3.ejecutar(
    `UPDATE CRM_OPORTUNIDADES SET User_Asig = 99, User_Super = 99, User_Ger = 99 WHERE id_oportunidad = 'OP0003'`,
  );
  const ids = (condicion: string) =>
    kiv3
      .filas<{ id: string }>(
        `SELECT id_oportunidad id FROM CRM_OPORTUNIDADES JOIN CRM_PROSPECTOS USING (id_prospecto)
         WHERE CRM_OPORTUNIDADES.ID_Empresa = '01' AND CRM_OPORTUNIDADES.User_Ger = 1
           AND CRM_OPORTUNIDADES.maduracion = 'false' AND CRM_PROSPECTOS.Nombre NOT LIKE '*Prueba%' AND ${condicion}`,
      )
      .map(({ id }) => id)
      .sort();
  const pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  const vistos = async () =>
    (await filas(pagina).allInnerTexts()).map((texto) => /OP\d+/.exec(texto)?.[0]).sort();
  await listarTodos(pagina);
  expect(await filas(pagina).first().innerText()).toBe('3 Hermanos Abarrotes');
  await tocar(pagina, 'Vistas');
  await expect.poll(vistos).toEqual(ids('CRM_OPORTUNIDADES.estatus = 2'));
  await tocar(pagina, 'Cerradas');
  await pagina.getByText('Mis Registros').tap();
  await listarTodos(pagina);
  await expect.poll(vistos).toEqual(ids('CRM_OPORTUNIDADES.estatus = 1 AND CRM_OPORTUNIDADES.User_Asig = 1'));

  await buscar(pagina, 'op000');
  await pagina.getByText('OP0002').waitFor();
  expect(await pagina.getByText('OP0001').count()).toBe(1);
  expect(await pagina.getByText('OP0003').count()).toBe(0);
});

test('a comment is kept until the server has it, and then stands with the record', async () => {
  app.kiv3.ejecutar(`UPDATE CRM_Oportunidades_Comenta SET asunto = 'Error: no contesta'`);
  const pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  await buscar(pagina, 'OP0005');
  const tarde = await Promise.all([/OPOR-/, /Oportunidades_Comenta/].map((una) => retener(pagina, una)));
  await pagina.clock.install();
  await filas(pagina).first().tap();
  // The other look-ups don't wait that long.
  for (const persona of ['Usuario Asignado', 'Gerente'])
    await expect.poll(() => valor(pagina, persona).innerText()).not.toBe('—');
  await pagina.clock.fastForward(20_000);
  await Promise.all(tarde.map((responder) => responder()));
  await expect
    .poll(() => valor(pagina, 'Ciclo Oportunidad').innerText())
    .toMatch(/Contacto|Propuesta|Negociación/);
  expect(await valor(pagina, 'Gerente').innerText()).toBe('Mariana Robles Ibarra');

  await pagina.getByRole('tab', { name: 'Comentarios' }).tap();
  await tocar(pagina, 'Nuevo comentario');
  await pagina.getByLabel('Asunto').fill("O'Neil & 100%");
  await comentario(pagina).fill('Llamó #2 + correo');
  app.kiv3.averias.push({ en: /INSERT INTO/, falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  expect(await pagina.getByLabel('Asunto').inputValue()).toBe("O'Neil & 100%");
  // The server stores it, but its answer gets lost.
  app.kiv3.averias.push({ en: /INSERT INTO/, falla: 'a medias', veces: 1 });
  await pagina.getByRole('button', { name: 'Guardar' }).dblclick();
  // It stands last, and whoever wrote it sees it without looking for it.
  const nuevo = pagina.getByRole('tabpanel', { name: 'Comentarios' }).getByText('Llamó #2 + correo');
  await expect
    .poll(() => nuevo.evaluate((uno) => uno.getBoundingClientRect().bottom < window.innerHeight))
    .toBe(true);
  const guardados = app.kiv3.filas(
    `SELECT usuario, asunto FROM CRM_Oportunidades_Comenta WHERE observacion = 'Llamó #2 + correo'`,
  );
  expect(guardados).toEqual([{ usuario: 1, asunto: "O'Neil & 100%" }]);
});

test('the same words written later are another comment, also when nobody heard of the first one', async () => {
  const pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  await buscar(pagina, 'OP0005');
  await filas(pagina).first().tap();
  const comentar = async () => {
    await pagina.getByRole('tab', { name: 'Comentarios' }).tap();
    await tocar(pagina, 'Nuevo comentario');
    await comentario(pagina).fill('No contesta');
  };
  await comentar();
  app.kiv3.averias.push({ en: /CRM_Oportunidades_Comenta/, falla: 'a medias' });
  await tocar(pagina, 'Guardar');
  await pagina.getByText('No se pudo comprobar').waitFor();
  app.kiv3.averias.length = 0;
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Salir');
  await comentar();
  await tocar(pagina, 'Guardar');
  await pagina.getByText('ya tiene uno igual').waitFor();
  await tocar(pagina, 'Guardar otro');
  await comentario(pagina).waitFor({ state: 'hidden' });
  expect(
    app.kiv3.filas(`SELECT 1 FROM CRM_Oportunidades_Comenta WHERE observacion = 'No contesta'`),
  ).toHaveLength(2);
});

test('a comment whose answer is lost is found although the server breaks its lines anew, and is no other of that minute', async () => {
  app.kiv3.ejecutar(`CREATE TRIGGER propia AFTER INSERT ON CRM_Oportunidades_Comenta
    BEGIN UPDATE CRM_Oportunidades_Comenta SET observacion = replace(observacion, ' ', char(13, 10)) WHERE rowid = new.rowid; END`);
  const pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  await buscar(pagina, 'OP0005');
  await filas(pagina).first().tap();
  const comentar = async (texto: string) => {
    await pagina.getByRole('tab', { name: 'Comentarios' }).tap();
    await tocar(pagina, 'Nuevo comentario');
    await comentario(pagina).fill(texto);
    await tocar(pagina, 'Guardar');
  };
  app.kiv3.averias.push({ en: /INSERT INTO/, falla: 'sin respuesta', veces: 1 });
  await comentar('Pide rebaja');
  await comentario(pagina).waitFor({ state: 'hidden' });
  app.kiv3.averias.push({ en: /INSERT INTO/, falla: 'corte', veces: 1 });
  await comentar('Ya firmó');
  await pagina.getByText('hasta ahora no tiene').waitFor();
  app.kiv3.ejecutar('DROP TRIGGER propia');
  const altas = app.kiv3.peticiones
    .map(({ valores }) => valores.get('vSQL') ?? '')
    .filter((una) => /^INSERT INTO CRM_\w+_Comenta/.test(una));
  expect(altas.filter((una) => !/, '\d\d:\d\d'\)$/.test(una))).toEqual([]);
});

test('what was typed when the session ended waits for its record', async () => {
  const pagina = await app.abrir('yek_prospectos', { usuario: 'demo' });
  async function comentar(registro: string): Promise<void> {
    await buscar(pagina, registro);
    await filas(pagina).first().tap();
    await pagina.getByRole('tab', { name: 'Comentarios' }).tap();
    await tocar(pagina, 'Nuevo comentario');
  }
  await comentar('Marina');
  await comentario(pagina).fill('Piden muestras');
  // The server stores it, but its answer gets lost, and the session with it.
  app.kiv3.averias.push(
    { en: /INSERT INTO/, falla: 'a medias', veces: 1 },
    { en: /SELECT.*Prospectos_Comenta/s, respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 },
  );
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index/);
  await entrar(pagina);
  await pagina.goto(pagina.url().replace('inicio', 'yek_prospectos'));
  await tocar(pagina, 'Entendido');
  await comentar('Aurora');
  expect(await comentario(pagina).inputValue()).toBe('');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Salir');
  // The form has such a button too, and is still there for a moment.
  await pagina.locator('#modclidetal').getByRole('button', { name: 'Volver' }).tap();
  await comentar('Marina');
  await expect.poll(() => comentario(pagina).inputValue()).toBe('Piden muestras');
  await tocar(pagina, 'Guardar');
  await comentario(pagina).waitFor({ state: 'hidden' });
  expect(
    app.kiv3.filas(`SELECT asunto FROM CRM_Prospectos_Comenta WHERE observacion = 'Piden muestras'`),
  ).toHaveLength(1);
});

test('a file goes to the record and comes back byte for byte; the next one begins with its entries', async () => {
  const pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  await buscar(pagina, 'OP0004');
  await filas(pagina).first().tap();
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await pagina.getByText('Sin registros').waitFor();
  await tocar(pagina, 'Agregar archivo');
  await tocar(pagina, 'Guardar');
  await pagina.getByText('Falta').first().waitFor();

  const bytes = Array.from({ length: 3000 }, (_, n) => (n * 7) % 256);
  await elegirArchivo(pagina, 'Oferta #1 ¿50%?.PDF', Buffer.from(bytes));
  await comentario(pagina).fill('Firmada');
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await pagina.locator('#modclidetal').getByText('2.93 Kb').waitFor();
  await tocar(pagina, 'Descargar');
  await pagina.getByRole('button', { name: 'Abrir' }).waitFor();
  expect(await pagina.locator('#modclidetal').getByText('false').count()).toBe(0);
  expect(await copia(pagina)).toEqual({ rutas: [expect.stringMatching(/oportunidades\/\d+\.pdf$/)], bytes });

  // Those of another record don't.
  const volver = pagina.locator('#modclidetal').getByRole('button', { name: 'Volver' });
  const abrirArchivo = async (registro: string) => {
    await volver.tap();
    await buscar(pagina, registro);
    await filas(pagina).first().tap();
    await pagina.getByRole('tab', { name: 'Documentos' }).tap();
    await tocar(pagina, 'Agregar archivo');
  };
  await abrirArchivo('OP0005');
  expect(await comentario(pagina).inputValue()).toBe('');
  await pagina.locator('#modscandoc').getByRole('button', { name: 'Volver' }).tap();
  await abrirArchivo('OP0004');
  expect(await comentario(pagina).inputValue()).toBe('Firmada');
  await comentario(pagina).fill('Firmada y sellada');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Seguir aquí');
  // The server has what was entered for the file before.
  await comentario(pagina).fill('Firmada');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Agregar archivo');
  await pagina.getByRole('button', { name: 'Elegir archivo' }).waitFor();
  await comentario(pagina).fill('Equivocada');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Descartar');
  await tocar(pagina, 'Agregar archivo');
  expect(await comentario(pagina).inputValue()).toBe('');
});

test('a separate second server has its own users, companies and tables', async () => {
  app.kiv3.ejecutar('UPDATE SIST_Usuario_Principal SET CRM_Acceso = ? WHERE CODIGO_USUARIO = 5', [
    `tomas;externo;${yek.direccion};;;http://;`,
  ]);
  const pagina = await app.abrir('yek_prospectos', { usuario: 'tomas' });
  await listarTodos(pagina);
  // "3 Hermanos Abarrotes" would be the first, but has bought already.
  expect(await filas(pagina).first().innerText()).toBe('Cadena Súper Familia');
  await filas(pagina).getByText('Cadena Súper Familia').tap();
  await expect.poll(() => valor(pagina, 'Gerente').innerText()).toBe('Tomás Villaseñor Ortega');
  await expect.poll(() => valor(pagina, 'Tipo prospecto').innerText()).toBe('Empresa');
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await tocar(pagina, 'Agregar archivo');
  await tocar(pagina, 'Tomar foto');
  await tocar(pagina, 'Tomar fotografía');
  const foto = await pagina.evaluate(() => {
    const hoja = document.createElement('canvas');
    hoja.getContext('2d')?.fillRect(10, 10, 50, 50);
    const texto = hoja.toDataURL('image/png').replace(/^.*,/, '');
    window.aparato.fotografiar(texto);
    return texto;
  });
  await pagina.getByAltText('IMG.jpg').waitFor();
  await comentario(pagina).fill('Fachada');
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await pagina.getByText('IMG.jpg.png').waitFor();
  await pagina
    .locator('article', { hasText: 'IMG.jpg.png' })
    .getByRole('button', { name: 'Descargar' })
    .tap();
  await pagina.getByRole('button', { name: 'Abrir' }).waitFor();
  expect(Buffer.from((await copia(pagina)).bytes).toString('base64')).toBe(foto);

  // Without the list of companies those of others would show.
  await tocar(pagina, 'Volver');
  await pagina.evaluate(() => localStorage.removeItem('lista_emp_suc_yek'));
  const antes = yek.peticiones.length;
  await tocar(pagina, 'Listar todos');
  await pagina.getByText('No se pudo saber qué empresas puedes ver').waitFor();
  expect(yek.peticiones.length).toBe(antes);
});
