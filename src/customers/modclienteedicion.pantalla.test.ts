import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { recordarSesion } from '../../tests/entrar.ts';
import { tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

async function editar(codigo: string): Promise<Page> {
  const pagina = await app.abrir(`clientesedicion?query=${codigo}`, { usuario: 'demo' });
  await pagina.getByRole('button', { name: 'Editar' }).click();
  // Its list has come: the options don't end with the one that the customer has.
  await pagina.locator('#eclisector option').nth(2).waitFor({ state: 'attached' });
  return pagina;
}

const guardar = (pagina: Page) => pagina.getByRole('button', { name: 'Guardar', exact: true }).click();
const pestana = (pagina: Page, n: number) => pagina.locator(`#modcliediciontab${n}`).click();
const aviso = async (pagina: Page, texto: string) => {
  await pagina.getByRole('dialog').getByText(texto).waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
};
const marcado = (pagina: Page, id: string) =>
  pagina
    .locator(`#${id}`)
    .evaluate((campo) => getComputedStyle(campo).backgroundColor === 'rgb(176, 227, 116)');

const sentencias = (orden: RegExp) =>
  app.kiv3.peticiones.map(({ valores }) => valores.get('vSQL') ?? '').filter((sql) => orden.test(sql));

const cliente = (codigo: string) =>
  app.kiv3.filas<Record<string, string | number>>(
    `SELECT * FROM CLNT_Ficha_Principal WHERE EMPRESA = '01' AND CODIGO_CLIENTE = ?`,
    [codigo],
  )[0];

/** Leaves the editor or a record with the arrow on top. */
const volver = (pagina: Page, vista: string) => pagina.locator(`#${vista} [aria-label=Volver]`).click();

async function ver(pagina: Page, codigo: string) {
  await pagina.fill('#modcli_bus', codigo);
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modcli_clientes .ficha').filter({ hasText: codigo }).click();
  await pagina.locator('#modcli_d_rfc').waitFor();
}

test('changed fields go to the server in one step, and what is typed back is no change', async () => {
  const pagina = await editar('C0002');
  const alto = () => pagina.evaluate(() => document.documentElement.scrollHeight - window.innerHeight);
  expect(await alto(), 'only the form scrolls, never its title').toBe(0);
  const nombre = await pagina.inputValue('#eclinom');
  await pagina.fill('#eclinom', `${nombre}x`);
  expect(await marcado(pagina, 'eclinom')).toBe(true);
  await pagina.fill('#eclinom', nombre);
  expect(await marcado(pagina, 'eclinom')).toBe(false);
  await guardar(pagina);
  await aviso(pagina, 'Nada que actualizar.');
  expect(await pagina.locator('#modmenuespera').isVisible()).toBe(false);

  await pagina.fill('#eclinom', "L'Abarrotes");
  await pagina.click('#ecliinac');
  await pagina.click('#eclicontrol');
  await pagina.click('#eclicontrol');
  await pagina.selectOption('#eclilista', { label: 'Medio mayoreo' });
  await pagina.selectOption('#ecliloca', { label: 'Extranjero' });
  await pestana(pagina, 1);
  // Its code stands for the old name, but what is typed is stored as it is.
  await pagina.getByText('Zapopan').last().waitFor();
  await pagina.fill('#eclimuni', 'Villa de Zapopan');
  expect(await marcado(pagina, 'eclimuni')).toBe(true);
  await pagina.fill('#ecliemailf', 'compras@ñandú.mx');
  await guardar(pagina);
  await pagina.locator('#modcli_d_nombre').getByText("L'Abarrotes").waitFor();
  await pagina.locator('#modcli_d_listaprecios').getByText('Medio mayoreo').waitFor();
  expect(sentencias(/^UPDATE CLNT/)).toEqual([
    expect.stringContaining(
      `SET NOMBRE_CLIENTE='L''Abarrotes',PRICELIST='2',INACTIVO=true,LOCALIZACION_CLIENTE='E',EMAIL_FISCAL='compras@ñandú.mx',MUNICIPIO_S='Villa de Zapopan'`,
    ),
  ]);
  expect(cliente('C0002')).toMatchObject({ INACTIVO: 'true', CONTROL: 'false' });
  expect(await pagina.locator('#modclienteedicion').isVisible()).toBe(false);
});

test('another country empties state and city, and the stored one brings them back', async () => {
  app.kiv3.peticiones.length = 0;
  app.kiv3.averias.push({ en: /'PAIS' INTO/, espera: 300 });
  const pagina = await editar('C0004');
  await pagina.locator('#eclipais option').nth(2).waitFor({ state: 'attached' });
  expect(sentencias(/'PAIS' INTO/), 'a slow list is asked for once').toHaveLength(1);
  const { Codigo_estado, Codigo_ciudad, CODIGO_SECTOR } = cliente('C0004') ?? {};
  await pestana(pagina, 1);
  const zonas = () =>
    Promise.all(['ecliesta', 'ecliciudad', 'eclisector'].map((id) => pagina.inputValue(`#${id}`)));
  expect(await zonas()).toEqual([Codigo_estado, Codigo_ciudad, CODIGO_SECTOR]);
  // The states of a country that was chosen for a moment don't get into the next.
  const responder = await retener(pagina, /ESTAD.*US/);
  await pagina.selectOption('#eclipais', 'US');
  await pagina.selectOption('#eclipais', 'MX');
  await responder();
  expect(await zonas()).toEqual([Codigo_estado, Codigo_ciudad, CODIGO_SECTOR]);

  await pagina.selectOption('#eclipais', 'US');
  // The sector isn't written, so it stays in sight.
  await expect.poll(zonas).toEqual(['', '', CODIGO_SECTOR]);
  expect(await marcado(pagina, 'ecliciudad')).toBe(true);
  expect(await marcado(pagina, 'eclisector')).toBe(false);
  await pagina.selectOption('#eclipais', 'MX');
  await expect.poll(zonas).toEqual([Codigo_estado, Codigo_ciudad, CODIGO_SECTOR]);
  expect(await marcado(pagina, 'ecliciudad')).toBe(false);
});

test('a customer moves to another country only when its states are known', async () => {
  const pagina = await editar('C0012');
  const antes = cliente('C0012');
  await pestana(pagina, 1);
  app.kiv3.averias.push({ en: /'ESTAD'.*'US'/s, falla: 'error 500' });
  await pagina.selectOption('#eclipais', 'US');
  await guardar(pagina);
  await aviso(pagina, 'No se pudieron leer los estados del país elegido.');
  expect(cliente('C0012')).toEqual(antes);
  // The next save waits for them.
  app.kiv3.averias.splice(0, 1, { en: /'ESTAD'.*'US'/s, espera: 300 });
  await guardar(pagina);
  await pagina.locator('#modclienteedicion').waitFor({ state: 'hidden' });
  expect(cliente('C0012')).toEqual({ ...antes, Codigo_pais: 'US', Codigo_estado: '', Codigo_ciudad: '' });
});

test('what the server does not take stays in the form, and an answer that got lost is found out', async () => {
  const pagina = await editar('C0006');
  await pagina.fill('#eclirfc', 'NUEVO');
  for (const [averia, texto] of [
    [{ falla: 'rechazo' }, 'El servidor no aceptó'],
    [{ respuesta: [{ c1: 'Registro bloqueado por otro usuario' }] }, 'Registro bloqueado'],
    [{ falla: 'corte' }, 'hasta ahora no tiene el cambio'],
  ] as const) {
    app.kiv3.averias.splice(0, 1, { en: /^UPDATE/, ...averia });
    await guardar(pagina);
    await aviso(pagina, texto);
    expect(await pagina.inputValue('#eclirfc')).toBe('NUEVO');
    expect(await marcado(pagina, 'eclirfc')).toBe(true);
  }
  app.kiv3.averias.splice(0, 1, { en: /^UPDATE/, falla: 'a medias', veces: 1 });
  await guardar(pagina);
  await pagina.locator('#modcli_d_rfc').getByText('NUEVO').waitFor();

  // By then nothing that got no answer can be under way any more.
  await pagina.clock.install();
  await pagina.clock.fastForward(20_000);

  // What was written outlives the session that it was written in.
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pagina.fill('#eclirfc', 'DESPUES');
  const volverAEntrar = await recordarSesion(pagina);
  app.kiv3.averias.push({ en: /^UPDATE/, respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 });
  await guardar(pagina);
  await aviso(pagina, 'ha reiniciado el Servidor');
  await volverAEntrar('clientesedicion?query=C0006');
  await pagina.getByRole('button', { name: 'Entendido' }).click();
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await expect.poll(() => pagina.inputValue('#eclirfc')).toBe('DESPUES');
});

async function fotografiar(pagina: Page): Promise<void> {
  await pagina.getByRole('button', { name: /(Agregar|Cambiar) imagen/ }).click();
  await pagina.getByRole('button', { name: 'Capturar imagen' }).click();
  await pagina.evaluate(() => {
    const hoja = document.createElement('canvas');
    return window.aparato.fotografiar(hoja.toDataURL().replace(/^.*,/, ''));
  });
  await pagina.getByRole('button', { name: 'Cancelar' }).waitFor();
}

test('a value that is put back after an answer was lost is sent', async () => {
  const pagina = await editar('C0002');
  const rfc = await pagina.inputValue('#eclirfc');
  await pagina.fill('#eclirfc', 'ERRATA');
  app.kiv3.averias.push({ en: /CLNT_Ficha_Principal/, falla: 'a medias' });
  await guardar(pagina);
  await aviso(pagina, 'No se pudo comprobar');
  app.kiv3.averias.length = 0;
  await pagina.fill('#eclirfc', rfc);
  await guardar(pagina);
  await pagina.locator('#modcli_d_rfc').getByText(rfc).waitFor();
  expect(cliente('C0002')?.IDENTIFICACION_FISCAL).toBe(rfc);

  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pestana(pagina, 2);
  const contacto = pagina.locator(
    '#g_modcliedicioncontactos [role=button], #g_modcliedicioncontactos button',
  );
  await contacto.first().click();
  const nombre = await pagina.inputValue('#modcontactnombre');
  await pagina.fill('#modcontactnombre', 'Errata');
  app.kiv3.averias.push({ en: /com_Contacts/, falla: 'a medias' });
  await pagina.getByRole('button', { name: 'Guardar contacto' }).click();
  await aviso(pagina, 'No se pudo comprobar');
  app.kiv3.averias.length = 0;
  await pagina.fill('#modcontactnombre', nombre);
  await pagina.getByRole('button', { name: 'Guardar contacto' }).click();
  await pagina.locator('#modcliedicontactos').waitFor({ state: 'hidden' });
  expect(contactos('C0002').map(({ FIRSTNAME }) => FIRSTNAME)).not.toContain('Errata');
});

test('a photo that could not be sent stays until it is stored, and the fields that were are stored', async () => {
  // The fifth customer has no photo yet.
  const pagina = await editar('C0005');
  const rfc = await pagina.inputValue('#eclirfc');
  await fotografiar(pagina);
  await pagina.fill('#eclirfc', 'ERRATA');
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'error 500', veces: 1 });
  const responder = await retener(pagina, /UPDATE.{1,3}CLNT/);
  await guardar(pagina);
  await aviso(pagina, 'El servidor no guardó la foto.');
  await responder();
  expect(await pagina.locator('#ecliimg.pendiente').isVisible()).toBe(true);
  expect(cliente('C0005')?.IDENTIFICACION_FISCAL).toBe('ERRATA');
  // The first value is a change by now.
  await pagina.fill('#eclirfc', rfc);
  await guardar(pagina);
  await pagina.locator('#modcli_imagen img').waitFor();
  expect(cliente('C0005')?.IDENTIFICACION_FISCAL).toBe(rfc);
  const fotos = app.kiv3.filas(
    `SELECT Categoria, Posicion FROM SIST_Imagenes WHERE Referencia = 'C0005-01' AND Fotografia <> ''`,
  );
  expect(fotos).toEqual([{ Categoria: 'C', Posicion: 1 }]);
  // A photo that was dropped isn't sent with the next change.
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await fotografiar(pagina);
  await volver(pagina, 'modclienteedicion');
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await guardar(pagina);
  await aviso(pagina, 'Nada que actualizar.');
});

test('a photo on its way reaches the record and the editor, and without one there is no room for it', async () => {
  const pagina = await app.abrir('clientesedicion', { usuario: 'demo' });
  const responder = await retener(pagina, /Fotografia.*C0002/);
  await ver(pagina, 'C0002');
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pagina.getByRole('button', { name: 'Agregar imagen' }).waitFor();
  await responder();
  await pagina.getByRole('button', { name: 'Cambiar imagen' }).waitFor();
  await volver(pagina, 'modclienteedicion');
  await pagina.locator('#modcli_imagen img').waitFor();

  await volver(pagina, 'modclidetal');
  const cuenta = pagina.waitForResponse(/COUNT.*C0010/);
  await ver(pagina, 'C0010');
  await (await cuenta).finished();
  await pagina.waitForLoadState('networkidle');
  expect(await pagina.locator('#modcli_imagen').isVisible()).toBe(false);
  expect(sentencias(/Fotografia.*C0010/s)).toEqual([]);
});

const contactos = (codigo: string) =>
  app.kiv3.filas<Record<string, string>>(`SELECT * FROM com_Contacts WHERE ID = '0330001' || ?`, [codigo]);

test('contacts are added, changed and removed, each by its own number, whatever fails on the way', async () => {
  app.kiv3.ejecutar(`DELETE FROM com_Contacts WHERE ID = '0330001C0008'`);
  app.kiv3.averias.push({ en: /^SELECT FIRSTNAME/, falla: 'error 500', veces: 1 });
  const pagina = await app.abrir('clientesedicion?query=C0008', { usuario: 'demo' });
  await aviso(pagina, 'El servidor no pudo');
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pestana(pagina, 2);
  const lista = pagina.locator('#g_modcliedicioncontactos');
  await lista.getByText('Sin registros').waitFor();
  await pagina.getByRole('button', { name: 'Agregar contacto' }).click();
  const crear = () => pagina.getByRole('button', { name: 'Crear contacto' }).click();
  await pagina.fill('#modcontactnombre', 'Errata');
  app.kiv3.averias.push({ en: /^INSERT INTO com_Contacts/, falla: 'rechazo', veces: 1 });
  await crear();
  await aviso(pagina, 'El servidor no aceptó');
  await pagina.fill('#modcontactnombre', '');
  await crear();
  await aviso(pagina, 'Sin datos para crear.');
  await volver(pagina, 'modcliedicontactos');
  for (const nombre of ['Ana', 'Eva']) {
    await pagina.getByRole('button', { name: 'Agregar contacto' }).click();
    await pagina.fill('#modcontactnombre', nombre);
    await pagina.fill('#modcontactapellido', "D'Luna");
    await crear();
    await lista.getByText(`${nombre} D'Luna`).waitFor();
  }
  expect(contactos('C0008')[0]).toMatchObject({
    NAME: "Ana D'Luna",
    CORP: '01',
    CreatedDate: expect.stringMatching(/^[1-9]\d?\/[1-9]\d?\/\d{4}$/),
    CreatedTime: expect.stringMatching(/^(0|[1-9]\d?):(0|[1-9]\d?):(0|[1-9]\d?)$/),
    eMailPrefered: 1,
  });

  // The server has it although its answer broke off, and so does every other one: nobody can tell.
  await lista.getByText("Ana D'Luna").click();
  await pagina.fill('#modcontactdepar', 'Compras');
  app.kiv3.averias.push({ en: /com_Contacts/, falla: 'a medias' });
  await pagina.getByRole('button', { name: 'Guardar contacto' }).click();
  await aviso(pagina, 'No se pudo comprobar si el servidor guardó el cambio');
  expect(await pagina.getByRole('dialog').count()).toBe(0);
  app.kiv3.averias.length = 0;
  await volver(pagina, 'modcliedicontactos');
  await lista.getByText('Compras').waitFor();

  await lista.getByText("Eva D'Luna").click();
  await pagina.fill('#modcontactapellido', 'Sol');
  // A colleague is at her too.
  app.kiv3.ejecutar(`UPDATE com_Contacts SET DEPARTMENT = 'Cobranza' WHERE FIRSTNAME = 'Eva'`);
  await pagina.getByRole('button', { name: 'Guardar contacto' }).click();
  await lista.getByText('Eva Sol').waitFor();
  expect(contactos('C0008')[1]).toMatchObject({ NAME: 'Eva Sol', DEPARTMENT: 'Cobranza' });
  await lista.getByText('Eva Sol').click();
  app.kiv3.averias.push({ en: /^DELETE/, falla: 'rechazo', veces: 1 });
  const eliminar = async () => {
    await pagina.getByRole('button', { name: 'Eliminar contacto' }).click();
    await pagina.getByRole('button', { name: 'Aceptar' }).click();
  };
  await eliminar();
  await aviso(pagina, 'El servidor no aceptó');
  expect(await pagina.inputValue('#modcontactnombre')).toBe('Eva');
  app.kiv3.averias.push({ en: /^DELETE/, falla: 'corte' });
  await eliminar();
  await aviso(pagina, 'hasta ahora no lo eliminó');
  app.kiv3.averias.length = 0;
  app.kiv3.averias.push({ en: /^DELETE/, falla: 'sin respuesta', veces: 1 });
  await eliminar();
  await aviso(pagina, 'Contacto eliminado.');
  expect(contactos('C0008')).toEqual([expect.objectContaining({ FIRSTNAME: 'Ana', DEPARTMENT: 'Compras' })]);
  // The record below the editor has them too.
  await volver(pagina, 'modclienteedicion');
  await pagina.locator('#modcli_tab2').click();
  await pagina.locator('#modcli_contactos').getByText('Compras').waitFor();
});

test('a contact that arrived while the app ended is corrected, and the next one doesn’t take its place', async () => {
  let pagina = await editar('C0008');
  const nombres = () => contactos('C0008').map(({ FIRSTNAME }) => FIRSTNAME);
  const abrir = async () => {
    await pestana(pagina, 2);
    await tocar(pagina, 'Agregar contacto');
  };
  const interrumpir = async (nombre: string) => {
    await abrir();
    await pagina.fill('#modcontactnombre', nombre);
    app.kiv3.averias.push({ en: /^INSERT INTO com_Contacts/, falla: 'silencio', veces: 1 });
    await tocar(pagina, 'Crear contacto');
    await expect.poll(nombres).toContain(nombre);
    // Some servers write names in their own way.
    app.kiv3.ejecutar('UPDATE com_Contacts SET FIRSTNAME = upper(FIRSTNAME) WHERE FIRSTNAME = ?', [nombre]);
    pagina = await reabrir(pagina);
    await tocar(pagina, 'Entendido');
    await tocar(pagina, 'Editar');
    await abrir();
    await expect.poll(() => pagina.inputValue('#modcontactnombre')).toBe(nombre);
  };
  const lista = () => pagina.locator('#g_modcliedicioncontactos');
  const antes = nombres();

  await interrumpir('Zoe');
  await pagina.fill('#modcontactteldirecto', '555 0101');
  await tocar(pagina, 'Crear contacto');
  await lista().getByText('555 0101').waitFor();
  expect(nombres()).toEqual([...antes, 'Zoe']);

  await interrumpir('Iris');
  await pagina.fill('#modcontactnombre', 'Beto');
  await tocar(pagina, 'Crear contacto');
  await aviso(pagina, 'será otro registro');
  await tocar(pagina, 'Crear contacto');
  await lista().getByText('Beto').waitFor();
  expect(nombres()).toEqual([...antes, 'Zoe', 'IRIS', 'Beto']);
});

test('a tap on the notice that a form is back where it was left sends nothing', async () => {
  let pagina = await editar('C0009');
  const nombre = cliente('C0009')?.NOMBRE_CLIENTE;
  await pagina.fill('#eclinom', 'A medias');
  pagina = await reabrir(pagina);
  await tocar(pagina, 'Entendido');
  await tocar(pagina, 'Editar');
  const noticia = await pagina.getByText('Sigue donde te quedaste').boundingBox();
  if (!noticia) throw new Error('It has gone');
  await pagina.touchscreen.tap(noticia.x + noticia.width / 2, noticia.y + noticia.height / 2);
  await pagina.waitForTimeout(300);
  expect(cliente('C0009')?.NOMBRE_CLIENTE).toBe(nombre);
  expect(await pagina.inputValue('#eclinom')).toBe('A medias');
});

test('contacts that come late stay with their own customer, and views that were left stay closed', async () => {
  const pagina = await editar('C0002');
  await pestana(pagina, 2);
  await pagina.getByRole('button', { name: 'Agregar contacto' }).click();
  await pagina.fill('#modcontactnombre', 'Tardía');
  const responder = await retener(pagina, /SELECT.{1,3}FIRSTNAME.*C0002/);
  await pagina.getByRole('button', { name: 'Crear contacto' }).click();
  await pagina.locator('#modcliedicontactos').waitFor({ state: 'hidden' });
  await volver(pagina, 'modclienteedicion');
  await volver(pagina, 'modclidetal');
  await ver(pagina, 'C0003');
  await responder();
  expect(await pagina.locator('#modclienteedicion').isVisible()).toBe(false);
  await pagina.locator('#modcli_tab2').click();
  expect(await pagina.locator('#modcli_contactos').textContent()).not.toContain('Tardía');
});

test('no alert of another request frees the page while a save is out', async () => {
  const pagina = await app.abrir('clientesedicion', { usuario: 'demo' });
  const fallarLista = await retener(pagina, /GAD_Lista/, (ruta) => ruta.fulfill({ status: 500 }));
  const cambiar = await retener(pagina, /UPDATE.{1,3}CLNT/);
  await ver(pagina, 'C0003');
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pagina.fill('#eclirfc', 'TARDE');
  await guardar(pagina);
  await fallarLista();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.locator('#modmenuespera').waitFor();
  await cambiar();
  await pagina.locator('#modclidetal').waitFor();
  expect(cliente('C0003')?.IDENTIFICACION_FISCAL).toBe('TARDE');
});
