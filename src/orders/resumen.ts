import { alerta, confirmar as preguntar } from '../shell/dialogs/dialogos.ts';
import { conEspera, sinRepetir } from '../shell/espera.ts';
import { escribir, porId } from '../shell/fragmento.ts';
import { verVista } from '../shell/pila.ts';
import { trasRotulo } from '../shell/sending/envio.reglas.ts';
import { avisoPosible, type EnvioHecho, enviarDocumento, explicarFallo } from '../shell/sending/envio.ts';
import type { Cambios } from '../shell/sending/guardados.datos.ts';
import { textoPosicion } from '../shell/sending/guardados.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { terminarEnvio } from './correo.ts';
import { type Encabezado, lineasNuevas } from './envio.reglas.ts';
import { vars } from './estado.ts';
import { elegido, valor } from './formulario.campos.ts';
import { type ClienteGuardado, direccionEnvio, guardados } from './guardados.datos.ts';
import { calcular, descuento } from './lineas.ts';
import { esCotizacion, modo } from './modo.ts';

/** Fills the counts of the summary; its amounts come with the prices. */
export function resumen(): void {
  escribir('pn_moneda2', elegido('pn_moneda')?.nombre ?? '');
  escribir('pn_articulos', vars.lineas.length);
  escribir('pn_piezas', sumar(vars.lineas.map(({ cantidad }) => Number(cantidad))));
  escribir('pn_fact_desc', descuento());
}

/** Adds without the errors of binary fractions. */
const sumar = (numeros: number[]) => Number(numeros.reduce((suma, uno) => suma + uno, 0).toFixed(6));

/** What the form says, but for its lines. */
function leerEncabezado(): Encabezado & { cliente: ClienteGuardado } {
  const { c1 = '', c2 = '', c4 = '' } = vars.elegido ?? {};
  const codigo = (id: string) => elegido(id) ?? { id: '', nombre: '' };
  return {
    cliente: { id: c1, nombre: c2, lista: c4 },
    vendedor: codigo('pn_vendedor'),
    bodega: codigo('pn_bodega'),
    moneda: codigo('pn_moneda'),
    transp: codigo('pn_transporte'),
    fecha_pedido: valor('pn_fecha_pedido'),
    fecha_entrega: valor('pn_fecha_entrega'),
    hora: vars.hora,
    contacto: valor('pn_contacto'),
    observaciones: valor('pn_observaciones'),
    descuento: String(descuento()),
  };
}

const importe = (id: string) => porId(id)?.textContent ?? '';

/** The document as it waits on the device. */
function filaPendiente(encabezado: ReturnType<typeof leerEncabezado>): Cambios {
  const { cliente, vendedor, bodega, moneda, transp, hora: _, ...textos } = encabezado;
  return {
    ...textos,
    vendedor: JSON.stringify(vendedor),
    cliente: JSON.stringify({ ...cliente, email: vars.elegido?.c12 }),
    bodega: JSON.stringify(bodega),
    moneda: JSON.stringify(moneda),
    transp: JSON.stringify(transp),
    iva: importe('pn_fact_8'),
    total: importe('pn_fact_9'),
    geo_inicio: textoPosicion(sesion.leer('geo_ped') === 'true' ? vars.geo_inicio : undefined),
    productos: JSON.stringify(vars.lineas),
    fecha: tiempo.fecha(new Date()),
  };
}

interface Intento {
  hecho: EnvioHecho | undefined;
  /** Where the document lies on the device. */
  id: number | undefined;
}

/**
 * Sends the document of the form. It is put on the device before it leaves: if the app dies on the way, the user
 * finds it among the waiting ones, with the word that the server may have it.
 */
async function enviar(): Promise<Intento> {
  const encabezado = leerEncabezado();
  const fila = filaPendiente(encabezado);
  const id = await guardados.guardar(fila).catch((error) => {
    reportError(error);
    return undefined;
  });
  const hecho = await enviarDocumento({
    guardados,
    id,
    direccion: direccionEnvio(encabezado, lineasNuevas(vars.lineas, esCotizacion)),
    numero: trasRotulo(modo.rotuloNumero),
    copia: (id_pedido) => ({
      ...fila,
      cliente: JSON.stringify(encabezado.cliente),
      geo_fin: fila.geo_inicio,
      id_pedido,
    }),
  });
  return { hecho, id };
}

/** The document is on its way, or its user is being asked what to do with it; it lies on the device meanwhile. */
let enManos = false;

/** Asks, sends, and leaves the form when the server has numbered the document or the user keeps it for later. */
export const confirmar = sinRepetir(async () => {
  // Without prices the question to keep the order will say enough.
  if (vars.sinPrecios) await calcular({ avisar: false });
  if (!(await preguntar(`¿Esta seguro de realizar ${vars.modulo_selec}?`, 'OK'))) return;
  enManos = true;
  await conEspera(enviar)
    .then(terminar)
    .finally(() => {
      enManos = false;
    });
});

async function terminar({ hecho, id }: Intento): Promise<void> {
  if (hecho?.fin === 'aceptado') {
    vars.lineas = [];
    await vars.alGuardar();
    terminarEnvio(hecho.numero, vars.elegido?.c12 ?? '');
  } else if (hecho) await atenderFallo(hecho, id);
}

const preguntaGuardar =
  'No existe comunicación al KIV3 ERP desea guardar el pedido en el Móvil para enviarlo más tarde, el pedido no podrá ser editado una vez guardado ya que pueden haber cambiado precios!';

/** An order that the server didn't answer can be kept. After a refusal the form stays, to be mended. */
async function atenderFallo(hecho: EnvioHecho, id: number | undefined): Promise<void> {
  const { estado } = hecho.solicitud;
  const sinServidor = hecho.fin === 'sin respuesta' && estado !== 404 && (estado !== 200 || hecho.motivo);
  let conservar = false;
  if (sinServidor && !esCotizacion) {
    const aviso = hecho.pudoLlegar ? `\n\n${avisoPosible()}` : '';
    const respuesta = preguntar(preguntaGuardar + aviso, 'OK');
    // Comes over the question, which then still waits.
    explicarFallo(hecho, { conAviso: false, boton: 'OK' });
    conservar = await respuesta;
  } else explicarFallo(hecho, { boton: 'OK' });
  if (conservar) await guardar(id);
  else if (id !== undefined) await guardados.eliminar([id]).catch(reportError);
}

/** What becomes of an open order when its user has to log in again: it can wait on the device, as without a server. */
export async function rescatar(): Promise<void> {
  if (esCotizacion || enManos || !vars.lineas.length) return;
  if (await preguntar(preguntaGuardar, 'OK')) await guardar();
}

/** Keeps the document of the form, to be sent later. With an `id` it is on the device already. */
export async function guardar(id?: number): Promise<void> {
  try {
    if (id === undefined) await guardados.guardar(filaPendiente(leerEncabezado()));
  } catch (error) {
    reportError(error);
    await alerta('No se pudo guardar el pedido en este dispositivo. Sigue en la pantalla.');
    return;
  }
  vars.lineas = [];
  await vars.alGuardar();
  verVista('v_menu');
}
