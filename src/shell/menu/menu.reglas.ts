import { paginas } from '../../pages.ts';
import type { Edicion } from '../ediciones.ts';
import { nombreDe } from '../pagina.ts';
import { type Entrada, secciones } from './menu.entradas.ts';

export interface Ranuras {
  yek1: string;
  yek2: string;
  CRM0: string;
  CRM1: string;
}

/** One step of the visibility rules: these classes are shown, or hidden. Later steps win. */
type Paso = [accion: 'ocultar' | 'mostrar', clases: string];

/** What each edition hides and shows; the editions that aren't here show everything. */
const porEdicion: Partial<Record<Edicion['edicion'], [ocultas: string, mostradas: string]>> = {
  management: [
    'crm0 no_store2 kiosk advanced systems warehouses no_management routes yek2 crm1 labels',
    'management',
  ],
  store: ['crm0 no_store warehouses kiosk routes manufacturing no_store2 labels', 'store'],
  systems: [
    'crm0 no_store2 no_store store warehouses kiosk routes manufacturing yek2 crm1 labels',
    'systems',
  ],
  assets: [
    'crm0 no_store2 no_store store warehouses kiosk no_assets routes manufacturing yek2 crm1 labels',
    'assets',
  ],
  routes: [
    'crm0 no_store2 no_store store warehouses kiosk no_assets manufacturing no_routes labels',
    'assets routes',
  ],
  manufacturing: [
    'no_store store warehouses kiosk no_assets no_routes no_manufacturing routes labels',
    'assets manufacturing',
  ],
  crm: [
    'no_store store warehouses kiosk no_assets no_routes manufacturing no_manufacturing routes co_crm labels',
    'assets crm',
  ],
  warehouses: [
    'labels crm0 no_store2 advanced systems management warehouses_no3 warehouses_no2 warehouse_no routes',
    'warehouses',
  ],
  standard: ['management manufacturing assets advanced systems warehouses routes labels', 'standard'],
  sales: ['crm0 management manufacturing assets advanced systems warehouses routes labels', 'sales'],
  labels: ['crm0 management manufacturing assets advanced systems warehouses routes no_store2', 'labels'],
};

/**
 * The visibility rules in their order: second-server slots, edition, CRM, and the full edition's own. The company's
 * parameters say who works with the CRM, but for the edition that has nothing else: it offers what it is connected to.
 */
export function reglasVisibilidad(edicion: Edicion, { yek1, yek2, CRM0, CRM1 }: Ranuras): Paso[] {
  const pasos: Paso[] = [];
  const completa = edicion.edicion === 'full';
  const soloCRM = edicion.edicion === 'crm';
  if (completa && yek1 === 'false') pasos.push(['ocultar', 'yek1']);
  if (!edicion.segundoServidor || soloCRM) {
    if (yek2 === 'false') pasos.push(['ocultar', 'yek2']);
    if (yek1 === 'false' && yek2 === 'false') pasos.push(['ocultar', 'yek3']);
  }
  const [ocultas, mostradas] = porEdicion[edicion.edicion] ?? [];
  if (ocultas && mostradas) pasos.push(['ocultar', ocultas], ['mostrar', mostradas]);
  if (edicion.segundoServidor) {
    if (soloCRM ? yek1 === 'false' : CRM0 !== '1') pasos.push(['ocultar', 'crm0']);
    if (soloCRM ? yek2 === 'false' : CRM1 !== '1') pasos.push(['ocultar', 'crm1']);
  }
  if (completa && yek1 === 'true') pasos.push(['mostrar', 'yek1 crm0 yek2 crm1']);
  if (completa && yek2 === 'true') pasos.push(['mostrar', 'yek2']);
  if (!completa) pasos.push(['ocultar', 'full']);
  return pasos;
}

/** Pages of the second server are offered only where the edition connects to it: elsewhere they would never open. */
export const seAbre = ({ pagina }: Entrada, { segundoServidor }: Edicion): boolean =>
  !paginas[nombreDe(pagina)]?.ranura || segundoServidor === true;

/** How well an address fits the one of an entry, whose mode either begins with a word or is made of values. */
function ajuste(direccion: string, { pagina }: Entrada): number {
  const [, pedido = ''] = direccion.split('?');
  const [, suyo] = pagina.split('?');
  if (suyo === undefined) return 0;
  if (!suyo.includes('=')) return suyo === pedido.split('&')[0] ? 1 : -1;
  // The page takes the first of equal names, too.
  const pedidos = new URLSearchParams(pedido);
  const suyos = [...new URLSearchParams(suyo)];
  return 2 * suyos.filter(([clave, valor]) => pedidos.get(clave) === valor).length - suyos.length;
}

/**
 * The menu entries whose rights lead to a page: the one whose mode fits its address best, or several that fit alike, of
 * which any will do. A page that the menu doesn't know has none.
 */
export function entradasDe(direccion: string): Entrada[] {
  const nombre = nombreDe(direccion);
  const todas = secciones.flatMap(({ entradas }) => entradas);
  const { derecho } = paginas[nombre] ?? {};
  if (derecho) return todas.filter(({ codigo }) => codigo === derecho);
  const suyas = todas.filter(({ pagina }) => nombreDe(pagina) === nombre);
  const mejor = Math.max(...suyas.map((una) => ajuste(direccion, una)));
  const comun = mejor < 0 && suyas.find(({ sinModo }) => sinModo);
  return comun ? [comun] : suyas.filter((una) => ajuste(direccion, una) === mejor);
}

/** Whether the home screen lists what a second server has for the user. */
export function listaInicio(ranura: 1 | 2, edicion: Edicion, { yek1, yek2 }: Ranuras): boolean {
  if (edicion.edicion === 'standard') return false;
  return ranura === 1 ? yek1 === 'true' : edicion.ticketsEnInicio === true && yek2 !== 'false';
}

const deCRM = ['crm0', 'crm1'];

/**
 * Whether the user works with the part of the CRM that an entry belongs to. To others its page is closed as well, but for
 * what the home screen lists: from there it leads on.
 */
export function conCRM(
  { pagina, clases = '', enInicio }: Entrada,
  edicion: Edicion,
  ranuras: Ranuras,
): boolean {
  const { ranura } = paginas[nombreDe(pagina)] ?? {};
  if (enInicio && ranura && listaInicio(ranura, edicion, ranuras)) return true;
  const suyas = clases.split(' ').filter((una) => deCRM.includes(una));
  const ultima = reglasVisibilidad(edicion, ranuras)
    .filter(([, tocadas]) => tocadas.split(' ').some((una) => suyas.includes(una)))
    .at(-1);
  return ultima?.[0] !== 'ocultar';
}
