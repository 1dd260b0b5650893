import './inicio.css';
import type { TemplateResult } from 'lit-html';
import { alEvento, dispositivoListo, esIOS } from '../../platform/dispositivo.ts';
import { apertura, type Vigente } from '../apertura.ts';
import { alterTableSqlite, filaConfiguracion } from '../configuracion.ts';
import { alertasModal } from '../dialogs/alertas.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { edicionActual, versionInstalada } from '../ediciones.ts';
import { escribir, fragmento, porId } from '../fragmento.ts';
import { bolean } from '../listas.ts';
import { link } from '../menu/accesos.ts';
import { modmenu } from '../menu/modmenu.ts';
import { existePagina } from '../pagina.ts';
import { pantalla } from '../pantalla.ts';
import { sesion } from '../sesion.ts';
import { restaFechas, tiempo } from '../tiempo.ts';
import { vacia } from '../vistas.ts';
import { proximas } from './agenda.ts';
import { agenda, type Panel, paneles, type Ticket, ticketsAbiertos } from './inicio.datos.ts';
import {
  pie,
  type Tarjeta,
  tarjetas,
  vistaAviso,
  vistaCita,
  vistaInicio,
  vistaTicket,
} from './inicio.vistas.ts';

const edicion = edicionActual();
const llenado = apertura();

pantalla(vistaInicio(list_notific), () => {
  mostrardatos();
  exigirUbicacion();
});
alEvento('reanudar', mostrardatos);
dispositivoListo.then(() => {
  sesion.escribir('version_app', versionInstalada);
  if (edicion.avisosPaneles) revisarPaneles().catch((error) => console.warn('avisos:', error));
});

/** Shows where the user works, and the cards as they are now. */
function mostrardatos(): void {
  const ahora = new Date();
  const logo = porId<HTMLImageElement>('logo_empresa');
  if (logo) {
    logo.hidden = !sesion.tiene('foto_emp_kiv');
    logo.src = sesion.leer('foto_emp_kiv');
  }
  escribir('nombre_empresa', sesion.leer('name_emp_kiv'));
  escribir('nombre_sucursal', sesion.leer('name_suc_kiv'));
  escribir('fecha_hoy', tiempo.larga(ahora));
  if (edicion.edicion !== 'standard') llenarTarjetas(ahora);
}

function llenarTarjetas(ahora: Date): void {
  const vigente = llenado.abrir();
  if (sesion.leer('yek2') === 'false') apagar(tarjetas.tickets, 2);
  else if (edicion.ticketsEnInicio) cargar(tarjetas.tickets, ticketsAbiertos(), vigente, llenarTickets);
  else (porId('inicio_tickets') as HTMLElement).hidden = true;
  if (sesion.leer('yek1') !== 'true') {
    apagar(tarjetas.eventos, 1);
    apagar(tarjetas.tareas, 1);
    return;
  }
  for (const [tipo, tarjeta, vacio, masTexto, pagina] of [
    [1, tarjetas.eventos, 'Sin eventos nuevos', 'Ver más eventos', 'calendario'],
    [2, tarjetas.tareas, 'Sin tareas nuevas', 'Ver más tareas', 'tareas'],
  ] as const)
    cargar(tarjeta, agenda(tipo, ahora), vigente, (citas) => {
      const { mostradas, cuenta } = proximas(citas, ahora);
      llenar(tarjeta, cuenta, citas.length ? mostradas.map(vistaCita) : [vacia(vacio)]);
      if (citas.length > 3) agregarPie(tarjeta, masTexto, pagina);
    });
}

const llenas = new Set<Tarjeta>();

/** Fills a card when its answer has come. What it showed before stays until then, and also without an answer. */
async function cargar<T>(
  tarjeta: Tarjeta,
  pedido: Promise<T | undefined>,
  vigente: Vigente,
  mostrar: (datos: T) => void,
): Promise<void> {
  const decir = (texto: string) =>
    llenas.has(tarjeta) || porId(`lista_${tarjeta.id}`)?.replaceChildren(fragmento(vacia(texto)));
  decir('Cargando...');
  const datos = await pedido;
  if (!vigente()) return;
  if (datos === undefined) return void decir('No se pudo cargar');
  llenas.add(tarjeta);
  mostrar(datos);
}

function apagar({ id }: Tarjeta, ranura: 1 | 2): void {
  (porId(`inicio_${id}`) as HTMLElement).hidden = true;
  escribir(`lista_${id}`, `YEK${ranura} desactivado, activelo para acceder a esta funcionalidad`);
}

function llenarTickets(filas: Ticket[]): void {
  llenar(
    tarjetas.tickets,
    filas.length,
    filas.length ? filas.slice(0, 4).map(vistaTicket) : [vacia('Sin tickets nuevos')],
  );
  if (filas.length > 4) agregarPie(tarjetas.tickets, 'Ver más tickets', 'casos?_CASOS_ABIERTOS');
}

function llenar({ id }: Tarjeta, cuenta: number, contenido: TemplateResult[]): void {
  escribir(`num_${id}`, cuenta);
  porId(`lista_${id}`)?.replaceChildren(...contenido.map(fragmento));
}

function agregarPie({ id }: Tarjeta, texto: string, pagina: string): void {
  if (existePagina(pagina)) porId(`lista_${id}`)?.append(fragmento(pie(texto, () => link(pagina))));
}

/** Without positions a tracked user can't work; the login finds that out on iOS. */
function exigirUbicacion(): void {
  if (!edicion.exigeUbicacion || !esIOS || sesion.leer('user_Gps') !== '1' || sesion.leer('msj_gps') !== '0')
    return;
  setTimeout(async () => {
    await alerta('Active la Geolocalización para hacer uso de la aplicacion Móvil.');
    modmenu.fn.salir();
  }, 2000);
}

/** Warns of panels whose data is outdated, unless the user silenced that in the last thirty days. */
async function revisarPaneles(): Promise<void> {
  await alterTableSqlite('Configuracion', 'date_notif', 'text');
  const fila = await filaConfiguracion();
  if (!fila) return;
  if (fila.date_notif) {
    const dias = restaFechas(String(fila.date_notif), tiempo.fecha(new Date()));
    sesion.escribir('modalNotif', String(dias < 30));
  }
  const todos = await paneles();
  const primero = todos?.[0];
  if (!todos || !primero) return;
  const permitido = sesion.leer('modalNotif') !== 'true';
  if (primero.c1.startsWith('ERR:')) {
    if (permitido) avisar([{ c2: '', c4: primero.c1 }], primero.c1);
    return;
  }
  const viejos = todos.filter(({ c1, c5 }) => !['Clima1', 'Tipo_Cambio1'].includes(c1) && !bolean(c5));
  if (viejos.length)
    avisar(viejos, permitido && 'Existen Paneles desactualizados para más detalle presione en la campana');
}

function avisar(avisos: Pick<Panel, 'c2' | 'c4'>[], titulo: string | false): void {
  porId('lista_avisos')?.replaceChildren(...avisos.map((aviso) => fragmento(vistaAviso(aviso))));
  escribir('num_avisos', avisos.length);
  (porId('campana') as HTMLElement).hidden = false;
  if (titulo) alertasModal('warning', titulo, 'MODCHECK', 'inicio');
}

function list_notific(): void {
  (porId('panel_avisos') as HTMLElement).hidden = false;
}
