import { html } from 'lit-html';
import { graficoEjes } from '../charts/graficos.ts';
import { fragmento, porId } from '../fragmento.ts';
import { parametro } from '../pagina.ts';
import {
  conver_PDF,
  create_cell_xls,
  create_file_internal_movil,
  create_folders,
  open_file,
  savebase64AsImageFile,
} from './exportar.ts';
import { firmar } from './firmar.ts';

/** A report of a server, with a title that may not be a file's name. */
const titulo = parametro('titulo') ?? 'Ventas por zona';
const etiquetas = ['Zona', 'Subtotal', '%', 'Días'].map((c1) => ({ c1 }));
const filas = [
  { c1: 'Guadalajara', c2: 182400.5, c3: 61.25, c4: 12 },
  { c1: 'Zapopan\tNorte', c2: 98200, c3: 33, c4: 15 },
  { c1: 'León', c2: -1200, c3: -0.4, c4: null },
  { c1: '=HYPERLINK("http://x")', c2: 9, c3: '-1,200.50', c4: '-1+2' },
];

create_folders('PanelEjecutivo');

const exportarTabla = () =>
  create_file_internal_movil(
    // An empty list adds no line.
    create_cell_xls([], 'Etiquetas', 0) +
      create_cell_xls(etiquetas, 'Etiquetas', 4) +
      create_cell_xls(filas, 'datos_row', 4),
    titulo,
    'PanelEjecutivo',
    'xls',
  );

/** Every byte once. */
const firma = btoa(String.fromCharCode(...Array(256).keys()));

document.body.append(
  fragmento(html`
    <main class="contenido" style="padding: 16px">
      <section id="grafico" class="tarjeta" style="height: 300px"></section>
      <button @click=${() => (porId('grafico') as HTMLElement).toggleAttribute('hidden')}>Ocultar</button>
      <button @click=${() => conver_PDF('grafico', 'PanelEjecutivo', titulo, 'chart')}>Apaisado</button>
      <button @click=${() => conver_PDF('grafico', 'PanelEjecutivo', titulo, 'colum')}>Vertical</button>
      <button @click=${exportarTabla}>Tabla</button>
      <button @click=${() => open_file(titulo, 'xls')}>Abrir tabla</button>
      <button @click=${() => savebase64AsImageFile('rutas', 'foto_firma1.png', firma, 'image/png')}>Firma</button>
      <button @click=${() => firmar(() => {})}>Firmar</button>
    </main>
  `),
);
// As a panel does, which keeps each report that it draws.
graficoEjes('grafico', {
  etiquetas: filas.map(({ c1 }) => c1),
  series: [{ nombre: 'Valor', tipo: 'columna', color: '#67C0AB', valores: filas.map(({ c2 }) => c2) }],
});
conver_PDF('grafico', 'PanelEjecutivo', 'Al abrir', 'colum');
