import './tareas.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { pantalla } from '../shell/pantalla.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { cita, diezAnos, porInicio } from '../shell/yek.agenda.ts';
import { leerServicioYek, servicioYek } from '../shell/yek.ts';
import { type Pendientes, vistaTareas } from './tareas.vistas.ts';

const pendientes = crearVista<Pendientes>('tareas', (una) => vistaTareas(una.estado, mostrardatos));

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
async function mostrardatos(): Promise<void> {
  const una = pendientes.actual();
  const { tareas: anteriores } = una?.estado ?? {};
  if (anteriores) una?.poner({ tareas: [...anteriores] });
  // Nobody's tasks would be none.
  if (!sesion.leer('id_user_yek1')) return una?.poner({ leido: true, sinUsuario: true });
  const tareas = await leerTareas();
  una?.poner({ leido: true, ...(tareas && { tareas: tareas.sort(porInicio) }) });
}

pantalla(html``, () => {
  pendientes.abrir({ leido: false });
  mostrardatos();
  alEvento('reanudar', mostrardatos);
});
