import { elegirFoto, fotoInterrumpida, type ParaFormulario } from '../shell/record/fotos.ts';

const medida: [number, number] = [1600, 1600];

/** Lets the user photograph a receipt. Larger pictures read no better, and take long to send from the road. */
export const elegirRecibo = (para?: ParaFormulario): Promise<string | undefined> =>
  elegirFoto({ para, camara: medida, galeria: medida });

export const reciboInterrumpido = (para?: ParaFormulario): Promise<string | undefined> =>
  fotoInterrumpida({ para, camara: medida });
