import { html } from 'lit-html';
import { Printer } from 'lucide';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { conEspera, esperaVisible, sinRepetir } from '../shell/espera.ts';
import { escribir } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { buscarLugar } from '../shell/map/lugar_documento.ts';
import { vistaEnFrente } from '../shell/pila.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { leerJson } from '../shell/sending/guardados.reglas.ts';
import { pantallasDocumentos } from '../shell/sending/guardados.ts';
import { tiempo } from '../shell/tiempo.ts';
import { conMoneda, sumarPorMoneda } from './dinero.reglas.ts';
import {
  type CobroGuardado,
  cambiosRealizado,
  canal,
  direccionGuardado,
  esPropio,
  guardados,
  leerCobro,
  monedaDe,
  nombreCobro,
} from './guardados.datos.ts';
import { detalleCobro, paginasCobro, renglonesCobro } from './guardados.vistas.ts';
import { buscarNumeros } from './numeros.ts';
import { imprimirRecibo } from './recibo.ts';
import { vigilarDeuda } from './vigilancia.ts';

const soloElSuyo = 'Solo se envía con la sesión de quien recibió el dinero.';

/** Kept collections: counters, lists, detail, and sending one that waited. */
const pantallas = pantallasDocumentos({
  canal,
  titulos: {
    pendientes: 'Cobros pendientes',
    realizados: 'Cobros confirmados',
    pendiente: 'Cobro pendiente',
    realizado: 'Cobro confirmado',
  },
  ficha: renglonesCobro,
  paginas: paginasCobro,
  detalle: detalleCobro,
  controles: html`<button id="pd_imprimir" class="simple" aria-label="Imprimir" @click=${() => imprimir()}>
    ${icono(Printer)}
  </button>`,
  deOtro: (fila) =>
    esPropio(fila)
      ? ''
      : `Este cobro lo hizo ${leerCobro(fila).cobrador.nombre.trim() || 'otra persona'}. ${soloElSuyo}`,
  nombre: nombreCobro,
  alAbrir: (una, { geo_inicio }) => buscarLugar(geo_inicio, (lugar) => una.poner({ lugar })),
  alContar({ pendientes }) {
    contarCobrado(pendientes).catch(reportError);
    buscarNumeros(actualizar).catch(reportError);
  },
  envio: {
    pregunta: () => '¿Está seguro de confirmar el cobro?',
    direccion: direccionGuardado,
    vigilancia(fila) {
      const { cliente, facturas } = leerCobro(fila);
      return vigilarDeuda(cliente.id, facturas, fila.id);
    },
    cambios: cambiosRealizado,
  },
});

export const { aux, pedidos_pendientes, pedidos_confirmados } = pantallas;

function actualizar(): void {
  aux.contador();
  pedidos_pendientes.actualizar();
  pedidos_confirmados.actualizar();
}

/** Prints the collection that the detail shows. */
const imprimir = sinRepetir(async () => {
  const fila = pedido_detalle.pendiente;
  if (fila) await imprimirRecibo(fila, 'stored');
});

const pedido_detalle = Object.assign(pantallas.pedido_detalle, { imprimir });

/** What the menu tells beside the number of collections: who paid, and how much its user took today. */
async function contarCobrado(pendientes: number): Promise<void> {
  const { realizados } = guardados.tablas;
  const hoy = tiempo.fecha(new Date());
  const [clientes, deHoy] = await Promise.all([
    guardados.columna(realizados, 'cliente'),
    guardados.filas(realizados, 'AND fecha_cobro = ?', hoy),
  ]);
  const distintos = new Set(clientes.map((cliente) => leerJson(cliente, { id: '' }).id));
  const monedas = sumarPorMoneda(deHoy.filter(esPropio), monedaDe, hoy, hoy);
  escribir('num_cobros_enviar', pendientes || '');
  escribir('num_clientes_cobrados', distintos.size || '');
  escribir('total_cobrado', monedas.map(({ moneda, total }) => conMoneda(total, moneda, monedas)).join('\n'));
}

const enDuda =
  'Hay cobros que el KIV3 rechazó, o que ya salieron y de los que no llegó respuesta. Ábrelos en "Cobros por confirmar" para decidir si se envían otra vez.';

/** Sends all waiting collections at once; the user goes on meanwhile. */
export const sinc_env_cob = sinRepetir(async () => {
  if (!(await confirmar('¿Está seguro de que desea confirmar los Cobros Pendientes?', 'OK'))) return;
  const esperan = await leido(guardados.filas(guardados.tablas.pendientes));
  const propios = esperan?.filter(esPropio) ?? [];
  const libres = propios.filter(({ id }) => !pantallas.enCamino.has(id));
  // Money that may have arrived isn't sent twice unasked, nor what was refused and may have been collected anew. What lies
  // in the server's queue is only asked for.
  const seguros = libres.filter(({ enviado, cola, rechazo }) => cola || !(enviado || rechazo));
  enviarTodos(seguros, seguros.length === esperan?.length);
  if (seguros.length < libres.length) await alerta(enDuda);
  if (esperan && propios.length < esperan.length)
    await alerta(`Hay cobros que hizo otra persona en este dispositivo. ${soloElSuyo}`);
});

async function enviarTodos(filas: CobroGuardado[], completo: boolean): Promise<void> {
  const aceptados = await pantallas.enviarVarios(filas);
  if (completo && filas.length && aceptados && !pantallas.enCamino.size && desocupado()) await act_cts_cob();
}

/** Whether beginning the page anew cuts nothing short: neither a view, nor a question, nor a receipt on its way to paper. */
const desocupado = (): boolean =>
  vistaEnFrente() === 'v_menu' && !esperaVisible() && !document.querySelector('dialog[open]');

/** Begins the page anew in a moment. */
const act_cts_cob = (): Promise<void> =>
  conEspera(async () => {
    await sleep(3000);
    location.reload();
  });
