import { comoDireccion } from '../platform/camara.ts';
import { codificar } from '../platform/red.ts';
import { textoTamano } from '../shell/numeros.ts';

/** Browsers refuse an address that is little longer; the rest is for the session, the name and the comment. */
const largoMaximo = 2_000_000;

/** What a picture may take. It leaves a sheet of paper easy to read, and a weak connection carries it. */
export const pesoFoto = 750_000;

/** Why a file can't be uploaded, if it can't: it travels whole in the address of its request. */
export async function noCabe(archivo: File): Promise<string | undefined> {
  if (!archivo.size) return `“${archivo.name}” está vacío.`;
  // No file larger than this part fits.
  const parte = archivo.slice(0, largoMaximo * 0.75);
  const largo = codificar(await comoDireccion(parte)).length;
  const caben = Math.floor((parte.size * largoMaximo) / largo);
  if (archivo.size <= caben) return undefined;
  return `“${archivo.name}” pesa ${textoTamano(archivo.size)} y solo se puede subir hasta ${textoTamano(caben)}. Si es una foto, tráela con “Tomar foto”: se reduce sola.`;
}

/**
 * The name under which a document is stored. Devices choose the app that opens it by the extension, so it keeps the one
 * that it came with.
 */
export function nombreGuardado(referencia: string, original: string): string {
  const extension = /\.[^.]*$/.exec(original)?.[0] ?? '';
  return referencia.toLowerCase().endsWith(extension.toLowerCase()) ? referencia : referencia + extension;
}
