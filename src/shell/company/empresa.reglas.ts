import { esObjeto, rechazo } from '../filas.ts';
import type { ValoresSesion } from '../sesion.ts';

/**
 * Whether a server did what it answers to. It may say so in any words, but neither in an error row nor by the page of
 * a network that wants to be paid first.
 */
export const aceptada = (respuesta: string): boolean =>
  rechazo(respuesta) === undefined && !/^\s*(<|ERR|\[\s*\{\s*"c1"\s*:\s*"?-1\b)/i.test(respuesta);

/**
 * What the session keeps of the user's rights and the company's parameters; nothing when the answer doesn't hold
 * both. `interno`: the KIV3 server holds the CRM itself, and the parameters say which of the two slots is in use.
 */
export function derechosDe(respuesta: string, interno: boolean): ValoresSesion | undefined {
  let derechos: unknown;
  try {
    derechos = JSON.parse(respuesta);
  } catch {
    return undefined;
  }
  if (!esObjeto(derechos)) return undefined;
  const { Access, Params } = derechos;
  if (!esObjeto(Access) || !esObjeto(Params)) return undefined;
  const texto = (parametro: string) => String(Params[parametro] ?? '');
  const siNo = (parametro: string) => String(texto(parametro) === '1');
  return {
    lista_accesos: JSON.stringify(Access),
    clnt_mostrar: texto('cli_ver1'),
    accesos_descar_file: texto('par_GAD_desc'),
    user_Gps: texto('geo_mon'),
    Modf_prom_User: texto('mod_uniGra'),
    CRM0: texto('CRM0'),
    CRM1: texto('CRM1'),
    geo_ped: siNo('geo_ped'),
    ocultar_menus: siNo('par_menu_ocu'),
    ocultar_existencias: siNo('par_exis_ocu'),
    ...(interno && { yek1: siNo('CRM0'), yek2: siNo('CRM1') }),
  };
}
