import { html } from 'lit-html';
import { enIndice, enListado, Listado } from '../shell/list/listado.ts';
import { verDireccion } from '../shell/map/direccion.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cargarDetalle } from '../shell/record/detalle.ts';
import { direccionFotoUnica, leerFotoUnica } from '../shell/record/fotos.datos.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { contactosProveedor } from './contactos.datos.ts';
import { cargarFicha } from './fichas.ts';
import {
  buscarProveedores,
  campos,
  type FilaProveedor,
  leerFicha,
  todosLosProveedores,
} from './proveedores.datos.ts';
import { filaIndice, filaListado, type Proveedor, vistaProveedor } from './proveedores.vistas.ts';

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
  nombre: ({ nombre }) => nombre,
  buscar: buscarProveedores,
  // The search box keeps its text.
  acciones: { listar: () => listado.cargar(todosLosProveedores) },
  sinCuenta: '',
  alTocar: ({ datos }) => detalles(datos.codigo),
});

const detalle = crearVista<Proveedor>('detalles', (uno) =>
  vistaProveedor(uno.estado, {
    volver: atras,
    reintentar: () => detalles(uno.estado.codigo),
    elegir: (pestana) => uno.poner({ pestana }),
    verMapa: (linea) => verMapa(uno, linea),
  }),
);

async function detalles(codigo: string): Promise<void> {
  // The server works while the view is drawn.
  const ficha = leerFicha(codigo);
  const contactos = contactosProveedor(codigo);
  const uno = detalle.abrir({ codigo, textos: {}, pestana: 0, leido: false });
  const foto = direccionFotoUnica({ referencia: referenciaDe(codigo), categoria: 'P' });
  cargarRetrato('d_imagen', foto, leerFotoUnica);
  await cargarDetalle(
    uno,
    cargarFicha(uno, campos, ficha),
    contactos.then((leidos) => leidos && uno.poner({ contactos: leidos })),
  );
}

function verMapa({ estado: { ficha, textos } }: Abierta<Proveedor>, linea: string): void {
  if (!ficha) return;
  const { nom, pais, ciudad } = ficha;
  verDireccion('detalles', nom, textos.pais || pais, textos.ciudad || ciudad, linea);
}

function atras(): void {
  detalle.cerrar();
  detenerRetrato('d_imagen');
}

pantalla(html`${listado.vista}`, () => {});
