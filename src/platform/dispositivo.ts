import { puente } from './puente.ts';

/** True in a phone container, false in a desktop browser. */
export const enDispositivo = puente !== undefined;

/** Names the device to a server; a desktop browser has no name. */
export const nombreDispositivo = puente?.dispositivo.uuid || 'web';

export const esIOS = puente?.dispositivo.plataforma === 'iOS';

/** No other browser has frames that share nothing with their page. */
export const esChromium = 'credentialless' in (globalThis.HTMLIFrameElement?.prototype ?? {});

/** Settles when the document is there and the device answers; a desktop browser is ready with its document. */
export const dispositivoListo: Promise<void> = new Promise<void>((listo) => {
  // Rules are tested without a browser, where nothing is ever ready.
  if (typeof document === 'undefined') return;
  if (document.readyState === 'complete') listo();
  else document.addEventListener('DOMContentLoaded', () => setTimeout(listo));
}).then(() => puente?.listo);

/** Listens to an event of the device: the app comes back to the front, or a hardware button is pressed. */
export function alEvento(nombre: 'reanudar' | 'menu' | 'atras', oyente: (evento: Event) => void): void {
  if (puente) puente.eventos.addEventListener(nombre, oyente);
  else if (nombre === 'reanudar')
    document.addEventListener(
      'visibilitychange',
      (cambio) => document.visibilityState === 'visible' && oyente(cambio),
    );
}

/** Listens to the codes read by the handheld's own scanner, which may end them with Enter. */
export function alLeerCodigo(oyente: (codigo: string) => void): void {
  puente?.eventos.addEventListener('lectura', (evento) =>
    oyente((evento as CustomEvent<string>).detail.trim()),
  );
}
