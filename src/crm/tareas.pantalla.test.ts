import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

const tarea = (asun: string, start_date: string, end_date: string, mas = {}) => ({
  asun,
  start_date,
  end_date,
  ...mas,
});

test('tasks stand under their days, also after there were none', async () => {
  app.kiv3.averias.push({ en: 'w_cal/ls_tareas', respuesta: [], veces: 1 });
  const pagina = await app.abrir('vista.muestra', { usuario: 'demo' });
  await pagina.clock.setFixedTime(new Date(2028, 1, 29, 9));
  await pagina.goto(pagina.url().replace('vista.muestra', 'tareas'));
  await pagina.getByText('Sin tareas pendientes').waitFor();
  const { valores } = app.kiv3.peticiones.find(({ servicio }) => servicio === 'w_cal/ls_tareas') ?? {};
  expect([valores?.get('v_fecha1'), valores?.get('v_fecha2')]).toEqual(["'29/02/2028'", "'01/03/2038'"]);

  const respuesta = [
    tarea('Nocturna', '2028-03-01 23:59', '2028-03-02 00:59'),
    null,
    tarea('Sin día', '', ''),
    tarea('Temprana', '2028-02-29 00:30', '2028-02-29 01:00', { relacion: 'Hotel', text: 'Llevar muestras' }),
    tarea('Llamar', '2028-03-04 09:05', '2028-03-04 10:00'),
  ];
  app.kiv3.averias.push({ en: 'w_cal/ls_tareas', respuesta, veces: 1 });
  await pagina.evaluate(() => window.aparato.reanudar());
  await pagina.getByText('Llamar').waitFor();
  expect((await pagina.locator('.rejilla').innerText()).split(/\n+/)).toEqual([
    'Hoy',
    'Asunto: Temprana',
    'Relación: Hotel',
    'Descripción: Llevar muestras',
    'Todo el día',
    'Mañana',
    'Asunto: Nocturna',
    'Fin: jueves, 2 de marzo de 2028',
    'De 23:59 a 00:59',
    'Sábado, 4 de marzo de 2028',
    'Asunto: Llamar',
    'De 09:05 a 10:00',
    'Sin fecha',
    'Asunto: Sin día',
  ]);
  expect(await pagina.getByLabel('Tareas', { exact: true }).innerText()).toBe('4');

  // A night later, without a signal.
  await pagina.clock.setFixedTime(new Date(2028, 2, 1, 9));
  app.kiv3.averias.push({ en: 'w_cal/ls_tareas', falla: 'error 500', veces: 1 });
  await pagina.evaluate(() => window.aparato.reanudar());
  await pagina.getByRole('button', { name: 'Ok', exact: true }).tap();
  expect(await pagina.locator('.rejilla').innerText()).toMatch(/Temprana.*Hoy\s+Asunto: Nocturna/s);
});
