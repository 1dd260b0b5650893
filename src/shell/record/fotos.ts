import { fotoPendiente, hayCamara, hayEscaner, type OrigenFoto, tomarFoto } from '../../platform/camara.ts';
import { trabajoAbierto } from '../borrador.ts';
import { alerta, hojaAcciones } from '../dialogs/dialogos.ts';
import { edicionActual } from '../ediciones.ts';
import { conEspera } from '../espera.ts';
import { cargarImagen, dibujarEn, direccionFoto } from './imagenes.ts';

/** The box that a picture must fit into, in pixels; without one it stays as it is. */
type Medida = [ancho: number, alto: number];

/** The form that a picture is for. A page that is one form needs none. */
export interface ParaFormulario {
  /** The record that it's open for. */
  registro: string;
  /** What its user calls it. */
  titulo: string;
}

interface OpcionesFoto {
  para?: ParaFormulario;
  camara?: Medida;
  galeria?: Medida;
  /** What is wanted is a sheet of paper. The editions that have the document scanner offer it first. */
  deDocumento?: boolean;
  /** Gets the words of a document scanner that failed. */
  alFallarEscaner?(motivo: string): void;
}

/** For pictures that stay as a camera delivers them: a browser has none, and hands over the whole file that was chosen. */
export const archivoAjustado: OpcionesFoto = hayCamara ? {} : { galeria: [1600, 1600] };

/** The form that a camera is open for. The device may end the app behind it. */
const enCamara = (para?: ParaFormulario) => trabajoAbierto('en-camara', para?.registro ?? '');

/**
 * The picture of a camera that the app didn't outlive, for the form that it was opened from. Where the device has none for
 * it, the user is told to take it again.
 */
export async function fotoInterrumpida({ para, camara }: OpcionesFoto = {}): Promise<string | undefined> {
  const abierta = enCamara(para);
  if (!(await abierta.sigue())) return undefined;
  const foto = await fotoPendiente(abierta.clave).catch((error) => void console.info('foto:', error));
  if (!foto)
    await alerta(
      'El dispositivo cerró la aplicación mientras la cámara estaba abierta. Si tomaste una foto, tómala otra vez.',
    );
  await abierta.terminar();
  return foto && conEspera(() => ajustar(foto, camara));
}

/** Lets the user take or choose a picture. The result is base64 text, or nothing when there is none. */
export async function elegirFoto({
  para,
  deDocumento = false,
  alFallarEscaner,
  ...caben
}: OpcionesFoto = {}): Promise<string | undefined> {
  const origen = hayCamara ? await preguntarOrigen(deDocumento) : 'galeria';
  if (!origen) return undefined;
  try {
    const abierta = enCamara(para);
    if (hayCamara) await abierta.anotar(para?.titulo ?? '');
    const foto = await tomarFoto(origen, abierta.clave).finally(abierta.terminar);
    // A large picture takes a moment, in which nobody may send the form without it.
    return foto && (await conEspera(() => ajustar(foto, origen === 'escaner' ? undefined : caben[origen])));
  } catch (error) {
    console.info('foto:', error);
    if (origen === 'escaner') alFallarEscaner?.(error instanceof Error ? error.message : String(error));
    else if (!hayCamara) await alerta('Este archivo no se puede leer como imagen.');
    return undefined;
  }
}

const origenes: [OrigenFoto, string][] = [
  ['camara', 'Capturar imagen'],
  ['galeria', 'Seleccionar desde galería'],
];

const origenesDocumento: [OrigenFoto, string][] = [
  ['escaner', 'Escanear documento'],
  ['galeria', 'Seleccionar desde galería'],
  ['camara', 'Tomar fotografía'],
];

async function preguntarOrigen(deDocumento: boolean): Promise<OrigenFoto | undefined> {
  const conEscaner = deDocumento && hayEscaner && ['full', 'advanced'].includes(edicionActual().edicion);
  const ofrecidos = conEscaner ? origenesDocumento : origenes;
  const elegido = await hojaAcciones(
    '',
    ofrecidos.map(([, nombre]) => nombre),
  );
  return elegido === undefined ? undefined : ofrecidos[elegido]?.[0];
}

/** Makes a picture smaller until it fits, never larger. */
async function ajustar(
  foto: string,
  [ancho, alto]: Medida = [Infinity, Infinity],
): Promise<string | undefined> {
  const imagen = await cargarImagen(direccionFoto(foto)).catch(() => undefined);
  if (!imagen) {
    await alerta('Este archivo no se puede leer como imagen.');
    return undefined;
  }
  const { naturalWidth, naturalHeight } = imagen;
  const escala = Math.min(ancho / naturalWidth, alto / naturalHeight);
  if (escala >= 1) return foto;
  const hoja = dibujarEn(imagen, Math.round(naturalWidth * escala), Math.round(naturalHeight * escala));
  return hoja.toDataURL('image/jpeg', 0.9).replace(/^[^,]*,/, '');
}
