import { sesionPerdida } from '../shell/caducidad.ts';
import type { Lector } from '../shell/escritura.reglas.ts';
import { bandera, entero, type Fila, real, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, type OpcionesDatos, servicioKiv } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { type EnvioHecho, entregar } from '../shell/sending/envio.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { type Linea, seRecibio } from './recepcion.reglas.ts';

const comunes = { codigo: texto('c1'), numero: texto('c2'), fecha: texto('c3'), proveedor: texto('c4') };
const completas = {
  ...comunes,
  ciudad: texto('c5'),
  estado: texto('c6'),
  pais: texto('c7'),
  memo: texto('c8'),
  moneda: texto('c10'),
};
const cabeceraOrden = { ...completas, fiscal: texto('c9') };
const filaOrden = { ...comunes, id: texto('c6') };
const filaFactura = { ...completas, importacion: texto('c9'), id: texto('c11') };

/** What the supplier's document says of itself. */
export type Cabecera = Fila<typeof completas> & { fiscal?: string; importacion?: string };

/** A document that goods are received against, as the list shows it: an order, or the supplier's invoice. */
export type Documento = Fila<typeof filaOrden> & {
  esOrden: boolean;
  /** Only invoices bring it with them. */
  cabecera?: Cabecera;
};

/** The kinds of documents, with the keys that their services search by. */
export const clases = [
  {
    nombre: 'Orden de compra',
    porNumero: 'vCon',
    porNombre: 'vVen',
    leer: async (valores: Record<string, string>): Promise<Documento[] | undefined> =>
      (await leerServicio('OC_Get_Lis', valores, filaOrden))?.map((fila) => ({ ...fila, esOrden: true })),
  },
  {
    nombre: 'Factura',
    porNumero: 'vDoc',
    porNombre: 'vNom',
    leer: async (valores: Record<string, string>): Promise<Documento[] | undefined> =>
      (await leerServicio('Factu_ProvB', valores, filaFactura))?.map((fila) => ({
        ...fila,
        esOrden: false,
        cabecera: fila,
      })),
  },
] as const;

/** A document that has hundreds of lines takes its time. */
const sinPrisa = { limite: 60_000 };

export async function leerCabecera(documento: Documento): Promise<Cabecera | undefined> {
  const { esOrden, cabecera, codigo, id } = documento;
  if (!esOrden) return cabecera;
  const filas = await leerServicio('OC_Get_Lis', { vVenID: codigo, vCon2: id }, cabeceraOrden, sinPrisa);
  // Asked without a number that it knows, the service lists other orders.
  return filas?.length === 1 ? filas[0] : undefined;
}

const linea = {
  codigo: texto('c1'),
  nombre: texto('c2'),
  pendiente: real('c3'),
  cantidad: real('c4'),
  recibir: real('c5'),
  unidad: texto('c6'),
  porLotes: bandera('c7'),
  alterno: texto('c8'),
};

export async function leerLineas(
  { esOrden, id }: Documento,
  opciones?: OpcionesDatos,
): Promise<Linea[] | undefined> {
  const lineas = await (esOrden
    ? leerServicio('OC_Get_Prod', { vCon: id }, linea, { ...sinPrisa, ...opciones })
    : leerServicio('Factu_Productos', { vDocID: id }, linea, { ...sinPrisa, ...opciones }));
  // Where the server proposes nothing, nothing has been counted yet.
  return lineas?.map((una) => ({ ...una, recibir: una.recibir || 0 }));
}

const empresa = () => sesion.leer('id_emp_kiv');

/** Who may supervise (GNSUP) or qualify (GNCAL) a reception. */
export async function leerEncargados(categoria: 'GNSUP' | 'GNCAL'): Promise<Opcion[] | undefined> {
  const encargados = await leerTabla(
    { codigo: texto('Code'), nombre: texto('[DESCRIPTION SPN]') },
    sentencia`FROM SIST_Lista_2 WHERE [GROUP CATEGORY]=${categoria} AND Corp = ${empresa()}`,
  );
  return encargados?.map(({ codigo, nombre }) => [codigo, nombre.toLowerCase()]);
}

/** The name of a currency, if it is the company's first one. */
export async function nombreMoneda(codigo: string): Promise<string> {
  const [moneda] =
    (await leerTabla(
      { codigo: texto('[CURRENCY CODE 1]'), nombre: texto('[CURRENCY NAME1]') },
      sentencia`FROM SIST_Parametros_1 WHERE CORP = ${empresa()} AND [CURRENCY CODE 1] = ${codigo}`,
    )) ?? [];
  return moneda?.nombre ?? '';
}

/** The customs document that an invoice came with. */
export async function textoImportacion(id: string): Promise<string> {
  const [importacion] =
    (await leerTabla(
      {
        documento: entero('Doc_ID'),
        pedimento: texto('Numero_Pedimento'),
        referencia: texto('Referencia_Interna'),
      },
      sentencia`FROM Prov_Importaciones_Principal WHERE Doc_Id_Corp = ${id}`,
    )) ?? [];
  if (!importacion) return '';
  const { documento, pedimento, referencia } = importacion;
  return `${documento}${' '.repeat(10)}${pedimento} / ${referencia}`;
}

/** The head of a reception, in the order in which the server expects it. */
export interface CabeceraRecepcion {
  /** 1 for an order, 0 for an invoice. */
  opcion: 0 | 1;
  id_consu: ' ';
  doc_num: string;
  prov_cod: string;
  fec_rec: string;
  suc_ori: string;
  bod_cod: string;
  memo: string;
  hor_rec: string;
  nom_emb: string;
  proc: string;
  cod_cal: string;
  rec_ext: string;
  chof: string;
  cod_sup: string;
}

/** Both parts of a reception say "OK" when it was made. One that says otherwise is the reason, also by itself. */
const leerResultado: Lector = (respuesta) => {
  try {
    const { Resul1, Resul2 } = JSON.parse(respuesta);
    const dichos = [Resul1, Resul2].filter((uno): uno is string => typeof uno === 'string' && uno !== '');
    return dichos.find((uno) => uno.split(':')[0] !== 'OK') ?? (dichos.length === 2 || undefined);
  } catch {
    return undefined;
  }
};

/** Whether the server shows that a reception with these lines was made; nothing when it doesn't say. */
export async function yaRecibido(documento: Documento, lineas: Linea[]): Promise<boolean | undefined> {
  const ahora = await leerLineas(documento, { callada: true });
  return ahora && seRecibio(lineas, ahora);
}

/**
 * Has the server make a reception, once. What comes back says how that ended, and when it left if it may exist all the
 * same.
 */
export async function Recep_Inven(cabecera: CabeceraRecepcion, detalle: object[]): Promise<EnvioHecho> {
  const valores = { vDataCab: JSON.stringify(cabecera), vDataDet: JSON.stringify(detalle) };
  const hecho = await entregar(servicioKiv('Recep_Inven', valores), leerResultado);
  // The user has been told.
  if (sesionPerdida(hecho.solicitud.texto)) return { fin: 'rechazado', motivo: '', enviado: '' };
  return hecho;
}
