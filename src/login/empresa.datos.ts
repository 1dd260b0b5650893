import { puente } from '../platform/puente.ts';
import { direccion } from '../platform/red.ts';
import { servicioUso } from '../settings.ts';
import { leerFilas, sentenciaKiv, servicioKiv } from '../shell/peticiones.ts';
import { entero, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { GET } from './peticiones.ts';

/** A branch: `c1` its code, `c2` its name. */
export interface Sucursal {
  c1: string;
  c2: string;
}

/** The branches of a company that the user may work in; nothing when the server doesn't say. */
export async function sucursales(empresa: string): Promise<Sucursal[] | undefined> {
  const propias = leer<Sucursal>(
    await GET(
      direccion(sesion.leer('ip_kiv'), 'kivmovil/Lista_Sucur', {
        vemp: empresa,
        vuser: sesion.leer('id_kiv'),
      }),
    ),
  );
  if (Number(propias?.[0]?.c1) !== -1) return propias;
  return leer<Sucursal>(
    await GET(
      sentenciaKiv(sentencia`SELECT CODE, TEXTO1_20 FROM SIST_Lista_3
        WHERE [GROUP CATEGORY] = 'ALMAC' AND CORP = ${empresa} INTO :atGen1, :atGen2`),
    ),
  );
}

/** The user's profile: `c1` second-server access, `c2` job title, `c3` control flags. */
export interface Perfil {
  c1: string;
  c2: string;
  c3: string;
}

export async function perfil(): Promise<Perfil | undefined> {
  const usuario = entero(sesion.leer('id_kiv'));
  if (!usuario) return undefined;
  const texto = await GET(
    sentenciaKiv(sentencia`SELECT CRM_Acceso, FUNCTION, ControlesAnulacion FROM SIST_Usuario_Principal
      WHERE CODIGO_USUARIO = ${usuario} INTO :atGen1, :atGen2, :atGen3`),
  );
  return leer<Perfil>(texto)?.[0];
}

/** Binds the session to the chosen company and branch. */
export const Val_Login = async (): Promise<boolean> =>
  (await GET(
    servicioKiv('Val_Login', {
      vEmpre_Cod: sesion.leer('id_emp_kiv'),
      vSucur_Cod: sesion.leer('id_suc_kiv'),
    }),
  )) !== undefined;

export interface Derechos {
  Access: Record<string, number>;
  Params: Record<string, string | number>;
}

export async function get_access(): Promise<Derechos | undefined> {
  try {
    const derechos: Derechos = JSON.parse((await GET(servicioKiv('get_access'))) ?? '');
    return derechos.Access && derechos.Params ? derechos : undefined;
  } catch {
    return undefined;
  }
}

/** Registers the login with the maker's usage log, which the screens report to under the id it gives. */
export async function registrarUso(): Promise<void> {
  if (!servicioUso) return;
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
  const texto = await GET(`${datos}&vApp=${encodeURIComponent(sesion.leer('version_app'))}`);
  try {
    sesion.escribir('reg_navegacion', String(JSON.parse(texto ?? '').ID ?? ''));
  } catch {
    // The log is the maker's affair; the login goes on without it.
  }
}

const leer = <F>(texto: string | undefined) => (texto === undefined ? undefined : leerFilas<F>(texto));
