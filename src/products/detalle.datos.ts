import { esEtiquetas } from '../shell/ediciones.ts';
import { bandera, entero, type Fila, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { lista, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { columnasBasicas } from './producto.reglas.ts';

const ficha = {
  categoria: texto('CATEGORY'),
  origen: texto('Tipo_Origen'),
  presentacion: texto('PRESENTACION'),
  bloqueado: bandera('ESTATUS_PRODUCTO'),
  motivo: texto('MEMO_ESTATUS'),
  inactivo: bandera('INACTIVE'),
  /** -3 to 3 */
  facilidad: entero('NIVELFACILIDADVENTA'),
  segundoNombre: texto('PRODUCT_NAME_2'),
  tercerNombre: texto('PRODUCT_NAME_3'),
  descripcion: texto('DESCRIPTION'),
  barras: texto('Code_Prov_o_Alt'),
  nombre: texto('PRODUCT_NAME'),
  unidad: texto('UM'),
  sinExistencias: bandera('NON_STOCK'),
  tipo: texto('PRODUCT_TYPE'),
  grupo: texto('GROUP_CODE'),
  subgrupo: texto('SUB_GROUP_CODE'),
  disponible: real('AVAILABLE'),
  /** Key of everything else about the product. */
  corporativo: texto('PRODUCT_ID_CORP'),
  empresa: texto('corp'),
};

/** What the server holds about one product. */
export type Ficha = Fila<typeof ficha>;

/** Companies may use the same codes. The edition for labels has none, and goes by that of the product's record. */
const deEmpresa = (empresa = ''): Sentencia =>
  sentencia`INVT_Ficha_Principal.corp=${sesion.leer('id_emp_kiv') || empresa}`;

export interface Buscado {
  codigo: string;
  /** Tells it from those of other companies where the session has none. */
  corporativo?: string | undefined;
}

/** The product's record; an empty list for an unknown code. */
export function leerFicha({ codigo, corporativo = '' }: Buscado): Promise<Ficha[] | undefined> {
  const suya = esEtiquetas() ? sentencia`PRODUCT_ID_CORP=${corporativo}` : deEmpresa();
  return leerTabla(ficha, sentencia`FROM INVT_Ficha_Principal WHERE PRODUCT_ID=${codigo} AND ${suya}`);
}

const relacionado = {
  ...columnasBasicas,
  bloqueado: bandera('ESTATUS_PRODUCTO'),
  inactivo: bandera('INACTIVE'),
};

/** A product that goes with another one. */
export interface Relacionado extends Fila<typeof columnasBasicas> {
  /** Blocked or inactive: it may not be sold. */
  bloqueado: boolean;
  /** Name of the price's currency, once it's priced for somebody. */
  moneda?: string;
  /** Why or how it goes with it. */
  nota: string;
}

const receta = {
  codigo: texto('[PROD ID DET]'),
  nombre: texto('PRODUCT_NAME'),
  unidad: texto('UM'),
  nota: texto('NOTES'),
};

/** The products that may be offered instead of one (ALT) or together with it (CMP). */
export async function leerRelacionados(
  { corporativo, empresa }: Ficha,
  tipo: 'ALT' | 'CMP',
): Promise<Relacionado[] | undefined> {
  const recetas = await leerTabla(
    receta,
    sentencia`FROM INVT_Produccion_Recetas WHERE [PRODUCT ID CORP]=${corporativo} AND ING_EGR=${tipo}`,
  );
  if (!recetas?.length) return recetas && [];
  const productos = await leerTabla(
    relacionado,
    sentencia`FROM INVT_Ficha_Principal WHERE PRODUCT_ID IN (${lista(recetas.map(({ codigo }) => codigo))})
      AND ${deEmpresa(empresa)}`,
  );
  const notas = new Map(recetas.map(({ codigo, nota }) => [codigo, nota]));
  return productos?.map(({ inactivo, ...producto }) => ({
    ...producto,
    bloqueado: producto.bloqueado || inactivo,
    nota: notas.get(producto.codigo) ?? '',
  }));
}

async function descripcion(condicion: Sentencia): Promise<string | undefined> {
  const filas = await leerTabla(
    { nombre: texto('DESCRIPTION') },
    sentencia`FROM INVT_Grupo_SubGrupo_Lista WHERE ${condicion}`,
  );
  return filas?.[0]?.nombre;
}

export const nombreGrupo = (codigo: string): Promise<string | undefined> =>
  descripcion(sentencia`([SUB GROUP]=false) AND ([GROUP CODE]=${codigo})`);

export const nombreSubgrupo = (codigo: string): Promise<string | undefined> =>
  descripcion(sentencia`([SUB GROUP]=true) AND ([SUB GROUP CODE]=${codigo})`);

const existencia = {
  /** Code of the branch that the warehouse belongs to. */
  sucursal: texto('INVT_Bodegas_Saldos.ORIGIN'),
  hay: real('INVT_Bodegas_Saldos.OH'),
  asignado: real('INVT_Bodegas_Saldos.COMMITED'),
  disponible: real('INVT_Bodegas_Saldos.AVAILABLE'),
};

/** The stock in a warehouse. */
export type Existencia = Fila<typeof existencia>;

export const leerExistencias = (corporativo: string): Promise<Existencia[] | undefined> =>
  leerTabla(
    existencia,
    sentencia`FROM INVT_Bodegas_Saldos,INVT_Bodegas_Lista
      WHERE (INVT_Bodegas_Saldos.PRODUCT_ID_CORP=${corporativo})
      AND (INVT_Bodegas_Saldos.WARE_CODE_CORP=INVT_Bodegas_Lista.WARE_CODE_CORP)
      AND (INVT_Bodegas_Saldos.ORIGIN <> '') ORDER BY 1 DESC`,
  );

const logistica = {
  largo: real('LARGO'),
  ancho: real('ANCHO'),
  altura: real('ALTURA'),
  volumen: real('VOLUMEN'),
  pesoNeto: real('NET_WEIGHT'),
  pesoBruto: real('WEIGHT'),
  /** Scales may weigh it by so many percent more or less. */
  pesoAproximado: bandera('BALANZAS_PESO_APROXIMADO'),
  porcentajeArriba: real('PORCENTAJE_PESO_APROX_BALANZAS'),
  porcentajeAbajo: real('Porcentaje_peso_aprox_bal_neg'),
  tara: texto('CODIGO_TARA'),
  pesoTara: real('PESO_TARA'),
  restarTara: bandera('RESTAR_TARA'),
  taraFija: bandera('NO_MODIFICAR_TARA'),
  porEmpaque: real('UNIDADES_EMPAQUE'),
  empaquesEnteros: bandera('Facturar_Empaques_Enteros'),
  porPallet: real('UNIDADESPORPALLET'),
  unidadProduccion: texto('UnidadMedidaControlOP'),
  calculadora: real('CalculoCantidadCalculadora'),
};

/** How a product is measured, weighed and packed. */
export type Logistica = Fila<typeof logistica>;

export const leerLogistica = (codigo: string, empresa: string): Promise<Logistica[] | undefined> =>
  leerTabla(
    logistica,
    sentencia`FROM INVT_Ficha_Principal,INVT_Ficha_Principal_2 WHERE (PRODUCT_ID=${codigo}) AND ${deEmpresa(empresa)}
      AND (INVT_Ficha_Principal_2.PRODUCT_ID_CORP=INVT_Ficha_Principal.PRODUCT_ID_CORP)`,
  );
