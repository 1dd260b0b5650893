import type { Producto } from '../products/producto.reglas.ts';
import { bandera, type Fila, real, texto } from '../shell/filas.ts';
import { pedirMiniatura } from '../shell/list/modcache.datos.ts';
import { type avisarFallo, leerServicio, leerTabla } from '../shell/peticiones.ts';
import { direccionFoto, esBase64 } from '../shell/record/imagenes.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** A group of products, or a subgroup. */
export interface Grupo {
  codigo: string;
  nombre: string;
}

const conCodigo = (grupos?: Grupo[]) => grupos?.filter(({ codigo }) => codigo);

export const leerGrupos = async (): Promise<Grupo[] | undefined> =>
  conCodigo(
    await leerServicio(
      'Geg_Prod_Cate',
      { cat: 'cat', orig: 'kios' },
      { codigo: texto('c_cod_gru'), nombre: texto('c_des') },
      { callada: true },
    ),
  );

export const leerSubgrupos = async (grupo: string): Promise<Grupo[] | undefined> =>
  conCodigo(
    await leerServicio(
      'Geg_Prod_Cate',
      { cat: 'sub', cod_gru: grupo, orig: 'kios' },
      { codigo: texto('sc_cod_sub'), nombre: texto('sc_des') },
    ),
  );

const columnas = {
  codigo: texto('c1'),
  nombre: texto('c2'),
  unidad: texto('c3'),
  precio: real('c10'),
  descripcion: texto('c14'),
  marca: texto('c15'),
  categoria: texto('c16'),
  presentacion: texto('c17'),
  conEtiqueta: bandera('c19'),
  promocion: bandera('c20'),
};

/** A product as the kiosk shows it. */
export type Articulo = Fila<typeof columnas> & Pick<Producto, 'moneda'>;

/** The products of a group or subgroup, or those that a text or a scanned code finds. */
export const leerArticulos = async (
  cuales: { gru: string; subgru?: string } | { gru: ''; vBusq: string },
): Promise<Articulo[] | undefined> =>
  (await leerServicio('v17_busq_prod', { orig: 'kios', ...cuales }, columnas))?.filter(
    ({ codigo }) => codigo,
  );

/** A product of a group, for its pictures. */
export const leerPrimero = async (grupo: string): Promise<string | undefined> =>
  (
    await leerTabla(
      { codigo: texto('PRODUCT_ID') },
      sentencia`FROM INVT_Ficha_Principal WHERE TEMP_MODIFY=false AND corp=${sesion.leer('id_emp_kiv')}
        AND GROUP_CODE=${grupo} LIMIT 1`,
      { callada: true },
    )
  )?.[0]?.codigo;

export const leerMarca = async (codigo: string): Promise<string> =>
  (
    await leerTabla(
      { codigo: texto('CODE'), nombre: texto('DESCRIPTION_SPN') },
      sentencia`FROM SIST_Lista_6 WHERE corp=${sesion.leer('id_emp_kiv')} AND GROUP_CATEGORY='MARCAPROD'
        AND CODE=${codigo}`,
      { callada: true },
    )
  )?.[0]?.nombre ?? '';

/** The address of a product's picture; empty when it has none at that place. */
export async function leerFoto(
  codigo: string,
  posicion: number,
  tam: number,
  alFallar?: typeof avisarFallo,
): Promise<string> {
  const foto = await pedirMiniatura({ categoria: 'I', codigo, tam, posicion }, alFallar);
  const img = typeof foto === 'object' ? foto.img : '';
  return img && esBase64(img) ? direccionFoto(img) : '';
}
