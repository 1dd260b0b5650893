import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import { dia } from './azar.ts';

/** `texto` is what the file is made of: an order to draw for a picture, else its lines. */
interface Ejemplo {
  nombre: string;
  texto: string;
  comentario: string;
}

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

const ejemplos: [categoria: string, referencia: string, ejemplos: Ejemplo[]][] = [
  ['INVT_FICHA', 'ABA0001-01', [hojaTecnica('Arroz blanco súper extra'), etiqueta, existencias]],
  ['INVT_FICHA', 'ABA0002-01', [hojaTecnica('Frijol negro'), plano]],
  ['CLNT_FICHA', 'C0002-01', [contrato, fachada]],
  ['CLNT_FICHA', 'C0003-01', [contrato]],
];

/** The document store: what statements read of it, and the table behind its services. */
export function llenarDocumentos(base: Base): void {
  const documentos = ejemplos.flatMap(([CATEGORIA, RELACION, unos]) =>
    unos.map(({ nombre, texto, comentario }) => ({
      CATEGORIA,
      RELACION,
      NOMBRE: nombre,
      TEXTO: texto,
      COMENTARIO: comentario,
    })),
  );
  base.crearTabla('SRV_Documentos', {
    ID: 'int',
    CATEGORIA: 'text',
    RELACION: 'text',
    NOMBRE: 'text',
    TEXTO: 'text',
    COMENTARIO: 'text',
    USUARIO: 'int',
  });
  base.insertar(
    'SRV_Documentos',
    documentos.map((uno, n) => ({ ID: 501 + n, USUARIO: 1 + (n % 2), ...uno })),
  );
  base.insertar(
    'doc_documents',
    documentos.map((_, n) => ({
      ID_doc: 501 + n,
      created: dia(-90 + n * 7),
      Fecha_Aplicacion: dia(-90 + n * 7),
      privado: false,
      acceso_web: true,
    })),
  );
}
