import { asignacion, bandera, filasDe, rechazo, texto } from '../shell/filas.ts';
import { modificar, pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { entero, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const acceso = {
  revocado: bandera('[REVOKE ACCESS]'),
  inactivo: bandera('UsuarioInactivo'),
  tipo: texto('Tipo_Acceso'),
};

/** Takes a user of this branch's access away or gives it back. The kind of access stays that of a revoked one. */
export async function cambiarAcceso(codigo: number, revocado: boolean): Promise<boolean> {
  const usuario = entero(codigo);
  if (!usuario) return false;
  const estado = String(revocado);
  const valores = { revocado: estado, inactivo: estado, ...(revocado && { tipo: 'NDE' }) };
  return modificar(
    sentencia`UPDATE SIST_Usuario_Principal SET ${asignacion(acceso, valores)}
      WHERE CODIGO_USUARIO = ${usuario} AND CORP = ${sesion.leer('id_emp_kiv')}
      AND ORIGIN = ${sesion.leer('id_suc_kiv')}`,
  );
}

/** Has the server give a user a new password. The result is what it says, a refusal too. */
export const restablecerClave = (vUserReset: number): Promise<string | undefined> =>
  pedirDatos(
    servicioKiv('WS_Pass_Reset', { vUserReset }),
    (respuesta) =>
      rechazo(respuesta) || filasDe(respuesta, { mensaje: texto('c1') })?.[0]?.mensaje || undefined,
    { consejo: '\nAntes de repetirlo, comprueba si la clave ya cambió.' },
  );
