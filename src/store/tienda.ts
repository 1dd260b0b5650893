import './tienda.css';
import { Search, ShoppingCart } from 'lucide';
import { modinv } from '../products/modinv.ts';
import type { FilaProducto, GanchoFilas } from '../products/modinv.vars.ts';
import { leerPrecios, ponerPrecios } from '../products/productos.datos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { elemento, porId } from '../shell/fragmento.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { busqueda } from '../shell/pagina.ts';
import { enFrente } from '../shell/pila.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { abrirCarrito, agregar, burbujas, puedePerderse, tabs_cata } from './carrito.ts';
import { pestanas } from './carrito.vistas.ts';

const { vars, fn } = modinv;

/** The store sells to the customer of its branch. */
const condiciones = () => ({
  vCli_ID: sesion.leer('QS_CLI'),
  vCli_Lista: sesion.leer('QS_LISTP'),
  vFecha: tiempo.fecha(new Date()),
  vCod_Mon: sesion.leer('QS_MON'),
  vBod: sesion.leer('QS_BOG'),
});

const callback_pre_render: GanchoFilas = async (filas, vigente) => {
  if ((await ponerPrecios(filas, condiciones())) && vigente()) fn.render(filas);
};

const callback_pre_render_visual: GanchoFilas = async (filas, vigente) => {
  const buscados = vars.slider_buscar;
  if (!(await ponerPrecios(filas, condiciones())) || !vigente()) return;
  filas.forEach((fila, n) => {
    fila.posi = n;
  });
  if (buscados) fn.render_visual('slider_img_busca', 'table_busq_', filas);
  else fn.render_visual('slider_img', 'table_list_', filas);
  porId('barra_buscar')?.toggleAttribute('hidden', !buscados);
  porId('barra_listado')?.toggleAttribute('hidden', buscados);
  vars.slider_buscar = false;
};

const verProducto = (codigo: string) => ({
  nombre: 'Ver producto',
  icono: Search,
  alTocar: () => fn.detalles(codigo, 'modinv_busqueda'),
});

function tocarProducto(fila: FilaProducto): void {
  // The product in front of the digital catalogue has its buttons below it.
  if (!fila.closest('.tanda')) return;
  alternarOpciones(fila, [
    { nombre: 'Agregar', icono: ShoppingCart, alTocar: () => agregar(fila.datos) },
    verProducto(fila.datos.codigo),
  ]);
}

/** The product's own view shows no quantities, so a word says that it went well. */
async function agregarRelacionado(articulo: Parameters<typeof agregar>[0]): Promise<void> {
  if (await agregar(articulo)) modmensajes.fn.mensaje('Agregado al carrito', 'var(--bien)', 2000);
}

function prepararCatalogo(titulo: string): void {
  Object.assign(vars, {
    callback_pre_render,
    callback_pre_render_visual,
    valorar: (filas) => leerPrecios(filas, condiciones()),
    burbujas,
    post_render: burbujas,
    callback2: (fila) =>
      alternarOpciones(fila, [
        { nombre: 'Agregar', icono: ShoppingCart, alTocar: () => agregarRelacionado(fila.datos) },
        verProducto(fila.datos.codigo),
      ]),
    producto_agregar_visual: () => {
      const { datos } = document.querySelector<FilaProducto>('#modinv_b_items .producto') ?? {};
      if (datos) agregar(datos);
    },
    producto_detalle_visual: (codigo) => fn.detalles(codigo, 'modinv_busqueda'),
  } satisfies Partial<typeof vars>);
  fn.busqueda({ titulo, alTocar: tocarProducto, vendibles: true });
  porId('modinv_busqueda')?.append(elemento(pestanas(0, 'carrito_num_1', 0, tabs_cata)));
}

/** The device's own way back leads from the cart to the products. */
function dejarCarrito(): boolean {
  const enCarrito = enFrente('carrito');
  if (enCarrito) tabs_cata(0);
  return enCarrito;
}

/** The store: products to choose from and the cart that they go into. The page's mode may name a kept cart. */
export async function abrirTienda(titulo = 'Catálogo'): Promise<void> {
  alSalir(puedePerderse, dejarCarrito);
  prepararCatalogo(titulo);
  await abrirCarrito(/^\d+$/.test(busqueda ?? '') ? Number(busqueda) : undefined);
}
