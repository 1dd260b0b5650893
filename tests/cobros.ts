import type { Page } from 'playwright-core';
import { listo, tocar } from './manos.ts';
import { elegirCliente, teclear } from './pedidos.ts';

/** Writes down what a customer pays, in cash or by cheque, up to the summary. */
export async function llenarCobro(pagina: Page, valor = '500', banco = ''): Promise<void> {
  await pagina.tap('#tit_new');
  await listo(pagina);
  await elegirCliente(pagina, 'C0002');
  await pagina.tap('#cb_valor');
  await teclear(pagina, valor);
  if (banco) {
    await pagina.fill('#cb_cheque', '12');
    await pagina.tap('#cb_fecha_cheque');
    await tocar(pagina, 'Aceptar');
    await pagina.fill('#cb_banco', banco);
    await pagina.fill('#cb_cedula', '1712345678');
    await pagina.fill('#cb_telf', '0991234567');
  } else {
    await pagina.selectOption('#cb_form_pago', 'EF');
    await pagina.locator('#cb_form_pago1 option[value="EFE"]').waitFor({ state: 'attached' });
  }
  await pagina.fill('#pn_observaciones', 'En la puerta');
  await pagina.tap('#tab1');
  await listo(pagina);
  await pagina.locator('#pn_productos .factura').first().tap();
  await tocar(pagina, 'Aplicar valor');
  await pagina.tap('#tab2');
}

/**
 * Lets pass at once what the page waits for by itself: the server's queue, the printer, a new beginning. Time limits are
 * longer, and stay.
 */
export async function sinPausas(pagina: Page): Promise<Page> {
  const acortar = () => {
    const { setTimeout } = window;
    window.setTimeout = ((hacer: () => void, espera = 0, ...valores: unknown[]) =>
      setTimeout(hacer, [500, 2000, 3000].includes(espera) ? 20 : espera, ...valores)) as typeof setTimeout;
  };
  await pagina.addInitScript(acortar);
  await pagina.evaluate(acortar);
  return pagina;
}
