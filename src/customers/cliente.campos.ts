import { bandera, type Columna, entero, type Fila, fecha, texto } from '../shell/filas.ts';
import { listas } from './codigos.datos.ts';
import { campo } from './fichas.ts';

/** A flag in a column of texts, and a code in one of numbers. */
const banderaEscrita = (columna: string) => ({ ...texto(columna), leer: bandera(columna).leer });
const codigoNumerico = (columna: string) => ({ ...entero(columna), leer: texto(columna).leer });

/** A group that belongs to no company is none. */
const grupo = (columna: string): Columna<string> => {
  const { leer, ...resto } = texto(columna);
  return { ...resto, leer: (valor) => (leer(valor).includes('-') ? leer(valor) : '') };
};

/** What a customer's record holds. */
export const campos = {
  codigo: campo(texto('CODIGO_CLIENTE'), 'Código'),
  nombre: campo(texto('NOMBRE_CLIENTE'), 'Nombre'),
  rfc: campo(texto('IDENTIFICACION_FISCAL'), 'RFC'),
  vendedor: campo(texto('SALESMAN'), 'Vendedor', listas.vendedores, 'Ninguno'),
  tipo: campo(texto('CLIENT_TYPE'), 'Tipo', listas.tiposCliente, 'Todos'),
  listaprecios: campo(codigoNumerico('PRICELIST'), 'Lista precios', listas.precios),
  descuentoglobal: campo(texto('PRICE_CODE'), 'Descuento global', listas.descuentos, 'Ninguno'),
  gironegocios: campo(texto('CODIGO_GIRO'), 'Giro negocios', listas.giros, 'Ninguno'),
  categoria: campo(texto('CODIGO_CATEGORIA'), 'Categoría', listas.categorias, 'Ninguna'),
  regimenfiscal: campo(texto('Codigo_RegimenFiscal'), 'Régimen fiscal', listas.regimenes, 'Ninguno'),
  nivelriesgo: campo(texto('RIESGO'), 'Nivel de riesgo', listas.riesgos, 'Ninguno'),
  inactivo: campo(bandera('INACTIVO'), 'Inactivo'),
  control: campo(bandera('CONTROL'), 'Control'),
  bloqueado: campo(banderaEscrita('EN_ESTATUS_NO_VENTA_B'), 'Bloqueado'),
  bloqueadopor: campo(texto('EN_ESTATUS_NO_VENTA_POR_USUARIO'), 'Por'),
  fechabloqueo: campo(texto('EN_ESTATUS_NO_VENTA_DESDE_FECHA'), 'Fecha bloqueo'),
  motivo: campo(texto('TEMP_NO_SALES_MEMO'), 'Motivo'),
  bloqueopedidos: campo(banderaEscrita('BLOQUEADOPEDIDOS'), 'Bloqueo pedidos'),
  bloqueoremisiones: campo(banderaEscrita('BLOQUEADOREMISIONES'), 'Bloqueo remisiones'),
  localizacion: campo(texto('LOCALIZACION_CLIENTE'), 'Localización', listas.localizaciones),
  ruta: campo(texto('CODIGO_RUTA'), 'Ruta'),
  sucursal: campo(texto('SUCURSAL'), 'Sucursal', listas.sucursales, 'Todas las sucursales'),
  zona: campo(texto('ZONA'), 'Zona', listas.zonasVenta, 'Todas'),
  grupodescuento: campo(
    grupo('GRUPO_DCTO_ID_CORP'),
    'Grupo de descuentos',
    listas.gruposDescuento,
    'Ninguno',
  ),
  nombreextenso: campo(texto('NAME_ALT_RAZON_SOCIAL'), 'Nombre extenso'),
  contacto: campo(texto('RESPONSABLE_CUENTA'), 'Contacto'),
  telefono1: campo(texto('TELEFONO'), 'Teléfono 1'),
  telefono2: campo(texto('TELEFONO_2'), 'Teléfono 2'),
  fax: campo(texto('FAX'), 'Fax'),
  email: campo(texto('E_MAIL'), 'Email'),
  emailfiscal: campo(texto('EMAIL_FISCAL'), 'Email fiscal'),
  pais: campo(texto('Codigo_pais'), 'País', listas.zonas),
  estado: campo(texto('CODIGO_ESTADO'), 'Estado', listas.zonas),
  ciudad: campo(texto('Codigo_ciudad'), 'Ciudad', listas.zonas),
  sector: campo(texto('CODIGO_SECTOR'), 'Sector', listas.zonas),
  municipio: campo(texto('MUNICIPIO_S'), 'Municipio', listas.municipios),
  colonia: campo(texto('COLONIA_S'), 'Colonia', listas.colonias),
  localidad: campo(texto('LOCALIDAD_s'), 'Localidad', listas.localidades),
  direccion1: campo(texto('DIRECCION_PRINCIPAL_1'), 'Dirección 1'),
  direccion2: campo(texto('DIRECCION_PRINCIPAL_2'), 'Dirección 2'),
  direccion3: campo(texto('DIRECCION_3'), 'Dirección 3'),
  numerointerior: campo(texto('NOINTERIOR_S'), 'No. Interior'),
  numeroexterior: campo(texto('NOEXTERIOR_S'), 'No. Exterior'),
  referencia: campo(texto('REFERENCIA_s'), 'Referencia'),
  memo: campo(texto('MEMO_CLIENTE'), 'Memo'),
  identificacion: campo(texto('IDENTIFICACION_MAGNETICA'), 'Identificación'),
  fechaingreso: campo(fecha('RECORD_DATE'), 'Fecha de ingreso'),
};

export type NombreCampo = keyof typeof campos;
/** The fields of a customer's row. */
export type Ficha = Fila<typeof campos>;

/** The fields as people know them, in groups. */
export const secciones = {
  Cliente: ['codigo', 'nombre', 'rfc'],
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
export type Seccion = keyof typeof secciones;
