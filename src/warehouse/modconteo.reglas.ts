import { contenidoGS1, leerGS1, leerSerie } from '../shell/gs1.ts';
import { sumar, toFixedDown } from '../shell/numeros.ts';
import type { Conteo, FilaEntrada, FilaProducto } from './modconteo.datos.ts';

/** A serial or box that should be there. */
export interface Entrada extends FilaEntrada {
  /** Its place in the server's list, which it's known by: boxes of two packings have the same numbers. */
  pos: number;
  /** How it was found: by hand (M) or by its code (A). Empty until then. */
  lectura: '' | 'M' | 'A';
  estatus: string;
  obs: string;
}

export interface Producto extends FilaProducto {
  obs: string;
  /** Its serials or boxes, once they have come. */
  entradas?: Entrada[];
  /** What was typed for it. */
  tecleado?: number;
}

/** What a product's pieces are called, by its control. */
export const nombreControl: Record<string, string> = { S: 'Seriales', C: 'Cajas', L: 'Lotes' };

/** The code of the warehouse that is counted; its name may follow. */
export const codigoBodega = ({ bodega }: Conteo): string => bodega.split('-')[0] ?? '';

/** Serials and boxes are found one by one; of everything else there is only how much. */
export const porPiezas = ({ control }: Pick<FilaProducto, 'control'>): boolean =>
  control === 'S' || control === 'C';

export const nuevasEntradas = (filas: FilaEntrada[]): Entrada[] =>
  filas.map((fila, pos) => ({ ...fila, pos, lectura: '', estatus: '', obs: '' }));

export const halladas = (entradas: Entrada[] = []): Entrada[] => entradas.filter(({ lectura }) => lectura);

const deHalladas = (producto: Producto): number | undefined => {
  const suyas = porPiezas(producto) ? halladas(producto.entradas) : [];
  return suyas.length ? sumar(...suyas.map(({ cantidad }) => cantidad)) : undefined;
};

/** How much there is of a product; nothing until it was counted. What was typed holds as long as nothing was found. */
export const conteoDe = (producto: Producto): number | undefined => {
  const hallado = deHalladas(producto);
  return hallado || (producto.tecleado ?? hallado);
};

export const sinContar = (producto: Producto): boolean =>
  producto.tecleado === undefined && !conteoDe(producto);

/** Why a typed number can't be the count of a product. */
export function revisarConteo(producto: Producto, numero: number): string | undefined {
  const hallado = deHalladas(producto);
  // Where the server didn't tell how much a box holds, only the user knows.
  if (!porPiezas(producto) || Number.isNaN(hallado) || (numero === 0 && !hallado)) return undefined;
  return hallado
    ? 'El conteo de este producto es la suma de lo que ya marcaste.'
    : 'Este producto se marca pieza por pieza. Aquí solo puedes escribir 0, si no hay ninguna.';
}

const orden = ['M', 'A', ''];

/** Marks an entry as found. Those found by hand come first, then those found by their code, then the others. */
export const marcar = (entradas: Entrada[], pos: number, lectura: 'M' | 'A'): Entrada[] =>
  entradas
    .map((una) => (una.pos === pos ? { ...una, lectura } : una))
    .sort((a, b) => orden.indexOf(a.lectura) - orden.indexOf(b.lectura));

const igualNumero = (uno: string | number, otro: string | number | undefined) =>
  otro !== undefined && uno !== '' && Number(uno) === Number(otro);

/**
 * The entry that a code stands for: its own, that of a box label, or a serial that is part of the code. Numbers of boxes
 * are so short that they are part of many codes.
 */
export function buscarEntrada(control: string, entradas: Entrada[], codigo: string): Entrada | undefined {
  const elementos = leerGS1(codigo) ?? [];
  const serie = contenidoGS1(elementos, '21');
  const suyos = control === 'C' ? [codigo] : [codigo, serie];
  const propia = entradas.find((una) => una.codigo && suyos.includes(una.codigo));
  if (propia) return propia;
  const peso = contenidoGS1(elementos, '3202');
  if (serie === undefined && peso === undefined)
    return control === 'C' ? undefined : entradas.find((una) => una.codigo && codigo.includes(una.codigo));
  if (serie === undefined) return undefined;
  const { packing, caja } = leerSerie(serie);
  return entradas.find(
    (una) =>
      una.codigo === caja &&
      // As labels cut it. Those of earlier versions say 17.64 where the server tells 17.65 as 17.6499996.
      [toFixedDown(una.cantidad, 2), Math.floor(una.cantidad * 100) / 100].some((uno) =>
        igualNumero(uno, peso),
      ) &&
      igualNumero(una.packing, packing),
  );
}

/** A finished count, as a server would take it. */
export const registroFinal = (productos: Producto[]) =>
  productos.map((producto) => ({
    regnum_prod: producto.registro,
    cant: conteoDe(producto),
    Obs: producto.obs,
    id_prod: producto.codigo,
    tipo: producto.control,
    listado: (producto.entradas ?? []).map((una) => registroEntrada(producto, una)),
  }));

function registroEntrada({ codigo: id_prod, control }: Producto, una: Entrada) {
  const esCaja = control === 'C';
  return {
    c1: una.codigo,
    c2: una.cantidad,
    c3: una.packing,
    id_prod,
    pos: una.pos,
    Iden: una.codigo,
    Ref: esCaja ? una.packing : '',
    Cant: esCaja ? una.cantidad : 1,
    Nueva: '',
    Estatus: una.estatus,
    Lectura: una.lectura,
    Obs: una.obs,
    Tipo: esCaja && una.lectura ? 0 : 1,
    ...(una.lectura && { cont: 1 }),
  };
}
