import type { Locator, Page } from 'playwright-core';

/** What a user does on any page: he taps, reads, and holds codes before the reader. */
export const boton = (pagina: Page, name: string | RegExp): Locator =>
  pagina.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
export const tocar = (pagina: Page, name: string | RegExp): Promise<void> => boton(pagina, name).tap();
export const pestana = (pagina: Page, name: string): Promise<void> =>
  pagina.getByRole('tab', { name }).filter({ visible: true }).tap();
export const dice = (pagina: Page, texto: string | RegExp): Promise<void> =>
  pagina.getByText(texto).filter({ visible: true }).first().waitFor();
export const escanear = (pagina: Page, ...codigos: string[]): Promise<void> =>
  pagina.evaluate(async (unos) => {
    for (const uno of unos) await window.aparato.escanear(uno);
  }, codigos);

/** So much later nothing that left without an answer can be under way any more. */
export const esperarServidor = (pagina: Page): Promise<void> =>
  pagina.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 20_000;
  });

/** The app was left open, and its user is back at that hour of the next day. */
export const volverManana = (pagina: Page, hora = 8): Promise<void> =>
  pagina.evaluate((hora) => {
    const { now } = Date;
    const hoy = new Date();
    const falta = new Date(hoy.getFullYear(), hoy.getMonth(), hoy.getDate() + 1, hora).getTime() - now();
    Date.now = () => now() + falta;
    window.aparato.reanudar();
  }, hora);

/** Waits until the user can go on. */
export const listo = (pagina: Page): Promise<void> =>
  pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
