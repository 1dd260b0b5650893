import type { Documento } from '../shell/files/documentos.datos.ts';
import type { DocumentoNuevo, Repositorio } from './captura.datos.ts';

export const repositorios: Record<Repositorio, string> = {
  USUARIOS: 'Mis archivos digitales',
  NO_RELACION: 'Mis archivos no relacionados',
};

/** A document that someone else keeps for himself. What the server doesn't tell counts as private. */
export const esAjeno = ({ usuario, privado }: Documento, yo: string): boolean =>
  privado !== 'false' && usuario !== yo;

/** The user's own documents that may be seen in the system and aren't private. */
export const esMioVisible = ({ usuario, visible, privado }: Documento, yo: string): boolean =>
  usuario === yo && visible === 'true' && privado === 'false';

/** The page that shows a document by its name; none shows what belongs to no record and is hidden. */
export function paginaDe({
  repositorio,
  privado,
  visible,
  nombre,
}: Pick<DocumentoNuevo, 'repositorio' | 'privado' | 'visible' | 'nombre'>): string | undefined {
  const busca = `&nombre=${encodeURIComponent(nombre)}`;
  const propio = repositorio === 'USUARIOS';
  if (visible && !privado) return `List_Documentos?${propio ? 'MIS_ARCHIVOS' : 'NO_RELACION'}${busca}`;
  return propio ? `mis_archivos?${busca}` : undefined;
}
