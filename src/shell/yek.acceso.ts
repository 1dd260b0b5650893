import { alDerecho, type Fila, filasDe, texto } from './filas.ts';
import { enLinea } from './listas.ts';
import { entero, enteros, lista, type Sentencia, sentencia } from './sentencia.ts';
import { sesion } from './sesion.ts';
import { tiempo } from './tiempo.ts';
import { leerTablaYek, modoInterno } from './yek.ts';

const externas = {
  usuarios: sentencia`YEK_SIS_USUARIOS`,
  clasificaciones: sentencia`YEK_CLASIFICACIONES`,
  archivos: sentencia`YEK_ARCHIVOS_EXTERNOS`,
  listas: sentencia`YEK_LISTAS_RELA_CAB`,
  sectores: sentencia`YEK_LISTAS_RELA_ITEMS1`,
  segmentos: sentencia`YEK_LISTAS_RELA_ITEMS2`,
};

const internas: typeof externas = {
  usuarios: sentencia`CRM_SIS_USUARIOS`,
  clasificaciones: sentencia`CRM_CLASIFICACIONES`,
  archivos: sentencia`CRM_ARCHIVOS_EXTERNOS`,
  listas: sentencia`CRM_LISTAS_RELA_CAB`,
  sectores: sentencia`CRM_LISTAS_RELA_ITEMS1`,
  segmentos: sentencia`CRM_LISTAS_RELA_ITEMS2`,
};

/** The tables that have other names where the KIV3 server is its own second server. All others keep theirs. */
export const tablasYek = (): typeof externas => (modoInterno() ? internas : externas);

/**
 * The user as the first second server knows him. Where the KIV3 server is that, an earlier login elsewhere may have
 * left another name and company.
 */
export const usuarioYek = (): { id: string; nombre: string; empresa: string } => ({
  id: sesion.leer('id_user_yek1'),
  nombre: sesion.leer(modoInterno() ? 'nombres_kiv' : 'nombres_yek1'),
  empresa: sesion.leer(modoInterno() ? 'id_emp_kiv' : 'id_emp_yek1'),
});

/** The user's id for a statement. Ids are numbers there, but those of a KIV3 server needn't be. */
export function idUsuarioYek(): Sentencia {
  const { id } = usuarioYek();
  return entero(id) ?? sentencia`${id}`;
}

/**
 * The condition for the records that the user may see: those that belong to someone whose work he sees, who was given
 * them, supervises or manages them. It holds for opportunities, prospects and projects.
 */
export function visibles(tabla: Sentencia): Sentencia {
  const ids = enteros(sesion.leer('registros_todos')) ?? idUsuarioYek();
  return sentencia`(${tabla}.User_Asig IN (${ids}) OR ${tabla}.User_Super IN (${ids}) OR ${tabla}.User_GER IN (${ids}))`;
}

/** The condition for the records that were given to the user himself. */
export const propios = (tabla: Sentencia): Sentencia => sentencia`${tabla}.User_Asig = ${idUsuarioYek()}`;

/**
 * The condition for the records of the companies and branches that the user works in. Nothing when the login couldn't
 * learn them: without it the records of all companies would show.
 */
export function deEmpresas(tabla: Sentencia): Sentencia | undefined {
  const permitidas = modoInterno() ? propia() : asignadas();
  if (!permitidas?.emp) return undefined;
  const { emp, suc } = permitidas;
  return sentencia`${tabla}.ID_Empresa IN (${lista(emp.split(','))}) AND ${tabla}.ID_Sucursal IN (${lista(suc.split(','))})`;
}

/** A branch's code begins with its company's there. */
function propia() {
  const emp = sesion.leer('id_emp_kiv');
  return { emp, suc: emp + sesion.leer('id_suc_kiv') };
}

const asignadas = () =>
  filasDe(sesion.leer('lista_emp_suc_yek'), { emp: texto('emp'), suc: texto('suc') })?.[0];

const persona = { nombres: texto('nombres'), apellidos: texto('apellidos') };

export const nombreCompleto = ({ nombres, apellidos }: Fila<typeof persona>): string =>
  enLinea(nombres, apellidos);

/** The name of a user of that server, empty for one that it doesn't know; nothing after the user has been told why. */
export async function nombreUsuarioYek(
  id: number,
  usuarios = tablasYek().usuarios,
): Promise<string | undefined> {
  const codigo = entero(id);
  if (!id || !codigo) return '';
  const filas = await leerTablaYek(1, persona, sentencia`FROM ${usuarios} WHERE id_usuario = ${codigo}`);
  return filas && (filas[0] ? nombreCompleto(filas[0]) : '');
}

/** The day of one of its dates. One that was never set is all zeros. */
export const diaYek = (fecha: string): string =>
  fecha.startsWith('0000') ? '' : alDerecho(fecha).slice(0, 10);

/** A day with its time, which comes as seconds since midnight: 05/03/2024 0:12:05 */
export function momentoYek(fecha: string, segundos: number): string {
  const dia = diaYek(fecha);
  return dia && !Number.isNaN(segundos) ? `${dia} ${tiempo.hora(segundos).replace(/^0/, '')}` : dia;
}
