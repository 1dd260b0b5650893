import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll } from 'vitest';
import { iniciarRelevo, type Relevo } from '../stand-ins/relay/servidor.ts';
import type { App } from './app.ts';

interface Apertura {
  /** Keys of the session that are set before the page opens. */
  claves?: Record<string, string>;
  /** Address of a printer that is reached by Bluetooth, in place of the label server's first one. */
  bluetooth?: string;
}

interface ConImpresora {
  /** The company's label server, with its printers, their labels and its faults. */
  readonly relevo: Relevo;
  /** Opens a page on a handheld whose printer serves every use. */
  abrir(pagina: string, apertura?: Apertura): Promise<Page>;
}

/** Printers for the tests of a file. Each test begins without labels and without faults. */
export function usarImpresora(app: App): ConImpresora {
  let relevo: Relevo;
  beforeAll(async () => {
    relevo = await iniciarRelevo();
  });
  afterEach(() => {
    relevo.etiquetas.length = relevo.averias.length = app.kiv3.averias.length = 0;
  });
  afterAll(() => relevo.cerrar());

  return {
    get relevo() {
      return relevo;
    },
    async abrir(direccion, { claves = {}, bluetooth = '' } = {}) {
      const pagina = await app.abrir('impresion.muestra', {
        usuario: 'demo',
        aparato: { forma: 'terminal' },
      });
      await pagina.evaluate(
        async ([claves, bluetooth, red]) => {
          for (const [clave, valor] of Object.entries(claves)) localStorage.setItem(clave, valor);
          const { agregarDeRed, agregarVinculadas, config_printer, impresoras, usos } = window.transporte;
          await agregarVinculadas(bluetooth ? [{ nombre: '', direccion: bluetooth }] : []);
          if (!bluetooth) await agregarDeRed(red);
          const [una] = await impresoras();
          for (const uso of usos) await config_printer(una?.id ?? 0, uso);
        },
        [
          { servidor_impresion: relevo.direccion, ...claves },
          bluetooth,
          relevo.impresoras[0]?.direccion ?? '',
        ] as const,
      );
      await pagina.goto(new URL(direccion.replace(/^[^?]*/, '$&.html'), pagina.url()).href);
      return pagina;
    },
  };
}
