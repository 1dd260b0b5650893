import './moduser.css';
import { html, type TemplateResult } from 'lit-html';
import { paginas } from '../../pages.ts';
import { enDispositivo } from '../../platform/dispositivo.ts';
import { apertura } from '../apertura.ts';
import { espera } from '../espera.ts';
import { elemento, fragmento, porId } from '../fragmento.ts';
import { busqueda, paginaActual } from '../pagina.ts';
import { servicioKiv } from '../peticiones.ts';
import { cerrarVista, verVista } from '../pila.ts';
import { cargarRetrato, detenerRetrato } from '../record/retrato.ts';
import { Sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { vacia } from '../vistas.ts';
import { type ElementoFila, Listado, ordenarPorNombre } from './listado.ts';
import {
  type DetalleUsuario,
  detalleUsuario,
  type Usuario,
  usuarios,
  usuariosConActividad,
  usuariosConectados,
} from './moduser.datos.ts';
import { datosUsuario, detalleVacio, filaUsuario, senales } from './moduser.vistas.ts';

type Fila = ElementoFila<Usuario>;

let listado: Listado<Usuario> | undefined;
const carga = apertura();
const detalle = apertura();

/** State and hooks. A page replaces the hooks that it wants otherwise before it calls `init`. */
const vars = {
  div: undefined as HTMLElement | undefined,
  mode: false,
  where: new Sentencia(''),
  espera: true,
  /** The user last tapped. */
  user: undefined as Usuario | undefined,
  on_select(fila: Fila): void {
    vars.user = fila.datos;
    moduser.detalles(fila.datos);
  },
  /** What a row shows. */
  render: (usuario: Usuario): TemplateResult => filaUsuario(usuario, vars.render2(usuario)),
  /** The icons at the end of a row. */
  render2: (usuario: Usuario): TemplateResult => senales(usuario),
  pre_render(_lista: Usuario[]): void {},
  post_append(): void {},
  detalles_add(): void {},
  detalles_render(_usuario: DetalleUsuario): void {},
};

function crearLista(): Listado<Usuario> {
  const nueva = new Listado<Usuario>({
    ids: {
      vista: 'moduser_busqueda',
      buscador: 'user_filtro',
      cuenta: 'user_numbusca',
      lista: 'user_lista_usuarios',
      indices: 'user_listado_indices',
    },
    titulo: paginas[paginaActual]?.titulo ?? 'Usuarios',
    marcador: 'Buscar usuario...',
    acciones: { buscar: () => moduser.filtrar() },
    aspectos: [filaDibujada],
    miniaturas: { categoria: 'User_FP', tam: 60 },
    alTocar: (fila) => vars.on_select(fila),
  });
  nueva.abrirComo('pantalla', nueva.titulo.textContent ?? '');
  nueva.buscador.addEventListener('input', () => moduser.filtrar());
  return nueva;
}

const filaDibujada = (usuario: Usuario) => {
  const propio = enDispositivo && usuario.dispositivo === sesion.leer('uuid');
  return html`<div id="moduser_${usuario.c1}" class="ficha ${propio ? 'propio' : ''}">${vars.render(usuario)}</div>`;
};

function cargar(): ReturnType<typeof usuarios> {
  if (vars.mode) return usuariosConectados();
  espera(true);
  if (busqueda !== 'RUTAS') return usuarios(vars.where);
  const fecha = (id: string) => porId<HTMLInputElement>(id)?.value ?? '';
  return usuariosConActividad(vars.where, fecha('fecha_1'), fecha('fecha_2'));
}

/** The users of the KIV3 server: a list to search in, and one user's detail. A page holds one of each. */
export const moduser = {
  vars,

  init(div: HTMLElement, mode = false, where = new Sentencia(''), conEspera = true): void {
    Object.assign(vars, { div, mode, where, espera: conEspera });
    moduser.listar();
  },

  async listar(): Promise<void> {
    if (!listado) {
      listado = crearLista();
      vars.div?.append(listado.vista);
      vars.post_append();
    }
    const vigente = carga.abrir();
    const filas = await cargar();
    if (!vigente()) return;
    if (filas) {
      const ordenadas = ordenarPorNombre(filas, ({ c2 }) => c2);
      listado.filas = ordenadas;
      moduser.render(ordenadas);
    }
    if (vars.espera) espera(false);
  },

  /** Draws users: the loaded ones, those that a search left, or a page's own. */
  render(lista: Usuario[]): void {
    if (lista.length) vars.pre_render(lista);
    listado?.dibujar(lista);
  },

  /** Keeps the users whose code is the typed text or whose names contain it. */
  filtrar(): void {
    const texto = listado?.buscador.value.toUpperCase() ?? '';
    const contiene = (valor = '') => valor.toUpperCase().includes(texto);
    const todos = listado?.filas ?? [];
    moduser.render(
      texto
        ? todos.filter(({ c1, c2, c3, c4 }) => String(c1) === texto || [c2, c3, c4].some(contiene))
        : todos,
    );
  },

  async detalles(usuario: Usuario): Promise<void> {
    if (!porId('moduser_detalles')) {
      document.body.append(elemento(detalleVacio(() => moduser.atras())));
      vars.detalles_add();
    }
    const vigente = detalle.abrir();
    espera(true);
    verVista('moduser_detalles');
    (porId('moduser_labelcliente') as HTMLElement).textContent = `${usuario.c2} ${usuario.c3}`;
    porId('moduser_datos')?.replaceChildren();
    colorear('#59A3ED');
    cargarRetrato('moduser_foto', servicioKiv('user_Foto', { vUserID: usuario.c1 }), (foto) => foto);
    const leido = await detalleUsuario(usuario.c1);
    if (!vigente()) return;
    espera(false);
    porId('moduser_datos')?.replaceChildren(
      fragmento(leido ? datosUsuario(leido) : vacia('No se pudo cargar')),
    );
    if (!leido) return;
    colorear(leido.conexion ? 'green' : '#49505A');
    if (leido.usuario) vars.detalles_render(leido.usuario);
  },

  atras(): void {
    detalle.cerrar();
    detenerRetrato('moduser_foto');
    cerrarVista('moduser_detalles');
  },
};

/** The icon beside the name tells whether the user is connected. */
const colorear = (color: string) => porId('moduser_icon')?.style.setProperty('color', color);
