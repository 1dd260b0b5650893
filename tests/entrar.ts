import type { Page } from 'playwright-core';
import { usuariosDemo } from '../stand-ins/kiv3/datos/usuarios.ts';

/** Chooses the server and logs in, as far as the question for company and branch. */
export async function identificar(
  pagina: Page,
  codigo: string,
  usuario: string,
  clave: string,
  recordar = false,
): Promise<void> {
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  if (recordar) await pagina.check('#recordarme');
  await pagina.fill('#userid', codigo);
  await pagina.fill('#usuario', usuario);
  await pagina.fill('#contra', clave);
  await pagina.click('#bsiguiente');
}

/** Takes the proposed company and branch, or a company of one's own choice. */
export async function elegirEmpresa(pagina: Page, empresa?: string): Promise<void> {
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  if (empresa) {
    await pagina.selectOption('#emp', empresa);
    await pagina.locator('#estado_suc').waitFor({ state: 'hidden' });
  }
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/(inicio|kiosko)\.html/);
}

/** Goes the whole way from the login page to the home screen, as a user does. */
export async function entrar(pagina: Page, usuario = 'demo', empresa?: string): Promise<void> {
  const demo = usuariosDemo.find((uno) => uno.usuario === usuario);
  if (!demo) throw new Error(`There is no demo user "${usuario}"`);
  await identificar(pagina, String(demo.codigo), demo.usuario, demo.clave);
  await elegirEmpresa(pagina, empresa);
}

/**
 * Remembers the page's session. When it has ended and the page is back at the login, the result opens an address with
 * that session, in less time than its user would need to log in.
 */
export async function recordarSesion(pagina: Page): Promise<(direccion: string) => Promise<void>> {
  const sesion = await pagina.evaluate(() => ({ ...localStorage }));
  return async (direccion) => {
    await pagina.waitForURL(/index/);
    await pagina.evaluate((valores) => Object.assign(localStorage, valores), sesion);
    await pagina.goto(pagina.url().replace(/index.*/, direccion.replace(/^[^?]*/, '$&.html')));
  };
}
