import { type ListaCodigos, listas, zonasDentro } from './codigos.ts';
import type { Columna } from './registro.ts';

/** A stored code and the text that it stands for; the code itself while no text is known. */
export interface Codificado {
  id: string | number;
  label: string;
}

/** A text, a yes or no, a code of a list, or a place that may be a code or free text. */
type Clase = 'texto' | 'bandera' | 'codigo' | 'lugar';

export interface Campo extends Columna {
  clase: Clase;
  etiqueta: string;
  /** The list that its code is in. A zone's list is that of the zones above it. */
  codigos?(superiores: string[]): ListaCodigos;
  /** What an empty code means. */
  vacio?: string;
}

const campo = <C extends Clase>(clase: C, columna: string, etiqueta: string, resto: Partial<Campo> = {}) => ({
  ...(resto as Omit<Campo, 'clase' | 'columna' | 'etiqueta'>),
  clase,
  columna,
  etiqueta,
});
const texto = (columna: string, etiqueta: string, variable?: 'd') =>
  campo('texto', columna, etiqueta, { variable });
const codigo = (columna: string, etiqueta: string, codigos: Campo['codigos'], vacio = '') =>
  campo('codigo', columna, etiqueta, { codigos, vacio });
const lugar = (columna: string, etiqueta: string, codigos: Campo['codigos']) =>
  campo('lugar', columna, etiqueta, { codigos });
const zona = (columna: string, etiqueta: string) =>
  codigo(columna, etiqueta, (superiores) => zonasDentro(...superiores));

/** What a customer's record holds, by the names of the server's columns. */
export const campos = {
  nombre: texto('NOMBRE_CLIENTE', 'Nombre'),
  rfc: texto('IDENTIFICACION_FISCAL', 'RFC'),
  vendedor: codigo('SALESMAN', 'Vendedor', listas.vendedores, 'Ninguno'),
  tipo: codigo('CLIENT_TYPE', 'Tipo', listas.tiposCliente, 'Todos'),
  listaprecios: campo('codigo', 'PRICELIST', 'Lista precios', { variable: 'l' }),
  descuentoglobal: codigo('PRICE_CODE', 'Descuento global', listas.descuentos, 'Ninguno'),
  gironegocios: codigo('CODIGO_GIRO', 'Giro negocios', listas.giros, 'Ninguno'),
  categoria: codigo('CODIGO_CATEGORIA', 'Categoria', listas.categorias, 'Ninguna'),
  regimenfiscal: codigo('Codigo_RegimenFiscal', 'Regimen fiscal', listas.regimenes, 'Ninguno'),
  nivelriesgo: codigo('RIESGO', 'Nivel de riesgo', listas.riesgos, 'Ninguno'),
  inactivo: campo('bandera', 'INACTIVO', 'Inactivo', { variable: 'b' }),
  control: campo('bandera', 'CONTROL', 'Control', { variable: 'b' }),
  bloqueado: campo('bandera', 'EN_ESTATUS_NO_VENTA_B', 'Bloqueado'),
  bloqueadopor: texto('EN_ESTATUS_NO_VENTA_POR_USUARIO', 'Por'),
  fechabloqueo: texto('EN_ESTATUS_NO_VENTA_DESDE_FECHA', 'Fecha bloqueo'),
  motivo: texto('TEMP_NO_SALES_MEMO', 'Motivo'),
  bloqueopedidos: campo('bandera', 'BLOQUEADOPEDIDOS', 'Bloqueo pedidos'),
  bloqueoremisiones: campo('bandera', 'BLOQUEADOREMISIONES', 'Bloqueo remisiones'),
  localizacion: campo('codigo', 'LOCALIZACION_CLIENTE', 'Localización'),
  ruta: texto('CODIGO_RUTA', 'Ruta'),
  sucursal: codigo('SUCURSAL', 'Sucursal', listas.sucursales, 'Todas las sucursales'),
  zona: codigo('ZONA', 'Zona', listas.zonasVenta, 'Todas'),
  grupodescuento: codigo('GRUPO_DCTO_ID_CORP', 'Grupo de descuentos', listas.gruposDescuento, 'Ninguno'),
  nombreextenso: texto('NAME_ALT_RAZON_SOCIAL', 'Nombre extenso'),
  contacto: texto('RESPONSABLE_CUENTA', 'Contacto'),
  telefono1: texto('TELEFONO', 'Telefono 1'),
  telefono2: texto('TELEFONO_2', 'Telefono 2'),
  fax: texto('FAX', 'Fax'),
  email: texto('E_MAIL', 'Email'),
  emailfiscal: texto('EMAIL_FISCAL', 'Email fiscal'),
  pais: zona('Codigo_pais', 'Pais'),
  estado: zona('CODIGO_ESTADO', 'Estado'),
  ciudad: zona('Codigo_ciudad', 'Ciudad'),
  sector: zona('CODIGO_SECTOR', 'Sector'),
  municipio: lugar('MUNICIPIO_S', 'Municipio', listas.municipios),
  colonia: lugar('COLONIA_S', 'Colonia', listas.colonias),
  localidad: lugar('LOCALIDAD_s', 'Localidad', listas.localidades),
  direccion1: texto('DIRECCION_PRINCIPAL_1', 'Dirección 1'),
  direccion2: texto('DIRECCION_PRINCIPAL_2', 'Dirección 2'),
  direccion3: texto('DIRECCION_3', 'Dirección 3'),
  numerointerior: texto('NOINTERIOR_S', 'No. Interior'),
  numeroexterior: texto('NOEXTERIOR_S', 'No. Exterior'),
  referencia: texto('REFERENCIA_s', 'Referencia'),
  memo: texto('MEMO_CLIENTE', 'Memo'),
  identificacion: texto('IDENTIFICACION_MAGNETICA', 'Identificacion'),
  fechaingreso: texto('RECORD_DATE', 'Fecha de ingreso', 'd'),
};

type Campos = typeof campos;
export type NombreCampo = keyof Campos;
/** The fields of one kind. */
export type CampoDe<C extends Clase> = {
  [N in NombreCampo]: Campos[N]['clase'] extends C ? N : never;
}[NombreCampo];

export const nombresCampos = Object.keys(campos) as NombreCampo[];

/** Each zone lies in the one before it. */
export const cadenaZonas = ['pais', 'estado', 'ciudad', 'sector'] as const;

export const localizaciones: Record<string, string> = { L: 'Nacional', E: 'Extranjero' };

/** The fields as people know them, in groups. */
export const secciones = {
  Cliente: ['nombre', 'rfc'],
  Clasificación: [
    'vendedor',
    'tipo',
    'listaprecios',
    'descuentoglobal',
    'gironegocios',
    'categoria',
    'regimenfiscal',
    'nivelriesgo',
  ],
  Control: [
    'inactivo',
    'control',
    'bloqueado',
    'bloqueadopor',
    'fechabloqueo',
    'motivo',
    'bloqueopedidos',
    'bloqueoremisiones',
  ],
  Ubicación: ['localizacion', 'ruta', 'sucursal', 'zona', 'grupodescuento'],
  'Nombre extenso': ['nombreextenso'],
  Contacto: ['contacto', 'telefono1', 'telefono2', 'fax', 'email', 'emailfiscal'],
  Direcciones: [
    'pais',
    'estado',
    'ciudad',
    'sector',
    'municipio',
    'colonia',
    'localidad',
    'direccion1',
    'direccion2',
    'direccion3',
    'numerointerior',
    'numeroexterior',
    'referencia',
  ],
  Varios: ['identificacion', 'fechaingreso'],
  Memo: ['memo'],
} satisfies Record<string, NombreCampo[]>;
