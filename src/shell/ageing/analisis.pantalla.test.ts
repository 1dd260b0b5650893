import type { Locator, Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { dia } from '../../../stand-ins/kiv3/datos/azar.ts';
import { usarApp } from '../../../tests/app.ts';
import { cortados } from '../../../tests/importes.ts';
import { retener } from '../../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const pestanas = ['Vencidas', '7+Días', '30+Días', /Sin vencer/i];
/** Also what isn't drawn because it's out of sight. */
const texto = async (pagina: Page, selector: string): Promise<string> =>
  ((await pagina.locator(selector).textContent()) ?? '').replace(/\s+/g, ' ').trim();

/** What a tab says, once nobody waits for it any more. */
async function leerPestana(pagina: Page, n: number): Promise<string> {
  await pagina.getByRole('tab', { name: pestanas[n] ?? '' }).click();
  await pagina.locator(`#activos_detalles_pestana${n} .rejilla`).last().waitFor();
  await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
  return texto(pagina, `#activos_detalles_pestana${n}`);
}

test.each(['Analis_Cobranzas', 'CuentasXpagar'])(
  '%s says the same on a server that knows only statements, and asks it once for each tab',
  async (direccion) => {
    app.kiv3.ejecutar(`UPDATE PROV_Factura_Cuotas SET [PAY DATE] = ? WHERE rowid % 9 = 0`, [dia(0)]);
    const pagina = await app.abrir(direccion, { usuario: 'demo' });
    await pagina.locator('.total-cartera.vencida').waitFor();
    // Of the running month only a part is overdue, and no more of it stands in its list.
    const mes = pagina.locator('#vencidas_resum .fila').last();
    await mes.getByRole('button').click();
    await pagina.locator('#num_fact p').waitFor();
    const importes = async (lugar: Locator) =>
      (await lugar.textContent())?.match(/\$ \S+ (MN|US)/g)?.filter((uno) => !uno.startsWith('$ 0.00'));
    expect(await importes(pagina.locator('.de-lista'))).toEqual(await importes(mes));
    await pagina.getByLabel('Volver').click();
    const nuevo = [];
    for (const n of pestanas.keys()) nuevo.push(await leerPestana(pagina, n));
    app.kiv3.averias.push({ en: 'movil_AnalisisCobros', falla: '404', veces: 4 });
    const desde = app.kiv3.peticiones.length;
    const antiguo = [];
    for (const n of [3, 2, 1]) antiguo.unshift(await leerPestana(pagina, n));
    expect(antiguo).toEqual(nuevo.slice(1));
    expect(antiguo.every((pestana) => /Valor:/.test(pestana))).toBe(true);
    const consultas = app.kiv3.peticiones.slice(desde).filter(({ valores }) => valores.has('vSQL'));
    expect(consultas.length).toBe(3);
  },
);

test('the way leads from the portfolio to a month and its instalments, and back to the tab as it was', async () => {
  app.kiv3.ejecutar('DELETE FROM CLNT_Factura_Cuotas');
  const vence = new Date(new Date().getFullYear() - 1, 1, 10);
  const cuota = (fecha: string, saldo: number, moneda: string, factura: string) =>
    app.kiv3.ejecutar(
      `INSERT INTO CLNT_Factura_Cuotas (CODIGO_CLIENTE_EMPRESA, EMPRESA, fecha_vence, FECHA_FACTURA, BALANCE, CODIGO_MONEDA,
        NumeroEnTextoFactura, CUOTA_NUMERO) VALUES ('C0002-01', '01', ?1, ?1, ?2, ?3, ?4, 2)`,
      [fecha, saldo, moneda, factura],
    );
  const febrero = `10/02/${vence.getFullYear()}`;
  cuota(febrero, 1_000_000.1, 'MN', 'A-1');
  cuota(febrero, 0.2, 'MN', 'A-2');
  cuota(`11/03/${vence.getFullYear()}`, -123.45, 'MN', 'A-3');
  cuota(dia(3), 70, 'US', 'A-4');
  const pagina = await app.abrir('Analis_Cobranzas', { usuario: 'demo' });
  await pagina.locator('.vencida').waitFor();
  expect(await texto(pagina, '.vencida')).toMatch(/# 3 Valor Pesos: \$ 999,876.85 MN$/);
  expect(await texto(pagina, '#box_totales_VENC')).toContain('Total Dólares $ 0.00 US (0 Doc)');
  const marzo = pagina.locator('#vencidas_resum .fila', { hasText: 'marzo-' });
  expect(await marzo.textContent()).toContain('$ -123.45 MN');
  const desde = app.kiv3.peticiones.length;
  await pagina
    .locator('#vencidas_resum .fila', { hasText: 'febrero-' })
    .dblclick({ position: { x: 150, y: 10 } });
  await pagina.locator('#fact_resum').getByText('A-2').waitFor();
  // An invoice says the same in the list of its month.
  const enLista = await pagina.locator('#fact_resum .celda').first().innerHTML();
  expect(enLista).toMatch(/>\d{3} Días<.*vencida.*roja/s);
  expect(await pagina.locator('#fact_detall_vencidas .celda').first().innerHTML()).toBe(enLista);
  expect(await texto(pagina, '#valor_pesos')).toBe('Total Pesos $ 1,000,000.30 MN (2 Doc)');
  const [peticion, otra] = app.kiv3.peticiones.slice(desde);
  expect(peticion?.valores.get('vFechaDesde')).toBe(`01/2/${vence.getFullYear()}`);
  expect(otra).toBeUndefined();
  await pagina.getByLabel('Volver').click();
  expect(await marzo.isVisible()).toBe(true);
  await leerPestana(pagina, 1);
  expect(await pagina.locator('#box_pesos_7dias').isVisible()).toBe(false);
  expect(await pagina.locator('#box_dolar_7dias').isVisible()).toBe(true);
  expect(await pagina.locator('#g_casos .fila').count()).toBe(7);
});

test('what is overdue can be read on the narrowest phone, however much it is', async () => {
  app.kiv3.ejecutar(`UPDATE CLNT_Factura_Cuotas SET BALANCE = 1234567890.12`);
  const pagina = await app.abrir('Analis_Cobranzas', { usuario: 'demo', ancho: 320 });
  await pagina.locator('.vencida').waitFor();
  for (const n of pestanas.keys()) {
    await leerPestana(pagina, n);
    expect(await cortados(pagina)).toEqual([]);
  }
});

test("a late answer of one customer never stands under another one's name", async () => {
  const pagina = await app.abrir('clientes?menu=10', { usuario: 'demo' });
  const abrir = async (codigo: string) => {
    await pagina.fill('#modcli_bus', codigo);
    await pagina.press('#modcli_bus', 'Enter');
    await pagina.locator('#modcli_clientes .tanda > *').click();
    await pagina.locator('#modctas_x_cob_detalle').waitFor();
  };
  app.kiv3.ejecutar(`UPDATE CLNT_Factura_Cuotas SET CODIGO_CLIENTE_EMPRESA = 'C0005-01' WHERE rowid % 2`);
  await pagina.waitForLoadState();
  const tardias = [await retener(pagina, /ResumTotal/), await retener(pagina, /vTipo=Vencidas/)];
  await abrir('C0002');
  // The device's own button, since the veil takes every touch.
  await pagina.evaluate(() =>
    document.querySelector<HTMLElement>('#modctas_x_cob_detalle [aria-label=Volver]')?.click(),
  );
  await abrir('C0005');
  await pagina.locator('#vencidas_resum .fila, #vencidas_resum .mensaje').first().waitFor();
  const leer = () => Promise.all(['#fact_vencidas', '#vencidas_resum'].map((cual) => texto(pagina, cual)));
  const suyo = await leer();
  await Promise.all(tardias.map((soltar) => soltar()));
  expect(await leer()).toEqual(suyo);
  await pagina.getByRole('tab', { name: 'Sin vencer' }).click();
  await pagina.locator('#sin_vencer_resum').waitFor();
  const pedidas = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'movil_AnalisisCobros');
  expect(pedidas.slice(-5).map(({ valores }) => valores.get('vCliente'))).toEqual([
    'C0005-01',
    'C0005-01',
    'C0002-01',
    'C0002-01',
    'C0005-01',
  ]);
});
