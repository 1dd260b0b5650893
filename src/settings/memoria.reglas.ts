import { textoTamano } from '../shell/numeros.ts';

/** A number of bytes as short as it gets: 1.5Kb. */
export const labelsizes = (size: number): string => textoTamano(size).replace(' ', '');
