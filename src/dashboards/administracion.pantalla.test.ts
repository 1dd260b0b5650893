import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('each chart is exported under its heading and opens; a server with one disk has no second one', async () => {
  app.kiv3.averias.push({ en: /SIST_Usuario_Principal/, espera: 300, veces: 1 });
  const pagina = await app.abrir('graficosadministracion', { usuario: 'demo' });
  const [cuenta] = app.kiv3.filas<{ n: number }>('SELECT count(*) n FROM SIST_Usuario_Principal');
  await pagina.getByRole('button', { name: `Exportar Usuarios (${cuenta?.n})` }).tap();
  const visor = () => pagina.evaluate(() => window.aparato.estado.visor);
  await expect.poll(visor).toBe(`GraficosAdminSistemas/Usuarios (${cuenta?.n}).pdf`);
  await pagina.getByRole('button', { name: 'Exportar Disco Duro S.O (480 GB)' }).tap();
  await expect.poll(visor).toBe('GraficosAdminSistemas/Disco Duro S.O  (480 GB).pdf');

  const unDisco = Array.from({ length: 18 }, (_, n) => ({ c1: '', c2: n === 12 ? '' : n * 10 }));
  app.kiv3.averias.push({ en: 'WS_Status_Srv', respuesta: unDisco, veces: 1 });
  app.kiv3.averias.push({ en: 'WS_Users_Conec', falla: 'error 500', veces: 1 });
  await pagina.reload();
  await pagina.getByRole('dialog').getByRole('button').tap();
  await pagina.getByRole('heading', { name: 'Disco Duro S.O (40 GB)' }).waitFor();
  expect(await pagina.getByText('Disco Duro B.D').count()).toBe(0);
  await pagina.getByRole('button', { name: 'Reintentar' }).tap();
  await pagina.locator('#usuarios canvas').waitFor();
});
