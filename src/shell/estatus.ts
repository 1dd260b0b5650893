import { direccion } from '../platform/red.ts';
import { filasDe, texto } from './filas.ts';
import { pedirDatos, servicioKiv } from './peticiones.ts';
import { sesion } from './sesion.ts';

/** What the server tells of itself, in the order of its answer. Sizes of disks and files are in gigabytes. */
const nombres = [
  'sistema',
  'procesador',
  'ram',
  'estado',
  'disco',
  'discoLibre',
  'discoOcupado',
  'baseDatos',
  'indices',
  'journal',
  'total',
  'disco2',
  'disco2Libre',
  'disco2Ocupado',
  'fechaRespaldo',
  'horaRespaldo',
  'tamanoRespaldo',
  'logRespaldo',
] as const;

export type Estatus = Record<(typeof nombres)[number], string>;

export const estatusServidor = (): Promise<Estatus | undefined> =>
  pedirDatos(servicioKiv('WS_Status_Srv'), (respuesta) => {
    const filas = filasDe(respuesta, { valor: texto('c2') }, { porLugar: true });
    if (!filas || filas.length < nombres.length) return undefined;
    return Object.fromEntries(nombres.map((nombre, n) => [nombre, filas[n]?.valor])) as Estatus;
  });

/** The version that the server runs; older ones don't tell it. */
export const versionServidor = (): Promise<string | undefined> =>
  pedirDatos(
    direccion(sesion.leer('ip_kiv'), 'kivmovil/kiv_ver'),
    (respuesta) => respuesta.split('|')[1] ?? 'Actualizar compilado',
  );
