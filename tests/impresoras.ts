import type { Page } from 'playwright-core';
import type { Relevo } from '../stand-ins/relay/servidor.ts';
import type { App } from './app.ts';

interface Linea {
  relevo: Relevo;
  /** Reached by Bluetooth, where it isn't one of the label server's. */
  bluetooth?: string;
  /** Keys of the session that are set before the page opens. */
  claves?: Record<string, string>;
  ancho?: number;
}

/** Opens a page on a handheld whose printer serves every use. */
export async function abrirConImpresora(
  app: App,
  pagina: string,
  { relevo, bluetooth = '', claves = {}, ancho }: Linea,
): Promise<Page> {
  const abierta = await app.abrir('impresion.muestra', {
    usuario: 'demo',
    aparato: { forma: 'terminal' },
    ...(ancho && { ancho }),
  });
  await abierta.evaluate(
    async ([red, direccion, claves]) => {
      for (const [clave, valor] of Object.entries(claves)) localStorage.setItem(clave, valor);
      const { agregarDeRed, agregarVinculadas, config_printer, impresoras, usos } = window.transporte;
      if (direccion) await agregarVinculadas([{ nombre: '', direccion }]);
      else {
        await impresoras();
        await agregarDeRed(red);
      }
      const [una] = await impresoras();
      for (const uso of usos) await config_printer(una?.id ?? 0, uso);
    },
    [
      relevo.impresoras[0]?.direccion ?? '',
      bluetooth,
      { servidor_impresion: relevo.direccion, ...claves },
    ] as const,
  );
  await abierta.goto(new URL(pagina.replace(/^[^?]*/, '$&.html'), abierta.url()).href);
  return abierta;
}
