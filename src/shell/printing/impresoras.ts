import type { DispositivoBluetooth } from '../../platform/puente.ts';
import type { Fila } from '../../platform/sqlite.ts';
import { crearTablas, db_server } from '../configuracion.ts';
import { sesion } from '../sesion.ts';

/** What a label printer can serve, by the column that says so. */
export const usos = ['line_indv', 'consult_cajas', 'line_masiv', 'generales'] as const;
export type Uso = (typeof usos)[number];

/** A label printer of this device and server. */
export interface Impresora {
  id: number;
  tipo: 'network' | 'bluetooth';
  /** Its address on the company's network or its Bluetooth address. */
  printer: string;
  usos: Uso[];
}

const leer = (fila: Fila): Impresora => ({
  id: Number(fila.id),
  tipo: fila.tipo === 'bluetooth' ? 'bluetooth' : 'network',
  // A pasted address often brings a blank, which nobody sees.
  printer: String(fila.printer ?? '').trim(),
  usos: usos.filter((uso) => fila[uso] === 'ok'),
});

/** The printers in the order in which they were added. */
export async function impresoras(): Promise<Impresora[]> {
  await crearTablas();
  const filas = await db_server.ejecutar(
    `SELECT * FROM Printers WHERE server_id = ? AND tipo IN ('network', 'bluetooth') ORDER BY id`,
    sesion.leer('server'),
  );
  return filas.map(leer);
}

/** The printer that serves a use, if one does. Earlier versions let several do so; then the newest holds. */
export const impresoraDe = async (uso: Uso): Promise<Impresora | undefined> =>
  (await impresoras()).filter((una) => una.usos.includes(uso)).at(-1);

/** Gives a use to one printer alone. */
export async function config_printer(id: number, uso: Uso): Promise<void> {
  await db_server.transaccion([
    [`UPDATE Printers SET ${uso} = '' WHERE server_id = ? AND ${uso} = 'ok'`, sesion.leer('server')],
    [`UPDATE Printers SET ${uso} = 'ok' WHERE id = ?`, id],
  ]);
}

/** Takes a use from a printer. */
export async function delete_printer(uso: Uso, id: number): Promise<void> {
  await db_server.ejecutar(`UPDATE Printers SET ${uso} = '' WHERE id = ?`, id);
}

export async function agregarDeRed(direccion: string): Promise<void> {
  await db_server.ejecutar(
    `INSERT INTO Printers (server_id, tipo, printer) VALUES (?, 'network', ?)`,
    sesion.leer('server'),
    direccion,
  );
}

/** Takes in the devices that the phone is paired with, each once. */
export async function agregarVinculadas(dispositivos: DispositivoBluetooth[]): Promise<void> {
  const servidor = sesion.leer('server');
  await crearTablas();
  await db_server.transaccion(
    dispositivos.map(({ direccion }) => [
      `INSERT INTO Printers (server_id, tipo, printer) SELECT ?, 'bluetooth', ?
         WHERE NOT EXISTS (SELECT 1 FROM Printers WHERE server_id = ? AND printer = ?)`,
      servidor,
      direccion,
      servidor,
      direccion,
    ]),
  );
}

/** Removes the printers of all servers. */
export async function borrarImpresoras(): Promise<void> {
  await db_server.ejecutar('DELETE FROM Printers');
}
