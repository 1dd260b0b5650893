import { Check, Search } from 'lucide';
import { columnasCliente } from '../customers/modcliente.datos.ts';
import type { FilaTocada, modcliente } from '../customers/modcliente.ts';
import { deGuardado } from '../products/producto.reglas.ts';
import { elegirFecha } from '../shell/dialogs/calendario.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { sinRepetir } from '../shell/espera.ts';
import { conNombres } from '../shell/filas.ts';
import * as adjuntos from '../shell/files/firmar.ts';
import { type Imagen, tomarImagen } from '../shell/files/imagenes.ts';
import { porId } from '../shell/fragmento.ts';
import { leerConCamara } from '../shell/lector.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { exigir, ligado } from '../shell/record/formulario.ts';
import { documentoEnCurso } from '../shell/sending/encurso.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { restaFechas, tiempo } from '../shell/tiempo.ts';
import { traer } from '../shell/traer.ts';
import { crearVista } from '../shell/vista.ts';
import { ponerAlDia, renovarPrecios } from './aldia.ts';
import { diaDe, porcentaje, retomado } from './documento.reglas.ts';
import { agregar_item, olvidarHallados } from './elegirproducto.ts';
import {
  cargarDecimales,
  cargarDescuento,
  cargarEncabezado,
  cargarListas,
  formularioVacio,
  Negativa,
} from './encabezado.ts';
import { avisarEnDuda, descartar, enviar, hayCambios, puedePerder } from './envio.ts';
import { type Abierto, type Formulario, type Lista, vars } from './estado.ts';
import { idsFormulario, vistaFormulario } from './formulario.vistas.ts';
import { guardados } from './guardados.datos.ts';
import { accionesGratis, accionesLinea, calcular, totalesDe } from './lineas.ts';
import { esCotizacion } from './modo.ts';

export const formulario = crearVista<Formulario>('v_pedido_nuevo', (una) =>
  vistaFormulario(
    una,
    {
      atras: () => atras(),
      tabs: (pagina) => aux.tabs(pagina),
      cliente: () => aux.cliente(),
      fecha: (div) => aux.fecha(div),
      elegir: (lista, codigo) => elegir(una, lista, codigo),
      escribirDescuento: (texto) => escribirDescuento(una, texto),
      dejarDescuento: () => una.poner({ descuento: String(porcentaje(una.estado.descuento)) }),
      buscar_item: () => aux.buscar_item(),
      linea: (linea) => accionesLinea(una, linea),
      gratis: (regalo) => accionesGratis(una, regalo),
      confirmar: () => confirmar(),
      droplist: () => aux.droplist(),
      imagen_nueva: () => imagen_nueva(),
      firma: () => aux.firma(),
      codigo_barras: () => aux.codigo_barras(),
      icons: (numero) => aux.icons(numero),
    },
    totalesDe(una.estado),
  ),
);

/** The last document's form, open or not. */
let ultima: Abierto | undefined;

/** An empty form. What was attached stays with the page. */
function enBlanco(): Formulario {
  const { adjuntos = [], icono } = ultima?.estado ?? {};
  return { ...formularioVacio(), adjuntos, icono };
}

/** Opens an empty form, with what the session and the server know of its head. */
export async function nuevo(): Promise<void> {
  if (!sesion.leer('pedidos_vendedor'))
    return alerta('No tiene permisos de vendedor, consulte con su administrador de sistema.');
  const una = formulario.abrir(enBlanco());
  ultima = una;
  aux.tabs(0);
  await cargar(una, cargarEncabezado(una));
}

/** Waits for what the head needs. Without some of it the form can't stay open. */
async function cargar(una: Abierto, encabezado: Promise<unknown>): Promise<void> {
  try {
    await una.esperar(encabezado);
  } catch (motivo) {
    formulario.cerrar();
    if (!(motivo instanceof Negativa)) throw motivo;
    await alerta(motivo.message, motivo.boton);
  }
}

const enCurso = documentoEnCurso(guardados, formulario, {
  para: ({ cliente }) => cliente?.nombre,
  empezado: ({ cliente, contacto, observaciones, lineas }) =>
    Boolean(cliente || contacto || observaciones || lineas.length),
  cambiado: hayCambios,
});

let buscado = false;

/**
 * Goes on with the document that was being written when the app or the session ended. False when there is none. Who asked
 * for an empty one (`porNuevo`) sees first whose it is.
 */
export async function seguir(porNuevo = false): Promise<boolean> {
  const antes = buscado ? undefined : await enCurso.retomar();
  buscado = true;
  if (!antes) return false;
  const cliente = antes.cliente && conNombres(columnasCliente, antes.cliente);
  const una = formulario.abrir({
    ...formularioVacio(),
    // It wasn't begun just now, also where an earlier version didn't note when.
    inicio: undefined,
    dia: undefined,
    ...antes,
    cliente,
    lineas: antes.lineas.map(deGuardado),
    // One of an earlier version may have a discount, and nobody could take it out here.
    ...(esCotizacion && { descuento: '0' }),
    faltas: [],
  });
  ultima = una;
  // After days nobody remembers it either.
  const deHoy = diaDe(una.estado) === tiempo.fecha(new Date());
  aux.tabs(deHoy && !porNuevo && antes.lineas.length ? 1 : 0);
  await ponerAlDia(una);
  return true;
}

/** The app was left open, and its user is back. */
export async function reanudar(): Promise<void> {
  const una = formulario.actual();
  if (una) await ponerAlDia(una);
}

/** A document with products is lost only when the user says so. */
export async function puedePerderse(): Promise<boolean> {
  const una = formulario.actual();
  if (una && puedePerder(una) && !(await dejarCambios())) return false;
  const dejado = !una || (await descartar(una));
  await enCurso.soltar();
  if (!dejado) await avisarEnDuda();
  return true;
}

/** Leaves the form. After one with products the page begins anew. */
async function atras(): Promise<void> {
  const habia = conLineas();
  if ((await puedePerderse()) && habia) location.reload();
}

/** Has the summary know its totals: what the server hasn't priced yet is priced now. */
async function resumen(una: Abierto): Promise<void> {
  await renovarPrecios(una);
  if (!totalesDe(una.estado)) await calcular(una, { callada: true });
}

/** Sends the document; the form closes when nothing is left to do in it. */
export const confirmar = sinRepetir(async () => {
  const una = formulario.actual();
  if (!una) return;
  await renovarPrecios(una);
  if (una.estado.fecha_entrega) await enviar(una, formulario.cerrar);
  else if (aux.tabs(0)) completo(una);
});

async function imagen_nueva(): Promise<void> {
  const imagen = await tomarImagen();
  if (imagen) adjuntar(imagen);
}

function adjuntar(nuevo: Imagen): void {
  const una = formulario.actual();
  una?.poner({ adjuntos: [...una.estado.adjuntos, nuevo] });
  aux.tabs(0);
  porId('pn_adjuntos')?.lastElementChild?.scrollIntoView({ block: 'center' });
}

/** Only a salesperson's own customers, when the user's rights say so. */
const condicionVendedor = (): Sentencia =>
  sesion.leer('ControlesAnulacion') === '1'
    ? sentencia`AND SALESMAN = ${formulario.actual()?.estado.vendedor ?? ''}`
    : new Sentencia('');

const mensaje = (): Promise<void> =>
  alerta('Edición de factura deshabilitada, usted ya ha agregado productos al pedido.');

/** The customer picker, once it was opened. */
let selector: typeof modcliente | undefined;

const conLineas = (): boolean => Boolean(formulario.actual()?.estado.lineas.length);

type Fechas = Pick<Formulario, 'fecha_pedido' | 'fecha_entrega'>;

/** Tells the user of a delivery before the order, which can't be; nothing when there is none. */
function avisarFechas({ fecha_pedido, fecha_entrega }: Fechas): Promise<void> | undefined {
  return fecha_pedido && fecha_entrega && restaFechas(fecha_pedido, fecha_entrega) < 0
    ? alerta('La fecha de entrega no puede ser anterior a la fecha de pedido')
    : undefined;
}

/** Whether the head is complete, and its dates can be. What was missing before stays marked. */
export function completo(una: Abierto): boolean {
  const { cliente, contacto, vendedor, fecha_pedido, fecha_entrega, moneda, transporte, bodega, faltas } =
    una.estado;
  const listo = exigir(una, {
    cliente,
    contacto,
    vendedor,
    fecha_pedido,
    fecha_entrega: avisarFechas(una.estado) ? '' : fecha_entrega,
    moneda,
    transporte,
    bodega,
  });
  una.poner({ faltas: [...new Set([...(faltas ?? []), ...(una.estado.faltas ?? [])])] });
  if (!listo) cargar(una, cargarListas(una));
  // Without it the customer can't get his discount. The order can go on meanwhile.
  if (una.estado.descuentoMaximo === undefined) cargarDescuento(una, { callada: true });
  cargarDecimales();
  return listo;
}

/** The lines and the summary need a complete head. */
function puedeVer(una: Abierto, pagina: number): boolean {
  if (pagina > 0 && !completo(una)) return false;
  if (pagina === 2 && !conLineas()) {
    alerta('Agrega productos a tu pedido');
    return false;
  }
  if (pagina === 2) resumen(una);
  return true;
}

/** The operations behind the form. */
export const aux = {
  /** Shows a page of the form, if it may. */
  tabs(pagina: number): boolean {
    const una = formulario.actual();
    if (!una || !(vars.opciones.puedeVer ?? puedeVer)(una, pagina)) return false;
    // What was found in the picker was priced for the head as it was.
    if (pagina === 0 && !conLineas()) olvidarHallados();
    elegirPestana(idsFormulario, pagina);
    return true;
  },

  /** Opens the customer picker. */
  async cliente(): Promise<void> {
    if (conLineas()) return mensaje();
    const cargado = await traer(() => import('../customers/modcliente.ts'));
    if (!cargado) return;
    selector = cargado.modcliente;
    selector.fn.iniciar({
      modo: 1,
      edicion: 0,
      div: 'v_pedido_nuevo',
      sql_add: condicionVendedor(),
      clnt_inactivo: sentencia`AND Inactivo = FALSE`,
      modulo: 'pedidos',
      callback: tocarCliente,
    });
  },

  /** Takes the tapped customer for the document, with his currency. */
  cliente_seleccion(): void {
    const { cliente } = vars;
    const una = formulario.actual();
    if (!cliente || !una) return;
    if (cliente.bloqueado) {
      alerta('El Cliente ha sido clasificado para no permitir ingreso de Pedidos.');
      return;
    }
    ligado(una, 'cliente').escribir(cliente);
    if (!vars.opciones.monedaFija)
      una.poner({
        moneda: una.estado.listas.moneda?.some(({ id }) => id === cliente.moneda) ? cliente.moneda : '',
      });
    selector?.aux.atras();
  },

  cliente_detalle(): void {
    if (vars.cliente) selector?.fn.detalles(vars.cliente.codigo);
  },

  mensaje,

  /** Lets the user choose a date of the document. */
  async fecha(div: string): Promise<void> {
    const una = formulario.actual();
    if (!una) return;
    const deEntrega = div === 'pn_fecha_entrega';
    // The delivery that it had may have passed. No price depends on it.
    if (conLineas() && !(deEntrega && retomado(una.estado))) return mensaje();
    if (!deEntrega && sesion.leer('pedidos_fechas') === 'false') return;
    vars.div_fecha = div;
    let elegida = deEntrega ? una.estado.fecha_entrega : una.estado.fecha_pedido;
    do {
      const nueva = await elegirFecha(
        elegida,
        deEntrega ? (vars.opciones.titulo_entrega ?? 'Fecha de entrega') : 'Fecha de pedido',
      );
      if (nueva === undefined) return;
      elegida = nueva;
    } while (!(await aux.aceptar_fecha(elegida)));
  },

  /** Takes the chosen date for its field; false when it can't be. */
  async aceptar_fecha(fecha: string): Promise<boolean> {
    const una = formulario.actual();
    if (!una) return true;
    const campo = vars.div_fecha === 'pn_fecha_entrega' ? 'fecha_entrega' : 'fecha_pedido';
    const aviso = avisarFechas({ ...una.estado, [campo]: fecha });
    if (aviso) {
      await aviso;
      return false;
    }
    ligado(una, campo).escribir(fecha);
    return true;
  },

  /** Opens or closes the action list. */
  droplist: (): void => {
    porId('pn_droplist')?.classList.toggle('show');
  },

  /** Searches a text, by default that of the form's own search box, among the products that may be sold. */
  buscar_item(texto = formulario.actual()?.estado.buscado ?? ''): void {
    const una = formulario.actual();
    // A product is priced for the customer, and the head can't change once there are lines.
    if (!una || vars.opciones.puedeBuscar?.(una) === false || !aux.tabs(1)) return;
    una.poner({ buscado: '' });
    agregar_item(una, texto.trim());
  },

  async codigo_barras(): Promise<void> {
    const codigo = await leerConCamara('Fallo de escáner: ');
    if (codigo) aux.buscar_item(codigo);
    else formulario.actual()?.poner({ buscado: '' });
  },

  /** Marks the icon that was used last. */
  icons: (icono: number): void => formulario.actual()?.poner({ icono }),

  firma: (): void => adjuntos.firmar(adjuntar),
  atras_firma: adjuntos.atras_firma,
  guardar_firma: adjuntos.guardar_firma,
  undo_firma: adjuntos.undo_firma,
};

function tocarCliente(fila: FilaTocada): void {
  vars.cliente = fila.datos;
  alternarOpciones(fila, [
    { nombre: 'Elegir', icono: Check, alTocar: aux.cliente_seleccion },
    { nombre: 'Ver cliente', icono: Search, alTocar: aux.cliente_detalle },
  ]);
}

/** Another transport can change the prices; what else they depend on is locked while there are lines. */
function elegir(una: Abierto, lista: Lista, codigo: string): void {
  una.poner({ [lista]: codigo });
  if (!totalesDe(una.estado)) calcular(una);
}

/** The limit holds for what leaving the field makes of the text. */
function escribirDescuento(una: Abierto, texto: string): void {
  const escrito = porcentaje(texto);
  const permitido = escrito >= 0 && escrito <= (una.estado.descuentoMaximo ?? 0);
  una.poner({ descuento: permitido ? texto.replace(',', '.') : '' });
  if (!totalesDe(una.estado)) calcular(una);
}
