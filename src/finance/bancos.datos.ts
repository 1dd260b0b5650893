import { type Fila, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const columnas = {
  nombre: texto('CUENTA_BANCO_DESCRIPCION'),
  saldo: real('BALANCE_CUENTA'),
  moneda: texto('NOMBRE_MONEDA'),
  codigo: texto('CODIGO_BANCO_EMPRESA'),
};

export type Cuenta = Fila<typeof columnas>;

/** The accounts that the branch may use: its own and those of the whole company. */
export const leerCuentas = (): Promise<Cuenta[] | undefined> =>
  leerTabla(
    columnas,
    sentencia`FROM BANC_Ficha_Principal WHERE EMPRESA = ${sesion.leer('id_emp_kiv')}
      AND MODIFICACION_TEMPORAL = False AND INACTIVO = False AND CUENTA_CAJA_EFECTIVO = False
      AND (CODIGO_LOCAL = ${sesion.leer('id_suc_kiv')} OR CODIGO_LOCAL = '')`,
  );
