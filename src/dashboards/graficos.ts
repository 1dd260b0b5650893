import './graficos.css';
import { html, nothing } from 'lit-html';
import { ChartLine, Eye, EyeOff } from 'lucide';
import { chartMinimum, type Ejes, graficoEjes, mostrarLeyenda } from '../shell/charts/graficos.ts';
import { entrada } from '../shell/entradas.ts';
import { elemento } from '../shell/fragmento.ts';
import { type FormaRejilla, rejilla } from '../shell/grid/rejilla.ts';
import { icono } from '../shell/iconos.ts';
import { cifra } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, vacia, valorVisible } from '../shell/vistas.ts';
import { type Caso, type Cliente, casosDeCliente, selepais } from './graficos.datos.ts';
import { diasPorCaso } from './graficos.reglas.ts';
import { type Grafico, graficos, type Trazado } from './graficos.series.ts';

interface Abierto {
  grafico: Grafico;
  leido: boolean;
  conLeyenda: boolean;
  trazado?: Trazado | undefined;
}

const vista = crearVista<Abierto>('grafico1', (una) => {
  const { grafico, leido, conLeyenda, trazado } = una.estado;
  const hayPuntos = trazado?.series.length && trazado.etiquetas.length;
  return html`
    <section id="grafico1" class="vista" hidden>
      ${cabecera(grafico.titulo, {
        volver: atras,
        id: 'chartt',
        controles: html`<button
          id="leyend"
          class="simple"
          aria-label=${conLeyenda ? 'Ocultar leyenda' : 'Mostrar leyenda'}
          ?hidden=${!hayPuntos}
          @click=${leyenda}
        >
          ${icono(conLeyenda ? EyeOff : Eye)}
        </button>`,
      })}
      <main class="contenido caja-grafico">
        <div id="chart1" ?hidden=${!hayPuntos}></div>
        ${trazado ? (hayPuntos ? nothing : vacia('Sin registros')) : noCargado(leido, () => cargar(una))}
      </main>
    </section>
  `;
});

const atras = (): void => vista.cerrar();

function leyenda(): void {
  const una = vista.actual();
  if (!una) return;
  const conLeyenda = !una.estado.conLeyenda;
  una.poner({ conLeyenda });
  mostrarLeyenda('chart1', conLeyenda);
}

/** What a touch shows of a customer; a touch on that leads to his cases. */
const ayudaCliente = (cliente: Cliente): HTMLElement =>
  elemento(html`<button class="ayuda-cliente" @click=${() => casos(cliente.id, cliente.nombre)}>
    <b>${cliente.nombre}</b>
    <span style="color: #4F81BC">Casos:&nbsp;&nbsp;${cifra(cliente.casos)}</span>
    <span style="color: #C0504E">Promedio:&nbsp;&nbsp;${cifra(diasPorCaso(cliente))}</span>
  </button>`);

async function dibujar(una: Abierta<Abierto>, trazado: Trazado | undefined): Promise<void> {
  una.poner({ trazado });
  if (!trazado || vista.actual() !== una) return;
  const { clientes, resto, ...ejes } = trazado;
  // Lines may begin anywhere; the height of a column is its value.
  const ejeY = chartMinimum(ejes.series.every(({ tipo }) => tipo === 'linea'));
  const forma: Ejes = {
    ...ejes,
    ejeY: clientes ? [ejeY, chartMinimum(true)] : ejeY,
    leyenda: true,
    ayuda: clientes ? (lugar) => ayudaCliente(clientes[lugar] as Cliente) : true,
  };
  await graficoEjes('chart1', forma);
  if (!una.estado.conLeyenda) await mostrarLeyenda('chart1', false);
}

async function cargar(una: Abierta<Abierto>): Promise<void> {
  una.poner({ leido: false });
  const trazado = await una.esperar(una.estado.grafico.leer());
  una.poner({ leido: true });
  await dibujar(una, trazado);
  if (trazado?.resto) await dibujar(una, await trazado.resto);
}

interface Casos {
  cliente: string;
  nombre: string;
  leido: boolean;
  casos?: Caso[] | undefined;
}

const renglon = (etiqueta: string, valor: string) =>
  html`<div><b>${etiqueta}</b> ${valorVisible(valor)}</div>`;

const formaCasos: FormaRejilla<Caso> = {
  columnas: [
    {
      ancho: '110px',
      alinear: 'centro',
      celda: ({ id, iniciales, dias }) =>
        html`<div><b>ID:</b> ${id}</div><div><b>${iniciales}</b></div><div><b>${cifra(dias)} Días</b></div>`,
    },
    {
      celda: (caso) => html`
        ${renglon('Asunto:', caso.asunto)} ${renglon('Prioridad gerencia:', caso.prioridadGerencia)}
        ${renglon('Prioridad evaluación:', caso.prioridadEvaluacion)} ${renglon('Estado interno:', caso.estadoInterno)}
        ${renglon('Estado externo:', caso.estadoExterno)}
      `,
    },
  ],
};

const lista = crearVista<Casos>('grid', (una) => {
  const { nombre, leido, casos } = una.estado;
  return html`
    <section id="grid" class="vista" hidden>
      ${cabecera(nombre, { volver: atras2, id: 'gridt', controles: html`<span id="gridn" class="cuenta">${casos?.length}</span>` })}
      <main id="grid1" class="contenido">
        ${casos ? rejilla(formaCasos, casos) : noCargado(leido, () => cargarCasos(una))}
      </main>
    </section>
  `;
});

const atras2 = (): void => lista.cerrar();

async function cargarCasos(una: Abierta<Casos>): Promise<void> {
  una.poner({ leido: false });
  const casos = await una.esperar(casosDeCliente(una.estado.cliente));
  una.poner({ leido: true, casos });
}

/** Lists the open cases of a customer. */
const casos = (cliente: string, nombre: string): Promise<void> =>
  cargarCasos(lista.abrir({ cliente, nombre, leido: false }));

const paises = [
  'Argentina',
  'Bolivia',
  'Chile',
  'Colombia',
  'Costa Rica',
  'Cuba',
  'Ecuador',
  'El Salvador',
  'España',
  'Estados Unidos',
  'Guatemala',
  'Honduras',
  'México',
  'Nicaragua',
  'Panamá',
  'Paraguay',
  'Perú',
  'Puerto Rico',
  'República Dominicana',
  'Uruguay',
  'Venezuela',
];

const menu = html`
  <section id="principal" class="vista">
    ${cabecera('Gráficos de tickets')}
    <main class="contenido menu-graficos">
      <label>
        País
        <select id="pais" autocomplete="off" @change=${({ target }: Event) => selepais((target as HTMLSelectElement).value)}>
          <option value="">Todos los países</option>
          ${paises.map((pais) => html`<option>${pais}</option>`)}
        </select>
      </label>
      <div class="entradas">
        ${graficos.map((grafico) =>
          entrada({
            texto: grafico.titulo,
            dibujo: ChartLine,
            alTocar: () => cargar(vista.abrir({ grafico, leido: false, conLeyenda: true })),
          }),
        )}
      </div>
    </main>
  </section>
`;

pantalla(menu, () => {});
