import type { Documento } from '../shell/files/documentos.datos.ts';

/** A document that someone else keeps for himself. What the server doesn't tell counts as private. */
export const esAjeno = ({ usuario, privado }: Documento, yo: string): boolean =>
  privado !== 'false' && usuario !== yo;

/** The user's own documents that may be seen in the system and aren't private. */
export const esMioVisible = ({ usuario, visible, privado }: Documento, yo: string): boolean =>
  usuario === yo && visible === 'true' && privado === 'false';

/** 3/5/2019, of a moment that begins with its day; another text stays as it is. */
export const diaRegistrado = (registrado: string): string =>
  registrado.replace(
    /^(\d{4})-(\d\d)-(\d\d).*$/s,
    (_, año, mes, dia) => `${Number(dia)}/${Number(mes)}/${año}`,
  );
