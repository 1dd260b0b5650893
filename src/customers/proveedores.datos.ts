import { consultar } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { anteriores, type ListaCodigos, listas, textoDe, zonasDentro } from './codigos.ts';
import { type Columna, leerRegistro } from './registro.ts';

/** A supplier in the list: code, name and tax id. */
export interface FilaProveedor {
  c1: string;
  c2: string;
  c3: string;
}

const proveedores = (condicion: Sentencia) =>
  consultar<FilaProveedor>(
    sentencia`SELECT VENDOR_ID, VENDOR_NAME, [RUC or FED ID] FROM PROV_Ficha_Principal
      WHERE CORP = ${sesion.leer('id_emp_kiv')} ${condicion} INTO :atGen1, :atGen2, :atGen3`,
  );

export const todosLosProveedores = (): Promise<FilaProveedor[] | undefined> => proveedores(sentencia``);

/** The suppliers whose code or name contains the text. */
export const buscarProveedores = (texto: string): Promise<FilaProveedor[] | undefined> =>
  proveedores(sentencia`AND (VENDOR_ID LIKE ${contiene(texto)} OR VENDOR_NAME LIKE ${contiene(texto)})`);

interface Campo extends Columna {
  etiqueta: string;
  /** The list that its code is in; a zone's list is that of the zones above it. */
  codigos?(superiores: string[]): ListaCodigos;
}

const zonas = (superiores: string[]) => zonasDentro(...superiores);

/** Each zone lies in the one before it. */
const cadenaZonas: string[] = ['d_pais', 'd_estado', 'd_ciudad', 'd_sector'];

/** What a supplier's record holds, by the element that shows it. */
export const campos = {
  d_cod: { columna: 'VENDOR_ID', etiqueta: 'Código' },
  d_nom: { columna: 'VENDOR_NAME', etiqueta: 'Nombre' },
  d_rfc: { columna: '[RUC or FED ID]', etiqueta: 'RFC' },
  d_razon: { columna: 'NAME_RAZON_SOCIAL', etiqueta: 'Razón social' },
  d_tipo: { columna: '[VENDOR TYPE]', etiqueta: 'Tipo', codigos: listas.tiposProveedor },
  d_localizacion: { columna: 'LOCALIZACION_PROVEEDOR', etiqueta: 'Localización' },
  d_suc: { columna: 'SUCURSAL', etiqueta: 'Sucursal', codigos: listas.sucursales },
  d_reg: { columna: 'Codigo_RegimenFiscal', etiqueta: 'Régimen fiscal', codigos: listas.regimenes },
  d_fecha: { columna: 'RECORD_DATE', etiqueta: 'Fecha de ingreso', variable: 'd' },
  d_control: { columna: 'CONTROL', etiqueta: 'Control', variable: 'b' },
  d_inac: { columna: 'INACTIVE', etiqueta: 'Inactivo', variable: 'b' },
  d_susp: { columna: 'INACTIVE_PURCHASE', etiqueta: 'Compras suspendidas', variable: 'b' },
  d_notas: { columna: 'NOTES', etiqueta: 'Notas' },
  d_cont: { columna: '[ACCOUNT MNGR]', etiqueta: 'Contacto' },
  d_tel1: { columna: 'TELEPHONE_MAIN', etiqueta: 'Teléfono 1' },
  d_tel2: { columna: 'TELEPHONE_PM', etiqueta: 'Teléfono 2' },
  d_fax: { columna: 'FACSIMILE', etiqueta: 'Fax' },
  d_email: { columna: 'E_MAIL', etiqueta: 'Email' },
  d_pais: { columna: 'CODIGO_PAIS', etiqueta: 'País', codigos: zonas },
  d_estado: { columna: 'CODIGO_ESTADO', etiqueta: 'Estado', codigos: zonas },
  d_ciudad: { columna: 'CODIGO_CIUDAD', etiqueta: 'Ciudad', codigos: zonas },
  d_sector: { columna: 'CODIGO_SECTOR', etiqueta: 'Sector', codigos: zonas },
  d_zona: { columna: 'ZONE', etiqueta: 'Zona' },
  d_colonia: { columna: 'COLONIA_S', etiqueta: 'Colonia' },
  d_localidad: { columna: 'LOCALIDAD_S', etiqueta: 'Localidad' },
  d_dir1: { columna: 'ADDRESS_1', etiqueta: 'Dirección 1' },
  d_dir2: { columna: 'ADDRESS_2', etiqueta: 'Dirección 2' },
  d_nint: { columna: 'NOINTERIOR_S', etiqueta: 'No. interior' },
  d_next: { columna: 'NOEXTERIOR_S', etiqueta: 'No. exterior' },
  d_postal: { columna: 'ZIP', etiqueta: 'Código postal' },
} satisfies Record<string, Campo>;

export type NombreCampo = keyof typeof campos;
export type Proveedor = Record<NombreCampo, string>;

export const nombresCampos = Object.keys(campos) as NombreCampo[];

/** The supplier's record; an empty list when the company has no such supplier. */
export const leerProveedor = (codigo: string): Promise<Proveedor[] | undefined> =>
  leerRegistro(
    campos,
    sentencia`FROM PROV_Ficha_Principal WHERE VENDOR_ID = ${codigo} AND CORP = ${sesion.leer('id_emp_kiv')}`,
  ) as Promise<Proveedor[] | undefined>;

/** What a code of the supplier stands for; nothing when it has no list or the list lacks it. */
export async function textoDeCodigo(proveedor: Proveedor, nombre: NombreCampo): Promise<string | undefined> {
  const { codigos }: Campo = campos[nombre];
  const codigo = proveedor[nombre];
  const superiores = anteriores(cadenaZonas, nombre).map((zona) => proveedor[zona as NombreCampo]);
  return (codigo && codigos && (await textoDe(codigos(superiores), codigo))) || undefined;
}
