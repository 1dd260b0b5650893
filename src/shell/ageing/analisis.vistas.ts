import './analisis.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { ChevronRight, Search } from 'lucide';
import { type FormaRejilla, rejilla } from '../grid/rejilla.ts';
import { icono } from '../iconos.ts';
import { cifra, cuantos, importe } from '../numeros.ts';
import { noCargado, vistaDetalle } from '../record/detalle.ts';
import { restaFechas, tiempo } from '../tiempo.ts';
import { cabe, cabecera } from '../vistas.ts';
import { type Anfitrion, type TextosPestana, textos, tituloGrafico } from './analisis.textos.ts';
import type { Cuota, Lado, Total, Totales } from './cartera.datos.ts';
import type { Grupo, Importe, Moneda, Suma } from './cartera.reglas.ts';

/** What a tab shows: one load of its instalments. */
export interface Pagina {
  cuotas: Cuota[];
  suma: Suma;
  grupos: Grupo[];
}

export interface Analisis {
  /** The customer's name, or what the page is called. */
  titulo: string;
  /** A customer's code with the company; empty for all. */
  cliente: string;
  pestana: number;
  /** Those that the server has told. */
  paginas: Readonly<Record<number, Pagina>>;
  /** A load of the tab is on its way; its sums wait for it. */
  cargando: boolean;
  totales?: Totales | undefined;
}

/** The instalments behind a group. */
export interface Lista {
  titulo: string;
  lado: Lado;
  leido: boolean;
  cuotas?: Cuota[];
  suma?: Suma;
  reintentar(): void;
}

const linea = (etiqueta: string, valor: unknown) =>
  html`<div class="linea"><b>${etiqueta}</b> <span>${valor}</span></div>`;

const resumen = (nombre: string, totales: Total[] | undefined, clase: string): unknown => {
  if (!totales?.length) return nothing;
  const deMoneda = (etiqueta: string, codigo: Moneda) => {
    const uno = totales.find(({ moneda }) => moneda === codigo);
    return uno
      ? html`<div class="importe"><span>${etiqueta}</span> <strong>${cabe(importe(uno.total, codigo))}</strong></div>`
      : nothing;
  };
  const cuotas = totales.reduce((suma, uno) => suma + uno.cuotas, 0);
  return html`
    <div class="total-cartera ${clase}">
      <h3>Total ${nombre}</h3>
        <div class="importe"><span>N°. Facturas:</span> <span># ${cifra(cuotas)}</span></div>
        ${deMoneda('Valor Pesos:', 'MN')} ${deMoneda('Valor Dólares:', 'US')}
    </div>
  `;
};

const renglonTotal = (nombre: string, { total, cuotas }: Importe, moneda: string) =>
  html`<p>Total ${nombre} <strong>${importe(total, moneda)}</strong> <span>(${cifra(cuotas)} Doc)</span></p>`;

const totalFacturas = (cuotas: number) => html`<p>Total Facturas (${cifra(cuotas)})</p>`;

const deVencidas = (totales: Total[], codigo: Moneda): Importe =>
  totales.find(({ moneda }) => moneda === codigo) ?? { total: 0, cuotas: 0 };

/** The sums of a tab. What is overdue of receivables comes with the totals of the portfolio, not with the list. */
function sumas(anfitrion: Anfitrion, { pestana, totales, cargando }: Analisis, { suma }: Pagina): unknown {
  if (cargando) return nothing;
  if (pestana !== 0)
    return html`${suma.MN.cuotas ? renglonTotal('Pesos', suma.MN, 'MN') : nothing}
    ${suma.US.cuotas ? renglonTotal('Dólares', suma.US, 'US') : nothing} ${totalFacturas(suma.cuotas)}`;
  if (anfitrion === 'pagos')
    return html`${renglonTotal('Pesos', suma.MN, 'MN')} ${renglonTotal('Dólares', suma.US, 'US')}
    ${totalFacturas(suma.cuotas)}`;
  const vencidas = totales?.vencidas;
  if (!vencidas?.length) return nothing;
  return html`${renglonTotal('Pesos', deVencidas(vencidas, 'MN'), 'MN')}
  ${renglonTotal('Dólares', deVencidas(vencidas, 'US'), 'US')}
  ${totalFacturas(vencidas.reduce((total, { cuotas }) => total + cuotas, 0))}`;
}

/** Whether a currency has anything to be drawn. */
export function conGrafico(
  anfitrion: Anfitrion,
  pestana: number,
  moneda: Moneda,
  { suma }: Pagina,
  totales?: Totales,
): boolean {
  if (pestana !== 0) return suma[moneda].cuotas > 0;
  const sinValor = totales?.vencidas?.some((uno) => uno.moneda === moneda && uno.total === 0);
  return suma.cuotas > 0 && (anfitrion === 'pagos' || !sinValor);
}

/** The amounts of a group in the order and with the words of its tab. */
function importesDe(pestana: number, { MN, US }: Grupo): unknown {
  const pesos = linea('Valor Pesos:', importe(MN.total, 'MN'));
  const dolares = linea('Valor Dólares:', importe(US.total, 'US'));
  const lineas = [MN.total !== 0 && pesos, US.total !== 0 && dolares].filter(Boolean);
  if (pestana === 1 && !lineas.length) return pesos;
  return pestana === 1 || pestana === 2 ? lineas.reverse() : lineas;
}

/** Days, weeks or months. Those with instalments lead to them. */
export const formaGrupos = (
  pestana: number,
  lado: Lado,
  alAbrir: (grupo: Grupo) => void,
): FormaRejilla<Grupo> => ({
  columnas: [
    {
      celda: ({ rotulo }) => rotulo.map((uno) => html`<div class="rotulo">${uno}</div>`),
      ancho: '96px',
      alinear: 'centro',
    },
    {
      celda: (grupo) =>
        grupo.cuotas
          ? html`<div class="grupo-cuotas">
              <div>
                ${linea('N°. Facturas:', `# ${grupo.cuotas}`)}
                ${pestana === 1 ? linea('Fecha', grupo.desde) : nothing} ${importesDe(pestana, grupo)}
              </div>
              <button class="simple" data-abrir aria-label="Ver facturas de ${grupo.nombre}">
                ${icono(pestana === 1 && lado === 'pagos' ? ChevronRight : Search)}
              </button>
            </div>`
          : nothing,
    },
  ],
  abre: ({ cuotas, desde }) => cuotas > 0 && desde !== undefined,
  alAbrir,
});

/** How long an instalment has been overdue, or has time: the same wherever it is shown. */
function plazoDe(vence: string): unknown {
  if (!vence) return 'Sin fecha';
  const dias = restaFechas(tiempo.fecha(new Date()), vence);
  const color = dias < 0 ? 'roja' : dias <= 7 ? 'amarilla' : 'verde';
  return html`<div>${cuantos(Math.abs(dias), 'Día')}</div>
    <small>${dias < 0 ? 'vencida' : 'por vencer'}</small>
    <span class="bola ${color}"></span>`;
}

/** Instalments one by one. */
const formaCuotas = (lado: Lado): FormaRejilla<Cuota> => ({
  columnas: [
    {
      ancho: '80px',
      alinear: 'centro',
      celda: ({ vence }) => plazoDe(vence),
    },
    {
      celda: ({ factura, nombre, cuota, emitida, vence, saldo, moneda }) => html`
        ${linea('Factura:', `N° # ${factura || '—'}`)}
        ${linea(lado === 'pagos' ? 'Nombre Proveedor:' : 'Nombre Cliente:', nombre || '—')}
        ${linea('Cuota:', `N° # ${cifra(cuota)}`)} ${linea('Fecha Factura:', emitida || '—')}
        ${linea('Fecha Vencimiento:', vence || '—')}
        ${linea('Valor:', html`<strong class="valor">${importe(saldo, moneda)}</strong>`)}
      `,
    },
  ],
});

const formasCuotas = { cobros: formaCuotas('cobros'), pagos: formaCuotas('pagos') };

interface Mandos {
  id: string;
  lado: Lado;
  /** The table of groups of each tab. */
  formas: FormaRejilla<Grupo>[];
  tabs(pestana: number): void;
  volver?: (() => void) | undefined;
}

const monedas: Moneda[] = ['MN', 'US'];

const titulo = (texto: string) => html`<h2 class="titulo-seccion">${texto}</h2>`;

function pagina(
  anfitrion: Anfitrion,
  estado: Analisis,
  n: number,
  suyos: TextosPestana,
  { lado, formas, tabs }: Mandos,
): TemplateResult {
  const suya = estado.paginas[n];
  const forma = formas[n];
  const { ids } = suyos;
  const grafico = (moneda: Moneda) => html`
    <div id=${ids.cajas[moneda]} ?hidden=${!suya || !conGrafico(anfitrion, n, moneda, suya, estado.totales)}>
      ${titulo(tituloGrafico(anfitrion, moneda, suyos.deGrafico))}
      <div id=${ids.graficos[moneda]} class="grafico-cartera"></div>
    </div>
  `;
  return html`
    ${titulo(suyos.titulo)}
    <div id=${ids.resumen} class="sumas">${suya ? sumas(anfitrion, estado, suya) : nothing}</div>
    ${suya || n !== estado.pestana ? nothing : noCargado(!estado.cargando, () => tabs(n))}
    <div class="graficos-cartera">${monedas.map(grafico)}</div>
    ${
      suya && forma
        ? html`<div class="tablas-cartera">
            <section>${titulo(suyos.grupos)}<div id=${ids.grupos}>${rejilla(forma, suya.cuotas.length ? suya.grupos : nada)}</div></section>
            <section>${titulo(suyos.detalle)}<div id=${ids.detalle}>${rejilla(formasCuotas[lado], suya.cuotas)}</div></section>
          </div>`
        : nothing
    }
  `;
}

const nada: Grupo[] = [];

export const vistaAnalisis = (anfitrion: Anfitrion, estado: Analisis, mandos: Mandos): TemplateResult => {
  const { totales, cargando } = estado;
  return vistaDetalle({
    id: mandos.id,
    idTitulo: 'titulo_cxc',
    titulo: estado.titulo,
    volver: mandos.volver,
    ids: {
      contenido: 'activos_detalles_scroll',
      pagina: 'activos_detalles_pestana',
      boton: 'activos_detalles_tab',
    },
    encima: html`
      ${titulo('Resumen TOTAL')}
      <div id="fact_vencidas" class="resumen-cartera">
        ${resumen('Cartera', totales?.cartera, '')} ${resumen('Vencidas', totales?.vencidas, 'vencida')}
        ${totales ? nothing : noCargado(!cargando, () => mandos.tabs(0))}
      </div>
    `,
    pestana: estado.pestana,
    alElegir: mandos.tabs,
    pestanas: textos.map((uno, n) => [uno.boton, pagina(anfitrion, estado, n, uno, mandos)]),
  });
};

export const vistaLista = (
  { titulo, lado, leido, cuotas, suma, reintentar }: Lista,
  volver: () => void,
): TemplateResult => html`
  <section id="detalle_fact" class="vista" hidden>
    ${cabecera(titulo, { volver, id: 'detalle_titulo' })}
    <div class="sumas de-lista">
      <div id="valor_pesos">${suma ? renglonTotal('Pesos', suma.MN, 'MN') : nothing}</div>
      <div id="valor_dolares">
        ${suma ? renglonTotal('Dólares', suma.US, 'US') : nothing}
      </div>
      <div id="num_fact">${suma ? totalFacturas(suma.cuotas) : nothing}</div>
    </div>
    <main id="fact_resum" class="contenido">
      ${cuotas ? rejilla(formasCuotas[lado], cuotas) : noCargado(leido, reintentar)}
    </main>
  </section>
`;
