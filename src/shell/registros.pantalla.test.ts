import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test.each(['full', 'kiosk'])('the %s edition tells the server which entry led to a page', async (edicion) => {
  const aparato = { edicion, forma: 'tableta' } as const;
  const pagina = await app.abrir('inicio', { usuario: 'demo', aparato });
  app.kiv3.peticiones.length = 0;
  await pagina.evaluate(() => {
    localStorage.acceso = 'ADUsuCon';
    location.assign('usuarios_conectados.html');
  });
  const registro = () => app.kiv3.peticiones.find(({ servicio }) => servicio === 'Mov_Acceso_Update');
  await expect.poll(registro).toBeDefined();
  expect(registro()?.valores.get('vAccesoID')).toMatch(/^MV-.+-ADUsuCon$/);
  expect(registro()?.valores.get('vAccesoNombre')).toMatch(/^MV-.+-Usuarios conectados $/);
});
