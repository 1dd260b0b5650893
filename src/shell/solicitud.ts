import { codificar, type Desenlace, type Opciones, type Peticion, pedir } from '../platform/red.ts';
import { sinSesion, sinSesionYek } from './caducidad.ts';
import { direccionPublica, salirDeRedLocal, version } from './redlocal.ts';
import { sesion } from './sesion.ts';

type Cuerpo = Opciones['cuerpo'];
type Enviar = (lugar: string, cuerpo?: Cuerpo) => Promise<Desenlace>;
/** What to do when a request comes back without what was asked for. The result is the outcome that counts. */
type Remedio = (primera: Desenlace, enviar: Enviar) => Promise<Desenlace>;

/** Whether a server knows the session no longer. */
const olvidada = async ({ archivo, texto }: Desenlace): Promise<boolean> =>
  (archivo?.size === sinSesion.length ? await archivo.text() : texto) === sinSesion;

/** What a second server refuses begins so: some say in words of their own that they forgot the session. */
const negativa = '[{"ERR"';

const negada = async ({ archivo, texto }: Desenlace): Promise<boolean> =>
  ((await archivo?.slice(0, negativa.length).text()) ?? texto).startsWith(negativa);

/** Each group of the second server's services calls the session otherwise. */
const enDireccion = /([?&](?:vSesion|v_sesion|ss)=)([^&]*)/;

const enFormulario = (cuerpo: Cuerpo) =>
  typeof cuerpo === 'object' && cuerpo.has('v_sesion') ? String(cuerpo.get('v_sesion')) : undefined;

/** New sessions by the ones that they replace: what was asked for at the same time needs one login. */
const relevos = new Map<string, Promise<string | undefined>>();

/** The session of a second server that a request bears; nothing for those of the KIV3 server, which may be both. */
function sesionYek(lugar: string, cuerpo: Cuerpo): string | undefined {
  const escrita = enDireccion.exec(lugar)?.[2];
  // A change that was written down before the last login still bears the session from before.
  const conocidas = [sesion.leer('sesion_yek1'), sesion.leer('sesion_yek2'), ...relevos.keys()];
  const suya = conocidas.find(
    (clave) => clave && (enFormulario(cuerpo) === clave || escrita === codificar(clave)),
  );
  return suya === sesion.leer('sesion_kiv') ? undefined : suya;
}

async function relevar(vieja: string): Promise<string | undefined> {
  const enCurso =
    relevos.get(vieja) ??
    import('./yek.ingreso.ts').then(({ reingresar }) => reingresar(vieja)).catch(() => undefined);
  relevos.set(vieja, enCurso);
  const nueva = await enCurso;
  // What failed may go well when the user tries again, and a server may give the same one each time.
  if (!nueva || nueva === vieja) relevos.delete(vieja);
  return nueva && relevos.has(nueva) ? relevar(nueva) : nueva;
}

function conOtra(cuerpo: Cuerpo, nueva: string): Cuerpo {
  if (enFormulario(cuerpo) !== undefined) (cuerpo as FormData).set('v_sesion', nueva);
  return cuerpo;
}

const respuesta = (texto: string): Desenlace => ({
  fin: 'respuesta',
  estado: 200,
  texto,
  archivo: new Blob([texto]),
});

/** A second server that forgot its session, as after a restart, did nothing yet. */
const otraSesion =
  (vieja: string, lugar: string, { cuerpo, escribe }: Opciones): Remedio =>
  async (primera, enviar) => {
    const sinDuda = await olvidada(primera);
    // What counts twice is sent again only where nothing was done for sure.
    if (!sinDuda && (escribe === 'una vez' || !(await negada(primera)))) return primera;
    const nueva = await relevar(vieja);
    if (nueva) {
      const otra = lugar.replace(enDireccion, (_, clave) => clave + codificar(nueva));
      const segunda = await enviar(otra, conOtra(cuerpo, nueva));
      if (!(await olvidada(segunda))) return segunda;
    }
    return sinDuda ? respuesta(sinSesionYek) : primera;
  };

/** Whether what answers at an address is no KIV3 server at all: a router has pages for whatever it is asked. */
const esDeOtro = async (local: string, { fin, estado, texto }: Desenlace): Promise<boolean> =>
  fin === 'respuesta' && (estado !== 200 || /^\s*</.test(texto)) && !(await version(local));

/** A device that left the company reaches nothing at the server's private address, or something else. */
const otraDireccion =
  (local: string, lugar: string, { cuerpo, escribe }: Opciones): Remedio =>
  async (primera, enviar) => {
    const ajena = await olvidada(primera);
    const muda = primera.fin === 'sin conexión' || primera.fin === 'tiempo agotado';
    if (!ajena && !muda && !(await esDeOtro(local, primera))) return primera;
    const publica = await salirDeRedLocal();
    // A change that got no answer may have been done.
    if (!publica || (escribe && !ajena)) return primera;
    return enviar(publica + lugar.slice(local.length), cuerpo);
  };

function remedioDe(lugar: string, opciones: Opciones): Remedio | undefined {
  const suya = sesionYek(lugar, opciones.cuerpo);
  if (suya) return otraSesion(suya, lugar, opciones);
  const local = sesion.leer('ip_kiv').replace(/\/+$/, '');
  if (sesion.leer('red_local') !== 'true' || !lugar.startsWith(`${local}/`)) return undefined;
  return local === direccionPublica() ? undefined : otraDireccion(local, lugar, opciones);
}

/**
 * Sends a request to the KIV3 server or a second one, and once more where the way there or the session is another one by
 * now. A second server that doesn't let the user in again answers `sinSesionYek`.
 */
export function pedirConSesion(lugar: string, opciones: Opciones = {}): Peticion {
  // Another window has logged out, and the server's address went with the session.
  if (!sesion.tiene('sesion_kiv')) return { desenlace: Promise.resolve(respuesta(sinSesion)), detener() {} };
  const remedio = remedioDe(lugar, opciones);
  let peticion = pedir(lugar, opciones);
  if (!remedio) return peticion;
  let detenida = false;
  const enviar: Enviar = (otro, cuerpo) => {
    peticion = pedir(otro, { ...opciones, cuerpo });
    if (detenida) peticion.detener();
    return peticion.desenlace;
  };
  return {
    desenlace: peticion.desenlace.then((primera) => remedio(primera, enviar)),
    detener() {
      detenida = true;
      peticion.detener();
    },
  };
}
