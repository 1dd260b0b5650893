// Draws the captions and marks of the box labels once, in the letters of the label printers themselves, and writes
// them into src/boxes/rotulos.ts: node scripts/ejecutar.mjs scripts/rotulos.ts
import { writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { deflateSync, inflateSync } from 'node:zlib';
import { crc16 } from '../src/shell/files/logozpl.ts';

/** Labels are read from their side: across is the height of the letters, along the way that they run. */
interface Rotulo {
  texto: string;
  largo: number;
  /** Where the text begins along the label, and how wide its letters are. */
  desde: number;
  ancho: number;
}

const rotulos: Record<string, Rotulo> = {
  caja: { texto: 'Box #', largo: 128, desde: 13, ancho: 28 },
  cliente: { texto: 'Client', largo: 96, desde: 45, ancho: 21 },
  producto: { texto: 'Item #', largo: 96, desde: 16, ancho: 26 },
  numeroCaja: { texto: 'Box Number', largo: 128, desde: 13, ancho: 21 },
  peso: { texto: 'Net Weight', largo: 160, desde: 24, ancho: 26 },
  transporte: { texto: 'Transport', largo: 128, desde: 10, ancho: 26 },
  venta: { texto: 'Sell By', largo: 128, desde: 14, ancho: 26 },
  empaque: { texto: 'Pack Date', largo: 128, desde: 14, ancho: 25 },
};

/** Rows of dots, true where it's black. */
type Puntos = boolean[][];

const alto = 64;

/** The points of a grey picture without transparency. */
function leerPng(png: Buffer): Puntos {
  const ancho = png.readUInt32BE(16);
  const datos: Buffer[] = [];
  for (let lugar = 8; lugar < png.length; lugar += png.readUInt32BE(lugar) + 12)
    if (png.toString('latin1', lugar + 4, lugar + 8) === 'IDAT')
      datos.push(png.subarray(lugar + 8, lugar + 8 + png.readUInt32BE(lugar)));
  const crudo = inflateSync(Buffer.concat(datos));
  const filas: number[][] = [];
  for (let lugar = 0; lugar < crudo.length; lugar += ancho + 1) {
    const anterior = filas.at(-1) ?? [];
    const fila: number[] = [];
    for (let x = 0; x < ancho; x++) {
      const [a = 0, b = 0, c = 0] = [fila[x - 1], anterior[x], anterior[x - 1]];
      const p = a + b - c;
      const [pa, pb, pc] = [Math.abs(p - a), Math.abs(p - b), Math.abs(p - c)];
      const cercano = pa <= pb && pa <= pc ? a : pb <= pc ? b : c;
      const previsto = [0, a, b, (a + b) >> 1, cercano][crudo[lugar] ?? 0] ?? 0;
      fila.push(((crudo[lugar + 1 + x] ?? 0) + previsto) & 255);
    }
    filas.push(fila);
  }
  return filas.map((fila) => fila.map((gris) => gris < 128));
}

async function escribir({ texto, largo, desde, ancho }: Rotulo): Promise<Puntos> {
  const { ready }: typeof import('zpl-renderer-js') = createRequire(import.meta.url)('zpl-renderer-js');
  const { api } = await ready;
  const zpl = `^XA^FT20,${desde}^A0R,28,${ancho}^FD${texto}^FS^XZ`;
  const hoja = leerPng(Buffer.from(await api.zplToBase64Async(zpl, 100, 150, 8), 'base64'));
  if (hoja.slice(largo).some((fila) => fila.includes(true))) throw new Error(`"${texto}" is too long`);
  return hoja.slice(0, largo).map((fila) => fila.slice(0, alto));
}

/** Its point is at the beginning of the label's length. */
const triangulo = (ancho: number, largo: number): Puntos =>
  Array.from({ length: largo }, (_, y) =>
    Array.from({ length: ancho }, (_, x) => Math.abs(2 * x + 1 - ancho) * largo <= (y + 1) * ancho),
  );

/** The data of a graphic field: its bytes twice, the bytes of a row, and the compressed points. "*" is its "+". */
function campoGrafico(puntos: Puntos): string {
  const bytes = puntos.flatMap((fila) =>
    Array.from({ length: fila.length / 8 }, (_, n) =>
      fila.slice(n * 8, n * 8 + 8).reduce((byte, negro) => byte * 2 + Number(negro), 0),
    ),
  );
  const datos = deflateSync(Buffer.from(bytes), { level: 9 }).toString('base64');
  const cuantos = String(bytes.length).padStart(5, '0');
  const porFila = String(bytes.length / puntos.length).padStart(5, '0');
  return `${cuantos},${cuantos},${porFila},:Z64:${datos}:${crc16(datos)}`.replaceAll('+', '*');
}

const lineas = [
  '/** Captions and marks of the box labels, as data of their graphic fields. Made by scripts/rotulos.ts. */',
  'export const rotulos = {',
];
for (const [nombre, rotulo] of Object.entries(rotulos))
  lineas.push(`  /** ${rotulo.texto} */`, `  ${nombre}: '${campoGrafico(await escribir(rotulo))}',`);
lineas.push(
  `  marca: '${campoGrafico(triangulo(96, 64))}',`,
  `  pie: '${campoGrafico(triangulo(64, 64).reverse())}',`,
  '};',
);
writeFileSync('src/boxes/rotulos.ts', `${lineas.join('\n')}\n`);
process.exit(0);
