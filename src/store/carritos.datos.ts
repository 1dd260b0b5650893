import { tablaConCopia } from '../platform/copia.ts';
import { abrirBase } from '../platform/sqlite.ts';
import { entero, type Fila, filasDe, real, texto } from '../shell/filas.ts';

const base = abrirBase('carritos.db');
const carritos = tablaConCopia('carritos.db', 'carrito');

const columnas = {
  id: entero('id'),
  cliente: texto('cliente'),
  productos: texto('productos'),
  subtotal: real('subtotal'),
  piezas: entero('piezas'),
};

/** A kept cart: its reference, its lines as JSON text, their sum and how many pieces they are. */
export type Guardado = Fila<typeof columnas>;

type Contenido = Pick<Guardado, 'productos' | 'subtotal' | 'piezas'>;

export const carritos_abrir = (): Promise<unknown> =>
  carritos.crear([
    'CREATE TABLE IF NOT EXISTS carrito (id INTEGER PRIMARY KEY AUTOINCREMENT, cliente, productos, subtotal, piezas)',
  ]);

const leer = async (...sentencia: Parameters<typeof base.ejecutar>): Promise<Guardado[]> =>
  filasDe(JSON.stringify(await base.ejecutar(...sentencia)), columnas) ?? [];

/** All carts, the oldest first. */
export const carritos_listar = (): Promise<Guardado[]> => leer('SELECT * FROM carrito ORDER BY id');

export const carrito_leer = async (id: number): Promise<Guardado | undefined> =>
  (await leer('SELECT * FROM carrito WHERE id = ?', id))[0];

/** The result is the new cart's `id`. */
export async function carrito_insertar(
  referencia: string,
  { productos, subtotal, piezas }: Contenido,
): Promise<number> {
  const [[nuevo] = []] = await carritos.escribir([
    [
      'INSERT INTO carrito (cliente, productos, subtotal, piezas) VALUES (?, ?, ?, ?) RETURNING id',
      referencia,
      productos,
      subtotal,
      piezas,
    ],
  ]);
  return Number(nuevo?.id);
}

/** Writes what a cart holds. Its reference stays. False when there is no such cart. */
export async function carrito_actualizar(
  id: number,
  { productos, subtotal, piezas }: Contenido,
): Promise<boolean> {
  const [cambiados = []] = await carritos.escribir([
    [
      'UPDATE carrito SET productos = ?, subtotal = ?, piezas = ? WHERE id = ? RETURNING id',
      productos,
      subtotal,
      piezas,
      id,
    ],
  ]);
  return cambiados.length > 0;
}

export const carrito_eliminar = (id: number): Promise<unknown> =>
  carritos.escribir([['DELETE FROM carrito WHERE id = ?', id]]);
