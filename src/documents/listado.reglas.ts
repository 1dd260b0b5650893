import type { Documento } from '../shell/files/documentos.datos.ts';

/** A document that someone else keeps for himself. What the server doesn't tell counts as private. */
export const esAjeno = ({ usuario, privado }: Documento, yo: string): boolean =>
  privado !== 'false' && usuario !== yo;

/** The user's own documents that may be seen in the system and aren't private. */
export const esMioVisible = ({ usuario, visible, privado }: Documento, yo: string): boolean =>
  usuario === yo && visible === 'true' && privado === 'false';
