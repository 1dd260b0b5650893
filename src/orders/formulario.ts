import { Check, Search } from 'lucide';
import { type FilaTocada, modcliente } from '../customers/modcliente.ts';
import { posicionActual } from '../platform/posicion.ts';
import { puente } from '../platform/puente.ts';
import { apertura, type Vigente } from '../shell/apertura.ts';
import { elegirFecha } from '../shell/dialogs/calendario.ts';
import { alerta, alertDismissed, confirmar } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { espera } from '../shell/espera.ts';
import { escribir, porId } from '../shell/fragmento.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { verVista } from '../shell/pila.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { restaFechas, tiempo } from '../shell/tiempo.ts';
import { vars } from './estado.ts';
import { bloquear, elegido, elegir, llenar, marcarFalta, ponerValor, valor } from './formulario.campos.ts';
import {
  descuentoMaximo,
  leerBodegas,
  leerMonedas,
  leerTransportes,
  leerVendedor,
} from './formulario.datos.ts';
import { idsFormulario } from './formulario.vistas.ts';
import { calcular, dibujarLineas } from './lineas.ts';
import type { Codigo } from './pedidos.tipos.ts';
import { resumen } from './resumen.ts';

const avisar = (texto: string, boton?: string) => alerta(texto, boton).then(alertDismissed);

/** Drops what is still on its way to a form that was left. */
const carga = apertura();
let descuentoPermitido = 0;

async function tomarPosicion(vigente: Vigente): Promise<void> {
  if (sesion.leer('geo_ped') !== 'true') return;
  const lugar = await posicionActual(3000);
  if (!vigente()) return;
  vars.geo_inicio = lugar;
  if (lugar) return;
  avisar('Error GPS desactivado.\nActive la geolocalización y vuelva a intentar.', 'ok');
  cerrar();
}

async function cargarDescuento(vigente: Vigente): Promise<void> {
  const maximo = await descuentoMaximo();
  if (maximo === undefined || !vigente()) return;
  descuentoPermitido = maximo;
  ponerValor('pn_descuento_porc', '0');
  bloquear(['pn_descuento_porc'], maximo === 0);
}

async function cargarVendedor(vigente: Vigente): Promise<void> {
  const leido = await leerVendedor();
  if (!leido || !vigente()) return;
  if (leido.vendedor) return llenar('pn_vendedor', [leido.vendedor]);
  cerrar();
  avisar(
    'Sus permisos de vendedor no corresponden a esta empresa y/o sucursal, consulte con su administrador de sistema.',
  );
}

async function cargarLista(
  id: string,
  lista: Promise<Codigo[] | undefined>,
  vigente: Vigente,
): Promise<void> {
  const codigos = await lista;
  if (codigos && vigente()) llenar(id, codigos);
}

async function cargarTransportes(vigente: Vigente): Promise<void> {
  const transportes = await leerTransportes();
  if (!transportes || !vigente()) return;
  llenar('pn_transporte', [{ id: 'ninguno', nombre: 'Ninguno' }, ...transportes]);
  if (transportes.length === 1) elegir('pn_transporte', transportes[0]?.id);
}

/** Leaves the form for the menu. */
function cerrar(): void {
  carga.cerrar();
  espera(false);
  verVista('v_menu');
}

/** Opens an empty form, with what the session and the server know of its head. */
export async function nuevo(): Promise<void> {
  porId('pn_toggle')?.toggleAttribute('hidden', edicionActual().edicion !== 'full');
  if (!sesion.leer('pedidos_vendedor'))
    return avisar('No tiene permisos de vendedor, consulte con su administrador de sistema.');
  const vigente = carga.abrir();
  espera(true);
  resetear();
  aux.tabs(0);
  verVista('v_pedido_nuevo');
  const ahora = new Date();
  vars.hora = tiempo.horas(ahora);
  ponerValor('pn_fecha_pedido', tiempo.fecha(ahora));
  await Promise.all([
    tomarPosicion(vigente),
    cargarDescuento(vigente),
    cargarVendedor(vigente),
    cargarLista('pn_moneda', leerMonedas(), vigente),
    cargarTransportes(vigente),
    cargarLista('pn_bodega', leerBodegas(), vigente),
  ]);
  if (vigente()) espera(false);
}

const listas = ['pn_vendedor', 'pn_moneda', 'pn_bodega', 'pn_transporte'];
const textos = ['pn_contacto', 'pn_observaciones', 'pn_fecha_pedido', 'pn_fecha_entrega'];
const obligatorios = ['pn_cliente', 'pn_contacto', 'pn_fecha_pedido', 'pn_fecha_entrega', ...listas];

function ponerCliente(cliente: typeof vars.elegido): void {
  vars.elegido = cliente;
  escribir('pn_cliente_nombre', cliente?.c2 ?? '');
}

export function resetear(): void {
  Object.assign(vars, { geo_inicio: undefined, lineas: [], promociones: false, sinPrecios: false });
  ponerCliente(undefined);
  for (const id of textos) ponerValor(id, '');
  for (const id of listas) elegir(id);
  for (const id of obligatorios) marcarFalta(id, false);
  for (const id of ['pn_articulos', 'pn_piezas', 'pn_moneda2']) escribir(id, '');
  dibujarLineas();
}

/** A document with products is lost only when the user says so. */
export const puedePerderse = async (): Promise<boolean> =>
  !vars.lineas.length || confirmar('Sus cambios de borraran, ¿Esta seguro?', 'OK');

export async function atras(): Promise<void> {
  if (!vars.lineas.length) return cerrar();
  if (await puedePerderse()) location.reload();
}

/** Marks every field that is missing in the head. */
function encabezadoCompleto(): boolean {
  const faltan: Record<string, boolean> = {
    pn_cliente: !vars.elegido,
    ...Object.fromEntries(
      ['pn_contacto', 'pn_fecha_pedido', 'pn_fecha_entrega'].map((id) => [id, !valor(id)]),
    ),
    ...Object.fromEntries(listas.map((id) => [id, !elegido(id)])),
  };
  for (const [id, falta] of Object.entries(faltan)) if (falta) marcarFalta(id, true);
  return !Object.values(faltan).includes(true);
}

/** Prices depend on the head, so it can't change while there are lines. */
function ajustarEncabezado(): void {
  const conLineas = vars.lineas.length > 0;
  bloquear(['pn_bodega', 'pn_moneda', 'pn_contacto'], conLineas);
  bloquear(['pn_vendedor'], true);
  const encontrados = porId('modinv_b_items') as (HTMLElement & { datos?: unknown }) | null;
  if (conLineas || !encontrados) return;
  // They were priced for the head as it was.
  encontrados.datos = undefined;
  encontrados.replaceChildren();
  escribir('modinv_b_num', '-');
}

/** Only a salesperson's own customers, when the user's rights say so. */
const condicionVendedor = (): Sentencia =>
  sesion.leer('ControlesAnulacion') === '1'
    ? sentencia`AND SALESMAN = ${elegido('pn_vendedor')?.id ?? ''}`
    : new Sentencia('');

const mensaje = (): Promise<void> =>
  avisar('Edicion de factura deshabilitada, usted ya ha agregado productos al pedido.');

/** The operations behind the form's head. */
export const aux = {
  /** Shows a page of the form, if it may: the lines and the summary need a complete head. */
  tabs(pagina: number): boolean {
    if (pagina > 0 && !encabezadoCompleto()) return false;
    if (pagina === 2 && !vars.lineas.length) {
      avisar('Agrega productos a tu pedido');
      return false;
    }
    if (pagina === 2) resumen();
    if (pagina === 0) ajustarEncabezado();
    // Where lines are added, a code that the handheld reads is a product.
    if (pagina === 1) puente?.lector?.abrir();
    elegirPestana(idsFormulario, pagina);
    return true;
  },

  /** Opens the customer picker. */
  cliente(): void {
    if (vars.lineas.length) {
      mensaje();
      return;
    }
    modcliente.fn.iniciar({
      modo: 1,
      edicion: 0,
      div: 'v_pedido_nuevo',
      divint: 'modclibusq',
      sql_add: condicionVendedor(),
      clnt_inactivo: sentencia`AND Inactivo = FALSE`,
      modulo: 'pedidos',
      callback: tocarCliente,
    });
  },

  /** Takes the tapped customer for the document. */
  cliente_seleccion(): void {
    const { cliente } = vars;
    if (!cliente) return;
    if (cliente.c13 === 'true') {
      avisar('El Cliente ha sido clasificado para no perrmitir ingreso de Pedidos.');
      return;
    }
    marcarFalta('pn_cliente', false);
    ponerCliente(cliente);
    elegir('pn_moneda', cliente.c5);
    modcliente.aux.atras();
  },

  cliente_detalle(): void {
    if (vars.cliente) modcliente.fn.detalles(vars.cliente.c1);
  },

  mensaje,

  /** Lets the user choose a date of the document. */
  async fecha(div: string): Promise<void> {
    if (vars.lineas.length) return mensaje();
    const deEntrega = div === 'pn_fecha_entrega';
    if (!deEntrega && sesion.leer('pedidos_fechas') === 'false') return;
    vars.div_fecha = div;
    let elegida = valor(div);
    do {
      const nueva = await elegirFecha(elegida, deEntrega ? 'Fecha de entrega' : 'Fecha de pedido');
      if (nueva === undefined) return;
      elegida = nueva;
    } while (!(await aux.aceptar_fecha(elegida)));
  },

  /** Writes the chosen date into its field; false when it can't be. */
  async aceptar_fecha(fecha: string): Promise<boolean> {
    if (vars.div_fecha === 'pn_fecha_entrega' && restaFechas(valor('pn_fecha_pedido'), fecha) < 0) {
      await avisar('La fecha de entrega no puede ser anterior a la fecha de pedido');
      return false;
    }
    ponerValor(vars.div_fecha, fecha);
    marcarFalta(vars.div_fecha, false);
    return true;
  },

  /** Opens or closes the action list. */
  droplist: (): void => {
    porId('pn_droplist')?.classList.toggle('show');
  },
};

function tocarCliente(fila: FilaTocada): void {
  vars.cliente = fila.datos;
  alternarOpciones(fila, [
    { nombre: 'Elegir', icono: Check, alTocar: aux.cliente_seleccion },
    { nombre: 'Ver cliente', icono: Search, alTocar: aux.cliente_detalle },
  ]);
}

/** Every change of the discount prices the document anew. */
export function escribirDescuento(): void {
  const escrito = valor('pn_descuento_porc').replace(',', '.');
  const porcentaje = Number(escrito);
  if (porcentaje < 0 || porcentaje > descuentoPermitido) ponerValor('pn_descuento_porc', '');
  else {
    ponerValor('pn_descuento_porc', escrito);
    calcular();
  }
}

export function dejarDescuento(): void {
  const porcentaje = Number.parseFloat(valor('pn_descuento_porc'));
  ponerValor('pn_descuento_porc', String(porcentaje || 0));
  if (Number.isNaN(porcentaje)) calcular();
}
