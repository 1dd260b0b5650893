import { baseDemo } from './datos/index.ts';
import { iniciarServidor, type ServidorDatos } from './motor/servidor.ts';
import { acceso } from './servicios/acceso.ts';
import { sentencias } from './servicios/sentencias.ts';

export type Kiv3 = ServidorDatos;

/** The named services, a file for each area. */
const areas = [sentencias, acceso];

/**
 * A KIV3 server with the demo company, on this machine only. Without a port it takes a free one; `grande` gives
 * it 5,000 customers and 20,000 products.
 */
export const iniciarKiv3 = ({ puerto = 0, grande = false } = {}): Promise<Kiv3> =>
  iniciarServidor(baseDemo(grande), areas, puerto);
