import './seguimiento.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import {
  Check,
  Clock,
  Map as DibujoMapa,
  Flag,
  MapPin,
  Navigation,
  Paperclip,
  Pencil,
  Route,
  Save,
  Search,
  TriangleAlert,
  Truck,
  User,
  ZoomIn,
} from 'lucide';
import { direccionDeposito } from '../entorno.ts';
import { telefono } from '../shell/dialogs/campos.ts';
import { tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import type { LineaPedido } from '../shell/dispatch/pedidos.datos.ts';
import { diasDesde } from '../shell/dispatch/pedidos.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { filaConOpciones } from '../shell/list/opciones.ts';
import { cifra, number_format } from '../shell/numeros.ts';
import { noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import type { Editado } from '../shell/record/edicion.reglas.ts';
import { campo } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera, dato, mensajeLista, valorVisible } from '../shell/vistas.ts';
import { productos } from './planificacion.vistas.ts';
import { horaVisible, type Programada, type Tramo } from './ruta.reglas.ts';
import type { Parada } from './seguimiento.datos.ts';

export interface Ruta {
  /** Only orders whose picking sheet is printed: the others are still in the warehouse. */
  soloImpresos: boolean;
  /** Missing until they were loaded. */
  paradas?: Parada[];
  /** Stands in place of the route until it's put into its order again. */
  mensaje?: string | undefined;
  /** They are some that were looked for, not the whole run. */
  buscadas?: boolean;
  /** They are those that were seen last: the server doesn't answer. */
  deAntes?: boolean;
  /** They were asked for and didn't come. */
  fallo?: boolean;
  /** How many places the map vendor said nothing of. */
  sinSaber: number;
  /** The drives of the last route that the map vendor gave. */
  tramos: Tramo[];
  /** The stops in their order, as of the last time that they were put into it. */
  entregas?: Programada<Parada>[] | undefined;
  /** What a stop takes, and what is typed for it. */
  minutos: number;
  time: string;
}

interface AccionesRuta {
  buscar(texto: string): void;
  filtrar(cual: number): void;
  listar(): void;
  wizard(): void;
  escribirMinutos(texto: string): void;
  mapa_markers(): void;
  detalles(parada: Parada): void;
  mapa(parada: Parada): void;
  status(parada: Parada): void;
  /** Looks for the places again. */
  ubicar(): void;
}

export const vistaRuta = ({ estado: uno }: Abierta<Ruta>, a: AccionesRuta): TemplateResult => html`
  <section id="modprepbusq" class="vista" hidden>
    ${cabecera('Seguir ruta', {
      controles: html`<button class="simple" aria-label="Mapa de la ruta" ?disabled=${!uno.paradas?.length} @click=${a.mapa_markers}>
        ${icono(DibujoMapa)}
      </button>`,
    })}
    ${buscador(a)}
    ${conmutador({
      id: 'modprepped_radio',
      nombre: 'Pedidos',
      opciones: ['Hoja impresa', 'Todos'],
      elegida: uno.soloImpresos ? 0 : 1,
      alElegir: a.filtrar,
    })}
    <main class="contenido ruta">
      ${contenido(uno, a)}
    </main>
  </section>
`;

function contenido(uno: Ruta, a: AccionesRuta): unknown {
  if (uno.paradas?.length) return recorrido(uno, uno.paradas, a);
  if (uno.mensaje) return mensajeLista(uno.mensaje);
  // That there were none doesn't say that there are none by now.
  return uno.paradas && !uno.deAntes
    ? mensajeLista('Sin registros')
    : noCargado(Boolean(uno.fallo || uno.deAntes), a.listar);
}

const buscador = (a: AccionesRuta) => html`
  <form
    class="buscador"
    role="search"
    @submit=${(envio: Event) => {
      envio.preventDefault();
      const { elements } = envio.currentTarget as HTMLFormElement;
      const caja = elements.namedItem('modconteo_bus') as HTMLInputElement;
      a.buscar(caja.value);
      if (caja.value.length > 2) caja.value = '';
      caja.blur();
    }}
  >
    <div class="caja-buscador">
      <button class="simple" aria-label="Buscar">${icono(Search)}</button>
      <input id="modconteo_bus" type="search" enterkeyhint="search" autocomplete="off" autocorrect="off" placeholder="Buscar pedido..." aria-label="Buscar pedido" />
    </div>
    <button type="reset" class="simple todos" aria-label="Listar todos" @click=${() => a.filtrar(1)}>Todos</button>
  </form>
`;

function recorrido(uno: Ruta, paradas: Parada[], a: AccionesRuta): TemplateResult {
  const { entregas = [] } = uno;
  const enRuta = new Set(entregas.map(({ numero }) => numero));
  const fuera = paradas.filter(({ numero }) => !enRuta.has(numero));
  return html`
    ${uno.entregas ? resumen(uno.entregas, paradas) : nothing}
    ${uno.deAntes ? aviso('El servidor no respondió. Estas son tus paradas como las viste por última vez.', a.listar) : nothing}
    ${uno.sinSaber ? aviso(sinUbicar(uno.sinSaber), a.ubicar) : nothing}
    <div class="mandos-ruta">
      ${campo({ id: 'time', etiqueta: 'Minutos por parada', forma: 'numero', valor: uno.time, escribir: a.escribirMinutos })}
      <button id="wizard" @click=${a.wizard}>${icono(Route)}Ordenar ruta</button>
    </div>
    ${
      uno.mensaje
        ? mensajeLista(uno.mensaje)
        : html`<ol class="linea-ruta">
            ${extremo('Punto de inicio:')} ${entregas.map((una) => entrega(una, a))} ${extremo('Punto fin:')}
          </ol>`
    }
    ${fuera.length ? html`<h2 class="titulo-seccion">${uno.entregas ? 'Fuera de la ruta' : 'Pedidos'}</h2>` : nothing}
    <div class="fuera-ruta">${fuera.map((una) => fueraDeRuta(una, a))}</div>
  `;
}

const aviso = (texto: string, reintentar: () => void) => html`
  <div class="aviso-ruta" role="status">
    <p>${texto}</p>
    <button class="secundario" @click=${reintentar}>Reintentar</button>
  </div>
`;

const sinUbicar = (cuantas: number) =>
  `${
    cuantas === 1 ? 'Una dirección no se pudo ubicar' : `${cuantas} direcciones no se pudieron ubicar`
  }: el servicio de mapas no está disponible. Puedes entregar igual.`;

const km = (cuantos?: number) => (cuantos === undefined ? '—' : `${number_format(cuantos, 2)} km`);

const hora = (llegada?: number) => {
  if (llegada === undefined) return '—';
  const { hora: texto, dias } = horaVisible(llegada);
  return html`${texto}${dias ? html` <b class="error">+${dias}</b>` : nothing}`;
};

function resumen(entregas: Programada<Parada>[], paradas: Parada[]) {
  const suspendidas = paradas.filter(({ status }) => status === 'suspendido').length;
  const ultima = entregas.filter(({ llegada }) => llegada !== undefined).at(-1);
  return html`
    <div class="resumen-ruta">
      <p>${icono(Truck)}<b>${entregas.length}${suspendidas ? html`/<span class="error">${suspendidas}</span>` : nothing}</b>Por entregar</p>
      <p>${icono(Route)}<b>${ultima ? number_format(ultima.recorrido) : '—'}</b>km</p>
      <p>${icono(Clock)}<b>${hora(ultima?.llegada)}</b>Termina</p>
    </div>
  `;
}

const extremo = (titulo: string) => html`
  <li class="extremo">
    <span class="marca">${icono(Flag)}</span>
    <p><b>${titulo}</b> ${direccionDeposito}</p>
  </li>
`;

const fila = (parada: Parada, a: AccionesRuta, contenido: TemplateResult) =>
  filaConOpciones(
    'tarjeta parada',
    [
      { nombre: 'Detalle', icono: ZoomIn, alTocar: () => a.detalles(parada) },
      { nombre: 'Mapa', icono: MapPin, alTocar: () => a.mapa(parada) },
      { nombre: 'Estado', icono: TriangleAlert, alTocar: () => a.status(parada) },
    ],
    contenido,
  );

const entrega = (una: Programada<Parada>, a: AccionesRuta) => html`
  <li>
    <span class="marca">${una.orden}</span>
    ${fila(
      una,
      a,
      html`
        <p class="titulo-parada"><strong>${icono(User)}${una.cliente}</strong><b class="hora">${hora(una.llegada)}</b></p>
        <p class="suave">${icono(MapPin)}${una.direccion}</p>
        <dl class="datos-parada">
          <dt>Pedido #</dt><dd>${cifra(una.numero)}</dd>
          <dd class="numero-entrega">Entrega # ${una.orden}</dd>
          <dt>Tiempo tránsito</dt><dd>${una.duration || '—'}</dd>
          <dt>Hora estimada</dt><dd>${hora(una.llegada)}</dd>
          <dt>Distancia ruta</dt><dd>${km(una.distance)}</dd>
          <dt>Distancia acumulada</dt>
          <dd>${km(una.recorrido)}</dd>
        </dl>
      `,
    )}
  </li>
`;

const marcas: Record<string, TemplateResult> = {
  entregado: html`<b class="entregado">Entregado</b>`,
  suspendido: html`<b class="error">Suspendido</b>`,
};

const fueraDeRuta = (una: Parada, a: AccionesRuta) => html`
  <div>
    ${fila(
      una,
      a,
      html`<dl class="datos-parada">
        <dt>Pedido #</dt><dd>${cifra(una.numero)} ${marcas[una.status] ?? nothing}</dd>
        <dt>Cliente</dt><dd><strong>${una.cliente}</strong></dd>
        <dt>Dirección</dt><dd>${una.direccion}</dd>
        <dt>Fecha entrega</dt><dd>${valorVisible(una.entrega)}</dd>
      </dl>`,
    )}
  </div>
`;

/** What can be changed of a stop's customer. */
interface Direccion {
  linea: string;
}

export interface ParadaAbierta extends Direccion, Editado<Direccion> {
  parada: Parada;
  lineas?: LineaPedido[];
  leido: boolean;
  telefono?: string;
  /** The address line can be typed. */
  editando: boolean;
  comprobantes?: number;
}

interface AccionesParada {
  atras(): void;
  reintentar(): void;
  edit(): void;
  guardar(): void;
  mapa(): void;
  confirmar(): void;
  entregar(): void;
}

export const vistaParada = (una: Abierta<ParadaAbierta>, a: AccionesParada): TemplateResult => {
  const { parada, lineas, leido, comprobantes } = una.estado;
  return vistaDetalle({
    id: 'modprepdetal',
    idTitulo: 'modpreplabel',
    titulo: `Pedido # ${cifra(parada.numero)}`,
    volver: a.atras,
    controles: html`
      <button class="simple" aria-label="Mapa" @click=${a.mapa}>${icono(MapPin)}</button>
    `,
    ids: { contenido: 'modpreppestanas', pagina: 'modclipesta', boton: 'modcont' },
    pestanas: [
      [
        'Pedido',
        html`
          <div class="comprobar">
            <button @click=${a.confirmar}>
              ${icono(Paperclip)}Comprobantes de entrega${comprobantes ? ` (${comprobantes})` : ''}
            </button>
            ${
              parada.status === 'entregar'
                ? html`<button class="secundario" @click=${a.entregar}>${icono(Check)}Marcar como entregado</button>`
                : nothing
            }
          </div>
          <dl class="datos-registro">
            ${dato('Pedido #', cifra(parada.numero), 'prep_pedido')} ${dato('Cliente', parada.cliente, 'prep_clnt')}
            ${dato('Fecha pedido', parada.fecha, 'prep_fe_ped')}
            ${dato('Fecha entrega', parada.entrega, 'prep_fe_entr')}
            ${dato('Días desde el pedido', diasDesde(parada.fecha), 'prep_dias')}
            ${dato('Teléfono', telefono(una.estado.telefono ?? ''), 'prep_tel')}
          </dl>
          ${direccion(una, a)}
          ${lineas ? productos(lineas, producto) : noCargado(leido, a.reintentar)}
        `,
      ],
    ],
  });
};

const direccion = (una: Abierta<ParadaAbierta>, a: AccionesParada) => {
  const { linea, editando } = una.estado;
  return html`
    <div class="direccion-parada">
      ${campo({
        id: 'clidir1',
        etiqueta: 'Dirección',
        forma: 'parrafo',
        valor: linea,
        bloqueado: !editando,
        escribir: (nueva) => una.poner({ linea: nueva }),
      })}
      <button
        id=${editando ? 'save_direccion' : 'edit_direccion'}
        class="secundario"
        aria-label=${editando ? 'Guardar dirección' : 'Editar dirección'}
        @click=${editando ? a.guardar : a.edit}
      >
        ${icono(editando ? Save : Pencil)}
      </button>
    </div>
  `;
};

const producto = ({ codigo, nombre, unidad, cantidad }: LineaPedido) =>
  tarjeta({
    codigo,
    nombre,
    datos: html`<p>Unidad de medida: ${unidad}</p>`,
    cuentas: [{ rotulo: 'Cantidad:', valor: cifra(cantidad) }],
  });

export const vistaMapaRuta = (a: { volver(): void; navegar(): void }): TemplateResult => html`
  <section id="modmapa_vista_markers" class="vista" hidden>
    ${cabecera('Mapa de la ruta', {
      volver: a.volver,
      controles: html`<button class="simple" aria-label="Iniciar la ruta" @click=${a.navegar}>${icono(Navigation)}</button>`,
    })}
    <div id="mapa_ruta" class="mapa"></div>
  </section>
`;
