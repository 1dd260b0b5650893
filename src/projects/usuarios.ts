import { html, nothing } from 'lit-html';
import { Check, CircleUserRound } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { Listado } from '../shell/list/listado.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { leerUsuarios, type Usuario } from './proyectos.datos.ts';

/** Gets the user that was chosen, or nothing for "Ninguno". */
type AlElegir = (usuario?: Usuario) => void;

let alElegir: AlElegir = () => {};
let conNinguno = false;
let listado: Listado<Usuario> | undefined;

const astras_user = () => cerrarVista('user_yek');

function elegir(usuario?: Usuario): void {
  astras_user();
  alElegir(usuario);
}

const fila = ({ nombre, cargo }: Usuario) => html`
  <div class="ficha">
    ${icono(CircleUserRound, 'suave')}
    <div class="datos"><strong>${nombre}</strong><br />${cargo}</div>
  </div>
`;

function crearListado(): Listado<Usuario> {
  const nuevo = new Listado<Usuario>({
    ids: {
      vista: 'user_yek',
      buscador: 'user_filtro',
      cuenta: 'user_numbusca',
      lista: 'user_lista_usuarios',
      indices: 'user_listado_indices',
    },
    titulo: 'Seleccionar usuario',
    marcador: 'Buscar usuario...',
    aspectos: [{ numero: 1, nombre: 'Listado', porLetras: true, fila }],
    nombre: ({ nombre }) => nombre,
    coincide: ({ nombre }, texto) => nombre.toUpperCase().includes(texto.toUpperCase()),
    acciones: { volver: astras_user },
    sobreFilas: () =>
      conNinguno
        ? html`<div class="entradas ninguno"><button @click=${() => elegir()}>Ninguno</button></div>`
        : nothing,
    alTocar: (tocada) =>
      alternarOpciones(tocada, [{ nombre: 'Elegir', icono: Check, alTocar: () => elegir(tocada.datos) }]),
  });
  document.body.append(nuevo.vista);
  return nuevo;
}

/** Lets the user choose somebody of the second server, or nobody where that makes sense. */
export function elegirUsuario(recibir: AlElegir, ninguno = false): void {
  alElegir = recibir;
  conNinguno = ninguno;
  listado ??= crearListado();
  listado.vaciar();
  listado.abrirComo('selector', 'Seleccionar usuario');
  verVista('user_yek');
  listado.cargar(leerUsuarios);
}
