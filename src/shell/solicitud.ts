import { codificar, type Desenlace, type Opciones, type Peticion, pedir } from '../platform/red.ts';
import { sinSesion, sinSesionYek } from './caducidad.ts';
import { sesion } from './sesion.ts';

/** Each group of its services calls the session otherwise. */
const enDireccion = /([?&](?:vSesion|v_sesion|ss)=)([^&]*)/;

type Cuerpo = Opciones['cuerpo'];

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
  // What failed may go well when the user tries again.
  if (!nueva) relevos.delete(vieja);
  return nueva && relevos.has(nueva) ? relevar(nueva) : nueva;
}

function conOtra(cuerpo: Cuerpo, nueva: string): Cuerpo {
  if (enFormulario(cuerpo) !== undefined) (cuerpo as FormData).set('v_sesion', nueva);
  return cuerpo;
}

async function olvidada({ texto, archivo }: Desenlace & { archivo?: Blob }): Promise<boolean> {
  return (archivo?.size === sinSesion.length ? await archivo.text() : texto) === sinSesion;
}

/**
 * Sends a request to either server. A second one that forgot its session, as after a restart, is logged in to again and
 * asked once more: it did nothing the first time. If that fails its answer is `sinSesionYek`.
 */
export function pedirConSesion(lugar: string, opciones: Opciones = {}): Peticion {
  const vieja = sesionYek(lugar, opciones.cuerpo);
  let peticion = pedir(lugar, opciones);
  if (!vieja) return peticion;
  let detenida = false;
  const preguntar = async (): Promise<Desenlace> => {
    const primera = await peticion.desenlace;
    if (!(await olvidada(primera))) return primera;
    const nueva = await relevar(vieja);
    if (nueva) {
      peticion = pedir(
        lugar.replace(enDireccion, (_, clave) => clave + codificar(nueva)),
        {
          ...opciones,
          cuerpo: conOtra(opciones.cuerpo, nueva),
        },
      );
      if (detenida) peticion.detener();
      const segunda = await peticion.desenlace;
      if (!(await olvidada(segunda))) return segunda;
    }
    return { fin: 'respuesta', estado: 200, texto: sinSesionYek, archivo: new Blob([sinSesionYek]) };
  };
  return {
    desenlace: preguntar(),
    detener() {
      detenida = true;
      peticion.detener();
    },
  };
}
