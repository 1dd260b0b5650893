import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('a sale needs its whole head before its products, and is given up only on purpose', async () => {
  const pagina = await app.abrir('ventaoffline', { usuario: 'demo' });
  const pestana = (nombre: string) => pagina.getByRole('tab', { name: nombre });
  const falta = pagina.locator('.campo b', { hasText: 'Falta' });
  app.kiv3.averias.push({ en: /SIST_Lista_1/, falla: '404', veces: 1 });
  await pagina.click('#nuevopedido');
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.locator('#bodegas option', { hasText: 'Cámara fría' }).waitFor({ state: 'attached' });
  await pestana('Productos').click();
  expect(await falta.count()).toBe(7);
  expect(await pestana('Resumen').isDisabled()).toBe(true);

  await pagina.click('#clinped');
  await pagina.fill('#modcli_bus', 'C0002');
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modcli_clientes .ficha').click();
  await pagina.locator('#clinped', { hasText: 'Abarrotes Doña Lupita' }).waitFor();
  for (const id of ['fechapedido', 'fechavalidez', 'fechaentrega']) {
    await pagina.click(`#${id}`);
    await pagina.getByRole('button', { name: 'Aceptar' }).click();
  }
  await pagina.selectOption('#monedas', 'MN');
  await pagina.selectOption('#bodegas', 'B01');
  await pestana('Productos').click();
  expect(await falta.count(), 'the salespeople that did not come').toBe(1);

  const volver = async (respuesta: string) => {
    await pagina.getByRole('button', { name: 'Volver' }).click();
    await pagina.getByText('Sus cambios se borrarán. ¿Está seguro?').waitFor();
    await pagina.getByRole('button', { name: respuesta }).click();
  };
  await volver('Cancelar');
  await volver('OK');
  await pagina.click('#nuevopedido');
  await pagina.selectOption('#vendedores', 'V01');
  expect(await pagina.inputValue('#fechapedido')).toBe('');
  expect(await pagina.textContent('#clinped')).toContain('Elegir cliente');
});

test('the head of a sale with products stays as it is', async () => {
  const pagina = await app.abrir('ventaoffline.muestra', { usuario: 'demo' });
  const aviso = pagina.getByText('Edición deshabilitada, usted ya ha agregado un producto al pedido.');
  await pagina.getByRole('tab', { name: 'Resumen' }).click();
  expect(await pagina.textContent('#totalarticulos')).toBe('2');
  expect(await pagina.textContent('#totalpiezas')).toBe('5');
  await pagina.getByRole('tab', { name: 'Encabezado' }).click();
  for (const id of ['clinped', 'fechaentrega']) {
    await pagina.click(`#${id}`);
    await aviso.waitFor();
    await pagina.getByRole('button', { name: 'Ok' }).click();
  }
  expect(await pagina.isDisabled('#bodegas')).toBe(true);
});

test('the lists of the session are copied to the device, each as far as it comes', async () => {
  const pagina = await app.abrir('ventaoffline', { usuario: 'demo' });
  const muestra = await pagina.context().newPage();
  await muestra.goto(pagina.url().replace('ventaoffline', 'memoria.muestra'));
  const copiar = async () => {
    await pagina.click('#sincronizar');
    await pagina.getByText('Copia las listas a este equipo').waitFor();
    return muestra.evaluate(async () => {
      const base = window.abrirBase('pedidos2');
      const cuenta = async (tabla: string) => (await base.ejecutar(`SELECT * FROM ${tabla}`)).length;
      const [cliente] = await base.ejecutar(`SELECT * FROM Clientes WHERE CODIGO_CLIENTE = 'C0002'`);
      return {
        cuentas: await Promise.all(['Vendedores', 'Monedas', 'Bodegas', 'Clientes'].map(cuenta)),
        cliente: [cliente?.NOMBRE_CLIENTE, cliente?.PRICELIST, cliente?.INACTIVO],
        columnas: Object.keys(cliente ?? {}).length,
      };
    });
  };
  const [{ lista } = {}] = app.kiv3.filas(
    `SELECT PRICELIST lista FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = 'C0002'`,
  );
  expect(await copiar()).toEqual({
    cuentas: [4, 2, 3, 10],
    cliente: ['Abarrotes Doña Lupita', String(lista), 'false'],
    columnas: 47,
  });
  app.kiv3.ejecutar(`UPDATE SIST_Parametros_1 SET [CURRENCY NAME2] = ''`);
  app.kiv3.averias.push({ en: /INVT_Bodegas_Lista/, falla: 'error 500', veces: 1 });
  expect((await copiar()).cuentas).toEqual([4, 1, 0, 10]);
  expect(await pagina.getByRole('dialog').count()).toBe(0);
});
