import type { Page } from 'playwright-core';
import { listo, tocar } from './manos.ts';

export const texto = (pagina: Page, id: string) => pagina.textContent(`#${id}`);

/** Enters a number with the keypad that is open. */
export const teclear = (pagina: Page, numero: string) =>
  pagina.locator('dialog[open] .teclado').evaluate(
    (teclado, teclas) => {
      const botones = [...teclado.querySelectorAll('button')];
      for (const tecla of teclas) botones.find((uno) => uno.textContent?.trim() === tecla)?.click();
    },
    ['C', ...numero, 'OK'],
  );

export async function abrirFormulario(pagina: Page): Promise<void> {
  await pagina.tap('#tit_new');
  await pagina.locator('#pn_bodega option').first().waitFor({ state: 'attached' });
  await listo(pagina);
}

export async function elegirCliente(pagina: Page, codigo: string): Promise<void> {
  await pagina.tap('#pn_cliente');
  await pagina.fill('#modcli_bus', codigo);
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modcli_clientes .ficha').tap();
  await tocar(pagina, 'Elegir');
}

/** Finds a product through the form's own search box and takes one of it. */
export async function agregar(pagina: Page, codigo: string): Promise<void> {
  await pagina.fill('#var_items_busq', codigo);
  await pagina.press('#var_items_busq', 'Enter');
  await pagina.locator('#modinv_b_items .producto').tap();
  await tocar(pagina, 'Agregar');
  await listo(pagina);
}

/** Fills the head of the open document with all that it must have. */
export async function llenarCabeza(pagina: Page, contacto = 'Rosa'): Promise<void> {
  await elegirCliente(pagina, 'C0002');
  await pagina.fill('#pn_contacto', contacto);
  await pagina.tap('#pn_fecha_entrega');
  await tocar(pagina, 'Aceptar');
}

/** Fills a document as a salesperson does, up to its summary. */
export async function llenar(pagina: Page, productos = ['ABA0005'], contacto = 'José & Co'): Promise<void> {
  await abrirFormulario(pagina);
  await llenarCabeza(pagina, contacto);
  await pagina.tap('#tab1');
  for (const codigo of productos) await agregar(pagina, codigo);
  await pagina.tap('#tab2');
}

/** Sends the open document, whatever its kind. */
export async function enviar(pagina: Page): Promise<void> {
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'OK');
}

/** How many documents wait on the device, and how many the server accepted, as the menu says. */
export const cuentas = async (pagina: Page) => [
  await texto(pagina, 'num_pedidos_pendientes'),
  await texto(pagina, 'num_pedidos_realizados'),
];

/** Drops the waiting document that is open, the last one on the device, by a user who reads that of it. */
export async function eliminarUltimo(pagina: Page, dicho: string): Promise<void> {
  await tocar(pagina, 'Eliminar');
  const pregunta = pagina.getByRole('dialog').filter({ hasText: dicho });
  await pregunta.getByRole('button', { name: 'Eliminar' }).tap();
  await pagina.locator('#v_pedidos_pendientes').getByText('Sin registros').waitFor();
}
