import { expect, test } from 'vitest';
import { cerrar, usarApp } from '../../tests/app.ts';

const app = usarApp();

/** Holds every file that the app keeps here, until it's told to end. */
const ocupar = `
  const tomados = [];
  async function tomar(carpeta) {
    for await (const uno of carpeta.values())
      if (uno.kind === 'directory') await tomar(uno);
      else tomados.push(await uno.createSyncAccessHandle());
  }
  navigator.storage.getDirectory().then(tomar).then(() => postMessage(tomados.length));
`;

test('a page whose files another one held for too long has them again afterwards', async () => {
  const pagina = await app.abrir('memoria.muestra', { usuario: 'demo' });
  const preguntar = () => window.abrirBase('prueba.db').ejecutar('SELECT 1 AS uno');
  await pagina.evaluate(preguntar);
  const otra = await pagina.context().newPage();
  await otra.route('**/ocupar.js', (ruta) => ruta.fulfill({ contentType: 'text/javascript', body: ocupar }));
  await otra.goto(pagina.url());
  // It gets the files from the first page, and its user leaves it.
  await otra.evaluate(preguntar);
  await otra.reload();
  const tomados = await otra.evaluate(
    () =>
      new Promise((listo) => {
        new Worker('ocupar.js').onmessage = ({ data }) => listo(data);
      }),
  );
  expect(tomados).toBeGreaterThan(0);
  await expect(pagina.evaluate(preguntar)).rejects.toThrow('createSyncAccessHandle');
  await cerrar(otra);
  expect(await pagina.evaluate(preguntar)).toEqual([{ uno: 1 }]);
});

test('a page out of sight holds no files, since it may be asleep when another one asks for them', async () => {
  const pagina = await app.abrir('memoria.muestra', { usuario: 'demo' });
  const preguntar = () => window.abrirBase('prueba.db').ejecutar('SELECT 1 AS uno');
  await pagina.evaluate(preguntar);
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await pagina.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  // What was still to be done there takes them once more.
  await pagina.evaluate(preguntar);
  await pagina.waitForTimeout(300);
  const dormir = () => {
    const fin = performance.now() + 10_000;
    while (performance.now() < fin);
  };
  const despierta = pagina.workers()[0]?.evaluate(dormir);
  const sigueDormida = await Promise.race([
    otra.evaluate(preguntar).then(() => true),
    despierta?.then(() => false),
  ]);
  expect(sigueDormida).toBe(true);
  await despierta;
});

test('what was deleted is in no file any more', async () => {
  const pagina = await app.abrir('memoria.muestra', { usuario: 'demo' });
  const quedan = await pagina.evaluate(async () => {
    const base = window.abrirBase('prueba.db');
    const contar = async (carpeta: FileSystemDirectoryHandle): Promise<number> => {
      let cuantos = 0;
      for await (const uno of carpeta.values())
        if (uno.kind === 'directory') cuantos += await contar(uno);
        else if ((await (await uno.getFile()).text()).includes('4111222233334444')) cuantos++;
      return cuantos;
    };
    const archivos = await navigator.storage.getDirectory();
    await base.ejecutar('CREATE TABLE Cobros (tarjeta TEXT)');
    await base.ejecutar("INSERT INTO Cobros VALUES ('4111222233334444')");
    const antes = await contar(archivos);
    await base.ejecutar('DELETE FROM Cobros');
    return [antes, await contar(archivos)];
  });
  expect(quedan).toEqual([1, 0]);
});
