import { servidorEtiquetas } from '../entorno.ts';
import { recordarClave } from '../platform/credenciales.ts';
import { puente } from '../platform/puente.ts';
import { direccion } from '../platform/red.ts';
import { anotarSesion } from '../shell/cierre.ts';
import { edicionActual, esEtiquetas } from '../shell/ediciones.ts';
import { irA } from '../shell/pagina.ts';
import { olvidar, sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { login_user2 } from './empresa.ts';
import { avisar } from './estado.ts';
import { type Credenciales, type Formulario, vistaUsuario } from './index.vistas.ts';
import { leerLogin } from './login.reglas.ts';
import { GET } from './peticiones.ts';

type Usuario = Abierta<Formulario>;

const usuario = crearVista<Formulario>('v_usuario', (uno) =>
  vistaUsuario(uno.estado, {
    escribir: (cambios) => uno.poner(cambios),
    login_user: () => login_user(uno),
    ver_servidores,
  }),
);

export function abrirUsuario(credenciales: Credenciales): void {
  const serial = sesion.leer('serial');
  usuario.abrir({ ...credenciales, serial, etiquetas: esEtiquetas(), ocupado: false, aviso: '' });
}

const ver_servidores = (): void => usuario.cerrar();

/** Removes the ordinary blanks of a text; servers compare codes and names without them. */
const blancos = (texto: string): string => texto.replaceAll(' ', '');

async function login_user(uno: Usuario): Promise<void> {
  const { serial, etiquetas, ocupado } = uno.estado;
  const escrito = {
    userid: etiquetas ? '' : blancos(uno.estado.userid),
    usuario: blancos(uno.estado.usuario),
    contra: blancos(uno.estado.contra),
  };
  if (etiquetas) sesion.escribir('ip_kiv', servidorEtiquetas);
  if (!escrito.usuario || !escrito.contra || (!etiquetas && !escrito.userid))
    return avisar(uno, 'Rellene todos los campos', 2000);
  if (ocupado) return;
  // Another window has chosen another server since, and the address is that one's.
  if (sesion.leer('serial') !== serial) return location.reload();
  uno.poner({ ocupado: true });
  const respuesta = await GET(direccion(sesion.leer('ip_kiv'), 'kivmovil/login', datosLogin(escrito)));
  const ingreso = respuesta === undefined ? undefined : leerLogin(respuesta, etiquetas);
  const negar = (motivo: string, milisegundos: number) => {
    uno.poner({ ocupado: false });
    avisar(uno, motivo, milisegundos);
  };
  if (!ingreso) return negar('El servidor no respondió. Revisa tu conexión e inténtalo de nuevo.', 5000);
  if (edicionActual().servidor21 && Number.parseInt(sesion.leer('KIV_comp'), 10) < 21)
    return negar(
      'Esta aplicación está diseñada para KIV3 V21 o superior. Por favor, actualice su versión de KIV3.',
      5000,
    );
  if ('rechazo' in ingreso) return negar(etiquetas ? 'Datos incorrectos' : ingreso.rechazo, 2000);
  // The rights of the last session went with it. Until this one has its own no page opens.
  olvidar('ingreso');
  // The restored session may be another user's, whose pictures and lists must not stay.
  if (etiquetas || ingreso.codigo !== sesion.leer('id_kiv')) olvidar('usuario');
  sesion.escribirTodo({
    sesion_kiv: ingreso.token,
    id_kiv: ingreso.codigo || undefined,
    nombres_kiv: ingreso.nombre,
    user_kiv: escrito.usuario,
    recordarme: String(uno.estado.recordar),
  });
  // A device that can't keep it safely doesn't remember it; the login goes on.
  if (uno.estado.recordar) await recordarClave(serial, escrito.contra).catch(() => {});
  if (etiquetas) return login_user3();
  const falta = await login_user2(ingreso);
  uno.poner({ ocupado: false });
  if (!falta) return;
  olvidar('ingreso');
  avisar(uno, falta, 5000);
}

/** What the login service asks for, in its order. The password travels in capitals. */
function datosLogin({ userid, usuario, contra }: Omit<Credenciales, 'recordar'>) {
  const { dispositivo } = puente ?? {};
  const { clave, edicion } = edicionActual();
  const etiquetas = edicion === 'labels';
  if (dispositivo) sesion.escribir('fabricante', dispositivo.fabricante);
  return {
    vUserID: userid,
    vUserNom: usuario,
    vUserPass: contra.toUpperCase(),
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

/** The labels edition knows neither companies nor rights, and starts at once. */
async function login_user3(): Promise<void> {
  sesion.escribir('lista_accesos', '{}');
  await anotarSesion();
  irA('inicio');
}
