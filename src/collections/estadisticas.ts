import { clasificacion, graficosDocumentos, porCliente } from '../shell/charts/estadisticas.ts';
import { guardados } from './guardados.datos.ts';

export const graficos = graficosDocumentos(guardados, { hoy: 'Cobros - Hoy', semana: 'Cobros - Semana' });

/** The customers with the most accepted collections. */
export const resumen_cobros = clasificacion(
  {
    vista: 'v_resumen_clientes',
    titulo: 'Resumen clientes',
    seccion: 'Cobros realizados',
    columnas: ['Cliente', 'Cobros'],
    tabla: 't_clientes',
  },
  () => porCliente(guardados),
);
