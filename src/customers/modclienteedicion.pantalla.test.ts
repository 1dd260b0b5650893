import type { Page, Route } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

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

const guardar = (pagina: Page) => pagina.locator('#iconpestanaedi').click();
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

test('changed fields go to the server in one step and the record shows them', async () => {
  const pagina = await editar('C0002');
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

test('what is typed back to the stored value is no change', async () => {
  const pagina = await editar('C0003');
  const nombre = await pagina.inputValue('#eclinom');
  await pagina.fill('#eclinom', `${nombre}x`);
  expect(await marcado(pagina, 'eclinom')).toBe(true);
  await pagina.fill('#eclinom', nombre);
  expect(await marcado(pagina, 'eclinom')).toBe(false);
  await guardar(pagina);
  await aviso(pagina, 'Nada que actualizar.');
  expect(await pagina.locator('#modmenuespera').isVisible()).toBe(false);
});

test('another country empties state and city, and the stored one brings them back', async () => {
  const pagina = await editar('C0004');
  const { Codigo_estado, Codigo_ciudad, CODIGO_SECTOR } = cliente('C0004') ?? {};
  await pestana(pagina, 1);
  const zonas = () =>
    Promise.all(['ecliesta', 'ecliciudad', 'eclisector'].map((id) => pagina.inputValue(`#${id}`)));
  expect(await zonas()).toEqual([Codigo_estado, Codigo_ciudad, CODIGO_SECTOR]);
  await pagina.selectOption('#eclipais', 'US');
  // The sector isn't written, so it stays in sight.
  await expect.poll(zonas).toEqual(['', '', CODIGO_SECTOR]);
  expect(await marcado(pagina, 'ecliciudad')).toBe(true);
  expect(await marcado(pagina, 'eclisector')).toBe(false);
  await pagina.selectOption('#eclipais', 'MX');
  await expect.poll(zonas).toEqual([Codigo_estado, Codigo_ciudad, CODIGO_SECTOR]);
  expect(await marcado(pagina, 'ecliciudad')).toBe(false);

  // The states of a country that was chosen for a moment don't get into the next.
  app.kiv3.averias.push({ en: /'ESTAD'.*'US'/s, espera: 800 });
  await pagina.selectOption('#eclipais', 'US');
  await pagina.selectOption('#eclipais', 'MX');
  await pagina.waitForTimeout(1200);
  expect(await zonas()).toEqual([Codigo_estado, Codigo_ciudad, CODIGO_SECTOR]);

  await pagina.selectOption('#eclipais', 'US');
  await expect.poll(zonas).toEqual(['', '', CODIGO_SECTOR]);
  await guardar(pagina);
  await pagina.locator('#modclienteedicion').waitFor({ state: 'hidden' });
  expect(cliente('C0004')).toMatchObject({
    Codigo_pais: 'US',
    Codigo_estado: '',
    Codigo_ciudad: '',
    CODIGO_SECTOR,
  });
});

test.each([
  ['refuses', { falla: 'rechazo' }, 'El servidor no aceptó'],
  ['changes nothing', { respuesta: [{ c1: 'Registro bloqueado por otro usuario' }] }, 'Registro bloqueado'],
  ['is out of reach', { falla: 'corte' }, 'comprueba si el cambio ya se guardó'],
] as const)('when the server %s, what was typed stays', async (_, averia, texto) => {
  const pagina = await editar('C0006');
  await pagina.fill('#eclirfc', 'NUEVO');
  app.kiv3.averias.push({ en: /^UPDATE/, ...averia });
  await guardar(pagina);
  await aviso(pagina, texto);
  expect(await pagina.inputValue('#eclirfc')).toBe('NUEVO');
  expect(await marcado(pagina, 'eclirfc')).toBe(true);
});

test('an answer that got lost shows when the user goes back', async () => {
  const pagina = await editar('C0007');
  await pagina.fill('#eclirfc', 'GUARDADO');
  app.kiv3.averias.push({ en: /^UPDATE/, falla: 'a medias' });
  await guardar(pagina);
  await aviso(pagina, 'comprueba si el cambio ya se guardó');
  await pagina.locator('#modclienteedicion [aria-label=Volver]').click();
  await pagina.locator('#modcli_d_rfc').getByText('GUARDADO').waitFor();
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

test('a photo that could not be sent stays until it is stored, whichever answer comes last', async () => {
  // The fifth customer has no photo yet.
  const pagina = await editar('C0005');
  await fotografiar(pagina);
  await pagina.fill('#eclirfc', 'CONFOTO');
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'error 500' }, { en: /^UPDATE/, espera: 700 });
  await guardar(pagina);
  await aviso(pagina, 'El servidor no guardó la foto.');
  await pagina.waitForTimeout(800);
  expect(await pagina.locator('#ecliimg.pendiente').isVisible()).toBe(true);
  app.kiv3.averias.length = 0;
  await guardar(pagina);
  await pagina.locator('#modcli_imagen img').waitFor();
  const fotos = app.kiv3.filas(
    `SELECT Categoria, Posicion FROM SIST_Imagenes WHERE Referencia = 'C0005-01' AND Fotografia <> ''`,
  );
  expect(fotos).toEqual([{ Categoria: 'C', Posicion: 1 }]);
  // The dropped photo of this customer isn't sent with the next one.
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await fotografiar(pagina);
  await pagina.locator('#modclienteedicion [aria-label=Volver]').click();
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await guardar(pagina);
  await aviso(pagina, 'Nada que actualizar.');
});

test('a photo on its way reaches the record and the editor, and without one there is no room for it', async () => {
  app.kiv3.averias.push({ en: /COUNT.*SIST_Imagenes/s, espera: 600 }, { en: /Fotografia/, espera: 1500 });
  const pagina = await editar('C0002');
  await pagina.getByRole('button', { name: 'Agregar imagen' }).waitFor();
  await pagina.getByRole('button', { name: 'Cambiar imagen' }).waitFor();
  await pagina.locator('#modclienteedicion [aria-label=Volver]').click();
  await pagina.locator('#modcli_imagen img').waitFor();

  await pagina.goto(pagina.url().replace('C0002', 'C0010'));
  await pagina.locator('#modcli_d_rfc').waitFor();
  expect(await pagina.locator('#modcli_imagen').isVisible()).toBe(false);
  await pagina.waitForTimeout(800);
  expect(sentencias(/Fotografia.*C0010/s)).toEqual([]);
});

const contactos = (codigo: string) =>
  app.kiv3.filas<Record<string, string>>(`SELECT * FROM com_Contacts WHERE ID = '0330001' || ?`, [codigo]);

test('contacts are added, changed and removed, each by its own number', async () => {
  app.kiv3.ejecutar(`DELETE FROM com_Contacts WHERE ID = '0330001C0008'`);
  const pagina = await editar('C0008');
  await pestana(pagina, 2);
  const lista = pagina.locator('#g_modcliedicioncontactos');
  await lista.getByText('Sin registros').waitFor();
  const agregar = async (nombre: string) => {
    await pagina.getByRole('button', { name: 'Agregar contacto' }).click();
    await pagina.fill('#modcontactnombre', nombre);
    await pagina.fill('#modcontactapellido', "D'Luna");
    await pagina.getByRole('button', { name: 'Crear contacto' }).click();
    await lista.getByText(`${nombre} D'Luna`).waitFor();
  };
  await pagina.getByRole('button', { name: 'Agregar contacto' }).click();
  await pagina.getByRole('button', { name: 'Crear contacto' }).click();
  await aviso(pagina, 'Sin datos para crear.');
  await pagina.locator('#modcliedicontactos [aria-label=Volver]').click();
  await agregar('Ana');
  await agregar('Eva');
  expect(contactos('C0008')[0]).toMatchObject({
    NAME: "Ana D'Luna",
    CORP: '01',
    CreatedDate: expect.stringMatching(/^[1-9]\d?\/[1-9]\d?\/\d{4}$/),
    CreatedTime: expect.stringMatching(/^(0|[1-9]\d?):(0|[1-9]\d?):(0|[1-9]\d?)$/),
    eMailPrefered: 1,
  });

  await lista.getByText("Ana D'Luna").click();
  await pagina.fill('#modcontactdepar', 'Compras');
  await pagina.getByRole('button', { name: 'Guardar contacto' }).click();
  await lista.getByText('Compras').waitFor();

  await lista.getByText("Eva D'Luna").click();
  app.kiv3.averias.push({ en: /^DELETE/, falla: 'rechazo' });
  const eliminar = async () => {
    await pagina.getByRole('button', { name: 'Eliminar contacto' }).click();
    await pagina.getByRole('button', { name: 'Aceptar' }).click();
  };
  await eliminar();
  await aviso(pagina, 'El servidor no aceptó');
  expect(await pagina.inputValue('#modcontactnombre')).toBe('Eva');
  app.kiv3.averias.length = 0;
  await eliminar();
  await aviso(pagina, 'Contacto eliminado.');
  expect(contactos('C0008')).toEqual([expect.objectContaining({ FIRSTNAME: 'Ana', DEPARTMENT: 'Compras' })]);
  // The record below the editor has them too.
  await pagina.locator('#modclienteedicion [aria-label=Volver]').click();
  await pagina.locator('#modcli_tab2').click();
  await pagina.locator('#modcli_contactos').getByText('Compras').waitFor();
});

test('contacts that come late stay with their own customer, and views that were left stay closed', async () => {
  const pagina = await editar('C0002');
  await pestana(pagina, 2);
  await pagina.getByRole('button', { name: 'Agregar contacto' }).click();
  await pagina.fill('#modcontactnombre', 'Tardía');
  app.kiv3.averias.push({ en: /^SELECT FIRSTNAME/, espera: 1500, veces: 1 });
  await pagina.getByRole('button', { name: 'Crear contacto' }).click();
  await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
  while (!(await pagina.locator('#modclibusq').isVisible()))
    await pagina.getByRole('button', { name: 'Volver' }).click();
  await pagina.fill('#modcli_bus', 'C0003');
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.getByText('3 Hermanos Minisúper').click();
  await pagina.locator('#modcli_d_rfc').waitFor();
  await pagina.waitForTimeout(1700);
  expect(await pagina.locator('#modclienteedicion').isVisible()).toBe(false);
  await pagina.locator('#modcli_tab2').click();
  expect(await pagina.locator('#modcli_contactos').textContent()).not.toContain('Tardía');
});

test('contacts that could not be read or stored are read again, and the user is told once', async () => {
  app.kiv3.averias.push({ en: /^SELECT FIRSTNAME/, falla: 'error 500', veces: 1 });
  const pagina = await app.abrir('clientesedicion?query=C0002', { usuario: 'demo' });
  await aviso(pagina, 'El servidor no pudo');
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pestana(pagina, 2);
  const lista = pagina.locator('#g_modcliedicioncontactos');
  await lista.getByText('Rosa Núñez').click();
  await pagina.fill('#modcontactdepar', 'Cobranza');
  app.kiv3.averias.push({ en: /com_Contacts/, falla: 'a medias' });
  await pagina.getByRole('button', { name: 'Guardar contacto' }).click();
  await aviso(pagina, 'comprueba si el cambio ya se guardó');
  expect(await pagina.getByRole('dialog').count()).toBe(0);
  app.kiv3.averias.length = 0;
  await pagina.locator('#modcliedicontactos [aria-label=Volver]').click();
  await lista.getByText('Cobranza').waitFor();
});

test('a save waits for the zones of the country that was just chosen', async () => {
  const pagina = await editar('C0009');
  await pestana(pagina, 1);
  app.kiv3.averias.push({ en: /'ESTAD'.*'US'/s, espera: 600 });
  await pagina.selectOption('#eclipais', 'US');
  await guardar(pagina);
  await pagina.locator('#modclienteedicion').waitFor({ state: 'hidden' });
  expect(cliente('C0009')).toMatchObject({ Codigo_pais: 'US', Codigo_estado: '', Codigo_ciudad: '' });
});

test('a customer is not moved to a country whose states nobody could read', async () => {
  const pagina = await editar('C0012');
  const antes = cliente('C0012');
  await pestana(pagina, 1);
  app.kiv3.averias.push({ en: /'ESTAD'.*'US'/s, falla: 'error 500' });
  await pagina.selectOption('#eclipais', 'US');
  await guardar(pagina);
  await aviso(pagina, 'No se pudieron leer los estados del país elegido.');
  expect(cliente('C0012')).toEqual(antes);
  app.kiv3.averias.length = 0;
  await guardar(pagina);
  await pagina.locator('#modclienteedicion').waitFor({ state: 'hidden' });
  expect(cliente('C0012')).toMatchObject({ Codigo_pais: 'US', Codigo_estado: '' });
});

async function abrirEditor(pagina: Page, codigo: string) {
  await pagina.fill('#modcli_bus', codigo);
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modcli_clientes .ficha').filter({ hasText: codigo }).click();
  await pagina.getByRole('button', { name: 'Editar' }).click();
  await pagina.locator('#eclinom').waitFor();
}

/** Holds back the requests to an address until the test lets them go. */
async function retener(pagina: Page, lugar: RegExp, seguir: (ruta: Route) => Promise<void>) {
  let soltar = () => {};
  const suelta = new Promise<void>((listo) => {
    soltar = listo;
  });
  await pagina.route(lugar, (ruta) => suelta.then(() => seguir(ruta)));
  return soltar;
}

test('no alert of another request frees the page while a save is out', async () => {
  const pagina = await app.abrir('clientesedicion', { usuario: 'demo' });
  const fallarLista = await retener(pagina, /GAD_Lista/, (ruta) => ruta.fulfill({ status: 500 }));
  const cambiar = await retener(pagina, /UPDATE/, (ruta) => ruta.continue());
  await abrirEditor(pagina, 'C0003');
  await pagina.fill('#eclirfc', 'TARDE');
  await guardar(pagina);
  fallarLista();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  expect(await pagina.locator('#modmenuespera').isVisible()).toBe(true);
  cambiar();
  await pagina.locator('#modclidetal').waitFor();
  expect(cliente('C0003')?.IDENTIFICACION_FISCAL).toBe('TARDE');
});

test('what one half of a save stored is what the next one compares with', async () => {
  const pagina = await app.abrir('clientesedicion', { usuario: 'demo' });
  await abrirEditor(pagina, 'C0005');
  const antes = await pagina.inputValue('#eclirfc');
  await fotografiar(pagina);
  await pagina.fill('#eclirfc', 'ERRATA');
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'error 500', veces: 1 });
  await guardar(pagina);
  await aviso(pagina, 'El servidor no guardó la foto.');
  await pagina.fill('#eclirfc', antes);
  await guardar(pagina);
  await pagina.locator('#modclienteedicion').waitFor({ state: 'hidden' });
  expect(cliente('C0005')?.IDENTIFICACION_FISCAL).toBe(antes);
});
