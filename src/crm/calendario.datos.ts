import { grabar, unoMas } from '../shell/escritura.ts';
import { bandera, dicenIgual, entero, type Fila, texto } from '../shell/filas.ts';
import type { OpcionesDatos } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { tiempo } from '../shell/tiempo.ts';
import { nombreCompleto, tablasYek } from '../shell/yek.acceso.ts';
import { cita } from '../shell/yek.agenda.ts';
import { envioYek, leerServicioYek, leerTablaYek, servicioYek } from '../shell/yek.ts';
import { enISO } from './calendario.reglas.ts';

const agenda = {
  clave: texto('key'),
  nombre: texto('label'),
  color: texto('color'),
  check: bandera('check'),
};

/** Someone who has a calendar. */
export type Agenda = Fila<typeof agenda>;

/** Those whose events can be shown, the user himself first. */
export const leerAgendas = (): Promise<Agenda[] | undefined> =>
  leerServicioYek(servicioYek(1, 'w_cal/ls_users'), agenda);

const persona = { id: entero('id_usuario'), nombres: texto('nombres'), apellidos: texto('apellidos') };

/** The names of the server's users by their ids. */
export async function leerNombres(): Promise<Map<string, string> | undefined> {
  const personas = await leerTablaYek(1, persona, sentencia`FROM ${tablasYek().usuarios}`);
  return personas && new Map(personas.map((una) => [String(una.id), nombreCompleto(una)]));
}

const evento = {
  ...cita,
  id: texto('id'),
  /** Keys of those who attend, with commas between them. */
  asistentes: texto('unit_id'),
  editable: bandera('mod'),
  /** Only the server knows what it means; it wants it back. */
  recor: texto('v_recor'),
};

export type Evento = Fila<typeof evento>;

/** The events of some calendars in the month that holds the day. */
export const leerMes = (
  agendas: string,
  dia: Date,
  opciones?: OpcionesDatos,
): Promise<Evento[] | undefined> =>
  leerServicioYek(
    servicioYek(1, 'w_cal/ls_events', {
      v_users: agendas,
      from: enISO(tiempo.fecha(new Date(dia.getFullYear(), dia.getMonth(), 1))),
      // A server may take a day for its midnight.
      to: enISO(tiempo.fecha(new Date(dia.getFullYear(), dia.getMonth() + 1, 1))),
    }),
    evento,
    opciones,
  );

/** What the user can say of an event. One without an id is new. */
export type Cambio = Omit<Evento, 'relacion' | 'editable'>;

/** This service wants the month first. */
const fechas = (cuando: Date) => `${tiempo.reordenar(tiempo.fecha(cuando))} ${tiempo.horas(cuando)}`;

/** Servers name those who attend in an order of their own. */
const enOrden = (asistentes: string) => asistentes.split(',').filter(Boolean).sort().join();

const mismoEvento = (uno: Cambio, otro: Cambio): boolean =>
  +uno.inicio === +otro.inicio &&
  +uno.fin === +otro.fin &&
  enOrden(uno.asistentes) === enOrden(otro.asistentes) &&
  dicenIgual(uno.asunto, otro.asunto) &&
  dicenIgual(uno.texto, otro.texto);

/**
 * Stores an event. True when the server has it; otherwise the user has been told. `primero` is what a new one said when it
 * was first sent: it's looked for by that, also when another form says the same, and no other event waits for it.
 */
export function guardarEvento({
  formulario,
  primero,
  id,
  asunto,
  texto,
  asistentes,
  inicio,
  fin,
  recor,
}: Cambio & { formulario: number; primero: string }): Promise<boolean> {
  const cambio = { id, asunto, texto, asistentes, inicio, fin, recor };
  const iguales = async (uno: Cambio) =>
    (await leerMes(uno.asistentes, uno.inicio, { callada: true }))?.filter((otro) => mismoEvento(uno, otro));
  const contar = async (uno: Cambio) => (await iguales(uno))?.length;
  return grabar<unknown>(
    envioYek(
      1,
      id ? 'w_cal/modif_event' : 'w_cal/new_event',
      {
        ...(id && { v_id: id }),
        v_asun: asunto,
        v_desc: texto,
        v_user: asistentes,
        v_fecha1: fechas(inicio),
        v_fecha2: fechas(fin),
        v_recor: recor,
      },
      {
        registro: id ? `evento ${id}` : `evento nuevo ${primero}`,
        formulario,
        ...(id
          ? {
              marcar: () => cambio,
              esta: async (marca) =>
                (await iguales(marca as Cambio))?.some((uno) => uno.id === (marca as Cambio).id),
            }
          : unoMas(cambio, contar)),
      },
    ),
  );
}
