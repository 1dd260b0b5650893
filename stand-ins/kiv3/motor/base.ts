import sqlite3InitModule, {
  type BindableValue,
  type Database,
  type SqlValue,
  type WasmPointer,
} from '@sqlite.org/sqlite-wasm';
import { type Tipo, traducir } from './dialecto.ts';
import { compararFechas, escribir, parecido, parteDeFecha } from './valores.ts';

const sqlite3 = await sqlite3InitModule();
const { capi, wasm } = sqlite3;
// It prints every refused statement in full, pictures included; the error that it throws says enough.
sqlite3.config.warn = () => {};

export type Valor = string | number | null;
export type Registro = Record<string, Valor>;
/** A row of an answer: `c1`, `c2` ... in the order of the columns. */
export type Fila = Record<string, string | number>;
type Funcion = (...argumentos: Valor[]) => Valor;

/** Types of the server's columns. */
export type TipoColumna = 'text' | 'int' | 'real' | 'date' | 'time' | 'bool' | 'picture';

/**
 * Texts ignore letter case (A to Z); dates stay the texts that the server answers and compare by their day. A
 * value that is no date or no boolean is refused, because a real server would refuse it too.
 */
const columnas: Record<TipoColumna, (nombre: string) => string> = {
  text: () => `TEXT COLLATE NOCASE DEFAULT ''`,
  int: () => 'INTEGER DEFAULT 0',
  real: () => 'REAL DEFAULT 0',
  date: (nombre) =>
    `TEXT COLLATE FECHA DEFAULT '' CHECK (${nombre} GLOB '*[0-9]/*[0-9]/[0-9][0-9][0-9][0-9]' OR ${nombre} = '')`,
  time: () => `TEXT DEFAULT ''`,
  bool: (nombre) => `TEXT COLLATE NOCASE DEFAULT 'false' CHECK (${nombre} IN ('true', 'false'))`,
  picture: () => `TEXT DEFAULT ''`,
};

/** A company's database, in memory. */
export class Base {
  private readonly db: Database = new sqlite3.oo1.DB();

  /** Empty, or a copy of what `exportar` gave. */
  constructor(copia?: Uint8Array) {
    if (copia) this.cargar(copia);
    const comparar = (_: unknown, largoA: number, a: WasmPointer, largoB: number, b: WasmPointer) =>
      compararFechas(wasm.heap8u(), Number(a), largoA, Number(b), largoB);
    this.db.checkRc(capi.sqlite3_create_collation_v2(this.db, 'FECHA', capi.SQLITE_UTF8, 0, comparar, 0));
    this.funcion('like', (patron, texto) => Number(parecido(String(patron ?? ''), String(texto ?? ''))));
    for (const [n, nombre] of ['DAY', 'MONTH', 'YEAR'].entries())
      this.funcion(nombre, (fecha) => parteDeFecha(fecha, n));
  }

  private cargar(copia: Uint8Array): void {
    const lugar = wasm.allocFromTypedArray(copia);
    const modo = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
    this.db.checkRc(capi.sqlite3_deserialize(this.db, 'main', lugar, copia.length, copia.length, modo));
  }

  exportar(): Uint8Array {
    return capi.sqlite3_js_db_export(this.db);
  }

  cerrar(): void {
    this.db.close();
  }

  crearTabla(nombre: string, definicion: Record<string, TipoColumna>): void {
    const partes = Object.entries(definicion).map(([columna, tipo]) => {
      if (!(tipo in columnas)) throw new Error(`${nombre}.${columna} has an unknown type: ${tipo}`);
      return `[${columna}] ${columnas[tipo](`[${columna}]`)}`;
    });
    this.db.exec(`CREATE TABLE [${nombre}] (${partes.join(', ')})`);
  }

  /**
   * Adds records that all have the columns of the first. They go over as one JSON text, because binding each
   * value by itself is slow.
   */
  insertar(tabla: string, registros: Record<string, Valor | boolean>[]): void {
    const nombres = Object.keys(registros[0] ?? {});
    if (!nombres.length) return;
    const filas = registros.map((registro) => nombres.map((nombre) => comoTexto(registro[nombre])));
    this.ejecutar(
      `INSERT INTO [${tabla}] (${nombres.map((nombre) => `[${nombre}]`).join(', ')})
       SELECT ${nombres.map((_, n) => `value ->> ${n}`).join(', ')} FROM json_each(?)`,
      [JSON.stringify(filas)],
    );
  }

  transaccion(trabajo: () => void): void {
    this.db.savepoint(trabajo);
  }

  /** Reads with SQLite's own SQL; for the services and for tests. */
  filas<F = Registro>(sql: string, parametros: BindableValue[] = []): F[] {
    return this.db.exec({
      sql,
      bind: enlace(parametros),
      rowMode: 'object',
      returnValue: 'resultRows',
    }) as F[];
  }

  /** Changes data with SQLite's own SQL. The result is the number of records it touched. */
  ejecutar(sql: string, parametros: BindableValue[] = []): number {
    this.db.exec({ sql, bind: enlace(parametros) });
    return Number(this.db.changes());
  }

  /** Makes a function that statements can call. */
  funcion(nombre: string, hacer: Funcion): void {
    const xFunc = (_: unknown, ...argumentos: SqlValue[]) => hacer(...(argumentos as Valor[]));
    this.db.createFunction({ name: nombre, xFunc, arity: hacer.length || -1 });
  }

  /**
   * Runs a statement as the app writes it and gives the rows of the answer. One that changes data was carried out, whether
   * it found a record or not.
   */
  sentencia(texto: string, conFecha: (dia: string) => string): Fila[] {
    const { accion, sql, tipos } = traducir(texto);
    if (accion !== 'SELECT') {
      this.ejecutar(sql);
      return [{ c1: 'OK' }];
    }
    const columnNames: string[] = [];
    const filas = this.db.exec({ sql, columnNames, rowMode: 'array', returnValue: 'resultRows' });
    if (columnNames.length !== tipos.length)
      throw new Error(`${columnNames.length} columnas y ${tipos.length} variables de resultado`);
    return filas.map((fila) => numerar(fila as Valor[], tipos, conFecha));
  }
}

const enlace = (parametros: BindableValue[]) => (parametros.length ? parametros : undefined);

const comoTexto = (valor: Valor | boolean | undefined) =>
  typeof valor === 'boolean' ? String(valor) : valor;

const numerar = (fila: Valor[], tipos: Tipo[], conFecha: (dia: string) => string): Fila =>
  Object.fromEntries(tipos.map((tipo, n) => [`c${n + 1}`, escribir(fila[n] ?? null, tipo, conFecha)]));
