import './proyectos.css';
import { html, type TemplateResult } from 'lit-html';
import { until } from 'lit-html/directives/until.js';
import { rejilla } from '../shell/grid/rejilla.ts';
import { enIndice, enListado, Listado } from '../shell/list/listado.ts';
import { mensajeLista } from '../shell/list/listado.vistas.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { areaElegida, areas, selectorArea } from './areas.ts';
import { detalles } from './detalle.ts';
import { abrirMenu } from './menu.ts';
import { leerCampos, listarProyectos, type Proyecto } from './proyectos.datos.ts';
import { filaIndice, filaListado, nombreVisible, tablaMatricial } from './proyectos.vistas.ts';

const listado: Listado<Proyecto> = new Listado<Proyecto>({
  ids: {
    vista: 'modclibusq_proy',
    buscador: 'modproy_bus',
    cuenta: 'modproy_num',
    lista: 'modyek_proy',
    indices: 'modproy_indices',
  },
  titulo: 'Proyectos',
  marcador: 'Buscar proyecto...',
  aspectos: [
    enListado(filaListado),
    enIndice(filaIndice),
    {
      numero: 3,
      nombre: 'Matricial',
      fila: filaIndice,
      juntas: (filas) => html`${until(matriz(filas), '')}`,
    },
  ],
  claveAspecto: 'modproy_render',
  nombre: nombreVisible,
  coincide({ id, nombre }, texto) {
    const buscado = texto.toUpperCase();
    return String(id) === buscado || nombre.toUpperCase().includes(buscado);
  },
  listar: listarProyectos,
  acciones: { volver: atras_modclibusq },
  alTocar: ({ datos }) => detalles(datos.id),
});

/** The table's last columns are the fields of a group, which the server names. */
async function matriz(filas: Proyecto[]): Promise<TemplateResult> {
  const dibujar = () => listado.dibujar();
  const todas = await areas();
  const area = todas && areaElegida(todas);
  const campos = area ? await leerCampos(area.id) : [];
  if (!todas || !campos) return mensajeLista('No se pudo cargar', dibujar);
  return html`${selectorArea(todas, dibujar)} ${rejilla(tablaMatricial(campos, detalles), filas)}`;
}

/** Shows other projects in the look that the user left. */
function mostrar(titulo: string, fuente: () => Promise<Proyecto[] | undefined>): void {
  listado.vaciar();
  listado.abrirComo('selector', titulo);
  verVista('modclibusq_proy');
  listado.cargar(fuente);
}

/** Whoever leaves the projects that he found begins a new search. */
function atras_modclibusq(): void {
  cerrarVista('modclibusq_proy');
  comenzar();
}

function comenzar(): void {
  sesion.escribir('modproy_render', '2');
  abrirMenu(mostrar);
}

listado.vista.hidden = true;
pantalla(html`${listado.vista}`, () => {
  modulos_reg_navegacion('gstor_proyect');
  monit_navegacion('');
  comenzar();
});
