import { filasDe, texto } from '../shell/filas.ts';

/** "OK|21 R5.2" gives "21"; nothing when the answer carries no version. */
export function versionMayor(texto: string): string | undefined {
  const [, version] = texto.split('|');
  if (!texto.includes('OK') || version === undefined) return undefined;
  return version.split('.')[0]?.split(' ')[0] ?? '';
}

/** An accepted login: what the server says of the user, and where he may work. */
export interface Ingreso {
  token: string;
  codigo: string;
  nombre: string;
  /** Salesman code; empty when he is none. */
  vendedor: string;
  /** "false" when he may not change an order's date. */
  fechas: string;
  moneda: string;
  nombreMoneda: string;
  /** Id of this login in the server's own log. */
  registro: string;
  empresa: string;
  sucursal: string;
  empresas: { codigo: string; nombre: string }[];
}

const par = { uno: texto('c1'), dos: texto('c2') };

/**
 * Reads the answer of the login service, whose rows mean what their place says. Nothing when it is none. For the
 * labels edition it has one row, which begins with the token.
 */
export function leerLogin(respuesta: string, etiquetas = false): Ingreso | { rechazo: string } | undefined {
  const filas = filasDe(respuesta, par, { porLugar: true });
  if (!filas) return undefined;
  const vacia = { uno: '', dos: '' };
  const [
    acceso = vacia,
    usuario = vacia,
    ,
    ,
    datos = vacia,
    porDefecto = vacia,
    registro = vacia,
    ...empresas
  ] = filas;
  if (Number(acceso.uno) === -1) return { rechazo: acceso.dos };
  const token = etiquetas ? acceso.uno : acceso.dos;
  if (!token) return undefined;
  const [vendedor = '', fechas = '', , moneda = '', , , nombreMoneda = ''] = datos.dos.split(',');
  return {
    token,
    codigo: usuario.uno,
    nombre: etiquetas ? acceso.dos : usuario.dos,
    vendedor,
    fechas,
    moneda: moneda.replace('MON1=', ''),
    nombreMoneda: nombreMoneda.toLowerCase(),
    registro: registro.dos,
    empresa: porDefecto.uno,
    sucursal: porDefecto.dos,
    empresas: empresas.filter(({ uno }) => uno).map(({ uno, dos }) => ({ codigo: uno, nombre: dos })),
  };
}
