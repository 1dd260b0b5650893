import { esChromium } from './dispositivo.ts';

/**
 * Requests that change something. Browsers send a request again by themselves when a connection that was used before
 * breaks before the answer begins, and the server does its work twice. So each of these leaves on a new connection: a
 * frame of its own shares none with the page, and what its earlier requests left open is closed first.
 */
type Traer = typeof fetch;

/** Servers and browsers close a connection that nobody has used for so long. */
const vida = 120_000;
/** A browser has six connections to a server; the request itself needs one. */
const ocupables = 5;

let marco: Promise<Traer | undefined> | undefined;

/**
 * A file that is gone. A request that is to send it ends before a byte has left, and takes an open connection along.
 * Nothing where pages may keep no files.
 */
async function archivoPerdido(): Promise<File | undefined> {
  try {
    const carpeta = await navigator.storage.getDirectory();
    const nombre = `perdido ${Math.random()}`;
    const lugar = await carpeta.getFileHandle(nombre, { create: true });
    const escritor = await lugar.createWritable();
    await escritor.write('-');
    await escritor.close();
    const archivo = await lugar.getFile();
    await carpeta.removeEntry(nombre);
    return archivo;
  } catch {
    return undefined;
  }
}

let perdido: ReturnType<typeof archivoPerdido> | undefined;

/** An open connection is closed at once. A write waits no longer for that, whatever the device or the network does. */
const cierre = 1000;

/** Takes so many connections away from the next request. */
async function cerrar(traer: Traer, servidor: string, cuantas: number, siguen: () => void): Promise<void> {
  if (!cuantas) return;
  perdido ??= archivoPerdido();
  const plazo = new Promise<undefined>((listo) => {
    setTimeout(listo, cierre);
  });
  const body = await Promise.race([perdido, plazo]);
  const ocupar = (peticion: RequestInit) =>
    traer(servidor, { ...peticion, mode: 'no-cors', cache: 'no-store' }).then(siguen, () => {});
  if (!body) {
    // Small requests keep them busy, as long as they take.
    for (let n = 0; n < cuantas; n++) ocupar({ method: 'HEAD' });
    return;
  }
  const cerradas = new Promise<void>((listo) => {
    let quedan = cuantas;
    // A browser begins a slow connection twice, and keeps the second one: there may be one more than is known.
    for (let n = 0; n <= cuantas; n++) ocupar({ method: 'POST', body }).then(() => --quedan || listo());
  });
  await Promise.race([cerradas, plazo]);
}

/** When the connections that the frame may still have to each server were used last. */
const libres = new Map<string, number[]>();

/** Of those that leave together, each would take for closed what the one before it is still closing. */
let turno = Promise.resolve();

async function abrirMarco(): Promise<Traer | undefined> {
  // A browser without such frames repeats requests as it always did.
  if (!esChromium) return undefined;
  const elemento = document.createElement('iframe');
  Object.assign(elemento, { hidden: true, credentialless: true, srcdoc: '<p>' });
  await new Promise((listo) => {
    elemento.addEventListener('load', listo, { once: true });
    document.body.append(elemento);
  });
  const ventana = elemento.contentWindow;
  return ventana ? (...peticion) => ventana.fetch(...peticion) : undefined;
}

/**
 * Sends a request on a connection that none of the page's own has used, and with `nueva` on one that no other has, so
 * that the browser doesn't repeat it. `terminada` has to run when its answer has come whole.
 */
export async function traerAparte(
  lugar: string,
  opciones: RequestInit,
  nueva: boolean,
): Promise<{ respuesta: Response; terminada(): void }> {
  marco ??= abrirMarco();
  const traer = await marco;
  if (!traer) return { respuesta: await fetch(lugar, opciones), terminada() {} };
  const servidor = new URL(lugar, document.baseURI).origin;
  const soltar = () => void libres.get(servidor)?.push(Date.now());
  const tomar = (cuantas: number) => {
    const abiertas = (libres.get(servidor) ?? []).filter((usada) => Date.now() - usada < vida);
    libres.set(servidor, abiertas);
    return abiertas.splice(-cuantas).length;
  };
  const cerrarLibres = () => cerrar(traer, servidor, tomar(ocupables), soltar);
  if (nueva) {
    turno = turno.then(cerrarLibres, cerrarLibres);
    await turno;
  }
  // One that may be repeated takes the connection that the last one left.
  else tomar(1);
  try {
    return { respuesta: await traer(lugar, opciones), terminada: soltar };
  } catch (fallo) {
    soltar();
    throw fallo;
  }
}
