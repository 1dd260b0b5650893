import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';

const app = usarApp();

const abrir = () => app.abrir('graficos', { usuario: 'demo' });
const sentencias = () =>
  app.kiv3.peticiones
    .filter(({ servicio }) => servicio === 'wsql')
    .map(({ valores }) => valores.get('vSQL') ?? '');

test('a country limits all that a chart asks for, and none of the charts asks for what the server lacks', async () => {
  const pagina = await abrir();
  const titulos = await pagina.locator('.entradas button').allInnerTexts();
  expect(titulos).toHaveLength(10);
  await pagina.selectOption('#pais', 'México');
  app.kiv3.peticiones.length = 0;
  for (const titulo of titulos) {
    await tocar(pagina, titulo);
    await pagina.locator('#chart1 canvas:visible').or(pagina.getByText('Sin registros')).first().waitFor();
    await tocar(pagina, 'Volver');
  }
  expect(sentencias().length).toBeGreaterThan(20);
  expect(sentencias().filter((una) => !una.includes(`Dire_1_pais = 'México'`))).toEqual([]);
  await pagina.selectOption('#pais', '');
  app.kiv3.peticiones.length = 0;
  await tocar(pagina, 'Clientes por calificación');
  await pagina.locator('#chart1 canvas').waitFor();
  expect(sentencias().join()).not.toContain('pais');
});

test('a touch on a customer leads to his cases, and back to the chart as it was left', async () => {
  app.kiv3.ejecutar(`UPDATE CRM_PROSPECTOS SET CALIFICA_PORTAL = '' WHERE ID_Prospecto <> '2'`);
  app.kiv3.ejecutar(`UPDATE CRM_PROSPECTOS SET Nombre_Comercial = ? WHERE ID_Prospecto = '2'`, [
    `O'Higgins <b>& "Hijos"`,
  ]);
  app.kiv3.averias.push({ en: /CALIFICA_PORTAL = 'A'/, falla: 'error 500', veces: 1 });
  const pagina = await abrir();
  await tocar(pagina, 'Clientes calificación A');
  await tocar(pagina, 'Reintentar');
  await pagina.locator('#chart1 canvas').waitFor();
  await tocar(pagina, 'Ocultar leyenda');
  await pagina.locator('#chart1').tap();
  await pagina.locator('.ayuda-cliente', { hasText: `O'Higgins <b>& "Hijos"` }).tap();
  await pagina.locator('#grid1 .fila').first().waitFor();
  expect(await pagina.locator('#gridn').innerText()).toBe(
    String(await pagina.locator('#grid1 .fila').count()),
  );
  await pagina.locator('#grid').getByRole('button', { name: 'Volver' }).tap();
  await pagina.getByRole('button', { name: 'Mostrar leyenda' }).waitFor();
});
