import { esChromium } from './dispositivo.ts';

/**
 * Names what this page holds that others wait for, and gives it back when the page is left. Browsers keep a page, to show it
 * again on the way back: asleep it would hold its locks and its files, and couldn't hear that another page asks for them. A
 * page that gave something back begins anew when it's shown again.
 */
export function alDejar(soltar: () => void): void {
  // Chromium drops such a page by itself once another one asks for what it holds. To begin it anew needs a network, which
  // its user may have lost meanwhile.
  if (esChromium) return;
  const dejar = () => {
    soltar();
    addEventListener('pageshow', () => location.reload());
  };
  addEventListener('pagehide', dejar, { once: true });
}

/** WebKit empties fields without autocompletion when it shows a page again, though the form still has what was in them. */
export function conservarCampos(): void {
  if (esChromium) return;
  addEventListener('pagehide', () => {
    const campos = document.querySelectorAll('[autocomplete="off"]');
    for (const campo of campos) campo.setAttribute('autocomplete', 'on');
    const volver = () => {
      for (const campo of campos) campo.setAttribute('autocomplete', 'off');
    };
    addEventListener('pageshow', volver, { once: true });
  });
}
