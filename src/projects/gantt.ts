import './proyectos.css';
import { html, render, type TemplateResult } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { conEspera } from '../shell/espera.ts';
import { elemento } from '../shell/fragmento.ts';
import { type FormaRejilla, rejilla } from '../shell/grid/rejilla.ts';
import { enIndice, enListado, Listado } from '../shell/list/listado.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { sesion } from '../shell/sesion.ts';
import { mensajeLista } from '../shell/vistas.ts';
import { areaElegida, areas, camposDe, recordar, selectorArea } from './areas.ts';
import { detalles } from './detalle.ts';
import { abrirMenu } from './menu.ts';
import { leerAdicionales, listarProyectos, type Proyecto } from './proyectos.datos.ts';
import { filaIndice, filaListado, nombreVisible, tablaMatricial } from './proyectos.vistas.ts';

function matriz(filas: Proyecto[]): TemplateResult {
  dibujarMatriz(filas);
  return html`${tabla}`;
}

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
    { numero: 3, nombre: 'Matricial', fila: filaIndice, juntas: matriz },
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

/** Stays the same table while the rows are narrowed, so that it keeps its order. */
const tabla = elemento(html`<div class="matriz"></div>`);
const formas = new WeakMap<string[], FormaRejilla<Proyecto>>();
const sinCampos: string[] = [];
/** What the projects have in the fields of the group that the table shows, by their ids. */
let valores = new Map<number, string[]>();

/** A large company's take a while, so each group is asked for once for all projects that were found together. */
function adicionalesDe(todos: Proyecto[]) {
  const ids = todos.map(({ id }) => id);
  return recordar((area) => conEspera(() => leerAdicionales(ids, area)));
}
const adicionales = new WeakMap<Proyecto[], ReturnType<typeof adicionalesDe>>();

const dibujo = apertura();

/** The table's last columns are the fields of a group, which the server names. */
async function dibujarMatriz(filas: Proyecto[]): Promise<void> {
  const vigente = dibujo.abrir();
  const dibujar = () => listado.dibujar();
  const { filas: todos = filas } = listado;
  const valoresDe = adicionales.get(todos) ?? adicionalesDe(todos);
  adicionales.set(todos, valoresDe);
  const todas = await areas();
  const area = todas && areaElegida(todas);
  const campos = area ? await camposDe(area.id) : sinCampos;
  if (!vigente()) return;
  const leidos = area && campos?.length ? await valoresDe(area.id) : valores;
  if (!vigente()) return;
  let contenido: unknown = mensajeLista('No se pudo cargar', dibujar);
  if (todas && campos && leidos) {
    valores = leidos;
    const forma = formas.get(campos) ?? tablaMatricial(campos, (id) => valores.get(id), detalles);
    formas.set(campos, forma);
    contenido = rejilla(forma, filas);
  }
  // Another group may come where the chosen one doesn't.
  render(html`${todas && selectorArea(todas, dibujar)} ${contenido}`, tabla);
}

/** Shows the projects that come, in place of those of the last search. */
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
pantalla(html`${listado.vista}`, comenzar);
