import { direccion, pedir } from '../platform/red.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { servicioKiv, textoFallo } from '../shell/peticiones.ts';
import { sesion, type ValoresSesion } from '../shell/sesion.ts';
import { GET_kiv_ver } from './peticiones.ts';

/** The server's address on the company's own network, when it has one that this device reaches. */
export async function redLocal(): Promise<ValoresSesion> {
  const solicitud = await pedir(servicioKiv('Geg_IP_Local'), { limite: 30_000 }).desenlace;
  if (solicitud.estado !== 200) {
    const mensaje = textoFallo(solicitud);
    if (mensaje) alerta(mensaje, 'Aceptar');
    return {};
  }
  const candidata = solicitud.texto.trim();
  const alcanza = /^https?:\/\//.test(candidata) && (await esElMismo(candidata));
  return { ip_kiv: alcanza ? candidata : undefined, red_local: String(alcanza) };
}

/** In another network the same private address can be any device, and the session would go to it. */
async function esElMismo(candidata: string): Promise<boolean> {
  if ((await GET_kiv_ver(candidata)) === undefined) return false;
  const version = (base: string) => GET_kiv_ver(direccion(base, 'kivmovil/kiv_ver'));
  const [una, otra] = await Promise.all([version(candidata), version(sesion.leer('ip_kiv'))]);
  return una?.startsWith('OK|') === true && una === otra;
}
