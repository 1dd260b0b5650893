import { buscarLugar } from '../shell/map/lugar_documento.ts';
import { pantallasDocumentos } from '../shell/sending/guardados.ts';
import { terminarEnvio } from './correo.ts';
import {
  cambiosRealizado,
  canal,
  direccionGuardado,
  leerCliente,
  seGuardoValorado,
  sinPrecios,
} from './guardados.datos.ts';
import { detalleGuardado, paginasGuardado, renglonesGuardado } from './guardados.vistas.ts';
import { modo } from './modo.ts';

/** The kept orders or quotations: counters, lists, detail, and sending one that waited. */
export const { aux, pedidos_pendientes, pedidos_confirmados, pedido_detalle } = pantallasDocumentos({
  canal,
  titulos: {
    pendientes: modo.listaPendientes,
    realizados: modo.listaConfirmados,
    pendiente: modo.pendiente,
    realizado: modo.confirmado,
  },
  ficha: renglonesGuardado,
  paginas: paginasGuardado,
  detalle: detalleGuardado,
  alAbrir: (una, { geo_inicio }) => buscarLugar(geo_inicio, (lugar) => una.poner({ lugar })),
  envio: {
    pregunta: (fila) =>
      `${seGuardoValorado(fila) ? '' : sinPrecios}¿Está seguro de confirmar ${modo.modulo_selec}?`,
    direccion: direccionGuardado,
    cambios: cambiosRealizado,
    alAceptar: (fila, numero) => terminarEnvio(numero, leerCliente(fila).email ?? ''),
  },
});
