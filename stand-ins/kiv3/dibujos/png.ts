import { crc32, deflateSync } from 'node:zlib';
import type { Lienzo } from './lienzo.ts';

const firma = Buffer.from('89504e470d0a1a0a', 'hex');

function bloque(tipo: string, datos: Buffer): Buffer {
  const conTipo = Buffer.concat([Buffer.from(tipo, 'latin1'), datos]);
  const largo = Buffer.alloc(4);
  const suma = Buffer.alloc(4);
  largo.writeUInt32BE(datos.length);
  suma.writeUInt32BE(crc32(conTipo));
  return Buffer.concat([largo, conTipo, suma]);
}

/** A drawing as a PNG file, in base64. */
export function comoPng({ ancho, alto, pixeles }: Lienzo): string {
  const cabecera = Buffer.alloc(13);
  cabecera.writeUInt32BE(ancho, 0);
  cabecera.writeUInt32BE(alto, 4);
  cabecera.set([8, 2], 8);
  // Each row is stored as its difference to the one above, which is nearly nothing in drawings like these.
  const largo = ancho * 3;
  const filas = Buffer.alloc((largo + 1) * alto);
  for (let fila = 0; fila < alto; fila++) {
    filas[fila * (largo + 1)] = 2;
    for (let n = 0; n < largo; n++)
      filas[fila * (largo + 1) + 1 + n] =
        (pixeles[fila * largo + n] as number) - (fila ? (pixeles[(fila - 1) * largo + n] as number) : 0);
  }
  return Buffer.concat([
    firma,
    bloque('IHDR', cabecera),
    bloque('IDAT', deflateSync(filas)),
    bloque('IEND', Buffer.alloc(0)),
  ]).toString('base64');
}
