import { pedir } from '../platform/red.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { servicioKiv, textoFallo } from '../shell/peticiones.ts';
import { direccionLocal, version } from '../shell/redlocal.ts';
import { sesion, type ValoresSesion } from '../shell/sesion.ts';

/**
 * The server's address on the company's own network, when it has one that this device reaches. The public one does as
 * well, so nobody waits long for it, or hears that it didn't come in time.
 */
export async function redLocal(): Promise<ValoresSesion> {
  const solicitud = await pedir(servicioKiv('Geg_IP_Local'), { limite: 4000 }).desenlace;
  if (solicitud.estado !== 200) {
    const mensaje = solicitud.fin === 'tiempo agotado' ? undefined : textoFallo(solicitud);
    if (mensaje) alerta(mensaje, 'Aceptar');
    return {};
  }
  const candidata = solicitud.texto.trim();
  // What has left encrypted so far doesn't go on in clear text.
  const admitida = sesion.leer('ip_kiv').startsWith('https:') ? /^https:\/\// : /^https?:\/\//;
  const alcanza = admitida.test(candidata) && (await esElMismo(candidata));
  return { ip_kiv: alcanza ? candidata : undefined, red_local: String(alcanza) };
}

/**
 * In another network the same private address can be any device, also another company's server. The session is shown only
 * to one that could be its own, and that one has to know it.
 */
async function esElMismo(candidata: string): Promise<boolean> {
  const [una, otra] = await Promise.all([version(candidata), version(sesion.leer('ip_kiv'))]);
  return una !== undefined && una === otra && (await direccionLocal(candidata)) === candidata;
}
