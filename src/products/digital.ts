import './digital.css';
import { html } from 'lit-html';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { conEspera } from '../shell/espera.ts';
import { elemento, escribir, fragmento, porId } from '../shell/fragmento.ts';
import { irA } from '../shell/pagina.ts';
import { type ClaveSesion, sesion } from '../shell/sesion.ts';
import { porTandas } from '../shell/tandas.ts';
import { detalles } from './detalle.ts';
import { botones, fichaDigital, pie, portada, tiras } from './digital.vistas.ts';
import { anotarDibujo, cargar, consulta, filtro, lista, listarTodos, render, textoBuscado } from './lista.ts';
import { type FilaProducto, vars } from './modinv.vars.ts';
import { pasarela } from './pasarela.ts';
import { type Producto, paraGuardar } from './producto.reglas.ts';
import { buscarProductos } from './productos.datos.ts';

/** What a store needs before it can sell, and what its user is told without it. */
const requisitos: [clave: ClaveSesion, falta: string][] = [
  ['pedidos_vendedor', 'No tiene permisos de vendedor, consulte con su administrador de sistema.'],
  ['QS_CLI', 'Cliente predeterminado no asignado, consulte con su administrador de sistema.'],
  ['QS_BOG', 'Bodega predeterminada no asignada, consulte con su administrador de sistema.'],
  [
    'QS_LISTP',
    'Lista de precios de cliente predeterminado no asignada, consulte con su administrador de sistema.',
  ],
];

const faltaCargar = (): boolean =>
  (['QS_CLI', 'QS_BOG', 'QS_LISTP'] as const).some((clave) => !sesion.tiene(clave));

/** The login lost an answer. What it was about is loaded now, and the page begins anew with the prices that it decides. */
async function completar(): Promise<void> {
  const leer = async () => (await import('../shell/company/cargas.ts')).predeterminados();
  sesion.escribirTodo(await conEspera(leer).catch(() => ({})));
  if (!faltaCargar()) return location.reload();
  await alerta('No se pudieron cargar los datos de tu sucursal. Revisa tu conexión e inténtalo de nuevo.');
  irA('inicio');
}

/** Sends users who can't sell in the store back to the home screen, after telling them everything that is missing. */
export async function acsesos_kiv(): Promise<void> {
  if (faltaCargar()) return completar();
  const faltas = requisitos.filter(([clave]) => !sesion.leer(clave));
  for (const [, falta] of faltas) await alerta(falta);
  if (faltas.length) irA('inicio');
}

/** Gives the product list of the page the look of the digital catalogue. */
export function vestirDigital(): void {
  const filas = lista?.vista.querySelector('.listado');
  lista?.vista.classList.add('digital');
  filas?.before(fragmento(tiras(volverAlCatalogo)));
  filas?.after(fragmento(pie()));
}

export function iniciarDigital(): void {
  acsesos_kiv();
  // Its prices don't hold yet.
  if (faltaCargar()) return;
  const vigente = consulta.abrir();
  // Whoever searches at once keeps what he wrote and finds.
  setTimeout(() => vigente() && !lista?.buscador.value && listado_digital(), 1000);
}

/** Lists all products into the strip of the catalogue. */
export function listado_digital(): Promise<void> {
  vars.slider_buscar = false;
  return listarTodos(vars.callback_pre_render_visual);
}

/** Searches into a strip of its own, in place of the last search. */
export async function buscar_visual(): Promise<void> {
  const texto = textoBuscado();
  vaciar('slider_img_busca', 'botones_slider', 'descripcion');
  if (texto === undefined) return;
  lista?.mensaje('');
  const gancho = vars.callback_pre_render_visual;
  await cargar(
    () => buscarProductos(texto, filtro),
    (halladas, vigente) => {
      if (!gancho) return render(halladas);
      if (lista) lista.filas = halladas;
      vars.slider_buscar = true;
      return gancho(halladas, vigente);
    },
    // Without products of its own the search leaves the catalogue on show.
    () => {
      // Where the catalogue never came nothing is on show, and the user has to be able to ask for it again.
      if (lista && !dibujos.has('slider_img')) lista.filas = undefined;
      verCatalogo();
    },
  );
}

/** Puts the product in front of each strip on show again, by the id of its area. */
const dibujos = new Map<string, () => void>();
let numero = 0;

function verCatalogo(): void {
  const mostrarActual = dibujos.get('slider_img');
  // A search that came first kept it from being listed.
  if (!mostrarActual) return void listado_digital();
  porId('barra_buscar')?.setAttribute('hidden', '');
  porId('barra_listado')?.removeAttribute('hidden');
  mostrarActual();
}

function volverAlCatalogo(): void {
  if (lista) lista.buscador.value = '';
  verCatalogo();
}

const vaciar = (...ids: string[]) => {
  for (const id of ids) porId(id)?.replaceChildren();
};

/** Draws the products that the list holds, or new ones, as a strip of pictures, and under it the one in front. */
export function render_visual(area: string, prefijo: string, filas = lista?.filas ?? []): void {
  if (!lista) return;
  anotarDibujo();
  lista.filas = filas;
  vaciar('botones_slider', 'descripcion');
  lista.mensaje(filas.length ? '' : 'Sin registros');
  if (!filas.length) return;
  const n = ++numero;
  const tabla = elemento<FilaProducto>(
    html`<article id="table_slide_${n}" class="producto ficha"></article>`,
  );
  const tira = elemento(html`<div id="${prefijo}${n}" class="pasarela"></div>`);
  porId(area)?.replaceChildren(elemento(html`<div id="container${n}">${tira}</div>`));
  let actual = 0;
  const mostrarActual = () => {
    escribir('modinv_b_num', String(filas.length));
    const producto = filas[actual];
    if (producto) mostrar(producto, tabla);
    if (vars.product_select.length) vars.burbujas?.();
  };
  dibujos.set(area, mostrarActual);
  const agregar = (desde: number, hasta: number) =>
    tira.append(fragmento(html`${filas.slice(desde, hasta).map(portada)}`));
  porTandas(filas.length, agregar, () => tira.isConnected);
  pasarela(tira, (posicion) => {
    actual = posicion;
    mostrarActual();
  });
  vars.post_render?.();
}

/** Puts a product on show, and notes it in the key `prod`. */
function mostrar(producto: Producto, tabla: FilaProducto): void {
  producto.moneda ??= sesion.leer('nombre_moneda1');
  tabla.datos = producto;
  tabla.replaceChildren(fragmento(fichaDigital(producto)));
  sesion.escribir('prod', JSON.stringify(paraGuardar(producto)));
  escribir('descripcion', producto.descripcion);
  porId('modinv_b_items')?.replaceChildren(tabla);
  const { codigo, disponible, precio, promocion } = producto;
  const agregar = () => {
    if (Number.isFinite(precio)) vars.producto_agregar_visual?.(codigo, promocion, disponible, 'init');
    else alerta('Este producto no tiene precio.');
  };
  const ver = () =>
    vars.producto_detalle_visual ? vars.producto_detalle_visual(codigo) : detalles(codigo, 'modinv_busqueda');
  porId('botones_slider')?.replaceChildren(fragmento(botones(agregar, ver)));
}
