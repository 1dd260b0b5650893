import { cajon } from '../platform/cajon.ts';
import { sesion } from '../shell/sesion.ts';
import type { Captura } from './captura.vistas.ts';

const borradores = cajon('captura');

/** Servers number their users alike. */
const dueno = () => `${sesion.leer('serial')}/${sesion.leer('id_kiv')}`;

/** Keeps what a form holds for the next time that its user opens it. */
export const guardarBorrador = async (captura: Captura): Promise<void> => {
  await borradores('readwrite', (valores) => valores.put(captura, dueno()));
};

/** Takes it out again, if there is any. */
export async function tomarBorrador(): Promise<Captura | undefined> {
  const clave = dueno();
  const captura = await borradores<Captura | undefined>('readonly', (valores) => valores.get(clave));
  if (!captura) return undefined;
  await borradores('readwrite', (valores) => valores.delete(clave));
  const { adjunto } = captura;
  // The picture's address belonged to the page that is gone.
  const imagen = adjunto?.imagen && URL.createObjectURL(adjunto.contenido);
  return { ...captura, adjunto: adjunto && { ...adjunto, imagen } };
}
