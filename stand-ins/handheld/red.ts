/** Begins the addresses at which the page's own server passes requests on. The one that is meant follows. */
export const rutaRed = '/.red/';

/** Its status for a request that got no answer. If the connection broke here too, the browser would ask again. */
export const sinRespuesta = 599;

/**
 * Lets the device cut the network of this page. The app's own files lie on the device and stay within reach;
 * requests to anywhere else fail as they do without a signal, those under way included. The result tells the page
 * that the network was cut or is back.
 */
export function hacerCortable(hayRed: () => boolean): () => void {
  const haySenal = Object.getOwnPropertyDescriptor(Navigator.prototype, 'onLine')?.get;
  Object.defineProperty(navigator, 'onLine', {
    configurable: true,
    get: () => hayRed() && haySenal?.call(navigator) !== false,
  });
  const fallarSolicitudes = cortarSolicitudes(hayRed);
  const fallarFetch = cortarFetch(hayRed);

  return () => {
    fallarSolicitudes();
    fallarFetch();
    window.dispatchEvent(new Event(hayRed() ? 'online' : 'offline'));
  };
}

const vaFuera = (direccion: string | URL) => {
  const { protocol, host, pathname } = new URL(direccion, document.baseURI);
  return protocol.startsWith('http') && (host !== location.host || pathname.startsWith(rutaRed));
};

/** Leads nowhere, so the browser itself reports the failure, with all the events of a real one. */
const sinSalida = 'blob:sin-red';

function cortarSolicitudes(hayRed: () => boolean): () => void {
  const { open, send } = XMLHttpRequest.prototype;
  const deFuera = new WeakSet<XMLHttpRequest>();
  const enCurso = new Set<XMLHttpRequest>();

  function fallar(solicitud: XMLHttpRequest) {
    open.call(solicitud, 'GET', sinSalida, true);
    send.call(solicitud);
  }

  XMLHttpRequest.prototype.open = function (metodo: string, direccion: string | URL, ...resto: unknown[]) {
    if (vaFuera(direccion)) deFuera.add(this);
    else deFuera.delete(this);
    Reflect.apply(open, this, [metodo, direccion, ...resto]);
  };
  XMLHttpRequest.prototype.send = function (cuerpo) {
    if (!deFuera.has(this)) return send.call(this, cuerpo);
    if (!hayRed()) return fallar(this);
    enCurso.add(this);
    this.addEventListener('loadend', () => enCurso.delete(this), { once: true });
    send.call(this, cuerpo);
  };
  return () => {
    if (!hayRed()) for (const solicitud of enCurso) fallar(solicitud);
  };
}

function cortarFetch(hayRed: () => boolean): () => void {
  let corte = new AbortController();

  function ajustar() {
    if (hayRed()) corte = new AbortController();
    else corte.abort(new TypeError('Failed to fetch'));
  }

  function cortar(ventana: Window & typeof globalThis): void {
    const original = ventana.fetch;
    ventana.fetch = (recurso, opciones) => {
      const peticion = new ventana.Request(recurso, opciones);
      if (!vaFuera(peticion.url)) return original(peticion);
      return original(peticion, { signal: AbortSignal.any([peticion.signal, corte.signal]) });
    };
  }

  cortar(window);
  // Frames that the page makes for its requests have the same network.
  document.addEventListener(
    'load',
    ({ target }) => {
      if (target instanceof HTMLIFrameElement && target.srcdoc)
        cortar(target.contentWindow as Window & typeof globalThis);
    },
    { capture: true },
  );
  ajustar();
  return ajustar;
}
