import { html, nothing } from 'lit-html';
import { ChevronRight } from 'lucide';
import { alerta } from '../shell/dialogs/dialogos.ts';
import {
  conver_PDF,
  create_cell_xls,
  create_file_internal_movil,
  create_folders,
  open_file,
} from '../shell/files/exportar.ts';
import { icono } from '../shell/iconos.ts';
import { color_chart } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { columnasDe, type FilaPanel, formaDe, puntosVisibles } from './panel.reglas.ts';
import { graficarPuntos, type Reporte, vistaReporte } from './reporte.vistas.ts';
import {
  type Entrada,
  fechaActualizacion,
  type Punto,
  reporte_datos,
  reporte_estado,
  reporte_etiquetas,
  reporte_grafico,
  reportesDelPanel,
  type Sello,
} from './reportes.datos.ts';

const carpeta = 'PanelEjecutivo';

/** An entry by its place in the company's list, which gives its colour. */
interface Posicion extends Entrada {
  posicion: number;
}

interface Panel {
  leido: boolean;
  reportes?: Posicion[];
  /** The points of each chart, by its place; nothing for one that couldn't be read. */
  puntos: Record<number, Punto[] | undefined>;
}

const deOtraPantalla = ['Clima1', 'Tipo_Cambio1'];

const panel = crearVista<Panel>('panel', (una) => {
  const { leido, reportes, puntos } = una.estado;
  const grafico = (reporte: Posicion) => {
    const { titulo, posicion } = reporte;
    const suyos = puntos[posicion];
    return html`
      <section class="tarjeta mini">
        <button class="simple" @click=${() => ver(reporte)}>${titulo}${icono(ChevronRight)}</button>
        <div id="grafico_${posicion}" class="grafico-reporte" ?hidden=${!suyos?.length}></div>
        ${resto(suyos)}
        ${suyos ? (suyos.length ? nothing : vacia('Sin registros')) : noCargado(posicion in puntos, () => graficar(una, reporte))}
      </section>
    `;
  };
  return html`
    <section id="panel" class="vista" hidden>
      ${cabecera('Panel ejecutivo')}
      <main class="contenido">
        ${
          reportes
            ? html`<div class="tarjetas">${reportes.map(grafico)}</div>`
            : leido
              ? noCargado(leido, () => cargar(una))
              : nothing
        }
        ${reportes?.length === 0 ? vacia('Sin gráficos seleccionados') : nothing}
      </main>
    </section>
  `;
});

/** The columns that a chart was drawn with, however its user turns the phone since. */
const dibujados = new WeakMap<Punto[], Punto[]>();

function visibles(puntos: Punto[]): Punto[] {
  const suyos = dibujados.get(puntos) ?? puntos.slice(0, puntosVisibles(puntos.length, screen.width));
  dibujados.set(puntos, suyos);
  return suyos;
}

/** A year that ends in October without a word would be taken for the whole one. */
const resto = (puntos: Punto[] = []): unknown =>
  visibles(puntos).length < puntos.length
    ? html`<p class="sello">Se ven ${visibles(puntos).length} de ${puntos.length}. Todos están en la tabla.</p>`
    : nothing;

async function graficar(una: Abierta<Panel>, { codigo, posicion }: Posicion): Promise<void> {
  const puntos = await reporte_grafico(codigo);
  una.poner({ puntos: { ...una.estado.puntos, [posicion]: puntos } });
  if (puntos?.length)
    graficarPuntos(`grafico_${posicion}`, visibles(puntos), color_chart(posicion), { ajustadas: true });
}

async function cargar(una: Abierta<Panel>): Promise<void> {
  una.poner({ leido: false });
  const entradas = await una.esperar(reportesDelPanel());
  const reportes = entradas
    ?.map((entrada, posicion) => ({ ...entrada, posicion }))
    .filter(({ codigo }) => codigo && !deOtraPantalla.includes(codigo));
  una.poner({ leido: true, ...(reportes && { reportes }) });
  for (const reporte of reportes ?? []) graficar(una, reporte);
}

interface Detalle extends Reporte<FilaPanel> {
  reporte: Posicion;
  sello?: Sello | undefined;
  /** What this opening has written, so that no older file of the same name opens. */
  escritos: { pdf?: boolean; xls?: boolean };
}

const detalle = crearVista<Detalle>('detalle', (una) => {
  const { estado } = una;
  const { enTabla, leido, sello, puntos } = estado;
  const dicho = sello ? fechaActualizacion(sello) : leido && puntos ? 'Sin registros' : '';
  return vistaReporte(estado, {
    id: 'detalle',
    ids: {
      titulo: 'titulo',
      graficos: 'pagina_grafico',
      grafico: 'grafico',
      tablas: 'pagina_tabla',
      tabla: 'tabla',
    },
    volver: atras,
    reintentar: () => cargarDetalle(una),
    encima: html`<div class="sello" role="status">
      <p id="error" class="error">${sello && sello.error !== 'OK' ? sello.error : ''}</p>
      <p id="fecha">${dicho}</p>
    </div>
    ${enTabla ? nothing : resto(puntos)}`,
    botones: [
      ['Tabla', enTabla, () => tabs(0)],
      ['Gráfico', !enTabla, () => tabs(1)],
      ['Abrir archivo', false, () => tabs(2)],
    ],
  });
});

const atras = (): void => detalle.cerrar();

/** The table's file has "_" for the first blank of the title, and only for that one. */
const nombreTabla = (titulo: string): string => titulo.replace(' ', '_');

/** Shows the table or the chart, or opens the file of the one in sight. */
function tabs(n: 0 | 1 | 2): void {
  const una = detalle.actual();
  if (!una) return;
  if (n < 2) return una.poner({ enTabla: n === 0 });
  const { enTabla, escritos, titulo } = una.estado;
  if (!escritos[enTabla ? 'xls' : 'pdf']) {
    alerta(`No hay un archivo de ${enTabla ? 'esta tabla' : 'este gráfico'}.`);
    return;
  }
  if (enTabla) open_file(nombreTabla(titulo), 'xls');
  else open_file(titulo, 'pdf');
}

async function cargarGrafico(una: Abierta<Detalle>): Promise<void> {
  const { reporte, titulo } = una.estado;
  const puntos = await reporte_grafico(reporte.codigo);
  una.poner({ puntos });
  if (!puntos?.length || detalle.actual() !== una) return;
  await graficarPuntos('grafico', visibles(puntos), color_chart(reporte.posicion), {
    ayuda: true,
    ajustadas: true,
  });
  if (detalle.actual() !== una) return;
  const vistos = visibles(puntos).length;
  const enHoja = vistos < puntos.length ? `${titulo} (${vistos} de ${puntos.length})` : titulo;
  const pdf = await conver_PDF('grafico', carpeta, titulo, 'colum', enHoja);
  una.poner({ escritos: { ...una.estado.escritos, pdf } });
}

async function cargarTabla(una: Abierta<Detalle>): Promise<void> {
  const { reporte, titulo } = una.estado;
  const titulos = await reporte_etiquetas(reporte.codigo);
  if (!titulos) return;
  // Rows without titles have no columns to stand in.
  const filas = titulos.length ? await reporte_datos(reporte.codigo, columnasDe(titulos)) : [];
  if (!filas) return;
  una.poner({ tabla: { forma: formaDe(titulos, filas), filas } });
  if (!filas.length || detalle.actual() !== una) return;
  const texto =
    create_cell_xls(
      titulos.map((c1) => ({ c1 })),
      'Etiquetas',
      titulos.length,
    ) + create_cell_xls(filas, 'datos_row', titulos.length);
  const xls = await create_file_internal_movil(texto, nombreTabla(titulo), carpeta, 'xls');
  una.poner({ escritos: { ...una.estado.escritos, xls } });
}

async function cargarDetalle(una: Abierta<Detalle>): Promise<void> {
  una.poner({ leido: false, escritos: {} });
  const partes = async () => {
    const sellos = await reporte_estado(una.estado.reporte.codigo);
    // Who doesn't answer this won't answer the rest, and the user waits no longer than he must.
    if (!sellos) return;
    una.poner({ sello: sellos[0] });
    await Promise.all([cargarGrafico(una), cargarTabla(una)]);
  };
  await una.esperar(partes());
  una.poner({ leido: true });
}

/** Opens a report of the panel, and writes its chart and its table for other programs. */
function ver(reporte: Posicion): void {
  const { titulo } = reporte;
  cargarDetalle(detalle.abrir({ reporte, titulo, enTabla: true, leido: false, escritos: {} }));
  monit_navegacion(titulo);
}

pantalla(html``, () => {
  create_folders(carpeta);
  modulos_reg_navegacion('pnl_eje');
  cargar(panel.abrir({ leido: false, puntos: {} }));
});
