import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The one without a window first: it needs half the time. */
const nombres = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
];

/**
 * The Chromium that tests and figures run in: the one named by CHROMIUM, else the first on the PATH.
 * @returns {string | undefined}
 */
export function buscarNavegador() {
  const carpetas = (process.env.PATH ?? '').split(delimiter);
  const candidatos = process.env.CHROMIUM
    ? [process.env.CHROMIUM]
    : carpetas.flatMap((carpeta) => nombres.map((nombre) => join(carpeta, nombre)));
  return candidatos.find((ruta) => {
    try {
      accessSync(ruta, constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}
