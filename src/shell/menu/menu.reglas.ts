import { paginas } from '../../pages.ts';
import type { Edicion } from '../ediciones.ts';
import { existePagina, nombreDe } from '../pagina.ts';
import { type Entrada, secciones } from './menu.entradas.ts';

interface Ranuras {
  yek1: string;
  yek2: string;
  CRM0: string;
  CRM1: string;
}

/** One step of the visibility rules: these classes are shown, or hidden. Later steps win. */
export type Paso = [accion: 'ocultar' | 'mostrar', clases: string];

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

/** The visibility rules in their order: second-server slots, edition, CRM parameters, and the full edition's own. */
export function reglasVisibilidad(edicion: Edicion, { yek1, yek2, CRM0, CRM1 }: Ranuras): Paso[] {
  const pasos: Paso[] = [];
  const completa = edicion.edicion === 'full';
  if (completa && yek1 === 'false') pasos.push(['ocultar', 'yek1']);
  if (!edicion.segundoServidor) {
    if (yek2 === 'false') pasos.push(['ocultar', 'yek2']);
    if (yek1 === 'false' && yek2 === 'false') pasos.push(['ocultar', 'yek3']);
  }
  const [ocultas, mostradas] = porEdicion[edicion.edicion] ?? [];
  if (ocultas && mostradas) pasos.push(['ocultar', ocultas], ['mostrar', mostradas]);
  if (edicion.segundoServidor) {
    pasos.push([CRM0 === '1' ? 'mostrar' : 'ocultar', 'crm0']);
    pasos.push([CRM1 === '1' ? 'mostrar' : 'ocultar', 'crm1']);
  }
  if (completa && yek1 === 'true') pasos.push(['mostrar', 'yek1 crm0 yek2 crm1']);
  if (completa && yek2 === 'true') pasos.push(['mostrar', 'yek2']);
  if (!completa) pasos.push(['ocultar', 'full']);
  return pasos;
}

/** Pages of the second server are offered only where the edition connects to it: elsewhere they would never open. */
export const seAbre = ({ pagina, necesita = pagina }: Entrada, { segundoServidor }: Edicion): boolean =>
  existePagina(pagina) &&
  existePagina(necesita) &&
  (!paginas[nombreDe(pagina)]?.ranura || segundoServidor === true);

/**
 * The rights that lead to a page: the one of the menu entry whose mode fits its address best, or those of several that
 * fit alike, of which any will do. A page that no entry leads to has none.
 */
export function derechosDe(direccion: string): string[] {
  const modo = (pagina: string) => [...new URLSearchParams(pagina.split('?')[1])];
  const pedidos = new Map(modo(direccion));
  const aciertos = secciones
    .flatMap(({ entradas }) => entradas)
    .filter(({ pagina }) => nombreDe(pagina) === nombreDe(direccion))
    .map(({ pagina, codigo }) => {
      const suyos = modo(pagina);
      const iguales = suyos.filter(([clave, valor]) => pedidos.get(clave) === valor).length;
      return { codigo, ajuste: 2 * iguales - suyos.length };
    });
  const mejor = Math.max(...aciertos.map(({ ajuste }) => ajuste));
  return aciertos.filter(({ ajuste }) => ajuste === mejor).map(({ codigo }) => codigo);
}
