import { chromium } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { buscarNavegador } from '../../scripts/navegador.mjs';
import { usarApp } from '../../tests/app.ts';
import { llenarCobro } from '../../tests/cobros.ts';
import { tocar } from '../../tests/manos.ts';
import { enviar } from '../../tests/pedidos.ts';

/** Keeps no connections apart, like the web view of Android: it sends a request again when its connection breaks. */
const app = usarApp(() =>
  chromium.launch({
    executablePath: buscarNavegador(),
    args: ['--disable-features=PartitionConnectionsByNetworkIsolationKey'],
  }),
);
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const llegadas = (servicio: string) => app.kiv3.peticiones.filter((una) => una.servicio === servicio).length;

test('money whose connection breaks reaches the server once, sent by the device itself', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo', aparato: { conRed: true } });
  await llenarCobro(pagina);
  app.kiv3.averias.push({ en: 'movil_cob', falla: 'sin respuesta' });
  await enviar(pagina);
  await pagina.getByText('No se puede realizar el Cobro').waitFor();
  expect(llegadas('movil_cob')).toBe(1);
});

test('a photo of a megabyte arrives whole, sent by the device itself', async () => {
  const pagina = await app.abrir('clientesedicion?query=C0010', {
    usuario: 'demo',
    aparato: { conRed: true },
  });
  await tocar(pagina, 'Editar');
  await tocar(pagina, /^(Cambiar|Agregar) (foto|imagen)$/);
  await tocar(pagina, 'Capturar imagen');
  const foto = await pagina.evaluate(() => {
    const hoja = Object.assign(document.createElement('canvas'), { width: 600, height: 600 });
    const puntos = new ImageData(600, 600);
    // Nothing that a picture could leave out.
    for (let n = 0; n < puntos.data.length; n += 65_536)
      crypto.getRandomValues(puntos.data.subarray(n, n + 65_536));
    hoja.getContext('2d')?.putImageData(puntos, 0, 0);
    const texto = hoja.toDataURL().replace(/^.*,/, '');
    window.aparato.fotografiar(texto);
    return texto;
  });
  expect(foto.length).toBeGreaterThan(1_000_000);
  await pagina.locator('#ecliimg.pendiente').waitFor();
  await tocar(pagina, 'Guardar');
  await pagina.locator('#modcli_imagen img').waitFor();
  const [fila] = app.kiv3.filas(`SELECT Fotografia FROM SIST_Imagenes WHERE Referencia = 'C0010-01'`);
  expect(fila?.Fotografia === foto).toBe(true);
});
