/** "OK|21 R5.2" gives "21"; nothing when the answer carries no version. */
export function versionMayor(texto: string): string | undefined {
  const [, version] = texto.split('|');
  if (!texto.includes('OK') || version === undefined) return undefined;
  return version.split('.')[0]?.split(' ')[0] ?? '';
}

/** The address as the user means it: without blanks around it, and http unless it says otherwise. */
export function normalizar(escrita: string): string {
  const limpia = escrita.trim();
  return /https?:\/\//.test(limpia) ? limpia : `http://${limpia}`;
}

export interface Ranura {
  usuario: string;
  clave: string;
  ip: string;
}

/** The two slots written in the user's profile; a slot without user, password or address isn't there. */
export function leerRanuras(acceso: string): [Ranura | undefined, Ranura | undefined] {
  const campos = acceso.split(';');
  const ranura = (desde: number): Ranura | undefined => {
    const [usuario = '', clave = '', ip = ''] = campos.slice(desde, desde + 3);
    return usuario && clave && ip && ip !== 'http://' ? { usuario, clave, ip } : undefined;
  };
  return [ranura(0), ranura(3)];
}
