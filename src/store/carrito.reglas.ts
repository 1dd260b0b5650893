import { deGuardado, type Producto, paraGuardar } from '../products/producto.reglas.ts';
import { huella, type Lector } from '../shell/escritura.reglas.ts';
import { filasDe, real, texto } from '../shell/filas.ts';
import { sumar } from '../shell/numeros.ts';
import { textosDe } from '../shell/sending/envio.reglas.ts';

/** What a cart needs of a product. Lists give more, and a line keeps it all. */
export type Articulo = Pick<Producto, 'codigo' | 'nombre' | 'unidad' | 'disponible' | 'precio'> &
  Partial<Producto>;

/** A product that was taken, with the price and the stock that it had then. */
type Tomado = Articulo & { cantidad: number };

export type Linea = Tomado & {
  /** Its place in the cart, from 0, and what it costs. */
  num: number;
  valor: number;
};

/** What a cart's codes and prices belong to: each branch sells to a customer of its own, from its own warehouse. */
export interface Lugar {
  /** The address that the server was given. */
  servidor: string;
  empresa: string;
  /** Empty for carts of earlier versions, which any branch of the company may send. */
  sucursal: string;
  /** The names of branch and company, for the user. Carts of earlier versions have none. */
  rotulo?: string;
}

export const esDe = (carrito: Lugar, { servidor, empresa, sucursal }: Lugar): boolean =>
  carrito.servidor === servidor &&
  carrito.empresa === empresa &&
  (!carrito.sucursal || carrito.sucursal === sucursal);

const numerar = (lineas: Tomado[]): Linea[] =>
  lineas.map((linea, num) => ({ ...linea, num, valor: sumar(linea.precio * linea.cantidad) }));

export const excede = 'La cantidad debe ser menor o igual a las existencias del producto';

/** One more of a product. A line that exists is bounded by the stock as the list has it now. */
export function conUnoMas(lineas: Linea[], articulo: Articulo): Linea[] | typeof excede {
  const existente = lineas.find(({ codigo }) => codigo === articulo.codigo);
  if (!existente) return numerar([...lineas, { ...articulo, cantidad: 1 }]);
  const cantidad = sumar(existente.cantidad, 1);
  return sumar(articulo.disponible) < cantidad ? excede : conCantidad(lineas, articulo.codigo, cantidad);
}

export const conCantidad = (lineas: Linea[], codigo: string, cantidad: number): Linea[] =>
  numerar(lineas.map((linea) => (linea.codigo === codigo ? { ...linea, cantidad } : linea)));

export const sinLinea = (lineas: Linea[], codigo: string): Linea[] =>
  numerar(lineas.filter((linea) => linea.codigo !== codigo));

/** The sum of a cart, and how many pieces it has: half a kilo more is none more. */
export const totales = (lineas: Linea[]): { subtotal: number; piezas: number } => ({
  subtotal: sumar(...lineas.map(({ valor }) => valor)),
  piezas: lineas.reduce((suma, { cantidad }) => suma + Math.trunc(cantidad), 0),
});

/** What the device keeps of a cart beside its lines. Carts of earlier versions say nothing of their company. */
export interface Notas {
  lugar?: Lugar | undefined;
  /** When it left without an answer, so that the server may have it; empty when it surely hasn't. */
  enviado: string;
  /** What left then, as `contenido` tells it. Carts of earlier versions don't know. */
  salio?: string | undefined;
}

/** The table has no room for the notes, so each line carries them. */
export const escribirLineas = (lineas: Linea[], { lugar, enviado, salio }: Notas): string =>
  JSON.stringify(lineas.map((linea) => ({ ...paraGuardar(linea), ...lugar, enviado, salio })));

const columnas = {
  codigo: texto('c1'),
  nombre: texto('c2'),
  unidad: texto('c3'),
  disponible: real('c8'),
  precio: real('c10'),
  cantidad: real('cantidad'),
  servidor: texto('servidor'),
  empresa: texto('empresa'),
  sucursal: texto('sucursal'),
  rotulo: texto('rotulo'),
  enviado: texto('enviado'),
  salio: texto('salio'),
};

/** Reads the lines of a kept cart; nothing when they can't be read. */
export function leerLineas(productos: string): ({ lineas: Linea[] } & Notas) | undefined {
  const filas = filasDe(productos, columnas, { porLugar: true });
  if (!filas) return undefined;
  const enteras: object[] = JSON.parse(productos);
  const lineas = filas
    .map((sana, n) => ({ ...deGuardado(enteras[n] ?? {}), ...sana }))
    .filter(({ codigo, cantidad }) => codigo && cantidad > 0);
  const {
    servidor = '',
    empresa = '',
    sucursal = '',
    rotulo = '',
    enviado = '',
    salio = '',
  } = filas[0] ?? {};
  const lugar = empresa ? { servidor, empresa, sucursal, rotulo } : undefined;
  return { lineas: numerar(lineas), lugar, enviado, salio };
}

export interface Factura {
  vendedor: string;
  moneda: string;
  sucursal: string;
  referencia: string;
}

/** Ends each field. The server knows no way to write the sign itself. */
const campos = (valores: (string | number)[]): string =>
  valores.map((valor) => `${String(valor).replaceAll('|', ' ')}|`).join('');

export const encabezado = ({ vendedor, moneda, sucursal, referencia }: Factura): string =>
  campos(['', '', '', '', vendedor, moneda, '', 0, sucursal, referencia]);

export const renglones = (lineas: Linea[]): string =>
  lineas.map(({ codigo, cantidad, precio }) => campos([codigo, cantidad, precio, 0, 0, 0])).join('');

/** Tells what a cart would be invoiced for from any other invoice. */
export const contenido = (lineas: Linea[]): string => huella(renglones(lineas));

/** What the server says of an invoice, in its second row. Where that is empty, an error may stand in the first one. */
export function leerDicho(respuesta: string): string {
  const [primero, segundo] = textosDe(respuesta);
  return segundo.trim() || (/^\s*error/i.test(primero) ? primero.trim() : '');
}

/** Only the server's own word is an acceptance: an error may hold an "OK" too. */
export const leerFactura: Lector = (respuesta) => {
  const dicho = leerDicho(respuesta);
  return (!/^error/i.test(dicho) && dicho.includes('OK')) || dicho || undefined;
};
