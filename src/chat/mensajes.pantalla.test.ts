import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();

/** What stands in the open conversation, without the times. */
const hilo = async (pagina: Page) =>
  (await pagina.locator('#mensajes_hilo').innerText())
    .replace(/\d\d:\d\d/g, '')
    .split(/\s*\n\s*/)
    .filter(Boolean);

const escribir = async (pagina: Page, texto: string) => {
  await pagina.fill('#mensajes_texto', texto);
  await pagina.press('#mensajes_texto', 'Enter');
};

const volver = (pagina: Page) => pagina.getByRole('button', { name: 'Volver' }).click();
const conversacion = (pagina: Page, nombre: string) =>
  pagina.locator('#new_msjs .ficha', { hasText: nombre });
const usuario = (pagina: Page, nombre: string) =>
  pagina.locator('#user_lista_usuarios .ficha', { hasText: nombre });
const cuentaMenu = (pagina: Page) => pagina.locator('#modmenu_chat_num').textContent();

const avisar = async (pagina: Page, de: number, para: number) =>
  pagina.evaluate((id_kiv) => window.aparato.avisar({ datos: { id_kiv } }), `${de}_${para}_99`);

test('two users talk, and every count tells what is not read yet', async () => {
  const [mariana, lucia] = await Promise.all([
    app.abrir('mensajes', { usuario: 'demo' }),
    app.abrir('mensajes', { usuario: 'lucia' }),
  ]);
  await expect.poll(() => cuentaMenu(mariana)).toBe('3');
  await conversacion(mariana, 'Lucía').click();
  await mariana.getByText('¿Lo recibo con nota de devolución?').waitFor();
  await expect.poll(() => cuentaMenu(mariana)).toBe('1');

  await conversacion(lucia, 'Mariana').click();
  await lucia.getByText('Recíbelo y separa lo dañado').waitFor();
  const texto = '50 % + IVA & más #1 = <b>ya</b>';
  await escribir(lucia, `  ${texto}\nsí `);
  await escribir(lucia, '   ');
  await expect.poll(() => hilo(lucia)).toEqual(expect.arrayContaining(['Hoy', texto, 'sí']));
  await expect.poll(() => lucia.getByLabel(/Envia/).count()).toBe(1);
  expect(app.kiv3.filas('SELECT TEXTO FROM SRV_Mensajes WHERE DE = 4 AND rowid > 7')).toEqual([
    { TEXTO: `${texto}\nsí` },
  ]);

  // The open conversation counts as read; another one doesn't.
  await avisar(mariana, 4, 1);
  await mariana.getByText(texto).waitFor();
  app.kiv3.ejecutar(
    `INSERT INTO SRV_Mensajes (DE, PARA, TEXTO, FECHA, HORA) VALUES (3, 1, 'Cobrado', '01/02/2024', '10:00')`,
  );
  await avisar(mariana, 3, 1);
  await expect.poll(() => cuentaMenu(mariana)).toBe('2');
  await volver(mariana);
  expect(await conversacion(mariana, 'Lucía').locator('.sin-leer').textContent()).toBe('');
  expect(await conversacion(mariana, 'Joaquín').locator('.sin-leer').textContent()).toBe('1');

  // Whoever leaves before the messages come finds their conversation all the same.
  const responder = await retener(mariana, /cht_leer/);
  await conversacion(mariana, 'Joaquín').click();
  await volver(mariana);
  await responder();
  await expect
    .poll(() => conversacion(mariana, 'Joaquín').locator('.sin-leer').allTextContents())
    .toEqual(['']);

  // What was read stays on the device.
  app.kiv3.averias.push({ en: 'cht_leer', falla: 'error 500', veces: 1 });
  await conversacion(mariana, 'Lucía').click();
  await mariana.getByRole('button', { name: 'Ok' }).click();
  await mariana.getByText('No se pudo actualizar').waitFor();
  expect(await mariana.getByText(texto).count()).toBe(1);
  await mariana.getByRole('button', { name: 'Reintentar' }).click();
  await mariana.getByText('No se pudo actualizar').waitFor({ state: 'detached' });

  // A phone's keyboard leaves the last word open, also while its Enter sends the text.
  const teclado = await mariana.context().newCDPSession(mariana);
  for (const text of ['Gracias', 'Hasta mañana']) {
    await mariana.focus('#mensajes_texto');
    const fin = text.length;
    await teclado.send('Input.imeSetComposition', { text, selectionStart: fin, selectionEnd: fin });
    await mariana.keyboard.press('Enter');
    expect(await mariana.inputValue('#mensajes_texto')).toBe('');
  }
  await expect
    .poll(() => app.kiv3.filas('SELECT TEXTO FROM SRV_Mensajes WHERE DE = 1 AND rowid > 7'))
    .toEqual([{ TEXTO: 'Gracias' }, { TEXTO: 'Hasta mañana' }]);
});

test('a text that was not sent stays, also over a new start, until the user decides', async () => {
  const pagina = await app.abrir('mensajes?Nomb=tom%C3%A1s', { usuario: 'omar' });
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push(
    { en: 'cht_esc', falla: 'rechazo', veces: 1 },
    { en: 'cht_esc', falla: 'a medias', veces: 1 },
  );
  await escribir(pagina, 'Rechazado');
  await pagina.fill('#mensajes_texto', 'Escribo más');
  await pagina.getByRole('button', { name: 'No enviado' }).waitFor();
  expect(await pagina.inputValue('#mensajes_texto')).toBe('Escribo más');
  // The server has the second one although its answer broke off: it stands there once, as a message.
  await pagina.press('#mensajes_texto', 'Enter');
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Escribo más', 'Rechazado', 'No enviado']);

  // Nobody has written to him, but his own text has to be found again.
  await pagina.goto(pagina.url().replace(/\?.*/, ''));
  const fila = conversacion(pagina, 'Tomás');
  await fila.getByRole('img', { name: 'Mensaje por revisar' }).waitFor();
  expect(await pagina.locator('#new_msjs .ficha').count()).toBe(1);
  await fila.click();
  await pagina.getByRole('button', { name: 'No enviado' }).click();
  await pagina.getByRole('button', { name: 'Enviar de nuevo' }).click();
  await expect
    .poll(() => app.kiv3.filas(`SELECT 1 FROM SRV_Mensajes WHERE TEXTO = 'Rechazado'`))
    .toHaveLength(1);
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Escribo más', 'Rechazado']);

  app.kiv3.averias.push({ en: 'cht_esc', respuesta: '<html>Inicia sesión en esta red</html>', veces: 1 });
  await escribir(pagina, 'Desde el hotel');
  await expect
    .poll(() => hilo(pagina))
    .toEqual(['Hoy', 'Escribo más', 'Rechazado', 'Desde el hotel', 'Sin confirmar']);
  await volver(pagina);
  await fila.getByRole('img', { name: 'Mensaje por revisar' }).waitFor();

  // Whoever works with the device next finds nothing of it.
  await pagina.evaluate(() => Object.assign(localStorage, { id_kiv: '3' }));
  await pagina.reload();
  await pagina.waitForLoadState('networkidle');
  expect(await pagina.getByRole('img', { name: 'Mensaje por revisar' }).count()).toBe(0);
});

test('the first text to someone stands there once, although its answer was lost', async () => {
  const pagina = await app.abrir('mensajes?Nomb=joaqu%C3%ADn', { usuario: 'omar' });
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push(
    { en: 'cht_esc', falla: 'a medias', veces: 1 },
    { en: 'cht_leer', falla: 'error 500', veces: 1 },
  );
  await escribir(pagina, 'Hola');
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByRole('button', { name: 'Sin confirmar' }).waitFor();
  await pagina.reload();
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Hola']);

  // Another window is the first to read it, and the device keeps it from then on.
  app.kiv3.averias.push(
    { en: 'cht_esc', falla: 'a medias', veces: 1 },
    { en: 'cht_leer', falla: 'error 500', veces: 1 },
  );
  await escribir(pagina, 'Adiós');
  await pagina.getByRole('button', { name: 'Ok' }).click();
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await otra.locator('.bubble', { hasText: 'Adiós' }).waitFor();
  await pagina.reload();
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Hola', 'Adiós']);
});

test('a text that the server takes without a word, and writes in its own way, is not offered again', async () => {
  const pagina = await app.abrir('mensajes?Nomb=Ricardo', { usuario: 'omar' });
  await pagina.getByText('Sin registros').waitFor();
  const alterar = () => {
    app.kiv3.ejecutar("UPDATE SRV_Mensajes SET TEXTO = 'Va ?' WHERE TEXTO = 'Va 👍'");
    return '';
  };
  app.kiv3.averias.push({ en: 'cht_esc', alterar, veces: 1 });
  await escribir(pagina, 'Va 👍');
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Va ?']);

  // One that it shows only a moment later is found without its user's help.
  const mostrar = (texto: string, para: number) =>
    app.kiv3.ejecutar(`UPDATE SRV_Mensajes SET PARA = ${para} WHERE TEXTO = '${texto}'`);
  const tardar = () => {
    mostrar('Ya salió', 0);
    return '';
  };
  app.kiv3.averias.push({ en: 'cht_esc', alterar: tardar, veces: 1 });
  await escribir(pagina, 'Ya salió');
  await pagina.getByRole('button', { name: 'Sin confirmar' }).waitFor();
  mostrar('Ya salió', 2);
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Va ?', 'Ya salió']);
});

test('a text that a slow server takes late is there once, and one that never left goes out with the next attempt', async () => {
  const pagina = await app.abrir('mensajes?Nomb=Ricardo%20Mendoza', { usuario: 'tomas' });
  await pagina.getByText('Sin registros').waitFor();
  const guardados = (texto: string) =>
    app.kiv3.filas('SELECT 1 FROM SRV_Mensajes WHERE TEXTO = ?', [texto]).length;
  app.kiv3.averias.push({ en: 'cht_esc', falla: 'corte', veces: 1 });
  await escribir(pagina, 'Envía 20 cajas');
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByRole('button', { name: 'Sin confirmar' }).click();
  await pagina.getByRole('button', { name: 'Enviar de nuevo' }).click();
  await pagina.getByText('Comprobando si tu mensaje ya llegó').waitFor({ state: 'attached' });
  app.kiv3.ejecutar(
    `INSERT INTO SRV_Mensajes (DE, PARA, TEXTO, FECHA, HORA) VALUES (5, 2, 'Envía 20 cajas', '01/02/2024', '10:00')`,
  );
  await pagina.getByRole('button', { name: 'Sin confirmar' }).waitFor({ state: 'detached' });
  await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
  expect(guardados('Envía 20 cajas')).toBe(1);

  app.kiv3.averias.push(
    { en: 'cht_esc', falla: 'rechazo', veces: 1 },
    { en: 'cht_leer', falla: 'error 500', veces: 1 },
  );
  await escribir(pagina, 'Y 3 tarimas');
  await pagina.getByRole('button', { name: 'No enviado' }).waitFor();
  await pagina.getByRole('button', { name: 'Reintentar' }).click();
  await pagina.getByRole('button', { name: 'No enviado' }).waitFor({ state: 'detached' });
  await expect.poll(() => guardados('Y 3 tarimas')).toBe(1);
});

test('texts that the device ended the app with are offered on the next page, and go out in their order', async () => {
  const pagina = await app.abrir('mensajes?Nomb=Luc%C3%ADa%20Pe%C3%B1a', { usuario: 'omar' });
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push({ en: 'cht_esc', falla: 'corte', hasta: pagina.waitForEvent('close'), veces: 1 });
  for (const texto of ['Uno', 'Dos', 'Tres']) await escribir(pagina, texto);
  await expect.poll(() => app.kiv3.averias.length).toBe(0);
  const otra = await reabrir(pagina, { en: pagina.url().replace(/mensajes.*/, 'inicio.html') });
  await otra.clock.install();
  await tocar(otra, 'Enviarlos');
  // The first one may still arrive for a while.
  await expect.poll(() => hilo(otra)).toEqual(['Hoy', 'Dos', 'Tres', 'Uno', 'Sin confirmar']);
  // Whoever can't wait and asks for it himself sends it once.
  await tocar(otra, 'Sin confirmar');
  await tocar(otra, 'Enviar de nuevo');
  await otra.getByText('Comprobando si tu mensaje ya llegó').waitFor({ state: 'attached' });
  await otra.clock.fastForward(40_000);
  await otra.locator('.bubble:not(:has([role=img], button))', { hasText: 'Uno' }).waitFor();
  expect(await hilo(otra)).toEqual(['Hoy', 'Dos', 'Tres', 'Uno']);
  expect(app.kiv3.filas('SELECT 1 FROM SRV_Mensajes WHERE DE = 7 AND PARA = 4')).toHaveLength(3);
  // He isn't asked again.
  await expect.poll(() => otra.evaluate(() => localStorage.msj_por_enviar || '')).toBe('');
});

test('a text that its user sends by himself, while the page is about to, leaves once', async () => {
  const pagina = await app.abrir('mensajes?Nomb=Mariana', { usuario: 'omar' });
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push({ en: 'cht_esc', falla: 'corte', hasta: pagina.waitForEvent('close'), veces: 1 });
  for (const texto of ['Uno', 'Dos', 'Tres']) await escribir(pagina, texto);
  await expect.poll(() => app.kiv3.averias.length).toBe(0);
  const otra = await reabrir(pagina, { en: 'about:blank' });
  await otra.clock.install();
  const responder = await retener(otra, /cht_leer/);
  await otra.goto(pagina.url());
  await tocar(otra, 'Enviarlos');
  await otra.locator('.bubble', { hasText: 'Dos' }).getByRole('button', { name: 'Enviar' }).tap();
  await responder();
  await otra.locator('.bubble:not(:has([role=img], button))', { hasText: 'Tres' }).waitFor();
  await otra.clock.fastForward(40_000);
  await otra.locator('.bubble:not(:has([role=img], button))', { hasText: 'Uno' }).waitFor();
  expect(app.kiv3.filas('SELECT TEXTO FROM SRV_Mensajes WHERE DE = 7 AND PARA = 1')).toEqual([
    { TEXTO: 'Dos' },
    { TEXTO: 'Tres' },
    { TEXTO: 'Uno' },
  ]);
});

test('nobody is held by a silent server, and what he left waits in its conversation until he says so', async () => {
  const pagina = await app.abrir('mensajes?Nomb=Tom%C3%A1s', { usuario: 'brenda' });
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push({ en: 'cht_esc', falla: 'corte', hasta: new Promise(() => {}) });
  for (const texto of ['Uno', 'Dos', 'Tres']) await escribir(pagina, texto);
  await pagina.getByLabel('Enviando').waitFor();
  await volver(pagina);
  await pagina.clock.install();
  await tocar(pagina, 'Menú');
  await pagina.getByRole('link', { name: 'Inicio' }).last().tap();
  await pagina.clock.fastForward(5000);
  await pagina.waitForURL(/inicio/);
  await tocar(pagina, 'Ahora no');
  app.kiv3.averias.length = 0;

  await pagina.goto(pagina.url().replace('inicio', 'mensajes'));
  await conversacion(pagina, 'Tomás').getByRole('img', { name: 'Mensaje por revisar' }).waitFor();
  await conversacion(pagina, 'Tomás').click();
  const sinEnviar = ['Sin enviar', 'Eliminar', 'Enviar'];
  await expect
    .poll(() => hilo(pagina))
    .toEqual(['Hoy', 'Uno', 'Sin confirmar', 'Dos', ...sinEnviar, 'Tres', ...sinEnviar]);
  const globo = (texto: string) => pagina.locator('.bubble', { hasText: texto });
  await globo('Dos').getByRole('button', { name: 'Eliminar' }).tap();
  await globo('Tres').getByRole('button', { name: 'Enviar' }).tap();
  await expect.poll(() => hilo(pagina)).toEqual(['Hoy', 'Tres', 'Uno', 'Sin confirmar']);
  expect(app.kiv3.filas('SELECT TEXTO FROM SRV_Mensajes WHERE DE = 6 AND PARA = 5')).toEqual([
    { TEXTO: 'Tres' },
  ]);
});

test('a text stands there once when the app ends while the next page takes it over', async () => {
  const pagina = await app.abrir('mensajes?Nomb=Ricardo', { usuario: 'brenda' });
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push({ en: 'cht_esc', falla: 'corte', hasta: new Promise(() => {}), veces: 1 });
  for (const texto of ['Uno', 'Dos']) await escribir(pagina, texto);
  await expect.poll(() => app.kiv3.averias.length).toBe(0);
  // Only the first step gets to the disk.
  await pagina.context().addInitScript(() => {
    const { transaction } = IDBDatabase.prototype;
    IDBDatabase.prototype.transaction = function (lugares, modo, ...resto) {
      if (this.name !== 'mensajes' || modo !== 'readwrite' || sessionStorage.vive)
        return transaction.call(this, lugares, modo, ...resto);
      if (localStorage.ultima) throw new Error('The app has ended');
      localStorage.ultima = 'si';
      return transaction.call(this, lugares, modo, ...resto);
    };
  });
  const cortada = await reabrir(pagina);
  await tocar(cortada, 'Ahora no');
  await cortada.evaluate(() => {
    sessionStorage.vive = 'si';
  });
  await cortada.reload();
  await expect
    .poll(() => hilo(cortada))
    .toEqual(['Hoy', 'Uno', 'Sin confirmar', 'Dos', 'Sin enviar', 'Eliminar', 'Enviar']);
});

test('a second window leaves alone what the first one is sending', async () => {
  const pagina = await app.abrir('mensajes?Nomb=joaqu%C3%ADn', { usuario: 'brenda' });
  await pagina.getByText('Sin registros').waitFor();
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  app.kiv3.averias.push({ en: 'cht_esc', hasta, veces: 1 });
  for (const texto of ['Primero', 'Segundo']) await escribir(pagina, texto);
  const otra = await pagina.context().newPage();
  // Whoever answers is not asked again, though there was nothing left to send.
  await otra.goto(pagina.url().replace(/mensajes.*/, 'inicio.html'));
  await tocar(otra, 'Enviarlos');
  await otra.waitForURL(/mensajes/);
  await expect.poll(() => otra.evaluate(() => localStorage.msj_por_enviar)).toBe('');
  await otra.goto(pagina.url());
  await otra.locator('#mensajes_hilo').getByText('Sin registros').waitFor();
  await escribir(otra, 'Tercero');
  await otra.locator('.bubble:not(:has([role=img]))', { hasText: 'Tercero' }).waitFor();
  soltar();
  await pagina.locator('.bubble:not(:has([role=img]))', { hasText: 'Segundo' }).waitFor();
  expect(await hilo(pagina)).toEqual(['Hoy', 'Tercero', 'Primero', 'Segundo']);
  expect(app.kiv3.filas('SELECT 1 FROM SRV_Mensajes WHERE DE = 6 AND PARA = 3')).toHaveLength(3);
});

test('users are there without who is connected, and only what can be opened counts as unread', async () => {
  const de = (codigo: number) =>
    app.kiv3.ejecutar(
      `INSERT INTO SRV_Mensajes (DE, PARA, TEXTO, FECHA, HORA, LEIDO) VALUES (${codigo}, 7, 'Hola', '01/02/2024', '10:00', 'false')`,
    );
  de(2);
  // His access was revoked, so he is in no list.
  de(8);
  app.kiv3.averias.push({ en: 'WS_Users_Conec', falla: 'error 500', veces: 1 });
  const pagina = await app.abrir('mensajes', { usuario: 'omar' });
  await conversacion(pagina, 'Ricardo').waitFor();
  await expect.poll(() => cuentaMenu(pagina)).toBe('1');
  expect(await pagina.getByRole('dialog').count()).toBe(0);
});

test('who has many colleagues sees at once who has written', async () => {
  for (const [n, inicial] of [...'ABCDEFGHIJKLMNÑOPQR'].entries()) {
    app.kiv3.ejecutar(
      `INSERT INTO SIST_Usuario_Principal (CODIGO_USUARIO, FIRST_NAME, LAST_NAME, [REVOKE ACCESS], UsuarioInactivo)
      VALUES (?, ?, 'Pérez', 'false', 'false')`,
      [100 + n, `${inicial}na`],
    );
    app.kiv3.ejecutar(
      `INSERT INTO SRV_Mensajes (DE, PARA, TEXTO, FECHA, HORA, LEIDO) VALUES (?, 7, 'Hola', '01/02/2024', '10:00', 'false')`,
      [100 + n],
    );
  }
  const pagina = await app.abrir('mensajes', { usuario: 'omar' });
  const cuenta = await conversacion(pagina, 'Ana').locator('.sin-leer').boundingBox();
  expect(cuenta?.x).toBeLessThan(390);
});

test('whoever was away for long reads all that came meanwhile, though the first attempt fails', async () => {
  app.kiv3.ejecutar(`WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 125)
    INSERT INTO SRV_Mensajes (DE, PARA, TEXTO, FECHA, HORA, LEIDO)
    SELECT 4, 5, 'Aviso ' || i, '01/02/2024', '10:00', iif(i > 20, 'false', 'true') FROM n`);
  const pagina = await app.abrir('mensajes', { usuario: 'tomas' });
  await conversacion(pagina, 'Lucía').getByText('105').waitFor();
  app.kiv3.averias.push({ en: 'cht_leer', falla: 'a medias', veces: 1 });
  await conversacion(pagina, 'Lucía').click();
  await tocar(pagina, 'Ok');
  await pagina.getByText('No se pudo cargar').waitFor();
  const otra = await reabrir(pagina);
  await otra.getByRole('tab', { name: 'Usuarios' }).click();
  await usuario(otra, 'Lucía').click();
  await expect.poll(() => otra.locator('.bubble').count()).toBe(105);
});

test('late messages stay out of the next conversation, and wait in their own', async () => {
  const pagina = await app.abrir('mensajes', { usuario: 'brenda' });
  // Nobody has written to her, so she begins with the users.
  await usuario(pagina, 'Mariana').waitFor();
  expect(await usuario(pagina, 'Brenda').count()).toBe(0);
  const respuesta = Array.from({ length: 120 }, (_, n) => ({
    id: `1_6_${1000 + n}`,
    fec: `04/03/2020 ${10 + Math.floor(n / 60)}:${10 + Math.floor((n % 60) / 2)}`,
    msg: `Mensaje ${n}`,
  }));
  const responder = await retener(pagina, /cht_leer/);
  await usuario(pagina, 'Mariana').click();
  await volver(pagina);
  await usuario(pagina, 'Ricardo').click();
  await pagina.locator('#mensajes_hilo').getByText('Sin registros').waitFor();
  app.kiv3.averias.push({ en: 'cht_leer', respuesta, veces: 1 });
  await responder();
  expect(await hilo(pagina)).toEqual(['Sin registros']);
  await volver(pagina);
  await pagina.getByRole('tab', { name: 'Conversaciones' }).click();
  await conversacion(pagina, 'Mariana').click();

  // They are on the device all the same: the newest hundred, with the last one in sight.
  const globos = pagina.locator('.bubble > p');
  await expect.poll(() => globos.allTextContents()).toEqual(respuesta.slice(20).map(({ msg }) => msg));
  await globos.last().click({ trial: true });
  const desde = () =>
    app.kiv3.peticiones
      .filter(({ servicio }) => servicio === 'cht_leer')
      .at(-1)
      ?.valores.get('vSeq');
  await expect.poll(desde).toBe('1_6_1119');
  await pagina.locator('#mensajes_hilo').evaluate((hilo) => hilo.scrollBy(0, -900));
  await pagina.getByRole('button', { name: 'Ir al final' }).click();
  await pagina.getByRole('button', { name: 'Ir al final' }).waitFor({ state: 'hidden' });
});

test('a tapped notice opens the messages from any page', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.clock.install();
  await pagina.evaluate(() => window.aparato.avisar({ tocado: true }));
  await pagina.clock.fastForward(2000);
  await pagina.waitForURL(/mensajes\.html/);
  await conversacion(pagina, 'Ricardo').waitFor();
});

test('the sample of a talk names whoever begins, and joins what he says within a minute', async () => {
  const pagina = await app.abrir('burbujas.muestra');
  await pagina.clock.setFixedTime(new Date(2024, 2, 4, 10));
  for (const texto of ['Otra cosa', '¿y la factura?']) {
    await pagina.fill('[name=texto]', texto);
    await pagina.getByRole('button', { name: 'Enviar' }).click();
  }
  expect(await pagina.locator('.bubble').count()).toBe(5);
  expect((await hilo(pagina)).slice(1)).toEqual([
    'Ana Torres',
    'Buenos días',
    '¿Sale hoy el pedido?',
    'Sí, a las once',
    'Ana Torres',
    'Gracias',
    'Otra cosa',
    '¿y la factura?',
  ]);
});
