import { entero, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos } from '../shell/peticiones.ts';
import { lista, Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** Which of some products may not be sold any more; nothing after the user has been told why nobody knows. */
export async function leerBloqueados(
  codigos: string[],
  opciones?: OpcionesDatos,
): Promise<string[] | undefined> {
  const filas = await leerTabla(
    { codigo: texto('PRODUCT_ID') },
    sentencia`FROM INVT_Ficha_Principal WHERE corp=${sesion.leer('id_emp_kiv')} AND PRODUCT_ID IN (${lista(codigos)})
      AND (ESTATUS_PRODUCTO=true OR INACTIVE=true)`,
    opciones,
  );
  return filas?.map(({ codigo }) => codigo);
}

const todosLosTipos = ['Venta', 'M Prima', 'Consumo', 'Servicio'];

/** The product types that may be sold, by the company's parameter. */
const tiposPorNivel = [
  todosLosTipos,
  todosLosTipos,
  ['Venta', 'M Prima', 'Consumo'],
  ['Venta', 'M Prima', 'Servicio'],
  ['Venta', 'Servicio', 'Consumo'],
  ['Venta', 'Servicio'],
  ['Venta', 'M Prima'],
  ['Venta', 'Consumo'],
  ['Venta'],
];

/** The condition on the types that the company sells; nothing when it has set none. */
export async function tiposVendibles(): Promise<Sentencia | undefined> {
  const filas = await leerTabla(
    { nivel: entero('NivelBusquedaProd') },
    sentencia`FROM [SIST_Parametros_1] WHERE corp=${sesion.leer('id_emp_kiv')}`,
  );
  const tipos = filas?.[0] && tiposPorNivel[filas[0].nivel];
  return tipos && new Sentencia(`AND (${tipos.map((tipo) => `PRODUCT_TYPE='${tipo}'`).join(' OR ')})`);
}
