import { hayCamara, tomarFoto } from '../../platform/camara.ts';
import { alerta, hojaAcciones } from '../dialogs/dialogos.ts';
import { cargarImagen, dibujarEn, direccionFoto } from './imagenes.ts';

/** The box that a picture must fit into, in pixels; without one it stays as it is. */
type Medida = [ancho: number, alto: number];

/** Lets the user take or choose a picture. The result is base64 text, or nothing when there is none. */
export async function elegirFoto(
  caben: { camara?: Medida; galeria?: Medida } = {},
): Promise<string | undefined> {
  const origen = hayCamara ? await preguntarOrigen() : 'galeria';
  if (!origen) return undefined;
  try {
    const foto = await tomarFoto(origen);
    return foto && (await ajustar(foto, caben[origen]));
  } catch (error) {
    console.info('foto:', error);
    return undefined;
  }
}

async function preguntarOrigen(): Promise<'camara' | 'galeria' | undefined> {
  const elegida = await hojaAcciones('', ['Capturar imagen', 'Seleccionar desde galeria']);
  return elegida === undefined ? undefined : elegida === 0 ? 'camara' : 'galeria';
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
