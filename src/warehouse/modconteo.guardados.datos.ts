import { tablaConCopia } from '../platform/copia.ts';
import { abrirBase, type Sentencia } from '../platform/sqlite.ts';
import { reclamar, sinServidor } from '../shell/sending/guardados.datos.ts';
import { direccionServidor } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Conteo } from './modconteo.datos.ts';
import { type Producto, registroFinal } from './modconteo.reglas.ts';

const archivo = 'conteos.db';
const base = abrirBase(archivo);
const conteos = tablaConCopia(archivo, 'Conteos');

/** A count belongs to the user who took it, in a company on one server. */
const mio = 'servidor = ? AND empresa = ? AND usuario = ?';
const yo = () => [direccionServidor(), sesion.leer('id_emp_kiv'), sesion.leer('id_kiv')];

const crear = `CREATE TABLE IF NOT EXISTS Conteos (id INTEGER PRIMARY KEY AUTOINCREMENT, servidor, empresa, usuario,
  momento, conteo, nombres, registro)`;

type Registro = ReturnType<typeof registroFinal>;

/** A count that was finished on this device. No server takes it yet. */
export interface Guardado {
  id: number;
  /** When it was finished. */
  momento: string;
  conteo: Conteo;
  /** Its products, and the names that they had. */
  registro: Registro;
  nombres: string[];
}

/** The user's counts on this device, the last one first. */
export async function leerGuardados(): Promise<Guardado[]> {
  await conteos.crear([crear]);
  const filas = await base.ejecutar(`SELECT * FROM Conteos WHERE ${mio} ORDER BY id DESC`, ...yo());
  return filas.map(({ id, momento, conteo, nombres, registro }) => ({
    id: Number(id),
    momento: String(momento),
    conteo: JSON.parse(String(conteo)),
    nombres: JSON.parse(String(nombres)),
    registro: JSON.parse(String(registro)),
  }));
}

export const esMismo = (uno: Conteo, otro: Conteo): boolean =>
  uno.documento === otro.documento && uno.conteo === otro.conteo;

/** Keeps a count, in place of what was kept of it before. */
export async function guardarConteo(conteo: Conteo, productos: Producto[]): Promise<void> {
  const anteriores = (await leerGuardados()).filter(({ conteo: otro }) => esMismo(otro, conteo));
  await conteos.escribir([
    ...anteriores.map(({ id }): Sentencia => ['DELETE FROM Conteos WHERE id = ?', id]),
    [
      `INSERT INTO Conteos (servidor, empresa, usuario, momento, conteo, nombres, registro)
       VALUES (?, ?, ?, ?, ?, ?, ?)`,
      ...yo(),
      tiempo.momento(new Date()),
      JSON.stringify(conteo),
      JSON.stringify(productos.map(({ nombre }) => nombre)),
      JSON.stringify(registroFinal(productos)),
    ],
  ]);
}

/** Asks about the user's counts whose server may have come back under another address. */
export async function reclamarConteos(): Promise<void> {
  await conteos.crear([crear]);
  const [, empresa = '', usuario = ''] = yo();
  await reclamar({
    archivo,
    abandonados: () => sinServidor(base, 'Conteos', 'empresa = ? AND usuario = ?', empresa, usuario),
    async adoptar(servidor) {
      await conteos.escribir([
        ['UPDATE Conteos SET servidor = ? WHERE servidor = ?', direccionServidor(), servidor],
      ]);
    },
  });
}

export async function borrarGuardado(id: number): Promise<void> {
  await conteos.escribir([['DELETE FROM Conteos WHERE id = ?', id]]);
}
