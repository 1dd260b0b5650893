import { html } from 'lit-html';
import { Calculator, ListPlus, Search, ShoppingCart, Trash2 } from 'lucide';
import { modinv } from '../products/modinv.ts';
import { type Producto, ponerPrecios } from '../products/productos.datos.ts';
import { apertura, type Vigente } from '../shell/apertura.ts';
import { alerta, alertDismissed, confirmar } from '../shell/dialogs/dialogos.ts';
import { modnumerico } from '../shell/dialogs/modnumerico.ts';
import { espera } from '../shell/espera.ts';
import { escribir, fragmento, porId } from '../shell/fragmento.ts';
import type { ElementoFila } from '../shell/list/listado.ts';
import { alternarOpciones, type Opcion } from '../shell/list/opciones.ts';
import { divisas } from '../shell/numeros.ts';
import { verVista } from '../shell/pila.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { pedidos_areas_adic } from './areas_adicionales.ts';
import { type free_goods_entry, Prod_Promociones, vars } from './estado.ts';
import { elegido, valor } from './formulario.campos.ts';
import { type order_pricing_request, pedirPrecios } from './lineas.datos.ts';
import { aplicarPrecios, quitarPromocion, type Totales, valorar } from './lineas.reglas.ts';
import { lineaGratis, lineaProducto } from './lineas.vistas.ts';
import { esCotizacion } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

/** Opens the product picker, with the prices that hold for this document. */
export function agregar_item(): void {
  modinv.vars.callback_pre_render = ponerPreciosDocumento;
  modinv.fn.busqueda('2', 'v_pedido_nuevo', undefined, tocarProducto, '&vNoBloq=1', 'INACTIVE', 'pedidos');
}

async function ponerPreciosDocumento(filas: Producto[], vigente: Vigente): Promise<void> {
  espera(true);
  const conPrecios = await ponerPrecios(
    filas,
    {
      vCli_ID: vars.elegido?.c1 ?? '',
      vCli_Lista: String(vars.elegido?.c4 ?? ''),
      vFecha: valor('pn_fecha_pedido'),
      vCod_Mon: elegido('pn_moneda')?.id ?? '',
      vBod: elegido('pn_bodega')?.id ?? '',
    },
    elegido('pn_moneda')?.nombre,
  );
  if (!vigente()) return;
  // Without its price a product can't be taken, so the list stays empty.
  modinv.fn.render(conPrecios ? filas : []);
  espera(false);
}

function tocarProducto(fila: ElementoFila<Producto>): void {
  alternarOpciones(fila, [
    { nombre: 'Agregar', icono: ShoppingCart, alTocar: () => agregar(fila.datos) },
    {
      nombre: 'Ver producto',
      icono: Search,
      alTocar: () => modinv.fn.detalles(fila.datos.c1, 'modinv_busqueda'),
    },
  ]);
}

/** Takes a product, or one more of it. The line is a copy: a later pick of the same row must begin anew. */
async function agregar(producto: Producto): Promise<void> {
  const linea = vars.lineas.find(({ id }) => id === producto.id);
  if (linea) linea.cantidad = Number(linea.cantidad) + 1;
  else
    vars.lineas.push({
      ...producto,
      stock: producto.c5,
      pu: producto.pu ?? producto.c10,
      moneda: producto.moneda ?? '',
      cantidad: 1,
    });
  modinv.aux.atras();
  await calcular();
  // Its quantity is often the next thing to change.
  const lugar = vars.lineas.findIndex(({ id }) => id === producto.id);
  porId('pn_productos')?.children[lugar]?.scrollIntoView({ block: 'nearest' });
}

const precios = apertura();
/** The quantities that the last prices were given for. */
let valoradas = new Map<string, number>();

/**
 * Prices the document after every change of its lines or its discount. Only the answer to the newest request
 * counts. Without one the lines stay as they are, and the totals say that they weren't calculated; the user is
 * told unless `avisar` is false.
 */
export async function calcular({ avisar = true } = {}): Promise<void> {
  const vigente = precios.abrir();
  if (!vars.lineas.length) {
    espera(false);
    return dibujarLineas();
  }
  verVista('v_pedido_nuevo');
  espera(true);
  const cantidades = new Map(vars.lineas.map(({ id, cantidad }) => [id, Number(cantidad)]));
  vars.sinPrecios = true;
  const respuesta = await pedirPrecios(documentoActual(), () => avisar && vigente());
  if (!vigente()) return;
  vars.sinPrecios = !respuesta;
  if (respuesta) {
    const [totales, ...recibidos] = respuesta;
    mostrarTotales(totales);
    aplicarPrecios(vars.lineas, recibidos, { conservar: vars.promociones, esCotizacion });
    valoradas = cantidades;
  } else {
    mostrarTotales();
    for (const linea of vars.lineas)
      if (valoradas.get(linea.id) !== Number(linea.cantidad)) quitarPromocion(linea);
  }
  dibujarLineas();
  espera(false);
}

function documentoActual(): order_pricing_request {
  return {
    corp: sesion.leer('id_emp_kiv'),
    suc: sesion.leer('id_suc_kiv'),
    cliente: vars.elegido?.c1 ?? '',
    lista: vars.elegido?.c4 ?? '',
    bodega: elegido('pn_bodega')?.id ?? '',
    transporte: elegido('pn_transporte')?.id ?? 'ninguno',
    moneda: elegido('pn_moneda')?.id ?? '',
    fecha: tiempo.fecha(new Date()),
    descuento: valor('pn_descuento_porc'),
    productos: vars.lineas.map(({ c1, cantidad }) => ({ codigo: c1, cantidad: Number(cantidad) })),
  };
}

const sinCalcular = 'Sin calcular';

function mostrarTotales(totales?: Totales): void {
  const importe = (numero?: number) => (numero === undefined ? sinCalcular : divisas(numero));
  escribir('pn_fact_5', importe(totales?.sub_tot_1));
  escribir('pn_fact_6', importe(totales?.val_descuen));
  escribir('pn_fact_7', importe(totales?.sub_tot_2));
  escribir('pn_fact_8', importe(totales?.tot_impuesto));
  escribir('pn_fact_9', importe(totales?.tot_fin));
  escribir('pn_fact_desc', descuento());
}

/** The header discount as a number; an empty field is none. */
export const descuento = (): number => Number(valor('pn_descuento_porc')) || 0;

/** Draws the lines and the free goods of their promotions. */
export function dibujarLineas(): void {
  const subtotal = valorar(vars.lineas);
  Prod_Promociones.splice(
    0,
    Infinity,
    ...(esCotizacion ? [] : vars.lineas.filter(({ promo }) => promo).map(gratisDe)),
  );
  porId('pn_productos')?.replaceChildren(
    fragmento(
      html`${vars.lineas.map((una) => html`<div class="ficha" @click=${tocar(() => opcionesLinea(una))}>${lineaProducto(una)}</div>`)}`,
    ),
  );
  porId('pn_productos_promo')?.replaceChildren(
    fragmento(
      html`${Prod_Promociones.map((una) => html`<div class="ficha" @click=${tocar(() => opcionesGratis(una))}>${lineaGratis(una, una.cantidad)}</div>`)}`,
    ),
  );
  escribir('pn_p_subtotal', `Subtotal: ${divisas(subtotal)}`);
}

const gratisDe = (linea: order_item, num: number): free_goods_entry => ({
  codigo: linea.c1,
  id: linea.c1,
  nombre: linea.c2,
  c3: linea.c3,
  pu: linea.pu,
  moneda: linea.moneda,
  cantidad: linea.gratis ?? 0,
  unigratis: linea.unigratis ?? 0,
  num,
});

const tocar = (opciones: () => Opcion[]) => (toque: Event) =>
  alternarOpciones(toque.currentTarget as HTMLElement, opciones());

const verProducto = (id: string): Opcion => ({
  nombre: 'Ver producto',
  icono: Search,
  alTocar: () => modinv.fn.detalles(id, 'v_pedido_nuevo'),
});

const opcionesLinea = (linea: order_item): Opcion[] => [
  { nombre: 'Cantidad', icono: Calculator, alTocar: () => pedirCantidad(linea) },
  verProducto(linea.id),
  {
    nombre: 'Datos adicionales',
    icono: ListPlus,
    alTocar: () => pedidos_areas_adic.iniciar(linea, calcular),
  },
  { nombre: 'Eliminar', icono: Trash2, alTocar: () => eliminar(linea) },
];

const opcionesGratis = (una: free_goods_entry): Opcion[] => [
  { nombre: 'Unidades gratis', icono: Calculator, alTocar: () => pedirGratis(una) },
  verProducto(una.id),
];

const tecleado = (): number => Number(porId('modnumericototal')?.textContent);

function pedirCantidad(linea: order_item): void {
  const aceptar = () => {
    linea.cantidad = tecleado();
    vars.promociones = false;
    modnumerico.fn.ocultar();
    calcular();
  };
  modnumerico.fn.iniciar(linea.cantidad, linea.num ?? 0, aceptar, linea.c3, vars.decimales_cant);
}

function pedirGratis(una: free_goods_entry): void {
  modnumerico.fn.iniciar(una.cantidad, una.num, () => cambiarGratis(una, tecleado()), una.c3, 'pedidos');
}

/** The user may take free units away, never add to what the server granted. */
function cambiarGratis({ codigo }: free_goods_entry, gratis: number): void {
  const linea = vars.lineas.find(({ c1 }) => c1 === codigo);
  if (!linea) return;
  if (sesion.leer('Modf_prom_User') !== '1') {
    alerta('El Usuario no puede modificar las Unidades Gratis.').then(alertDismissed);
    return;
  }
  vars.promociones = true;
  modnumerico.fn.ocultar();
  if (gratis > (linea.unigratis ?? 0)) {
    alerta('La cantidad ingresada no puede ser Mayor a la cantidad gratis.').then(alertDismissed);
    return;
  }
  linea.gratis = gratis;
  calcular();
}

async function eliminar(linea: order_item): Promise<void> {
  if (!(await confirmar(`¿Esta seguro que desea eliminar ${linea.nombre}?`, 'OK'))) return;
  vars.lineas = vars.lineas.filter((una) => una !== linea);
  calcular();
}
