import { contenidoGS1, leerGS1 } from '../shell/gs1.ts';
import { cifra, sumar, toFixedDown } from '../shell/numeros.ts';
import { dosDecimales } from './ingreso.reglas.ts';
import { type Negado, noEsCaja, noEstaProducto, sinCantidad } from './lecturas.reglas.ts';

/** A product of the document, with how much of it has come. */
export interface Linea {
  codigo: string;
  nombre: string;
  /** What is still to come of it. */
  pendiente: number;
  /** What the document has of it. */
  cantidad: number;
  recibir: number;
  unidad: string;
  porLotes: boolean;
  /** The code on its boxes, without the last digit. */
  alterno: string;
}

/** What has been counted of a document, and the serial numbers of the labels that were counted. */
export interface Cuenta {
  lineas: Linea[];
  seriales: readonly string[];
}

export const noCabe = (maximo: number): string =>
  `Debe digitar una cantidad menor o igual a la disponible (${cifra(maximo)})`;

/**
 * Counts the label of a box on every line of its product. What doesn't fit stays out, and the user hears why; the
 * label counts as read all the same.
 */
export function contarEtiqueta(
  { lineas, seriales }: Cuenta,
  codigo: string,
): Partial<Cuenta> & { negados: Negado[]; leidas: number[] } {
  const elementos = leerGS1(codigo);
  const negar = (motivo: string) => ({ negados: [[motivo, codigo]] satisfies Negado[], leidas: [] });
  if (!elementos) return negar(noEsCaja);
  const [, alterno] = /^(\d{13})\d$/.exec(contenidoGS1(elementos, '01') ?? '') ?? [];
  const leidas = lineas.flatMap((linea, n) => (alterno && linea.alterno === alterno ? [n] : []));
  if (!leidas.length) return negar(noEstaProducto);
  const cantidad = toFixedDown(
    Number(elementos.filter(({ ai }) => ai === '3102' || ai === '37').at(-1)?.contenido),
    2,
  );
  if (Number.isNaN(cantidad)) return negar(sinCantidad);
  const serie = contenidoGS1(elementos, '21');
  if (serie && seriales.includes(serie)) return negar(`¡El serial (${serie}) ya fue escaneado!`);
  const cabe = ({ recibir, pendiente }: Linea) => sumar(recibir, cantidad) <= dosDecimales(pendiente);
  return {
    lineas: lineas.map((linea, n) =>
      leidas.includes(n) && cabe(linea) ? { ...linea, recibir: sumar(linea.recibir, cantidad) } : linea,
    ),
    seriales: serie ? [...seriales, serie] : seriales,
    negados: lineas
      .filter((linea, n) => leidas.includes(n) && !cabe(linea))
      .map(({ pendiente, nombre }) => [noCabe(pendiente), nombre]),
    leidas,
  };
}

/** What was counted otherwise after it had been sent. */
export const cambiadas = (salio: Linea[], lineas: Linea[]): Negado[] =>
  lineas.flatMap(({ nombre, recibir }, n) => {
    const enviado = salio[n]?.recibir ?? 0;
    if (recibir === enviado) return [];
    const cuenta = `${nombre}: se enviaron ${toFixedDown(enviado, 2)}, contaste ${toFixedDown(recibir, 2)}`;
    return [['La recepción tiene lo que se envió, no lo que contaste después:', cuenta]];
  });

/** The lines of which something has come, as the server takes them. */
export const detalleRecepcion = (lineas: Linea[]) =>
  lineas
    .map(({ codigo, recibir }) => ({ codigo, cantidad: toFixedDown(recibir, 2) }))
    .filter(({ cantidad }) => cantidad !== 0)
    .map(({ codigo, cantidad }) => ({
      det_pro: codigo,
      det_can: cantidad,
      det_ser: String(cantidad),
      det_lot: 'lote1;;;5;',
      det_ped: ' ',
      det_est: ' ',
      det_pes: ' ',
    }));

const pendiente = (lineas: Linea[], codigo: string): number =>
  sumar(...lineas.filter((una) => una.codigo === codigo).map((una) => una.pendiente));

/**
 * The lines with what is to come of them right now, for a reception that leaves: others may have received some of it since
 * they were read. What has all come isn't listed any more, and without a list nobody knows. A product in several lines has
 * it all in its first one.
 */
export const conPendiente = (lineas: Linea[], ahora?: Linea[]): Linea[] =>
  lineas.map((linea, n) => {
    const primera = lineas.findIndex(({ codigo }) => codigo === linea.codigo) === n;
    return { ...linea, pendiente: ahora ? (primera ? pendiente(ahora, linea.codigo) : 0) : Number.NaN };
  });

/**
 * Whether a reception was made of lines that left so: of each product there is just so much less to come. Nobody can tell
 * when somebody else has received some of it meanwhile.
 */
export function seRecibio(salio: Linea[], ahora: Linea[]): boolean | undefined {
  const detalle = detalleRecepcion(salio);
  const cuentas = [...new Set(salio.map(({ codigo }) => codigo))].map((codigo) => ({
    menos: dosDecimales(pendiente(salio, codigo) - pendiente(ahora, codigo)),
    enviado: sumar(...detalle.filter((una) => una.det_pro === codigo).map((una) => una.det_can)),
  }));
  if (cuentas.every(({ menos, enviado }) => menos === enviado)) return true;
  return cuentas.every(({ menos }) => menos === 0) ? false : undefined;
}

/** A batch that part of a received product belongs to, as it was typed. */
export interface Lote {
  codigo: string;
  nombre: string;
  interno: string;
  externo: string;
  neta: string;
  ingreso: string;
  elaboracion: string;
  caducidad: string;
}

/** What the batches of a product have together; they count by whole units. */
export const totalLotes = (lotes: Lote[]): number =>
  lotes.reduce((total, { neta }) => total + Math.trunc(Number(neta)), 0);
