import { abrirBase, type Fila, type Sentencia } from '../../platform/sqlite.ts';
import { sesionPerdida } from '../caducidad.ts';
import { enOrden, filasDe, texto } from '../filas.ts';
import { isJson } from '../listas.ts';
import { type avisarFallo, sentenciaKiv, servicioKiv, textoFallo } from '../peticiones.ts';
import { referenciaDe } from '../referencia.ts';
import { sentencia } from '../sentencia.ts';
import { direccionServidor } from '../servidores.ts';
import { sesion } from '../sesion.ts';
import { pedirConSesion } from '../solicitud.ts';

/** What a picture shows: products, customers, fixed assets, users, expenses with their reports and budgets. */
export type Categoria = 'I' | 'C' | 'ACTV' | 'User_FP' | 'G';

export interface FotoPedida {
  categoria: Categoria;
  /** Of the record. */
  codigo: string;
  /** Small ones travel faster. */
  tam: number;
  /** Which one, of a record with several. */
  posicion?: number;
}

export interface Guardada {
  img: string;
  version: string;
}

/** The pictures that the device keeps, of all servers and companies. */
const base = abrirBase('miniaturas.db');

const tabla = [
  // Other databases write over what they delete. With thousands of pictures that takes long, and room that a full device lacks.
  'PRAGMA secure_delete = OFF',
  `CREATE TABLE IF NOT EXISTS miniaturas
     (id INTEGER PRIMARY KEY AUTOINCREMENT, ref, tam, img BLOB, emp, cat, version)`,
  // What follows a picture in its row is only found by reading past the picture: without an index, past all of them.
  'CREATE INDEX IF NOT EXISTS miniaturas_ref ON miniaturas (emp, cat, ref, tam)',
];

/** Runs statements on the pictures that the device keeps, all or none. */
export const enMiniaturas = async (...sentencias: Sentencia[]): Promise<Fila[][]> =>
  (await base.transaccion([...tabla, ...sentencias])).slice(tabla.length);

/** Gets the database ready, which takes a while, for pictures that will be asked for soon. */
export const despertar = (): Promise<unknown> => enMiniaturas().catch(() => undefined);

const empresa = () => sesion.leer('id_emp_kiv');

/** Whose pictures they are, as `emp` names it: servers number their companies alike. */
export const empresaMiniaturas = (): string => `${empresa()} ${direccionServidor()}`;

/** The pictures that the device keeps of these records, by record code; nothing where it has no local database. */
export async function guardadas(
  categoria: Categoria,
  codigos: string[],
): Promise<Map<string, Guardada> | undefined> {
  try {
    const [filas = []] = await enMiniaturas([
      `SELECT ref, img, version FROM miniaturas WHERE emp = ? AND cat = ?
       AND ref IN (${codigos.map(() => '?').join(',')})`,
      empresaMiniaturas(),
      categoria,
      ...codigos,
    ]);
    return new Map(
      filas.map(({ ref, img, version }) => [String(ref), { img: String(img), version: String(version) }]),
    );
  } catch {
    return undefined;
  }
}

export async function guardar({ codigo, categoria }: FotoPedida, { img, version }: Guardada): Promise<void> {
  const donde = [empresaMiniaturas(), categoria, codigo];
  await enMiniaturas(
    ['DELETE FROM miniaturas WHERE emp = ? AND cat = ? AND ref = ?', ...donde],
    [
      'INSERT INTO miniaturas (emp, cat, ref, tam, img, version) VALUES (?, ?, ?, ?, ?, ?)',
      ...donde,
      img.length,
      img,
      version,
    ],
  );
}

const limite = 30_000;

const columnasFoto = { img: texto('c2'), version: texto('c3') };
const columnasVersion = { version: texto('Version') };

/** The picture on the server, `'ninguna'` when it has none, or nothing when it didn't answer. */
export async function pedirMiniatura(
  { codigo, categoria, tam, posicion }: FotoPedida,
  alFallar?: typeof avisarFallo,
): Promise<Guardada | 'ninguna' | undefined> {
  const lugar = servicioKiv('miniaturas', {
    vlista: referenciaDe(codigo),
    vCat: categoria,
    vTam: tam,
    ...(posicion && { vPos: posicion }),
  });
  const solicitud = await pedirConSesion(lugar, { limite }).desenlace;
  const filas = solicitud.estado === 200 ? filasDe(solicitud.texto, columnasFoto) : undefined;
  if (filas) return filas[0] ?? 'ninguna';
  alFallar?.(lugar, solicitud);
  return undefined;
}

/** The version of the server's picture; older servers tell it only through a statement. */
export async function versionMiniatura({
  codigo,
  categoria,
}: FotoPedida): Promise<{ version?: string; fallo?: string }> {
  const referencia = referenciaDe(codigo);
  const lugar = servicioKiv('movil_VersionIMG', { vCatg: categoria, vPosition: 1, vRef: referencia });
  let columnas = columnasVersion;
  let solicitud = await pedirConSesion(lugar, { limite }).desenlace;
  if (solicitud.estado === 404) {
    columnas = enOrden(columnasVersion);
    solicitud = await pedirConSesion(
      sentenciaKiv(sentencia`SELECT Version FROM SIST_Imagenes WHERE Corp = ${empresa()}
        AND Categoria = ${categoria} AND Posicion = 1 AND Referencia = ${referencia} INTO :alGen1`),
      { limite },
    ).desenlace;
  }
  // The list itself says that there is no connection, and the picture that the device has will do.
  if (solicitud.fin !== 'respuesta') return {};
  if (solicitud.estado !== 200 || !isJson(solicitud.texto)) return { fallo: textoFallo(solicitud) };
  if (sesionPerdida(solicitud.texto)) return {};
  const [fila] = filasDe(solicitud.texto, columnas) ?? [];
  return fila ?? {};
}
