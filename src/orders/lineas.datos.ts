import { direccion, pedir } from '../platform/red.ts';
import { alerta, alertDismissed } from '../shell/dialogs/dialogos.ts';
import { leerFilas } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import type { order_pricing_reply } from './lineas.reglas.ts';

/** What a document is priced by. */
export interface order_pricing_request {
  corp: string;
  suc: string;
  cliente: string;
  lista: string | number;
  bodega: string;
  transporte: string;
  moneda: string;
  /** The day of the request, dd/mm/yyyy. */
  fecha: string;
  /** The discount as it was typed. */
  descuento: string;
  productos: { codigo: string; cantidad: number }[];
}

/** Prices a whole document. Nothing comes back when there are no prices, and the user is told if `avisar` says so. */
export async function pedirPrecios(
  documento: order_pricing_request,
  avisar: () => boolean,
): Promise<order_pricing_reply | undefined> {
  const cuerpo = new FormData();
  cuerpo.set('vJSON', JSON.stringify(documento));
  cuerpo.set('vSesion', sesion.leer('sesion_kiv'));
  const lugar = direccion(sesion.leer('ip_kiv'), 'kivmovil/WS_Pedido_Precios');
  const solicitud = await pedir(lugar, { limite: 15_000, cuerpo }).desenlace;
  const respuesta = solicitud.estado === 200 ? leerFilas<object>(solicitud.texto) : undefined;
  if (respuesta?.[0] && 'tot_fin' in respuesta[0]) return respuesta as order_pricing_reply;
  if (avisar())
    alerta(
      'No se pudieron calcular los precios. Se calcularán de nuevo con el próximo cambio o al enviar.',
    ).then(alertDismissed);
  return undefined;
}
