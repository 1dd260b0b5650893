import { aparato } from './marco.ts';

/** Codes to hold before the reader. */
export const muestras = {
  'Producto, EAN-13': '7501234000017',
  'Caja, GS1-128': '(01)17501234000014(3102)001250(21)000001',
  'Código interno': 'ABA0001',
};

export let codigo = Object.values(muestras)[0] ?? '';

export function ponerCodigo(nuevo: string): void {
  codigo = nuevo;
  aparato.avisarCambio();
}

export const leerMuestra = (): Promise<void> => aparato.escanear(codigo);
