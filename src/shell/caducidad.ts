import { borradoresAlDia } from './borrador.ts';
import { alerta } from './dialogs/dialogos.ts';
import { sinRepetir } from './espera.ts';
import { irA } from './pagina.ts';
import { olvidar } from './sesion.ts';

const rescates = new Set<() => Promise<unknown>>();

/** Names what saves the user's work, beside what forms keep by themselves, before the login takes the place of the page. */
export function alCaducar(operacion: () => Promise<unknown>): void {
  rescates.add(operacion);
}

/** Tells the user, once however many requests found it out, and begins with the login again. */
const volverAEntrar = sinRepetir(async () => {
  await alerta(
    'El Administrador KIV3 ha reiniciado el Servidor, por lo que debería iniciar sesión nuevamente',
  );
  for (const rescatar of rescates) await rescatar();
  await borradoresAlDia();
  olvidar('ingreso');
  irA('index?test');
});

/**
 * Whether an answer says that the server no longer knows the session, as after a restart. Then the user is told, and
 * nothing else has to be said.
 */
export function sesionPerdida(texto: string): boolean {
  const perdida = texto === '[{"ERR":"Sesion no valida"}]';
  if (perdida) volverAEntrar();
  return perdida;
}
