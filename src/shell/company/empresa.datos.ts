import { direccion } from '../../platform/red.ts';
import { enviarCambio } from '../escritura.ts';
import { type Fila, filasDe, texto } from '../filas.ts';
import { leerTabla, pedirDatos, servicioKiv } from '../peticiones.ts';
import { sentencia } from '../sentencia.ts';
import { sesion, type ValoresSesion } from '../sesion.ts';
import { aceptada, derechosDe } from './empresa.reglas.ts';

/** Whoever chooses a company waits longer, and is told by the screen that offers it. */
export const callada = { callada: true, limite: 30_000 };

const sucursal = { codigo: texto('c1'), nombre: texto('c2') };

/** A company, or one of its branches. */
export type Sucursal = Fila<typeof sucursal>;

/** The companies that the login offered, or the branches of the one in use, as the session keeps them. */
export const guardadas = (clave: 'emps_kiv' | 'lista_suc_kiv_2'): Sucursal[] =>
  filasDe(sesion.leer(clave), sucursal) ?? [];

/** The branches of a company that the user may work in; nothing when the server doesn't say. */
export async function sucursales(empresa: string): Promise<Sucursal[] | undefined> {
  const lugar = direccion(sesion.leer('ip_kiv'), 'kivmovil/Lista_Sucur', {
    vemp: empresa,
    vuser: sesion.leer('id_kiv'),
  });
  const propias = await pedirDatos(lugar, (respuesta) => filasDe(respuesta, sucursal), callada);
  // Older servers know the service and don't answer it.
  if (Number(propias?.[0]?.codigo) !== -1) return propias;
  return leerTabla(
    { codigo: texto('CODE'), nombre: texto('TEXTO1_20') },
    sentencia`FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'ALMAC' AND CORP = ${empresa}`,
    callada,
  );
}

const enlace = (empresa: string, sucursal: string) =>
  servicioKiv('Val_Login', { vEmpre_Cod: empresa, vSucur_Cod: sucursal });

/** Binds the server's session to a company and branch. Until then it works for the ones before. */
export const Val_Login = async (empresa: string, sucursal: string): Promise<boolean> =>
  (await pedirDatos(enlace(empresa, sucursal), (respuesta) => aceptada(respuesta) || undefined, callada)) ===
  true;

/**
 * Binds a session that works already elsewhere. Nothing when the server may still be at it: whatever it is asked next,
 * nobody knows where the session ends up.
 */
export async function mudarSesion(empresa: string, sucursal: string): Promise<boolean | undefined> {
  const fin = await enviarCambio({
    lugar: enlace(empresa, sucursal),
    leer: (respuesta) => aceptada(respuesta) || undefined,
  });
  if (fin.fin === 'dudoso' && !fin.respondio) return undefined;
  return fin.fin === 'guardado';
}

/** The user's rights in the company that the session is bound to, with its parameters, as keys of the session. */
export const get_access = (): Promise<ValoresSesion | undefined> =>
  pedirDatos(
    servicioKiv('get_access'),
    (respuesta) => derechosDe(respuesta, sesion.leer('YEK_interno') === 'true'),
    callada,
  );
