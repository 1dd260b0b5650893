import { html } from 'lit-html';
import { Calculator, Minus, Search } from 'lucide';
import { modinv } from '../products/modinv.ts';
import type { FilaProducto } from '../products/modinv.vars.ts';
import { deGuardado } from '../products/producto.reglas.ts';
import { leerBloqueados } from '../products/vendibles.datos.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, confirmar, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { sinRepetir } from '../shell/espera.ts';
import { elemento, escribir } from '../shell/fragmento.ts';
import type { Opcion } from '../shell/list/opciones.ts';
import { permitida } from '../shell/menu/accesos.ts';
import { sumar } from '../shell/numeros.ts';
import { cambiarA, modoPagina, paginaActual } from '../shell/pagina.ts';
import { verVista } from '../shell/pila.ts';
import { type ConFaltas, exigir, ligado } from '../shell/record/formulario.ts';
import { monit_navegacion } from '../shell/registros.ts';
import { preguntarEnvio } from '../shell/sending/envio.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { facturar, separar } from './carrito.envio.ts';
import {
  type Articulo,
  conCantidad,
  contenido,
  conUnoMas,
  escribirLineas,
  excede,
  type Linea,
  leerLineas,
  type Notas,
  sinLinea,
  totales,
} from './carrito.reglas.ts';
import { vistaCarrito } from './carrito.vistas.ts';
import {
  carrito_actualizar,
  carrito_eliminar,
  carrito_insertar,
  carrito_leer,
  carritos_abrir,
} from './carritos.datos.ts';
import { ajeno, aqui } from './lugar.ts';

interface Carrito extends ConFaltas, Notas {
  /** Where it lies on the device, if it does. */
  id?: number | undefined;
  referencia: string;
  lineas: Linea[];
  /** It holds something that would be lost with the page. */
  cambiado: boolean;
}

export type Abierto = Abierta<Carrito>;

const avisarAjeno = (lugar: string) => alerta(`Para usar este carrito, cambia a su sucursal: ${lugar}`);

const vista = crearVista<Carrito>('carrito', (una) => {
  const { lineas, id } = una.estado;
  return vistaCarrito(
    {
      lineas,
      referencia: {
        ...ligado(una, 'referencia'),
        id: 'carrito_referencia',
        etiqueta: 'Referencia',
        bloqueado: id !== undefined,
      },
      moneda: sesion.leer('nombre_moneda1'),
      guardado: id !== undefined,
    },
    {
      guardar,
      enviar,
      eliminar,
      tabs_cata,
      opciones: (linea) => opciones(una, linea),
    },
  );
});

/** Shows the products, or the cart. */
export const tabs_cata = (cual: 0 | 1): void => verVista(cual ? 'carrito' : 'modinv_busqueda');

const actual = () => vista.actual();

const vacio = (): Carrito => ({ referencia: '', lineas: [], lugar: aqui(), enviado: '', cambiado: false });

/** A device ends the app without a word, so an unsaved cart is on disk too. */
const enCurso = borrador<Carrito>('carrito', 'id_emp_kiv', 'id_suc_kiv').mantener(vista);

/** Nothing of the cart has to be kept any more: it is where it should be, or its user gave it up. */
async function soltar(una: Abierto): Promise<void> {
  una.poner({ cambiado: false });
  await enCurso.alDia();
}

export async function puedePerderse(): Promise<boolean> {
  const una = actual();
  if (!una?.estado.cambiado) return true;
  if (!(await dejarCambios())) return false;
  await soltar(una);
  return true;
}

/** Shows on the products how many of each the cart holds. */
export function burbujas(): void {
  const lineas = actual()?.estado.lineas ?? [];
  const cantidades = new Map(lineas.map(({ codigo, cantidad }) => [codigo, cantidad]));
  modinv.vars.product_select = lineas;
  for (const fila of document.querySelectorAll<FilaProducto>('#modinv_b_items .producto')) {
    const cantidad = fila.datos && cantidades.get(fila.datos.codigo);
    const burbuja = fila.querySelector<HTMLElement>('.burbuja_item');
    if (cantidad === undefined) burbuja?.remove();
    else if (burbuja) burbuja.textContent = String(cantidad);
    else fila.append(elemento(html`<span class="insignia burbuja_item">${cantidad}</span>`));
  }
}

function mostrarCuenta(): void {
  escribir('carrito_num_1', totales(actual()?.estado.lineas ?? []).piezas);
  burbujas();
}

function cambiar(una: Abierto, lineas: Linea[]): void {
  una.poner({ lineas, cambiado: true });
  mostrarCuenta();
}

/** Puts a product into the cart, or one more of it. False after the user has been told why it can't be. */
export async function agregar(articulo: Articulo): Promise<boolean> {
  const una = actual();
  if (!una) return false;
  const otroLugar = ajeno(una.estado.lugar);
  if (articulo.bloqueado) await alerta(`Producto ${articulo.codigo} bloqueado`);
  else if (!Number.isFinite(articulo.precio)) await alerta('Este producto no tiene precio.');
  else if (otroLugar) await avisarAjeno(otroLugar);
  else {
    const lineas = conUnoMas(una.estado.lineas, articulo);
    if (lineas !== excede) {
      cambiar(una, lineas);
      return true;
    }
    await alerta(excede);
  }
  return false;
}

const opciones = (una: Abierto, linea: Linea): Opcion[] => [
  { nombre: 'Cantidad', icono: Calculator, alTocar: () => cantidades(una, linea) },
  { nombre: 'Ver producto', icono: Search, alTocar: () => modinv.fn.detalles(linea.codigo, 'carrito') },
  { nombre: 'Quitar', icono: Minus, alTocar: () => eliminar_producto(una, linea) },
];

async function cantidades(
  una: Abierto,
  { codigo, nombre, unidad, disponible, cantidad }: Linea,
): Promise<void> {
  const nueva = await teclearNumero({
    inicio: cantidad,
    nombre,
    unidad,
    revisar: (numero) => (sumar(disponible) < numero ? excede : undefined),
  });
  if (nueva !== undefined) cambiar(una, conCantidad(una.estado.lineas, codigo, nueva));
}

async function eliminar_producto(una: Abierto, { codigo, nombre }: Linea): Promise<void> {
  if (await confirmar(`¿Está seguro de que desea eliminar ${nombre}?`))
    cambiar(una, sinLinea(una.estado.lineas, codigo));
}

const estaCompleto = (una: Abierto): boolean =>
  una.estado.lineas.length > 0 && exigir(una, { referencia: una.estado.referencia.trim() });

/** The cart is where it should be: the page begins with a new one. */
async function empezar(una: Abierto): Promise<void> {
  await soltar(una);
  cambiarA('catalogo');
}

/** Does something on the device's disk. False after the user has been told that it didn't work. */
async function enDisco(trabajo: Promise<unknown>): Promise<boolean> {
  try {
    await trabajo;
    return true;
  } catch (error) {
    reportError(error);
    await alerta('No se pudo escribir en este dispositivo. El carrito sigue en la pantalla.');
    return false;
  }
}

/** A cart that was deleted in another window meanwhile becomes a new one. */
async function escribirCarrito({ id, referencia, lineas, ...notas }: Carrito): Promise<void> {
  const contenido = { productos: escribirLineas(lineas, notas), ...totales(lineas) };
  if (id === undefined || !(await carrito_actualizar(id, contenido)))
    await carrito_insertar(referencia, contenido);
}

const sinAcceso =
  'Solo otro usuario podrá abrir este carrito: usted no tiene acceso a “Carritos guardados”. ';

const guardar = sinRepetir(async () => {
  const una = actual();
  if (!una || !estaCompleto(una)) return;
  const aviso = permitida('carritos') ? '' : sinAcceso;
  if (!(await confirmar(`${aviso}¿Está seguro de guardar?`))) return;
  if (await una.guardar(() => enDisco(escribirCarrito(una.estado)))) empezar(una);
});

const eliminar = sinRepetir(async () => {
  const una = actual();
  const { id } = una?.estado ?? {};
  if (!una || id === undefined || !(await confirmar('¿Está seguro de eliminar carrito?'))) return;
  if (await una.guardar(() => enDisco(carrito_eliminar(id)))) empezar(una);
});

/** A cart may have been kept for days: what was blocked meanwhile isn't sold. */
async function enviarVendible(una: Abierto): Promise<string | undefined> {
  const bloqueados = await leerBloqueados(una.estado.lineas.map(({ codigo }) => codigo));
  if (!bloqueados) return undefined;
  const [bloqueado] = bloqueados;
  if (bloqueado === undefined) return facturar(una);
  await alerta(`Producto ${bloqueado} bloqueado. Quítalo del carrito para enviarlo.`);
  return undefined;
}

const yaFacturado =
  'El KIV3 tiene el carrito como estaba cuando lo enviaste, sin tus últimos cambios. Quita lo que ya está en esa factura y envía lo que falta.';

/** Sends the cart as an invoice. It's gone from here only when the server has taken it, or the user found it there. */
const enviar = sinRepetir(async () => {
  const una = actual();
  if (!una || !estaCompleto(una)) return;
  const otroLugar = ajeno(una.estado.lugar);
  if (otroLugar) return avisarAjeno(otroLugar);
  // Earlier versions took products that had none.
  const sinPrecio = una.estado.lineas.find(({ precio }) => Number.isNaN(precio));
  if (sinPrecio) return alerta(`${sinPrecio.nombre} no tiene precio. Quítalo del carrito para enviarlo.`);
  const respuesta = await preguntarEnvio('¿Está seguro de enviar?', una.estado.enviado);
  if (!respuesta) return;
  const { salio, lineas } = una.estado;
  if (respuesta === 'ya llegó' && salio && salio !== contenido(lineas)) {
    await separar(una);
    return alerta(yaFacturado);
  }
  const dicho = respuesta === 'ya llegó' ? '' : await una.esperar(enviarVendible(una));
  if (dicho === undefined) return;
  const { id } = una.estado;
  if (id !== undefined) await carrito_eliminar(id).catch(reportError);
  una.poner({ id: undefined, lineas: [] });
  await soltar(una);
  const enKiosko = paginaActual === 'kiosko';
  if (!enKiosko) monit_navegacion('');
  if (dicho) await alerta(dicho);
  const conModo = !enKiosko && (modoPagina === '_NORMAL' || modoPagina === '_DIGITAL');
  cambiarA(conModo ? `catalogo?${modoPagina}` : 'catalogo');
});

/** Reads a cart from the device; nothing after the user has been told that it isn't there. */
async function leerGuardado(id: number): Promise<Carrito | undefined> {
  const fila = await leido(carrito_leer(id).then((una) => una ?? null));
  if (fila === undefined) return undefined;
  const guardado = fila && leerLineas(fila.productos);
  if (guardado) return { id, referencia: fila.cliente, cambiado: false, ...guardado };
  await alerta('Este carrito ya no está en este dispositivo.');
  return undefined;
}

/** The cart that was left unsaved when the app or the session ended, or else the one of that `id`. */
async function recuperar(id?: number): Promise<Carrito | undefined> {
  const [interrumpido] = await Promise.all([enCurso.retomar(), leido(carritos_abrir())]);
  if (!interrumpido?.cambiado) return id === undefined ? undefined : leerGuardado(id);
  if (id !== undefined && id !== interrumpido.id)
    await alerta('Este carrito quedó sin guardar. Guárdalo o envíalo antes de abrir otro.');
  return { ...interrumpido, lineas: interrumpido.lineas.map(deGuardado) };
}

/** Begins with the cart of that `id`, with one that was left unsaved, or with an empty one. */
export async function abrirCarrito(id?: number): Promise<void> {
  const una = vista.abrir(vacio());
  tabs_cata(0);
  const guardado = await una.esperar(recuperar(id));
  if (!guardado) return;
  una.poner(guardado);
  mostrarCuenta();
  tabs_cata(1);
}
