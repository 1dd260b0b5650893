import { elegirFoto, fotoInterrumpida } from '../shell/record/fotos.ts';

const medida: [number, number] = [1600, 1600];

/** Lets the user photograph a receipt. Larger pictures read no better, and take long to send from the road. */
export const elegirRecibo = (): Promise<string | undefined> =>
  elegirFoto({ camara: medida, galeria: medida });

export const reciboInterrumpido = (): Promise<string | undefined> => fotoInterrumpida(medida);
