import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';
import { abrirFormulario } from '../../tests/pedidos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

/** The form of an order, which picks its customer. */
async function pedido(): Promise<Page> {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await abrirFormulario(pagina);
  return pagina;
}

async function buscar(pagina: Page, texto: string) {
  await pagina.fill('#modcli_bus', texto);
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
}

const listar = (pagina: Page) => pagina.getByRole('button', { name: 'Listar todos' }).click();
const filas = (pagina: Page) => pagina.locator('#modcli_clientes .ficha');
const cuenta = (pagina: Page) => pagina.textContent('#modcli_num');
const marcas = (pagina: Page) => pagina.getByRole('img', { name: 'Pedidos bloqueados' });

async function verComo(pagina: Page, vista: string) {
  await pagina.getByRole('button', { name: 'Vistas' }).click();
  await pagina.getByRole('button', { name: vista }).click();
}

test('an order picks a customer, gets the whole row, and finds its list again', async () => {
  app.kiv3.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET bloqueadopedidos = 'true' WHERE EMPRESA = '01' AND CODIGO_CLIENTE = 'C0011'`,
  );
  const pagina = await pedido();
  await pagina.tap('#pn_cliente');
  await pagina.locator('#v_pedido_nuevo').waitFor({ state: 'hidden' });
  await buscar(pagina, 'C0011');
  await marcas(pagina).waitFor();
  await filas(pagina).tap();
  await tocar(pagina, 'Elegir');
  await pagina.getByText('El Cliente ha sido clasificado').waitFor();
  await tocar(pagina, 'Ok');

  await buscar(pagina, 'lupita');
  const fila = filas(pagina).filter({ hasText: 'Hotel Doña Lupita' });
  const [cliente] = app.kiv3.filas(
    `SELECT CODIGO_CLIENTE codigo, NOMBRE_CLIENTE nombre, IDENTIFICACION_FISCAL identificacion, PRICELIST lista,
       TIPO_MONEDA moneda, Codigo_pais pais, Codigo_estado estado, Codigo_ciudad ciudad, balance saldo,
       CODIGO_CLIENTE_EMPRESA clave, SALESMAN vendedor, E_MAIL correo
     FROM CLNT_Ficha_Principal WHERE EMPRESA = '01' AND NOMBRE_CLIENTE = 'Hotel Doña Lupita'`,
  );
  expect(await fila.evaluate((una) => (una as HTMLElement & { datos: unknown }).datos)).toEqual({
    ...cliente,
    bloqueado: false,
  });
  await fila.tap();
  await tocar(pagina, 'Elegir');
  await pagina.locator('#modclibusq').waitFor({ state: 'hidden' });
  await pagina.tap('#pn_cliente');
  expect(await pagina.inputValue('#modcli_bus')).toBe('lupita');
  expect(await filas(pagina).count()).toBeGreaterThan(0);
});

test('a salesperson finds the customers that the company shows to salespeople', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  const tener = (sesion: Record<string, string>) =>
    pagina.evaluate((sesion) => Object.assign(localStorage, sesion), sesion);
  // The form asks for those of its own salesperson; what the company says of the user comes before that.
  await tener({ pedidos_vendedor: 'V02', ControlesAnulacion: '1' });
  await abrirFormulario(pagina);
  await pagina.tap('#pn_cliente');
  const esperadas = (vendedor: string) =>
    app.kiv3.filas<{ n: number }>(
      `SELECT count(*) n FROM CLNT_Ficha_Principal WHERE EMPRESA = '01' AND INACTIVO = 'false' AND SALESMAN LIKE ?`,
      [vendedor],
    )[0]?.n;
  for (const [pedidos_vendedor, clnt_mostrar, vendedor] of [
    ['V01', '1', 'V01'],
    ['V01', '0', '%'],
    ['V01', '', 'V02'],
    ['', '1', 'V02'],
  ] as const) {
    await tener({ pedidos_vendedor, clnt_mostrar });
    await buscar(pagina, 'c00');
    expect(await cuenta(pagina), `${pedidos_vendedor} ${clnt_mostrar}`).toBe(String(esperadas(vendedor)));
  }

  // An old server without the list service gives the first 250.
  await tener({ pedidos_vendedor: 'V01', clnt_mostrar: '1' });
  app.kiv3.averias.push({ en: 'movil_clnt', falla: '404' });
  await listar(pagina);
  await expect.poll(() => cuenta(pagina)).toBe(String(esperadas('V01')));
  const sentencia = app.kiv3.peticiones
    .map(({ valores }) => valores.get('vSQL'))
    .filter(Boolean)
    .at(-1);
  expect(sentencia).toMatch(/SALESMAN = 'V01'.*Inactivo = FALSE.*LIMIT 250/s);
});

test('names stand by character codes under their letters', async () => {
  app.kiv3.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET NOMBRE_CLIENTE = CASE CODIGO_CLIENTE WHEN 'C0011' THEN 'Ñandú orden'
       WHEN 'C0012' THEN 'Ágata orden' WHEN 'C0013' THEN 'zapata orden' ELSE '7 Leguas orden' END,
       bloqueadopedidos = 'true'
     WHERE EMPRESA = '01' AND CODIGO_CLIENTE IN ('C0011', 'C0012', 'C0013', 'C0014')`,
  );
  const pagina = await app.abrir('clientes', { usuario: 'demo' });
  await buscar(pagina, 'orden');
  await verComo(pagina, 'Índice ABC');
  const lista = pagina.locator('#modcli_clientes > :not(.franja)');
  expect((await lista.allTextContents()).map((texto) => texto.trim())).toEqual([
    ...['#', '7 Leguas orden', 'Z', 'zapata orden', '#', 'Ágata orden', 'Ñ', 'Ñandú orden'],
  ]);
  expect(await marcas(pagina).count(), 'only orders mark a blocked customer').toBe(0);
  const entradas = pagina.locator('#modcli_indices button:visible');
  expect(await entradas.allInnerTexts()).toEqual(['#', 'Z', 'Ñ']);
  await pagina.setViewportSize({ width: 390, height: 260 });
  await entradas.getByText('Z').click();
  await expect
    .poll(() =>
      pagina.evaluate(() => {
        const lista = document.getElementById('modcli_clientes') as HTMLElement;
        const [letra, fila] = [
          ...lista.querySelectorAll<HTMLElement>('[data-indice=Z], [data-indice=Z] + .tanda > *'),
        ];
        return Math.round(
          (fila?.getBoundingClientRect().top ?? 0) - (letra?.getBoundingClientRect().bottom ?? 0),
        );
      }),
    )
    .toBe(0);
});

test('the last rows outlive a short text and a list that does not come', async () => {
  const pagina = await app.abrir('clientes', { usuario: 'demo' });
  await buscar(pagina, 'lupita');
  await filas(pagina).first().waitFor();
  const antes = await cuenta(pagina);
  for (const [aviso, averia] of [
    ['No hay conexión con el servidor. Intente nuevamente', { falla: 'corte' }],
    ['El servidor no pudo responder', { falla: 'error 500' }],
    ['El servidor no pudo responder', { respuesta: '<html>' }],
  ] as const) {
    app.kiv3.averias.splice(0, 1, { en: 'movil_clnt', ...averia });
    await listar(pagina);
    await pagina.getByText(aviso).waitFor();
    await pagina.getByRole('button', { name: 'Ok' }).click();
    expect(await cuenta(pagina)).toBe(antes);
  }

  const busquedas = () => app.kiv3.peticiones.filter(({ valores }) => /LIKE/.test(valores.get('vSQL') ?? ''));
  const hechas = busquedas().length;
  await buscar(pagina, 'ab');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  expect([await cuenta(pagina), busquedas().length]).toEqual(['--', hechas]);
  await verComo(pagina, 'Listado');
  await filas(pagina).first().waitFor();
  await buscar(pagina, "' OR 'a' = 'a");
  await pagina.getByText('Sin registros').waitFor();
});

test('an address that finds several customers opens the first one that a search finds alone', async () => {
  const pagina = await app.abrir('clientes?query=C000', { usuario: 'demo' });
  await filas(pagina).first().click();
  await pagina.locator('#modcli_d_rfc').waitFor();
  expect(await pagina.evaluate(() => localStorage.getItem('modcli_render'))).toBe('3');
  await pagina.locator('#modclidetal [aria-label=Volver]').click();
  await buscar(pagina, 'C0003');
  await pagina.locator('#modcli_nombre').getByText('3 Hermanos Minisúper').waitFor();
});
