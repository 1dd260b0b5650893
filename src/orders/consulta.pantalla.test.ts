import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

const fila = (c3: number, c6: string, c1 = 'C0002') => ({
  c1,
  c2: `Cliente ${c1}`,
  c3,
  c4: '05/03/2026',
  c6,
});

test('finds the orders of a customer, and shows what one holds and what followed it', async () => {
  const [pedido] = app.kiv3.filas<{ numero: number; cliente: string; nombre: string }>(
    `SELECT contrato_id numero, client_id cliente, NOMBRE_CLIENTE nombre
     FROM CLNT_Pedidos_Principal JOIN CLNT_Ficha_Principal ON CODIGO_CLIENTE_EMPRESA = CLIENT_ID_CORP
     WHERE CORP = '01' AND ORIGIN = '001' AND PEDIDO_CERRADO = 'true'`,
  );
  const { numero = 0, cliente = '', nombre = '' } = pedido ?? {};
  const pagina = await app.abrir('pedidos_consulta', { usuario: 'demo' });
  const consultas: string[] = [];
  pagina.on('request', (una) => una.url().includes('WS_PedidoConf') && consultas.push(una.url()));
  const pestana = (nombre: string) => pagina.getByRole('tab', { name: nombre });

  // Nothing says what to look for.
  await pestana('Pedidos').click();
  expect(await pagina.locator('#fecha1').isVisible()).toBe(true);
  expect(consultas).toEqual([]);

  await pagina.click('#id_cliente');
  await pagina.locator('#consulta_clientes_lista .ficha').first().waitFor();
  await pagina.fill('#consulta_bus', `O'Neil`);
  await pagina.press('#consulta_bus', 'Enter');
  await pagina.getByText('Sin registros').waitFor();
  await pagina.fill('#consulta_bus', cliente);
  await pagina.press('#consulta_bus', 'Enter');
  await pagina.locator('#consulta_clientes_lista .ficha', { hasText: nombre }).click();
  await pagina.locator('#id_cliente .con-foto, #id_cliente .miniatura').waitFor();
  await pagina.getByRole('button', { name: 'Buscar pedidos' }).click();
  const ficha = pagina.locator('#consulta_pedidos .ficha', { hasText: String(numero) });
  await ficha.getByText('Pedido cerrado').waitFor();
  expect(consultas[0]).toContain(
    `&fecha1=undefined%20&fecha2=undefined%20&id_clnt=${cliente}%20&num_ped=%20&`,
  );

  await ficha.click();
  await pagina.locator('#consulta_titulo', { hasText: nombre }).waitFor();
  await pagina.getByText('Guadalajara Matriz').waitFor();
  const importe = async (id: string) => Number((await pagina.textContent(id))?.replaceAll(',', ''));
  const [subtotal, impuestos, total] = await Promise.all(
    ['#consulta_subtotal', '#consulta_impuestos', '#consulta_total'].map(importe),
  );
  expect(subtotal).toBeGreaterThan(0);
  expect(total).toBeCloseTo((subtotal ?? 0) + (impuestos ?? 0), 2);
  await pestana('Trazabilidad').click();
  await pagina.getByText('Remisión').waitFor();

  await pagina.getByRole('button', { name: 'Volver' }).click();
  await pagina.getByRole('button', { name: 'Buscar pedidos' }).waitFor();
  expect(await pestana('Detalle').isVisible()).toBe(false);
});

test('what comes late or not at all stays with the order that asked', async () => {
  const pagina = await app.abrir('pedidos_consulta', { usuario: 'demo' });
  const numeros = app.kiv3.filas<{ contrato_id: number; client_id: string }>(
    `SELECT contrato_id, client_id FROM CLNT_Pedidos_Principal WHERE CORP = '01' ORDER BY 1 LIMIT 2`,
  );
  const [a, b] = numeros.map(({ contrato_id, client_id }) => fila(contrato_id, 'Ve', client_id));
  // A server may write a number with decimals.
  const conDecimales = { ...b, c3: `${b?.c3}.00` };
  app.kiv3.averias.push({
    en: 'WS_PedidoConf',
    respuesta: [conDecimales, fila(9, 'Xx'), a, null, fila(1, 'Ro')],
  });
  const fichas = pagina.locator('#consulta_pedidos .ficha');
  await pagina.fill('#num_ped', '1');
  await pagina.press('#num_ped', 'Enter');
  await fichas.last().waitFor();
  expect(await pagina.textContent('#consulta_num')).toBe('4');
  expect(await fichas.count(), 'a state that nobody knows').toBe(3);

  // The first order's products are slower than the user.
  const linea = { pr_cod: 'TARDE', pr_nom: 'Tarde', pr_cant: 1, pr_pre_tot: 1, imp2: 0 };
  app.kiv3.averias.push({ en: 'WS_Consu_Ped', respuesta: [linea], espera: 1500, veces: 1 });
  const tarde = pagina.waitForResponse(
    (una) => una.url().includes(`WS_Consu_Ped`) && una.url().endsWith(`=${a?.c3}`),
  );
  await fichas.nth(1).click();
  await pagina.getByText('Guadalajara Matriz').waitFor();
  await pagina.getByRole('tab', { name: 'Pedidos' }).click();
  app.kiv3.averias.push({ en: 'WS_Consu_Ped', falla: 'error 500', veces: 1 });
  await fichas.nth(2).click();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await (await tarde).finished();
  expect(await pagina.getByText('TARDE').count()).toBe(0);
  await pagina.getByRole('button', { name: 'Reintentar' }).click();
  await pagina.locator('#consulta_total').waitFor();

  // An order that is no more, and one that the server doesn't know.
  await pagina.getByRole('tab', { name: 'Pedidos' }).click();
  await fichas.first().click();
  await pagina.getByText('Este pedido no está confirmado, o fue anulado.').waitFor();
  await pagina.getByRole('tab', { name: 'Trazabilidad' }).click();
  const desconocido = 'Numero de Pedido no se encuentra en BD';
  await pagina.getByText(desconocido).waitFor();
  // It takes the place of documents, too.
  app.kiv3.averias.push({
    en: 'WS_Ped_Trasa',
    respuesta: [{ tr_tipo: 'Factura huérfana', tr_num: 7 }, { ERR: desconocido }],
    veces: 1,
  });
  await pagina.getByRole('tab', { name: 'Detalle' }).click();
  const otra = pagina.waitForResponse(/WS_Ped_Trasa/);
  await pagina.getByRole('tab', { name: 'Trazabilidad' }).click();
  await (await otra).finished();
  await pagina.getByText(desconocido).waitFor();
  expect(await pagina.getByText('Factura huérfana').count()).toBe(0);
});
