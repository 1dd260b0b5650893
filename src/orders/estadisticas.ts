import { verProducto } from '../products/verproducto.ts';
import { clasificacion, graficosDocumentos, porCliente } from '../shell/charts/estadisticas.ts';
import { traer } from '../shell/traer.ts';
import { guardados, leerLineas } from './guardados.datos.ts';
import { modo } from './modo.ts';

export const graficos = graficosDocumentos(guardados, modo);

/** The customers with the most accepted documents. */
export const resumen_clientes = clasificacion(
  {
    vista: 'v_resumen_clientes',
    titulo: 'Resumen clientes',
    seccion: modo.confirmados,
    columnas: ['Cliente', modo.titulo],
    tabla: 't_clientes',
    alTocar: async (codigo) => {
      const clientes = await traer(() => import('../customers/modcliente.ts'));
      clientes?.modcliente.fn.detalles(codigo);
    },
  },
  () => porCliente(guardados),
);

/** The products sold most. Free units don't count. */
export const resumen_productos = clasificacion(
  {
    vista: 'v_resumen_productos',
    titulo: 'Resumen productos',
    seccion: modo.confirmados,
    columnas: ['Producto', 'Cantidad'],
    tabla: 't_productos_vendidos',
    alTocar: (codigo) => verProducto(codigo, 'v_resumen_productos'),
  },
  async () =>
    (await guardados.columna('Realizados', 'productos'))
      .flatMap(leerLineas)
      .map(({ codigo, nombre, cantidad }) => ({ id: codigo, nombre, cantidad })),
);
