import type { Page } from 'playwright-core';
import { usuariosDemo } from '../stand-ins/kiv3/datos/usuarios.ts';

/** Goes the whole way from the login page to the home screen, as a user does. */
export async function entrar(pagina: Page, usuario = 'demo'): Promise<void> {
  const demo = usuariosDemo.find((uno) => uno.usuario === usuario);
  if (!demo) throw new Error(`There is no demo user "${usuario}"`);
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  await pagina.fill('#userid', String(demo.codigo));
  await pagina.fill('#usuario', demo.usuario);
  await pagina.fill('#contra', demo.clave);
  await pagina.click('#bsiguiente');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/inicio\.html/);
}
