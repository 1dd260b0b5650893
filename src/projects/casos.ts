import './casos.css';
import { html, nothing } from 'lit-html';
import { ArrowDownUp } from 'lucide';
import { hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { elemento, fragmento } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { permitida } from '../shell/menu/accesos.ts';
import { modoPagina, parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { buscarCasos, type Caso, filtrarCasos, listarCasos, maximoCasos } from './casos.datos.ts';
import { alEditar, rendercaso, vaciarCopias } from './casos.detalle.ts';
import { creado, ordenes } from './casos.reglas.ts';
import { filaCaso, filaConsulta } from './casos.vistas.ts';

/** What the page can be opened for, with what the maker's usage log calls it; the widest list first. */
const modos: Record<string, [titulo: string, uso: string]> = {
  _CASOS_TODOS: ['Todos los tickets', 'yek_todos'],
  _CASOS_ABIERTOS: ['Tickets abiertos', 'yek_abier'],
  _CASOS_CERRADOS: ['Tickets cerrados', 'yek_cerrads'],
  _CASOS_CONSULTA: ['Consulta de tickets', 'yek_cslt'],
};
/** An address that names none leads to the first that the user may open: the portal would list every ticket. */
const modo = [modoPagina, ...Object.keys(modos)].find((uno) => modos[uno] && permitida(`casos?${uno}`)) ?? '';
const [titulo, uso] = modos[modo] ?? ['', ''];

/** The tickets of a mode. */
function listaCasos(): Listado<Caso> {
  let orden = 0;
  const boton = elemento(html`<button type="button" class="secundario" @click=${sort}></button>`);
  function mostrarOrden(): void {
    boton.replaceChildren(fragmento(html`${icono(ArrowDownUp)}${ordenes[orden]?.[0]}`));
  }
  mostrarOrden();

  const listado = new Listado<Caso>({
    ids: {
      vista: 'casos',
      buscador: 'casos_filtro',
      cuenta: 'casos_num',
      lista: 'casos_lista',
      indices: 'casos_indices',
    },
    titulo,
    marcador: 'Filtrar tickets...',
    aspectos: [enListado(filaCaso)],
    filtro: html`<div class="filtro-casos">${boton}</div>`,
    listar: () => listarCasos(modo),
    sobreFilas: ({ length }) =>
      length === maximoCasos
        ? html`<p class="franja">Puede haber más. Busca lo que no veas aquí.</p>`
        : nothing,
    acciones: { buscar: busca },
    alTocar: ({ datos }) => rendercaso(datos),
  });

  function busca(): void {
    const { escrito } = listado;
    listado.cargar(() => filtrarCasos(modo, escrito));
  }

  /** Puts the tickets that are there into an order; those that come later keep the server's until it is chosen again. */
  async function sort(): Promise<void> {
    const nombres = ordenes.map(([nombre]) => nombre);
    const elegido = await hojaAcciones('Ordenar', nombres, orden);
    if (elegido === undefined) return;
    orden = elegido;
    mostrarOrden();
    if (listado.filas) listado.poner([...listado.filas].sort(ordenes[orden]?.[1]));
  }

  return listado;
}

/** Finds single tickets, by number or by any text. */
function consultaCasos(): Listado<Caso> {
  let porNumero = true;
  const boton = elemento(html`<button type="button" class="simple" @click=${modo_busqueda}>EXT</button>`);
  const listado = new Listado<Caso>({
    ids: {
      vista: 'consulta',
      buscador: 'consulta_texto',
      cuenta: 'consulta_num',
      lista: 'consulta_lista',
      indices: 'consulta_indices',
    },
    titulo,
    marcador: 'Búsqueda por ID',
    aspectos: [enListado(filaConsulta)],
    junto: boton,
    pista: 'Escribe el número del ticket y pulsa Buscar',
    acciones: { buscar: buscarcaso },
    alTocar: ({ datos }) => rendercaso(datos),
  });
  const { buscador } = listado;
  buscador.inputMode = 'numeric';
  buscador.addEventListener('input', () => {
    if (porNumero && /\D/.test(buscador.value)) buscador.value = buscador.value.replace(/\D/g, '');
  });

  function modo_busqueda(): void {
    porNumero = !porNumero;
    boton.textContent = porNumero ? 'EXT' : 'ID';
    const marcador = porNumero ? 'Búsqueda por ID' : 'Búsqueda extensa';
    Object.assign(buscador, {
      value: '',
      placeholder: marcador,
      ariaLabel: marcador,
      inputMode: porNumero ? 'numeric' : 'search',
    });
    if (!listado.filas)
      listado.mensaje(`Escribe ${porNumero ? 'el número' : 'un texto'} del ticket y pulsa Buscar`);
    buscador.focus();
  }

  function buscarcaso(): void {
    const { escrito } = listado;
    if (!escrito) return listado.mensaje('Las búsquedas deben ser de al menos un carácter');
    const comoNumero = porNumero;
    // What was found before has nothing to do with this text.
    listado.filas = undefined;
    listado.mensaje('');
    listado.cargar(() => buscarCasos(escrito, comoNumero));
  }

  return listado;
}

/** Tells whoever has just written a ticket that it's among the others. */
function anunciar(numero: string): void {
  modmensajes.fn.mensaje(creado(numero), 'var(--bien)', 6000);
  // Whoever comes back here later has written no other one.
  history.replaceState(null, '', location.href.replace(/&.*/, ''));
}

const listado = modo === '_CASOS_CONSULTA' ? consultaCasos() : listaCasos();

/** A ticket that was edited stays in its place, whatever else has come to the server since. */
alEditar.releer = async (caso) => {
  const leidos = await buscarCasos(caso.id, true, { callada: true });
  const nuevo = leidos?.find(({ id }) => id === caso.id);
  if (nuevo) listado.redibujar(new Set([Object.assign(caso, nuevo)]));
};

pantalla(html`${listado.vista}`, () => {
  vaciarCopias();
  modulos_reg_navegacion(uso);
  monit_navegacion('');
  const nuevo = parametro('creado');
  if (nuevo !== null) anunciar(nuevo);
  if (modo !== '_CASOS_CONSULTA') listado.listar();
});
