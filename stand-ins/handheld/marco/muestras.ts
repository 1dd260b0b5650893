/*
 * Holds the code that the next simulated scan reads; ponerCodigo replaces it and tells aparato,
 * and leerMuestra scans what codigo holds then.
 */
import { aparato } from './marco.ts';

/** Codes to hold before the reader. */
export const muestras = {
  'Producto, EAN-13': '7501234000017',
  'Caja, GS1-128': '0117501234000014310200125021000001',
  'Código interno': 'ABA0001',
};

export let codigo = Object.values(muestras)[0] ?? '';

export function ponerCodigo(nuevo: string): void {
  codigo = nuevo;
  aparato.avisarCambio();
}

export const leerMuestra = (): Promise<void> => aparato.escanear(codigo);
