import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { dice, escanear, tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const valor = (pagina: Page, campo: string) => pagina.locator(`#activos_detalles_${campo}`);

const activo = (codigo: string) =>
  app.kiv3.filas(
    `SELECT * FROM ACTV_Ficha_Principal WHERE CODIGO_ACTIVO = ? AND MODIFICACION_TEMPORAL = 'false'`,
    [codigo],
  )[0] as Record<string, unknown>;

async function fotografiar(pagina: Page): Promise<string> {
  const foto = await pagina.evaluate(() => {
    const hoja = document.createElement('canvas');
    hoja.getContext('2d')?.fillRect(10, 10, 50, 50);
    return hoja.toDataURL('image/jpeg').replace(/^.*,/, '');
  });
  await tocar(pagina, 'Nueva foto');
  await tocar(pagina, 'Capturar imagen');
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
  await pagina.locator('.foto-editable.pendiente img').waitFor();
  return foto;
}

/** Opens an asset's form, as its user does who holds its sticker before the reader. */
async function editar(codigo: string): Promise<Page> {
  const pagina = await app.abrir('activosfijosproceso', { usuario: 'demo', aparato: { forma: 'terminal' } });
  await escanear(pagina, String(activo(codigo).codigo_barra));
  await tocar(pagina, 'Editar');
  await pagina.getByLabel('Sucursal').and(pagina.locator(':enabled')).waitFor();
  return pagina;
}

test('a sticker opens its asset, with what its codes stand for, its parts and who had it', async () => {
  const pagina = await app.abrir('activos', { usuario: 'demo', aparato: { forma: 'terminal' } });
  await escanear(pagina, 'AF01000001');
  await expect.poll(() => valor(pagina, 'dep').textContent()).toBe('Logística');
  expect(await valor(pagina, 'suc').textContent()).toBe('Guadalajara Matriz');
  expect(await valor(pagina, 'respon').textContent()).toBe('Héctor Salinas');
  await pagina.locator('#activos_detalles_imagen img').waitFor();
  expect(await pagina.getByRole('button', { name: 'Editar' }).count()).toBe(0);
  await pagina.getByRole('tab', { name: 'Componentes' }).tap();
  await dice(pagina, 'Cargador');
  await pagina.getByRole('tab', { name: 'Responsables' }).tap();
  await dice(pagina, / 09:30:00$/);

  // The next sticker leads on, and from one that nobody knows back to the list.
  await escanear(pagina, 'AF01000002');
  await expect.poll(() => valor(pagina, 'codigo').textContent()).toBe('A0002');
  await escanear(pagina, 'AF-NADIE');
  await pagina.locator('#activos_lista').getByText('Sin registros').waitFor();

  // One asset that was looked for by its name is only listed, and one without codes says so.
  await pagina.getByPlaceholder('Buscar activos...').fill('3 básculas');
  await pagina.keyboard.press('Enter');
  const ficha = pagina.locator('.ficha', { hasText: 'A0010' });
  await ficha.waitFor();
  expect(await pagina.locator('#activos_detalles').isVisible()).toBe(false);
  await ficha.tap();
  await expect.poll(() => valor(pagina, 'grupo').textContent()).toBe('Ninguno');
  expect(await valor(pagina, 'suc').textContent()).toBe('—');
  await pagina.locator('#activos_detalles_imagen').waitFor({ state: 'hidden' });
});

test('only what was changed is stored, and what the server refuses stays in the form', async () => {
  const pagina = await editar('A0002');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Nada que actualizar');
  await tocar(pagina, 'Ok');

  await pagina.getByLabel('Color').fill("Rojo 'vino' 50 % & más");
  await pagina.getByLabel('Marca').fill('Otra');
  await pagina.getByLabel('Marca').fill('Andina');
  await pagina.getByLabel('Grupo').selectOption('Ninguno');
  await escanear(pagina, 'AF-NUEVO');
  await dice(pagina, '¿Desea reemplazar el código de barras?');
  await tocar(pagina, 'Aceptar');
  await pagina.getByLabel('Estatus Uso').tap();
  const foto = await fotografiar(pagina);

  app.kiv3.averias.push({ en: /^UPDATE ACTV/, respuesta: [{ c1: 'Registro en uso' }], veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Registro en uso');
  await tocar(pagina, 'Ok');
  expect(activo('A0002')).toMatchObject({ color: 'Naranja', codigo_grupo_activo: 'MAQ' });

  // A colleague's change of another field isn't undone.
  app.kiv3.ejecutar(`UPDATE ACTV_Ficha_Principal SET Marca = 'Nueva' WHERE CODIGO_ACTIVO = 'A0002'`);
  // A server that fails says nothing, as one that takes a photo may.
  await pagina.route(
    '**/kivmovil/',
    (ruta) => ruta.fulfill({ status: 500, headers: { 'Access-Control-Allow-Origin': '*' } }),
    { times: 1 },
  );
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'El servidor no guardó la foto');
  await tocar(pagina, 'Ok');
  expect(activo('A0002')).toMatchObject({
    color: "Rojo 'vino' 50 % & más",
    Marca: 'Nueva',
    codigo_barra: 'AF-NUEVO',
    codigo_grupo_activo: '',
    codigo_no_uso: 'false',
    Fotografia: expect.stringMatching(/^dibujo/),
  });

  await tocar(pagina, 'Guardar');
  await expect.poll(() => valor(pagina, 'marca').textContent()).toBe('Nueva');
  expect(await valor(pagina, 'estatus').textContent()).toBe('No');
  expect(activo('A0002').Fotografia).toBe(foto);
  // Until then the record below may still meet the fault that is meant for the form.
  await expect.poll(() => valor(pagina, 'dep').textContent()).toBe('Logística');

  // Some servers take a photo without a word. Lists that didn't come can be asked for again.
  app.kiv3.averias.push({ en: /SIST_Lista_2/, falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Editar');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Reintentar');
  await pagina.getByLabel('Grupo').and(pagina.locator(':enabled')).waitFor();
  await fotografiar(pagina);
  app.kiv3.averias.push({ en: /Web_SQL_Actv_Fijos/, respuesta: '', veces: 1 });
  await tocar(pagina, 'Guardar');
  await pagina.locator('#activos_edicion').waitFor({ state: 'hidden' });
});

test('a list that is read anew after a change stays where its user has come back to', async () => {
  const pagina = await app.abrir('activosfijosproceso', { usuario: 'demo', alto: 600 });
  await tocar(pagina, 'Ver todos');
  const fila = pagina.locator('#activos_lista .ficha', { hasText: 'A0009' });
  const altura = async () => (await fila.boundingBox())?.y;
  await fila.tap();
  await tocar(pagina, 'Editar');
  await pagina.getByLabel('Nombre').fill('Báscula nueva');
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  app.kiv3.averias.push({ en: /FROM ACTV_Ficha_Principal.*LIMIT/s, hasta, veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Báscula nueva');
  await tocar(pagina, 'Volver');
  const antes = await altura();
  soltar();
  await fila.getByText('Báscula nueva').waitFor();
  expect(await altura()).toBe(antes);
});

test('a value that may have been stored goes out again, and a code read meanwhile leads to the next asset', async () => {
  const pagina = await editar('A0003');
  const color = activo('A0003').color as string;
  await pagina.getByLabel('Color').fill('Errata');
  // The server stores it, and nobody learns of it.
  const mudo = { en: /ACTV_Ficha_Principal/, falla: 'a medias' } as const;
  app.kiv3.averias.push(mudo);
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'No se pudo comprobar');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.length = 0;
  expect(activo('A0003').color).toBe('Errata');
  await pagina.getByLabel('Color').fill(color);
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  app.kiv3.averias.push({ en: /^UPDATE ACTV/, hasta, veces: 1 });
  await tocar(pagina, 'Guardar');
  await expect.poll(() => app.kiv3.averias.length).toBe(0);
  await escanear(pagina, String(activo('A0004').codigo_barra));
  soltar();
  await expect.poll(() => valor(pagina, 'codigo').textContent()).toBe('A0004');
  expect(activo('A0003').color).toBe(color);
});

test('parts and custody records are added to the asset that the form was opened for', async () => {
  const pagina = await editar('A0009');
  await pagina.getByRole('tab', { name: 'Componentes' }).last().tap();
  await tocar(pagina, 'Agregar componente');
  // An empty form is left without a question.
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Agregar componente');
  // What is missing says so, and the first of it comes into sight.
  const faltan = () =>
    pagina.locator('#activos_componente .campo:has([aria-invalid=true]) .nombre').allInnerTexts();
  await pagina.setViewportSize({ width: 390, height: 420 });
  await pagina.getByLabel('Descripción').scrollIntoViewIfNeeded();
  await tocar(pagina, 'Guardar');
  expect(await faltan()).toEqual(['Marca Falta', 'Modelo Falta', 'Cantidad Falta', 'Fecha Falta']);
  await expect
    .poll(async () => (await pagina.getByLabel('Marca').last().boundingBox())?.y)
    .toBeGreaterThan(56);
  await pagina.getByLabel('Marca').last().fill('Norte');
  await pagina.getByLabel('Modelo').last().fill("D'1");
  await pagina.getByLabel('Cantidad').fill('1.5');
  await tocar(pagina, 'Guardar');
  expect(await faltan()).toEqual(['Cantidad Solo números enteros', 'Fecha Falta']);
  await pagina.getByLabel('Cantidad').fill('2');
  const serie = pagina.getByLabel('N° Serie');
  expect(await serie.getAttribute('inputmode'), 'its keyboard has letters').not.toBe('decimal');
  await serie.fill('SN-4A7');
  await tocar(pagina, 'Volver');
  await dice(pagina, 'Sus cambios se borrarán');
  await tocar(pagina, 'Cancelar');
  await pagina.getByLabel('Fecha').tap();
  await tocar(pagina, 'Aceptar');
  // The server has it although its answer broke off.
  app.kiv3.averias.push({ en: /^INSERT INTO ACTV/, falla: 'a medias', veces: 1 });
  await tocar(pagina, 'Guardar');
  await pagina.locator('#activos_edicion').getByText("D'1").waitFor();

  await pagina.getByRole('tab', { name: 'Responsables' }).last().tap();
  await tocar(pagina, 'Agregar responsable');
  for (const campo of ['Nombre', 'Responsable del Activo', 'Referencia'])
    await pagina.getByLabel(campo, { exact: true }).last().fill('Ana');
  await pagina.getByLabel('Hora').fill('9:30');
  await pagina.getByLabel('Fecha').last().tap();
  await tocar(pagina, 'Aceptar');
  // The server has it although it says that it refused.
  app.kiv3.averias.push({
    en: /^INSERT INTO ACTV/,
    alterar: () => [{ ERR: 'Registro en uso' }],
    veces: 1,
  });
  await tocar(pagina, 'Guardar');
  await pagina
    .locator('#activos_edicion')
    .getByText(/ 09:30:00$/)
    .waitFor();
  const comun = { EMPRESA: '01', ORIGEN: '001', Codigo_activo_empresa: 'A0009-01' };
  const de = (tabla: string) =>
    app.kiv3.filas(`SELECT * FROM ${tabla} WHERE Codigo_activo_empresa = 'A0009-01'`);
  expect(de('ACTV_Ficha_Componentes')).toMatchObject([
    { ...comun, modelo: "D'1", cantidad: 2, nro_serie: 'SN-4A7' },
  ]);
  expect(de('ACTV_Historico_Activos')).toMatchObject([
    { ...comun, CODIGO: 'HIsus', hora1: '9:30', nombre3: 'Ana' },
  ]);

  // The record below the form shows them as well.
  await tocar(pagina, 'Volver');
  await pagina.getByRole('tab', { name: 'Componentes' }).first().tap();
  await pagina.locator('#activos_detalles_componentes').getByText("D'1").waitFor();
});
