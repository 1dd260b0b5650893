import { puente } from '../platform/puente.ts';
import { direccion } from '../platform/red.ts';
import { servidorEtiquetas } from '../settings.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { irA } from '../shell/pagina.ts';
import { leerFilas } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { login_user2 } from './empresa.ts';
import { verVista } from './estado.ts';
import {
  escrito,
  estaOcupado,
  type FilaLogin,
  mensajeBreve,
  ocupado,
  recordarUsuario,
} from './formulario.ts';
import { GET } from './peticiones.ts';

export async function login_user(): Promise<void> {
  const edicion = edicionActual();
  const etiquetas = edicion.edicion === 'labels';
  if (etiquetas) sesion.escribir('ip_kiv', servidorEtiquetas);
  if (!escrito('usuario') || !escrito('contra') || (!etiquetas && !escrito('userid')))
    return mensajeBreve('error4', 'Rellene todos los campos', 2000);
  if (estaOcupado()) return;
  ocupado(true);
  const texto = await GET(direccion(sesion.leer('ip_kiv'), 'kivmovil/login', datosLogin(etiquetas)));
  const filas = texto === undefined ? undefined : leerFilas<FilaLogin>(texto);
  if (filas?.[0]?.c1 === undefined) {
    ocupado(false);
    return mensajeBreve('error4', 'El servidor no respondió. Revisa tu conexión e inténtalo de nuevo.', 5000);
  }
  if (edicion.servidor21 && Number.parseInt(sesion.leer('KIV_comp'), 10) < 21) {
    ocupado(false);
    return mensajeBreve(
      'error4',
      'Esta aplicación esta diseñada para KIV3 V21 o superior por favor actualice su version KIV3',
      5000,
    );
  }
  const [{ c1, c2 }] = filas as [FilaLogin];
  if (Number(c1) === -1) {
    ocupado(false);
    return mensajeBreve('error4', etiquetas ? 'Datos incorrectos' : c2, 2000);
  }
  sesion.escribir('sesion_kiv', etiquetas ? String(c1) : c2);
  if (etiquetas) login_user3(filas);
  else await login_user2(filas);
}

/** What the login service asks for, in its order. The password travels in capitals. */
function datosLogin(etiquetas: boolean) {
  const { dispositivo } = puente ?? {};
  const { clave, edicion } = edicionActual();
  if (dispositivo && !etiquetas) sesion.escribir('fabricante', dispositivo.fabricante);
  return {
    vUserID: etiquetas ? '' : escrito('userid'),
    vUserNom: escrito('usuario'),
    vUserPass: escrito('contra').toUpperCase(),
    vNameDispo: dispositivo?.nombre ?? '',
    vVersion: sesion.leer('version_app'),
    vMacAddress: sesion.leer('uuid'),
    vTipoProd: `${etiquetas ? ' ' : ''}MOV ${clave.toUpperCase()}`,
    ...(dispositivo &&
      !etiquetas && {
        vDatos: JSON.stringify({
          uuid: dispositivo.uuid,
          fabricante: dispositivo.fabricante,
          modelo: dispositivo.modelo,
          so: dispositivo.plataforma,
          token: sesion.leer('token') || undefined,
          version: dispositivo.versionSO,
          compilado: edicion === 'standard' ? 'standard' : 'advanced',
        }),
      }),
  };
}

/** The labels edition knows no companies and starts at once. */
async function login_user3([usuario]: FilaLogin[]): Promise<void> {
  sesion.escribir('nombres_kiv', usuario?.c2 ?? '');
  await recordarUsuario();
  irA('inicio');
}

export const ver_servidores = (): void => verVista('v_inicio');
