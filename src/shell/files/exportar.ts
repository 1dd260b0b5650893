import { type Carpeta, carpeta } from '../../platform/archivos.ts';
import { fotoGrafico } from '../charts/graficos.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { conEspera } from '../espera.ts';
import { cargarImagen, dibujarEn } from '../record/imagenes.ts';
import { type Caja, PaginaPdf } from './pdf.ts';
import direccionLogo from './poweredByKIV3.svg';
import { abrirArchivo } from './visor.ts';

const tipos = { pdf: 'application/pdf', xls: 'application/vnd.ms-excel' };
type Extension = keyof typeof tipos;

/** The folder that `open_file` looks in. */
let path: Carpeta | undefined;

/** Makes a folder of the app the current one. */
export function create_folders(nombre: string): void {
  path = carpeta(nombre);
}

/** Opens an exported file of the current folder. */
export const open_file = (titulo: string, ext: Extension): Promise<boolean> =>
  exportando(async () => {
    if (path) await abrirArchivo(path, `${titulo}.${ext}`);
  });

/**
 * Exports show the wait veil, and fail without a word: a screen makes some that nobody asked for. Who needs the file
 * learns whether it's there.
 */
const exportando = (trabajo: () => Promise<void>): Promise<boolean> =>
  conEspera(trabajo).then(
    () => true,
    (error) => {
      console.warn('exportar:', error);
      return false;
    },
  );

/** Writes an export under its title, in place of an earlier one. */
export const create_file_internal_movil = (
  contenido: Blob | string,
  titulo: string,
  nombreCarpeta: string,
  ext: Extension,
  abrir = '',
): Promise<boolean> =>
  exportando(async () => {
    const lugar = carpeta(nombreCarpeta);
    const nombre = `${titulo}.${ext}`;
    // Without the mark at its beginning, spreadsheet apps take the accents for other signs.
    const principio = ext === 'xls' ? '\ufeff' : '';
    await lugar.escribir(nombre, new Blob([principio, contenido], { type: tipos[ext] }));
    if (abrir === 'open') await abrirArchivo(lugar, nombre);
  });

type Columnas = Record<string, unknown>;

/** What a spreadsheet would take for a formula. Amounts with a sign are none. */
const esFormula = (texto: string) =>
  /^\s*[=+@＝＋＠－-]/.test(texto) && !/^\s*[+-][\d.,\s]+%?\s*$/.test(texto);

/** A value may neither end its cell or its line nor be calculated: names come from whoever wrote them. */
function celda(valor: unknown): string {
  const texto = String(valor ?? '').replace(/[\t\r\n]+/g, ' ');
  const inerte = esFormula(texto) ? `'${texto}` : texto;
  return inerte.includes('"') ? `"${inerte.replaceAll('"', '""')}"` : inerte;
}

/** The text of a table for spreadsheets: one line of labels, or a line for each row with so many columns. */
export function create_cell_xls(
  filas: Columnas[],
  tipo: 'Etiquetas' | 'datos_row',
  columnas: number,
): string {
  if (!filas.length) return '';
  const renglones =
    tipo === 'Etiquetas'
      ? [filas.map(({ c1 }) => c1)]
      : filas.map((fila) => Array.from({ length: columnas }, (_, n) => fila[`c${n + 1}`]));
  return renglones.map((renglon) => `${renglon.map(celda).join('\t')}\n`).join('');
}

/** How a chart stands on its A4 page, in millimetres. */
interface Hoja {
  medida: [ancho: number, alto: number];
  grafico: Caja;
  logo: Caja;
}

const apaisada: Hoja = { medida: [297, 210], grafico: [20, 30, 250, 150], logo: [230, 188, 40, 15] };
const vertical: Hoja = { medida: [210, 297], grafico: [20, 40, 170, 170], logo: [160, 270, 40, 15] };

/** Exports a drawn chart as a PDF file. The kind "chart" lies across the page and opens when it's written. */
export const conver_PDF = (
  id: string,
  nombreCarpeta: string,
  titulo: string,
  tipo: string,
  enHoja = titulo,
): Promise<boolean> =>
  exportando(async () => {
    const pagina = await ponerEnHoja(id, enHoja, tipo === 'chart' ? apaisada : vertical);
    const pdf = new Blob([comoBytes(pagina.archivo())]);
    const abrir = tipo === 'chart' ? 'open' : '';
    if (!(await create_file_internal_movil(pdf, titulo, nombreCarpeta, 'pdf', abrir)))
      throw new Error(`${titulo} wasn't written`);
  });

async function ponerEnHoja(id: string, titulo: string, { medida, grafico, logo }: Hoja): Promise<PaginaPdf> {
  const pagina = new PaginaPdf(...medida);
  const [, , ancho, alto] = grafico;
  const foto = await fotoGrafico(id, ancho * 3, alto * 3);
  if (!foto) throw new Error(`There is no chart in ${id}`);
  await ponerFoto(pagina, foto, grafico);
  const direccion = await cargarImagen(direccionLogo).then(getBase64Image, () => 'data:,');
  if (direccion !== 'data:,') await ponerFoto(pagina, direccion, logo);
  ponerTitulo(pagina, titulo);
  return pagina;
}

async function ponerFoto(pagina: PaginaPdf, direccion: string, lugar: Caja): Promise<void> {
  const hoja = dibujarEn(await cargarImagen(direccion));
  const [, jpeg = ''] = hoja.toDataURL('image/jpeg', 0.92).split(',');
  pagina.foto(atob(jpeg), [hoja.width, hoja.height], lugar);
}

/** Centred on top, and smaller than usual when it's too long for the page. */
function ponerTitulo(pagina: PaginaPdf, titulo: string): void {
  const milimetro = 72 / 25.4;
  const pincel = document.createElement('canvas').getContext('2d') as CanvasRenderingContext2D;
  pincel.font = '40px Arial, Helvetica, sans-serif';
  const ancho = pincel.measureText(titulo).width / milimetro;
  const escala = Math.min(1, (pagina.ancho - 20) / ancho);
  pagina.texto(titulo, (pagina.ancho - ancho * escala) / 2, 20, 40 * escala);
}

const comoBytes = (texto: string) => Uint8Array.from(texto, (signo) => signo.charCodeAt(0));

/** The bytes of a base64 text, labelled with their content type. */
const b64toBlob = (base64: string, tipo = ''): Blob => new Blob([comoBytes(atob(base64))], { type: tipo });

export async function savebase64AsImageFile(
  nombreCarpeta: string,
  nombre: string,
  base64: string,
  tipo: string,
): Promise<void> {
  try {
    await carpeta(nombreCarpeta).escribir(nombre, b64toBlob(base64, tipo));
  } catch {
    await alerta('No se pudo guardar en este dispositivo. Revisa si queda espacio.');
  }
}

/** A picture as a PNG address, "data:," when it isn't loaded and so has no size. */
const getBase64Image = (imagen: HTMLImageElement): string =>
  imagen.naturalWidth ? dibujarEn(imagen, undefined, undefined, 'transparent').toDataURL() : 'data:,';
