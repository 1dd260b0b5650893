import { asignacion } from '../shell/filas.ts';
import { modificar } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { campos } from './cliente.campos.ts';
import type { Valores } from './modclienteedicion.reglas.ts';

/** Stores new values of a customer, all in one step. True only when the server says so. */
export const guardarCampos = (codigo: string, valores: Valores): Promise<boolean> =>
  modificar(
    sentencia`UPDATE CLNT_Ficha_Principal SET ${asignacion(campos, valores)}
      WHERE CODIGO_CLIENTE = ${codigo} AND EMPRESA = ${sesion.leer('id_emp_kiv')}`,
  );
