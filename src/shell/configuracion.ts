import { abrirBase, type Fila } from '../platform/sqlite.ts';
import { sesion } from './sesion.ts';

/** What the device has learnt about each server, company and user, and its printers. */
export const db_server = abrirBase('ConfiguracionV10.db');

export const crearTablas = () =>
  db_server.transaccion([
    `CREATE TABLE IF NOT EXISTS Configuracion (id INTEGER PRIMARY KEY AUTOINCREMENT,
       kiv3_zonas, empresa, server_id, foto_emp_kiv, foto_kiv, id_user, logo_zpl)`,
    `CREATE TABLE IF NOT EXISTS Printers (id INTEGER PRIMARY KEY AUTOINCREMENT,
       server_id, tipo, printer, status, generales, line_indv, line_masiv, consult_cajas)`,
  ]);

const deLaSesion = 'WHERE server_id = ? AND empresa = ? AND id_user = ?';
const sesionActual = () => [sesion.leer('server'), sesion.leer('id_emp_kiv'), sesion.leer('id_kiv')] as const;

/** The row of the running session's server, company and user. When there are several the last one counts. */
export async function filaConfiguracion(): Promise<Fila | undefined> {
  const filas = await db_server.ejecutar(
    `SELECT * FROM Configuracion ${deLaSesion} ORDER BY id`,
    ...sesionActual(),
  );
  return filas.at(-1);
}

/** Keeps what this session loaded in place of what was kept before, so that the next login needn't load it. */
export async function guardarConfiguracion(): Promise<void> {
  const [servidor, empresa, usuario] = sesionActual();
  await db_server.transaccion([
    [`DELETE FROM Configuracion ${deLaSesion}`, servidor, empresa, usuario],
    [
      `INSERT INTO Configuracion (kiv3_zonas, empresa, server_id, foto_emp_kiv, foto_kiv, id_user, logo_zpl)
       VALUES (?, ?, ?, ?, ?, ?, ?)`,
      sesion.leer('kiv_zonas'),
      empresa,
      servidor,
      sesion.leer('foto_emp_kiv'),
      sesion.leer('foto_kiv'),
      usuario,
      sesion.leer('logo_zpl'),
    ],
  ]);
}

/** Adds a column that later versions need. That it exists already is no error. */
async function alterTableSqlite(tabla: string, columna: string, tipo: string): Promise<void> {
  try {
    await db_server.ejecutar(`ALTER TABLE ${tabla} ADD COLUMN ${columna} ${tipo}`);
  } catch (error) {
    console.info(`${tabla} - ${columna} alter error`, error);
  }
}

/**
 * The days on which the user asked not to be warned: one for each of his companies on this server that the device keeps,
 * empty where he didn't.
 */
export async function silenciosDeAvisos(): Promise<string[]> {
  await alterTableSqlite('Configuracion', 'date_notif', 'text');
  const filas = await db_server.ejecutar(
    'SELECT date_notif FROM Configuracion WHERE server_id = ? AND id_user = ?',
    sesion.leer('serial'),
    sesion.leer('id_kiv'),
  );
  return filas.map(({ date_notif }) => String(date_notif ?? ''));
}

/** The user doesn't want to be warned for a while, in none of the companies of this server. */
export async function silenciarAvisos(hoy: string): Promise<void> {
  await db_server.ejecutar(
    'UPDATE Configuracion SET date_notif = ? WHERE server_id = ? AND id_user = ?',
    hoy,
    sesion.leer('serial'),
    sesion.leer('id_kiv'),
  );
}
