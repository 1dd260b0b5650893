import { elegirArchivo, hayCamara } from '../../platform/camara.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { conEspera } from '../espera.ts';
import { elegirFoto, fotoInterrumpida, type ParaFormulario } from '../record/fotos.ts';
import { cargarImagen, direccionFoto, reducir } from '../record/imagenes.ts';
import { esImagen } from './documentos.vistas.ts';

/** A file or picture that the user wants to send, as its form holds it until then. */
export interface Adjunto {
  nombre: string;
  contenido: Blob;
  /** How it was brought, and is changed for another one. */
  forma: 'archivo' | 'imagen';
  /** Address of the picture, for what is shown as one. */
  imagen?: string;
  /** A file's last change; a picture that was just taken has none. */
  modificado?: Date;
}

let enVista = '';

/** Address of the picture that a form shows. The one before it leaves the memory, which the next camera needs. */
function direccionDe(imagen: Blob): string {
  URL.revokeObjectURL(enVista);
  enVista = URL.createObjectURL(imagen);
  return enVista;
}

/** One that was kept over a new start. Its picture's address belonged to the page that is gone. */
export const conImagen = (adjunto: Adjunto): Adjunto => ({
  ...adjunto,
  imagen: adjunto.imagen && direccionDe(adjunto.contenido),
});

/** Says why a chosen file can't be taken. */
type Revision = (archivo: File) => string | undefined | Promise<string | undefined>;

/** Whether a file can be taken; if not, the user has been told why. */
async function sirve(archivo: File, revisar?: Revision): Promise<boolean> {
  const motivo = await conEspera(async () => revisar?.(archivo)).catch(
    () => `“${archivo.name}” no se puede leer. Comprueba que siga en tu dispositivo.`,
  );
  if (motivo) await alerta(motivo);
  return !motivo;
}

/** Lets the user choose a file of any kind. */
export async function adjuntarArchivo(revisar?: Revision): Promise<Adjunto | undefined> {
  const archivo = await elegirArchivo();
  if (!archivo || !(await sirve(archivo, revisar))) return undefined;
  const { name: nombre, lastModified } = archivo;
  const imagen = esImagen(nombre) ? direccionDe(archivo) : undefined;
  return { nombre, forma: 'archivo', contenido: archivo, imagen, modificado: new Date(lastModified) };
}

interface OpcionesImagen {
  para?: ParaFormulario;
  /** A picture of more bytes is made smaller. */
  maximo?: number;
  /** For what is chosen among files, because the device has no camera for the app. */
  revisar?: Revision;
  /** Gets the words of a document scanner that failed. */
  alFallarEscaner?(motivo: string): void;
}

/** Lets the user scan a sheet of paper, take a picture or choose one. */
export async function adjuntarImagen(opciones: OpcionesImagen = {}): Promise<Adjunto | undefined> {
  const { maximo, revisar } = opciones;
  const foto = hayCamara ? await tomarImagen(opciones) : await elegirArchivo('image/*');
  if (!foto || !(await sirve(foto, hayCamara ? undefined : revisar))) return undefined;
  return comoAdjunto(foto, maximo);
}

/** The picture of a camera that the app didn't outlive, made smaller if it has more bytes than `maximo`. */
export async function imagenInterrumpida({ para, maximo }: OpcionesImagen): Promise<Adjunto | undefined> {
  const foto = await fotoInterrumpida({ para });
  return foto ? comoAdjunto(await comoArchivo(foto), maximo) : undefined;
}

async function comoAdjunto(foto: File, maximo = Number.POSITIVE_INFINITY): Promise<Adjunto | undefined> {
  try {
    return await conEspera(async () => {
      const contenido = await achicar(foto, maximo);
      const imagen = direccionDe(contenido);
      await cargarImagen(imagen);
      const modificado = hayCamara ? undefined : new Date(foto.lastModified);
      return { nombre: foto.name, forma: 'imagen', contenido, imagen, modificado };
    });
  } catch {
    await alerta('Este archivo no se puede leer como imagen.');
    return undefined;
  }
}

async function tomarImagen({ para, alFallarEscaner }: OpcionesImagen): Promise<File | undefined> {
  const foto = await elegirFoto({ para, deDocumento: true, alFallarEscaner });
  return foto ? comoArchivo(foto) : undefined;
}

/** Whatever its encoding, servers know such a picture by this name and as PNG; who shows it looks into it. */
async function comoArchivo(foto: string): Promise<File> {
  const contenido = await (await fetch(direccionFoto(foto))).blob();
  return new File([contenido], 'IMG.jpg', { type: 'image/png' });
}

async function achicar(foto: File, maximo: number): Promise<Blob> {
  if (foto.size <= maximo) return foto;
  const reducida = await reducir(foto, maximo, hayCamara ? 'image/jpeg' : foto.type);
  return new Blob([reducida], { type: foto.type });
}
