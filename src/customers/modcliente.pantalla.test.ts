import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const elegirCliente = async (pagina: Page, documento = 'Cliente del pedido') => {
  await pagina.getByRole('button', { name: documento }).click();
  await pagina.locator('#modclibusq').waitFor();
};

const buscar = async (pagina: Page, texto: string) => {
  await pagina.fill('#modcli_bus', texto);
  await pagina.press('#modcli_bus', 'Enter');
};

const filas = (pagina: Page) => pagina.locator('#modcli_clientes .ficha');

test('a form picks a customer and gets the whole row', async () => {
  const pagina = await app.abrir('modcliente.muestra', { usuario: 'demo' });
  await elegirCliente(pagina);
  expect(await pagina.locator('#v_pedido_nuevo').isVisible()).toBe(false);
  await buscar(pagina, 'lupita');
  await filas(pagina).first().waitFor();
  const [cliente] = app.kiv3.filas(
    `SELECT CODIGO_CLIENTE c1, NOMBRE_CLIENTE c2, IDENTIFICACION_FISCAL c3, PRICELIST c4, balance c9,
       CODIGO_CLIENTE_EMPRESA c10, E_MAIL c12, bloqueadopedidos c13
     FROM CLNT_Ficha_Principal WHERE EMPRESA = '01' AND NOMBRE_CLIENTE = 'Hotel Doña Lupita'`,
  );
  await pagina.getByText('Hotel Doña Lupita').click();
  expect(JSON.parse((await pagina.textContent('#elegido')) ?? '')).toMatchObject(cliente as object);
  expect(await pagina.locator('#modclibusq').isVisible()).toBe(false);
});
