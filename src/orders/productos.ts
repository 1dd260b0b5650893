import { Search, ShoppingCart } from 'lucide';
import { modinv } from '../products/modinv.ts';
import type { Producto } from '../products/producto.reglas.ts';
import { ponerPrecios } from '../products/productos.datos.ts';
import type { Vigente } from '../shell/apertura.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { porId } from '../shell/fragmento.ts';
import type { ElementoFila } from '../shell/list/listado.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { sumar } from '../shell/numeros.ts';
import { condiciones, elegido, iguales } from './documento.reglas.ts';
import { type Abierto, vars } from './estado.ts';
import { conCantidad } from './lineas.reglas.ts';
import { cambiar, cambiarLinea, valorarPara } from './lineas.ts';
import type { order_item } from './pedidos.tipos.ts';

export const { vaciar } = modinv.aux;

/** The document that the picker is open for, and what each of its products was priced for. */
let destino: Abierto | undefined;
const valorados = new WeakMap<Producto, ReturnType<typeof condiciones>>();

/** Opens the picker for a document, and searches a text that was typed already. */
export function buscar(una: Abierto, texto: string): void {
  destino = una;
  // What is only packed needs no prices.
  modinv.vars.valorar = esEtiquetas() ? undefined : valorarPara(una);
  modinv.vars.callback_pre_render = (filas, vigente) => ponerPreciosDocumento(una, filas, vigente);
  modinv.fn.busqueda({ para: 'v_pedido_nuevo', alTocar: tocarProducto, vendibles: true, texto });
}

/** Draws the found products with their prices; without any there is nothing to take, and the list offers to try again. */
async function ponerPreciosDocumento(una: Abierto, filas: Producto[], vigente: Vigente): Promise<void> {
  if (esEtiquetas()) return modinv.fn.render(filas);
  const para = condiciones(una.estado);
  const hay = await ponerPrecios(filas, para, elegido(una.estado, 'moneda').nombre);
  if (!hay || !vigente() || !iguales(para, condiciones(una.estado))) return;
  for (const fila of filas) valorados.set(fila, para);
  modinv.fn.render(filas);
}

function tocarProducto(fila: ElementoFila<Producto>): void {
  alternarOpciones(fila, [
    { nombre: 'Agregar', icono: ShoppingCart, alTocar: () => agregar(fila.datos) },
    {
      nombre: 'Ver producto',
      icono: Search,
      alTocar: () => modinv.fn.detalles(fila.datos.codigo, 'modinv_busqueda', fila.datos.corporativo),
    },
  ]);
}

/** Takes a product, or one more of it. The line is a copy: a later pick of the same row must begin anew. */
async function agregar(producto: Producto): Promise<void> {
  const una = destino;
  if (!una) return;
  if (producto.bloqueado) return alerta(`Producto ${producto.codigo} bloqueado`);
  if (vars.opciones.alTomar?.(producto)) {
    // What is only packed is no part of the form, which shows it.
    una.poner({});
    return modinv.aux.atras();
  }
  const { precio, moneda = '' } = producto;
  if (!Number.isFinite(precio) || !iguales(valorados.get(producto), condiciones(una.estado)))
    return alerta('Este producto no tiene precio para este documento. Búscalo de nuevo.');
  const { lineas } = una.estado;
  const nueva: order_item = { ...producto, moneda, cantidad: 1 };
  modinv.aux.atras();
  await (lineas.some(({ codigo }) => codigo === producto.codigo)
    ? cambiarLinea(una, producto.codigo, (linea) => conCantidad(linea, sumar(linea.cantidad, 1)))
    : cambiar(una, [...lineas, nueva]));
  // Its quantity is often the next thing to change.
  const lugar = una.estado.lineas.findIndex(({ codigo }) => codigo === producto.codigo);
  porId('pn_productos')?.children[lugar]?.scrollIntoView({ block: 'nearest' });
}
