import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';

const app = usarApp();

const abrir = (direccion: string) => app.abrir(direccion, { usuario: 'demo' });
const nombres = (pagina: Page) => pagina.locator('#tabla .fila > :nth-child(2)').allTextContents();

/** Gives a report rows and points of the test's own. */
function guardar(codigo: string, datos: object[], puntos: object[]): void {
  app.kiv3.ejecutar('UPDATE RSRV_Reportes_Impresion SET Json_Datos = ?, Json_Chart = ? WHERE codigo = ?', [
    JSON.stringify(datos),
    JSON.stringify(puntos),
    codigo,
  ]);
}

test('an address opens the worst customers, under the total of all; from the menu all show, the best first', async () => {
  const fila = (c2: string, c10: number) => ({ c1: 'C1', c2, c10 });
  guardar(
    'Cli_Ven_ResuCA',
    // Some servers keep amounts in four bytes. These are 88,888.99, 99,999.99 and 77,777.99.
    [fila('Medio', 88888.9921875), fila('Mejor', 99999.9921875), fila('Peor', 77777.9921875)],
    [{ c1: 'Mejor', c3: 1000 }],
  );
  const pagina = await abrir('tablero?Sec=ClienteAnual&Tipo=T&orden=ASC&numero=2');
  await expect.poll(() => nombres(pagina)).toEqual(['Peor', 'Medio']);
  expect(await pagina.locator('.principales').innerText()).toMatch(/^Total Facturas de todos\s+266,666.97$/);
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Clientes año');
  await pagina.locator('#grafico canvas').waitFor();
  await pagina.getByRole('tab', { name: 'Tabla' }).tap();
  expect(await nombres(pagina)).toEqual(['Mejor', 'Medio', 'Peor']);
  expect(await pagina.locator('#tabla .totales').innerText()).toContain('266,666.97');
});

test('no figure of another section stays under a new title, whatever its report lacks', async () => {
  const pagina = await abrir('tablero');
  const ver = async (titulo: string, sello: string | RegExp) => {
    await tocar(pagina, titulo);
    await pagina.locator('#fecha', { hasText: sello }).waitFor();
    await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
  };
  await ver('Ventas', /^Fecha actualización: \d\d\/\d\d\/\d{4} 05:12:40$/);
  await tocar(pagina, 'Volver');

  app.kiv3.ejecutar(`DELETE FROM RSRV_Reportes_Impresion WHERE codigo = 'Cli_Ven_ResuVA'`);
  await ver('Vendedores año', 'Sin registros');
  expect(await pagina.locator('#grafico').isVisible()).toBe(false);
  expect(await pagina.locator('.principales').count()).toBe(0);
  await pagina.getByRole('tab', { name: 'Tabla' }).tap();
  expect(await pagina.locator('#tabla').innerText()).toMatch(/Sin registros/);
  await tocar(pagina, 'Volver');

  app.kiv3.ejecutar(
    `UPDATE RSRV_Reportes_Impresion SET Error_Desc = 'Error: faltan dos sucursales' WHERE codigo = 'Cli_CxC_Res1'`,
  );
  app.kiv3.averias.push({ en: /Json_Datos/, falla: 'error 500', veces: 1 });
  await ver('Cuentas por cobrar', 'Error: faltan dos sucursales');
  expect(await pagina.locator('#grafico canvas').isVisible()).toBe(true);
  await pagina.getByRole('tab', { name: 'Tabla' }).tap();
  await tocar(pagina, 'Reintentar');
  await pagina.locator('#tabla .fila').first().waitFor();
});
