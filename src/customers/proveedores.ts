import { html, type TemplateResult } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { tarjetasContacto } from '../shell/contactos.ts';
import { elegirPestana } from '../shell/detalle.ts';
import { conEspera } from '../shell/espera.ts';
import { direccionFotoUnica, leerFotoUnica } from '../shell/fotos.datos.ts';
import { elemento, escribir, fragmento, mostrar, porId } from '../shell/fragmento.ts';
import { Listado, ordenarPorNombre } from '../shell/listado.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cargarRetrato, detenerRetrato } from '../shell/retrato.ts';
import { sesion } from '../shell/sesion.ts';
import { vacia } from '../shell/vistas.ts';
import { contactosProveedor } from './contactos.datos.ts';
import {
  buscarProveedores,
  type FilaProveedor,
  leerProveedor,
  nombresCampos,
  type Proveedor,
  textoDeCodigo,
  todosLosProveedores,
} from './proveedores.datos.ts';
import {
  detalleVacio,
  direccion,
  filaIndice,
  filaListado,
  informacion,
  pestanasDetalle,
} from './proveedores.vistas.ts';

const abierto = apertura();

const listado = new Listado<FilaProveedor>({
  ids: {
    vista: 'busqueda',
    buscador: 'busqueda_var',
    cuenta: 'busqueda_num',
    lista: 'proveedores_lista',
    indices: 'proveedores_indices',
  },
  titulo: 'Proveedores',
  marcador: 'Buscar proveedor...',
  acciones: { buscar, listar: () => cargar(todosLosProveedores) },
  aspectos: [filaListado, filaIndice],
  alTocar: ({ datos }) => detalles(datos.c1),
});

function buscar(): void {
  const texto = listado.textoBuscado();
  if (texto !== undefined) cargar(() => buscarProveedores(texto));
}

async function cargar(pedido: typeof todosLosProveedores): Promise<void> {
  const filas = await conEspera(pedido);
  if (!filas) return;
  listado.filas = ordenarPorNombre(filas, ({ c2 }) => c2);
  listado.dibujar();
}

const pintar = (id: string, vista: TemplateResult) => porId(id)?.replaceChildren(fragmento(vista));

async function detalles(codigo: string): Promise<void> {
  const vigente = abierto.abrir();
  for (const id of ['d_informacion', 'd_direccion', 'detalles_contactos']) porId(id)?.replaceChildren();
  escribir('detalles_titulo', codigo);
  elegirPestana(pestanasDetalle, 0);
  mostrar('detalles', true);
  mostrar('busqueda', false);
  cargarRetrato('d_imagen', direccionFotoUnica(`${codigo}-${sesion.leer('id_emp_kiv')}`, 'P'), leerFotoUnica);
  const [proveedores, contactos] = await conEspera(() =>
    Promise.all([leerProveedor(codigo), contactosProveedor(codigo)]),
  );
  if (!vigente()) return;
  if (contactos) pintar('detalles_contactos', tarjetasContacto(contactos));
  const [proveedor] = proveedores ?? [];
  if (proveedor) mostrarFicha(proveedor);
  else if (proveedores) pintar('d_informacion', vacia('Sin registros'));
}

/** Shows the record with its codes at once; what they stand for follows, each as it comes. */
function mostrarFicha(proveedor: Proveedor): void {
  const vigente = abierto.abrir();
  escribir('detalles_titulo', proveedor.d_nom);
  pintar('d_informacion', informacion(proveedor));
  pintar('d_direccion', direccion(proveedor, verMapa));
  for (const nombre of nombresCampos)
    textoDeCodigo(proveedor, nombre).then((texto) => {
      if (texto && vigente()) escribir(nombre, texto);
    });
}

/** Shows an address on the map, under the names of country and city that the detail shows. */
async function verMapa(linea: string): Promise<void> {
  const { modmapa } = await import('../tracking/modmapa.ts');
  const visto = (id: string) => porId(id)?.textContent ?? '';
  modmapa.fn.geo_dir('detalles', `'${visto('d_pais')},${visto('d_ciudad')},${linea}'`, visto('d_nom'));
}

function atras(): void {
  abierto.cerrar();
  detenerRetrato('d_imagen');
  mostrar('busqueda', true);
  mostrar('detalles', false);
}

pantalla(html`${listado.vista}${elemento(detalleVacio(atras))}`, () => {
  listado.abrirComo('pantalla', 'Proveedores');
});
