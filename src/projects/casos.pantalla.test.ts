import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';
import { tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const pestana = (pagina: Page, name: string) => pagina.getByRole('tab', { name, exact: true });
const filas = (pagina: Page) => pagina.locator('.tanda > *');
const campo = (pagina: Page, name: string) => pagina.getByLabel(name, { exact: false });

async function buscar(pagina: Page, texto: string): Promise<void> {
  await pagina.getByRole('searchbox').fill(texto);
  await pagina.keyboard.press('Enter');
}

async function abrirCaso(pagina: Page, numero: number): Promise<void> {
  await buscar(pagina, String(numero));
  // The whole list may still be there.
  await filas(pagina)
    .filter({ hasText: String(numero) })
    .first()
    .tap();
  await pestana(pagina, 'Detalle').waitFor();
}

/** What was last asked of a service. */
const pedido = (servicio: string) => app.kiv3.peticiones.filter((una) => una.servicio === servicio).at(-1);

const caso = (numero: number) =>
  app.kiv3.filas(
    `SELECT Req_Area_Solucion area, USER_ASIG usuario, Prioridad_Gerencia prioridad, Enfoque enfoque,
       Enfoque_User enfocadoPor FROM CRM_CASOS WHERE ID_CASO = ${numero}`,
  )[0];

test('a list is there at once, and is ordered and narrowed', async () => {
  const pagina = await app.abrir('casos?_CASOS_CERRADOS', { usuario: 'demo' });
  const numeros = () => filas(pagina).locator('strong').allInnerTexts();
  await expect.poll(numeros).toEqual(['2060', '2056', '2052', '2048', '2044', '2040']);
  expect(pedido('portalv2/lista_casos2')?.consulta).toMatch(
    /^&v_sesion=[^&]+&v_busq=_CASOS_CERRADOS&v_opc=100$/,
  );
  await tocar(pagina, 'Nuevos');
  await tocar(pagina, 'Nuevos');
  await expect.poll(numeros).toEqual(['2040', '2044', '2048', '2052', '2056', '2060']);

  await buscar(pagina, 'factura & más');
  await expect.poll(numeros).toEqual([]);
  expect(await pagina.locator('#casos_num').innerText()).toBe('--');
  expect(Object.fromEntries(pedido('portalv2/lista_casos2')?.valores ?? [])).toMatchObject({
    v_busq: '_BUSQ_AVAN2',
    vBus_Val: 'factura & más',
    busq_movil: 'Cerrados',
  });
});

test('tickets are found by number or by text, and the results are there after one was opened', async () => {
  const pagina = await app.abrir('casos?_CASOS_CONSULTA', { usuario: 'demo' });
  await buscar(pagina, '');
  await pagina.getByText('Las búsquedas deben ser de al menos un carácter').waitFor();
  await abrirCaso(pagina, 2041);
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'EXT');
  await buscar(pagina, 'lector');
  await expect.poll(() => filas(pagina).count()).toBe(3);
  await tocar(pagina, 'ID');
  expect(await pagina.getByPlaceholder('Búsqueda por ID').inputValue()).toBe('');
});

test('the history of a ticket is narrowed, and its files are those of the documents', async () => {
  const pagina = await app.abrir('casos?_CASOS_TODOS', { usuario: 'demo' });
  await abrirCaso(pagina, 2041);
  await pestana(pagina, 'Timeline').tap();
  const hitos = pagina.locator('.historia summary');
  await expect.poll(() => hitos.allInnerTexts()).toHaveLength(6);
  await tocar(pagina, 'Ampliar');
  expect(await pestana(pagina, 'Detalle').isVisible()).toBe(false);

  // The answer to the first choice comes after that to the second.
  const soltar = await retener(pagina, /get_tl/);
  await tocar(pagina, 'Filtrar');
  await tocar(pagina, 'Correos');
  await tocar(pagina, 'Filtrar');
  await tocar(pagina, 'Archivos');
  await expect.poll(() => hitos.allInnerTexts()).toHaveLength(4);
  await soltar();
  expect((await hitos.allInnerTexts()).join()).toMatch(
    /Archivo externo:\s+Privado.*Archivo externo:\s+Público/s,
  );
  expect(await pestana(pagina, 'Timeline').getAttribute('aria-selected')).toBe('true');

  const archivo = (nombre: string) => pagina.locator('.historia li', { hasText: nombre }).getByRole('button');
  await archivo('Captura #1 / pantalla.PDF').tap();
  await expect.poll(() => archivo('Captura').innerText()).toBe('Abrir');
  expect(pedido('PortalV2/gf/Captura%20%231%20%2F%20pantalla.PDF')?.valores.get('id')).toBe('502');

  app.kiv3.ejecutar(`UPDATE SRV_Casos_Documentos SET NOMBRE = 'Otro.txt' WHERE ID = 503`);
  await tocar(pagina, 'Volver');
  app.kiv3.averias.push({
    en: 'ws_tck_tl/get_tl',
    respuesta: [
      { tip: 'arc', stip: '2', pub: 0, des: 'Bit\u202eácora.txt', ref: '9503' },
      { tip: 'voz', des: 'Llamada' },
    ],
    veces: 1,
  });
  await abrirCaso(pagina, 2041);
  await pestana(pagina, 'Timeline').tap();
  await archivo('Bitácora').tap();
  await pagina.getByText('“Bitácora.txt” ya no está entre los documentos').waitFor();
  await tocar(pagina, 'Ok');
  expect(await archivo('Bitácora').innerText()).toBe('Descargar');
});

test('a comment stays in its form until the portal has it, also when the session ends', async () => {
  const pagina = await app.abrir('casos?_CASOS_TODOS', { usuario: 'demo' });
  const comentario = pagina.getByPlaceholder('Escribe un comentario... ');
  await abrirCaso(pagina, 2042);
  await pestana(pagina, '+ Opciones').tap();
  await pagina.getByText('Sin registros').waitFor();
  await tocar(pagina, 'Nuevo comentario');
  await tocar(pagina, 'Guardar');
  await pagina.getByText('Escriba un comentario', { exact: true }).waitFor();
  await tocar(pagina, 'Ok');
  await comentario.fill('<b>Llamó</b> & espera #2 ');
  app.kiv3.averias.push({ en: 'portalv2/grabar_comentario', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await pagina.getByText('Sus cambios se borrarán').waitFor();
  await tocar(pagina, 'Cancelar');
  // The portal stores it, but its answer gets lost, and the session with it.
  const perdida = { en: 'portalv2/lista_comen', respuesta: [{ ERR: 'Sesion no valida' }] };
  app.kiv3.averias.push({
    en: 'portalv2/grabar_comentario',
    falla: 'a medias',
    veces: 1,
    alterar(respuesta) {
      app.kiv3.averias.push({ ...perdida, veces: 1 });
      return respuesta;
    },
  });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index/);
  await entrar(pagina);
  await pagina.goto(pagina.url().replace('inicio.html', 'casos.html?_CASOS_TODOS'));
  await tocar(pagina, 'Entendido');
  await abrirCaso(pagina, 2042);
  await pestana(pagina, '+ Opciones').tap();
  await tocar(pagina, 'Nuevo comentario');
  await expect.poll(() => comentario.inputValue()).toBe('<b>Llamó</b> & espera #2 ');
  // The answer that would tell gets lost too.
  app.kiv3.averias.push({ en: 'portalv2/lista_comen', falla: 'error 500', veces: 1 });
  await pagina.getByRole('button', { name: 'Guardar' }).dblclick();
  const comentarios = pagina.getByRole('tabpanel', { name: '+ Opciones' });
  await comentarios.getByText('<b>Llamó</b> & espera #2').waitFor();
  expect(
    app.kiv3.filas(`SELECT TEXTO FROM SRV_Casos_Historia WHERE CASO = 2042 AND TEXTO LIKE '%espera #2%'`),
  ).toEqual([{ TEXTO: '<b>Llamó</b> & espera #2 ' }]);
  await pestana(pagina, 'Timeline').tap();
  await pagina.locator('.historia').getByText('espera #2').waitFor();
});

test('only the manager of an open ticket changes it, and nothing that he could not see', async () => {
  let pagina = await app.abrir('casos?_CASOS_TODOS', { usuario: 'demo' });
  let editar = pagina.getByRole('button', { name: 'Editar', exact: true });
  for (const ajeno of [2040, 2045]) {
    await abrirCaso(pagina, ajeno);
    expect(await editar.isVisible()).toBe(false);
    await tocar(pagina, 'Volver');
  }
  app.kiv3.ejecutar(
    `UPDATE CRM_CASOS SET Req_Area_Solucion = 'Ventas', USER_ASIG = 2, Prioridad_Gerencia = '1' WHERE ID_CASO = 2043`,
  );
  // Two users share the name of the one who has the ticket.
  app.kiv3.ejecutar(
    `UPDATE YEK_SIS_USUARIOS SET (nombres, apellidos) =
       (SELECT nombres, apellidos FROM YEK_SIS_USUARIOS WHERE ID_USUARIO = 1) WHERE ID_USUARIO = 2`,
  );
  await abrirCaso(pagina, 2043);
  await editar.tap();
  await campo(pagina, 'Prioridad').selectOption('Baja');
  await campo(pagina, 'Enfoque').tap();
  const marcados = await pagina.locator('#editar .cambiado .nombre').allInnerTexts();
  expect(marcados.map((uno) => uno.trim())).toEqual(['Área de solución', 'Prioridad', 'Enfoque']);
  app.kiv3.averias.push({ en: /UPDATE CRM_CASOS/, falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Guardar');
  await pestana(pagina, 'Detalle').waitFor();
  expect(caso(2043)).toEqual({ area: 'Ventas', usuario: 2, prioridad: '3', enfoque: 'true', enfocadoPor: 1 });
  await expect.poll(() => filas(pagina).locator('small').first().textContent()).toBe('Prioridad 3');

  await editar.tap();
  await campo(pagina, 'Área de solución').selectOption('Logística');
  app.kiv3.averias.push({ en: /UPDATE CRM_CASOS/, falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  // A colleague changes the rest meanwhile, which went along with it.
  app.kiv3.ejecutar(`UPDATE CRM_CASOS SET USER_ASIG = 5, Prioridad_Gerencia = '2' WHERE ID_CASO = 2043`);
  pagina = await reabrir(pagina);
  editar = pagina.getByRole('button', { name: 'Editar', exact: true });
  await pagina.getByText('Cambios del ticket 2043').waitFor();
  await tocar(pagina, 'Entendido');
  await abrirCaso(pagina, 2043);
  await editar.tap();
  await expect.poll(() => campo(pagina, 'Área de solución').inputValue()).toBe('Logística');
  await campo(pagina, 'Enfoque').tap();
  await tocar(pagina, 'Guardar');
  await pestana(pagina, 'Detalle').waitFor();
  expect(caso(2043)).toEqual({
    area: 'Logística',
    usuario: 5,
    prioridad: '2',
    enfoque: 'false',
    enfocadoPor: 1,
  });
});

test('a new ticket goes out with the places of what was chosen, once, and leads to the open ones', async () => {
  const pagina = await app.abrir('casonuevo', { usuario: 'demo' });
  await campo(pagina, 'Asunto').fill(' \n');
  await tocar(pagina, 'Guardar');
  const faltas = await pagina.locator('.falta .nombre').allInnerTexts();
  expect(faltas.map((una) => una.replace(/\s*Falta/, ''))).toEqual([
    'Producto',
    'Módulo',
    'Versión',
    'Tipo de caso',
    'Prioridad',
    'Patrón de reproducción',
    'Asunto',
    'Descripción',
    'Pasos de reproducción',
  ]);
  // The portal may take its time.
  const responder = await retener(pagina, /listas_modu_ver/);
  await pagina.clock.install();
  await campo(pagina, 'Producto').selectOption('KIV3 ERP');
  await pagina.clock.fastForward(60_000);
  await responder();
  await campo(pagina, 'Módulo').selectOption('Ventas');

  // What belongs to one product is never sent with another.
  app.kiv3.averias.push({ en: 'portalv2/listas_modu_ver', falla: 'error 500', veces: 1 });
  await campo(pagina, 'Producto').selectOption('KIV3 Móvil');
  await tocar(pagina, 'Ok');
  expect(await pagina.locator('#producto option:checked').innerText()).toBe('KIV3 ERP');
  expect(await pagina.locator('#modulo option:checked').innerText()).toBe('Ventas');

  await campo(pagina, 'Producto').selectOption('KIV3 Móvil');
  await campo(pagina, 'Módulo').selectOption('Conteo');
  await campo(pagina, 'Versión').selectOption('5.1');
  await campo(pagina, 'Tipo de caso').selectOption('Consulta');
  await campo(pagina, 'Prioridad').selectOption('Baja');
  await campo(pagina, 'Patrón').selectOption('Siempre');
  await campo(pagina, 'Asunto').fill('No cuenta & cierra ');
  await campo(pagina, 'Descripción').fill('Al leer +10 cajas');
  await campo(pagina, 'Pasos').fill('1. Leer\n2. Leer');
  await tocar(pagina, 'Menú');
  await pagina.locator('#modmenu a', { hasText: 'Inicio' }).first().tap();
  await pagina.getByText('Sus cambios se borrarán').waitFor();
  await tocar(pagina, 'Cancelar');
  await pagina.mouse.click(380, 400);
  // The portal refuses it; then it stores it, but its answer gets lost.
  app.kiv3.averias.push({ en: 'portalv2/grabar_caso', falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.push({ en: 'portalv2/grabar_caso', falla: 'a medias', veces: 1 });
  await pagina.getByRole('button', { name: 'Guardar' }).dblclick();
  await pagina.getByText('Ticket 2064 creado').waitFor();
  await filas(pagina).getByText('2064').waitFor();
  const guardados = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'portalv2/grabar_caso');
  expect(guardados).toHaveLength(2);
  expect([...(guardados[1]?.valores ?? [])].slice(1)).toEqual([
    ['nc_prod', '2'],
    ['nc_ver', '1'],
    ['nc_modu', '3'],
    ['nc_rele', ''],
    ['nc_prio', '3'],
    ['nc_tipo', '2'],
    ['nc_patron', '3'],
    ['nc_so', ''],
    ['nc_asunto', 'No cuenta & cierra '],
    ['nc_descri', 'Al leer +10 cajas'],
    ['nc_pasos', expect.stringMatching(/^1. Leer\r?\n2. Leer$/)],
  ]);
});

test('a ticket that the portal keeps in its own words is stored', async () => {
  const pagina = await app.abrir('casonuevo', { usuario: 'demo' });
  const elegidos = {
    Producto: 'KIV3 ERP',
    Módulo: 'Ventas',
    Versión: '20.9',
    'Tipo de caso': 'Consulta',
    Prioridad: 'Baja',
    Patrón: 'Siempre',
  };
  for (const [nombre, elegido] of Object.entries(elegidos)) await campo(pagina, nombre).selectOption(elegido);
  for (const nombre of ['Asunto', 'Descripción', 'Pasos']) await campo(pagina, nombre).fill('Se cierra 👍');
  app.kiv3.averias.push({
    en: 'portalv2/grabar_caso',
    alterar: (respuesta) => {
      app.kiv3.ejecutar(`UPDATE CRM_CASOS SET REQ_ASUNTO = 'Se cierra ?' WHERE REQ_ASUNTO = 'Se cierra 👍'`);
      return respuesta;
    },
  });
  await tocar(pagina, 'Guardar');
  await filas(pagina).getByText('Se cierra ?').waitFor();
});

test('an unfinished ticket is for the same product after the portal has listed another one before it', async () => {
  const pagina = await app.abrir('casonuevo', { usuario: 'demo' });
  await campo(pagina, 'Producto').selectOption('KIV3 ERP');
  await campo(pagina, 'Módulo').selectOption('Ventas');
  await campo(pagina, 'Versión').selectOption('20.9');
  await campo(pagina, 'Tipo de caso').selectOption('Consulta');
  await campo(pagina, 'Prioridad').selectOption('Baja');
  await campo(pagina, 'Patrón').selectOption('Siempre');
  for (const nombre of ['Asunto', 'Descripción', 'Pasos']) await campo(pagina, nombre).fill('Cobro doble');
  const alPrincipio = (fila: Record<string, string>) => ({
    ...fila,
    c_lis_pro_nom: `KIV3 Nuevo,${fila.c_lis_pro_nom}`,
    c_lis_pro_id: `99,${fila.c_lis_pro_id}`,
    // What is offered no more is chosen anew.
    c_lis_prio_nom: 'Alta',
    c_lis_prio_id: '1',
  });
  app.kiv3.averias.push({
    en: 'portalv2/listas_nuevo_caso',
    alterar: (filas) => (filas as Record<string, string>[]).map(alPrincipio),
  });
  app.kiv3.averias.push({ en: 'portalv2/listas_modu_ver', falla: 'error 500', veces: 1 });
  const otra = await reabrir(pagina);
  await tocar(otra, 'Ok');
  await tocar(otra, 'Reintentar');
  await expect.poll(() => otra.locator('#modulo option:checked').innerText()).toBe('Ventas');
  await tocar(otra, 'Guardar');
  expect(await otra.locator('.falta .nombre').allInnerTexts()).toEqual([
    expect.stringContaining('Prioridad'),
  ]);
  await campo(otra, 'Prioridad').selectOption('Alta');
  await tocar(otra, 'Guardar');
  await otra.getByText(/Ticket \d+ creado/).waitFor();
  expect(Object.fromEntries(pedido('portalv2/grabar_caso')?.valores ?? [])).toMatchObject({
    nc_prod: '2',
    nc_modu: '1',
    nc_tipo: '2',
  });
});

test('a ticket that says what an older one says is another one, also for a writer who may list none', async () => {
  const pagina = await app.abrir('casonuevo', { usuario: 'demo' });
  await campo(pagina, 'Producto').waitFor();
  await pagina.evaluate(() => localStorage.setItem('lista_accesos', '{"TKAbiert":0}'));
  const listas = {
    c_lis_pro_nom: 'KIV3 ERP',
    c_lis_pro_id: '31',
    c_lis_tipo_nom: 'Error,Duda, consulta,Mejora',
    c_lis_tipo_id: '71,72,75',
    c_lis_prio_nom: 'Alta',
    c_lis_prio_id: '1',
  };
  const patrones = { c_lis_patr_nom: 'Siempre', c_lis_patr_id: '9' };
  app.kiv3.averias.push(
    // Which names these ids have, nobody can tell.
    {
      en: 'portalv2/listas_nuevo_caso',
      respuesta: [{ ...listas, ...patrones, c_lis_patr_id: '9,4' }],
      veces: 1,
    },
    { en: 'portalv2/listas_nuevo_caso', respuesta: [{ ...listas, ...patrones }] },
  );
  await pagina.reload();
  await pagina.getByText('El portal no dio esta lista de forma clara').waitFor();
  await pagina.reload();
  const [viejo] = app.kiv3.filas<{ asunto: string; descripcion: string }>(
    `SELECT REQ_ASUNTO asunto, DESCRIPCION descripcion FROM CRM_CASOS JOIN SRV_Casos ON CASO = ID_CASO
     WHERE Estatus = 1 LIMIT 1`,
  );
  await campo(pagina, 'Producto').selectOption('KIV3 ERP');
  await campo(pagina, 'Módulo').selectOption('Ventas');
  await campo(pagina, 'Versión').selectOption('20.9');
  await campo(pagina, 'Tipo de caso').selectOption('Mejora');
  await campo(pagina, 'Prioridad').selectOption('Alta');
  await campo(pagina, 'Patrón').selectOption('Siempre');
  await campo(pagina, 'Asunto').fill(viejo?.asunto ?? '');
  await campo(pagina, 'Descripción').fill(viejo?.descripcion ?? '');
  await campo(pagina, 'Pasos').fill('Leer');
  app.kiv3.averias.push({ en: 'portalv2/grabar_caso', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await pagina.getByText('no guardó').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Guardar');
  await pagina.getByText(/^Ticket \d+ creado$/).waitFor();
  expect(pedido('portalv2/grabar_caso')?.valores.get('nc_tipo')).toBe('3');
  expect(await campo(pagina, 'Asunto').inputValue()).toBe('');
});
