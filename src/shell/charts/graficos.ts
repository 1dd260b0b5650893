import type {
  EChartsOption,
  LegendComponentOption,
  PieSeriesOption,
  SeriesOption,
  TooltipComponentFormatterCallbackParams,
  TooltipComponentOption,
  YAXisComponentOption,
} from 'echarts';
import { html } from 'lit-html';
import { elemento, porId } from '../fragmento.ts';
import { traer } from '../traer.ts';

const tinta = '#302F2F';
const letra = { fontSize: 11, fontFamily: 'verdana, sans-serif', color: tinta };
const lineas = { lineStyle: { color: '#BCBCBC' } };
/** Colours of series and parts, in their order. White can be read on each. */
export const colores = [
  '#2474C7',
  '#2A8069',
  '#B0620C',
  '#8159B5',
  '#B84A31',
  '#4F7391',
  '#B8397C',
  '#6B7A12',
  '#2E3192',
  '#6B2B1F',
  '#14532D',
  '#5B5B5B',
];

/** A value axis. It starts at 0 unless some value is negative. */
export const chartMinimum = (hayNegativos: boolean): YAXisComponentOption => ({
  type: 'value',
  scale: true,
  min: hayNegativos ? undefined : 0,
  axisLabel: letra,
  axisLine: { show: true, ...lineas },
  axisTick: { show: true, ...lineas },
  splitLine: lineas,
});

export interface Serie {
  nombre: string;
  tipo: 'columna' | 'apilada' | 'linea';
  /** One for each label of the chart; nothing where the series has no point. */
  valores: (number | null)[];
  color?: string;
  /** Size of a line's marks; without it, it has none. */
  marcas?: number;
  /** Is measured on the second value axis. */
  segundoEje?: true;
}

export interface Ejes {
  etiquetas: string[];
  series: Serie[];
  /** The value axis, or both; a screen changes what it wants otherwise. */
  ejeY?: YAXisComponentOption | [YAXisComponentOption, YAXisComponentOption];
  /** Degrees that the labels are turned by; upwards is positive. */
  giro?: number;
  /** Leaves out the labels that have no room. */
  ajustadas?: boolean;
  leyenda?: boolean;
  /**
   * A touch shows the values of all series at that label, or what this function draws for its place; that can be
   * touched itself.
   */
  ayuda?: boolean | ((lugar: number) => HTMLElement);
  animado?: boolean;
}

const leyendaAbajo: LegendComponentOption = {
  bottom: 0,
  left: 'center',
  icon: 'rect',
  itemWidth: 14,
  textStyle: { color: tinta },
};

/** A tap on a name hides its series. Names that have no room in the line are reached by its arrows. */
const leyendaSeries: LegendComponentOption = {
  ...leyendaAbajo,
  type: 'scroll',
  textStyle: { color: tinta, fontSize: 18, fontWeight: 'bold' },
};

const serieDe = ({ nombre, tipo, valores, color, marcas = 0, segundoEje }: Serie): SeriesOption => ({
  name: nombre,
  type: tipo === 'linea' ? 'line' : 'bar',
  // What can't be read has no point.
  data: valores.map((uno) => (Number.isNaN(uno) ? null : uno)),
  color,
  yAxisIndex: segundoEje ? 1 : 0,
  ...(tipo === 'apilada' && { stack: 'total' }),
  ...(tipo === 'linea' && {
    symbolSize: marcas,
    showSymbol: marcas > 0,
    connectNulls: true,
    lineStyle: { width: 3 },
  }),
});

function textoAyuda(datos: TooltipComponentFormatterCallbackParams): HTMLElement {
  const puntos = [datos].flat().filter(({ value }) => value !== null && value !== undefined);
  return elemento(html`<div>
    ${puntos[0]?.name}
    ${puntos.map(
      ({ seriesName, value, color }) =>
        html`<br /><b style="color: ${color}">${seriesName}</b>: ${value?.toLocaleString('en')}`,
    )}
  </div>`);
}

function ayudaDe(ayuda: Ejes['ayuda']): TooltipComponentOption | undefined {
  if (!ayuda) return undefined;
  const comun = { trigger: 'axis', borderColor: tinta, textStyle: letra, confine: true } as const;
  if (ayuda === true) return { ...comun, formatter: textoAyuda };
  return { ...comun, enterable: true, formatter: (datos) => ayuda([datos].flat()[0]?.dataIndex ?? 0) };
}

/** Draws columns and lines over a row of labels. */
export const graficoEjes = (id: string, datos: Ejes): Promise<void> =>
  dibujar(id, {
    color: colores,
    animation: datos.animado ?? false,
    grid: { top: 16, left: 8, right: 16, bottom: datos.leyenda ? 40 : 8, outerBoundsMode: 'same' },
    xAxis: {
      type: 'category',
      data: datos.etiquetas,
      axisLabel: {
        ...letra,
        rotate: datos.giro ?? 50,
        interval: datos.ajustadas ? 'auto' : 0,
        width: 110,
        overflow: 'truncate',
      },
      axisLine: lineas,
      axisTick: lineas,
    },
    yAxis:
      datos.ejeY ?? chartMinimum(datos.series.some(({ valores }) => valores.some((uno) => Number(uno) < 0))),
    legend: datos.leyenda ? leyendaSeries : undefined,
    tooltip: ayudaDe(datos.ayuda),
    series: datos.series.map(serieDe),
  });

export interface Parte {
  nombre: string;
  valor: number;
  color?: string;
}

interface Pastel {
  partes: Parte[];
  /** What stands on a part, beside it unless `dentro`. The share is a whole number of percent. */
  etiqueta: (parte: Parte, porcentaje: number) => string;
  dentro?: boolean;
  /** The parts stand apart from each other. */
  separado?: boolean;
  /** What the legend says of a part; without it there is none. */
  leyenda?: (parte: Parte) => string;
}

/** Draws a pie, which grows as it appears and takes no touches. */
export function graficoPastel(id: string, datos: Pastel): Promise<void> {
  const { partes, etiqueta, dentro, separado, leyenda } = datos;
  const parteDe = (nombre: string) => partes.find((una) => una.nombre === nombre) ?? { nombre, valor: 0 };
  const serie: PieSeriesOption = {
    type: 'pie',
    silent: true,
    radius: dentro ? '70%' : '55%',
    center: ['50%', leyenda ? '42%' : '50%'],
    selectedMode: 'multiple',
    selectedOffset: 8,
    data: partes.map(({ nombre, valor, color }) => ({
      name: nombre,
      value: valor,
      selected: separado,
      itemStyle: { color },
      // Its share would stand on another part.
      label: { show: valor !== 0 },
    })),
    labelLine: { length: 10, length2: 6 },
    label: {
      position: dentro ? 'inside' : 'outside',
      overflow: 'break',
      fontSize: 13,
      // Without it the lines of a long name stand on each other.
      lineHeight: 17,
      // Parts that stand apart take their names along, toward the edge.
      bleedMargin: 12,
      color: dentro ? '#fff' : '#000',
      formatter: ({ dataIndex, percent = 0 }) => etiqueta(partes[dataIndex] as Parte, Math.round(percent)),
    },
  };
  return dibujar(id, {
    color: colores,
    legend: leyenda && {
      ...leyendaAbajo,
      selectedMode: false,
      textStyle: { color: tinta, fontSize: 18 },
      formatter: (nombre) => leyenda(parteDe(nombre)),
    },
    series: [serie],
  });
}

/** Draws two or three parts of a whole, such as what fills a disk, each with its name and its value as it came. */
export const graficoPartes = (id: string, partes: Record<string, string>, unidad = ''): Promise<void> =>
  graficoPastel(id, {
    partes: Object.entries(partes).map(([nombre, valor]) => ({ nombre, valor: Number(valor) || 0 })),
    etiqueta: ({ nombre }) => `${nombre} ${partes[nombre]}${unidad}`,
    separado: true,
  });

let kit: Promise<typeof import('./graficos.kit.ts') | undefined> | undefined;

/** The library, loaded once: a chart that was ordered first is drawn before the next one asks for its picture. */
const conKit = async () => {
  kit ??= traer(() => import('./graficos.kit.ts'), { velo: false });
  const traido = await kit;
  if (!traido) kit = undefined;
  return traido;
};

async function dibujar(id: string, opciones: EChartsOption): Promise<void> {
  const traido = await conKit();
  const caja = porId(id);
  if (caja) traido?.dibujar(caja, opciones);
}

/** Shows or hides the legend of a drawn chart. Series that were hidden by it stay so. */
export async function mostrarLeyenda(id: string, visible: boolean): Promise<void> {
  const caja = porId(id);
  if (caja)
    (await conKit())?.cambiar(caja, { legend: { show: visible }, grid: { bottom: visible ? 40 : 8 } });
}

/** The drawn chart of an element as the address of a PNG picture; nothing when there is none. */
export async function fotoGrafico(id: string, ancho: number, alto: number): Promise<string | undefined> {
  const caja = porId(id);
  return caja ? (await conKit())?.fotografiar(caja, ancho, alto) : undefined;
}
