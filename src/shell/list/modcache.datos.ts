import { pedir } from '../../platform/red.ts';
import { abrirBase, type Fila } from '../../platform/sqlite.ts';
import { sesionPerdida } from '../caducidad.ts';
import { isJson } from '../listas.ts';
import { type avisarFallo, leerFilas, sentenciaKiv, servicioKiv, textoFallo } from '../peticiones.ts';
import { referenciaDe } from '../referencia.ts';
import { sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';

/** What a picture shows: products, customers, fixed assets, users. */
export type Categoria = 'I' | 'C' | 'ACTV' | 'User_FP';

export interface Guardada {
  img: string;
  version: string;
}

const base = abrirBase('miniaturas.db');

/** Opens the device's own pictures; false where there is no local database. */
export const abrirMiniaturas = (): Promise<boolean> =>
  base
    .ejecutar(
      `CREATE TABLE IF NOT EXISTS miniaturas (id INTEGER PRIMARY KEY AUTOINCREMENT,
         ref, tam, img BLOB, emp, cat, version)`,
    )
    .then(
      () => true,
      () => false,
    );

const empresa = () => sesion.leer('id_emp_kiv');

/** The stored pictures of these records, by record code. */
export async function guardadas(codigos: string[], cat: Categoria): Promise<Map<string, Guardada>> {
  const filas = await base
    .ejecutar(
      `SELECT ref, img, version FROM miniaturas WHERE emp = ? AND cat = ?
       AND ref IN (${codigos.map(() => '?').join(',')}) ORDER BY id DESC`,
      empresa(),
      cat,
      ...codigos,
    )
    .catch((): Fila[] => []);
  return new Map(
    filas.map(({ ref, img, version }) => [String(ref), { img: String(img), version: String(version) }]),
  );
}

export async function guardar(codigo: string, cat: Categoria, { img, version }: Guardada): Promise<void> {
  const donde = [empresa(), cat, codigo];
  await base.transaccion([
    ['DELETE FROM miniaturas WHERE emp = ? AND cat = ? AND ref = ?', ...donde],
    [
      'INSERT INTO miniaturas (emp, cat, ref, tam, img, version) VALUES (?, ?, ?, ?, ?, ?)',
      ...donde,
      img.length,
      img,
      version,
    ],
  ]);
}

const limite = 30_000;

/** The picture on the server, `'ninguna'` when it has none, or nothing when it didn't answer. */
export async function pedirMiniatura(
  codigo: string,
  cat: Categoria,
  tam: number,
  alFallar?: typeof avisarFallo,
): Promise<Guardada | 'ninguna' | undefined> {
  const lugar = servicioKiv('miniaturas', { vlista: referenciaDe(codigo), vCat: cat, vTam: tam });
  const solicitud = await pedir(lugar, { limite }).desenlace;
  const filas = solicitud.estado === 200 ? leerFilas<{ c2: string; c3: number }>(solicitud.texto) : undefined;
  if (!filas) {
    alFallar?.(lugar, solicitud);
    return undefined;
  }
  const [fila] = filas;
  return fila ? { img: fila.c2, version: String(fila.c3) } : 'ninguna';
}

/** The version of the server's picture; older servers tell it only through a statement. */
export async function versionMiniatura(
  codigo: string,
  cat: Categoria,
): Promise<{ version?: string; fallo?: string }> {
  const referencia = referenciaDe(codigo);
  const lugar = servicioKiv('movil_VersionIMG', { vCatg: cat, vPosition: 1, vRef: referencia });
  let solicitud = await pedir(lugar, { limite }).desenlace;
  if (solicitud.estado === 404)
    solicitud = await pedir(
      sentenciaKiv(sentencia`SELECT Version FROM SIST_Imagenes WHERE Corp = ${empresa()} AND Categoria = ${cat}
        AND Posicion = 1 AND Referencia = ${referencia} INTO :alGen1`),
      { limite },
    ).desenlace;
  const { estado, texto } = solicitud;
  if (estado !== 200 || !isJson(texto)) return { fallo: textoFallo(solicitud) };
  if (sesionPerdida(texto)) return {};
  const [fila] = leerFilas<{ Version?: number; c1?: number }>(texto) ?? [];
  const version = fila?.Version ?? fila?.c1;
  return version === undefined ? {} : { version: String(version) };
}
