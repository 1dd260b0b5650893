import { borrador } from '../shell/borrador.ts';
import type { Captura } from './captura.vistas.ts';

const borradores = borrador<Captura>('captura');

export const guardarBorrador = borradores.guardar;

/** Takes out what a form held, if there is any. */
export async function tomarBorrador(): Promise<Captura | undefined> {
  const captura = await borradores.tomar();
  if (!captura) return undefined;
  const { adjunto } = captura;
  // The picture's address belonged to the page that is gone.
  const imagen = adjunto?.imagen && URL.createObjectURL(adjunto.contenido);
  return { ...captura, adjunto: adjunto && { ...adjunto, imagen } };
}
