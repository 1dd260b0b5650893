import { PaginaPdf } from '../../../src/shell/files/pdf.ts';
import { dia } from '../datos/azar.ts';
import { leerImagen } from '../dibujos/index.ts';
import { filaDeError } from '../motor/http.ts';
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

/** Begins the text of a document that was uploaded; the rest is the file in base64. */
export const subido = 'subido:';

/** The file of a document: what was uploaded, byte for byte, or what its text describes. */
export function archivoDe({ NOMBRE, TEXTO }: Pick<Documento, 'NOMBRE' | 'TEXTO'>): Buffer {
  if (TEXTO.startsWith(subido)) return Buffer.from(TEXTO.slice(subido.length), 'base64');
  if (/\.pdf$/i.test(NOMBRE)) return comoPdf(TEXTO);
  return /\.png$/i.test(NOMBRE) ? Buffer.from(leerImagen(TEXTO), 'base64') : Buffer.from(TEXTO);
}

/** Searches by name write one of these where others name a record. Only whole lists go without. */
const sinRegistro = ['no_relacion', 'usuarios'];

const esFoto = (nombre: string) => /\.(png|jpe?g)$/i.test(nombre);

function GAD_Lista(llamada: Llamada) {
  const { valor } = llamada;
  const relacion = valor('vRegRel');
  const deTodos = relacion ? sinRegistro.includes(relacion.toLowerCase()) : !valor('vDocNom');
  const documentos = buscar(llamada, 'CATEGORIA = ? AND NOMBRE LIKE ? AND (RELACION = ? OR ?)', [
    valor('vDocCat'),
    `%${valor('vDocNom')}%`,
    relacion,
    Number(deTodos),
  ]);
  return documentos.map((documento) => {
    const archivo = archivoDe(documento);
    return {
      id: documento.ID,
      nomb: documento.NOMBRE,
      mini: valor('vOpc1') === 'mini' && esFoto(documento.NOMBRE) ? archivo.toString('base64') : '',
      fec: diaIso(documento.created).replace(/T.*/, 'T10:15:00'),
      tama: archivo.length,
      web: documento.acceso_web === 'true',
      user: documento.USUARIO,
      priv: documento.privado === 'true',
      comen: documento.COMENTARIO,
    };
  });
}

/** Stores an uploaded document, byte for byte. */
function GAD_graba({ valor, base }: Llamada) {
  const [, contenido = ''] = /^data:[^,]*;base64,([A-Za-z\d+/]+=*)$/.exec(valor('vData')) ?? [];
  if (!contenido || !valor('vDocNom')) return filaDeError('El documento no llegó completo');
  const [ultimo] = base.filas<{ ID: number }>('SELECT max(ID) AS ID FROM SRV_Documentos');
  const ID = (ultimo?.ID ?? 0) + 1;
  base.insertar('SRV_Documentos', [
    {
      ID,
      CATEGORIA: valor('vDocCat'),
      RELACION: valor('vRegRel'),
      NOMBRE: valor('vDocNom'),
      TEXTO: subido + contenido,
      COMENTARIO: valor('vCom'),
      USUARIO: valor('vRegRel'),
    },
  ]);
  base.insertar('doc_documents', [
    {
      ID_doc: ID,
      created: dia(0),
      Fecha_Aplicacion: dia(0),
      privado: valor('vPriv') === '1',
      acceso_web: valor('vWeb') === '1',
    },
  ]);
  return 'OK';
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

export const documentos: Area = { servicios: { GAD_Lista, GAD_get, GAD_graba } };
