import { abrirBase, type Base, type Sentencia, type Valor } from '../../platform/sqlite.ts';
import { sesion } from '../sesion.ts';
import { tiempo } from '../tiempo.ts';
import { purgaPendientes, type Vence, vencidos } from './guardados.reglas.ts';

/** A kept document, column by column. Records inside it are JSON texts. */
export type Guardado = Record<string, Valor> & { id: number };

/** Columns to write; those that are left out stay empty. */
export type Cambios = Record<string, Valor | undefined>;

export interface OpcionesGuardados {
  archivo: string;
  /** Names of the tables: documents that wait to be sent, and copies of those that the server took. */
  pendientes: string;
  realizados: string;
  /** Columns after `id`, company and branch included. */
  columnas: readonly string[];
  /** The one of them that holds the server's number; a document that waits has none. */
  numero: string;
  /** The one of them with the day by which documents grow old. */
  dia: string;
  vence: Vence;
  /** Further tables of the file. */
  otras?: string[];
}

/**
 * Documents on the device: what the user wrote and couldn't send yet, and copies of what the server accepted.
 * All that is read, counted and purged belongs to the session's company and branch; others stay as they are.
 */
export class Guardados {
  readonly #opciones: OpcionesGuardados;
  readonly #base: Base;

  /** The names of the tables. */
  get tablas(): Pick<OpcionesGuardados, 'pendientes' | 'realizados'> {
    return this.#opciones;
  }

  constructor(opciones: OpcionesGuardados, base = abrirBase(opciones.archivo)) {
    this.#opciones = opciones;
    this.#base = base;
  }

  #columnas(tabla: string): string[] {
    const { columnas, numero, pendientes, realizados } = this.#opciones;
    if (tabla !== pendientes && tabla !== realizados) throw new Error(`There is no table "${tabla}"`);
    return columnas.filter((columna) => tabla === realizados || columna !== numero);
  }

  async crear(): Promise<void> {
    const { pendientes, realizados, otras = [] } = this.#opciones;
    await this.#base.transaccion([
      ...[pendientes, realizados].map(
        (tabla) =>
          `CREATE TABLE IF NOT EXISTS ${tabla} (id INTEGER PRIMARY KEY AUTOINCREMENT, ${this.#columnas(tabla)})`,
      ),
      ...otras,
      // When a waiting document was last sent without an answer, and when its user was last warned of the purge.
      'CREATE TABLE IF NOT EXISTS Envios (id INTEGER PRIMARY KEY, momento)',
      'CREATE TABLE IF NOT EXISTS Avisos (empresa, sucursal, dia, PRIMARY KEY (empresa, sucursal))',
    ]);
  }

  /** Reads rows, the oldest first; `condicion` begins with AND. */
  async filas(tabla: string, condicion = '', ...valores: Valor[]): Promise<Guardado[]> {
    const columnas = ['id', ...this.#columnas(tabla)];
    return (await this.#base.ejecutar(
      `SELECT ${columnas} FROM ${tabla} WHERE empresa = ? AND sucursal = ? ${condicion} ORDER BY id`,
      ...lugar(),
      ...valores,
    )) as Guardado[];
  }

  /** One column of all rows, the oldest first. */
  async columna(tabla: string, columna: string): Promise<string[]> {
    if (!this.#columnas(tabla).includes(columna)) throw new Error(`There is no column "${columna}"`);
    const filas = await this.#base.ejecutar(
      `SELECT ${columna} valor FROM ${tabla} WHERE empresa = ? AND sucursal = ? ORDER BY id`,
      ...lugar(),
    );
    return filas.map(({ valor }) => String(valor));
  }

  /** How many documents each of the days has. */
  async porDia(tabla: string, dias: string[]): Promise<number[]> {
    const deCadaDia = await this.columna(tabla, this.#opciones.dia);
    return dias.map((dia) => deCadaDia.filter((uno) => uno === dia).length);
  }

  async fila(tabla: string, id: number): Promise<Guardado | undefined> {
    return (await this.filas(tabla, 'AND id = ?', id))[0];
  }

  /** How many wait and how many were accepted. */
  async contar(): Promise<{ pendientes: number; realizados: number }> {
    const { pendientes, realizados } = this.#opciones;
    const cuentas = await this.#base.transaccion(
      [pendientes, realizados].map((tabla) => [
        `SELECT count(*) n FROM ${tabla} WHERE empresa = ? AND sucursal = ?`,
        ...lugar(),
      ]),
    );
    const [esperan = 0, aceptados = 0] = cuentas.map(([fila]) => Number(fila?.n));
    return { pendientes: esperan, realizados: aceptados };
  }

  #insertar(tabla: string, fila: Cambios): Sentencia {
    const columnas = this.#columnas(tabla);
    const [empresa, sucursal] = lugar();
    const completa: Cambios = { ...fila, empresa, sucursal };
    return [
      `INSERT INTO ${tabla} (${columnas}) VALUES (${columnas.map(() => '?')})`,
      ...columnas.map((columna) => completa[columna] ?? null),
    ];
  }

  #borrar(ids: number[]): Sentencia[] {
    return ids.flatMap((id): Sentencia[] => [
      [`DELETE FROM ${this.#opciones.pendientes} WHERE id = ?`, id],
      ['DELETE FROM Envios WHERE id = ?', id],
    ]);
  }

  /** Keeps a document that waits to be sent. The result is its `id`. */
  async guardar(fila: Cambios): Promise<number> {
    const [, [nueva] = []] = await this.#base.transaccion([
      this.#insertar(this.#opciones.pendientes, fila),
      'SELECT last_insert_rowid() id',
    ]);
    return Number(nueva?.id);
  }

  /** Keeps the copy of an accepted document; in the same step the one that waited is gone. */
  async aceptar(fila: Cambios, pendiente?: number): Promise<void> {
    await this.#base.transaccion([
      this.#insertar(this.#opciones.realizados, fila),
      ...(pendiente === undefined ? [] : this.#borrar([pendiente])),
    ]);
  }

  async eliminar(ids: number[]): Promise<void> {
    await this.#base.transaccion(this.#borrar(ids));
  }

  /**
   * Notes on disk that a waiting document is on its way, before it leaves: if the app dies or no answer comes,
   * the next to send it must know that the server may have it. Without a moment the note is gone.
   */
  async anotarEnvio(id: number, momento?: string): Promise<void> {
    if (momento) await this.#base.ejecutar('REPLACE INTO Envios VALUES (?, ?)', id, momento);
    else await this.#base.ejecutar('DELETE FROM Envios WHERE id = ?', id);
  }

  /** When the document was sent without an answer; nothing when it never left the device. */
  async envioSinRespuesta(id: number): Promise<string | undefined> {
    const [fila] = await this.#base.ejecutar('SELECT momento FROM Envios WHERE id = ?', id);
    return fila && String(fila.momento);
  }

  /** Drops old documents at the start of the page. True when the user must be warned of the next purge. */
  async purgar(hoy = new Date()): Promise<boolean> {
    const { pendientes, realizados, dia, vence } = this.#opciones;
    const fechados = async (tabla: string) =>
      (await this.filas(tabla)).map((fila) => ({ id: fila.id, dia: String(fila[dia]) }));
    const viejos = vencidos(await fechados(realizados), vence, hoy);
    const [ultimo] = await this.#base.ejecutar(
      'SELECT dia FROM Avisos WHERE empresa = ? AND sucursal = ?',
      ...lugar(),
    );
    const { borrar, avisar } = purgaPendientes(await fechados(pendientes), vence, hoy, {
      aviso: String(ultimo?.dia ?? ''),
      alerted: sesion.leer('alerted'),
    });
    await this.#base.transaccion([
      ...viejos.map((id): Sentencia => [`DELETE FROM ${realizados} WHERE id = ?`, id]),
      ...this.#borrar(borrar),
      ...(avisar
        ? [['REPLACE INTO Avisos VALUES (?, ?, ?)', ...lugar(), tiempo.fecha(hoy)] satisfies Sentencia]
        : []),
    ]);
    if (avisar) sesion.escribir('alerted', tiempo.fecha(hoy));
    return avisar;
  }
}

const lugar = () => [sesion.leer('id_emp_kiv'), sesion.leer('id_suc_kiv')] as const;
