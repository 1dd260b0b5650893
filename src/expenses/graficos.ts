import './graficos.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { colores, graficoEjes, graficoPastel, type Parte } from '../shell/charts/graficos.ts';
import { importe, sumar } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { tiempo } from '../shell/tiempo.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { type Catalogo, categoriaDe, leerCatalogo } from './catalogo.datos.ts';
import { type Gasto, gastosDesde } from './gastos.datos.ts';
import { gastado, type Periodo, periodos } from './graficos.reglas.ts';

interface Graficos {
  hoy: Date;
  leido: boolean;
  gastos?: Gasto[];
  catalogo?: Catalogo;
}

const titulos: Record<Periodo, string> = { hoy: 'Hoy', semana: 'Esta semana', mes: 'Este mes' };
const nombres = Object.keys(titulos) as Periodo[];

const partesDe = ({ gastos = [], catalogo = [], hoy }: Graficos, periodo: Periodo) => {
  const conCodigo = (gasto: Gasto) => ({
    ...gasto,
    categoria: categoriaDe(catalogo, gasto.categoria)?.codigo ?? gasto.categoria,
  });
  return [...gastado(gastos.map(conCodigo), periodo, hoy)].map(([codigo, valor], n) => ({
    nombre: categoriaDe(catalogo, codigo)?.nombre ?? codigo,
    valor,
    color: colores[n % colores.length],
  }));
};

/** The share of a pie's part, in percent. A pie has none for what was given back. */
const cuota = (partes: Parte[], { valor }: Parte): number => {
  const todo = partes.reduce((suma, una) => suma + Math.max(0, una.valor), 0);
  return Math.round((Math.max(0, valor) * 100) / (todo || Infinity));
};

/** What a pie's parts are: a company may have many, with long names, and small ones can't hold their share. */
const leyenda = (partes: Parte[]) => html`
  <ul class="leyenda-gastos">
    ${partes.map((una) => html`<li style="--color: ${una.color}">${cuota(partes, una)}% ${una.nombre}</li>`)}
  </ul>
`;

const vista = crearVista<Graficos>('graficos_gastos', ({ estado }) => {
  const { gastos, leido } = estado;
  const grafico = (periodo: Periodo) => {
    const partes = partesDe(estado, periodo);
    const total = sumar(...partes.map(({ valor }) => valor));
    return html`
      <section class="seccion">
        <h2 class="titulo-seccion">${titulos[periodo]} · ${importe(total)}</h2>
        <div id="grafico_${periodo}" class="grafico-gastos" ?hidden=${!partes.length}></div>
        ${partes.length ? (periodo === 'hoy' ? '' : leyenda(partes)) : vacia('Sin gastos')}
      </section>
    `;
  };
  return html`
    <section id="graficos_gastos" class="vista" hidden>
      ${cabecera('Gráficos de gastos')}
      <main class="contenido">
        ${gastos ? html`<div class="secciones">${nombres.map(grafico)}</div>` : noCargado(leido, abrir)}
      </main>
    </section>
  `;
});

/** Shows what the user spent today, in this week and in this month. */
async function abrir(): Promise<void> {
  const hoy = new Date();
  const una = vista.abrir({ hoy, leido: false });
  const dias = Math.max(...nombres.map((periodo) => periodos[periodo](hoy)));
  const desde = new Date(hoy.getFullYear(), hoy.getMonth(), hoy.getDate() - dias);
  const [gastos, catalogo] = await una.esperar(
    Promise.all([gastosDesde(tiempo.fecha(desde)), leerCatalogo()]),
  );
  una.poner({ gastos, catalogo, leido: true });
  if (vista.actual() !== una) return;
  const deHoy = partesDe(una.estado, 'hoy');
  if (deHoy.length)
    graficoEjes('grafico_hoy', {
      etiquetas: deHoy.map(({ nombre }) => nombre),
      series: [{ nombre: 'Hoy', tipo: 'columna', valores: deHoy.map(({ valor }) => valor) }],
      giro: deHoy.length > 2 ? 50 : 0,
      animado: true,
    });
  for (const periodo of ['semana', 'mes'] as const) {
    const partes = partesDe(una.estado, periodo);
    if (partes.length)
      graficoPastel(`grafico_${periodo}`, {
        partes,
        dentro: true,
        etiqueta: (una) => (cuota(partes, una) < 5 ? '' : `${cuota(partes, una)}%`),
      });
  }
}

pantalla(html``, () => {
  abrir();
  alEvento('reanudar', () => {
    const una = vista.actual();
    if (una && !tiempo.hoy(una.estado.hoy)) abrir();
  });
});
