import { sesionPerdida } from '../shell/caducidad.ts';
import { cambio } from '../shell/cambios.ts';
import { enviarCambio, grabar } from '../shell/escritura.ts';
import { bandera, filasDe, texto } from '../shell/filas.ts';
import { servicioKiv } from '../shell/peticiones.ts';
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
  return grabar({
    ...cambio({
      tabla: sentencia`SIST_Usuario_Principal`,
      columnas: acceso,
      valores: { revocado: estado, inactivo: estado, ...(revocado && { tipo: 'NDE' }) },
      donde: sentencia`CODIGO_USUARIO = ${usuario} AND CORP = ${sesion.leer('id_emp_kiv')}
        AND ORIGIN = ${sesion.leer('id_suc_kiv')}`,
    }),
    // "OK" may also stand for a change that found nobody. Only the record tells whether he still gets in.
    leer: () => undefined,
  });
}

const mensaje = (respuesta: string) => filasDe(respuesta, { mensaje: texto('c1') })?.[0]?.mensaje;

/** Has the server give a user a new password. The result is what it says, a refusal too. */
export async function restablecerClave(vUserReset: number): Promise<string | undefined> {
  const { solicitud, ...fin } = await enviarCambio({
    lugar: servicioKiv('WS_Pass_Reset', { vUserReset }),
    unaVez: true,
    leer: (respuesta) => Boolean(mensaje(respuesta)) || undefined,
  });
  if (sesionPerdida(solicitud.texto)) return undefined;
  if (fin.fin === 'guardado') return mensaje(fin.texto);
  return (
    fin.motivo ||
    'No llegó respuesta: puede que la clave ya haya cambiado. Resetéala otra vez para conocer la nueva.'
  );
}
