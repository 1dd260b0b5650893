import type { TemplateResult } from 'lit-html';
import { Search, ShoppingCart } from 'lucide';
import { modinv } from '../products/modinv.ts';
import type { FilaProducto } from '../products/modinv.vars.ts';
import type { Producto } from '../products/producto.reglas.ts';
import { alerta, dejarCambios, confirmar as preguntar } from '../shell/dialogs/dialogos.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { tomarImagen } from '../shell/files/imagenes.ts';
import { porId } from '../shell/fragmento.ts';
import { leerConCamara } from '../shell/lector.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerBodegas, sucursales } from './bodegas.datos.ts';
import { WS_Pedido_Precios } from './egreso.datos.ts';
import { agregar, conRegalos, type Linea } from './egreso.reglas.ts';
import { type Egreso, vistaEgreso } from './egreso.vistas.ts';

type Abierto = Abierta<Egreso>;

const vista = crearVista<Egreso>(
  'v_nevo_egreso',
  (una): TemplateResult =>
    vistaEgreso(una, {
      atras: dejar,
      tabs: (pestana) => tabs(una, pestana),
      chang_bod_destino: (sucursal) => una.esperar(chang_bod_destino(una, sucursal)),
      agregar_item: () => agregar_item(una),
      codigo_barras: () => codigo_barras(una),
      imagen_nueva: () => imagen_nueva(una),
      cantidad: (linea) => cantidad(una, linea),
      producto_detalle: (codigo) => modinv.fn.detalles(codigo, 'v_nevo_egreso'),
      eliminar: (linea) => eliminar(una, linea),
      confirmar: () => alerta('En Desarrollo'),
    }),
);

/** Closes the form. Its products stand nowhere else, and are lost only when the user says so. */
async function dejar(): Promise<boolean> {
  const una = vista.actual();
  if (!una) return true;
  if (una.estado.lineas.length && !(await dejarCambios())) return false;
  vista.cerrar();
  return true;
}

alSalir(dejar);

/** Opens an empty form. */
export async function nuevo_egreso(): Promise<void> {
  const destinos = sucursales().map(([codigo, nombre]): [string, string] => [codigo, nombre.toLowerCase()]);
  const una = vista.abrir({
    referencia: '',
    tipo: '',
    fecha: tiempo.fecha(new Date()),
    salida: '',
    sucursal: '',
    destino: '',
    observaciones: '',
    salidas: [],
    sucursales: destinos,
    destinos: [],
    lineas: [],
    imagenes: [],
    buscado: '',
    pestana: 0,
  });
  await una.esperar(
    Promise.all([
      cargarLista(una, 'salida', { leer: () => leerBodegas('TEP'), guardar: (salidas) => ({ salidas }) }),
      chang_bod_destino(una, destinos[0]?.[0] ?? ''),
    ]),
  );
}

/** Offers the warehouses of another branch. */
function chang_bod_destino(una: Abierto, sucursal: string): Promise<void> {
  una.poner({ sucursal, destinos: [], destino: '' });
  return cargarLista(una, 'destino', {
    leer: () => leerBodegas('TIP', sucursal),
    guardar: (destinos) => ({ destinos }),
    segun: 'sucursal',
  });
}

function tabs(una: Abierto, pestana: number): void {
  if (!una.estado.lineas.length) modinv.aux.vaciar();
  una.poner({ pestana });
}

/** Opens the product picker, and searches a text that was typed already. */
function agregar_item(una: Abierto): void {
  const { buscado } = una.estado;
  una.poner({ buscado: '' });
  modinv.fn.busqueda({
    para: 'v_nevo_egreso',
    alTocar: (fila) => tocarProducto(una, fila),
    vendibles: true,
    texto: buscado,
  });
}

function tocarProducto(una: Abierto, fila: FilaProducto): void {
  alternarOpciones(fila, [
    { nombre: 'Agregar', icono: ShoppingCart, alTocar: () => tomar(una, fila.datos) },
    {
      nombre: 'Ver producto',
      icono: Search,
      alTocar: () => modinv.fn.detalles(fila.datos.codigo, 'modinv_busqueda'),
    },
  ]);
}

function tomar(una: Abierto, producto: Producto): void {
  modinv.aux.atras();
  cambiar(una, agregar(una.estado.lineas, producto));
  const lugar = una.estado.lineas.findIndex(({ codigo }) => codigo === producto.codigo);
  porId('pn_productos')?.children[lugar]?.scrollIntoView({ block: 'nearest' });
}

/** Changes the lines, and asks what the server gives with them. Nobody waits for that: nothing on the form depends on it. */
async function cambiar(una: Abierto, lineas: Linea[]): Promise<void> {
  una.poner({ lineas });
  const regalos = lineas.length ? await WS_Pedido_Precios(una.estado.salida, lineas) : undefined;
  if (regalos && una.estado.lineas === lineas) una.poner({ lineas: conRegalos(lineas, regalos) });
}

async function cantidad(una: Abierto, { codigo, nombre, unidad, cantidad: inicio }: Linea): Promise<void> {
  const nueva = await teclearNumero({ inicio, nombre, unidad });
  if (nueva === undefined) return;
  await cambiar(
    una,
    una.estado.lineas.map((linea) => (linea.codigo === codigo ? { ...linea, cantidad: nueva } : linea)),
  );
}

async function eliminar(una: Abierto, { codigo, nombre }: Linea): Promise<void> {
  if (!(await preguntar(`¿Está seguro de que desea eliminar ${nombre}?`, 'OK'))) return;
  await cambiar(
    una,
    una.estado.lineas.filter((linea) => linea.codigo !== codigo),
  );
}

/** Reads the code of a product with the camera and looks for it. */
async function codigo_barras(una: Abierto): Promise<void> {
  const codigo = await leerConCamara('Fallo de escáner: ');
  una.poner({ buscado: codigo ?? '' });
  if (codigo) agregar_item(una);
}

async function imagen_nueva(una: Abierto): Promise<void> {
  const imagen = await tomarImagen();
  if (imagen) una.poner({ imagenes: [...una.estado.imagenes, imagen] });
}
