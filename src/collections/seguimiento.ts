import { sleep } from '../shell/dialogs/modmensajes.ts';
import { servicioKiv } from '../shell/peticiones.ts';
import type { Envio } from '../shell/sending/envio.reglas.ts';
import { pedirConSesion } from '../shell/solicitud.ts';
import { numeroEn, sinNumero } from './envio.reglas.ts';

const enCola = 'Error: API todavia no se ha procesado.';

/** What the server says of a collection in its queue; nothing when no answer came that can be read. */
async function consultar(cola: string): Promise<string | undefined> {
  const solicitud = pedirConSesion(servicioKiv('movil_cob_consul', { vLong1: cola }), { limite: 10_000 });
  const { estado, texto } = await solicitud.desenlace;
  try {
    const resultado: unknown = estado === 200 ? JSON.parse(texto)?.Resul1 : undefined;
    return typeof resultado === 'string' && resultado ? resultado : undefined;
  } catch {
    return undefined;
  }
}

/**
 * What became of a collection in the server's queue; nothing while nobody can tell. A queue forgets what it has done, also
 * when its word was lost on the way, and says then that there is none.
 */
function leerResultado(resultado: string | undefined): Envio | undefined {
  if (resultado === undefined || resultado.trim() === enCola) return undefined;
  return resultado.startsWith('OK:')
    ? { fin: 'aceptado', numero: numeroEn(resultado) ?? '' }
    : { fin: 'rechazado', motivo: resultado, incierto: true };
}

/** Asks once. */
export const preguntarCobro = async (cola: string): Promise<Envio | undefined> =>
  leerResultado(await consultar(cola));

const maximo = 12;

/** So many questions without an answer: the customer at the door needn't wait for more. */
const silencios = 2;

/**
 * Waits until the server has done a collection that it queued. It has the money's record already: whoever can't wait any
 * longer, or gets no answer, takes the collection for accepted, and its number comes later.
 */
export async function seguirCobro(cola: string): Promise<Envio> {
  const directo = numeroEn(cola);
  if (directo) return { fin: 'aceptado', numero: directo };
  let mudas = 0;
  for (let consultas = 0; consultas < maximo && mudas < silencios; consultas++) {
    // A fast line would carry all the questions before the queue has moved.
    await sleep(!consultas || mudas ? 3000 : 500);
    const resultado = await consultar(cola);
    mudas = resultado === undefined ? mudas + 1 : 0;
    const fin = leerResultado(resultado);
    if (fin) return fin;
  }
  return { fin: 'aceptado', numero: sinNumero, cola };
}
