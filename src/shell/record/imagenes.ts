/** Loads a picture; fails when it can't be read as one. */
export async function cargarImagen(direccion: string): Promise<HTMLImageElement> {
  const imagen = new Image();
  imagen.src = direccion;
  await imagen.decode();
  return imagen;
}

/** Whether a server's answer can be a picture at all, and not a refusal in words. */
export const esBase64 = (texto: string): boolean => /^[\w+/=\s]*$/.test(texto);

/**
 * The address of a picture in base64. Browsers find out its real format themselves. Some servers break the text into
 * lines, which an address in a style can't have.
 */
export const direccionFoto = (base64: string): string =>
  `data:image/png;base64,${base64.replace(/\s+/g, '')}`;

/** Draws the whole picture on a sheet of the given size. */
export function dibujarEn(
  imagen: HTMLImageElement,
  ancho = imagen.naturalWidth,
  alto = imagen.naturalHeight,
  fondo = '#fff',
): HTMLCanvasElement {
  const hoja = document.createElement('canvas');
  hoja.width = ancho;
  hoja.height = alto;
  const pincel = hoja.getContext('2d') as CanvasRenderingContext2D;
  pincel.fillStyle = fondo;
  pincel.fillRect(0, 0, ancho, alto);
  pincel.drawImage(imagen, 0, 0, ancho, alto);
  return hoja;
}

/** Pixels of a sheet, before its sides are rounded. Safari draws nothing on one that has more than 16,777,216. */
const maximoHoja = 15_900_000;

/** Makes a picture smaller by a quarter, again and again, until its file has at most so many bytes. */
export async function reducir(foto: Blob, maximo: number, tipo: string): Promise<Blob> {
  let [reducida, ancho, alto] = [foto, 0, 0];
  do {
    const direccion = URL.createObjectURL(reducida);
    const imagen = await cargarImagen(direccion).finally(() => URL.revokeObjectURL(direccion));
    const { naturalWidth, naturalHeight } = imagen;
    const escala = Math.min(0.75, Math.sqrt(maximoHoja / (naturalWidth * naturalHeight)));
    // The first step is rounded; the sheet cuts the others down to whole pixels.
    [ancho, alto] = ancho
      ? [ancho * 0.75, alto * 0.75]
      : [Math.round(naturalWidth * escala), Math.round(naturalHeight * escala)];
    const hoja = dibujarEn(imagen, ancho, alto);
    reducida = await new Promise<Blob>((listo, fallo) =>
      hoja.toBlob((hecha) => (hecha ? listo(hecha) : fallo(new Error('The picture has no size'))), tipo),
    );
  } while (reducida.size > maximo);
  return reducida;
}
