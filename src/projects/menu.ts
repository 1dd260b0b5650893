import '../shell/entradas.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { FolderSearch, ListFilter } from 'lucide';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { entrada } from '../shell/entradas.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { noCargado } from '../shell/record/detalle.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { sentencia } from '../shell/sentencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { propios, visibles } from '../shell/yek.acceso.ts';
import { condicionDe, type Elegidos, type Filtro, filtros, tablasDe } from './filtros.reglas.ts';
import {
  areasEmpresa,
  buscarProyectos,
  listarProyectos,
  type Proyecto,
  portafolios,
  tiposProyecto,
} from './proyectos.datos.ts';
import { elegirUsuario } from './usuarios.ts';

interface Menu {
  /** Only the projects that were given to the user. */
  soloPropios: boolean;
  elegidos: Elegidos;
  mostrar: MostrarProyectos;
}

/** Shows the projects that come. */
type MostrarProyectos = (titulo: string, fuente: () => Promise<Proyecto[] | undefined>) => void;

const menu = crearVista<Menu>('v_menu', (una) => {
  const { soloPropios, elegidos, mostrar } = una.estado;
  const deFiltro = (filtro: Filtro) => {
    const elegido = elegidos[filtro]?.nombre;
    return entrada({
      texto: elegido ? `${filtros[filtro]} : ${elegido}` : filtros[filtro],
      dibujo: ListFilter,
      alTocar: () => elegir(una, filtro),
    });
  };
  return html`
    <section id="v_menu" class="vista" hidden>
      ${cabecera('Gestor de Proyectos')}
      ${conmutador({
        id: 'modproy_registros',
        nombre: 'Vistas',
        opciones: ['Mis registros', 'Mostrar todos'],
        elegida: soloPropios ? 0 : 1,
        alElegir: (cual) => una.poner({ soloPropios: cual === 0 }),
      })}
      <main class="contenido menu-proyectos">
        <h2 class="titulo-seccion">Búsqueda</h2>
        <div class="entradas">
          ${entrada({
            texto: 'Búsqueda',
            dibujo: FolderSearch,
            alTocar: () => mostrar('Búsqueda de Proyectos', listarProyectos),
          })}
        </div>
        <h2 class="titulo-seccion">Filtro</h2>
        <div class="entradas">${(Object.keys(filtros) as Filtro[]).map(deFiltro)}</div>
      </main>
      <div class="botones pie-proyectos">
        <button class="secundario" @click=${() => una.poner({ elegidos: {}, soloPropios: false })}>Limpiar</button>
        <button @click=${() => filt_proy(una)}>Buscar</button>
      </div>
    </section>
  `;
});

/** Opens the page's menu with nothing chosen. */
export const abrirMenu = (mostrar: MostrarProyectos): unknown =>
  menu.abrir({ soloPropios: false, elegidos: {}, mostrar });

function filt_proy({ estado: { soloPropios, elegidos, mostrar } }: Abierta<Menu>): void {
  const condicion = condicionDe(elegidos);
  if (!condicion) {
    alerta('Seleccione una opción, para realizar la búsqueda');
    return;
  }
  const tabla = sentencia`YEK_PROY_PROYECTOS`;
  const alcance = soloPropios ? propios(tabla) : visibles(tabla);
  mostrar('Proyectos', () => buscarProyectos(tablasDe(elegidos), sentencia`(${alcance}) AND (${condicion})`));
}

interface Lista {
  titulo: string;
  seccion: string;
  leer(): Promise<Opcion[] | undefined>;
}

const estatus: Opcion[] = [
  ['1', 'Abiertos'],
  ['2', 'Cerrados'],
  ['3', 'Todos'],
];

/** Where a filter's choices come from; those without a list are chosen among the users. */
const listas: { [F in Filtro]?: Lista } = {
  estatus: { titulo: 'Estatus', seccion: 'Estatus', leer: async () => estatus },
  tipo: { titulo: 'Proyectos Abiertos', seccion: 'Por Tipo de Proyecto', leer: tiposProyecto },
  area: { titulo: 'Proyectos Abiertos', seccion: 'Por Área', leer: areasEmpresa },
  portafolio: { titulo: 'Proyectos Abiertos', seccion: 'Por Portafolio', leer: portafolios },
};

function elegir(una: Abierta<Menu>, filtro: Filtro): void {
  const anotar = (codigo?: string | number, nombre = '') =>
    una.poner({
      elegidos: {
        ...una.estado.elegidos,
        [filtro]: codigo === undefined ? undefined : { codigo: String(codigo), nombre },
      },
    });
  const lista = listas[filtro];
  if (lista) abrirOpciones(lista, anotar);
  else elegirUsuario((usuario) => anotar(usuario?.id, usuario?.nombre), true);
}

interface Opciones {
  lista: Lista;
  opciones?: Opcion[] | undefined;
  leido: boolean;
  /** Gets nothing for "Ninguno". */
  alElegir(codigo?: string, nombre?: string): void;
}

const sublista = crearVista<Opciones>('v_menu_2', ({ estado }): TemplateResult => {
  const { lista, opciones, leido, alElegir } = estado;
  const opcion = (texto: string, codigo?: string) => html`
    <button
      @click=${() => {
        sublista.cerrar();
        alElegir(codigo, texto);
      }}
    >
      ${texto || codigo}
    </button>
  `;
  return html`
    <section id="v_menu_2" class="vista" hidden>
      ${cabecera(lista.titulo, { volver: sublista.cerrar })}
      <main class="contenido menu-proyectos">
        <h2 class="titulo-seccion">${lista.seccion}</h2>
        <div class="entradas">${opcion('Ninguno')} ${opciones?.map(([codigo, texto]) => opcion(texto, codigo))}</div>
        ${opciones ? (opciones.length ? nothing : vacia('Sin registros')) : noCargado(leido, () => abrirOpciones(lista, alElegir))}
      </main>
    </section>
  `;
});

async function abrirOpciones(lista: Lista, alElegir: Opciones['alElegir']): Promise<void> {
  const una = sublista.abrir({ lista, leido: false, alElegir });
  const opciones = await una.esperar(lista.leer());
  una.poner({ opciones, leido: true });
}
