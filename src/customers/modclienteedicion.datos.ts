import { cambio } from '../shell/cambios.ts';
import { grabar } from '../shell/escritura.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { campos } from './cliente.campos.ts';
import type { Valores } from './modclienteedicion.reglas.ts';

/** Stores new values of a customer, all in one step. True only when the server has them. */
export const guardarCampos = (codigo: string, valores: Valores): Promise<boolean> =>
  grabar(
    cambio({
      tabla: sentencia`CLNT_Ficha_Principal`,
      columnas: campos,
      valores,
      donde: sentencia`CODIGO_CLIENTE = ${codigo} AND EMPRESA = ${sesion.leer('id_emp_kiv')}`,
    }),
  );
