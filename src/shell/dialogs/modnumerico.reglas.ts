/** Empty, or a number equal to zero, however it is written. */
const leeCero = (texto: string): boolean => Number(texto) === 0;

/** Whether OK takes this text. Only a count may be zero. */
export const aceptable = (texto: string, modo: string): boolean =>
  modo === 'cont_fisico' || (!leeCero(texto) && texto !== '.');

export interface Pantalla {
  texto: string;
  /** It still shows what it began with: the first digit takes its place. */
  intacto: boolean;
}

/** What the display of the numeric keypad shows after a key. */
export function pulsar(antes: Pantalla, tecla: string, modo: string): Pantalla {
  const texto = siguiente(antes, tecla, modo);
  // A second point does nothing.
  return { texto, intacto: antes.intacto && tecla === '.' && texto === antes.texto };
}

function siguiente({ texto, intacto }: Pantalla, tecla: string, modo: string): string {
  if (tecla === 'C') return '';
  if (tecla === 'Backspace') return intacto ? '' : texto.slice(0, -1);
  if (tecla === '+1' || tecla === '-1') return sumar(texto, Number(tecla));
  const cuenta = modo === 'cont_fisico';
  const conPunto = texto.includes('.');
  if (tecla === '.') {
    // What is counted may be less than one.
    if (cuenta && intacto && (conPunto || leeCero(texto))) return '0.';
    return modo === 'pedidos_sin_decimal' || conPunto ? texto : `${texto}.`;
  }
  const empieza = leeCero(texto) && (modo === 'pedidos_sin_decimal' || (cuenta && !conPunto));
  return intacto || empieza ? tecla : texto + tecla;
}

/** Adds without leaving more decimals than were typed: 4.35 and one less make 3.35, not 3.3499999999999996. */
function sumar(texto: string, paso: number): string {
  const decimales = texto.split('.')[1]?.length ?? 0;
  const suma = (Number(texto) || 0) + paso;
  return String(Math.max(0, Number(suma.toFixed(Math.min(decimales, 20)))));
}

const teclas: Record<string, string> = { ',': '.', '+': '+1', '-': '-1', Delete: 'C' };

/** The key of the keypad that one of a keyboard stands for. */
export function teclaDe(tecla: string): string | undefined {
  return /^(\d|\.|Backspace)$/.test(tecla) ? tecla : teclas[tecla];
}

/** The number on the display; nothing when there is none yet. */
export const numeroTecleado = (texto: string): number | undefined =>
  /\d/.test(texto) ? Number(texto) : undefined;
