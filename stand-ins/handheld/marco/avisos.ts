import type { DatosAviso } from '../../../src/platform/puente.ts';
import { aparato, llegaAviso, marco } from './marco.ts';

/** The session whose messages are looked after, and the number of its last one. */
let sesion = '';
let ultimo = 0;

/** Brings the chat messages that other users send, as the platform's own service does with push messages. */
export function recogerAvisos(): void {
  setInterval(async () => {
    const servidor = localStorage.getItem('ip_kiv');
    const actual = localStorage.getItem('sesion_kiv') ?? '';
    const { red, permisos } = aparato.estado;
    if (!servidor || !actual || !red || !permisos.avisos) return;
    const nueva = actual !== sesion;
    const valores = new URLSearchParams({ vSesion: actual, desde: nueva ? '0' : String(ultimo) });
    const respuesta = await fetch(`${servidor}/kivmovil/avisos?${valores}`).catch(() => undefined);
    const mensajes: { numero: number; id_kiv: string }[] = (await respuesta?.json().catch(() => [])) ?? [];
    if (!respuesta?.ok || mensajes.some(({ numero }) => !numero)) return;
    sesion = actual;
    ultimo = mensajes.at(-1)?.numero ?? (nueva ? 0 : ultimo);
    // What was there before the login is no news.
    if (!nueva) for (const { id_kiv } of mensajes) avisar({ id_kiv });
  }, 1500);
}

/** Whoever has the messages open sees them come, and no notice covers them. */
function avisar(datos: DatosAviso): void {
  const enMensajes = marco.app.contentWindow?.location.pathname.endsWith('/mensajes.html');
  if (enMensajes && aparato.estado.delante) aparato.avisar({ esAviso: false, datos }).catch(() => {});
  else llegaAviso(datos);
}
