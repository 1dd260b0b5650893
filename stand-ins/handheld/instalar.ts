import { Aparato, type Opciones, type Pagina } from './aparato.ts';
import { crearPuente } from './puente.ts';
import { hacerCortable } from './red.ts';

/** A server that the device already knows when the app is opened for the first time. */
export interface ServidorConocido {
  nombre_server: string;
  serial: string;
  ip_kiv: string;
}

const deFabrica: Opciones = {
  edicion: 'full',
  plataforma: 'Android',
  forma: 'telefono',
  uuid: '7d0f2c5e-51a4-4f0b-9c39-2b6a1e84d7c1',
  version: '1.0.0',
  conRed: false,
};

/**
 * Puts the device on the page, before the page's own code. Inside the frame every page finds the frame's device;
 * without a frame each page has one that goes on where the last page's stopped.
 */
export function instalar(opciones: Partial<Opciones> = {}, servidor?: ServidorConocido): void {
  // An empty page or a shown document has no storage and is no page of the app.
  if (!location.protocol.startsWith('http')) return;
  const enMarco = window.parent !== window && window.parent.aparato;
  const aparato = enMarco || new Aparato({ ...deFabrica, ...opciones });
  window.aparato = aparato;
  if (servidor) presentar(servidor, aparato.opciones.version);

  const cambioDeRed = hacerCortable(() => aparato.estado.red);
  aparato.addEventListener('red', cambioDeRed);
  aparato.ubicacion.enviar();

  const pagina: Pagina = { eventos: new EventTarget(), volver };
  aparato.pagina = pagina;
  aparato.camara = undefined;
  aparato.escucha = undefined;
  window.puente = crearPuente(aparato, pagina);
  aparato.avisarCambio();

  // A device of the page's own goes with it.
  if (!enMarco) return;
  window.addEventListener('pagehide', () => {
    aparato.removeEventListener('red', cambioDeRed);
    if (aparato.pagina === pagina) aparato.pagina = undefined;
  });
}

function volver(): boolean {
  const { canGoBack } = window.navigation;
  if (canGoBack) window.navigation.back();
  return canGoBack;
}

/**
 * Makes a new app one that was used before: it knows the server and has shown what this version can do. Later the
 * list belongs to the user, and only the address is kept right.
 */
function presentar(servidor: ServidorConocido, version: string) {
  const guardados = localStorage.getItem('servidores');
  if (guardados === null) {
    localStorage.setItem('version_app', version);
    return localStorage.setItem('servidores', JSON.stringify([servidor]));
  }
  try {
    const lista: ServidorConocido[] = JSON.parse(guardados);
    const conocido = lista.find(({ serial }) => serial === servidor.serial);
    if (!conocido || conocido.ip_kiv === servidor.ip_kiv) return;
    conocido.ip_kiv = servidor.ip_kiv;
    localStorage.setItem('servidores', JSON.stringify(lista));
  } catch {
    // A damaged list is for the app to find.
  }
}
