import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { discoLento, reabrir, usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';
import { tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const filas = (pagina: Page) => pagina.locator('#modyek_proy .tanda > *');
const campo = (pagina: Page, etiqueta: string) => pagina.getByLabel(new RegExp(`^\\s*${etiqueta}`));

/** The value beside a label in the view in sight. */
const valor = (pagina: Page, etiqueta: string) =>
  pagina.locator('.dato:visible', { has: pagina.getByText(etiqueta, { exact: true }) }).locator('dd');

async function nuevoTrabajo(pagina: Page): Promise<void> {
  await pagina.getByRole('tab', { name: 'Gestión' }).tap();
  await pagina.getByText('Registros de trabajo').tap();
  await tocar(pagina, 'Nuevo registro de trabajo');
}

/** Writes the same into all that a work record must have but its signature. */
async function llenarTrabajo(pagina: Page, texto: string): Promise<void> {
  for (const etiqueta of [
    'Actividades',
    'Observaciones del consultor',
    'Observaciones del cliente',
    'Quién firma',
  ])
    await campo(pagina, etiqueta).fill(texto);
}

async function firmar(pagina: Page): Promise<void> {
  await campo(pagina, 'Firma del cliente').tap();
  await pagina.getByLabel('Firma', { exact: true }).tap();
  await tocar(pagina, 'Guardar firma');
  await pagina.getByRole('button', { name: /^Quitar Firma_/ }).waitFor();
}

async function abrirProyecto(pagina: Page, nombre: string): Promise<void> {
  await tocar(pagina, 'Búsqueda');
  await filas(pagina).getByText(nombre, { exact: true }).tap();
  await expect.poll(() => valor(pagina, 'ID proyecto').innerText()).toMatch(/^\d+$/);
}

test('filters narrow the search together, and the looks show the same projects, with the fields that the server names', async () => {
  const { kiv3 } = app;
  const ids = (condicion: string) =>
    kiv3
      .filas<{ id: number }>(`SELECT id_proyecto id FROM YEK_PROY_PROYECTOS WHERE ${condicion}`)
      .map(({ id }) => id)
      .sort((a, b) => a - b);
  // Another company's area has the number of one of ours.
  kiv3.ejecutar(`INSERT INTO YEK_PROY_AREAS (id_area, Nombre, Id_Empresa) VALUES (2, 'Otra', '02')`);
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  const vistos = async () =>
    (await filas(pagina).locator('strong').allInnerTexts())
      .map((texto) => Number.parseInt(texto, 10))
      .sort((a, b) => a - b);

  await tocar(pagina, 'Buscar');
  await pagina.getByText('Seleccione una opción, para realizar la búsqueda').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Proyectos por Área');
  await tocar(pagina, 'Sistemas');
  const areas = /^SELECT YEK_PROY_AREAS.id_area.*:alGen1/;
  expect(kiv3.peticiones.some(({ valores }) => areas.test(valores.get('vSQL') ?? ''))).toBe(true);
  await tocar(pagina, 'Proyecto por Usuario Responsable');
  await pagina.getByRole('searchbox', { name: 'Buscar usuario' }).fill('omar');
  await pagina.locator('#user_yek').getByText('Omar Núñez Rivas').tap();
  await tocar(pagina, 'Elegir');
  await tocar(pagina, 'Estatus');
  await tocar(pagina, 'Abiertos');
  await tocar(pagina, 'Buscar');
  const [omar] = kiv3.filas<{ id: number }>(
    `SELECT ID_USUARIO id FROM YEK_SIS_USUARIOS WHERE nombres = 'Omar'`,
  );
  const suyos = ids(`id_area = 2 AND estatus = '1' AND User_Asig = ${omar?.id}`);
  expect(suyos.length).toBeGreaterThan(0);
  await expect.poll(vistos).toEqual(suyos);

  await tocar(pagina, 'Vistas');
  await tocar(pagina, 'Matricial');
  // The fields of the group that was left come after those of the chosen one.
  const soltar = await retener(pagina, /lis_c/);
  await campo(pagina, 'Área adicional').selectOption('SEGUIMIENTO');
  await campo(pagina, 'Área adicional').selectOption('CONTRATO');
  await pagina.getByText('Garantía', { exact: true }).waitFor();
  await soltar();
  await expect
    .poll(() => pagina.getByRole('columnheader').allInnerTexts())
    .toEqual(expect.arrayContaining(['ID', 'Nombre Proyecto', 'Gerente', 'Folio de contrato', 'Garantía']));

  // The list of a large company is whole, though no server takes an address with all its ids.
  kiv3.ejecutar(`WITH RECURSIVE n(i) AS (SELECT 100001 UNION ALL SELECT i + 1 FROM n WHERE i < 101200)
    INSERT INTO YEK_PROY_PROYECTOS (id_proyecto, id_empresa, nombre) SELECT i, '01', 'Obra ' || i FROM n`);
  kiv3.ejecutar(`INSERT INTO SRV_AreaValores (AREA, id_reg, c66) VALUES (14, 101200, 'Folio de la última')`);
  await tocar(pagina, 'Listar todos');
  await expect.poll(() => pagina.locator('#modproy_num').innerText()).toBe(String(ids('1').length));
  await pagina.getByRole('searchbox', { name: 'Buscar proyecto' }).fill('101200');
  await pagina.getByText('Folio de la última').waitFor();
  const largos = kiv3.peticiones.map(({ servicio, consulta }) =>
    servicio === 'ws_aa/val_lis' ? consulta.length : 0,
  );
  expect(Math.max(...largos)).toBeLessThan(8000);
  kiv3.ejecutar('DELETE FROM YEK_PROY_PROYECTOS WHERE id_proyecto > 100000');

  await pagina.getByRole('searchbox', { name: 'Buscar proyecto' }).fill('ÑANDÚ viajes');
  const campos = ['Riesgos', 'Presupuesto', 'Proveedor', 'Sede', 'Patrocinador'];
  await campo(pagina, 'Área adicional').selectOption('SEGUIMIENTO');
  await pagina.getByText(campos.map((nombre) => `${nombre} 5`).join('')).waitFor();
  await campo(pagina, 'Área adicional').selectOption('CONTRATO');
  await pagina.getByText('Ñandú Viajes: punto de venta', { exact: true }).dblclick();
  await expect.poll(() => valor(pagina, 'Garantía').innerText()).toBe('Garantía 5');
  expect(await valor(pagina, 'Duración').innerText()).toBe('No hay fechas');
});

test('what comes late for one project never shows in the next, and activities stand in their tree, however many', async () => {
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  const soltar = await retener(pagina, /YEK_PROY_AREAS/);
  await abrirProyecto(pagina, '2 Bodega de tránsito en Tonalá');
  await tocar(pagina, 'Volver');
  app.kiv3.ejecutar('UPDATE YEK_PROY_PROYECTOS SET id_area = 0 WHERE id_proyecto = 3');
  await filas(pagina).getByText('3 Código de barras en recibo', { exact: true }).tap();
  await expect.poll(() => valor(pagina, 'Área').innerText()).toBe('Ninguno');
  await soltar();
  expect(await valor(pagina, 'Área').innerText()).toBe('Ninguno');

  app.kiv3.averias.push({ en: /YEK_PROY_ACTIVIDADES/, falla: 'rechazo', veces: 1 });
  await pagina.getByRole('tab', { name: 'Gantt' }).tap();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Reintentar');
  await pagina.getByText('Cableado y antenas').waitFor();
  const actividades = pagina.locator('.gantt .fila');
  expect(await actividades.count()).toBe(9);
  // One was never planned.
  expect(await pagina.locator('.gantt .barra').count()).toBe(8);

  app.kiv3.ejecutar(`WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1000)
    INSERT INTO YEK_PROY_ACTIVIDADES
      (id_proy_actividad, id_proyecto, nombre, nume_orden, nume_padre, fecha_inicio_plan, tiempo_planificado)
    SELECT 90000 + i, 3, 'Tarea ' || i, 100 + i, 0, (1 + i % 28) || '/' || (1 + i % 12) || '/2026', 48 FROM n`);
  await pagina.getByRole('tab', { name: 'Gantt' }).tap();
  await pagina.getByText('Tarea 1', { exact: true }).waitFor();
  expect(await actividades.count()).toBeLessThan(200);
  await pagina.locator('.rejilla:visible').evaluate((tabla) => tabla.scrollTo(0, 9000));
  const fila = actividades.filter({ hasText: 'Tarea 200' });
  await fila.waitFor();
  await tocar(pagina, 'Columnas');
  await pagina.getByRole('switch', { name: 'Inicio' }).tap();
  await fila.getByText(/^\d\d-\d\d-2026$/).waitFor();
  // The menu has closed, and the user is where he was.
  expect(await pagina.getByRole('switch').count()).toBe(0);
  expect((await fila.boundingBox())?.y).toBeLessThan(844);

  // A tap on a task leads to its bar.
  const barra = fila.locator('.barra');
  await fila.getByText('Tarea 200').tap();
  await expect.poll(async () => (await barra.boundingBox())?.x).toBeLessThan(390);
  expect((await barra.boundingBox())?.x).toBeGreaterThan(150);
});

test('a work record is stored once, under a number that is still free, and the signature follows it', async () => {
  const { kiv3 } = app;
  const guardados = () =>
    kiv3.filas(
      `SELECT id_reg_traba id, id_usuario usuario, nombre_consultor nombre, actividades, observaciones_consul consultor,
         observaciones_cliente cliente, persona_firma_nomb firma
       FROM YEK_Proy_Reg_Traba_Cab WHERE actividades LIKE 'Cambio de%'`,
    );
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  await abrirProyecto(pagina, '1 Ampliación de la cámara fría');
  await nuevoTrabajo(pagina);
  await tocar(pagina, 'Guardar');
  await expect.poll(() => pagina.getByText('Falta', { exact: true }).count()).toBe(4);

  await campo(pagina, 'Actividades').fill("Cambio de 'switch' & 100% probado");
  await campo(pagina, 'Observaciones del consultor').fill(' ');
  await campo(pagina, 'Observaciones del cliente').fill("Conforme:\n+2 'racks' = 100 %");
  await campo(pagina, 'Quién firma').fill('Beatriz Zúñiga');
  await campo(pagina, 'Consultor').tap();
  await pagina.locator('#user_yek').getByText('Omar Núñez Rivas').tap();
  await tocar(pagina, 'Elegir');
  await firmar(pagina);

  // Another device takes the number that the form showed.
  kiv3.ejecutar('INSERT INTO YEK_Proy_Reg_Traba_Cab (id_reg_traba, id_proyecto) VALUES (58, 9)');
  // The server stores it, but its answer gets lost; then it refuses the signature.
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  kiv3.averias.push({ en: '4DACTION/Web_GetFile_Gen', falla: 'rechazo', veces: 1 });
  kiv3.averias.push({ en: /INSERT INTO/, falla: 'a medias', hasta, veces: 1 });
  await pagina.getByRole('button', { name: 'Guardar', exact: true }).dblclick();
  // A third one stores his under the next number while ours is on its way.
  await expect.poll(() => kiv3.averias.length).toBe(1);
  kiv3.ejecutar('INSERT INTO YEK_Proy_Reg_Traba_Cab (id_reg_traba, id_proyecto) VALUES (59, 8)');
  soltar();
  await tocar(pagina, 'Ok');
  await pagina.getByText('Falta enviar la firma').waitFor();
  kiv3.averias.push({ en: '4DACTION/Web_GetFile_Gen', falla: 'corte' });
  await tocar(pagina, 'Guardar');
  await pagina.getByText('Guarda otra vez para que tenga “Firma”').waitFor();
  kiv3.averias.length = 0;
  await tocar(pagina, 'Ok');
  // Nobody knows how such a server says that it took a file.
  kiv3.averias.push({ en: '4DACTION/Web_GetFile_Gen', alterar: () => '', veces: 1 });
  await tocar(pagina, 'Guardar');
  await expect.poll(() => valor(pagina, 'Consultor').innerText()).toBe('Omar Núñez Rivas');
  expect(guardados()).toEqual([
    {
      id: 60,
      usuario: expect.any(Number),
      nombre: 'Omar Núñez Rivas',
      actividades: "Cambio de 'switch' & 100% probado",
      consultor: ' ',
      cliente: "Conforme:\n+2 'racks' = 100 %",
      firma: 'Beatriz Zúñiga',
    },
  ]);
  expect(kiv3.filas('SELECT REGISTRO, CAMPO FROM SRV_Campos')).toEqual([{ REGISTRO: 60, CAMPO: 7 }]);
});

test('a signature goes below its own record, also when its text was changed meanwhile and an older one says the same', async () => {
  const { kiv3 } = app;
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  await abrirProyecto(pagina, '1 Ampliación de la cámara fría');
  await nuevoTrabajo(pagina);
  await llenarTrabajo(pagina, 'Visita de rutina');
  await firmar(pagina);
  // The server stores it, and says that it didn't.
  kiv3.averias.push({ en: /INSERT INTO/, alterar: () => [{ ERR: 'Registro en uso' }], veces: 1 });
  kiv3.averias.push({ en: '4DACTION/Web_GetFile_Gen', falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  const [suyo] = kiv3.filas<{ id: number }>(
    "SELECT id_reg_traba id FROM YEK_Proy_Reg_Traba_Cab WHERE actividades = 'Visita de rutina'",
  );
  kiv3.ejecutar(
    `INSERT INTO YEK_Proy_Reg_Traba_Cab (id_reg_traba, id_proyecto, id_usuario, actividades)
     SELECT 7, id_proyecto, id_usuario, actividades FROM YEK_Proy_Reg_Traba_Cab WHERE id_reg_traba = ?`,
    [suyo?.id],
  );
  kiv3.ejecutar("UPDATE YEK_Proy_Reg_Traba_Cab SET actividades = 'Revisada' WHERE id_reg_traba = ?", [
    suyo?.id,
  ]);
  await tocar(pagina, 'Guardar');
  await pagina.getByText('Revisada').waitFor();
  expect(kiv3.filas('SELECT REGISTRO FROM SRV_Campos').at(-1)).toEqual({ REGISTRO: suyo?.id });
});

test('a customer signs once, even when the session ends before the record is stored', async () => {
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  const abrir = async () => {
    await abrirProyecto(pagina, '3 Código de barras en recibo');
    await nuevoTrabajo(pagina);
  };
  await abrir();
  await llenarTrabajo(pagina, 'Capacitación');
  await firmar(pagina);
  app.kiv3.averias.push({ en: /INSERT INTO/, respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index/);
  await entrar(pagina);
  await pagina.goto(pagina.url().replace('inicio', 'gantt'));
  await pagina.getByText('Registro de trabajo de Código de barras en recibo').waitFor();
  await tocar(pagina, 'Entendido');
  await abrir();
  await pagina.getByRole('button', { name: /^Quitar Firma_/ }).waitFor();
  await tocar(pagina, 'Guardar');
  await expect.poll(() => valor(pagina, 'Actividades').innerText()).toBe('Capacitación');

  // Where nobody signs, the record's number is nothing to wait for.
  await tocar(pagina, 'Nuevo registro de trabajo');
  await llenarTrabajo(pagina, 'Sin firma');
  app.kiv3.averias.push({ en: /WHERE id_reg_traba/, falla: 'rechazo' });
  await tocar(pagina, 'Guardar');
  await expect.poll(() => valor(pagina, 'Actividades').allInnerTexts()).toContain('Sin firma');
});

test('a work record that is corrected after a lost answer stays one, and keeps its signature', async () => {
  const { kiv3 } = app;
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  await abrirProyecto(pagina, '3 Código de barras en recibo');
  await nuevoTrabajo(pagina);
  await llenarTrabajo(pagina, 'Mantenimento');
  await firmar(pagina);
  kiv3.averias.push(
    { en: /INSERT INTO/, falla: 'sin respuesta', veces: 1 },
    { en: /WHERE id_reg_traba/, falla: 'corte' },
  );
  await tocar(pagina, 'Guardar');
  await pagina.getByText('No se pudo comprobar').waitFor();
  kiv3.averias.length = 0;
  await tocar(pagina, 'Ok');
  await campo(pagina, 'Actividades').fill('Mantenimiento');
  // Some servers tell with a page that they took a file.
  kiv3.averias.push({ en: '4DACTION/Web_GetFile_Gen', alterar: () => '<p>Archivo recibido</p>', veces: 1 });
  await tocar(pagina, 'Guardar');
  await expect.poll(() => valor(pagina, 'Actividades').allInnerTexts()).toContain('Mantenimiento');
  const [suyo, ...otros] = kiv3.filas<{ id: number; actividades: string }>(
    "SELECT id_reg_traba id, actividades FROM YEK_Proy_Reg_Traba_Cab WHERE actividades LIKE 'Manteni%'",
  );
  expect([suyo?.actividades, otros]).toEqual(['Mantenimiento', []]);
  expect(kiv3.filas('SELECT REGISTRO FROM SRV_Campos').at(-1)).toEqual({ REGISTRO: suyo?.id });
});

test('a work record is stored once when the app ends before the device has noted that it is', async () => {
  const { kiv3 } = app;
  const guardados = () =>
    kiv3.filas("SELECT 1 FROM YEK_Proy_Reg_Traba_Cab WHERE actividades = 'Inventario'").length;
  const abrir = async (pagina: Page) => {
    await abrirProyecto(pagina, '3 Código de barras en recibo');
    await nuevoTrabajo(pagina);
  };
  let pagina = await app.abrir('gantt', { usuario: 'demo' });
  await abrir(pagina);
  await llenarTrabajo(pagina, 'Inventario');
  await firmar(pagina);
  await discoLento(pagina);
  // The record is there, and the app looks for its number.
  kiv3.averias.push({ en: /WHERE id_reg_traba/, falla: 'corte', veces: 1 });
  await tocar(pagina, 'Guardar');
  await expect.poll(() => kiv3.averias.length, { interval: 10 }).toBe(0);
  pagina = await reabrir(pagina, { alInstante: true });
  expect(guardados()).toBe(1);
  await tocar(pagina, 'Entendido');
  await abrir(pagina);
  await expect.poll(() => campo(pagina, 'Actividades').inputValue()).toBe('Inventario');
  await pagina.getByText(/El registro \d+ no está completo/).waitFor();
  await tocar(pagina, 'Guardar');
  await expect.poll(() => valor(pagina, 'Actividades').allInnerTexts()).toContain('Inventario');
  expect(guardados()).toBe(1);
});

test('a document stays in the form until the server has it, and its copy until the user deletes it', async () => {
  const pagina = await app.abrir('gantt', { usuario: 'demo' });
  await abrirProyecto(pagina, '4 Inventario cíclico con lectores');
  await pagina.getByRole('tab', { name: 'Gestión' }).tap();
  await tocar(pagina, 'Agregar documento');
  const eleccion = pagina.waitForEvent('filechooser');
  await tocar(pagina, 'Elegir archivo');
  await (await eleccion).setFiles({
    name: 'Acta #1.PDF',
    mimeType: 'application/pdf',
    buffer: Buffer.alloc(1536, 'a'),
  });
  await campo(pagina, 'Comentario').fill('Firmada');
  app.kiv3.averias.push({ en: '4DACTION/Web_GetFile_Gen', falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Seguir aquí');
  await tocar(pagina, 'Guardar');
  await pagina.locator('#g_opciones').getByText('1.5 Kb').waitFor();
  await tocar(pagina, 'Descargar');
  await pagina.getByRole('button', { name: 'Abrir' }).waitFor();
  await pagina.reload();
  await abrirProyecto(pagina, '4 Inventario cíclico con lectores');
  await pagina.getByRole('tab', { name: 'Gestión' }).tap();
  await tocar(pagina, 'Eliminar');
  await pagina.getByRole('button', { name: 'Descargar' }).waitFor();
});
