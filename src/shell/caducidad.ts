import { alerta } from './dialogos.ts';
import { irA } from './pagina.ts';

/** The server no longer knows the session, as after a restart. */
export const esSesionPerdida = (texto: string): boolean => texto === '[{"ERR":"Sesion no valida"}]';

/** Tells the user, once however many requests found it out, and begins with the login again. */
export async function volverAEntrar(): Promise<void> {
  await alerta(
    'El Administrador KIV3 ha reiniciado el Servidor, por lo que debería iniciar sesión nuevamente',
  );
  irA('index?test');
}
