import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { enDisco, reabrir, reabrirConFoto, usarApp } from '../../tests/app.ts';
import { conLineasAnteriores } from '../../tests/borradores.ts';
import { entrar } from '../../tests/entrar.ts';
import { dice, tocar, volverManana } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';
import { sumaFecha, tiempo } from '../shell/tiempo.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

async function abrir(): Promise<Page> {
  const pagina = await app.abrir('news_gastos', { usuario: 'demo' });
  await pagina.getByLabel('Tipo Gasto').getByText('Taxi').waitFor({ state: 'attached' });
  return pagina;
}

async function fotografiar(pagina: Page, lado = 300): Promise<string> {
  const foto = await pagina.evaluate((lado) => {
    const hoja = Object.assign(document.createElement('canvas'), { width: lado, height: lado });
    hoja.getContext('2d')?.fillRect(10, 10, 50, 50);
    return hoja.toDataURL('image/jpeg').replace(/^.*,/, '');
  }, lado);
  await tocar(pagina, 'Fotografiar el recibo');
  await tocar(pagina, 'Capturar imagen');
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
  return foto;
}

const guardados = (comentario: string) =>
  app.kiv3.filas(
    `SELECT Codigo_Categoria, Tipo_Gasto, Valor, Forma_Pago, Localizacion, Codigo_Pres_Informe, Fotografia
     FROM MOVIL_RegistroGastos LEFT JOIN SIST_Imagenes ON Referencia = Doc_id_Corp || '-' || Empresa
     WHERE Comentario = ?`,
    [comentario],
  );

test('an expense is stored once with its receipt, under the budget that was chosen', async () => {
  // Some servers fill codes up with blanks, and take capitals for small letters.
  app.kiv3.ejecutar(
    `UPDATE SIST_Lista_7 SET Empresa = Empresa || ' ', Codigo_Relacionado = lower(Codigo_Relacionado) || ' '`,
  );
  const pagina = await abrir();
  await pagina.getByLabel('Valor').fill('1,500.00');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Solo números, sin separar los miles');
  expect(app.kiv3.peticiones.filter(({ servicio }) => servicio === 'Secuencial')).toEqual([]);

  await pagina.getByLabel('Valor').fill('1500.5');
  await pagina.getByLabel('Categoría').selectOption('Alimentación');
  await pagina.getByLabel('Tipo Gasto').selectOption('Cena');
  await pagina.getByLabel('Comentario').fill("Cena en D'Angelo");
  await pagina.getByLabel('Ruta / Presupuesto').selectOption('Seleccionar Presupuesto');
  await pagina.locator('.ficha', { hasText: 'PRE000002' }).tap();
  const foto = await fotografiar(pagina);
  await pagina.locator('.recibo img').waitFor();
  await pagina.getByRole('button', { name: 'Guardar' }).evaluate((boton: HTMLElement) => {
    boton.click();
    boton.click();
  });
  await dice(pagina, /Se guardó el gasto GST\d+/);
  expect(guardados("Cena en D'Angelo")).toEqual([
    {
      Codigo_Categoria: 'ALI',
      Tipo_Gasto: 'ALI3',
      Valor: 1500.5,
      Forma_Pago: 'EF',
      Localizacion: '',
      Codigo_Pres_Informe: 'PRE000002',
      Fotografia: foto,
    },
  ]);

  // The next one takes over what was written, but neither the receipt nor a budget that was cleared.
  await tocar(pagina, 'Ingresar otro gasto');
  await pagina.getByLabel('Ruta / Presupuesto').selectOption('Ninguno');
  await pagina.getByLabel('Comentario').fill('Propina');
  await pagina.evaluate(() => window.aparato.atras());
  await dice(pagina, 'Sus cambios se borrarán. ¿Está seguro?');
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el gasto GST\d+/);
  expect(guardados('Propina')).toMatchObject([{ Codigo_Pres_Informe: '', Fotografia: null }]);
  const codigo = /GST\d+/.exec((await pagina.getByRole('dialog').textContent()) ?? '')?.[0];
  await tocar(pagina, 'Ver el listado de gastos');
  await pagina.locator('.ficha', { hasText: 'GST' }).first().waitFor();
  expect(await pagina.locator('.ficha').first().innerText()).toContain(codigo);
});

test('whatever fails on the way, another attempt completes the same expense', async () => {
  const pagina = await abrir();
  await pagina.getByLabel('Valor').fill('80');
  await pagina.getByLabel('Comentario').fill('Taxi al aeropuerto');
  await fotografiar(pagina);

  app.kiv3.averias.push({ en: 'Secuencial', respuesta: [], veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'El servidor no dio un número');
  await tocar(pagina, 'Ok');

  // The server stores the expense, and its answer is lost. The receipt that follows isn't stored.
  app.kiv3.averias.push(
    { en: /INSERT INTO MOVIL_RegistroGastos/, falla: 'a medias', veces: 1 },
    { en: /Web_SQL_Sist_Imagenes/, falla: 'error 500', veces: 1 },
  );
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'El servidor no guardó la foto');
  await tocar(pagina, 'Ok');
  await dice(pagina, /GST\d+ no está completo/);
  await pagina.evaluate(() => window.aparato.atras());
  await dice(pagina, /no está completo, y lo que falta se borrará. ¿Está seguro?/);
  await pagina.getByRole('dialog').getByRole('button', { name: 'Cancelar' }).tap();

  // The server is restarted, and the user has to log in again.
  await pagina.getByLabel('Valor').fill('85');
  app.kiv3.averias.push({
    en: /UPDATE MOVIL_RegistroGastos/,
    respuesta: [{ ERR: 'Sesion no valida' }],
    veces: 1,
  });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'ha reiniciado el Servidor');
  await tocar(pagina, 'Ok');
  await entrar(pagina);
  // The device may lose its notes of what has left.
  await pagina.evaluate(() => indexedDB.deleteDatabase('escrituras'));
  await pagina.goto(pagina.url().replace('inicio', 'news_gastos'));
  await dice(pagina, /GST\d+ no está completo/);
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el gasto GST\d+/);
  expect(guardados('Taxi al aeropuerto')).toMatchObject([
    { Valor: 85, Fotografia: expect.stringMatching(/^\/9j/) },
  ]);

  // A large picture isn't ready at once, and belongs to the expense that it was taken for all the same.
  await tocar(pagina, 'Ingresar otro gasto');
  await fotografiar(pagina, 2400);
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el gasto GST\d+/);
});

test('a receipt whose camera the app did not outlive is there again, or asked for', async () => {
  let pagina = await abrir();
  await pagina.getByLabel('Comentario').fill('Peaje');
  const fotografiar = async () => {
    await tocar(pagina, 'Fotografiar el recibo');
    await tocar(pagina, 'Capturar imagen');
    await pagina.waitForFunction(() => window.aparato.camara);
  };
  await fotografiar();
  pagina = await reabrir(pagina);
  await dice(pagina, 'tómala otra vez');
  await tocar(pagina, 'Ok');
  expect(await pagina.getByLabel('Comentario').inputValue()).toBe('Peaje');
  await fotografiar();
  pagina = await reabrirConFoto(pagina);
  await pagina.locator('.recibo img').waitFor();
});

test('an expense whose receipt was under way when the app ended is told as unfinished', async () => {
  let pagina = await abrir();
  await pagina.getByLabel('Valor').fill('80');
  await pagina.getByLabel('Comentario').fill('Taxi al museo');
  await fotografiar(pagina);
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Guardar');
  await expect.poll(() => guardados('Taxi al museo')).toMatchObject([{ Fotografia: expect.any(String) }]);
  pagina = await reabrir(pagina);
  await dice(pagina, /GST\d+ no está completo/);
});

test('an expense that is corrected while its receipt does not arrive stays one', async () => {
  const pagina = await abrir();
  const intentar = async (en: RegExp, dicho: string) => {
    app.kiv3.averias.push({ en, falla: 'error 500', veces: 1 });
    await tocar(pagina, 'Guardar');
    await dice(pagina, dicho);
    await tocar(pagina, 'Ok');
  };
  await pagina.getByLabel('Valor').fill('80');
  await pagina.getByLabel('Comentario').fill('Taxi al puerto');
  await fotografiar(pagina);
  await intentar(/Web_SQL_Sist_Imagenes/, 'El servidor no guardó la foto');
  // A report takes it as it is.
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Codigo_Pres_Informe = CASE Comentario WHEN 'Taxi al puerto' THEN 'INF000001' ELSE '' END`,
  );
  await pagina.getByLabel('Valor').fill('85');
  await intentar(/UPDATE MOVIL_RegistroGastos/, 'El servidor no guardó el cambio');
  await intentar(/Web_SQL_Sist_Imagenes/, 'El servidor no guardó la foto');
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el gasto GST\d+/);
  expect(guardados('Taxi al puerto')).toMatchObject([{ Valor: 85, Codigo_Pres_Informe: 'INF000001' }]);
  expect(
    app.kiv3.filas(`SELECT Valor_Presupuesto FROM Movil_presupuesto_Informe WHERE Doc_id_Corp = 'INF000001'`),
  ).toEqual([{ Valor_Presupuesto: 85 }]);

  // Who leaves the next one without its receipt is asked for nothing more.
  await tocar(pagina, 'Ingresar otro gasto');
  await fotografiar(pagina);
  await intentar(/Web_SQL_Sist_Imagenes/, 'El servidor no guardó la foto');
  await tocar(pagina, 'Dejarlo así');
  await dice(pagina, /puede quedar sin su recibo/);
  await tocar(pagina, 'Dejarlo así');
  await pagina.evaluate(() => void setTimeout(() => window.aparato.atras()));
  await pagina.waitForURL('about:blank');
});

test('an unfinished expense that was corrected in its list is finished as it was corrected', async () => {
  let pagina = await abrir();
  const ir = async (lugar: string) => {
    pagina = await reabrir(pagina, { en: pagina.url().replace(/[^/]*$/, lugar) });
  };
  await pagina.getByLabel('Valor').fill('80');
  await pagina.getByLabel('Comentario').fill('Taxi al hotel');
  await fotografiar(pagina);
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  const codigo = /GST\d+/.exec(await pagina.getByText('no está completo').innerText())?.[0] ?? '';

  await ir('Listado_gastos.html');
  await pagina.getByText(codigo).tap();
  await tocar(pagina, 'Editar');
  await pagina.locator('#modclienteedicion').getByLabel('Valor').fill('85');
  await tocar(pagina, 'Guardar');
  await dice(pagina, '$ 85.00');

  // Only what the form has changed since goes out again.
  await ir('news_gastos.html');
  await dice(pagina, `${codigo} no está completo`);
  await pagina.getByLabel('Comentario').fill('Taxi al hotel y de vuelta');
  await tocar(pagina, 'Guardar');
  await dice(pagina, `Se guardó el gasto ${codigo}`);
  expect(guardados('Taxi al hotel')).toEqual([]);
  expect(guardados('Taxi al hotel y de vuelta')).toMatchObject([
    { Valor: 85, Fotografia: expect.any(String) },
  ]);

  // A server that went back to an older state gives the number once more.
  app.kiv3.ejecutar('DELETE FROM MOVIL_RegistroGastos WHERE Doc_id_Corp = ?', [codigo]);
  app.kiv3.averias.push({ en: 'Secuencial', respuesta: [{ GST_Secuencial: codigo }], veces: 1 });
  await tocar(pagina, 'Ingresar otro gasto');
  await pagina.locator('#valor:focus').waitFor();
  await pagina.getByLabel('Comentario').fill('Peaje de vuelta');
  await tocar(pagina, 'Guardar');
  await dice(pagina, `Se guardó el gasto ${codigo}`);
  expect(guardados('Peaje de vuelta')).toHaveLength(1);
});

test('a receipt that was taken back doesn’t stay with the expense, whether or not it had arrived', async () => {
  const pagina = await abrir();
  await pagina.getByLabel('Valor').fill('15');
  await pagina.getByLabel('Comentario').fill('Recibo equivocado');
  await fotografiar(pagina);
  app.kiv3.averias.push(
    { en: /Web_SQL_Sist_Imagenes/, falla: 'a medias', veces: 1 },
    { en: /^SELECT Fotografia/, falla: 'corte' },
  );
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.length = 0;
  expect(guardados('Recibo equivocado')).toMatchObject([{ Fotografia: expect.any(String) }]);
  await tocar(pagina, 'Quitar el recibo');
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el gasto GST\d+/);
  expect(guardados('Recibo equivocado')).toMatchObject([{ Fotografia: null }]);
});

test('a form that stayed open overnight is for the new day, unless its user began it or chose another', async () => {
  const pagina = await abrir();
  const fecha = () => pagina.getByLabel('Fecha Registro').inputValue();
  const hoy = tiempo.fecha(new Date());
  const dia = (n: number) => sumaFecha(n, hoy);
  const guardar = async () => {
    await tocar(pagina, 'Guardar');
    await dice(pagina, /Se guardó el gasto GST\d+/);
    await tocar(pagina, 'Ingresar otro gasto');
  };
  await pagina.getByLabel('Valor').fill('80');
  await pagina.getByLabel('Comentario').fill('Taxi de ayer');
  await volverManana(pagina);
  expect(await fecha()).toBe(dia(0));
  await guardar();
  expect(await fecha(), 'of the next one').toBe(dia(1));
  await volverManana(pagina);
  expect(await fecha()).toBe(dia(2));
  await pagina.getByLabel('Comentario').fill('Taxi de hoy');
  await guardar();
  const fechas = app.kiv3.filas<{ f: string }>(
    `SELECT Fecha_Registro AS f FROM MOVIL_RegistroGastos WHERE Comentario IN ('Taxi de ayer', 'Taxi de hoy') ORDER BY Doc_id_Corp`,
  );
  expect(fechas.map(({ f }) => tiempo.completa(f))).toEqual([dia(0), dia(2)]);

  await pagina.getByLabel('Fecha Registro').tap();
  await pagina.keyboard.press('ArrowLeft');
  await tocar(pagina, 'Aceptar');
  await expect.poll(fecha).toBe(dia(1));
  await volverManana(pagina);
  expect(await fecha()).toBe(dia(1));

  for (const formulario of ['new_Informe', 'new_ruta_presupuesto']) {
    const otra = await app.abrir(formulario, { usuario: 'demo' });
    await volverManana(otra);
    expect(await otra.getByLabel('Fecha Registro').inputValue(), formulario).toBe(dia(1));
  }
});

test('after an expense that an earlier version left unfinished yesterday, the next one is for today', async () => {
  const pagina = await abrir();
  const fecha = () => pagina.getByLabel('Fecha Registro').inputValue();
  const hoy = await fecha();
  const ayer = sumaFecha(-1, hoy);
  await pagina.getByLabel('Valor').fill('80');
  await enDisco(pagina);
  const anterior = { fecha: ayer, valor: '80', comentario: 'Taxi de antes' };
  await conLineasAnteriores(pagina, 'formularios', anterior, 'entradas');
  await expect.poll(fecha).toBe(ayer);
  await tocar(pagina, 'Guardar');
  await dice(pagina, /Se guardó el gasto GST\d+/);
  expect(await fecha()).toBe(hoy);
});

test('the categories of a server that takes its time are waited for', async () => {
  const pagina = await abrir();
  const responder = await retener(pagina, /GASCT/);
  await pagina.clock.install();
  await Promise.all([pagina.waitForRequest(/GASCT/), pagina.reload()]);
  await pagina.clock.fastForward(40_000);
  await dice(pagina, 'Esperando las categorías');
  await responder();
  await pagina.getByLabel('Tipo Gasto').getByText('Taxi').waitFor({ state: 'attached' });
});
