import { direccion } from '../platform/red.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { cambiarServidor, type Servidor } from '../shell/servidores.ts';
import { versionMayor } from './login.reglas.ts';
import { GET_kiv_ver } from './peticiones.ts';

/** What is known of a server since the page began. */
export interface Comprobacion {
  /** It is being asked at this moment. */
  enCurso: boolean;
  /** What it answered the last time; missing before the first. */
  resultado?: 'en linea' | 'anticuado' | 'fuera';
  /** It was found on line, and not off line since: users may enter. */
  abierta: boolean;
}

const comprobaciones = new Map<string, Comprobacion>();

export const comprobacion = (serial = ''): Comprobacion =>
  comprobaciones.get(serial) ?? { enCurso: true, abierta: false };

/** Asks a server for its version. The newest question decides, however late an older one ends. */
export async function check({ serial, ip_kiv, KIV_comp }: Servidor, alSaber: () => void): Promise<void> {
  const esta: Comprobacion = { ...comprobacion(serial), enCurso: true };
  comprobaciones.set(serial, esta);
  // The labels edition logs in elsewhere.
  const etiquetas = esEtiquetas();
  const texto = etiquetas ? 'OK|' : await GET_kiv_ver(direccion(ip_kiv, 'kivmovil/kiv_ver'));
  if (comprobaciones.get(serial) !== esta) return;
  const version = texto === undefined ? undefined : versionMayor(texto);
  esta.enCurso = false;
  esta.resultado = texto === undefined ? 'fuera' : version === undefined ? 'anticuado' : 'en linea';
  if (esta.resultado !== 'anticuado') esta.abierta = esta.resultado === 'en linea';
  if (!etiquetas && version !== undefined && version !== KIV_comp)
    cambiarServidor(serial, { KIV_comp: version });
  alSaber();
}
