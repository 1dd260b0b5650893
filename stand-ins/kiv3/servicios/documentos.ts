import { PaginaPdf } from '../../../src/shell/files/pdf.ts';
import { leerImagen } from '../dibujos/index.ts';
import type { Area, Llamada } from '../motor/servidor.ts';
import { diaIso } from '../motor/valores.ts';

interface Documento {
  ID: number;
  NOMBRE: string;
  TEXTO: string;
  COMENTARIO: string;
  USUARIO: number;
  created: string;
  privado: string;
  acceso_web: string;
}

function buscar({ base }: Llamada, condicion: string, valores: (string | number)[]): Documento[] {
  return base.filas<Documento>(
    `SELECT * FROM SRV_Documentos JOIN doc_documents ON ID = ID_doc WHERE ${condicion} ORDER BY ID`,
    valores,
  );
}

/** Lines of text on a sheet; the first is its title. */
function comoPdf(texto: string): Buffer {
  const hoja = new PaginaPdf(210, 297);
  for (const [n, linea] of texto.split('\n').entries()) hoja.texto(linea, 20, 30 + n * 8, n ? 12 : 22);
  return Buffer.from(hoja.archivo(), 'latin1');
}

function archivoDe({ NOMBRE, TEXTO }: Documento): Buffer {
  if (/\.pdf$/i.test(NOMBRE)) return comoPdf(TEXTO);
  return /\.png$/i.test(NOMBRE) ? Buffer.from(leerImagen(TEXTO), 'base64') : Buffer.from(TEXTO);
}

function GAD_Lista(llamada: Llamada) {
  const { valor } = llamada;
  const documentos = buscar(
    llamada,
    'CATEGORIA = ? AND instr(upper(NOMBRE), upper(?)) AND (RELACION = ? OR ?)',
    [valor('vDocCat'), valor('vDocNom'), valor('vRegRel'), Number(!valor('vRegRel'))],
  );
  return documentos.map((documento) => ({
    id: documento.ID,
    nomb: documento.NOMBRE,
    mini: valor('vOpc1') === 'mini' && /\.png$/i.test(documento.NOMBRE) ? leerImagen(documento.TEXTO) : '',
    fec: diaIso(documento.created).replace(/T.*/, 'T10:15:00'),
    tama: archivoDe(documento).length,
    web: documento.acceso_web === 'true',
    user: documento.USUARIO,
    priv: documento.privado === 'true',
    comen: documento.COMENTARIO,
  }));
}

/** The file itself comes under its name, so that an address which lost a part of it is noticed. */
function GAD_get(llamada: Llamada) {
  const { valor, peticion } = llamada;
  const [documento] = buscar(llamada, 'ID = ?', [Number(valor('vDocID'))]);
  if (!documento) return undefined;
  const archivo = archivoDe(documento);
  if (valor('vOpc') === 'full') return { data: archivo.toString('base64') };
  const [, nombre = ''] = /^[^/]*\/(.*)/.exec(peticion.servicio) ?? [];
  return decodeURIComponent(nombre) === documento.NOMBRE ? archivo : undefined;
}

export const documentos: Area = { servicios: { GAD_Lista, GAD_get } };
