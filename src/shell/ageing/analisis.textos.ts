import type { Lado } from './cartera.datos.ts';
import type { Moneda } from './cartera.reglas.ts';

/** Where the analysis stands: a page of one side, or the record of one customer. */
export type Anfitrion = Lado | 'cliente';

/** A tab: what its parts are called, on the page and by other modules. */
export interface TextosPestana {
  boton: string;
  titulo: string;
  /** Ends the titles of its charts. */
  deGrafico: string;
  grupos: string;
  detalle: string;
  /** Ids of its summary, of the charts and the boxes around them, and of both tables. */
  ids: {
    resumen: string;
    cajas: Record<Moneda, string>;
    graficos: Record<Moneda, string>;
    grupos: string;
    detalle: string;
  };
  colores: Record<Moneda, string>;
  /** Title of the list behind one of its groups. */
  deGrupo: string;
}

const verde = '#67C0AB';
const azul = '#B1D1E4';

export const textos: TextosPestana[] = [
  {
    boton: 'Vencidas',
    titulo: 'Facturas Vencidas',
    deGrafico: 'Vencidas',
    grupos: 'Análisis Facturas Vencidas',
    detalle: 'Detalle de Facturas Vencidas',
    ids: {
      resumen: 'box_totales_VENC',
      cajas: { MN: 'box_pesos_vencidas', US: 'box_dolar_vencidas' },
      graficos: { MN: 'chart_Vencidas_mn', US: 'chart_Vencidas_us' },
      grupos: 'vencidas_resum',
      detalle: 'fact_detall_vencidas',
    },
    colores: { MN: azul, US: azul },
    deGrupo: 'Detalle facturas vencidas',
  },
  {
    boton: '7+Días',
    titulo: 'Vencimiento Próximos 7 Días',
    deGrafico: '7 Días',
    grupos: 'Análisis 7 Días',
    detalle: 'Detalle de Facturas 7 Días',
    ids: {
      resumen: 'box_totales_7dias',
      cajas: { MN: 'box_pesos_7dias', US: 'box_dolar_7dias' },
      graficos: { MN: 'chartContainer', US: 'chartContainer1' },
      grupos: 'g_casos',
      detalle: 'fact_detall',
    },
    colores: { MN: verde, US: azul },
    deGrupo: 'Detalle factura 7 días',
  },
  {
    boton: '30+Días',
    titulo: 'Vencimiento Próximos 30 Días',
    deGrafico: '30 Días',
    grupos: 'Análisis 30 Días',
    detalle: 'Detalle de Facturas 30 Días',
    ids: {
      resumen: 'box_totales_30dias',
      cajas: { MN: 'box_pesos_30dias', US: 'box_dolar_30dias' },
      graficos: { MN: 'chart_30_mn', US: 'chart_30_us' },
      grupos: 'treinta_dias_resum',
      detalle: 'fact_detall_30',
    },
    colores: { MN: verde, US: azul },
    deGrupo: 'Detalle factura 30 días',
  },
  {
    boton: 'Sin vencer',
    titulo: 'Facturas sin vencer',
    deGrafico: 'Sin vencer',
    grupos: 'Análisis Facturas sin vencer',
    detalle: 'Detalle de Facturas sin vencer',
    ids: {
      resumen: 'box_totales_sin_vencer',
      cajas: { MN: 'box_pesos_sin_vecner', US: 'box_dolar_sin_vencer' },
      graficos: { MN: 'chart_sin_vencer_mn', US: 'chart_sin_vencer_us' },
      grupos: 'sin_vencer_resum',
      detalle: 'fact_detall_sin_vencer',
    },
    colores: { MN: azul, US: azul },
    deGrupo: 'Detalle facturas sin vencer',
  },
];

const monedas: Record<Moneda, string> = { MN: 'Pesos (MN)', US: 'Dólares (US)' };

export const tituloGrafico = (anfitrion: Anfitrion, moneda: Moneda, periodo: string): string =>
  `Análisis de ${anfitrion === 'pagos' ? 'Pagos' : 'Cobranzas'} ${monedas[moneda]} ${periodo}`;
