import { direccion } from '../../platform/red.ts';
import { consultarYek, pedirFilas, servicioKiv } from '../peticiones.ts';
import { entero, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { tiempo } from '../tiempo.ts';

/** A panel of the executive panel: `c1` its code, `c2` title, `c4` text, `c5` whether its data is up to date. */
export interface Panel {
  c1: string;
  c2: string;
  c4: string;
  c5: boolean | string;
}

export const paneles = (): Promise<Panel[] | undefined> =>
  pedirFilas<Panel>(servicioKiv('movil_ConfigPaneles'));

/** An open ticket: `c1` its number, `c2` subject, `c3` status, `c4` and `c5` the contact's names. */
export interface Ticket {
  c1: number;
  c2: string;
  c3: string;
  c4: string;
  c5: string;
}

export async function ticketsAbiertos(): Promise<Ticket[] | undefined> {
  const usuario = entero(sesion.leer('id_user_yek2'));
  if (!usuario) return undefined;
  return consultarYek<Ticket>(
    2,
    sentencia`SELECT CRM_CASOS.ID_CASO, CRM_CASOS.REQ_ASUNTO, CRM_CASOS.CODI_ESTADO, CRM_CONTACTOS.Nombres,
      CRM_CONTACTOS.Apellidos FROM CRM_CASOS, CRM_CONTACTOS WHERE CRM_CASOS.ID_CONTACTO = CRM_CONTACTOS.ID_CONTACTO
      AND CRM_CASOS.Estatus = 1 AND CRM_CASOS.USER_ASIG = ${usuario} ORDER BY CRM_CASOS.ID_CASO DESC
      INTO :alGen1, :atGen2, :atGen3, :atGen4, :atGen5`,
  );
}

export interface Cita {
  /** "<date> <time>", in local time. */
  start_date: string;
  end_date: string;
  asun: string;
  relacion: string;
  text: string;
}

/** The user's events (1) or tasks (2) of the next ten years. */
export function agenda(tipo: 1 | 2, ahora: Date): Promise<Cita[] | undefined> {
  const hasta = new Date(ahora);
  hasta.setFullYear(hasta.getFullYear() + 10);
  return pedirFilas<Cita>(
    direccion(sesion.leer('ip_yek1'), 'w_cal/ls_events', {
      v_sesion: sesion.leer('sesion_yek1'),
      v_users: sesion.leer('id_user_yek1'),
      v_tipo: tipo,
      v_fecha1: `'${tiempo.fecha(ahora)}'`,
      // The service reads the second date behind a blank.
      v_fecha2: ` '${tiempo.fecha(hasta)}'`,
    }),
  );
}
