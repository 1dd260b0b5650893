import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { entrar, recordarSesion } from '../../tests/entrar.ts';
import { dice, tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const valorDe = (codigo: string) =>
  app.kiv3.filas<{ v: number }>(
    'SELECT Valor_Presupuesto AS v FROM Movil_presupuesto_Informe WHERE Doc_id_Corp = ?',
    [codigo],
  )[0]?.v;

/** The changes that the server was asked for since the last time. */
const cambios = () =>
  app.kiv3.peticiones
    .splice(0)
    .map(({ valores }) => valores.get('vSQL') ?? '')
    .filter((sentencia) => /^(UPDATE|INSERT)/.test(sentencia));

async function editar(pagina: Page, codigo: string): Promise<void> {
  await pagina.getByRole('button', { name: codigo }).tap();
  await tocar(pagina, 'Editar');
}

async function abrir(lista: string, codigo: string): Promise<Page> {
  const pagina = await app.abrir(lista, { usuario: 'demo' });
  await editar(pagina, codigo);
  return pagina;
}

async function agregar(pagina: Page, codigo: string): Promise<void> {
  await tocar(pagina, 'Agregar gastos');
  await pagina.locator('#lista_gastos .ficha', { hasText: codigo }).tap();
  await pagina.getByRole('button', { name: /^Listo: / }).tap();
}

test('a report’s total is what its expenses add up to, whatever was stored before', async () => {
  // The form of a new report stores the total first. It was left before one of the two was attached.
  app.kiv3.ejecutar(`UPDATE MOVIL_RegistroGastos SET Codigo_Pres_Informe = ''
    WHERE Codigo_Pres_Informe = 'INF000001' AND Doc_id_Corp <> 'GST000012'`);
  app.kiv3.ejecutar(`UPDATE Movil_presupuesto_Informe SET Valor_Presupuesto = 112.5, Tipo_Pres_Inf = 'IN'
    WHERE Doc_id_Corp = 'INF000001'`);
  app.kiv3.ejecutar(`UPDATE MOVIL_RegistroGastos SET Valor = 12.5 WHERE Doc_id_Corp = 'GST000001'`);
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Valor = 100, Estatus_Liquidacion = 'true' WHERE Doc_id_Corp = 'GST000012'`,
  );
  const pagina = await abrir('Listado_informes', 'INF000001');
  const editor = pagina.locator('#modclienteedicion');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await agregar(pagina, 'GST000001');
  await agregar(pagina, 'GST000002');
  await tocar(pagina, 'Quitar GST000002');
  await dice(pagina, '112.50');
  await tocar(pagina, 'Quitar GST000012');
  await dice(pagina, 'GST000012 ya está liquidado');
  await tocar(pagina, 'Quitar');
  // What was taken out doesn't count any more.
  await editor.locator('.fila-total', { hasText: 'Total$ 12.50' }).waitFor();

  app.kiv3.averias.push({ en: /UPDATE Movil_presupuesto/, falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await editor.getByRole('button', { name: 'Volver' }).tap();
  await dice(pagina, /su total no. ¿Está seguro?/);
  await tocar(pagina, 'Cancelar');

  // The expenses have moved by then, and the total still has to follow after another login.
  app.kiv3.averias.push({
    en: /UPDATE Movil_presupuesto/,
    respuesta: [{ ERR: 'Sesion no valida' }],
    veces: 1,
  });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'ha reiniciado el Servidor');
  await tocar(pagina, 'Ok');
  await entrar(pagina);
  await pagina.goto(pagina.url().replace('inicio', 'Listado_informes'));
  await tocar(pagina, 'Entendido');
  await editar(pagina, 'INF000001');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await dice(pagina, /^\$ 12\.50$/);
  await tocar(pagina, 'Guardar');
  await editor.waitFor({ state: 'hidden' });
  await dice(pagina, /^\$ 12\.50$/);
  expect(valorDe('INF000001')).toBe(12.5);
  await pagina.locator('#modclidetal').getByRole('tab', { name: 'Gastos' }).tap();
  await dice(pagina, 'GST000001');
  expect(await pagina.locator('#modclidetal').getByText('GST000012').count()).toBe(0);

  await tocar(pagina, 'Liquidar');
  await dice(pagina, '¿Está seguro de que desea liquidar el Informe INF000001?');
  await tocar(pagina, 'OK');
  await dice(pagina, 'no se puede liquidar desde aquí. No cambió nada.');
});

test('a budget’s amount is its own, and a save without changes writes nothing', async () => {
  const pagina = await abrir('Listado_presupuestos', 'PRE000001');
  const editor = pagina.locator('#modclienteedicion');
  cambios();
  app.kiv3.ejecutar(
    `UPDATE Movil_presupuesto_Informe SET comentarios = 'De un colega' WHERE Doc_id_Corp = 'PRE000001'`,
  );
  await tocar(pagina, 'Guardar');
  await pagina.locator('#modclidetal').getByText('De un colega').waitFor();
  await dice(pagina, 'Tipo Gasto');
  expect(cambios()).toEqual([]);

  await tocar(pagina, 'Editar');
  await editor.getByLabel('Valor Presupuesto').fill('1,800');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Solo números, sin separar los miles');
  await editor.getByLabel('Valor Presupuesto').fill('1800');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await agregar(pagina, 'GST000003');
  await tocar(pagina, 'Guardar');
  await pagina.locator('#modclidetal').getByText('$ 1,800.00').waitFor();
  expect(cambios()).toHaveLength(2);
  expect(valorDe('PRE000001')).toBe(1800);

  // The server attaches an expense, and no answer tells; then the user doesn't want it any more.
  await tocar(pagina, 'Editar');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await agregar(pagina, 'GST000004');
  app.kiv3.averias.push({ en: /MOVIL_RegistroGastos SET/, falla: 'a medias', veces: 1 });
  const callar = app.kiv3.averias.push({ en: /^SELECT Codigo_Pres_Informe/, falla: 'corte' });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.length = callar - 2;
  await tocar(pagina, 'Quitar GST000004');
  await tocar(pagina, 'Guardar');
  await editor.waitFor({ state: 'hidden' });
  const atados = () =>
    app.kiv3.filas(`SELECT Doc_id_Corp FROM MOVIL_RegistroGastos
      WHERE Codigo_Pres_Informe = 'PRE000001' AND Doc_id_Corp IN ('GST000003', 'GST000004')`);
  expect(atados()).toEqual([{ Doc_id_Corp: 'GST000003' }]);

  // The same with another login in between, after which the budget itself shows the expense.
  await tocar(pagina, 'Editar');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await agregar(pagina, 'GST000004');
  const volverAEntrar = await recordarSesion(pagina);
  app.kiv3.averias.push(
    { en: /UPDATE MOVIL_RegistroGastos/, falla: 'a medias', veces: 1 },
    {
      en: /^SELECT Codigo_Pres_Informe/,
      respuesta: [{ ERR: 'Sesion no valida' }],
      veces: 1,
    },
  );
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'ha reiniciado el Servidor');
  await tocar(pagina, 'Ok');
  await volverAEntrar('Listado_presupuestos');
  await tocar(pagina, 'Entendido');
  await editar(pagina, 'PRE000001');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await tocar(pagina, 'Quitar GST000004');
  await tocar(pagina, 'Quitar');
  await tocar(pagina, 'Guardar');
  await editor.waitFor({ state: 'hidden' });
  expect(atados()).toEqual([{ Doc_id_Corp: 'GST000003' }]);
});

test('after a lost answer the old value counts as a change too', async () => {
  app.kiv3.ejecutar(
    `UPDATE Movil_presupuesto_Informe SET Valor_Presupuesto = 6000 WHERE Doc_id_Corp = 'PRE000002'`,
  );
  const pagina = await abrir('Listado_presupuestos', 'PRE000002');
  const valor = pagina.locator('#modclienteedicion').getByLabel('Valor Presupuesto');
  await valor.fill('60000');
  app.kiv3.averias.push(
    { en: /^UPDATE Movil_presupuesto/, falla: 'a medias', veces: 1 },
    { en: /^SELECT Valor_Presupuesto/, falla: 'corte' },
  );
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.length = 0;
  await valor.fill('6000.00');
  await tocar(pagina, 'Guardar');
  await valor.waitFor({ state: 'hidden' });
  expect(valorDe('PRE000002')).toBe(6000);
});

test('an expense that is taken out again leaves the report although it may still be on its way there', async () => {
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Codigo_Pres_Informe = '' WHERE Doc_id_Corp = 'GST000005'`,
  );
  const pagina = await abrir('Listado_informes', 'INF000001');
  const editor = pagina.locator('#modclienteedicion');
  await editor.getByRole('tab', { name: 'Gastos' }).tap();
  await agregar(pagina, 'GST000005');
  app.kiv3.averias.push({ en: /^UPDATE MOVIL_RegistroGastos/, falla: 'corte', veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'hasta ahora no tiene el cambio');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Quitar GST000005');
  cambios();
  await pagina.clock.install();
  await tocar(pagina, 'Guardar');
  await expect
    .poll(async () => {
      await pagina.clock.fastForward(2000);
      return editor.isVisible();
    })
    .toBe(false);
  expect(cambios()[0]).toMatch(/SET Codigo_Pres_Informe=''.*GST000005/s);
});
