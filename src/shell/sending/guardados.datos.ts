import { tablaConCopia } from '../../platform/copia.ts';
import { abrirBase, type Base, hayDisco, type Sentencia, type Valor } from '../../platform/sqlite.ts';
import { alerta, confirmar } from '../dialogs/dialogos.ts';
import { direccionServidor, leerServidores } from '../servidores.ts';
import { sesion } from '../sesion.ts';
import { tiempo } from '../tiempo.ts';
import { esDiaDeAviso, type Plazos, purgables, vencidos } from './guardados.reglas.ts';

/** What is noted of a document that waits, beside what its page keeps of it. */
const nombresNotas = [
  /** When it last left without an answer, so that the server may have it; empty when it surely hasn't. */
  'enviado',
  /** Not empty when it was changed since then. */
  'corregido',
  /** Its place in the queue of a server that takes documents first and numbers them later. */
  'cola',
  /** Why the server refused it last. */
  'rechazo',
  /** The day of the first warning that it will be purged. */
  'avisado',
  /** Who wrote it, by his number on the server; empty where an earlier version kept it. */
  'usuario',
] as const;

type Nota = (typeof nombresNotas)[number];
type Notas = { [nota in Nota]?: string };

/** Where a document was written and where it was sent from: every page keeps that. */
type Posicion = 'geo_inicio' | 'geo_fin';

/** A kept document: texts, empty where nothing was written. Records inside it are JSON texts. */
export type Guardado<C extends string> = Record<C | Posicion | Nota, string> & { id: number };

type Valores = Record<string, Valor | undefined>;

/** Columns to write; those that are left out stay empty, or as they are. */
export type Cambios<C extends string> = { [columna in C | Posicion]?: Valor };

interface OpcionesGuardados<C extends string> extends Plazos {
  archivo: string;
  /** Names of the tables: documents that wait to be sent, and copies of those that the server took. */
  pendientes: string;
  realizados: string;
  /** Columns after `id`, company and branch included. */
  columnas: readonly C[];
  /** The one of them that holds the server's number; a document that waits has none. */
  numero: C;
  /** The one of them with the day by which documents grow old. */
  dia: C;
  /** Further tables of the file. */
  otras?: string[];
}

/** A document belongs to a branch of a company on one server, which is known by the address it was given. */
const deAqui = 'empresa = ? AND sucursal = ? AND servidor = ?';
const lugar = () => ({
  empresa: sesion.leer('id_emp_kiv'),
  sucursal: sesion.leer('id_suc_kiv'),
  servidor: direccionServidor(),
});

/** Where a document belongs, and who writes or sends it. */
export const origen = () => ({ ...lugar(), usuario: sesion.leer('id_kiv') });

/** Servers that the device doesn't list any more, and how much of what it keeps is for each. */
type Abandonados = { servidor: string; cuantos: number }[];

/** Finds them among those rows of a table that the condition holds for. */
export async function sinServidor(
  base: Base,
  tabla: string,
  condicion: string,
  ...valores: Valor[]
): Promise<Abandonados> {
  const enLista = leerServidores();
  // A damaged list doesn't say that a server is gone.
  if (!enLista) return [];
  const conocidos = [direccionServidor(), ...enLista.map(({ ip_kiv }) => ip_kiv)];
  const filas = await base.ejecutar(
    `SELECT servidor, count(*) cuantos FROM ${tabla} WHERE ${condicion}
     AND servidor NOT IN (${conocidos.map(() => '?')}) GROUP BY servidor`,
    ...valores,
    ...conocidos,
  );
  return filas.map(({ servidor, cuantos }) => ({ servidor: String(servidor), cuantos: Number(cuantos) }));
}

/**
 * Documents on the device: what the user wrote and couldn't send yet, and copies of what the server accepted.
 * All that is read, counted, changed and purged belongs to the session's server, company and branch.
 */
export class Guardados<C extends string> {
  readonly #opciones: OpcionesGuardados<C>;
  readonly #base: Base;
  readonly #esperan: ReturnType<typeof tablaConCopia>;
  #listas: Promise<void> | undefined;

  get archivo(): string {
    return this.#opciones.archivo;
  }

  /** The names of the tables. */
  get tablas(): Pick<OpcionesGuardados<C>, 'pendientes' | 'realizados'> {
    return this.#opciones;
  }

  constructor(opciones: OpcionesGuardados<C>, base = abrirBase(opciones.archivo)) {
    this.#opciones = opciones;
    this.#base = base;
    this.#esperan = tablaConCopia(opciones.archivo, opciones.pendientes, base);
  }

  #columnas(tabla: string): string[] {
    const { columnas, numero, pendientes, realizados } = this.#opciones;
    if (tabla === realizados) return [...columnas, 'servidor', 'cola', 'usuario'];
    if (tabla !== pendientes) throw new Error(`There is no table "${tabla}"`);
    return [...columnas.filter((columna) => columna !== numero), 'servidor', ...nombresNotas];
  }

  /** Gets the tables ready, once. Whoever reads waits for them: a page can be tapped before they are. */
  crear(): Promise<void> {
    this.#listas ??= this.#crear().catch((error) => {
      this.#listas = undefined;
      throw error;
    });
    return this.#listas;
  }

  async #crear(): Promise<void> {
    const { pendientes, realizados, otras = [] } = this.#opciones;
    await this.#esperan.crear([
      ...[pendientes, realizados].map(
        (tabla) =>
          `CREATE TABLE IF NOT EXISTS ${tabla} (id INTEGER PRIMARY KEY AUTOINCREMENT, ${this.#columnas(tabla)})`,
      ),
      ...otras,
    ]);
    await this.#completar(realizados);
    await this.#completar(pendientes, [
      'CREATE TABLE IF NOT EXISTS Envios (id INTEGER PRIMARY KEY, momento)',
      `UPDATE ${pendientes} SET enviado = (SELECT momento FROM Envios WHERE Envios.id = ${pendientes}.id)`,
      'DROP TABLE Envios',
      'DROP TABLE IF EXISTS Avisos',
    ]);
    // Documents of a version that made no copies get theirs now.
    await this.#esperan.escribir([]);
  }

  /** Earlier versions didn't note a document's server, and kept its other notes in tables of their own. */
  async #completar(tabla: string, mudanza: Sentencia[] = []): Promise<void> {
    const existentes = await this.#base.ejecutar('SELECT name FROM pragma_table_info(?)', tabla);
    const nombres = existentes.map(({ name }) => name);
    const faltan = this.#columnas(tabla).filter((columna) => !nombres.includes(columna));
    if (!faltan.length) return;
    const deAntes: Sentencia[] = [[`UPDATE ${tabla} SET servidor = ?`, lugar().servidor], ...mudanza];
    await this.#base.transaccion([
      ...faltan.map((columna) => `ALTER TABLE ${tabla} ADD COLUMN ${columna}`),
      ...(faltan.includes('servidor') ? deAntes : []),
    ]);
  }

  /** Reads columns, the oldest document first; `condicion` begins with AND. */
  async #leer(
    tabla: string,
    columnas: string[],
    condicion = '',
    ...valores: Valor[]
  ): Promise<Record<string, string>[]> {
    await this.crear();
    const filas = await this.#base.ejecutar(
      `SELECT id, ${columnas} FROM ${tabla} WHERE ${deAqui} ${condicion} ORDER BY id`,
      ...Object.values(lugar()),
      ...valores,
    );
    return filas.map((fila) =>
      Object.fromEntries(Object.entries(fila).map(([columna, valor]) => [columna, String(valor ?? '')])),
    );
  }

  async filas(tabla: string, condicion = '', ...valores: Valor[]): Promise<Guardado<C>[]> {
    const filas = await this.#leer(tabla, this.#columnas(tabla), condicion, ...valores);
    return filas.map((fila) => ({ ...fila, id: Number(fila.id) }) as Guardado<C>);
  }

  async fila(tabla: string, id: number): Promise<Guardado<C> | undefined> {
    return (await this.filas(tabla, 'AND id = ?', id))[0];
  }

  /** One column of all documents, the oldest first. */
  async columna(tabla: string, columna: C): Promise<string[]> {
    return (await this.#leer(tabla, [columna])).map((fila) => fila[columna] ?? '');
  }

  /** How many documents each of the days has. */
  async porDia(tabla: string, dias: string[]): Promise<number[]> {
    const deCadaDia = await this.columna(tabla, this.#opciones.dia);
    return dias.map((dia) => deCadaDia.filter((uno) => uno === dia).length);
  }

  /** How many wait and how many were accepted. */
  async contar(): Promise<{ pendientes: number; realizados: number }> {
    await this.crear();
    const { pendientes, realizados } = this.#opciones;
    const cuentas = await this.#base.transaccion(
      [pendientes, realizados].map((tabla) => [
        `SELECT count(*) n FROM ${tabla} WHERE ${deAqui}`,
        ...Object.values(lugar()),
      ]),
    );
    const [esperan = 0, aceptados = 0] = cuentas.map(([fila]) => Number(fila?.n));
    return { pendientes: esperan, realizados: aceptados };
  }

  /** Writes a document, if the condition holds. */
  #insertar(
    tabla: string,
    fila: Cambios<C>,
    notas: Notas & ReturnType<typeof lugar>,
    condicion = '',
    ...valores: Valor[]
  ): Sentencia {
    const columnas = this.#columnas(tabla);
    const completa: Valores = { ...fila, ...notas };
    return [
      `INSERT INTO ${tabla} (${columnas}) SELECT ${columnas.map(() => '?')} ${condicion} RETURNING id`,
      ...columnas.map((columna) => completa[columna] ?? null),
      ...valores,
    ];
  }

  /** Keeps a document that waits to be sent. The result is its `id`. */
  async guardar(fila: Cambios<C>, notas?: Notas): Promise<number> {
    const nueva = this.#insertar(this.#opciones.pendientes, fila, { ...origen(), ...notas });
    const [[insertada] = []] = await this.#esperan.escribir([nueva]);
    return Number(insertada?.id);
  }

  /** Changes a document, if the condition holds for it; false when none does. */
  async #cambiar(
    tabla: string,
    id: number,
    cambios: Valores,
    condicion = '',
    ...valores: Valor[]
  ): Promise<boolean> {
    const columnas = this.#columnas(tabla).filter((columna) => columna in cambios);
    const [cambiadas = []] = await this.#esperan.escribir([
      [
        `UPDATE ${tabla} SET ${columnas.map((columna) => `${columna} = ?`)}
         WHERE id = ? ${condicion} RETURNING id`,
        ...columnas.map((columna) => cambios[columna] ?? null),
        id,
        ...valores,
      ],
    ]);
    return cambiadas.length > 0;
  }

  /** False when it doesn't wait any more. */
  cambiar(id: number, fila: Cambios<C>, notas: Notas = {}): Promise<boolean> {
    return this.#cambiar(this.#opciones.pendientes, id, { ...fila, ...notas });
  }

  async anotar(id: number, notas: Notas): Promise<void> {
    await this.#cambiar(this.#opciones.pendientes, id, notas);
  }

  /**
   * Notes that a waiting document leaves now, with what is new in it. False when it no longer waits, or when it has left
   * since `enviado`: another page has sent it.
   */
  tomar(id: number, enviado: string, ahora: string, fila: Cambios<C> = {}): Promise<boolean> {
    return this.#cambiar(
      this.#opciones.pendientes,
      id,
      { ...fila, enviado: ahora, corregido: '' },
      "AND coalesce(enviado, '') = ?",
      enviado,
    );
  }

  /**
   * Keeps the copy of an accepted document; in the same step the one that waited is gone. Two pages may learn of the same
   * acceptance, and only the first one keeps it. `cola` says where to ask for a number that has yet to come, `desde` where it
   * left from: its user may have logged out since.
   */
  async aceptar(fila: Cambios<C>, pendiente?: number, cola = '', desde = origen()): Promise<void> {
    const { pendientes, realizados } = this.#opciones;
    const esperaba = `WHERE EXISTS (SELECT 1 FROM ${pendientes} WHERE id = ?)`;
    const notas = { cola, ...desde };
    await this.#esperan.escribir(
      pendiente === undefined
        ? [this.#insertar(realizados, fila, notas)]
        : [this.#insertar(realizados, fila, notas, esperaba, pendiente), ...borrar(pendientes, [pendiente])],
    );
  }

  /** The copies whose number has yet to come. */
  sinNumerar(): Promise<Guardado<C>[]> {
    return this.filas(this.#opciones.realizados, "AND cola <> ''");
  }

  /** Completes the copy of a document that has its number now. */
  async numerar(id: number, fila: Cambios<C>): Promise<void> {
    await this.#cambiar(this.#opciones.realizados, id, { ...fila, cola: '' });
  }

  /** The server didn't keep a document after all: its copy waits again, as one that left at that time. */
  async devolver(id: number, enviado: string): Promise<void> {
    const { pendientes, realizados, columnas, numero } = this.#opciones;
    const suyas = [...columnas.filter((columna) => columna !== numero), 'servidor', 'usuario'];
    await this.#esperan.escribir([
      [
        `INSERT INTO ${pendientes} (${suyas}, enviado) SELECT ${suyas}, ? FROM ${realizados} WHERE id = ?`,
        enviado,
        id,
      ],
      ...borrar(realizados, [id]),
    ]);
  }

  /** Servers that documents of this branch wait for although the device doesn't list them any more, and how many. */
  abandonados(): Promise<Abandonados> {
    const { empresa, sucursal } = lugar();
    const { pendientes } = this.#opciones;
    return sinServidor(this.#base, pendientes, 'empresa = ? AND sucursal = ?', empresa, sucursal);
  }

  /** What is kept for that server belongs to the session's: it's the same one. Its purge is announced anew. */
  async adoptar(servidor: string): Promise<void> {
    const { pendientes, realizados } = this.#opciones;
    const actual = lugar().servidor;
    await this.#esperan.escribir([
      [`UPDATE ${pendientes} SET servidor = ?, avisado = NULL WHERE servidor = ?`, actual, servidor],
      [`UPDATE ${realizados} SET servidor = ? WHERE servidor = ?`, actual, servidor],
    ]);
  }

  async eliminar(cuales: number[]): Promise<void> {
    await this.#esperan.escribir(borrar(this.#opciones.pendientes, cuales));
  }

  /**
   * Drops old documents at the start of the page. True when the user must be warned that others of his will follow. On a
   * shared device nobody loses what only somebody else was told of.
   */
  async purgar(hoy = new Date()): Promise<boolean> {
    const { pendientes, realizados, dia } = this.#opciones;
    const fechados = async (tabla: string, ...notadas: string[]) =>
      (await this.#leer(tabla, [dia, ...notadas])).map((fila) => ({
        id: Number(fila.id),
        dia: fila[dia] ?? '',
        avisado: fila.avisado ?? '',
      }));
    const aceptados = vencidos(await fechados(realizados), this.#opciones, hoy);
    const caducados = ids(purgables(await fechados(pendientes, 'avisado'), this.#opciones, hoy));
    const propios = "AND coalesce(usuario, '') IN ('', ?)";
    const usuario = sesion.leer('id_kiv');
    const avisar =
      esDiaDeAviso(hoy, sesion.leer('alerted')) &&
      (await this.#leer(pendientes, [dia], propios, usuario)).some(
        ({ id }) => !caducados.includes(Number(id)),
      );
    const fecha = tiempo.fecha(hoy);
    const avisados: Sentencia = [
      `UPDATE ${pendientes} SET avisado = ? WHERE avisado IS NULL AND ${deAqui} ${propios}`,
      fecha,
      ...Object.values(lugar()),
      usuario,
    ];
    await this.#esperan.escribir([
      ...borrar(realizados, ids(aceptados)),
      ...borrar(pendientes, caducados),
      ...(avisar ? [avisados] : []),
    ]);
    if (avisar) sesion.escribir('alerted', fecha);
    return avisar;
  }
}

const ids = (documentos: { id: number }[]) => documentos.map(({ id }) => id);

const borrar = (tabla: string, cuales: number[]): Sentencia[] =>
  cuales.map((id) => [`DELETE FROM ${tabla} WHERE id = ?`, id]);

export const memoriaCerrada =
  'No se pudo leer la memoria de este dispositivo. Si está lleno, borra fotos o videos. Si no, cierra la app y vuelve a intentarlo.';

const sinDisco =
  'Esta ventana no puede guardar nada en el dispositivo. Puedes seguir, pero lo que no envíes se perderá al cerrarla.';

/** Waits for what the device reads; nothing after its user has been told that it can't. */
export async function leido<T>(lectura: Promise<T>): Promise<T | undefined> {
  try {
    return await lectura;
  } catch (error) {
    reportError(error);
    await alerta((await hayDisco()) ? memoriaCerrada : sinDisco);
    return undefined;
  }
}

/**
 * A company's server moves, and its users take the old address off their list: what waits for it would never be seen
 * again. Only they know whether it's the server that they work with now. They are asked once in each launch of the app.
 */
export async function reclamar(
  guardados: Pick<Guardados<never>, 'archivo' | 'abandonados' | 'adoptar'>,
): Promise<void> {
  for (const { servidor, cuantos } of await guardados.abandonados()) {
    const preguntado = `${guardados.archivo} ${servidor}`;
    if (sessionStorage.getItem(preguntado)) continue;
    sessionStorage.setItem(preguntado, 'si');
    const documentos = cuantos === 1 ? 'un documento' : `${cuantos} documentos`;
    const pregunta = `Este dispositivo guarda ${documentos} sin enviar para un servidor que ya no está en tu lista:\n${servidor}\n\n¿Es el mismo servidor en el que trabajas ahora, con otra dirección?`;
    if (await confirmar(pregunta, 'Es el mismo', 'No')) await guardados.adoptar(servidor);
  }
}

/** Gets a page's documents ready at its start, and drops old ones. `textos` are what its user may have to be told. */
export async function abrirGuardados<C extends string>(
  guardados: Guardados<C>,
  textos: { sinMemoria: string; purga: string },
): Promise<void> {
  try {
    await guardados.crear();
    await reclamar(guardados);
  } catch (error) {
    reportError(error);
    alerta((await hayDisco()) ? textos.sinMemoria : sinDisco);
  }
  if (await guardados.purgar().catch(reportError)) alerta(textos.purga);
}
