import { redondear } from '../shell/numeros.ts';

/**
 * The number that a typed text stands for: null for an empty one, nothing for one that can't be read. "," groups
 * thousands where it can, "1,250.50", and else is the decimal point: "7,5", "0,125", "1.250,50".
 */
export function leerNumero(escrito: string): number | null | undefined {
  const texto = escrito.trim();
  if (!texto) return null;
  const agrupado = /^-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?$/.test(texto);
  const europeo = /^-?\d{1,3}(\.\d{3})+,\d*$/.test(texto);
  const numero = Number(
    agrupado ? texto.replaceAll(',', '') : (europeo ? texto.replaceAll('.', '') : texto).replace(',', '.'),
  );
  return Number.isNaN(numero) ? undefined : numero;
}

/** What is asked for a line, as texts: another price, or the discount on its own price. */
export interface Solicitud {
  precio: string;
  descuento: string;
}

/** Price and discount follow each other. What begins a number, or is none, asks for nothing yet. */
export function seguir(cambiado: keyof Solicitud, escrito: string, referencia: number): Solicitud {
  const numero = leerNumero(escrito);
  const calcular = (valor: number) => (Number.isFinite(valor) ? redondear(valor, 2) : '');
  if (cambiado === 'descuento') {
    const precio = typeof numero === 'number' ? calcular(referencia - (referencia * numero) / 100) : '';
    return { descuento: escrito, precio };
  }
  const descuento =
    typeof numero === 'number' ? calcular(((referencia - numero) * 100) / (referencia || Infinity)) : '';
  return { precio: escrito, descuento };
}
