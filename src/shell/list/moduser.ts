import { html, nothing, type TemplateResult } from 'lit-html';
import { paginas } from '../../pages.ts';
import { enDispositivo } from '../../platform/dispositivo.ts';
import { paginaActual } from '../pagina.ts';
import { servicioKiv } from '../peticiones.ts';
import { cargarRetrato, detenerRetrato } from '../record/retrato.ts';
import { sesion } from '../sesion.ts';
import { crearVista } from '../vista.ts';
import { type ElementoFila, enListado, type Fuente, Listado } from './listado.ts';
import { coincide, conexionDe, fichaUsuario, type Usuario } from './moduser.datos.ts';
import { filaUsuario, senales, type UsuarioAbierto, vistaUsuario } from './moduser.vistas.ts';

/** What a page wants of the list. Its rows may hold more than a user. */
export interface OpcionesUsuarios<U extends Usuario> {
  /** Where the rows come from, at once and at each `listar`. A page without it hands its rows to `render`. */
  fuente?: Fuente<U>;
  titulo?: string;
  /** A list that lies over the page's own view has a way back there. */
  volver?(): void;
  /** What a row shows. */
  render?(usuario: U): TemplateResult;
  /** The icons at the end of a row. */
  render2?(usuario: U): unknown;
  /** What stands above the rows and scrolls with them. */
  pre_render?(usuarios: U[]): unknown;
  /** A tap on a row; without it the user's detail opens. */
  on_select?(fila: ElementoFila<U>): void;
  /**
   * What the detail offers to do with a user, once the server has answered. It tells nothing of users of another branch or
   * without a department: then it's the list's row.
   */
  detalles_render?(usuario: Usuario): unknown;
}

let opciones: OpcionesUsuarios<Usuario> = {};
let listado: Listado<Usuario> | undefined;

const detalle = crearVista<UsuarioAbierto>('moduser_detalles', ({ estado }) =>
  vistaUsuario(
    estado,
    { volver: () => moduser.atras(), reintentar: () => moduser.detalles(estado.fila) },
    estado.estado === 'leído' ? opciones.detalles_render?.(estado.usuario ?? estado.fila) : nothing,
  ),
);

function crearLista(): Listado<Usuario> {
  const { titulo = paginas[paginaActual]?.titulo ?? 'Usuarios', volver, fuente } = opciones;
  const nueva = new Listado<Usuario>({
    ids: {
      vista: 'moduser_busqueda',
      buscador: 'user_filtro',
      cuenta: 'user_numbusca',
      lista: 'user_lista_usuarios',
      indices: 'user_listado_indices',
      todos: 'user_icon2',
    },
    titulo,
    marcador: 'Buscar usuario...',
    aspectos: [{ ...enListado(filaDibujada), porLetras: true, conFotos: true }],
    nombre: ({ nombre }) => nombre,
    coincide,
    listar: fuente,
    acciones: { volver },
    sobreFilas: (usuarios) => opciones.pre_render?.(usuarios),
    alTocar: (fila) => (opciones.on_select ?? verDetalle)(fila),
  });
  nueva.abrirComo(volver ? 'selector' : 'pantalla', titulo);
  return nueva;
}

function filaDibujada(usuario: Usuario): TemplateResult {
  const { render2, render = (uno) => filaUsuario(uno, render2?.(uno), render2 ? nothing : senales(uno)) } =
    opciones;
  const propio = enDispositivo && usuario.dispositivo === sesion.leer('uuid');
  return html`<div id="moduser_${usuario.codigo}" class="ficha ${propio ? 'propio' : ''}">${render(usuario)}</div>`;
}

const verDetalle = ({ datos }: ElementoFila<Usuario>) => moduser.detalles(datos);

/** The users of the KIV3 server: a list to search in, and one user's detail. A page holds one of each. */
export const moduser = {
  /** The user whose detail is open, or was last. */
  user: undefined as Usuario | undefined,

  /** Puts the list into an element of the page, and fills it from the source that the page names. */
  init<U extends Usuario>(div: HTMLElement, para: OpcionesUsuarios<U>): void {
    opciones = para;
    listado = crearLista();
    div.append(listado.vista);
    moduser.listar();
  },

  /** Asks the source again. What the user searches for stays. */
  async listar(): Promise<void> {
    if (opciones.fuente) await listado?.cargar(opciones.fuente);
  },

  /** Draws a page's own users in their order; the search box narrows these from now on. */
  render(usuarios: Usuario[]): void {
    listado?.poner(usuarios);
  },

  /** Narrows the users to the text of the search box, as typing there does. */
  filtrar(): void {
    listado?.dibujar();
  },

  async detalles(usuario: Usuario): Promise<void> {
    moduser.user = usuario;
    const una = detalle.abrir({ fila: usuario, estado: 'consultando' });
    cargarRetrato('moduser_foto', servicioKiv('user_Foto', { vUserID: usuario.codigo }), (foto) => foto);
    conexionDe(usuario.codigo).then((conexion) => una.poner({ conexion, conexionLeida: true }));
    const ficha = await una.esperar(fichaUsuario(usuario.codigo));
    una.poner({ usuario: ficha?.[0], estado: ficha ? 'leído' : 'sin respuesta' });
  },

  atras(): void {
    detenerRetrato('moduser_foto');
    detalle.cerrar();
  },
};
