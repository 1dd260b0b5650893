import { html } from 'lit-html';
import { dejarProducto, verProducto } from '../products/verproducto.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import type { Pedido } from '../shell/dispatch/pedidos.datos.ts';
import { crearTablero } from '../shell/dispatch/tablero.ts';
import { contarEn } from '../shell/lector.ts';
import { cerrarOpciones } from '../shell/list/opciones.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { cifra } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { avisarPerdidos, avisarSinContar, lecturas } from './lecturas.ts';
import { buscarPedidos, buscarProducto, leerLineas, leerPedidos } from './preparacion.datos.ts';
import { excede, type Linea, ordenar, sumarUna } from './preparacion.reglas.ts';
import { type Preparacion, vistaPreparacion } from './preparacion.vistas.ts';

type Abierto = Abierta<Preparacion>;

const tablero = crearTablero<Pedido>({
  titulo: 'Preparar pedidos',
  soloImpresos: true,
  leer: leerPedidos,
  buscar: buscarPedidos,
  alTocar: (pedido) => detalles(pedido),
});

const vista = crearVista<Preparacion>('modprepdetal', (una) =>
  vistaPreparacion(una, {
    atras,
    reintentar: () => cargar(una),
    ordenar: (orden) => render_productos(una, { orden, leida: '' }),
    elegirModo: (suma) => {
      sumaAlLeer = suma;
      una.poner({ suma });
    },
    cantidades: (linea) => cantidades(una, linea),
    producto_detalle: (codigo) => verProducto(codigo, 'modprepdetal'),
    tabla_det: alerta,
  }),
);

/** Closes the order. What was prepared stands nowhere else, and is lost only when the user says so. */
async function atras(): Promise<boolean> {
  const una = vista.actual();
  if (!una) return true;
  const preparado = una.estado.lineas?.some(({ preparada }) => preparada !== undefined);
  if (preparado && !(await dejarCambios())) return false;
  vista.cerrar();
  await avisarPerdidos(una.estado.porContar);
  return true;
}

/** The next order is picked as the last one was. */
let sumaAlLeer = false;

async function detalles(pedido: Pedido): Promise<void> {
  await cargar(
    vista.abrir({ pedido, leido: false, porContar: [], leida: '', orden: 'codigo', suma: sumaAlLeer }),
  );
}

async function cargar(una: Abierto): Promise<void> {
  const lineas = await una.esperar(leerLineas(una.estado.pedido.numero));
  una.poner({ leido: true });
  if (!lineas) return;
  render_productos(una, { lineas });
  leidos.seguir();
}

/** Shows the lines in their order, with what has changed. */
function render_productos(una: Abierto, cambios: Partial<Preparacion>): void {
  const { lineas, orden } = { ...una.estado, ...cambios };
  cerrarOpciones();
  una.poner({ ...cambios, lineas: lineas && ordenar(lineas, orden) });
}

async function cantidades(
  una: Abierto,
  { lugar, nombre, unidad, cantidad, preparada }: Linea,
): Promise<void> {
  const nueva = await teclearNumero({
    inicio: preparada ?? '',
    nombre,
    unidad: `${cifra(cantidad)} ${unidad}`,
    modo: 'cont_fisico',
    revisar: (numero) => excede(Math.trunc(numero), cantidad),
  });
  if (nueva === undefined) return;
  una.poner({
    leida: '',
    lineas: una.estado.lineas?.map((linea) =>
      linea.lugar === lugar ? { ...linea, preparada: Math.trunc(nueva) } : linea,
    ),
  });
}

/** A code that was read stands for a product of the open order, as soon as the products are there. */
const leidos = lecturas(vista.actual, ({ lineas }) => !!lineas, contar);

function contar(una: Abierto, codigos: readonly string[]): void {
  // What was read is on its line.
  if (!una.visible()) dejarProducto();
  for (const codigo of codigos) {
    const { lineas = [], suma } = una.estado;
    if (!lineas.some(({ barras }) => barras === codigo)) {
      avisarAjeno(codigo);
      continue;
    }
    const sumadas = suma ? sumarUna(lineas, codigo) : { lineas, negados: [] };
    render_productos(una, { lineas: sumadas.lineas, leida: codigo, orden: 'codigo' });
    avisarSinContar(...sumadas.negados);
    [...document.querySelectorAll('#prepa_productos .leida')].at(-1)?.scrollIntoView({ block: 'nearest' });
  }
}

/** Tells what was read when it is in no line of the order. */
async function avisarAjeno(codigo: string): Promise<void> {
  const productos = await buscarProducto(codigo);
  const [producto] = productos ?? [];
  if (producto)
    avisarSinContar([
      'Productos que no se encuentran en este pedido:',
      `${producto.alterno} ${producto.nombre}`,
    ]);
  else if (productos) avisarSinContar(['No existe el Producto registrado en el sistema:', codigo]);
  else avisarSinContar(['Códigos que no se encuentran en este pedido:', codigo]);
}

pantalla(html`${tablero.vista}`, () => {
  alSalir(atras);
  for (const una of ['modprepdetal', 'modinv_detalles']) contarEn(una, leidos.leer, leidos.seguir);
  tablero.listar();
});
