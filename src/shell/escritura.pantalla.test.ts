import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { escrituras } from '../../tests/escrituras.ts';
import { dice, tocar } from '../../tests/manos.ts';

const app = usarApp();

test('a clock that is set back after a save in doubt keeps nobody from saving', async () => {
  const pagina = await app.abrir('activosfijosproceso?query=A0002', { usuario: 'demo' });
  await pagina.clock.install();
  const guardar = async (color: string) => {
    await pagina.getByLabel('Color').and(pagina.locator('input:visible')).fill(color);
    await tocar(pagina, 'Guardar');
  };
  /** Looks again and again, a second later for the page each time. */
  const luego = <T>(mirar: () => T) =>
    expect.poll(async () => {
      await pagina.clock.fastForward(1000);
      return mirar();
    });
  await tocar(pagina, 'Editar');
  app.kiv3.averias.push({ en: /^UPDATE ACTV_Ficha_Principal/, falla: 'corte', veces: 1 });
  await guardar('Ocre');
  await luego(() => pagina.getByText('No llegó respuesta').isVisible()).toBe(true);
  await tocar(pagina, 'Ok');
  await pagina.clock.setSystemTime((await pagina.evaluate(() => Date.now())) - 86_400_000);
  await guardar('Añil');
  await luego(() => app.kiv3.filas(`SELECT 1 FROM ACTV_Ficha_Principal WHERE color = 'Añil'`).length).toBe(1);
});

test('a record whose save stopped on its way is stored once, also where the device has no room for notes', async () => {
  const pagina = await app.abrir('news_gastos', { usuario: 'demo' });
  await pagina.evaluate(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('No room', 'QuotaExceededError');
    };
  });
  // The expense arrives, its receipt doesn't.
  await escrituras['recibo quitado']?.llenar?.(pagina, 'Sin lugar');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Se guardó el gasto');
  expect(app.kiv3.filas(`SELECT 1 FROM MOVIL_RegistroGastos WHERE Comentario = 'Sin lugar'`)).toHaveLength(1);
});
