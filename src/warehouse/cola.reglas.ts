import { enMarcha } from '../shell/escritura.reglas.ts';
import { dosDecimales } from './ingreso.reglas.ts';

/** A quantity that left and got no answer: the server may have it, or may still take it until then. */
interface Suelta {
  cantidad: string;
  hasta: number;
}

/** What is known of a line on the server. */
export interface Saldo {
  /** What it took last. Before that, what it had when the document was opened; missing where it didn't tell. */
  tiene?: string | undefined;
  sueltas: readonly Suelta[];
}

/**
 * What has to be known of a line when its document is opened again. With changes that its user gave up, the server may be at
 * them as long as at one that the app gave up.
 */
export function alDejar(
  { tiene, sueltas, cambios }: Saldo & { cambios: readonly unknown[] },
  ahora = Date.now(),
): Saldo {
  const alMenos = cambios.length ? ahora + 2 * enMarcha : 0;
  return { tiene, sueltas: sueltas.map((una) => ({ ...una, hasta: Math.max(una.hasta, alMenos) })) };
}

/**
 * A line whose document is opened, where the server has this of it. `dejado` is what was known when the document was left:
 * its user was told that what got no answer doesn't count. What the server has otherwise comes from somebody else.
 */
export function alAbrir(anterior: number, dejado: Saldo = { sueltas: [] }, ahora = Date.now()): Saldo {
  const noCuenta = dejado.sueltas.some(({ cantidad }) => Number(cantidad) === dosDecimales(anterior));
  if (noCuenta || Number.isNaN(anterior)) return dejado;
  return { tiene: String(anterior), sueltas: dejado.sueltas.filter(({ hasta }) => hasta > ahora) };
}

/** One more quantity that left. */
export const conSuelta = (sueltas: readonly Suelta[], cantidad: string, hasta: number): Suelta[] => [
  ...sueltas.filter((otra) => otra.cantidad !== cantidad || otra.hasta > hasta),
  { cantidad, hasta },
];

/** A line of which the server took a quantity that left then. What left long before can't take its place any more. */
export const alTomar = ({ sueltas }: Saldo, tiene: string, salio: number): Saldo => ({
  tiene,
  sueltas: sueltas.filter(({ hasta }) => hasta > salio),
});

/** Until when the server may put another quantity in the place of what it is to have; nothing when it can't have one. */
export function dudosaHasta({ tiene, sueltas }: Saldo): number | undefined {
  const otras = sueltas.filter(({ cantidad }) => Number(cantidad) !== Number(tiene));
  return tiene !== undefined && otras.length ? Math.max(...otras.map(({ hasta }) => hasta)) : undefined;
}
