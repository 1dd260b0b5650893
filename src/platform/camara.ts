import { puente } from './puente.ts';

/** Without a camera of its own the device lets the user choose a file; a phone's browser offers its camera there. */
export const hayCamara = puente?.camara !== undefined;

/** Whether the device finds a sheet of paper in its camera's picture and straightens it. */
export const hayEscaner = puente?.camara?.escanear !== undefined;

export type OrigenFoto = 'camara' | 'galeria' | 'escaner';

/** A picture as base64 text, or nothing when the user gave up. */
export async function tomarFoto(origen: OrigenFoto): Promise<string | undefined> {
  if (puente?.camara) return origen === 'escaner' ? puente.camara.escanear?.() : puente.camara.tomar(origen);
  const archivo = await elegirArchivo('image/*');
  return archivo && (await comoDireccion(archivo)).replace(/^[^,]*,/, '');
}

/** The picture of a camera that the app didn't outlive, if the device still has it. */
export const fotoPendiente = async (): Promise<string | undefined> => puente?.camara?.pendiente?.();

/** Lets the user choose a file of the device, of any type unless some are given. */
export function elegirArchivo(tipos = ''): Promise<File | undefined> {
  return new Promise((listo) => {
    const entrada = document.createElement('input');
    entrada.type = 'file';
    entrada.accept = tipos;
    entrada.onchange = () => listo(entrada.files?.[0]);
    entrada.oncancel = () => listo(undefined);
    entrada.click();
  });
}

/** The whole file as a `data:` address. Fails when the file can't be read, as one that was moved since. */
export function comoDireccion(archivo: Blob): Promise<string> {
  return new Promise((listo, fallo) => {
    const lector = new FileReader();
    lector.onload = () => listo(String(lector.result));
    lector.onerror = () => fallo(lector.error);
    lector.readAsDataURL(archivo);
  });
}
