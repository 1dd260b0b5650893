import { paginas } from '../pages.ts';
import { borradoresAlDia } from './borrador.ts';
import { salirDeSesion } from './cierre.ts';
import { alerta } from './dialogs/dialogos.ts';
import { sinRepetir } from './espera.ts';
import { irA, paginaActual } from './pagina.ts';
import { guardarInterrumpida } from './servidores.ts';
import { haySesion, olvidar, sesion } from './sesion.ts';

const finales = new Set<() => void>();

/** Names what has to end before the login takes the place of the page. What was entered then goes to disk by itself. */
export function alCaducar(operacion: () => void): void {
  finales.add(operacion);
}

/**
 * Begins with the login again, once however many requests found out that there is no session. Only who didn't end it
 * himself, here or in another window, has to be told.
 */
const volverAEntrar = sinRepetir(async () => {
  const perdida = sesion.leer('sesion_kiv');
  // He is there, and may be typing.
  if (!perdida && paginaActual === 'index') return;
  if (perdida)
    await alerta(
      'El Administrador KIV3 ha reiniciado el Servidor, por lo que debería iniciar sesión nuevamente',
    );
  // His logout may still be at work in this window, and has to end first.
  else await salirDeSesion();
  // He has done so in another window. Its session is this page's too, and must not end with the last one.
  if (haySesion() && sesion.leer('sesion_kiv') !== perdida) return;
  for (const terminar of finales) terminar();
  await borradoresAlDia();
  guardarInterrumpida();
  olvidar('ingreso');
  irA('index?test');
});

/** What a server answers that no longer knows the session, as after a restart. */
export const sinSesion = '[{"ERR":"Sesion no valida"}]';

/** Stands for the answer of a second server that didn't take the user in again either. */
export const sinSesionYek = '[{"ERR":"Sesion YEK no valida"}]';

/** All but that server's own pages goes on without it. */
const avisarSinYek = sinRepetir(async () => {
  if (paginas[paginaActual]?.ranura)
    await alerta(
      'El servidor YEK cerró tu sesión y no se pudo abrir otra. Inténtalo más tarde. Si sigue igual, revisa las credenciales de YEK en tu perfil de usuario de KIV3.',
    );
});

/**
 * Whether an answer says that there is no session to answer to. Then the user is told, and nothing else has to be said.
 * Only the KIV3 server ends the app's own.
 */
export function sesionPerdida(texto: string): boolean {
  if (texto === sinSesion) volverAEntrar();
  else if (texto === sinSesionYek) avisarSinYek();
  else return false;
  return true;
}
