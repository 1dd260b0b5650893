import { cajon } from './cajon.ts';
import { esIOS } from './dispositivo.ts';
import { puente } from './puente.ts';

/** Without a camera of its own the device lets the user choose a file; a phone's browser offers its camera there. */
export const hayCamara = puente?.camara !== undefined;

/** Whether the device finds a sheet of paper in its camera's picture and straightens it. */
export const hayEscaner = puente?.camara?.escanear !== undefined;

export type OrigenFoto = 'camara' | 'galeria' | 'escaner';

const notas = cajon('camara');

/** What the open camera is for, or the last one that the app didn't outlive. */
const destino = {
  leer: () => notas<string | undefined>('readonly', (lugar) => lugar.get('destino')).catch(() => undefined),
  escribir: (para?: string) =>
    notas('readwrite', (lugar) => lugar.put(para, 'destino')).catch((error) => console.warn('foto:', error)),
};

/** On iPhones a camera that closes leaves the page too high, until the system's bar comes back. */
export function trasCamara(): void {
  if (esIOS) for (const visible of [false, true]) puente?.ventana?.barraVisible?.(visible);
}

/** A picture as base64 text, or nothing when the user gave up. `para` names what it is for. */
export async function tomarFoto(origen: OrigenFoto, para: string): Promise<string | undefined> {
  const { camara } = puente ?? {};
  if (!camara) {
    const archivo = await elegirArchivo('image/*');
    return archivo && (await comoDireccion(archivo)).replace(/^[^,]*,/, '');
  }
  const anterior = await destino.leer();
  await destino.escribir(para);
  try {
    return await (origen === 'escaner' ? camara.escanear?.() : camara.tomar(origen));
  } finally {
    trasCamara();
    await destino.escribir(anterior);
  }
}

/** The picture of a camera that the app didn't outlive, if the device still has it and it's for that. */
export async function fotoPendiente(para: string): Promise<string | undefined> {
  await puente?.listo;
  return (await destino.leer()) === para ? puente?.camara?.pendiente?.() : undefined;
}

/** Lets the user choose a file of the device, of any type unless some are given. */
export function elegirArchivo(tipos = ''): Promise<File | undefined> {
  return new Promise((listo) => {
    const entrada = document.createElement('input');
    const terminar = () => {
      entrada.remove();
      listo(entrada.files?.[0]);
    };
    entrada.type = 'file';
    entrada.accept = tipos;
    entrada.hidden = true;
    entrada.onchange = terminar;
    entrada.oncancel = terminar;
    // Safari forgets one that stands in no page, while its user still looks for the file.
    document.body.append(entrada);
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
