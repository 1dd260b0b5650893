import './listado.css';
import {
  type CategoriaDocumento,
  type Documento,
  direccionContenido,
  leerContenido,
} from '../shell/files/documentos.datos.ts';
import { cajaDocumento } from '../shell/files/documentos.ts';
import { esImagen } from '../shell/files/documentos.vistas.ts';
import { type Fuente, Listado } from '../shell/list/listado.ts';
import { fichaUsuario } from '../shell/list/moduser.datos.ts';
import { parametro } from '../shell/pagina.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerRegistro } from './listado.datos.ts';
import { type Detalle, filaListado, filaMiniatura, vistaDocumento } from './listado.vistas.ts';

interface Repositorio {
  titulo: string;
  categoria: CategoriaDocumento;
  listar: Fuente<Documento>;
  buscar(texto: string): ReturnType<Fuente<Documento>>;
  /** Tells whether a document may be seen in the system. */
  conVisible?: boolean;
}

const foto = 'scanD_imagen';

/** A searchable list of documents, with the detail of each. */
export function listadoDocumentos(opciones: Repositorio): Listado<Documento> {
  const { titulo, categoria, listar, buscar, conVisible = false } = opciones;

  const detalle = crearVista<Detalle>('scanD_detalles', ({ estado }) =>
    vistaDocumento(estado, conVisible, () => {
      detenerRetrato(foto);
      detalle.cerrar();
    }),
  );

  async function abrir(documento: Documento): Promise<void> {
    detenerRetrato(foto);
    const uno = detalle.abrir({ documento, caja: cajaDocumento('digitales', documento) });
    if (esImagen(documento.nombre)) cargarImagen(uno);
    cargarUsuario(uno);
    await uno.esperar(cargarRegistro(uno));
  }

  /** A large picture takes its time, in which the user may read on or go back. */
  async function cargarImagen(uno: Abierta<Detalle>): Promise<void> {
    const lugar = direccionContenido(categoria, uno.estado.documento.id);
    uno.poner({ sinVista: !(await cargarRetrato(foto, lugar, leerContenido)) });
  }

  return new Listado<Documento>({
    ids: {
      vista: 'scanD_busqueda',
      buscador: 'scanD_bus',
      cuenta: 'scanD_num',
      lista: 'scanD_lista',
      indices: 'scanD_indices',
    },
    titulo,
    marcador: 'Buscar documentos...',
    aspectos: [
      { numero: 1, nombre: 'Listado', fila: filaListado },
      { numero: 2, nombre: 'Miniaturas', fila: filaMiniatura },
    ],
    claveAspecto: 'modcli_render',
    listar,
    buscar,
    alTocar: ({ datos }) => abrir(datos),
  });
}

/**
 * Begins with the document whose name the address gives. All of them are listed only when they are asked for: the server
 * sends those of every user.
 */
export function empezar(listado: Listado<Documento>): void {
  const nombre = parametro('nombre');
  if (!nombre) return;
  listado.buscador.value = nombre;
  listado.buscar();
}

async function cargarRegistro(uno: Abierta<Detalle>): Promise<void> {
  const [registro] = (await leerRegistro(uno.estado.documento.id)) ?? [];
  uno.poner({ registro });
}

async function cargarUsuario(uno: Abierta<Detalle>): Promise<void> {
  const [usuario] = (await fichaUsuario(uno.estado.documento.usuario)) ?? [];
  uno.poner({ usuario });
}
