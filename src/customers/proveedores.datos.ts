import { bandera, type Fila, fecha, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { listas } from './codigos.datos.ts';
import { campo } from './fichas.ts';

const columnas = {
  codigo: texto('VENDOR_ID'),
  nombre: texto('VENDOR_NAME'),
  fiscal: texto('[RUC or FED ID]'),
};

/** A supplier in the list. */
export type FilaProveedor = Fila<typeof columnas>;

const deEmpresa = (condicion: Sentencia) =>
  sentencia`FROM PROV_Ficha_Principal WHERE CORP = ${sesion.leer('id_emp_kiv')} ${condicion}`;

export const todosLosProveedores = (): Promise<FilaProveedor[] | undefined> =>
  leerTabla(columnas, deEmpresa(sentencia``));

/** The suppliers whose code or name contains the text. */
export const buscarProveedores = (buscado: string): Promise<FilaProveedor[] | undefined> =>
  leerTabla(
    columnas,
    deEmpresa(sentencia`AND (VENDOR_ID LIKE ${contiene(buscado)} OR VENDOR_NAME LIKE ${contiene(buscado)})`),
  );

/** What a supplier's record holds. The element that shows a field is called `d_` and its name. */
export const campos = {
  cod: campo(texto('VENDOR_ID'), 'Código'),
  nom: campo(texto('VENDOR_NAME'), 'Nombre'),
  rfc: campo(texto('[RUC or FED ID]'), 'RFC'),
  razon: campo(texto('NAME_RAZON_SOCIAL'), 'Razón social'),
  tipo: campo(texto('[VENDOR TYPE]'), 'Tipo', listas.tiposProveedor),
  localizacion: campo(texto('LOCALIZACION_PROVEEDOR'), 'Localización', listas.localizaciones),
  suc: campo(texto('SUCURSAL'), 'Sucursal', listas.sucursales),
  reg: campo(texto('Codigo_RegimenFiscal'), 'Régimen fiscal', listas.regimenes),
  fecha: campo(fecha('RECORD_DATE'), 'Fecha de ingreso'),
  control: campo(bandera('CONTROL'), 'Control'),
  inac: campo(bandera('INACTIVE'), 'Inactivo'),
  susp: campo(bandera('INACTIVE_PURCHASE'), 'Compras suspendidas'),
  notas: campo(texto('NOTES'), 'Notas'),
  cont: campo(texto('[ACCOUNT MNGR]'), 'Contacto'),
  tel1: campo(texto('TELEPHONE_MAIN'), 'Teléfono 1'),
  tel2: campo(texto('TELEPHONE_PM'), 'Teléfono 2'),
  fax: campo(texto('FACSIMILE'), 'Fax'),
  email: campo(texto('E_MAIL'), 'Email'),
  pais: campo(texto('CODIGO_PAIS'), 'País', listas.zonas),
  estado: campo(texto('CODIGO_ESTADO'), 'Estado', listas.zonas),
  ciudad: campo(texto('CODIGO_CIUDAD'), 'Ciudad', listas.zonas),
  sector: campo(texto('CODIGO_SECTOR'), 'Sector', listas.zonas),
  zona: campo(texto('ZONE'), 'Zona'),
  colonia: campo(texto('COLONIA_S'), 'Colonia'),
  localidad: campo(texto('LOCALIDAD_S'), 'Localidad'),
  dir1: campo(texto('ADDRESS_1'), 'Dirección 1'),
  dir2: campo(texto('ADDRESS_2'), 'Dirección 2'),
  nint: campo(texto('NOINTERIOR_S'), 'No. interior'),
  next: campo(texto('NOEXTERIOR_S'), 'No. exterior'),
  postal: campo(texto('ZIP'), 'Código postal'),
};

export type NombreCampo = keyof typeof campos;
export type Ficha = Fila<typeof campos>;

/** The supplier's record; an empty list when the company has no such supplier. */
export const leerFicha = (codigo: string): Promise<Ficha[] | undefined> =>
  leerTabla(campos, deEmpresa(sentencia`AND VENDOR_ID = ${codigo}`));
