import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { escrituras } from '../../tests/escrituras.ts';
import { dice, tocar } from '../../tests/manos.ts';
import { cortar } from '../../tests/retener.ts';

const app = usarApp();

/** Opens an asset whose colour is to be changed, on a device whose time the test makes pass. */
async function abrirActivo() {
  const pagina = await app.abrir('activosfijosproceso?query=A0002', { usuario: 'demo' });
  await pagina.clock.install();
  return {
    pagina,
    async guardar(color: string) {
      await pagina.getByLabel('Color').and(pagina.locator('input:visible')).fill(color);
      await tocar(pagina, 'Guardar');
    },
    /** Looks again and again, a second later for the page each time. */
    luego: <T>(mirar: () => T) =>
      expect.poll(async () => {
        await pagina.clock.fastForward(1000);
        return mirar();
      }),
  };
}

const color = () =>
  app.kiv3.filas<{ color: string }>(`SELECT color FROM ACTV_Ficha_Principal WHERE CODIGO_ACTIVO = 'A0002'`)[0]
    ?.color;

test('a clock that is set back after a save in doubt keeps nobody from saving', async () => {
  const { pagina, guardar, luego } = await abrirActivo();
  await tocar(pagina, 'Editar');
  app.kiv3.averias.push({ en: /^UPDATE ACTV_Ficha_Principal/, falla: 'corte', veces: 1 });
  await guardar('Ocre');
  await luego(() => pagina.getByText('No llegó respuesta').isVisible()).toBe(true);
  await tocar(pagina, 'Ok');
  await pagina.clock.setSystemTime((await pagina.evaluate(() => Date.now())) - 86_400_000);
  await guardar('Añil');
  await luego(color).toBe('Añil');
});

test('a change that arrives late doesn’t undo the correction after it', async () => {
  const { pagina, guardar, luego } = await abrirActivo();
  await tocar(pagina, 'Editar');
  const llegar = await cortar(pagina, /UPDATE.{1,3}ACTV_Ficha/);
  await guardar('Ocre');
  await luego(() => pagina.getByText('hasta ahora no tiene el cambio').isVisible()).toBe(true);
  await tocar(pagina, 'Ok');
  // Saved again at once, it is there, and is corrected.
  await tocar(pagina, 'Guardar');
  await expect.poll(color).toBe('Ocre');
  await tocar(pagina, 'Editar');
  await guardar('Añil');
  await luego(() => pagina.getByText('Esperando a que el servidor termine').isVisible()).toBe(true);
  await llegar();
  await luego(color).toBe('Añil');
});

test('a record whose save stopped on its way is stored once, also where the device has no room for notes', async () => {
  const pagina = await app.abrir('news_gastos', { usuario: 'demo' });
  await pagina.evaluate(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('No room', 'QuotaExceededError');
    };
  });
  await pagina.fill('#valor', '1');
  await dice(pagina, 'Este dispositivo está lleno');
  await tocar(pagina, 'Ok');
  // The expense arrives, its receipt doesn't.
  await escrituras['recibo quitado']?.llenar?.(pagina, 'Sin lugar');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Se guardó el gasto');
  expect(app.kiv3.filas(`SELECT 1 FROM MOVIL_RegistroGastos WHERE Comentario = 'Sin lugar'`)).toHaveLength(1);
});
