/**
 * Names what this page holds that others wait for, and gives it back when the page is left. WebKit keeps a page that was
 * left, to show it again on the way back. Asleep it would hold its locks and its files, and couldn't hear that another page
 * asks for them. A page that gave something back begins anew when it's shown again.
 */
export function alDejar(soltar: () => void): void {
  // Only Chromium has such frames, and it drops a page by itself once another one asks for what it holds. To begin the
  // page anew needs a network, which its user may have lost meanwhile.
  if ('credentialless' in HTMLIFrameElement.prototype) return;
  const dejar = () => {
    soltar();
    addEventListener('pageshow', () => location.reload());
  };
  addEventListener('pagehide', dejar, { once: true });
}
