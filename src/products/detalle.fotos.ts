import type { Peticion } from '../platform/red.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { conEspera } from '../shell/espera.ts';
import { fragmento, porId } from '../shell/fragmento.ts';
import { modcache } from '../shell/list/modcache.ts';
import { leerFilas } from '../shell/peticiones.ts';
import { direccionFotos, pedirConAnillo, subirFoto } from '../shell/record/fotos.datos.ts';
import { elegirFoto } from '../shell/record/fotos.ts';
import { modporcentajes } from '../shell/record/modporcentajes.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { vacia } from '../shell/vistas.ts';
import { init } from '../shell/widgets.ts';
import { laminas } from './detalle.vistas.ts';
import { vars } from './modinv.vars.ts';

/** One of the three places that a product has for photos. */
interface Lugar {
  posicion: 1 | 2 | 3;
  /** The photo that the server has here. */
  almacenada?: string;
  /** Taken and not stored yet. */
  nueva?: string;
}

const lugaresVacios = (): Lugar[] => ([1, 2, 3] as const).map((posicion) => ({ posicion }));

let lugares = lugaresVacios();
let lectura: Peticion | undefined;

export const esAlmacen = (): boolean => vars.tipo_html === 'ALMACEN';

/** Whether photos can be taken here: on the page for it, and everywhere in the edition of the warehouses. */
const conMantenimiento = () => esAlmacen() || edicionActual().edicion === 'warehouses';

export const hayNuevas = (): boolean => lugares.some(({ nueva }) => nueva);

/** The camera where photos may be taken, and the button to store them once there is one to store. */
function mostrarControles(): void {
  const soloConsulta = ['modprepdetal', 'modconteodetal'].includes(vars.detalles_div);
  const visibles = { almacen_camara: conMantenimiento(), almacen_save: hayNuevas() };
  for (const [id, visible] of Object.entries(visibles))
    porId(id)?.toggleAttribute('hidden', soloConsulta || !visible);
}

/** Loads the photos of the product in the detail. Photos of the one before that weren't stored are gone. */
export async function cargarFotos(): Promise<void> {
  detenerFotos();
  lugares = lugaresVacios();
  mostrarControles();
  const propia = pedirConAnillo(
    direccionFotos({ referencia: referenciaDe(vars.id_prod), categoria: 'I' }),
    'modinv_d_img',
  );
  lectura = propia;
  // Here photos are what the user came for, so he sees at once that they are on their way.
  if (conMantenimiento()) modporcentajes.fn.porcentaje(0, 'modinv_d_img');
  const { fin, texto } = await propia.desenlace;
  const caja = porId('modinv_d_img');
  if (lectura !== propia || !caja) return;
  lectura = undefined;
  if (fin === 'detenida') return caja.replaceChildren();
  if (fin !== 'respuesta' && !hayNuevas())
    return caja.replaceChildren(fragmento(vacia('No se pudieron cargar las fotos.')));
  const filas = leerFilas<{ c1: string; c2: number }>(texto);
  for (const lugar of lugares) lugar.almacenada = filas?.find(({ c2 }) => Number(c2) === lugar.posicion)?.c1;
  dibujarFotos(caja);
}

function dibujarFotos(caja: HTMLElement): void {
  const visibles = lugares
    .map(({ posicion, almacenada, nueva }) => ({ posicion, foto: nueva ?? almacenada }))
    .filter(({ foto }) => foto || conMantenimiento());
  caja.replaceChildren(...(visibles.length ? [fragmento(laminas(visibles))] : []));
  caja.previousElementSibling?.toggleAttribute('hidden', !visibles.length);
  verFoto(vars.tabs_select);
}

/** Turns to one of the photos, which the next picture taken is for. */
export function verFoto(lamina: number): void {
  vars.tabs_select = lamina;
  init.slider(lamina, vars);
}

/** Stops photos that are still on their way. */
export const detenerFotos = (): void => lectura?.detener();

/** Lets the user take or choose a photo for the place on show. It is stored with `save_imagen`. */
export async function camara_almacen(): Promise<void> {
  const lugar = lugares[vars.tabs_select];
  const foto = await elegirFoto({ galeria: [500, 400] });
  if (!foto || !lugar || !lugares.includes(lugar)) return;
  lugar.nueva = foto;
  const caja = porId('modinv_d_img');
  // While the stored photos are on their way, it is drawn together with them.
  if (caja && !lectura) dibujarFotos(caja);
  mostrarControles();
}

let guardando = false;

/** Stores the new photos. True when there were some and the server has them all; the others can be sent again. */
export async function guardarFotos(): Promise<boolean> {
  const nuevas = lugares.filter(({ nueva }) => nueva);
  if (guardando || !nuevas.length) return false;
  guardando = true;
  const guardadas = await conEspera(() => Promise.all(nuevas.map(guardar)));
  guardando = false;
  mostrarControles();
  return guardadas.every(Boolean);
}

async function guardar(lugar: Lugar): Promise<boolean> {
  const { posicion, almacenada, nueva = '' } = lugar;
  const donde = { referencia: referenciaDe(vars.id_prod), categoria: 'I', posicion } as const;
  const guardada = await subirFoto(donde, 64000, nueva, Boolean(almacenada));
  if (!guardada) return false;
  Object.assign(lugar, { almacenada: nueva, nueva: undefined });
  modcache.olvidar(vars.id_prod, 'I');
  return true;
}

/** Forgets the photos that weren't stored. */
export function resetear(): void {
  lugares = lugaresVacios();
  mostrarControles();
}
