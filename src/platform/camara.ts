import { puente } from './puente.ts';

/** Without a camera of its own the device lets the user choose a file; a phone's browser offers its camera there. */
export const hayCamara = puente?.camara !== undefined;

/** A picture as base64 text, or nothing when the user gave up. */
export async function tomarFoto(origen: 'camara' | 'galeria'): Promise<string | undefined> {
  if (puente?.camara) return puente.camara.tomar(origen);
  const archivo = await elegirArchivo('image/*');
  return archivo && comoBase64(archivo);
}

/** Lets the user choose a file of the given types. */
function elegirArchivo(tipos: string): Promise<File | undefined> {
  return new Promise((listo) => {
    const entrada = document.createElement('input');
    entrada.type = 'file';
    entrada.accept = tipos;
    entrada.onchange = () => listo(entrada.files?.[0]);
    entrada.oncancel = () => listo(undefined);
    entrada.click();
  });
}

function comoBase64(archivo: Blob): Promise<string> {
  return new Promise((listo, fallo) => {
    const lector = new FileReader();
    lector.onload = () => listo(String(lector.result).replace(/^[^,]*,/, ''));
    lector.onerror = () => fallo(lector.error);
    lector.readAsDataURL(archivo);
  });
}
