import { consultar } from '../shell/peticiones.ts';
import { lista, type Sentencia, sentencia } from '../shell/sentencia.ts';
import type { Producto, Senal } from './productos.datos.ts';

/** What the server holds about one product. */
export interface Ficha {
  /** Category, origin type, presentation. */
  c1: string;
  c2: string;
  c3: string;
  /** Blocked, and the reason for the status. */
  c4: Senal;
  c5: string;
  /** Inactive. */
  c6: Senal;
  /** Ease of sale, -3 to 3. */
  c7: number;
  /** Second and third name. */
  c8: string;
  c9: string;
  /** Description. */
  c10: string;
  /** Supplier's code or barcode. */
  c11: string;
  /** Name. */
  c12: string;
  /** Unit of measure. */
  c13: string;
  /** Not kept in stock. */
  c14: Senal;
  /** Product type. */
  c15: string;
  /** Codes of the group and the subgroup. */
  c16: string;
  c17: string;
  /** Available stock. */
  c18: number;
  /** Corporate code, the key of everything else about the product. */
  c19: string;
}

/** The product's record: nothing after a failure that the user knows of, and none for an unknown code. */
export const fichaProducto = (codigo: string): Promise<Ficha[] | undefined> =>
  consultar<Ficha>(
    sentencia`SELECT CATEGORY,Tipo_Origen,PRESENTACION,ESTATUS_PRODUCTO,MEMO_ESTATUS,INACTIVE,NIVELFACILIDADVENTA,
      PRODUCT_NAME_2,PRODUCT_NAME_3,DESCRIPTION,Code_Prov_o_Alt,PRODUCT_NAME,UM,NON_STOCK,PRODUCT_TYPE,GROUP_CODE,
      SUB_GROUP_CODE,AVAILABLE,PRODUCT_ID_CORP FROM INVT_Ficha_Principal WHERE PRODUCT_ID=${codigo}
      INTO :atGen1,:atGen2,:atGen3,:abGen4,:atGen5,:abGen6,:alGen7,:atGen8,:atGen9,:atGen10,:atGen11,:atGen12,
      :atGen13,:abGen14,:atGen15,:atGen16,:atGen17,:arGen18,:atGen19`,
  );

/** A product that goes with another one. */
export type Relacionado = Pick<
  Producto,
  'c1' | 'c2' | 'c3' | 'c4' | 'c5' | 'c6' | 'c7' | 'c8' | 'c9' | 'c10'
> & {
  /** Why or how it goes with it. */
  nota: string;
};

/** The products that may be offered instead of one (ALT) or together with it (CMP). */
export async function relacionados(corp: string, tipo: 'ALT' | 'CMP'): Promise<Relacionado[] | undefined> {
  const recetas = await consultar<{ c1: string; c4: string }>(
    sentencia`SELECT [PROD ID DET],PRODUCT_NAME,UM,NOTES FROM INVT_Produccion_Recetas
      WHERE [PRODUCT ID CORP]=${corp} AND ING_EGR=${tipo} INTO :atGen1,:atGen2,:atGen3,:atGen4`,
  );
  if (!recetas?.length) return recetas && [];
  const productos = await consultar<Omit<Relacionado, 'nota'>>(
    sentencia`SELECT PRODUCT_ID,PRODUCT_NAME,UM,NON_STOCK,PRODUCT_TYPE,GROUP_CODE,SUB_GROUP_CODE,AVAILABLE,
      PRODUCT_ID_CORP,SELL FROM INVT_Ficha_Principal WHERE PRODUCT_ID IN (${lista(recetas.map(({ c1 }) => c1))})
      INTO :atGen1,:atGen2,:atGen3,:abGen4,:atGen5,:atGen6,:atGen7,:arGen8,:atGen9,:arGen10`,
  );
  const notas = new Map(recetas.map(({ c1, c4 }) => [c1, c4]));
  return productos?.map((producto) => ({ ...producto, nota: notas.get(producto.c1) ?? '' }));
}

async function descripcion(condicion: Sentencia): Promise<string | undefined> {
  const filas = await consultar<{ c1: string }>(
    sentencia`SELECT DESCRIPTION FROM INVT_Grupo_SubGrupo_Lista WHERE ${condicion} INTO :atGen1`,
  );
  return filas?.[0]?.c1;
}

export const nombreGrupo = (codigo: string): Promise<string | undefined> =>
  descripcion(sentencia`([SUB GROUP]=false) AND ([GROUP CODE]=${codigo})`);

export const nombreSubgrupo = (codigo: string): Promise<string | undefined> =>
  descripcion(sentencia`([SUB GROUP]=true) AND ([SUB GROUP CODE]=${codigo})`);

/** Stock in a warehouse: `c1` branch, `c2` on hand, `c3` committed, `c4` available. */
export interface Existencia {
  c1: string;
  c2: number;
  c3: number;
  c4: number;
}

export const existencias = (corp: string): Promise<Existencia[] | undefined> =>
  consultar<Existencia>(
    sentencia`SELECT INVT_Bodegas_Saldos.ORIGIN,INVT_Bodegas_Saldos.OH,INVT_Bodegas_Saldos.COMMITED,
      INVT_Bodegas_Saldos.AVAILABLE FROM INVT_Bodegas_Saldos,INVT_Bodegas_Lista
      WHERE (INVT_Bodegas_Saldos.PRODUCT_ID_CORP=${corp})
      AND (INVT_Bodegas_Saldos.WARE_CODE_CORP=INVT_Bodegas_Lista.WARE_CODE_CORP)
      AND (INVT_Bodegas_Saldos.ORIGIN <> '') ORDER BY 1 DESC INTO :atGen1,:arGen2,:arGen3,:arGen4`,
  );

/** How a product is measured, weighed and packed. */
export interface Logistica {
  /** Length, width, height and volume. */
  c1: number;
  c2: number;
  c3: number;
  c4: number;
  /** Net and gross weight. */
  c5: number;
  c6: number;
  /** Approximate weight on scales, and by how many percent more or less. */
  c7: Senal;
  c8: number;
  c9: number;
  /** Tare: code, weight, subtracted, not to be changed. */
  c10: string;
  c11: number;
  c12: Senal;
  c13: Senal;
  /** Units in a package, sold in whole packages only, units on a pallet. */
  c14: number;
  c15: Senal;
  c16: number;
  /** Unit of production control, kind of quantity calculator. */
  c17: string;
  c18: number;
}

export const logistica = (codigo: string): Promise<Logistica[] | undefined> =>
  consultar<Logistica>(
    sentencia`SELECT LARGO,ANCHO,ALTURA,VOLUMEN,NET_WEIGHT,WEIGHT,BALANZAS_PESO_APROXIMADO,
      PORCENTAJE_PESO_APROX_BALANZAS,Porcentaje_peso_aprox_bal_neg,CODIGO_TARA,PESO_TARA,RESTAR_TARA,NO_MODIFICAR_TARA,
      UNIDADES_EMPAQUE,Facturar_Empaques_Enteros,UNIDADESPORPALLET,UnidadMedidaControlOP,CalculoCantidadCalculadora
      FROM INVT_Ficha_Principal,INVT_Ficha_Principal_2 WHERE (PRODUCT_ID=${codigo})
      AND (INVT_Ficha_Principal_2.PRODUCT_ID_CORP=INVT_Ficha_Principal.PRODUCT_ID_CORP)
      INTO :arGen1,:arGen2,:arGen3,:arGen4,:arGen5,:arGen6,:abGen7,:arGen8,:arGen9,:atGen10,:arGen11,:abGen12,
      :abGen13,:arGen14,:abGen15,:arGen16,:atGen17,:arGen18`,
  );
