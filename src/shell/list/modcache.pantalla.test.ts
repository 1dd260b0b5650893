import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { cerrar, usarApp } from '../../../tests/app.ts';

const app = usarApp();
const otroServidor = usarApp();

/** The address of a user's picture in the list; none where the browser can't read it. */
const fotoDe = (pagina: Page, usuario: number) =>
  pagina
    .locator(`#moduser_${usuario} .miniatura.con-foto`)
    .evaluate((caja) => getComputedStyle(caja).backgroundImage);

/**
 * Waits until the page has asked for the last picture of its list, and the device keeps these versions of the others. On a
 * busy machine neither has happened when the network is idle.
 */
async function listaCompleta(pagina: Page, versiones: string): Promise<void> {
  const pedida = () => app.kiv3.peticiones.some(({ valores }) => valores.get('vlista') === '7-01');
  await expect.poll(pedida).toBe(true);
  await pagina.waitForLoadState('networkidle');
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url().replace('usuarios', 'memoria.muestra'));
  const guardadas = () =>
    otra.evaluate(async () => {
      const filas = await window
        .abrirBase('miniaturas.db')
        .ejecutar('SELECT version FROM miniaturas ORDER BY ref');
      return filas.map(({ version }) => version).join('');
    });
  await expect.poll(guardadas).toBe(versiones);
  await cerrar(otra);
}

/** The pictures that the server was asked for since the last time. */
const pedidas = () =>
  app.kiv3.peticiones
    .splice(0)
    .filter(({ servicio }) => servicio === 'miniaturas')
    .map(({ valores }) => valores.get('vlista'));

test('a stored picture is fetched again only when the server has a newer one', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await fotoDe(pagina, 2);
  await listaCompleta(pagina, '111111');
  expect(pedidas()).toContain('2-01');

  // Some servers break the text of a picture into lines.
  const [lucia] = (await fotoDe(pagina, 4)).match(/[^,]*(?="\)$)/) ?? [];
  app.kiv3.ejecutar(
    `UPDATE SIST_Imagenes SET Version = 2, Fotografia = ? WHERE Referencia = '2-01' AND Categoria = 'User_FP'`,
    [lucia?.replace(/.{76}/g, '$&\r\n') ?? ''],
  );
  await pagina.reload();
  const esDeLucia = async () => (await fotoDe(pagina, 2)) === (await fotoDe(pagina, 4));
  await expect.poll(esDeLucia).toBe(true);
  await listaCompleta(pagina, '121111');
  // Number 7 has no picture, which is asked for each time.
  expect(pedidas().sort()).toEqual(['2-01', '7-01']);

  await pagina.reload();
  expect(await esDeLucia()).toBe(true);
  await listaCompleta(pagina, '121111');
  expect(pedidas()).toEqual(['7-01']);
});

test('a picture of one server never stands for a record of another, whose companies have the same codes', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  const [suya, deOtro] = [await fotoDe(pagina, 1), await fotoDe(pagina, 4)];
  await pagina.waitForLoadState('networkidle');
  const { kiv3 } = otroServidor;
  const delUsuario = `WHERE Categoria = 'User_FP' AND Referencia =`;
  kiv3.ejecutar(`UPDATE SIST_Imagenes SET Fotografia = (SELECT Fotografia FROM SIST_Imagenes ${delUsuario} '4-01')
    ${delUsuario} '1-01'`);
  for (const [clave, sesion] of app.kiv3.sesiones) kiv3.sesiones.set(clave, { ...sesion });
  await pagina.evaluate((ip_kiv) => {
    const [conocido] = JSON.parse(localStorage.servidores);
    const servidores = JSON.stringify([conocido, { ...conocido, serial: 'otro', ip_kiv }]);
    Object.assign(localStorage, { servidores, server: 'otro', ip_kiv });
  }, kiv3.direccion);
  await pagina.reload();
  expect(await fotoDe(pagina, 1)).toBe(deOtro);
  expect(deOtro).not.toBe(suya);
});

test('a server that was restarted says so while the pictures of a list load', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await fotoDe(pagina, 2);
  app.kiv3.averias.push({ en: 'movil_VersionIMG', respuesta: [{ ERR: 'Sesion no valida' }] });
  await pagina.reload();
  await pagina.getByText('El Administrador KIV3 ha reiniciado el Servidor').waitFor();
  expect(await pagina.getByRole('dialog').count()).toBe(1);
  app.kiv3.averias.length = 0;
});

test('a box that a view uses for another record never shows the picture of the one before', async () => {
  const pagina = await app.abrir('modcache.muestra', { usuario: 'demo' });
  const foto = () =>
    pagina.locator('#usuario > div').evaluate((caja) => getComputedStyle(caja).backgroundImage);
  const ver = (usuario: number) => pagina.getByRole('button', { name: `Usuario ${usuario}` }).tap();
  await expect.poll(foto).toContain('data:');
  const primera = await foto();
  await ver(7);
  expect(await foto()).toBe('none');
  // The answer for user 4 comes when the box stands for user 2 again.
  app.kiv3.averias.push({ en: 'miniaturas', espera: 600, veces: 1 });
  await Promise.all([pagina.waitForRequest(/miniaturas.*vlista=4-/), ver(4)]);
  await ver(2);
  await pagina.waitForLoadState('networkidle');
  await expect.poll(foto).toBe(primera);
});

/** So many users with the same picture. */
function llenar(desde: number, hasta: number): void {
  for (let codigo = desde; codigo < hasta; codigo++) {
    app.kiv3.ejecutar(
      `INSERT INTO SIST_Usuario_Principal (CODIGO_USUARIO, FIRST_NAME, [REVOKE ACCESS]) VALUES (?, 'Ana', 'false')`,
      [codigo],
    );
    app.kiv3.ejecutar(
      `INSERT INTO SIST_Imagenes (Referencia, Corp, Categoria, Posicion, Version, Fotografia)
       SELECT ?, Corp, Categoria, Posicion, Version, Fotografia FROM SIST_Imagenes
       WHERE Referencia = '1-01' AND Categoria = 'User_FP'`,
      [`${codigo}-01`],
    );
  }
}

test('pictures leave the line free, those in sight come first, and those that were left come later', async () => {
  llenar(100, 220);
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await pagina.locator('#moduser_100 .con-foto').waitFor();
  // Those of the first rows are all there.
  const faltan = () =>
    pagina
      .locator('.miniatura:not(.con-foto)')
      .evaluateAll(
        (cajas) => cajas.filter((una) => una.getBoundingClientRect().top < innerHeight + 200).length,
      );
  await expect.poll(faltan).toBe(0);
  app.kiv3.averias.push({ en: 'miniaturas', espera: 200 });
  // Notes for each picture, when it is asked for, whether its row is in sight and how many are on their way.
  const pedidas = await pagina.evaluateHandle(() => {
    const anotadas: { aLaVista: boolean; enCurso: number }[] = [];
    const { fetch } = window;
    let enCurso = 0;
    window.fetch = async (...pedido) => {
      const [, usuario] = /miniaturas.*vlista=(\d+)/.exec(String(pedido[0])) ?? [];
      if (!usuario) return fetch(...pedido);
      const caja = document.getElementById(`moduser_${usuario}`)?.getBoundingClientRect();
      const aLaVista = caja !== undefined && caja.bottom > 0 && caja.top < innerHeight;
      anotadas.push({ aLaVista, enCurso: ++enCurso });
      return fetch(...pedido).finally(() => enCurso--);
    };
    return anotadas;
  });
  const ver = (usuario: number) =>
    pagina.locator(`#moduser_${usuario}`).evaluate((fila) => fila.scrollIntoView());
  // Rows get their real height when they are seen, which can push the looked for one out of sight again.
  const verFoto = (usuario: number) =>
    expect
      .poll(async () => {
        await ver(usuario);
        return pagina.locator(`#moduser_${usuario} .con-foto`).count();
      })
      .toBe(1);
  await ver(170);
  await expect.poll(async () => (await pedidas.jsonValue()).length).toBeGreaterThan(12);
  const orden = (await pedidas.jsonValue()).map(({ aLaVista }) => aLaVista);
  // The first lines may have been free before all rows in sight were known.
  expect(orden.slice(3, 8)).not.toContain(false);
  await verFoto(219);
  for (const codigo of [166, 170, 174, 178]) await verFoto(codigo);
  expect(Math.max(...(await pedidas.jsonValue()).map(({ enCurso }) => enCurso))).toBe(3);
  app.kiv3.averias.length = 0;
});
