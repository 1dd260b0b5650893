import { entero, type Fila, filasDe, texto } from '../shell/filas.ts';
import { pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { palabras, type TipoDoc } from './caja.datos.ts';

const columnas = {
  empresa: texto('c1'),
  /** Number of its purchase order. */
  packing: texto('c2'),
  fecha: texto('c3'),
  cajas: entero('c5'),
  proveedor: texto('c6'),
  /** Its boxes by product: "code*box;box;*code*box;*". Empty when they can't be labelled all at once. */
  masiva: texto('c8'),
  /** Number of its inventory movement. */
  movimiento: texto('c9'),
  /** How the supplier writes the codes on his boxes. */
  plantilla: texto('c10'),
};

export type Packing = Fila<typeof columnas>;

/** The packings of the company that a text leads to, or the server's words. Nothing after the user was told why. */
export const BusquedaPacking = (buscado: string, tipo: TipoDoc): Promise<Packing[] | string | undefined> =>
  pedirDatos(
    servicioKiv('BusquedaPacking', {
      vNumPacking: buscado,
      vCorpPacking: sesion.leer('id_emp_kiv'),
      vTipoDoc: tipo,
    }),
    (respuesta) => filasDe(respuesta, columnas) ?? palabras(respuesta),
    { enPalabras: palabras },
  );
