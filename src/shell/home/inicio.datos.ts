import { entero, type Fila, filasDe, rechazo, texto } from '../filas.ts';
import { pedirDatos, servicioKiv } from '../peticiones.ts';
import { entero as numero, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { type Cita, cita, diezAnos } from '../yek.agenda.ts';
import { leerServicioYek, leerTablaYek, servicioYek } from '../yek.ts';

const panel = { codigo: texto('c1'), titulo: texto('c2'), texto: texto('c4'), alDia: texto('c5') };

/** A panel of the executive panel, and whether its data is up to date, "true" or "false". */
export type Panel = Fila<typeof panel>;

/** The panels, or the words of a server that refuses to tell them. */
export const paneles = (): Promise<Panel[] | string | undefined> =>
  pedirDatos<Panel[] | string>(
    servicioKiv('movil_ConfigPaneles'),
    (respuesta) => rechazo(respuesta) ?? filasDe(respuesta, panel),
  );

const ticket = {
  numero: entero('CRM_CASOS.ID_CASO'),
  asunto: texto('CRM_CASOS.REQ_ASUNTO'),
  estado: texto('CRM_CASOS.CODI_ESTADO'),
  nombres: texto('CRM_CONTACTOS.Nombres'),
  apellidos: texto('CRM_CONTACTOS.Apellidos'),
};

export type Ticket = Fila<typeof ticket>;

/** The user's open tickets, the newest first. */
export async function ticketsAbiertos(): Promise<Ticket[] | undefined> {
  const usuario = numero(sesion.leer('id_user_yek2'));
  if (!usuario) return undefined;
  return leerTablaYek(
    2,
    ticket,
    sentencia`FROM CRM_CASOS, CRM_CONTACTOS WHERE CRM_CASOS.ID_CONTACTO = CRM_CONTACTOS.ID_CONTACTO
      AND CRM_CASOS.Estatus = 1 AND CRM_CASOS.USER_ASIG = ${usuario} ORDER BY CRM_CASOS.ID_CASO DESC`,
  );
}

/** The user's events (1) or tasks (2) of the next ten years. */
export function agenda(tipo: 1 | 2, ahora: Date): Promise<Cita[] | undefined> {
  const [desde, hasta] = diezAnos(ahora);
  const valores = {
    v_users: sesion.leer('id_user_yek1'),
    v_tipo: tipo,
    v_fecha1: desde,
    // The service reads the second date behind a blank.
    v_fecha2: ` ${hasta}`,
  };
  return leerServicioYek(servicioYek(1, 'w_cal/ls_events', valores), cita);
}
