/*
 * Fills the document store with sample files of products, customers and users. The examples are
 * grouped by category and owner record, then llenarDocumentos flattens them into numbered rows and
 * writes each to two tables: SRV_Documentos with name and content, doc_documents with dates and
 * visibility. The shared number is the only tie between the two, so both must be filled from the
 * same list.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import { dia } from './azar.ts';

/** `texto` is what the file is made of: an order to draw for a picture, else its lines. */
interface Ejemplo {
  nombre: string;
  texto: string;
  comentario: string;
  /** Code of its owner; without one the first users take turns. */
  usuario?: number;
  privado?: boolean;
  /** Hidden in the system, which is what an upload is unless its user says otherwise. */
  oculto?: boolean;
}

/**
 * Builds a data sheet for one product. The lines of the template start at the margin because any
 * indentation would become part of the text.
 */
const hojaTecnica = (producto: string): Ejemplo => ({
  nombre: `Ficha técnica ${producto}.pdf`,
  texto: `Ficha técnica
${producto}

Conservar en un lugar fresco y seco, entre 15 y 25 grados.
Vida útil: 12 meses a partir de la fecha de producción.
Estiba máxima: 8 camas por tarima.
Empaque: caja de cartón corrugado, reciclable.

Distribuidora La Ceiba, S.A. de C.V.`,
  comentario: 'Versión vigente',
});

const etiqueta: Ejemplo = {
  nombre: 'Etiqueta al frente.png',
  texto: dibujo('producto', 'bolsa', '#b8862d'),
  comentario: 'Para verificar al recibir',
};

/**
 * Tabs part the columns and line breaks the rows, with headings in the first row.
 */
const existencias: Ejemplo = {
  nombre: 'Rotación por sucursal.xls',
  texto:
    'Sucursal\tEntradas\tSalidas\tDías\nGuadalajara Matriz\t480\t455\t21\nZapopan\t260\t241\t24\nLeón\t120\t98\t33\n',
  comentario: '',
};

const plano: Ejemplo = {
  nombre: 'Acomodo en tarima.dwg',
  texto: 'AC1032',
  comentario: 'Plano del proveedor',
};

/**
 * Two customers use this same example, and each use becomes a document with its own number.
 */
const contrato: Ejemplo = {
  nombre: 'Contrato de crédito.PDF',
  texto: `Contrato de crédito comercial

Línea autorizada: $50,000.00 M.N.
Plazo: 30 días a partir de la fecha de factura.
Los pagos se aplican a la factura más antigua.

Firmado en Guadalajara, Jalisco.`,
  comentario: 'Firmado por ambas partes',
};

const fachada: Ejemplo = {
  nombre: 'Fachada & acceso #2.png',
  texto: dibujo('tienda', '#2e7d5b', 'CA'),
  comentario: 'La entrega es por la puerta lateral',
};

/**
 * Names its user, as deUsuario needs: the number becomes the reference of the document. It is
 * copied below under another name to get a hidden one.
 */
const recibo: Ejemplo = {
  nombre: 'Recibo de luz marzo.pdf',
  texto: `Recibo de energía eléctrica

Periodo: 1 de febrero al 31 de marzo
Total a pagar: $1,284.00 M.N.
Domicilio: Av. Vallarta 2440, Guadalajara`,
  comentario: 'Para el reembolso de oficina en casa',
  usuario: 1,
};

const credencial: Ejemplo = {
  nombre: 'credencial.png',
  texto: dibujo('persona', 'corto', 1),
  comentario: 'Identificación de la empresa',
  usuario: 1,
};

const evaluacion: Ejemplo = {
  nombre: 'Evaluación anual.docx',
  texto: 'Evaluación anual de desempeño',
  comentario: 'Solo para mí',
  usuario: 1,
  privado: true,
};

const politica: Ejemplo = {
  nombre: 'Política de viáticos.xlsx',
  texto: 'Concepto\tTope diario\nHospedaje\t1800\nAlimentos\t650\n',
  comentario: 'Vigente desde enero',
  usuario: 1,
};

/** A user's own documents and those of no record belong to a user. */
const deUsuario = (categoria: string, unos: Ejemplo[]): [string, string, Ejemplo[]][] =>
  unos.map((uno) => [categoria, String(uno.usuario), [uno]]);

/**
 * Products and customers are referred to by code and company, as in C0002-01, users by their
 * number as text. The order decides the document numbers, so an entry put in the middle renumbers
 * those after it.
 */
const ejemplos: [categoria: string, referencia: string, ejemplos: Ejemplo[]][] = [
  ['INVT_FICHA', 'ABA0001-01', [hojaTecnica('Arroz blanco súper extra'), etiqueta, existencias]],
  ['INVT_FICHA', 'ABA0002-01', [hojaTecnica('Frijol negro'), plano]],
  ['CLNT_FICHA', 'C0002-01', [contrato, fachada]],
  ['CLNT_FICHA', 'C0003-01', [contrato]],
  ...deUsuario('USUARIOS', [
    recibo,
    credencial,
    evaluacion,
    { ...recibo, nombre: 'Comprobante de domicilio.pdf', oculto: true },
    { ...evaluacion, nombre: 'Contrato laboral.pdf', usuario: 2 },
    { ...credencial, nombre: 'Licencia de manejo.png', texto: dibujo('persona', 'calvo', 2), usuario: 2 },
  ]),
  ...deUsuario('NO_RELACION', [politica, { ...politica, nombre: 'Directorio.xlsx', usuario: 2 }]),
];

/** The document store: what statements read of it, and the table behind its services. */
export function llenarDocumentos(base: Base): void {
  // Flattening gives 16 documents, numbered 501 to 516. Upload dates go up by a week each, from
  // 120 days ago for the first to 15 days ago for the last, so numbers and dates sort alike.
  const documentos = ejemplos
    .flatMap(([CATEGORIA, RELACION, unos]) => unos.map((uno) => ({ ...uno, CATEGORIA, RELACION })))
    .map((uno, n) => ({ ...uno, ID: 501 + n, subido: dia(-120 + n * 7) }));
  // This table has to be created here before its rows go in, while doc_documents is only filled.
  base.crearTabla('SRV_Documentos', {
    ID: 'int',
    CATEGORIA: 'text',
    RELACION: 'text',
    NOMBRE: 'text',
    TEXTO: 'text',
    COMENTARIO: 'text',
    USUARIO: 'int',
  });
  // Without an owner, an odd number goes to user 2 and an even one to user 1: document 501 belongs
  // to user 2, 502 to user 1.
  base.insertar(
    'SRV_Documentos',
    documentos.map(({ ID, CATEGORIA, RELACION, nombre, texto, comentario, usuario = 1 + (ID % 2) }) => ({
      ID,
      CATEGORIA,
      RELACION,
      NOMBRE: nombre,
      TEXTO: texto,
      COMENTARIO: comentario,
      USUARIO: usuario,
    })),
  );
  // The column says the opposite of `oculto`, so a document that sets nothing is neither private
  // nor hidden: privado false, acceso_web true.
  base.insertar(
    'doc_documents',
    documentos.map(({ ID, subido, privado = false, oculto = false }) => ({
      ID_doc: ID,
      created: subido,
      Fecha_Aplicacion: subido,
      privado,
      acceso_web: !oculto,
    })),
  );
}
