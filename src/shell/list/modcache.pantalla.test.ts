import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

/** The address of a user's picture in the list; none where the browser can't read it. */
const fotoDe = (pagina: Page, usuario: number) =>
  pagina
    .locator(`#moduser_${usuario} .miniatura.con-foto`)
    .evaluate((caja) => getComputedStyle(caja).backgroundImage);

/** The pictures that the server was asked for since the last time. */
const pedidas = () =>
  app.kiv3.peticiones
    .splice(0)
    .filter(({ servicio }) => servicio === 'miniaturas')
    .map(({ valores }) => valores.get('vlista'));

test('a stored picture is fetched again only when the server has a newer one', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await fotoDe(pagina, 2);
  await pagina.waitForLoadState('networkidle');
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
  await pagina.waitForLoadState('networkidle');
  // Number 7 has no picture, which is asked for each time.
  expect(pedidas().sort()).toEqual(['2-01', '7-01']);

  await pagina.reload();
  expect(await esDeLucia()).toBe(true);
  await pagina.waitForLoadState('networkidle');
  expect(pedidas()).toEqual(['7-01']);
});

test('a server that was restarted says so while the pictures of a list load', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await fotoDe(pagina, 2);
  app.kiv3.averias.push({ en: 'movil_VersionIMG', respuesta: [{ ERR: 'Sesion no valida' }] });
  await pagina.reload();
  await pagina.getByText('El Administrador KIV3 ha reiniciado el Servidor').waitFor();
  expect(await pagina.locator('dialog').count()).toBe(1);
  app.kiv3.averias.length = 0;
});

test('rows that were left while their pictures were on the way have them when the user comes back', async () => {
  for (let codigo = 100; codigo < 220; codigo++) {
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
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await pagina.locator('#moduser_100 .con-foto').waitFor();
  await pagina.waitForLoadState('networkidle');
  app.kiv3.averias.push({ en: 'miniaturas', espera: 200 });
  const ver = (usuario: number) =>
    pagina.locator(`#moduser_${usuario}`).evaluate((fila) => fila.scrollIntoView());
  await Promise.all([pagina.waitForRequest(/miniaturas/), ver(170)]);
  // Rows get their real height when they are seen, which can push the looked for one out of sight again.
  const verFoto = (usuario: number) =>
    expect
      .poll(async () => {
        await ver(usuario);
        return pagina.locator(`#moduser_${usuario} .con-foto`).count();
      })
      .toBe(1);
  await verFoto(219);
  for (let codigo = 165; codigo < 180; codigo++) await verFoto(codigo);
});
