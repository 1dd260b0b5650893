import { leerBloqueados } from '../products/vendibles.datos.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { buscarLugar } from '../shell/map/lugar_documento.ts';
import { divisas } from '../shell/numeros.ts';
import { pantallasDocumentos } from '../shell/sending/guardados.ts';
import { terminarEnvio } from './correo.ts';
import {
  cambiosRealizado,
  canal,
  direccionGuardado,
  leerCliente,
  leerDocumento,
  leerLineas,
  lineasEnDisco,
  type PedidoGuardado,
  seGuardoValorado,
  sinPrecios,
} from './guardados.datos.ts';
import { detalleGuardado, paginasGuardado, renglonesGuardado } from './guardados.vistas.ts';
import { pedirPrecios, peticionDe } from './lineas.datos.ts';
import { conPrecios } from './lineas.reglas.ts';
import { esCotizacion, modo } from './modo.ts';

/** What the server says now of a document that was kept without its prices: it would leave without its free units. */
async function valorar(fila: PedidoGuardado) {
  if (seGuardoValorado(fila)) return undefined;
  const documento = leerDocumento(fila);
  const { precios } = await pedirPrecios(peticionDe(documento));
  if (!precios) return undefined;
  const { totales, lineas } = precios;
  return {
    // Those of a line that was priced are as its user left them.
    productos: lineasEnDisco(conPrecios(documento.productos, lineas, { conservar: true, esCotizacion })),
    iva: divisas(totales.tot_impuesto),
    total: divisas(totales.tot_fin),
  };
}

/** The kept orders or quotations: counters, lists, detail, and sending one that waited. */
export const { aux, pedidos_pendientes, pedidos_confirmados, pedido_detalle } = pantallasDocumentos({
  canal,
  titulos: {
    pendientes: modo.pendientes,
    realizados: modo.confirmados,
    pendiente: modo.pendiente,
    realizado: modo.confirmado,
  },
  ficha: renglonesGuardado,
  paginas: paginasGuardado,
  detalle: detalleGuardado,
  nombre: (fila) => `${modo.documento} de ${leerCliente(fila).nombre} del ${fila.fecha_pedido}`,
  alAbrir: (una, { geo_inicio }) => buscarLugar(geo_inicio, (lugar) => una.poner({ lugar })),
  envio: {
    pregunta: (fila) =>
      `${seGuardoValorado(fila) ? '' : sinPrecios}¿Está seguro de confirmar ${modo.modulo_selec}?`,
    completar: valorar,
    async puedeSalir(fila) {
      const bloqueados = await leerBloqueados(leerLineas(fila.productos).map(({ codigo }) => codigo));
      if (!bloqueados?.length) return bloqueados !== undefined;
      await alerta(
        `Producto ${bloqueados[0]} bloqueado. Mientras lo esté, no se puede enviar ${modo.modulo_selec}. Para lo demás, usa "${modo.nuevo}".`,
      );
      return false;
    },
    direccion: direccionGuardado,
    cambios: cambiosRealizado,
    alAceptar: (fila, numero) => terminarEnvio(numero, leerCliente(fila).email ?? ''),
  },
});
