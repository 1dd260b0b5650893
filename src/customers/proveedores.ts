import { html, type TemplateResult } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { conEspera } from '../shell/espera.ts';
import { elemento, escribir, fragmento, porId } from '../shell/fragmento.ts';
import { enIndice, enListado, Listado } from '../shell/list/listado.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { direccionFotoUnica, leerFotoUnica } from '../shell/record/fotos.datos.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { vacia } from '../shell/vistas.ts';
import { verDireccion } from '../tracking/direccion.ts';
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
    aspecto: 'icon_toggle',
  },
  titulo: 'Proveedores',
  marcador: 'Buscar proveedor...',
  aspectos: [enListado(filaListado), enIndice(filaIndice)],
  nombre: ({ c2 }) => c2,
  buscar: buscarProveedores,
  // The search box keeps its text.
  acciones: { listar: () => listado.cargar(todosLosProveedores) },
  sinCuenta: '',
  alTocar: ({ datos }) => detalles(datos.c1),
});

const pintar = (id: string, vista: TemplateResult) => porId(id)?.replaceChildren(fragmento(vista));

async function detalles(codigo: string): Promise<void> {
  const vigente = abierto.abrir();
  for (const id of ['d_informacion', 'd_direccion', 'detalles_contactos']) porId(id)?.replaceChildren();
  escribir('detalles_titulo', codigo);
  elegirPestana(pestanasDetalle, 0);
  verVista('detalles');
  const foto = direccionFotoUnica({ referencia: referenciaDe(codigo), categoria: 'P' });
  cargarRetrato('d_imagen', foto, leerFotoUnica);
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
  const mostrado = { ...proveedor };
  const verMapa = (linea: string) => {
    const { d_nom, d_pais, d_ciudad } = mostrado;
    verDireccion('detalles', d_nom, d_pais, d_ciudad, linea);
  };
  escribir('detalles_titulo', proveedor.d_nom);
  pintar('d_informacion', informacion(proveedor));
  pintar('d_direccion', direccion(proveedor, verMapa));
  for (const nombre of nombresCampos)
    textoDeCodigo(proveedor, nombre).then((texto) => {
      if (!texto || !vigente()) return;
      mostrado[nombre] = texto;
      escribir(nombre, texto);
    });
}

function atras(): void {
  abierto.cerrar();
  detenerRetrato('d_imagen');
  cerrarVista('detalles');
}

pantalla(html`${listado.vista}${elemento(detalleVacio(atras))}`, () => {
  listado.abrirComo('pantalla', 'Proveedores');
});
