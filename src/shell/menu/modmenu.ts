import { olvidarClave } from '../../platform/credenciales.ts';
import { salirDeSesion } from '../cierre.ts';
import { edicionActual, esEtiquetas } from '../ediciones.ts';
import { conEspera } from '../espera.ts';
import { porId } from '../fragmento.ts';
import { appendHTML, irA } from '../pagina.ts';
import { sesion } from '../sesion.ts';
import { traer } from '../traer.ts';
import { accesos, puedeSalir, ranurasDeSesion } from './accesos.ts';
import { mensajes, ofrecerEnvio } from './mensajes.ts';
import { reglasVisibilidad } from './menu.reglas.ts';

/** Brings the menu that didn't come, and opens it. */
let reintentar: (() => Promise<void>) | undefined;

/**
 * Builds the side menu with the numbered section marked and open. It returns at once and the menu follows, so a
 * screen finds no element of the menu right after the call.
 */
async function iniciar(seccion: number): Promise<void> {
  reintentar = undefined;
  const vistas = await traer(() => import('./modmenu.vistas.ts'), { velo: false });
  if (!vistas) {
    reintentar = () => iniciar(seccion).then(menu);
    return;
  }
  const edicion = edicionActual();
  const usuario = {
    foto: sesion.leer('foto_kiv'),
    nombre: sesion.leer('nombres_kiv'),
    cargo: sesion.leer('funcion_kiv'),
    redLocal: sesion.leer('red_local') === 'true',
    segundaMarca: edicion.segundaMarca === true,
  };
  appendHTML(
    document.body,
    vistas.vistaMenu(usuario, menu, async () => {
      if (await puedeSalir()) salir();
    }),
  );
  const cssmenu = porId('cssmenu') as HTMLElement;
  const actual = cssmenu.children[seccion - 1];
  actual?.querySelector('a')?.classList.add('actual');
  for (const entrada of cssmenu.querySelectorAll('.active')) entrada.classList.add('open');
  decirAbiertas(cssmenu);
  cssmenu.addEventListener('click', plegar);
  document.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape' && menuAbierto() && !document.querySelector('dialog[open]')) menu();
  });
  aplicarVisibilidad();
  actual?.querySelector<HTMLElement>('[aria-expanded="false"]')?.click();
  accesos();
  ofrecerEnvio();
  mensajes();
}

/** Opens or closes a section; only one is open. */
function plegar(toque: Event): void {
  const enlace = (toque.target as Element).closest('.has-sub > a');
  if (!enlace) return;
  toque.preventDefault();
  const entrada = enlace.parentElement as HTMLElement;
  const abrir = !entrada.classList.contains('open');
  for (const hermana of entrada.parentElement?.children ?? []) hermana.classList.remove('open');
  entrada.classList.toggle('open', abrir);
  const cssmenu = porId('cssmenu') as HTMLElement;
  decirAbiertas(cssmenu);
  // One section unfolds while another one folds.
  const movidas = cssmenu.getAnimations({ subtree: true }).map(({ finished }) => finished);
  Promise.all(movidas).then(verAbierta, () => {});
}

/** Brings the open section into sight, with as much of its entries as there is room for. */
const verAbierta = (): void => porId('cssmenu')?.querySelector('.open')?.scrollIntoView({ block: 'nearest' });

/** Tells screen readers which sections are open. */
function decirAbiertas(cssmenu: HTMLElement): void {
  for (const entrada of cssmenu.querySelectorAll('.has-sub'))
    entrada.firstElementChild?.setAttribute('aria-expanded', String(entrada.classList.contains('open')));
}

/** The rules act on the whole page: a screen marks its own elements with the same classes. */
function aplicarVisibilidad(): void {
  for (const [accion, clases] of reglasVisibilidad(edicionActual(), ranurasDeSesion()))
    for (const marcado of document.querySelectorAll<HTMLElement>(`.${clases.replaceAll(' ', ',.')}`))
      marcado.hidden = accion === 'ocultar';
  const chat = porId('ChatCorp');
  if (chat && esEtiquetas()) chat.hidden = true;
}

const menuAbierto = (): boolean => porId('modmenu')?.classList.contains('abierto') === true;

/** What had the focus before the drawer took it. */
let anterior: Element | null = null;

/** Opens the drawer, or closes it when it is open. While it is open only the drawer scrolls. */
function menu(): void {
  const cajon = porId('modmenu');
  const fondo = porId('modmenu_modal');
  if (!cajon || !fondo) {
    reintentar?.();
    return;
  }
  const abrir = !menuAbierto();
  if (abrir) anterior = document.activeElement;
  cajon.classList.toggle('abierto', abrir);
  cajon.inert = !abrir;
  fondo.hidden = !abrir;
  document.body.classList.toggle('menu-abierto', abrir);
  ((abrir ? cajon.querySelector('#cssmenu a') : anterior) as HTMLElement | null)?.focus();
  if (abrir) verAbierta();
}

/** Logs out: the session goes into its server's record and the login page opens. */
async function salir(): Promise<void> {
  // Nothing fills the password in any more. Whose server forgot the session begins with it again.
  const olvidada = olvidarClave(sesion.leer('server')).catch(() => {});
  await conEspera(() => Promise.all([salirDeSesion(), olvidada]));
  irA('index?test');
}

/** The side menu and what every page needs of it. */
export const modmenu = { fn: { iniciar, menu, mensajes, salir } };
