import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

const abrir = (direccion = 'opciones?_Opciones', aparato = {}) =>
  app.abrir(direccion, { usuario: 'demo', aparato });
const tocar = (pagina: Page, nombre: string | RegExp) =>
  pagina.getByRole('button', { name: nombre }).last().click();
const claves = (pagina: Page, ...nombres: string[]) =>
  pagina.evaluate((nombres) => nombres.map((nombre) => localStorage.getItem(nombre)), nombres);

/** The functions that the usage log was told of, in their order. */
const registradas = () =>
  app.kiv3.peticiones
    .filter(({ servicio }) => servicio === 'Mov_Acceso_Update')
    .map(({ valores }) => valores.get('vAccesoID')?.split('-').at(-1));

test('each edition has its entries', async () => {
  const pagina = await abrir();
  for (const [edicion, esperados] of [
    ['full', [false, false, true, true]],
    ['warehouses', [true, true, false, true]],
    ['entry', [false, false, true, false]],
  ] as const) {
    if (edicion !== 'full') {
      await pagina.evaluate((edicion) => localStorage.setItem('app', edicion), edicion);
      await pagina.reload();
    }
    const ids = ['active_moni_linea', 'conf_printer_modulos', 'active_beta_movil', 'opciones_impresora'];
    expect(await Promise.all(ids.map((id) => pagina.locator(`#${id}`).isVisible()))).toEqual(esperados);
  }
});

test('the assistant opens the page with an errand', async () => {
  const pagina = await abrir();
  const encargar = (encargo: string) => pagina.goto(pagina.url().replace(/\?.*/, `?Cambio=${encargo}`));
  for (const [encargo, vista] of [
    ['OtraCosa', 'opciones2'],
    ['LiberarArchivos', 'memoria'],
    ['CambioEmpresa', 'empresas'],
  ] as const) {
    await encargar(encargo);
    await pagina.locator(`#${vista}`).waitFor();
  }
  await expect.poll(registradas).toEqual(['ChangEMP']);
  await encargar('LiberarDatosInternos');
  await tocar(pagina, 'Cancelar');
  await expect.poll(() => registradas().at(-1)).toBe('LibServ');
  await encargar('AdminServidores').catch(() => {});
  await pagina.waitForURL(/index\.html\?test/);
  expect(await claves(pagina, 'acceso')).toEqual(['AdmServ']);
});

test('what is cleared is what the screens keep, and unsent documents are named before they go', async () => {
  const pagina = await abrir();
  const ajustes = pagina.url();
  const enMuestra = async <T>(hacer: () => Promise<T>) => {
    await pagina.goto(ajustes.replace(/opciones.*/, 'memoria.muestra.html'));
    const hecho = await pagina.evaluate(hacer);
    await pagina.goto(ajustes);
    return hecho;
  };
  await enMuestra(async () => {
    const tabla = (nombre: string, columnas = 'empresa') =>
      `CREATE TABLE ${nombre} (id INTEGER PRIMARY KEY, ${columnas})`;
    const { abrirBase } = window;
    await abrirBase('pedidos_movil.db').transaccion([
      tabla('Pendientes'),
      `INSERT INTO Pendientes (empresa) VALUES ('01'), ('09')`,
    ]);
    await abrirBase('cotizacion_movil.db').transaccion([
      tabla('Pendientes'),
      `INSERT INTO Pendientes (empresa) VALUES ('02')`,
    ]);
    await abrirBase('cobros_movil1.db').transaccion([tabla('Visitas'), tabla('Cobros_Pendientes')]);
    await abrirBase('conteos.db').transaccion([tabla('Conteos')]);
    await abrirBase('carritos.db').transaccion([tabla('carrito')]);
    await abrirBase('mensajes.db').transaccion([tabla('mensajes')]);
    const servidor = localStorage.getItem('ip_kiv');
    await abrirBase('miniaturas.db').transaccion([
      tabla('miniaturas', 'ref, tam, img, emp, cat, version'),
      `INSERT INTO miniaturas (tam, emp, cat)
       VALUES (1024, '01 ${servidor}', 'C'), (512, '01 ${servidor}', 'I'), (2048, '02 ${servidor}', 'C')`,
    ]);
    await window.puente?.archivos?.escribir('casos/acta.pdf', new Blob(['x'.repeat(1536)]));
    await window.puente?.archivos?.escribir('casos/historia/foto.png', new Blob(['x'.repeat(512)]));
  });

  await tocar(pagina, 'Miniaturas');
  const tamano = (cual: string) => pagina.locator(`#miniaturas_${cual}`);
  await tamano('todos').getByText('~3.5 Kb').waitFor();
  await tocar(pagina, 'Clientes');
  await tocar(pagina, 'Aceptar');
  await tamano('todos').getByText('~2.5 Kb').waitFor();
  expect(await tamano('C').innerText()).toBe('');
  await tocar(pagina, 'Volver');

  await tocar(pagina, 'Archivos descargados');
  await pagina.getByText('1.5 Kb').first().waitFor();
  expect(await pagina.locator('.suma span').allInnerTexts()).toEqual(['2 Archivos', '2 Kb']);
  await tocar(pagina, 'Borrar');
  await pagina.getByText('Sin archivos para liberar.').waitFor();
  await tocar(pagina, 'Volver');

  await tocar(pagina, 'Borrar todos los datos locales');
  await pagina.getByText('Los cobros y los conteos se conservan.').waitFor();
  await pagina.getByText('Se perderán 3 pedidos y cotizaciones sin enviar.').waitFor();
  await tocar(pagina, 'Aceptar');
  // Another page looks, because leaving this one would end what it is at.
  const otra = await pagina.context().newPage();
  await otra.goto(ajustes.replace(/opciones.*/, 'memoria.muestra.html'));
  const quedan = () =>
    otra.evaluate(async () => {
      const bases = [
        'pedidos_movil',
        'cotizacion_movil',
        'cobros_movil1',
        'conteos',
        'carritos',
        'mensajes',
        'miniaturas',
      ];
      const tablas = bases.map((base) =>
        window.abrirBase(`${base}.db`).ejecutar(`SELECT name FROM sqlite_master WHERE type = 'table'`),
      );
      return (await Promise.all(tablas)).flat().map(({ name }) => name);
    });
  await expect.poll(quedan).toEqual(['Cobros_Pendientes', 'Conteos']);
  // The browser is killed before it has written that the copy went too.
  await otra.evaluate(() => localStorage.setItem('sin_enviar pedidos_movil.db', '[{"empresa":"01"}]'));
  await otra.goto(ajustes.replace(/opciones.*/, 'pedidos.html'));
  await otra.locator('#num_pedidos_pendientes:text-is("0")').waitFor();
  await otra.goto(ajustes.replace(/opciones.*/, 'memoria.muestra.html'));
  const pedidos = () => window.abrirBase('pedidos_movil.db').ejecutar('SELECT empresa FROM Pendientes');
  expect(await otra.evaluate(pedidos)).toEqual([]);
});
