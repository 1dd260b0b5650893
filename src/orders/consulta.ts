import './consulta.css';
import { html } from 'lit-html';
import { paginas } from '../pages.ts';
import { apertura } from '../shell/apertura.ts';
import { avisarFaltas } from '../shell/dialogs/campos.ts';
import { porId } from '../shell/fragmento.ts';
import { pantalla } from '../shell/pantalla.ts';
import { porTandas } from '../shell/tandas.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { elegirCliente } from './consulta.clientes.ts';
import {
  buscarPedidos,
  leerEncabezado,
  leerLineas,
  leerTrazabilidad,
  nombreSucursal,
  type PedidoEnviado,
} from './consulta.datos.ts';
import { porNumero } from './consulta.reglas.ts';
import { type Consulta, idsConsulta, type PedidoAbierto, vistaConsulta } from './consulta.vistas.ts';

type Pagina = Abierta<Consulta>;

const titulo = paginas.pedidos_consulta?.titulo ?? '';

const vista = crearVista<Consulta>('consulta', (una) =>
  vistaConsulta(una, {
    tabs: (pestana) => tabs(una, pestana),
    usuarios: () => usuarios(una),
    detalles: (fila) => detalles(una, fila),
    pedirLineas: (abierto) => cargarLineas(una, abierto),
    atras_2: () => atras_2(una),
  }),
);

/** Shows a page of the view. The list and what followed an order are asked for each time. */
function tabs(una: Pagina, pestana: number): void {
  const { fecha1, fecha2, cliente, num_ped, abierto } = una.estado;
  if (pestana === 1 && !(fecha1 || fecha2 || cliente || num_ped.trim())) return pedidos_lista_no(una);
  una.poner({ pestana });
  porId(idsConsulta.contenido)?.scrollTo(0, 0);
  if (pestana === 1) pedidos_lista(una);
  if (pestana === 3 && abierto) trasabilidad(una, abierto);
}

/** Nothing says which orders are wanted: the dates are where one begins. */
function pedidos_lista_no(una: Pagina): void {
  una.poner({ pestana: 0 });
  avisarFaltas(...document.querySelectorAll<HTMLElement>('.campo:has(#fecha1, #fecha2)'));
}

const dibujo = apertura();

async function pedidos_lista(una: Pagina): Promise<void> {
  const { fecha1, fecha2, cliente, num_ped } = una.estado;
  const criterios = { fecha1, fecha2, cliente: cliente?.codigo ?? '', numero: num_ped.trim() };
  const pedidos = await una.esperar(buscarPedidos(criterios));
  if (pedidos) await render_pedidos(una, porNumero(pedidos));
  else una.poner({ pedidos: una.estado.pedidos ?? null });
}

async function render_pedidos(una: Pagina, pedidos: PedidoEnviado[]): Promise<void> {
  const tandas: PedidoEnviado[][] = [];
  una.poner({ titulo: 'Listado de Pedidos', cuenta: String(pedidos.length || '--') });
  await porTandas(
    pedidos.length,
    (desde, hasta) => {
      if (hasta > desde) tandas.push(pedidos.slice(desde, hasta));
      una.poner({ pedidos: tandas });
    },
    dibujo.abrir(),
  );
}

function usuarios(una: Pagina): void {
  elegirCliente((cliente) => una.poner({ cliente }));
}

/** Opens an order of the list. Its products and its branch follow as they come. */
async function detalles(una: Pagina, fila: PedidoEnviado): Promise<void> {
  const abierto: PedidoAbierto = { fila };
  una.poner({ abierto, titulo: fila.nombre });
  tabs(una, 2);
  const encabezado = await una.esperar(leerEncabezado(fila));
  anotar(una, abierto, { encabezado: encabezado ?? null });
  if (!encabezado?.length) return;
  cargarLineas(una, abierto);
  anotar(una, abierto, { sucursal: await nombreSucursal() });
}

/** Writes what came into the order that asked, which may no longer be the one in sight. */
function anotar(una: Pagina, abierto: PedidoAbierto, datos: Partial<PedidoAbierto>): void {
  Object.assign(abierto, datos);
  una.poner({});
}

async function cargarLineas(una: Pagina, abierto: PedidoAbierto): Promise<void> {
  const numero = abierto.encabezado?.[0]?.numero;
  if (numero !== undefined) anotar(una, abierto, { lineas: (await leerLineas(numero)) ?? null });
}

async function trasabilidad(una: Pagina, abierto: PedidoAbierto): Promise<void> {
  const leida = await una.esperar(leerTrazabilidad(abierto.fila.numero));
  anotar(una, abierto, { trazabilidad: leida ?? abierto.trazabilidad ?? null });
}

/** Leaves the order for another search. */
function atras_2(una: Pagina): void {
  una.poner({ abierto: undefined, titulo });
  tabs(una, 0);
}

pantalla(html``, () => {
  vista.abrir({ pestana: 0, titulo, fecha1: '', fecha2: '', num_ped: '', cuenta: '' });
});
