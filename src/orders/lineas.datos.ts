import { type Desenlace, direccion } from '../platform/red.ts';
import { limitePrecios } from '../products/productos.datos.ts';
import { type Columna, filasDe, real, texto } from '../shell/filas.ts';
import { sesion } from '../shell/sesion.ts';
import { pedirConSesion } from '../shell/solicitud.ts';
import { peticionPrecios } from './documento.reglas.ts';
import type { order_pricing_request, PreciosRecibidos } from './lineas.reglas.ts';
import type { Documento } from './pedidos.tipos.ts';

/** A value that goes back to the server as it came; nothing when the server didn't send it. */
const tal = (columna: string): Columna<string | number | undefined> => ({
  ...texto(columna),
  leer: (valor) => (valor === undefined || typeof valor === 'number' ? valor : texto(columna).leer(valor)),
});

const totales = {
  sub_tot_1: real('sub_tot_1'),
  val_descuen: real('val_descuen'),
  sub_tot_2: real('sub_tot_2'),
  tot_impuesto: real('tot_impuesto'),
  tot_fin: real('tot_fin'),
};

const linea = {
  pr_cod: texto('pr_cod'),
  uni_gra: real('uni_gra'),
  prom_cod: texto('prom_cod'),
  imp1: texto('imp1'),
  pr_incimp: tal('pr_incimp'),
  pr_precio_alt: tal('pr_precio_alt'),
  pr_tipo_precio: tal('pr_tipo_precio'),
  pr_preciovta_orig: tal('pr_preciovta_orig'),
  pr_desc_cliente: tal('pr_desc_cliente'),
  pr_dsctomaxlineagp: tal('pr_dsctomaxlineagp'),
  pr_dsctolineagp: tal('pr_dsctolineagp'),
  pr_preciofinal_con_dscto: tal('pr_preciofinal_con_dscto'),
};

/** What the server needs to price a document of the session's branch. */
export const peticionDe = (documento: Documento): order_pricing_request =>
  peticionPrecios(documento, { corp: sesion.leer('id_emp_kiv'), suc: sesion.leer('id_suc_kiv') });

/** Has the server price a whole document. Without prices there is only how the request ended. */
export async function pedirPrecios(
  documento: order_pricing_request,
): Promise<{ precios?: PreciosRecibidos; solicitud: Desenlace }> {
  const cuerpo = new FormData();
  cuerpo.set('vJSON', JSON.stringify(documento));
  cuerpo.set('vSesion', sesion.leer('sesion_kiv'));
  const lugar = direccion(sesion.leer('ip_kiv'), 'kivmovil/WS_Pedido_Precios');
  const limite = limitePrecios(documento.productos.length);
  const solicitud = await pedirConSesion(lugar, { limite, cuerpo }).desenlace;
  const [suma] = (solicitud.estado === 200 && filasDe(solicitud.texto, totales)) || [];
  if (!suma || Number.isNaN(suma.tot_fin)) return { solicitud };
  // A line is known by its place, after the totals.
  const [, ...lineas] = filasDe(solicitud.texto, linea, { porLugar: true }) ?? [];
  return { precios: { totales: suma, lineas }, solicitud };
}
