import { servicioUso } from '../entorno.ts';
import { puente } from '../platform/puente.ts';
import { direccion } from '../platform/red.ts';
import { sesion } from '../shell/sesion.ts';
import { GET } from './peticiones.ts';

/**
 * Registers the login with the maker's usage log, which the screens report to under the id it gives. The log is the
 * maker's affair: the login goes on without it.
 */
export async function registrarUso(): Promise<string | undefined> {
  if (!servicioUso) return undefined;
  const { dispositivo } = puente ?? {};
  // The log takes the key `vApp` twice: the edition and its version.
  const datos = direccion(servicioUso, 'nav/log', {
    vID: sesion.leer('uuid'),
    vSer: sesion.leer('server'),
    vUser: sesion.leer('id_kiv'),
    vTipo: 'MOV',
    vMar: dispositivo?.fabricante,
    vMode: dispositivo?.modelo,
    vSO: dispositivo && `${dispositivo.plataforma.toLowerCase()} ${dispositivo.versionSO}`,
    vUserSO: sesion.leer('user_kiv'),
    vApp: sesion.leer('app'),
  });
  const respuesta = await GET(`${datos}&vApp=${encodeURIComponent(sesion.leer('version_app'))}`);
  try {
    const { ID } = JSON.parse(respuesta ?? '');
    return ID === undefined ? undefined : String(ID);
  } catch {
    return undefined;
  }
}
