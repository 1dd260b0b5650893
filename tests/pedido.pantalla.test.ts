import { expect, test } from 'vitest';
import { usarApp } from './app.ts';
import { leerEtiqueta } from './etiquetas.ts';
import { usarImpresora } from './impresoras.ts';
import { escanear, listo, tocar } from './manos.ts';
import { elegirCliente, llenar } from './pedidos.ts';

const app = usarApp();
const linea = usarImpresora(app);

test('what was ordered is picked, labelled, delivered and paid, each where the one before left it', async () => {
  const pagina = await linea.abrir('pedidos', { claves: { impresora: 'Recibos 58 mm' } });
  const ir = (direccion: string) => pagina.goto(new URL(`${direccion}.html`, pagina.url()).href);
  await llenar(pagina, ['FRU0004']);
  const total = (await pagina.textContent('#pn_fact_9')) ?? '';
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'OK');
  const aviso = await pagina
    .getByText(/Pedido # \d+/)
    .first()
    .textContent();
  const numero = /# (\d+)/.exec(aviso ?? '')?.[1] ?? '';

  await ir('prepa_pedidos');
  await pagina.locator('#modprep_pedidos .ficha', { hasText: numero }).tap();
  await pagina.getByText('Jitomate saladet').waitFor();
  await escanear(pagina, '7501234000543');
  await pagina.locator('.tarjeta-linea.leida').waitFor();

  await ir('cajas_generales');
  await pagina.getByLabel('Listar todos').tap();
  await pagina.locator('#modcajas_lista [role=button]', { hasText: numero }).tap();
  await pagina.locator('#modcajas_detal .ficha', { hasText: 'Jitomate' }).tap();
  await escanear(pagina, '019750123400054032020025802100205712' + '70');
  await expect.poll(() => linea.relevo.etiquetas.length).toBe(1);
  expect(await leerEtiqueta(linea.relevo.etiquetas[0]?.zpl ?? '')).toEqual([
    expect.stringMatching(/\(21\)0020571270$/),
  ]);

  await ir('segui_rutas');
  await pagina.locator('.fuera-ruta .parada').first().waitFor();
  await listo(pagina);
  await pagina.locator('.parada', { hasText: numero }).tap();
  await tocar(pagina, 'Detalle');
  await pagina.getByRole('button', { name: 'Comprobantes de entrega' }).tap();
  await tocar(pagina, 'OK');
  await listo(pagina);
  await tocar(pagina, 'Firma');
  await pagina.locator('#pn_firma canvas').tap();
  await tocar(pagina, 'Guardar firma');
  await pagina.locator('#foto_firma1_delete').waitFor();

  await ir('cobros_clnt');
  await pagina.tap('#tit_new');
  await listo(pagina);
  await elegirCliente(pagina, 'C0002');
  await pagina.tap('#cb_valor');
  for (const tecla of ['C', ...total.replace(/[^\d.]/g, ''), 'OK']) await tocar(pagina, tecla);
  await pagina.selectOption('#cb_form_pago', 'EF');
  await pagina.locator('#cb_form_pago1 option[value="EFE"]').waitFor({ state: 'attached' });
  await pagina.fill('#pn_observaciones', 'Contra entrega');
  await pagina.tap('#tab1');
  await listo(pagina);
  await pagina.locator('.factura', { hasText: `P-${numero}` }).tap();
  await tocar(pagina, 'Aplicar valor');
  await pagina.tap('#tab2');
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'OK');
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('Impresión finalizada con éxito').waitFor();
  const papel = await pagina.evaluate(() => JSON.stringify(window.aparato.estado.bluetooth.hojas));
  expect(papel).toContain(`P-${numero}`);
  expect(
    app.kiv3.filas('SELECT BALANCE FROM CLNT_Factura_Cuotas WHERE NumeroEnTextoFactura = ?', [`P-${numero}`]),
  ).toEqual([{ BALANCE: 0 }]);
});
