/*
 * Answers a status request from a fixed table in the code; nothing is measured, so the figures
 * stay the same from call to call.
 */
import type { Area } from '../motor/servidor.ts';

/** What the server tells of itself, by place; sizes in gigabytes. */
const estado: [nombre: string, valor: string | number][] = [
  ['Sistema operativo', 'Windows Server 2019 Standard'],
  ['Procesador', 'Intel Xeon Silver 4210, 10 núcleos'],
  ['RAM', 32768],
  ['Estatus', 'En línea desde hace 12 días'],
  ['Disco', 480],
  ['Disco libre', 212.4],
  ['Disco ocupado', 267.6],
  ['Base de datos', 64.2],
  ['Índices', 11.8],
  ['Journal', 6.5],
  ['Total', 82.5],
  ['Disco 2', 240],
  ['Disco 2 libre', 48.7],
  ['Disco 2 ocupado', 191.3],
  ['Fecha del respaldo', '22/12/2026'],
  ['Hora del respaldo', '23:30:05'],
  ['Tamaño del respaldo', '58.1 GB'],
  [
    'Log del respaldo',
    'Respaldo completo. Archivo D:\\Respaldos\\KIV3_2026-12-22_233005_completo_verificado.4BK, 0 errores.',
  ],
];

/**
 * Each pair becomes a row in table order, and c2 keeps its type: 480 goes out as a number, '58.1
 * GB' as text.
 */
export const sistema: Area = {
  servicios: { WS_Status_Srv: () => estado.map(([c1, c2]) => ({ c1, c2 })) },
};
