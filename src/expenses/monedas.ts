import { type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';

interface ConMoneda extends ConFaltas {
  moneda: string;
  monedas: Opcion[];
}

/** The server keeps no currency of an amount, so whoever chooses another one must know. */
export function campoMoneda(una: Abierta<ConMoneda>): unknown {
  const [propia, otra] = una.estado.monedas;
  if (!propia || !otra) return '';
  return campo({
    ...ligado(una, 'moneda'),
    forma: 'lista',
    etiqueta: 'Moneda',
    opciones: una.estado.monedas,
    nota: `Lo escrito se guarda siempre en ${propia[1]}.`,
  });
}
