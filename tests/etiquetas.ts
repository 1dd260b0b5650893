import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { comoSeLee } from '../stand-ins/impresora.ts';

const paquetes = createRequire(import.meta.url);

/** The codes that a scanner finds on the label that a ZPL text makes. */
export async function leerEtiqueta(zpl: string): Promise<string[]> {
  const { ready }: typeof import('zpl-renderer-js') = paquetes('zpl-renderer-js');
  const { api } = await ready;
  // 100 by 150 mm, at 8 dots for each.
  const dibujo = Buffer.from(await api.zplToBase64Async(comoSeLee(zpl), 100, 150, 8), 'base64');
  const lector = await readFile(paquetes.resolve('zxing-wasm/reader/zxing_reader.wasm'));
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(lector).buffer } });
  return (await readBarcodes(new Uint8Array(dibujo))).map(({ text }) => text);
}
