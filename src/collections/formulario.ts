import { Check, Search } from 'lucide';
import { columnasCliente, type FilaCliente } from '../customers/modcliente.datos.ts';
import type { FilaTocada, modcliente } from '../customers/modcliente.ts';
import { posicionActual } from '../platform/posicion.ts';
import { leerMonedas, nombreMoneda } from '../shell/company/monedas.datos.ts';
import { elegirFecha } from '../shell/dialogs/calendario.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { sinRepetir } from '../shell/espera.ts';
import { conNombres } from '../shell/filas.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { redondear } from '../shell/numeros.ts';
import { verVista } from '../shell/pila.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { exigir, ligado } from '../shell/record/formulario.ts';
import { documentoEnCurso } from '../shell/sending/encurso.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { traer } from '../shell/traer.ts';
import { crearVista } from '../shell/vista.ts';
import { cambioDesde, diaDe, enviar, hayCambios, soltar } from './envio.ts';
import { type Abierto, type Formulario, formularioVacio } from './estado.ts';
import { conCantidad, conPagos, diferencia, type Factura, porElTotal } from './facturas.reglas.ts';
import { type CampoPago, type CodigoForma, camposPago, formaDe } from './formas.ts';
import { columnasCuota, leerCobradores, leerCuotas, leerSaldo, leerSubtipos } from './formulario.datos.ts';
import { vistaFormulario } from './formulario.vistas.ts';
import { guardados } from './guardados.datos.ts';
import { aux as contadores } from './guardados.ts';

const formulario = crearVista<Formulario>('v_cobro_nuevo', (una) =>
  vistaFormulario(una, {
    atras: () => atras(),
    tabs: (pagina) => aux.tabs(pagina),
    cliente: () => aux.cliente(),
    valor_calc: () => aux.valor_calc(),
    fecha: (div) => aux.fecha(div),
    forma_pago: (forma) => forma_pago(forma),
    cargarFacturas: () => cargarFacturas(una),
    elegir: ({ num }) => una.poner({ elegida: num === una.estado.elegida ? undefined : num }),
    aplicarValor: (factura) => pagar(una, factura, porElTotal(factura, una.estado.cb_valor)),
    teclear: (factura) => teclearPago(una, factura),
    quitar: (factura) => pagar(una, factura, 0),
    confirmar: () => confirmar(),
  }),
);

/** Opens an empty form, with what the session and the server know of it. One that is being written comes first. */
export async function nuevo(): Promise<void> {
  const empezado = formulario.actual();
  // Who asked for an empty one sees whose it is.
  empezado?.poner({ pestana: 0 });
  if (empezado) return verVista('v_cobro_nuevo');
  if (!sesion.leer('pedidos_vendedor'))
    return alerta('No tiene permisos de vendedor, consulte con su administrador de sistema.');
  // The picker knows what its customers owed before.
  selector?.aux.vaciar();
  const una = formulario.abrir(formularioVacio());
  forma_pago('CK');
  await una.esperar(Promise.all([tomarPosicion(una), cargarCobradores(una), cargarMonedas(una)]));
}

async function tomarPosicion(una: Abierto): Promise<void> {
  if (sesion.leer('geo_ped') !== 'true') return;
  const geo_inicio = await posicionActual(5000);
  if (geo_inicio) return una.poner({ geo_inicio });
  if (formulario.actual() === una) formulario.cerrar();
  await alerta('GPS desactivado.\nActive la geolocalización y vuelva a intentar.', 'ok');
}

const cargarCobradores = (una: Abierto): Promise<void> =>
  cargarLista(una, 'cb_cobrador', {
    leer: leerCobradores,
    guardar: (cobradores) => ({ cobradores }),
    inicial: (cobradores) => cobradores.find(({ id }) => id === sesion.leer('pedidos_vendedor'))?.id ?? '',
  });

/** Money isn't taken before it's known who collects it. Where nobody knows, the user has been told why. */
async function conCobradores(una: Abierto, seguir: () => void): Promise<void> {
  await una.esperar(cargarCobradores(una));
  if (una.estado.cobradores && una.visible()) seguir();
}

/** The customer's own currency, if the company takes it; before there is a customer, its first one. */
const monedaPara = (cliente: FilaCliente | undefined, monedas: Formulario['monedas'] = []): string =>
  (cliente ? monedas.find(({ id }) => id === cliente.moneda) : monedas[0])?.id ?? '';

const cargarMonedas = (una: Abierto): Promise<void> =>
  cargarLista(una, 'pn_moneda', {
    leer: leerMonedas,
    guardar: (monedas) => ({ monedas }),
    inicial: (monedas) => monedaPara(una.estado.pn_cliente, monedas),
  });

const cargarSubtipos = (una: Abierto): Promise<void> =>
  cargarLista(una, 'cb_form_pago1', {
    leer: () => leerSubtipos(una.estado.cb_form_pago),
    guardar: (subtipos) => ({ subtipos }),
    segun: 'cb_form_pago',
  });

/** Chooses a form of payment, and offers what the company takes of it. */
async function forma_pago(forma: CodigoForma): Promise<void> {
  const una = formulario.actual();
  if (!una) return;
  una.poner({ cb_form_pago: forma, subtipos: undefined, cb_form_pago1: '' });
  await cargarSubtipos(una);
}

/** Whether the payment is told completely. What is missing stays marked until it's filled. */
function completo(una: Abierto): boolean {
  const { estado } = una;
  const { cb_cheque, cb_form_pago, cb_form_pago1, monedas, subtipos } = estado;
  const { pn_cliente, cb_valor, cb_fecha_cobro, pn_moneda, pn_observaciones } = estado;
  const exigidos = formaDe(cb_form_pago).exige.map((campo) => [campo, estado[campo]]);
  const requisitos = {
    pn_cliente,
    cb_valor,
    cb_fecha_cobro,
    pn_moneda,
    cb_form_pago1,
    ...Object.fromEntries(exigidos),
    ...(cb_form_pago === 'CK' && { cb_cheque: /^\s*\d+\s*$/.test(cb_cheque) }),
    pn_observaciones,
  };
  if (Object.values(requisitos).every(Boolean)) return exigir(una, {});
  una.poner({ pestana: 0 });
  exigir(una, requisitos);
  if (!cb_form_pago1) alerta('Debe seleccionar un Subtipo de forma de cobro');
  // Lists that didn't come are asked for again: without them there is nothing to choose.
  if (!subtipos) cargarSubtipos(una);
  if (!monedas) cargarMonedas(una);
  return false;
}

async function cargarFacturas(una: Abierto): Promise<void> {
  const { pn_cliente: cliente } = una.estado;
  if (!cliente) return;
  una.poner({ leidas: false });
  const cuotas = await una.esperar(leerCuotas(cliente.clave));
  if (una.estado.pn_cliente?.clave !== cliente.clave) return;
  const { facturas } = una.estado;
  // Those of before stay in sight when none come, and are asked for again.
  if (!cuotas) return una.poner({ leidas: !facturas });
  const nuevas = conPagos(cuotas, facturas ?? []).map((cuota, num) => ({
    ...cuota,
    num,
    moneda: nombreMoneda(cuota.codigoMoneda, una.estado.monedas),
  }));
  una.poner({ facturas: nuevas, leidas: true });
}

/** Pays so much of an invoice. */
function pagar(una: Abierto, { num, deuda }: Factura, cantidad: number | string): void {
  if (Number.isNaN(deuda)) {
    alerta('El servidor no dijo cuánto se debe de esta factura.');
    return;
  }
  const facturas = una.estado.facturas?.map((otra) =>
    otra.num === num ? conCantidad(otra, cantidad) : otra,
  );
  una.poner({ facturas, elegida: undefined });
}

/** What is less than a cent is nothing. */
const nada = (numero: number) =>
  Number(redondear(numero, 2)) === 0 ? 'El valor no puede ser 0.' : undefined;

async function teclearPago(una: Abierto, factura: Factura): Promise<void> {
  // A balance may have more decimals than are shown, and its collector types what he reads.
  const maximo = Math.max(factura.deuda, Number(redondear(factura.deuda, 2)));
  const cantidad = await teclearNumero({
    inicio: factura.cantidad,
    nombre: `${factura.documento} ${factura.referencia}`,
    unidad: factura.moneda,
    modo: 'cobros',
    revisar: (numero) =>
      numero > maximo ? 'El valor ingresado no puede ser mayor al valor de factura' : nada(numero),
  });
  if (cantidad !== undefined) pagar(una, factura, porElTotal(factura, redondear(cantidad, 2)));
}

/** The customer picker, once it was opened. Most visits to the page do without it. */
let selector: typeof modcliente | undefined;

/** The customer last tapped in the picker. */
let tocado: FilaCliente | undefined;

const aux = {
  /** Shows a page of the form, if it may. The summary opens only when all the money has its invoice. */
  async tabs(pagina: number): Promise<void> {
    const una = formulario.actual();
    if (!una || (pagina > 0 && !completo(una))) return;
    if (pagina > 0 && !una.estado.cobradores) return conCobradores(una, () => aux.tabs(pagina));
    if (pagina === 2 && una.estado.facturas && !una.estado.leidas) await cargarFacturas(una);
    const { facturas, leidas, cb_valor } = una.estado;
    if (pagina === 2 && !(facturas?.length && diferencia(cb_valor, facturas) === 0)) {
      alerta('¡La diferencia debe ser igual a 0!');
      return;
    }
    una.poner({ pestana: pagina, elegida: undefined });
    if (pagina === 1 && !(facturas && leidas)) cargarFacturas(una);
  },

  /** Opens the customer picker, with those who owe something. */
  async cliente(): Promise<void> {
    if (formulario.actual()?.estado.facturas?.length) return aux.mensaje();
    const cargado = await traer(() => import('../customers/modcliente.ts'));
    if (!cargado) return;
    selector = cargado.modcliente;
    selector.fn.iniciar({
      modo: 1,
      edicion: 0,
      div: 'v_cobro_nuevo',
      modulo: 'cobros',
      sql_cobros: sentencia`AND Balance <> 0 AND INACTIVO = FALSE`,
      callback: tocarCliente,
    });
  },

  /** Takes the tapped customer for the collection, with its currency. */
  cliente_seleccion(): void {
    const una = formulario.actual();
    if (!una || !tocado) return;
    ligado(una, 'pn_cliente').escribir(tocado);
    una.poner({ facturas: undefined });
    const moneda = monedaPara(tocado, una.estado.monedas);
    if (moneda) ligado(una, 'pn_moneda').escribir(moneda);
    else una.poner({ pn_moneda: '' });
    selector?.aux.atras();
  },

  cliente_detalle(): void {
    if (tocado) selector?.fn.detalles(tocado.codigo);
  },

  mensaje: (): Promise<void> =>
    alerta('Edición de cobro deshabilitada, usted ya ha agregado facturas al cobro.'),

  /** Asks how much was collected. */
  async valor_calc(): Promise<void> {
    const una = formulario.actual();
    if (!una) return;
    const valor = await teclearNumero({
      inicio: una.estado.cb_valor,
      nombre: 'Valor',
      modo: 'cobros_calc',
      revisar: nada,
    });
    if (valor !== undefined) ligado(una, 'cb_valor').escribir(redondear(valor, 2));
  },

  /** Lets the user choose a date of the payment. */
  async fecha(div: CampoPago): Promise<void> {
    const una = formulario.actual();
    if (!una) return;
    const campo = camposPago[div];
    const elegida = await elegirFecha(una.estado[div], 'titulo' in campo ? campo.titulo : undefined);
    if (elegida !== undefined) ligado(una, div).escribir(elegida);
  },
};

function tocarCliente(fila: FilaTocada): void {
  tocado = fila.datos;
  alternarOpciones(fila, [
    { nombre: 'Elegir', icono: Check, alTocar: aux.cliente_seleccion },
    { nombre: 'Ver cliente', icono: Search, alTocar: aux.cliente_detalle },
  ]);
}

/** A collection with invoices is lost only when the user says so. */
export async function puedePerderse(): Promise<boolean> {
  const una = formulario.actual();
  if (!una) return true;
  if (hayCambios(una) && !(await dejarCambios())) return false;
  await soltar(una);
  return enCurso.soltar();
}

const enCurso = documentoEnCurso(guardados, formulario, {
  para: ({ pn_cliente }) => pn_cliente?.nombre,
  empezado: ({ pn_cliente, cb_valor, pn_observaciones, ...pago }) =>
    Boolean(pn_cliente || cb_valor || pn_observaciones) ||
    Object.keys(camposPago).some((campo) => pago[campo as CampoPago]),
  cambiado: cambioDesde,
});

/** A form that an earlier version kept calls the values of its invoices by their places. */
const conCuotas = <E extends Pick<Formulario, 'facturas'>>(uno: E): E => ({
  ...uno,
  facturas: uno.facturas?.map((una) => conNombres(columnasCuota, una)),
});

/** Goes on with the collection that was being written when the app or the session ended. */
export async function retomar(): Promise<void> {
  const antes = await enCurso.retomar();
  if (!antes) return;
  const pn_cliente = antes.pn_cliente && conNombres(columnasCliente, antes.pn_cliente);
  const puesto = antes.puesto && JSON.stringify(conCuotas(JSON.parse(antes.puesto)));
  const una = formulario.abrir({ ...formularioVacio(), ...conCuotas(antes), pn_cliente, puesto, faltas: [] });
  if (antes.cb_fecha_cobro === tiempo.fecha(new Date())) return;
  // Days later nobody remembers whose it is. What wasn't kept is of today now, and its customer may owe less.
  const cb_fecha_cobro = diaDe(antes);
  const comoEra = cb_fecha_cobro === antes.cb_fecha_cobro;
  una.poner({ pestana: 0, cb_fecha_cobro, leidas: antes.leidas && comoEra });
  if (!comoEra) ponerSaldo(una);
}

/** Shows what the customer owes by now. Out of reach the balance of before stays. */
async function ponerSaldo(una: Abierto): Promise<void> {
  const { pn_cliente: cliente } = una.estado;
  if (!cliente) return;
  const saldo = await leerSaldo(cliente.clave);
  if (!Number.isNaN(saldo) && una.estado.pn_cliente === cliente)
    una.poner({ pn_cliente: { ...cliente, saldo } });
}

async function salir(): Promise<void> {
  formulario.cerrar();
  await contadores.contador();
}

async function atras(): Promise<void> {
  if (await puedePerderse()) await salir();
}

/** Sends the collection; the form closes when nothing is left to do in it. */
const confirmar = sinRepetir(async () => {
  const una = formulario.actual();
  if (!una) return;
  await enviar(una, salir);
});
