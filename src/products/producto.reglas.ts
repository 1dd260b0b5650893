import { bandera, conLugares, conNombres, type Fila, real, texto } from '../shell/filas.ts';
import { indiceDe } from '../shell/listas.ts';

/** A product in a list of another one. */
export const columnasBasicas = {
  codigo: texto('PRODUCT_ID'),
  nombre: texto('PRODUCT_NAME'),
  /** Unit of measure. */
  unidad: texto('UM'),
  /** Not kept in stock. */
  sinExistencias: bandera('NON_STOCK'),
  /** "Venta", "M Prima", "Consumo", "Servicio". */
  tipo: texto('PRODUCT_TYPE'),
  /** As codes. */
  grupo: texto('GROUP_CODE'),
  subgrupo: texto('SUB_GROUP_CODE'),
  /** Available stock, in units of `unidad`. */
  disponible: real('AVAILABLE'),
  /** The code with the company. */
  corporativo: texto('PRODUCT_ID_CORP'),
  /** The server's sale price until somebody asks what it costs his customer; `NaN` when nobody knows it. */
  precio: real('SELL'),
};

export const columnasProducto = {
  ...columnasBasicas,
  bloqueado: bandera('ESTATUS_PRODUCTO'),
  /** On promotion. */
  promocion: bandera('PROMOTION'),
  /** Supplier's code or barcode. */
  barras: texto('CODE_PROV_O_ALT'),
  descripcion: texto('DESCRIPTION'),
};

/** A product as every screen that picks one gets it. */
export interface Producto extends Fila<typeof columnasProducto> {
  /** Name of the price's currency. */
  moneda?: string;
  /** Place in the digital catalogue. */
  posi?: number;
}

/**
 * A product, or a line with one, as orders, carts and the session keep it on the device: its columns by their places, and
 * some values once more under other names.
 */
export const paraGuardar = (fila: Pick<Producto, 'codigo' | 'nombre' | 'precio'>): object => ({
  ...conLugares(columnasProducto, fila),
  id: fila.codigo,
  nombre: fila.nombre,
  indice: indiceDe(fila.nombre),
  pu: fila.precio,
});

/** Reads it back. A form that an earlier version left unfinished has its lines so too. */
export const deGuardado = <T extends object>(guardada: T): T => conNombres(columnasProducto, guardada);
