/** A printer on the table, and what its user does to it: everything that goes wrong with one comes from that. */
export interface Impresora {
  nombre: string;
  /** How it's called over the network or by radio. */
  direccion: string;
  encendida: boolean;
  /** Milliseconds that it takes for each print. */
  demora: number;
  /** Prints until the roll is empty. */
  papel: number;
}

export const rolloNuevo = 500;

export const impresora = (nombre: string, direccion: string): Impresora => ({
  nombre,
  direccion,
  encendida: true,
  demora: 0,
  papel: rolloNuevo,
});

/** Takes a sheet from the roll; the result is why there is none. */
export async function imprimirHoja(una: Impresora): Promise<string | undefined> {
  if (una.demora) await new Promise((seguir) => setTimeout(seguir, una.demora));
  if (!una.encendida) return `La impresora ${una.nombre} no responde`;
  if (una.papel < 1) return `La impresora ${una.nombre} no tiene papel`;
  una.papel--;
  return undefined;
}

/**
 * A label as a printer takes it, for whoever draws it in its place: a printer reads bytes in its own alphabet, and passes
 * over a picture without data.
 */
export const comoSeLee = (zpl: string): string =>
  zpl
    .replace(/[\x80-\xff]/g, (signo) => `_${signo.charCodeAt(0).toString(16)}`)
    .replaceAll(/\^GFA,(?=\^)/g, '');
