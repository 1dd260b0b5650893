import { enDispositivo } from '../platform/dispositivo.ts';
import { abrirBase, type Sentencia } from '../platform/sqlite.ts';
import { sesionPerdida } from '../shell/caducidad.ts';
import type { Lector } from '../shell/escritura.reglas.ts';
import { enviarCambio } from '../shell/escritura.ts';
import { texto } from '../shell/filas.ts';
import { avisarFallo, leerServicio, servicioKiv, sinLimite } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { leerYek } from '../shell/yek.ts';
import { type Estado, emisor, leerMomento, type Mensaje, receptor } from './mensajes.reglas.ts';

export const esPropio = (mensaje: Mensaje): boolean => emisor(mensaje) === sesion.leer('id_kiv');

/** References of the user's own messages. */
export const propias = (mensajes: Mensaje[]): string[] => mensajes.filter(esPropio).map(({ ref }) => ref);

const columnas = { ref: texto('id'), fecha: texto('fec'), texto: texto('msg') };

/**
 * The messages between the user and another one: those from a message on, all for "todos", or the last 20. A message that
 * doesn't say when it was sent counts as sent now, so that it stands where new ones are looked for.
 */
export async function cht_leer(
  usuario: number,
  desde: string | undefined,
  callada: boolean,
): Promise<Mensaje[] | undefined> {
  const valores = { vUsr: usuario, ...(desde && { vSeq: desde }) };
  // After a long absence there are many.
  const opciones = { callada, ...(desde && sinLimite) };
  const filas = await leerServicio('cht_leer', valores, columnas, opciones);
  return filas
    ?.filter(({ ref }) => ref)
    .map(({ ref, fecha, texto }) => ({ ref, texto, momento: leerMomento(fecha) || Date.now() }))
    .sort((a, b) => a.momento - b.momento);
}

/** Many servers take a text without a word. A page comes from something on the way. */
const leerEnvio: Lector = (respuesta) => leerYek(respuesta) ?? (/^\s*</.test(respuesta) ? undefined : true);

/** Sends a text, and says what became of it. */
export async function cht_esc(usuario: number, texto: string): Promise<Estado> {
  const lugar = servicioKiv('cht_esc', { vUsr: usuario, vMsg: texto });
  const { solicitud, ...fin } = await enviarCambio({ lugar, leer: leerEnvio, unaVez: true });
  if (solicitud.fin !== 'respuesta' || solicitud.estado === 404) avisarFallo(lugar, solicitud);
  if (sesionPerdida(solicitud.texto) || fin.fin === 'rechazado') return 'fallido';
  return fin.fin === 'guardado' ? 'enviado' : 'dudoso';
}

const base = abrirBase('mensajes.db');

const tabla = `CREATE TABLE IF NOT EXISTS mensajes
  (id integer primary key autoincrement, ref, de, para, mensaje, fecha, hora, unix, server)`;

/** One device keeps the messages of several servers, whose users have the same codes. */
const servidor = () => sesion.leer('server');

/** Asks the store of messages. Without a device there is none, and a damaged one is as good as empty. */
async function consultar(...sentencia: Exclude<Sentencia, string>) {
  if (!enDispositivo) return [];
  try {
    return (await base.transaccion([tabla, sentencia]))[1] ?? [];
  } catch (error) {
    console.warn('mensajes:', error);
    return [];
  }
}

/** The newest messages that the device keeps of a conversation, oldest first. */
export async function guardados(usuario: number): Promise<Mensaje[]> {
  const [propio, otro] = [sesion.leer('id_kiv'), String(usuario)];
  const filas = await consultar(
    `SELECT ref, mensaje, unix FROM mensajes
     WHERE (de = ?1 AND para = ?2 OR de = ?2 AND para = ?1) AND server = ?3 ORDER BY unix DESC, id DESC LIMIT 100`,
    propio,
    otro,
    servidor(),
  );
  return filas
    .map(({ ref, mensaje, unix }) => ({ ref: String(ref), texto: String(mensaje), momento: Number(unix) }))
    .reverse();
}

/** Keeps the messages that the device doesn't have yet. */
export async function guardar(mensajes: Mensaje[]): Promise<void> {
  if (!enDispositivo || !mensajes.length) return;
  const sentencias = mensajes.map((uno): Sentencia => {
    const cuando = new Date(uno.momento);
    return [
      `INSERT INTO mensajes (ref, de, para, mensaje, fecha, hora, unix, server) SELECT ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8
       WHERE NOT EXISTS (SELECT 1 FROM mensajes WHERE ref = ?1 AND server = ?8)`,
      uno.ref,
      emisor(uno),
      receptor(uno),
      uno.texto,
      tiempo.fecha(cuando),
      tiempo.horas(cuando),
      uno.momento,
      servidor(),
    ];
  });
  await base.transaccion([tabla, ...sentencias]).catch((error) => console.warn('mensajes:', error));
}

/** The users of whom the device keeps messages to this one. */
export async function remitentes(): Promise<Set<number>> {
  const propio = sesion.leer('id_kiv');
  const filas = await consultar(
    'SELECT DISTINCT de FROM mensajes WHERE para = ?1 AND de <> ?1 AND server = ?2',
    propio,
    servidor(),
  );
  return new Set(filas.map(({ de }) => Number(de)));
}
