import { cerrar_modal } from '../assistant/modal.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { edicionActual } from '../ediciones.ts';
import { porId } from '../fragmento.ts';
import { irA, nombreDe } from '../pagina.ts';
import { sesion } from '../sesion.ts';
import type { Entrada } from './menu.entradas.ts';
import { conCRM, entradasDe, type Ranuras } from './menu.reglas.ts';

let leida: { texto: string; lista?: Record<string, unknown> } = { texto: '', lista: {} };

/** The user's rights, 1 or 0 for each access code. Nothing when the list is damaged. */
function listaAccesos(): Record<string, unknown> | undefined {
  const texto = sesion.leer('lista_accesos');
  if (texto !== leida.texto) {
    leida = { texto };
    try {
      leida.lista = JSON.parse(texto || '{}') ?? {};
    } catch (error) {
      console.warn('accesos:', error);
    }
  }
  return leida.lista;
}

/** What the visibility of menu entries depends on, besides the edition. */
export const ranurasDeSesion = (): Ranuras => ({
  yek1: sesion.leer('yek1'),
  yek2: sesion.leer('yek2'),
  CRM0: sesion.leer('CRM0'),
  CRM1: sesion.leer('CRM1'),
});

const esNegado = (valor: unknown) => valor === false || String(valor) === '0';

/** Rights to see where others are. */
export const deUbicacion = ['GeoUbAc', 'GeoRutas'];

/**
 * Whether the user has a right. Those that the list doesn't name are everybody's, but where others are only those may see
 * who were given the right, in the editions that offer it.
 */
export function puede(codigo: string): boolean {
  const lista = listaAccesos();
  if (deUbicacion.includes(codigo))
    return edicionActual().entradasUbicacion === true && Number(lista?.[codigo]) === 1;
  return lista !== undefined && !esNegado(lista[codigo]);
}

export function avisarSinAcceso(): Promise<void> {
  cerrar_modal();
  return alerta('Usted no tiene acceso a esta función.\nConsulte con el administrador del sistema.');
}

const abierta = (entrada: Entrada) =>
  puede(entrada.codigo) && conCRM(entrada, edicionActual(), ranurasDeSesion());

/** Whether the user may open a page. The home page is everybody's: it's where a closed page leads. */
export function permitida(direccion: string): boolean {
  const entradas = entradasDe(direccion);
  return nombreDe(direccion) === 'inicio' || !entradas.length || entradas.some(abierta);
}

interface Salida {
  preguntar(): Promise<boolean>;
  retroceder?: (() => boolean) | undefined;
}

const salidas = new Set<Salida>();

/**
 * Names what asks the user before unsaved work goes with the page, beside what others ask. `retroceder` is a step that the
 * device's way back takes first; true when there was one to take. The result ends it, for work that is over before.
 */
export function alSalir(preguntar: Salida['preguntar'], retroceder?: Salida['retroceder']): () => void {
  const una = { preguntar, retroceder };
  salidas.add(una);
  return () => void salidas.delete(una);
}

/** Whether the page may be left: there is nothing to lose, or the user said so. */
export async function puedeSalir(): Promise<boolean> {
  for (const { preguntar } of salidas) if (!(await preguntar())) return false;
  return true;
}

/** Where the device's way back leads on a page that has work to lose; elsewhere the device knows by itself. */
export const volverPreguntando = (): (() => Promise<void>) | undefined =>
  salidas.size
    ? async () => {
        if ([...salidas].some(({ retroceder }) => retroceder?.())) return;
        if (await puedeSalir()) history.back();
      }
    : undefined;

/**
 * Opens a page of the menu under its access code, which the next page's usage log reports. A page that the user
 * may not open stays closed whoever asks for it: its entry, another screen or the assistant.
 */
export async function link(pagina: string, codigo?: string): Promise<void> {
  if (!permitida(pagina) || (codigo && !puede(codigo))) return avisarSinAcceso();
  if (!(await puedeSalir())) return;
  sesion.escribir('acceso', codigo ?? entradasDe(pagina).find(abierta)?.codigo ?? '');
  irA(pagina);
}

/** Marks what the user may not open. Once run, a denied element stays denied until the page is left. */
export function accesos(): void {
  const lista = listaAccesos() ?? {};
  const ocultar = sesion.leer('ocultar_menus') === 'true';
  for (const [codigo, valor] of Object.entries(lista)) {
    const entrada = esNegado(valor) && porId(codigo);
    if (!entrada) continue;
    entrada.dataset.negado = '';
    entrada.querySelector('a')?.setAttribute('aria-description', 'Sin acceso');
    if (ocultar && codigo !== 'COConAct' && codigo !== 'GAFConAct') entrada.hidden = true;
  }
}

document.addEventListener(
  'click',
  (toque) => {
    if (!(toque.target as Element).closest('[data-negado]')) return;
    toque.preventDefault();
    toque.stopImmediatePropagation();
    avisarSinAcceso();
  },
  { capture: true },
);
