import './tareas.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { pantalla } from '../shell/pantalla.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cita, diezAnos, porInicio } from '../shell/yek.agenda.ts';
import { leerServicioYek, servicioYek } from '../shell/yek.ts';
import { type Pendientes, vistaTareas } from './tareas.vistas.ts';

const pendientes = crearVista<Pendientes>('tareas', (una) =>
  vistaTareas(una.estado, () => mostrardatos(una)),
);

/** The user's tasks of the next ten years. */
function leerTareas() {
  const [v_fecha1, v_fecha2] = diezAnos(new Date());
  const valores = { v_users: sesion.leer('id_user_yek1'), v_fecha1, v_fecha2 };
  return leerServicioYek(servicioYek(1, 'w_cal/ls_tareas', valores), cita);
}

/**
 * Loads the tasks. What is on the page stays until they come, and also when they don't; but "Hoy" may be another day by
 * now.
 */
async function mostrardatos(una: Abierta<Pendientes>): Promise<void> {
  const { tareas: anteriores } = una.estado;
  una.poner({ leido: false, ...(anteriores && { tareas: [...anteriores] }) });
  // Asked for nobody's, the server would say that there are none.
  if (!sesion.leer('id_user_yek1')) return una.poner({ leido: true, sinUsuario: true });
  const tareas = await leerTareas();
  una.poner({ leido: true, ...(tareas && { tareas: tareas.sort(porInicio) }) });
}

pantalla(html``, () => {
  const una = pendientes.abrir({ leido: false });
  mostrardatos(una);
  alEvento('reanudar', () => mostrardatos(una));
});
