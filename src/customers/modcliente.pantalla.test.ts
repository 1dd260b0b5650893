import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

/** A form with the picker, and what the session says of the user. */
async function formulario(sesion: Record<string, string> = {}): Promise<Page> {
  const pagina = await app.abrir('modcliente.muestra', { usuario: 'demo' });
  await pagina.evaluate((sesion) => Object.assign(localStorage, sesion), {
    pedidos_vendedor: '',
    ...sesion,
  });
  return pagina;
}

async function elegirCliente(pagina: Page, documento = 'Cliente del pedido') {
  await pagina.getByRole('button', { name: documento }).click();
  await pagina.locator('#modclibusq').waitFor();
}

async function buscar(pagina: Page, texto: string) {
  await pagina.fill('#modcli_bus', texto);
  await pagina.press('#modcli_bus', 'Enter');
}

const listar = (pagina: Page) => pagina.getByRole('button', { name: 'Listar todos' }).click();
const filas = (pagina: Page) => pagina.locator('#modcli_clientes .ficha');
const cuenta = (pagina: Page) => pagina.textContent('#modcli_num');

async function verComo(pagina: Page, vista: string) {
  await pagina.getByRole('button', { name: 'Vistas' }).click();
  await pagina.getByRole('button', { name: vista }).click();
}

test('a form picks a customer, gets the whole row, and finds its list again', async () => {
  const pagina = await formulario();
  await elegirCliente(pagina);
  expect(await pagina.locator('#v_pedido_nuevo').isVisible()).toBe(false);
  await buscar(pagina, 'lupita');
  const [cliente] = app.kiv3.filas(
    `SELECT CODIGO_CLIENTE c1, NOMBRE_CLIENTE c2, IDENTIFICACION_FISCAL c3, PRICELIST c4, TIPO_MONEDA c5,
       Codigo_pais c6, Codigo_estado c7, Codigo_ciudad c8, balance c9, CODIGO_CLIENTE_EMPRESA c10, SALESMAN c11,
       E_MAIL c12, bloqueadopedidos c13
     FROM CLNT_Ficha_Principal WHERE EMPRESA = '01' AND NOMBRE_CLIENTE = 'Hotel Doña Lupita'`,
  );
  await pagina.getByText('Hotel Doña Lupita').click();
  expect(JSON.parse((await pagina.textContent('#elegido')) ?? '')).toEqual(cliente);
  expect(await pagina.locator('#modclibusq').isVisible()).toBe(false);

  await elegirCliente(pagina);
  expect(await pagina.inputValue('#modcli_bus')).toBe('lupita');
  expect(await filas(pagina).count()).toBeGreaterThan(0);
  await pagina.getByRole('button', { name: 'Volver' }).click();
  await elegirCliente(pagina, 'Cliente de otro documento');
  expect(await pagina.inputValue('#modcli_bus')).toBe('');
  expect(await filas(pagina).count()).toBe(0);
});

test.each([
  [
    'a salesperson of a company that shows them only their own',
    { pedidos_vendedor: 'V01', clnt_mostrar: '1' },
    'V01',
  ],
  [
    'a salesperson of a company that shows them all',
    { pedidos_vendedor: 'V01', clnt_mostrar: '0' },
    undefined,
  ],
  ['a salesperson of a company that says neither', { pedidos_vendedor: 'V01', clnt_mostrar: '' }, 'V02'],
  ['a user who is no salesperson', { clnt_mostrar: '1' }, 'V02'],
])('%s finds these customers and no others', async (_, sesion, vendedor) => {
  const pagina = await formulario(sesion);
  await elegirCliente(pagina);
  await buscar(pagina, 'c00');
  await filas(pagina).first().waitFor();
  const [{ n } = { n: 0 }] = app.kiv3.filas<{ n: number }>(
    `SELECT count(*) n FROM CLNT_Ficha_Principal WHERE EMPRESA = '01' AND INACTIVO = 'false'
       AND SALESMAN LIKE ?`,
    [vendedor ?? '%'],
  );
  expect(await cuenta(pagina)).toBe(String(n));
});

test('names stand by character codes under their letters, and only orders mark a blocked customer', async () => {
  app.kiv3.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET NOMBRE_CLIENTE = CASE CODIGO_CLIENTE WHEN 'C0011' THEN 'Ñandú orden'
       WHEN 'C0012' THEN 'Ágata orden' WHEN 'C0013' THEN 'zapata orden' ELSE '7 Leguas orden' END,
       bloqueadopedidos = 'true', INACTIVO = 'false', SALESMAN = 'V02'
     WHERE EMPRESA = '01' AND CODIGO_CLIENTE IN ('C0011', 'C0012', 'C0013', 'C0014')`,
  );
  const pagina = await formulario();
  await elegirCliente(pagina);
  await buscar(pagina, 'orden');
  await verComo(pagina, 'Indice ABC');
  const lista = pagina.locator('#modcli_clientes > :not(.franja)');
  expect((await lista.allTextContents()).map((texto) => texto.trim())).toEqual([
    ...['#', '7 Leguas orden', 'Z', 'zapata orden', '#', 'Ágata orden', 'Ñ', 'Ñandú orden'],
  ]);
  const entradas = pagina.locator('#modcli_indices button:visible');
  expect(await entradas.allInnerTexts()).toEqual(['Ñ', 'Z', '#']);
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
  const marcas = pagina.getByRole('img', { name: 'Pedidos bloqueados' });
  expect(await marcas.count()).toBe(4);
  await pagina.getByText('Ñandú orden').click();
  expect(await pagina.textContent('#elegido')).toBe('');
  await pagina.getByRole('button', { name: 'Volver' }).click();
  await elegirCliente(pagina, 'Cliente de otro documento');
  await buscar(pagina, 'orden');
  await filas(pagina).first().waitFor();
  expect(await marcas.count()).toBe(0);
});

test('a short text is refused and any other reaches the server as it was typed', async () => {
  const pagina = await formulario();
  await elegirCliente(pagina);
  await buscar(pagina, 'lupita');
  await filas(pagina).first().waitFor();
  const busquedas = () => app.kiv3.peticiones.filter(({ valores }) => /LIKE/.test(valores.get('vSQL') ?? ''));
  const antes = busquedas().length;
  await buscar(pagina, 'ab');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  expect([await cuenta(pagina), busquedas().length]).toEqual(['--', antes]);
  // The last rows are still there for another look.
  await verComo(pagina, 'Listado');
  await filas(pagina).first().waitFor();
  await buscar(pagina, "' OR 'a' = 'a");
  await pagina.getByText('Sin registros').waitFor();
});

test('an old server without the list service gives the first 250', async () => {
  const pagina = await formulario({ pedidos_vendedor: 'V01', clnt_mostrar: '1' });
  await elegirCliente(pagina);
  app.kiv3.averias.push({ en: 'movil_clnt', falla: '404' });
  await listar(pagina);
  await filas(pagina).first().waitFor();
  const sentencia = app.kiv3.peticiones
    .map(({ valores }) => valores.get('vSQL'))
    .filter(Boolean)
    .at(-1);
  expect(sentencia).toMatch(/SALESMAN = 'V01'.*Inactivo = FALSE.*LIMIT 250/s);
});

test.each([
  ['Not connect: Verify Network. Intente nuevamente', { falla: 'corte' }],
  ['Internal Server Error [500]..', { falla: 'error 500' }],
  ['Requested JSON parse failed.', { respuesta: '<html>' }],
] as const)('"%s" leaves the last list as it was', async (aviso, averia) => {
  const pagina = await formulario();
  await elegirCliente(pagina);
  await buscar(pagina, 'lupita');
  await filas(pagina).first().waitFor();
  const antes = await cuenta(pagina);
  app.kiv3.averias.push({ en: 'movil_clnt', ...averia });
  await listar(pagina);
  await pagina.getByText(aviso).waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  expect(await cuenta(pagina)).toBe(antes);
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
