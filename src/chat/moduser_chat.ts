import { Listado } from '../shell/list/listado.ts';
import { activos, coincide, type Usuario, usuarios } from '../shell/list/moduser.datos.ts';
import { cuentasSinLeer } from '../shell/menu/mensajes.ts';
import { modmenu } from '../shell/menu/modmenu.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { sesion } from '../shell/sesion.ts';
import { conversacion, conversar } from './conversacion.ts';
import { remitentes } from './mensajes.datos.ts';
import { filaContacto, pestanas } from './mensajes.vistas.ts';
import { sinEntregar } from './salientes.ts';

let sinLeer = cuentasSinLeer();
/** The users of whom the device keeps messages. */
let conHistoria = new Set<number>();
/** The users who may not have what this one wrote. He finds the text in their conversation. */
let sinTexto = sinEntregar();

const deUsuario = ({ codigo }: Usuario): number => sinLeer.get(codigo) ?? 0;
const conversa = (usuario: Usuario) =>
  conHistoria.has(usuario.codigo) || deUsuario(usuario) > 0 || sinTexto.has(usuario.codigo);

const on_select = (usuario: Usuario) => conversar(usuario, refrescar);

const comunes = {
  marcador: 'Buscar usuario...',
  aspectos: [
    {
      numero: 1,
      nombre: 'Listado',
      porLetras: true,
      conFotos: true,
      fila: (usuario: Usuario) => filaContacto(usuario, deUsuario(usuario), sinTexto.has(usuario.codigo)),
    },
  ],
  nombre: ({ nombre }: Usuario) => nombre,
  coincide,
  alTocar: ({ datos }: { datos: Usuario }) => on_select(datos),
};

const conversaciones = new Listado<Usuario>({
  ...comunes,
  ids: {
    vista: 'mensajes_conversaciones',
    buscador: 'user_filtro',
    cuenta: 'user_numbusca_msj',
    lista: 'new_msjs',
    indices: 'new_msjs_indice',
  },
  sinCuenta: '0',
});
conversaciones.filtrar(conversa);

const todos = new Listado<Usuario>({
  ...comunes,
  ids: {
    vista: 'mensajes_usuarios',
    buscador: 'user_filtro_2',
    cuenta: 'user_numbusca',
    lista: 'user_lista_usuarios',
    indices: 'user_listado_indices',
  },
});
const esOtro = ({ codigo }: Usuario) => codigo !== Number(sesion.leer('id_kiv'));
todos.filtrar(esOtro);

export const listas: [titulo: string, lista: HTMLElement][] = [
  ['Conversaciones', conversaciones.vista],
  ['Usuarios', todos.vista],
];

const leerUsuarios = () => usuarios(activos);

/** Loads the users, and who of them has written to this one. */
const listar = () =>
  conversaciones.cargar(async () => {
    const [filas, historia] = await Promise.all([leerUsuarios(), remitentes()]);
    conHistoria = historia;
    return filas;
  });

const listar_usuarios = () => todos.cargar(leerUsuarios);

export function tabs(numero: number): void {
  elegirPestana(pestanas, numero);
  if (numero) listar_usuarios();
  else listar();
}

/** Begins with the conversations, or, for a user who has none, with those whom he can write to. */
export async function init(): Promise<void> {
  const filas = await listar();
  if (!filas || filas.some(conversa)) return;
  elegirPestana(pestanas, 1);
  todos.poner(filas);
}

/** Looks for a user by name. If there is only one, the conversation with him opens. */
export async function filtrar(nombre: string): Promise<void> {
  elegirPestana(pestanas, 1);
  const filas = await listar_usuarios();
  if (!filas) return;
  const hallados = filas.filter((uno) => esOtro(uno) && coincide(uno, nombre));
  todos.buscador.value = nombre;
  // Nobody found: all of them stay in sight.
  if (hallados.length) todos.dibujar();
  if (hallados.length === 1 && hallados[0]) await on_select(hallados[0]);
}

/** The conversation with a user, which opens unless its user is in another one. */
export async function verConversacion(codigo: number): Promise<ReturnType<typeof conversacion.actual>> {
  const abierta = conversacion.actual();
  if (abierta) return abierta.estado.usuario.codigo === codigo ? abierta : undefined;
  const usuario = conversaciones.filas?.find((uno) => uno.codigo === codigo);
  return usuario && on_select(usuario);
}

/** Shows the counts of the last check and the texts that may not have arrived, with the conversations that begin with them. */
export function mostrarCuentas(historia = conHistoria): void {
  const enLista = () =>
    conversaciones.filas
      ?.filter(conversa)
      .map(({ codigo }) => codigo)
      .join();
  const antes = enLista();
  conHistoria = historia;
  sinLeer = cuentasSinLeer();
  sinTexto = sinEntregar();
  if (enLista() !== antes) conversaciones.dibujar();
  for (const lugar of document.querySelectorAll<HTMLElement>('[data-sin-leer]'))
    lugar.textContent = String(sinLeer.get(Number(lugar.dataset.sinLeer)) || '');
  for (const lugar of document.querySelectorAll<HTMLElement>('[data-sin-entregar]'))
    lugar.hidden = !sinTexto.has(Number(lugar.dataset.sinEntregar));
}

/** The user is back from a conversation. The lists stay as he left them, but for what it changed. */
async function refrescar(): Promise<void> {
  modmenu.fn.mensajes();
  mostrarCuentas(await remitentes());
}
