import { BarChart, LineChart, PieChart } from 'echarts/charts';
import { GridComponent, LegendComponent, TooltipComponent } from 'echarts/components';
import { type EChartsCoreOption, getInstanceByDom, init, use } from 'echarts/core';
import { CanvasRenderer } from 'echarts/renderers';

/** The chart library, with no more than the charts that the app draws. A page loads it with its first chart. */
use([BarChart, LineChart, PieChart, GridComponent, LegendComponent, TooltipComponent, CanvasRenderer]);

/** A chart follows its box: a turned phone, or a tab that is only shown later. */
const tamanos = new ResizeObserver((cambios) => {
  for (const { target } of cambios) getInstanceByDom(target as HTMLElement)?.resize();
});

/** Draws a chart in the box, in place of what it shows. */
export function dibujar(caja: HTMLElement, opciones: EChartsCoreOption): void {
  getInstanceByDom(caja)?.dispose();
  caja.replaceChildren();
  init(caja).setOption(opciones);
  tamanos.observe(caja);
}

/** Changes some options of a drawn chart; all else stays, also what its user hid. */
export const cambiar = (caja: HTMLElement, opciones: EChartsCoreOption): void =>
  getInstanceByDom(caja)?.setOption(opciones);

/**
 * The chart of a box as the address of a PNG picture. It is drawn anew in the given size, so that it's sharp on
 * paper and also there while its box is hidden.
 */
export function fotografiar(caja: HTMLElement, ancho: number, alto: number): string | undefined {
  const opciones = getInstanceByDom(caja)?.getOption();
  if (!opciones) return undefined;
  const copia = init(document.createElement('div'), null, { width: ancho, height: alto });
  copia.setOption({ ...opciones, animation: false });
  const foto = copia.getDataURL({ type: 'png', pixelRatio: 2, backgroundColor: '#fff' });
  copia.dispose();
  return foto;
}
