import { alerta, alertDismissed } from '../dialogs/dialogos.ts';
import { edicionActual } from '../ediciones.ts';
import { porId } from '../fragmento.ts';
import { existePagina, irA, nombreDe } from '../pagina.ts';
import { sesion } from '../sesion.ts';
import { uxa } from '../uxa.ts';
import { secciones } from './menu.entradas.ts';

/** The user's rights: 1 or 0 for each access code. Without a list no rule applies. */
export function listaAccesos(): Record<string, number> {
  try {
    return JSON.parse(sesion.leer('lista_accesos') || '{}') ?? {};
  } catch {
    return {};
  }
}

const negado = (codigo: string) => Number(listaAccesos()[codigo] ?? 1) === 0;

export function avisarSinAcceso(): Promise<void> {
  uxa.cerrar_modal();
  return alerta('Usted no tiene acceso a esta función.\nConsulte con el administrador del sistema.').then(
    alertDismissed,
  );
}

/** The menu entries that lead to an address: the one with its very mode, else all of its page. */
function entradasDe(pagina: string) {
  const entradas = secciones.flatMap((seccion) => seccion.entradas);
  const exacta = entradas.find((entrada) => entrada.pagina === pagina);
  return exacta ? [exacta] : entradas.filter((entrada) => nombreDe(entrada.pagina) === nombreDe(pagina));
}

let pregunta = async (): Promise<boolean> => true;

/** Names what asks the user before unsaved work goes with the page. */
export function alSalir(operacion: () => Promise<boolean>): void {
  pregunta = operacion;
}

/** Whether the page may be left: there is nothing to lose, or the user said so. */
export const puedeSalir = (): Promise<boolean> => pregunta();

/**
 * Opens a page of the menu under its access code, which the next page's usage log reports. A page that the user
 * may not open stays closed whoever asks for it: its entry, another screen or the assistant.
 */
export async function link(pagina: string, codigo?: string): Promise<void> {
  const codigos = codigo ? [codigo] : entradasDe(pagina).map((entrada) => entrada.codigo);
  if (codigos.length && codigos.every(negado)) {
    avisarSinAcceso();
    return;
  }
  if (!existePagina(pagina) || !(await puedeSalir())) return;
  sesion.escribir('acceso', codigos.find((uno) => !negado(uno)) ?? '');
  irA(pagina);
}

/** Whether the user may open a page; one that no entry leads to is open to everybody. */
export function permitida(pagina: string): boolean {
  const entradas = entradasDe(pagina);
  return !entradas.length || !entradas.every(({ codigo }) => negado(codigo));
}

/** Once run, a denied element stays denied until the page is left. */
export function accesos(): void {
  const lista = listaAccesos();
  const ocultar = sesion.leer('ocultar_menus') === 'true';
  for (const codigo of Object.keys(lista).filter(negado)) {
    const entrada = porId(codigo);
    if (!entrada) continue;
    entrada.dataset.negado = '';
    if (ocultar && codigo !== 'COConAct' && codigo !== 'GAFConAct') entrada.hidden = true;
  }
  if (edicionActual().entradasUbicacion)
    for (const codigo of ['GeoUbAc', 'GeoRutas'])
      if (Number(lista[codigo]) === 1)
        for (const id of ['menu_geo', codigo]) porId(id)?.removeAttribute('hidden');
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
