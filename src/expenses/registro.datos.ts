import { alerta } from '../shell/dialogs/dialogos.ts';
import { texto } from '../shell/filas.ts';
import { leerServicio } from '../shell/peticiones.ts';
import { entero as numeroLibre, Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { diaUTC } from '../shell/tiempo.ts';

export const usuario = (): Sentencia => numeroLibre(sesion.leer('id_kiv')) ?? new Sentencia('0');

/** The user's own records in this company. Other companies may use the same codes. */
export const propios = (): Sentencia =>
  sentencia`CODIGO_USUARIO = ${usuario()} AND Empresa = ${sesion.leer('id_emp_kiv')}`;

export const suyo = (codigo: string): Sentencia => sentencia`${propios()} AND Doc_id_Corp = ${codigo}`;

const porNumero = new Intl.Collator('es', { numeric: true });
const dia = ({ fecha }: { fecha: string }) => diaUTC(fecha) || 0;

/** The newest first: what was just recorded is what its user looks for. */
export const recientes = <F extends { codigo: string; fecha: string }>(
  filas: F[] | undefined,
): F[] | undefined => filas?.sort((a, b) => dia(b) - dia(a) || porNumero.compare(b.codigo, a.codigo));

/** What the numbers of expenses, reports and trip budgets begin with. */
export type Prefijo = 'GST' | 'INF' | 'PRE';

/** The next number; nothing after the user has been told why there is none. */
export async function pedirCodigo(prefijo: Prefijo): Promise<string | undefined> {
  const filas = await leerServicio(
    'Secuencial',
    { vPrefijo: prefijo },
    { codigo: texto(`${prefijo}_Secuencial`) },
  );
  const codigo = filas?.[0]?.codigo;
  if (filas && !codigo) await alerta('El servidor no dio un número. Inténtalo de nuevo en un momento.');
  return codigo;
}
