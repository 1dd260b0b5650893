import { cargarImagen, dibujarEn } from '../record/imagenes.ts';

const ancho = 180;
const alto = 120;
/** Percent of full light; what is darker prints. */
const umbral = 49;

/**
 * The dots of a picture turned a quarter clockwise, as box labels are printed: eight in a byte, the leftmost in its
 * highest bit.
 */
function puntosGirados({ data }: ImageData): Uint8Array<ArrayBuffer> {
  const luz = (x: number, y: number) => {
    const [r = 0, g = 0, b = 0] = data.subarray((y * ancho + x) * 4);
    return (0.299 * r + 0.587 * g + 0.114 * b) / 2.55;
  };
  const puntos = new Uint8Array((ancho * alto) / 8);
  for (let y = 0; y < alto; y++)
    for (let x = 0; x < ancho; x++) {
      const lugar = x * alto + alto - 1 - y;
      if (luz(x, y) < umbral) puntos[lugar >> 3] = (puntos[lugar >> 3] ?? 0) | (128 >> (lugar & 7));
    }
  return puntos;
}

async function comprimir(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const comprimidos = new Blob([bytes]).stream().pipeThrough(new CompressionStream('deflate'));
  return btoa(String.fromCharCode(...new Uint8Array(await new Response(comprimidos).arrayBuffer())));
}

/** CRC-16 with the polynomial 0x1021 from 0 on, as the printers check it. */
export function crc16(texto: string): string {
  let resto = 0;
  for (const signo of texto) {
    resto ^= signo.charCodeAt(0) << 8;
    for (let n = 0; n < 8; n++) resto = ((resto << 1) ^ (resto & 0x8000 ? 0x1021 : 0)) & 0xffff;
  }
  return resto.toString(16).toUpperCase().padStart(4, '0');
}

/**
 * A logo as the data of a ZPL graphic field: its bytes twice, the bytes of a row, and the compressed dots. "*" stands
 * for "+", which wouldn't survive the way to the print relay.
 */
export async function logoZpl(direccion: string): Promise<string> {
  const pincel = dibujarEn(await cargarImagen(direccion), ancho, alto).getContext('2d');
  const puntos = puntosGirados((pincel as CanvasRenderingContext2D).getImageData(0, 0, ancho, alto));
  const datos = await comprimir(puntos);
  return `${puntos.length},${puntos.length},${alto / 8},:Z64:${datos}:${crc16(datos)}`.replaceAll('+', '*');
}
