import { html, type TemplateResult } from 'lit-html';
import { modcliente } from '../customers/modcliente.ts';
import { modinv } from '../products/modinv.ts';
import type { Puesto } from '../shell/charts/estadisticas.reglas.ts';
import {
  clasificarClientes,
  graficosDocumentos,
  mostrarClasificacion,
} from '../shell/charts/estadisticas.ts';
import { vistaClasificacion, vistaGraficos } from '../shell/charts/estadisticas.vistas.ts';
import { verVista } from '../shell/pila.ts';
import { guardados } from './guardados.datos.ts';
import { modo } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

export const graficos = graficosDocumentos(guardados);

/** The customers with the most accepted documents. */
export const resumen_clientes = {
  async resumen(): Promise<void> {
    verVista('v_resumen_clientes');
    modcliente.vars.divint = 'v_resumen_clientes';
    await resumen_clientes.realizados();
  },
  realizados: (): Promise<void> => clasificarClientes(guardados, 't_clientes', modcliente.fn.detalles),
  atras: (): void => verVista('v_menu'),
};

/** The products sold most. Free units don't count. */
export const resumen_productos = {
  /** Every line of every accepted document, as the ranking adds them up. */
  productos: [] as Puesto[],

  async resumen(): Promise<void> {
    verVista('v_resumen_productos');
    const documentos = await guardados.columna('Realizados', 'productos');
    resumen_productos.productos = documentos.flatMap((texto) =>
      (JSON.parse(texto) as order_item[]).map(({ id, nombre, cantidad }) => ({
        id,
        nombre,
        cantidad: Number(cantidad),
      })),
    );
    mostrarClasificacion('t_productos_vendidos', resumen_productos.productos, (id) =>
      modinv.fn.detalles(id, 'v_resumen_productos'),
    );
  },

  atras: (): void => verVista('v_menu'),
};

export const vistasEstadisticas = (): TemplateResult => html`
  ${vistaGraficos(modo.hoy, modo.semana, graficos.atras)}
  ${vistaClasificacion({
    vista: 'v_resumen_clientes',
    titulo: 'Resumen clientes',
    seccion: modo.confirmados,
    columnas: ['Cliente', modo.titulo],
    tabla: 't_clientes',
    volver: resumen_clientes.atras,
  })}
  ${vistaClasificacion({
    vista: 'v_resumen_productos',
    titulo: 'Resumen productos',
    seccion: modo.confirmados,
    columnas: ['Producto', 'Cantidad'],
    tabla: 't_productos_vendidos',
    volver: resumen_productos.atras,
  })}
`;
