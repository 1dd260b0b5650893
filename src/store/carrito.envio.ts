import { borradoresAlDia } from '../shell/borrador.ts';
import { sesionPerdida } from '../shell/caducidad.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { conAviso } from '../shell/escritura.ts';
import { servicioKiv } from '../shell/peticiones.ts';
import { entregar, explicarFallo, momento } from '../shell/sending/envio.ts';
import { memoriaCerrada } from '../shell/sending/guardados.datos.ts';
import { sesion } from '../shell/sesion.ts';
import {
  contenido,
  encabezado,
  escribirLineas,
  leerDicho,
  leerFactura,
  leerLineas,
  type Notas,
  renglones,
} from './carrito.reglas.ts';
import type { Abierto } from './carrito.ts';
import { carrito_actualizar, carrito_leer } from './carritos.datos.ts';

type Salida = Pick<Notas, 'enviado' | 'salio'>;

/**
 * Notes when the cart left, and with what, on the device too when it lies there. False when another window has sent or
 * deleted it.
 */
async function marcar(una: Abierto, salida: Salida): Promise<boolean> {
  const { id, enviado: antes } = una.estado;
  if (id !== undefined) {
    const fila = await carrito_leer(id);
    const guardado = fila && leerLineas(fila.productos);
    if (!guardado || guardado.enviado !== antes) return false;
    await carrito_actualizar(id, {
      ...fila,
      productos: escribirLineas(guardado.lineas, { lugar: guardado.lugar, ...salida }),
    });
  }
  una.poner(salida);
  return true;
}

/** What left is on the server. The cart has changed since, and goes on as one that never left. */
export const separar = (una: Abierto): Promise<unknown> =>
  marcar(una, { enviado: '', salio: '' }).catch(reportError);

const direccionFactura = ({ estado: { referencia, lineas } }: Abierto): string =>
  servicioKiv('movil_fac_no_confirm', {
    vData1: encabezado({
      vendedor: sesion.leer('pedidos_vendedor'),
      moneda: sesion.leer('QS_MON'),
      sucursal: sesion.leer('id_suc_kiv'),
      referencia,
    }),
    vData2: renglones(lineas),
  });

/**
 * Sends the cart as an invoice, once. The result is what the server said when it took it; nothing after the user has been
 * told why it didn't, or that nobody knows.
 */
export async function facturar(una: Abierto): Promise<string | undefined> {
  const { enviado, salio, lineas } = una.estado;
  const ahora = momento();
  try {
    if (!(await marcar(una, { enviado: ahora, salio: contenido(lineas) }))) {
      await alerta('Este carrito se envió o se eliminó desde otra ventana.');
      return undefined;
    }
    await borradoresAlDia();
  } catch (error) {
    reportError(error);
    await alerta(memoriaCerrada);
    return undefined;
  }
  const envio = await conAviso(() => entregar(direccionFactura(una), leerFactura, ahora));
  const { texto } = envio.solicitud;
  if (envio.fin === 'aceptado') return leerDicho(texto);
  // A refusal says nothing of an earlier attempt, which may have arrived all the same.
  const salida = envio.enviado ? { enviado: envio.enviado, salio: contenido(lineas) } : { enviado, salio };
  await marcar(una, salida).catch(reportError);
  if (!sesionPerdida(texto)) await explicarFallo(envio);
  return undefined;
}
