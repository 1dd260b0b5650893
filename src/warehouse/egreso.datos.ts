import { direccion } from '../platform/red.ts';
import { filasDe, real, texto } from '../shell/filas.ts';
import { sesion } from '../shell/sesion.ts';
import { pedirConSesion } from '../shell/solicitud.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Linea } from './egreso.reglas.ts';

const columnas = { codigo: texto('pr_cod'), gratis: real('uni_gra'), promocion: texto('prom_cod') };

/** What the server gives with each line, in their order; nothing when it doesn't answer. */
export async function WS_Pedido_Precios(bodega: string, lineas: Linea[]) {
  const peticion = {
    corp: sesion.leer('id_emp_kiv'),
    suc: sesion.leer('id_suc_kiv'),
    bodega,
    fecha: tiempo.fecha(new Date()),
    productos: lineas.map(({ codigo, cantidad }) => ({ codigo, cantidad })),
  };
  const cuerpo = new FormData();
  cuerpo.set('vJSON', JSON.stringify(peticion));
  cuerpo.set('vSesion', sesion.leer('sesion_kiv'));
  const lugar = direccion(sesion.leer('ip_kiv'), 'kivmovil/WS_Pedido_Precios');
  const { estado, texto: respuesta } = await pedirConSesion(lugar, { limite: 15_000, cuerpo }).desenlace;
  // The first element has the totals of a sale.
  return estado === 200 ? filasDe(respuesta, columnas, { porLugar: true })?.slice(1) : undefined;
}
