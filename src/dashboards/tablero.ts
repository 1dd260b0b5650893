import { html, nothing } from 'lit-html';
import { ChartColumn } from 'lucide';
import { entrada } from '../shell/entradas.ts';
import { color_chart, divisas } from '../shell/numeros.ts';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabe, cabecera } from '../shell/vistas.ts';
import { graficarPuntos, type Reporte, vistaReporte } from './reporte.vistas.ts';
import { reporte_datos, reporte_estado, reporte_grafico, texto_actualizacion } from './reportes.datos.ts';
import {
  type Clasificacion,
  clasificar,
  columnasDe,
  type FilaReporte,
  formaDe,
  type Seccion,
  secciones,
  sumasPrincipales,
} from './tablero.secciones.ts';

interface Abierto extends Reporte<FilaReporte> {
  seccion: Seccion;
  sello: string;
  /** Of all rows of the report, as its chart shows them, also where the table has only some. */
  sumas?: [nombre: string, suma: number][];
}

const todas: Clasificacion = { orden: 'DESC', numero: '100' };

/** What the address says of the ranked sections holds until the user goes back to the menu. */
let clasificacion: Clasificacion = {
  orden: parametro('orden') || todas.orden,
  numero: parametro('numero') || todas.numero,
};

/** What the user wants to know first. */
function principales({ sumas }: Abierto): unknown {
  if (!sumas?.length) return nothing;
  return html`<dl class="principales">
    ${sumas.map(([nombre, suma]) => html`<div><dt>${nombre}</dt><dd>${cabe(divisas(suma))}</dd></div>`)}
  </dl>`;
}

const vista = crearVista<Abierto>('seccion', (una) => {
  const { estado } = una;
  const { enTabla, sello } = estado;
  return vistaReporte(estado, {
    id: 'seccion',
    ids: {
      titulo: enTabla ? 'titulo2' : 'titulo1',
      graficos: 'graficos',
      grafico: 'grafico',
      tablas: 'tablas',
      tabla: 'tabla',
    },
    volver: atras,
    reintentar: () => cargar_reporte(una),
    encima: html`${principales(estado)}<p id="fecha" class="sello" role="status">${sello}</p>`,
    botones: [
      ['Gráfico', !enTabla, cambio],
      ['Tabla', enTabla, cambio2],
    ],
  });
});

const cambio = (): void => vista.actual()?.poner({ enTabla: false });
const cambio2 = (): void => vista.actual()?.poner({ enTabla: true });

function atras(): void {
  clasificacion = todas;
  vista.cerrar();
}

async function cargarTabla(una: Abierta<Abierto>): Promise<void> {
  const { seccion } = una.estado;
  const { codigo, clasificadaPor } = seccion;
  const elegidas = clasificacion;
  const filas = await reporte_datos(codigo, columnasDe(seccion));
  if (!filas) return;
  const visibles = clasificadaPor ? clasificar(filas, clasificadaPor, elegidas) : filas;
  // The table has a sum of its own below, of the rows that it shows.
  const deTodos = visibles.length < filas.length ? ' de todos' : '';
  const sumas = filas.length ? sumasPrincipales(seccion, filas) : [];
  una.poner({
    sumas: sumas.map(([nombre, suma]) => [nombre + deTodos, suma]),
    tabla: { forma: formaDe(seccion, filas), filas: visibles },
  });
}

async function cargarGrafico(una: Abierta<Abierto>): Promise<void> {
  const { codigo } = una.estado.seccion;
  const sellos = await reporte_estado(codigo);
  if (!sellos) return una.poner({ sello: 'No se pudo leer de cuándo es este informe.' });
  const [sello] = sellos;
  una.poner({ sello: sello ? texto_actualizacion(sello) : 'Sin registros' });
  const puntos = sello ? await reporte_grafico(codigo) : [];
  una.poner({ puntos });
  if (!puntos?.length || vista.actual() !== una) return;
  const numero = secciones.indexOf(una.estado.seccion) + 1;
  graficarPuntos('grafico', puntos, color_chart(numero), {
    ayuda: true,
    ajustadas: true,
    ...(numero === 4 && { ejeY: { type: 'value' } }),
  });
}

/** Loads the newest report of a section. */
async function cargar_reporte(una: Abierta<Abierto>): Promise<void> {
  una.poner({ leido: false });
  await una.esperar(Promise.all([cargarTabla(una), cargarGrafico(una)]));
  una.poner({ leido: true });
}

function abrir(seccion: Seccion, enTabla = false): void {
  const { titulo } = seccion;
  monit_navegacion(titulo);
  cargar_reporte(vista.abrir({ seccion, titulo, enTabla, leido: false, sello: '' }));
}

/** Two sections have the same title, so each stands under what it is about. */
const grupos: [nombre: string, desde: number, hasta: number][] = [
  ['Empresa', 0, 1],
  ['Ventas', 1, 5],
  ['Clientes', 5, 6],
  ['Bancos', 6, 7],
  ['Índices financieros', 7, 12],
];

const opciones = html`
  <section id="opciones" class="vista">
    ${cabecera('Tablero de la empresa')}
    <main class="contenido">
      <div class="secciones menu-tablero">
        ${grupos.map(
          ([nombre, desde, hasta]) => html`
            <section class="seccion">
              <h2 class="titulo-seccion">${nombre}</h2>
              <div class="entradas">
                ${secciones
                  .slice(desde, hasta)
                  .map((una) =>
                    entrada({ texto: una.titulo, dibujo: ChartColumn, alTocar: () => abrir(una) }),
                  )}
              </div>
            </section>
          `,
        )}
      </div>
    </main>
  </section>
`;

pantalla(opciones, () => {
  modulos_reg_navegacion('tab_empr');
  const pedida = secciones.find(({ clave }) => clave === parametro('Sec'));
  const tipo = parametro('Tipo');
  if (pedida && (tipo === 'G' || tipo === 'T')) abrir(pedida, tipo === 'T');
});
