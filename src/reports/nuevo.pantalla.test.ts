import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { dice, pestana, tocar } from '../../tests/manos.ts';
import { tiempo } from '../shell/tiempo.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

/** Gives free expenses amounts that are easy to add. */
function valorar(valores: Record<string, number>): void {
  for (const [codigo, valor] of Object.entries(valores))
    app.kiv3.ejecutar(
      `UPDATE MOVIL_RegistroGastos SET Valor = ?, Codigo_Pres_Informe = '' WHERE Doc_id_Corp = ?`,
      [valor, codigo],
    );
}

const enlaces = (...codigos: string[]) =>
  codigos.map(
    (codigo) =>
      app.kiv3.filas<{ a: string }>(
        `SELECT Codigo_Pres_Informe AS a FROM MOVIL_RegistroGastos WHERE Doc_id_Corp = ?`,
        [codigo],
      )[0]?.a,
  );

const registros = (comentario: string) =>
  app.kiv3.filas<Record<string, unknown>>(
    `SELECT Doc_id_Corp, Tipo_Pres_Inf, Valor_Presupuesto FROM Movil_presupuesto_Informe WHERE comentarios = ?`,
    [comentario],
  );

/** Chooses days of this month. */
async function fechar(pagina: Page, dias: Record<string, string>): Promise<void> {
  for (const [campo, dia] of Object.entries(dias)) {
    await pagina.getByLabel(campo).tap();
    await tocar(pagina, dia);
    await tocar(pagina, 'Aceptar');
  }
}

const periodo = (codigo: string) =>
  app.kiv3.filas(
    'SELECT fecha_desde AS desde, fecha_hasta AS hasta FROM Movil_presupuesto_Informe WHERE Doc_id_Corp = ?',
    [codigo],
  )[0];

async function elegir(pagina: Page, boton: string, ...codigos: string[]): Promise<void> {
  await tocar(pagina, boton);
  for (const codigo of codigos) await pagina.locator('#lista_gastos .ficha', { hasText: codigo }).tap();
  await pagina.getByRole('button', { name: /^Listo: / }).tap();
}

test('a report holds exactly what was chosen, and its total follows', async () => {
  valorar({ GST000001: 10, GST000002: 20.5, GST000003: 5.25, GST000004: 7 });
  const pagina = await app.abrir('new_Informe', { usuario: 'demo' });
  await elegir(pagina, 'Elegir gastos', 'GST000001', 'GST000002', 'GST000003', 'GST000004');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Falta');
  await pagina.getByLabel('Motivo del viaje').fill('Visitas');
  await pestana(pagina, 'Gastos');
  await pagina.locator('#total_gastos', { hasText: '42.75' }).waitFor();
  await tocar(pagina, 'Quitar GST000002');
  await pagina.locator('#total_gastos', { hasText: '22.25' }).waitFor();

  // Nothing is attached to a report that the server refused.
  app.kiv3.averias.push({ en: /INSERT INTO Movil_presupuesto/, falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  expect(enlaces('GST000001', 'GST000003')).toEqual(['', '']);

  // Another device takes one of them first.
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Codigo_Pres_Informe = 'PRE000002' WHERE Doc_id_Corp = 'GST000004'`,
  );
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'No se agregó lo que ya no estaba libre: GST000004');
  await tocar(pagina, 'Ok');
  await dice(pagina, /Se guardó el informe INF\d+/);
  const [informe, otro] = registros('Visitas');
  expect(otro).toBeUndefined();
  expect(informe).toMatchObject({ Tipo_Pres_Inf: 'INF', Valor_Presupuesto: 15.25 });
  const codigo = informe?.Doc_id_Corp;
  expect(enlaces('GST000001', 'GST000002', 'GST000003', 'GST000004')).toEqual([
    codigo,
    '',
    codigo,
    'PRE000002',
  ]);
  await tocar(pagina, 'Ver mis informes');
  await pagina.locator('.ficha', { hasText: String(codigo) }).waitFor();
  expect(await pagina.locator('.ficha').first().innerText()).toContain(codigo);
});

test('a budget is stored once with each of its lines, whatever gets lost on the way', async () => {
  valorar({ GST000005: 60.25 });
  const pagina = await app.abrir('new_ruta_presupuesto', { usuario: 'demo' });
  await fechar(pagina, { 'Fecha Desde': '3', 'Fecha Hasta': '17' });
  await pagina.getByLabel('Valor Presupuesto').fill('1,500');
  await pagina.getByLabel('Comentario').fill("Feria de D'Angelo");
  await pestana(pagina, 'Detalle');
  await dice(pagina, 'Solo números, sin separar los miles');
  await pagina.getByLabel('Valor Presupuesto').fill('200');
  await pestana(pagina, 'Detalle');
  for (const valor of ['100', '50.5', '100']) {
    await tocar(pagina, 'Agregar detalle');
    await pagina.locator('#gastos_selec').getByLabel('Valor').last().fill(valor);
    await pagina.locator('#gastos_selec').getByLabel('Comentarios').last().fill('Taxi');
  }
  await pagina.locator('.en-contra #tot_disponible', { hasText: '-50.50' }).waitFor();
  await tocar(pagina, 'Quitar el detalle 1');
  await tocar(pagina, 'OK');
  await pestana(pagina, 'Gastos');
  await elegir(pagina, 'Agregar gastos', 'GST000005');
  await pagina.locator('.en-contra #valor_diferencia', { hasText: '-10.75' }).waitFor();

  // The server stores the budget, and says that it didn't: the budget is there.
  app.kiv3.averias.push({
    en: /INSERT INTO Movil_presupuesto/,
    alterar: () => [{ ERR: 'Registro en uso' }],
    veces: 1,
  });
  // A line that the server refuses can still be changed.
  app.kiv3.averias.push({ en: /INSERT INTO MOVIL_Detalle/, falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await pestana(pagina, 'Detalle');
  await pagina.locator('#gastos_selec').getByLabel('Comentarios').first().fill('Taxi de vuelta');
  await pestana(pagina, 'Gastos');

  // The server stores a line, and its answer is lost.
  app.kiv3.averias.push({ en: /INSERT INTO MOVIL_Detalle/, falla: 'a medias', veces: 1 });
  expect(enlaces('GST000005')).toEqual(['']);
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el presupuesto PRE/);
  const [presupuesto, otro] = registros("Feria de D'Angelo");
  expect(otro).toBeUndefined();
  expect(presupuesto).toMatchObject({ Tipo_Pres_Inf: 'PR', Valor_Presupuesto: 200 });
  const codigo = String(presupuesto?.Doc_id_Corp);
  expect(enlaces('GST000005')).toEqual([codigo]);
  const mes = tiempo.fecha(new Date()).slice(3);
  expect(periodo(codigo)).toEqual({ desde: `03/${mes}`, hasta: `17/${mes}` });
  expect(
    app.kiv3.filas('SELECT Valor, comentario FROM MOVIL_Detalle_Pres_Informe WHERE Doc_id_corp = ?', [
      codigo,
    ]),
  ).toEqual([
    { Valor: 50.5, comentario: 'Taxi de vuelta' },
    { Valor: 100, comentario: 'Taxi' },
  ]);

  // The plain list shows the same sums. What is taken out there is only out of sight.
  await tocar(pagina, 'Ver mis presupuestos');
  await pagina.getByText(codigo).tap();
  await pagina.locator('#valor_dif .en-contra', { hasText: '$ -10.75' }).waitFor();
  await pestana(pagina, 'Gastos');
  await tocar(pagina, 'Quitar GST000005');
  await tocar(pagina, 'OK');
  await dice(pagina, 'GST000005 ya no se ve aquí, pero sigue en el presupuesto.');
  expect(enlaces('GST000005')).toEqual([codigo]);
});

test('whoever finds on the server what the app could not look up says so, and the rest is stored', async () => {
  let pagina = await app.abrir('new_ruta_presupuesto', { usuario: 'demo' });
  // The first thing that is entered outlives the app already.
  await pagina.getByLabel('Valor Presupuesto').fill('200');
  pagina = await reabrir(pagina);
  await expect.poll(() => pagina.getByLabel('Valor Presupuesto').inputValue()).toBe('200');
  await fechar(pagina, { 'Fecha Desde': '3', 'Fecha Hasta': '17' });
  await pagina.getByLabel('Comentario').fill('Congreso');
  await pestana(pagina, 'Detalle');
  for (const comentario of ['Hotel', 'Cena']) {
    await tocar(pagina, 'Agregar detalle');
    await pagina.locator('#gastos_selec').getByLabel('Valor').last().fill('50');
    await pagina.locator('#gastos_selec').getByLabel('Comentarios').last().fill(comentario);
  }
  await pestana(pagina, 'Gastos');
  app.kiv3.averias.push(
    { en: /^SELECT .* FROM MOVIL_Detalle/, falla: 'error 500' },
    { en: /INSERT INTO MOVIL_Detalle/, falla: 'sin respuesta' },
  );
  await pagina.clock.install();
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'puede que ya tenga el detalle “Hotel”');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.length = 0;
  await tocar(pagina, 'Guardar');
  // Whoever looked before the server is done would find nothing yet.
  await expect
    .poll(async () => {
      await pagina.clock.fastForward(1000);
      return pagina.getByText('Esperando a que el servidor termine').isVisible();
    })
    .toBe(true);
  expect(await pagina.getByText('Ya está en el KIV3').isVisible()).toBe(false);
  await pagina.clock.fastForward(20_000);
  await dice(pagina, 'puede que el servidor ya tenga el detalle “Hotel”');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await dice(pagina, /Se guardó el presupuesto PRE/);
  expect(
    app.kiv3.filas(`SELECT comentario FROM MOVIL_Detalle_Pres_Informe WHERE comentario IN ('Hotel', 'Cena')`),
  ).toEqual([{ comentario: 'Hotel' }, { comentario: 'Cena' }]);
});

test('a report for an expense that was just recorded lacks only its reason', async () => {
  valorar({ GST000006: 12.5, GST000007: 30 });
  for (const [codigo, dia] of [
    ['GST000006', '9/2/2024'],
    ['GST000007', '28/1/2024'],
  ])
    app.kiv3.ejecutar('UPDATE MOVIL_RegistroGastos SET Fecha_Registro = ? WHERE Doc_id_Corp = ?', [
      dia,
      codigo,
    ]);
  const pagina = await app.abrir('new_Informe?GST000006', { usuario: 'demo' });
  await dice(pagina, '$ 12.50');
  await pestana(pagina, 'Gastos');
  await elegir(pagina, 'Agregar gastos', 'GST000007');
  await tocar(pagina, 'Guardar');
  await pagina.getByLabel('Motivo del viaje').fill('Feria');
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el informe INF/);
  const codigo = String(registros('Feria')[0]?.Doc_id_Corp);
  expect(enlaces('GST000006', 'GST000007')).toEqual([codigo, codigo]);
  expect(periodo(codigo)).toEqual({ desde: '28/01/2024', hasta: '09/02/2024' });

  // The device opens the page again days later: the expense was paid outside any report meanwhile.
  valorar({ GST000006: 12.5, GST000008: 5 });
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Estatus_Liquidacion = 'true' WHERE Doc_id_Corp = 'GST000006'`,
  );
  await pagina.reload();
  await elegir(pagina, 'Elegir gastos', 'GST000008');
  await expect.poll(() => pagina.locator('#valor_informe').innerText()).toBe('$ 5.00');
});
