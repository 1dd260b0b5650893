import { trasRotulo } from '../shell/sending/envio.reglas.ts';
import { pantallasDocumentos } from '../shell/sending/guardados.ts';
import { tiempo } from '../shell/tiempo.ts';
import { mostrarLugar } from '../tracking/lugar_documento.ts';
import { terminarEnvio } from './correo.ts';
import { direccionGuardado, guardados, leerRegistros } from './guardados.datos.ts';
import { detalleGuardado, paginasGuardado, renglonesGuardado } from './guardados.vistas.ts';
import { modo } from './modo.ts';

/** The kept orders or quotations: counters, lists, detail, and sending one that waited. */
export const { vistas, aux, pedidos_pendientes, pedidos_confirmados, pedido_detalle } = pantallasDocumentos({
  guardados,
  titulos: {
    pendientes: modo.listaPendientes,
    realizados: modo.listaConfirmados,
    pendiente: modo.pendiente,
    realizado: modo.confirmado,
  },
  ficha: renglonesGuardado,
  paginas: paginasGuardado,
  detalle: detalleGuardado,
  alAbrir: ({ geo_inicio }, vigente) => mostrarLugar(geo_inicio, vigente),
  envio: {
    pregunta: () => `Esta seguro de confimar ${modo.modulo_selec}!`,
    direccion: direccionGuardado,
    numero: trasRotulo(modo.rotuloNumero),
    cambios: (id_pedido) => ({ fecha: tiempo.fecha(new Date()), id_pedido }),
    alAceptar: (fila, numero) => terminarEnvio(numero, leerRegistros(fila).cliente.email ?? ''),
  },
});
