import { leerGS1 } from '../shell/gs1.ts';
import { redondear, sumar, toFixedDown } from '../shell/numeros.ts';
import type { Producto } from './ingreso.datos.ts';

/** What the label of a box says. */
interface Etiqueta {
  /** The product's code on its boxes, without the last digit. */
  alterno: string;
  /** How much is in the box; missing where the label doesn't tell. */
  cantidad?: number;
}

/** Reads the label of a box; nothing for a code of another kind. Where it tells something twice, the last one counts. */
export function leerEtiqueta(codigo: string): Etiqueta | undefined {
  const elementos = leerGS1(codigo);
  if (!elementos) return undefined;
  const etiqueta: Etiqueta = { alterno: '' };
  for (const { ai, contenido } of elementos) {
    if (ai === '01' && contenido.length === 13) Object.assign(etiqueta, { alterno: contenido, cantidad: 1 });
    if (ai === '01' && contenido.length === 14) etiqueta.alterno = contenido.slice(0, 13);
    if (ai === '3102') etiqueta.cantidad = toFixedDown(Number(contenido), 2);
    if (ai === '37') etiqueta.cantidad = Number(contenido);
  }
  return etiqueta;
}

/** A quantity as it was counted. Some servers keep it in four bytes, and tell 2.35 as 2.3499999046. */
export const dosDecimales = (cantidad: number): number => Number(redondear(cantidad, 2));

export const piezas = (lineas: readonly { cantidad: string }[]): number =>
  sumar(...lineas.map(({ cantidad }) => Number(cantidad)));

/** What the server will book although nobody sees it here: it was counted at an earlier opening, or proposed. */
export const sinContarAqui = (
  productos: readonly Producto[],
  lineas: readonly { quedara: string; tiene?: string | undefined }[],
): string[] =>
  productos.flatMap(({ nombre, anterior }, n) => {
    // Of what its user gave up, the server goes back to what it had before.
    const tendra = Number(lineas[n]?.tiene ?? anterior);
    return tendra && lineas[n]?.quedara === '0' ? [`${nombre}: ${dosDecimales(tendra)}`] : [];
  });

/**
 * What was counted here and has another quantity on the server by now, from somebody else. A server that tells the same as
 * when the document was opened may not tell what is counted at all.
 */
export const contadasPorOtro = (
  productos: readonly Producto[],
  lineas: readonly { cantidad: string }[],
  ahora: readonly Producto[],
): string[] =>
  productos.flatMap(({ registro, nombre, anterior }, n) => {
    const cantidad = lineas[n]?.cantidad ?? '0';
    const tiene = dosDecimales(ahora.find((otro) => otro.registro === registro)?.anterior ?? Number.NaN);
    // Who types that nothing has come leaves "0.00".
    const sinContar = cantidad === '0';
    if (sinContar || Number.isNaN(tiene) || tiene === Number(cantidad) || tiene === dosDecimales(anterior))
      return [];
    return [`${nombre}: contaste ${Number(cantidad)}, el KIV3 tiene ${tiene}`];
  });
