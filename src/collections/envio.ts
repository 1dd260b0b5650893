import { sesionPerdida } from '../shell/caducidad.ts';
import type { Codigo } from '../shell/company/monedas.datos.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { conAviso } from '../shell/escritura.ts';
import { number_format } from '../shell/numeros.ts';
import { hayRecibos } from '../shell/printing/recibos.ts';
import {
  avisoPosible,
  type EnvioHecho,
  enviarDocumento,
  explicarFallo,
  palabrasDe,
  preguntarEnvio,
} from '../shell/sending/envio.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { textoPosicion } from '../shell/sending/guardados.reglas.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Cobro, numeroCorto, sinNumero } from './envio.reglas.ts';
import { type Abierto, type Formulario, saldoDe } from './estado.ts';
import { diferencia, pagadas } from './facturas.reglas.ts';
import { columnasPago, formaDe } from './formas.ts';
import {
  cambiosRealizado,
  canal,
  direccionCobro,
  enDisco,
  guardados,
  horaCobro,
  nombreCobro,
} from './guardados.datos.ts';
import { imprimirRecibo, type ReciboGuardado } from './recibo.ts';
import { vigilarDeuda } from './vigilancia.ts';

const { pendientes } = guardados.tablas;

const elegido = (codigos: Codigo[] | undefined, codigo: string): Codigo =>
  codigos?.find(({ id }) => id === codigo) ?? { id: '', nombre: '' };

function detalleDe(uno: Formulario): Cobro['detalle'] {
  if (uno.cb_form_pago === 'EF') return { num_ck: '', fecha: uno.cb_fecha_cobro };
  const campos = Object.entries(formaDe(uno.cb_form_pago).detalle);
  return Object.fromEntries(campos.map(([nombre, campo]) => [nombre, uno[campo]]));
}

const hoy = () => tiempo.fecha(new Date());

/** Whether it waits on the device, also without its form. */
const guardado = ({ id, puesto }: Formulario): boolean => id !== undefined && puesto !== '';

/** The day of a collection: today, unless it was kept. */
export const diaDe = (uno: Formulario): string => (guardado(uno) ? uno.cb_fecha_cobro : hoy());

/** The collection of the form as it leaves now. */
const cobroDe = (uno: Formulario): Cobro => ({
  cliente: uno.pn_cliente?.codigo ?? '',
  fecha: diaDe(uno),
  moneda: uno.pn_moneda,
  forma: uno.cb_form_pago,
  subtipo: uno.cb_form_pago1,
  nombre: uno.cb_nombre,
  cedula: uno.cb_cedula,
  telefono: uno.cb_telf,
  observaciones: uno.pn_observaciones,
  valor: uno.cb_valor,
  cobrador: uno.cb_cobrador,
  facturas: pagadas(uno.facturas ?? []),
  detalle: detalleDe(uno),
});

/** The same as it's kept on the device. */
function filaDe(uno: Formulario) {
  const { pn_cliente: cliente, facturas = [] } = uno;
  const { columna, nombre } = formaDe(uno.cb_form_pago);
  const cobrador = elegido(uno.cobradores, uno.cb_cobrador);
  const detalles = Object.fromEntries(
    columnasPago.map((una) => [una, una === columna ? JSON.stringify(detalleDe(uno)) : '']),
  ) as Record<(typeof columnasPago)[number], string>;
  return {
    ...detalles,
    cliente: JSON.stringify({ id: cliente?.codigo, nombre: cliente?.nombre, lista: cliente?.lista }),
    saldo: saldoDe(uno),
    valor: uno.cb_valor,
    fecha_cobro: diaDe(uno),
    moneda: JSON.stringify(elegido(uno.monedas, uno.pn_moneda)),
    form_pago: JSON.stringify({ id: uno.cb_form_pago, nombre }),
    form_pago1: JSON.stringify(elegido(uno.subtipos, uno.cb_form_pago1)),
    nombre: uno.cb_nombre,
    cedula: uno.cb_cedula,
    telefono: uno.cb_telf,
    facturas: enDisco(pagadas(facturas)),
    diferencia: number_format(diferencia(uno.cb_valor, facturas), 2),
    observaciones: uno.pn_observaciones,
    geo_inicio: textoPosicion(sesion.leer('geo_ped') === 'true' ? uno.geo_inicio : undefined),
    nomb_pago: uno.cb_form_pago,
    hora: horaCobro(),
    cobrador: JSON.stringify(cobrador.id ? cobrador : { id: ' ', nombre: ' ' }),
  };
}

/** The collection as a text that tells whether anything in it was changed. */
const huella = (uno: Formulario): string => JSON.stringify({ ...cobroDe(uno), fecha: '' });

/** Whether the collection was changed since it left last. */
export const cambioDesde = (uno: Formulario): boolean => uno.puesto !== '' && uno.puesto !== huella(uno);

interface Salida {
  hecho: EnvioHecho;
  /** What the device keeps of an accepted collection, and its receipt shows. */
  copia?: ReciboGuardado | undefined;
}

async function sacar(una: Abierto, yaLlego: boolean): Promise<Salida> {
  const { id, enviado } = una.estado;
  // What the user found on the server is what was sent, whatever the form says by now.
  const enviada = yaLlego && id !== undefined ? await leido(guardados.fila(pendientes, id)) : undefined;
  const fila = enviada ?? filaDe(una.estado);
  const esperaba = guardado(una.estado);
  let copia: Salida['copia'];
  const cambiado = cambioDesde(una.estado);
  const hecho = await enviarDocumento(canal, {
    id,
    enviado,
    fila,
    yaLlego,
    cambiado,
    direccion: direccionCobro(cobroDe(una.estado)),
    alSalir: (sale) => una.poner({ sale, cb_fecha_cobro: fila.fecha_cobro }),
    alAnotar: (anotado) => una.poner({ id: anotado, puesto: huella(una.estado) }),
    vigilancia: vigilarDeuda(
      una.estado.pn_cliente?.codigo ?? '',
      pagadas(una.estado.facturas ?? []),
      cambiado ? undefined : id,
    ),
    copia(numero) {
      const fecha_cobro = esperaba ? fila.fecha_cobro : hoy();
      copia = { ...fila, ...cambiosRealizado(numero, fila), fecha_cobro };
      return { ...copia, geo_fin: fila.geo_inicio };
    },
  });
  // A refused collection is only kept as long as its form, unless an earlier attempt may have arrived.
  const espera = hecho.fin === 'sin respuesta' || hecho.enviado !== '';
  una.poner({ id: hecho.id, enviado: hecho.enviado, puesto: espera ? huella(una.estado) : '' });
  return { hecho, copia };
}

/**
 * Asks and sends, until the server has the collection or the user gives up. `salir` closes the form when nothing is left
 * to do in it; otherwise it stays open, to be mended and sent again.
 */
export async function enviar(una: Abierto, salir: () => Promise<void>): Promise<void> {
  for (let otraVez = true; otraVez; ) {
    const pregunta = `¿Está seguro de realizar el cobro?\n\n${nombreCobro(filaDe(una.estado))}`;
    const respuesta = await preguntarEnvio(pregunta, una.estado.enviado);
    if (!respuesta) return;
    const yaLlego = respuesta === 'ya llegó';
    const sinCambios = yaLlego && cambioDesde(una.estado);
    const salida = await una.esperar(conAviso(() => sacar(una, yaLlego)));
    if (salida.hecho.fin === 'aceptado') {
      salir();
      if (sinCambios) await alerta('El KIV3 tiene el cobro como estaba al salir, sin tus últimos cambios.');
      return ofrecerRecibo(salida);
    }
    otraVez = await quiereRepetir(una, salida.hecho);
    // Another page has the collection now.
    if (salida.hecho.fin === 'ajeno') await salir();
  }
}

const sinServidor =
  'No se puede realizar el Cobro, verifique su conexión a internet. ¿Desea intentar nuevamente?';

const guardarlo = '¿Guardar el cobro en este dispositivo para enviarlo más tarde?';

const enEspera = 'El cobro espera en "Cobros por confirmar". Desde ahí puedes enviarlo más tarde.';

/** Tells what went wrong. Only where no answer came there is something to repeat as it is. */
async function quiereRepetir(una: Abierto, hecho: EnvioHecho): Promise<boolean> {
  if (hecho.fin !== 'sin respuesta') {
    await explicarFallo(hecho);
    // Somebody else may have collected the same invoices.
    una.poner({ leidas: false });
    return false;
  }
  if (hecho.solicitud && sesionPerdida(hecho.solicitud.texto)) return false;
  if (hecho.motivo || palabrasDe(hecho)) await explicarFallo(hecho, { aviso: '' });
  // Without a request it was the device that couldn't note it.
  if (!hecho.solicitud) return false;
  if (await confirmar(sinServidor + avisoPosible(hecho), 'OK')) return true;
  if (hecho.id === undefined)
    await alerta(
      'El cobro no se pudo guardar en este dispositivo. Sigue en la pantalla: no la cierres hasta enviarlo.',
    );
  else if (hecho.enviado || (await confirmar(guardarlo, 'Guardar', 'No guardar'))) await alerta(enEspera);
  // It goes with its form.
  else una.poner({ puesto: '' });
  return false;
}

async function ofrecerRecibo({ copia }: Salida): Promise<void> {
  if (!copia) return;
  const id_cobro = numeroCorto(copia.id_cobro);
  const cobro = id_cobro === sinNumero ? 'Cobro' : `Cobro # ${id_cobro}`;
  // Elsewhere the question says that the server has it, and its number.
  if (!hayRecibos()) return modmensajes.fn.mensaje(`${cobro} enviado`, 'var(--bien)', 6000);
  const pregunta =
    id_cobro === sinNumero
      ? '¿Desea imprimir el Cobro? El recibo saldrá sin número.'
      : `¿Desea imprimir el ${cobro}?`;
  if (await confirmar(pregunta)) await imprimirRecibo({ ...copia, id_cobro }, 'after sending');
}

/** Whether the form has something that leaving it would lose. */
export const hayCambios = ({ estado }: Abierto): boolean =>
  Boolean(estado.facturas?.length) && (estado.id === undefined || estado.puesto !== huella(estado));

/** The form is left. A refused collection goes with it; one that waits to be sent stays. */
export async function soltar({ estado, poner }: Abierto): Promise<void> {
  if (estado.id !== undefined && !estado.puesto) await guardados.eliminar([estado.id]).catch(reportError);
  poner({ id: undefined });
}
