import { alerta } from '../shell/dialogs/dialogos.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { sentencia } from '../shell/sentencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { propios, visibles } from '../shell/yek.acceso.ts';
import { condicionDe, type Filtro, tablasDe } from './filtros.reglas.ts';
import { type Menu, type Opciones, vistaMenu, vistaOpciones } from './menu.vistas.ts';
import {
  areasEmpresa,
  buscarProyectos,
  listarProyectos,
  type Proyecto,
  portafolios,
  tiposProyecto,
} from './proyectos.datos.ts';
import { elegirUsuario } from './usuarios.ts';

/** Shows the projects that come. */
type MostrarProyectos = (titulo: string, fuente: () => Promise<Proyecto[] | undefined>) => void;

type Abierto = Abierta<Menu & { mostrar: MostrarProyectos }>;

const menu = crearVista<Abierto['estado']>('v_menu', (una) =>
  vistaMenu(una.estado, {
    cambiar: (cambios) => una.poner(cambios),
    elegir: (filtro) => elegir(una, filtro),
    listar: () => una.estado.mostrar('Búsqueda de Proyectos', listarProyectos),
    buscar: () => filt_proy(una),
  }),
);

/** Opens the page's menu with nothing chosen. */
export const abrirMenu = (mostrar: MostrarProyectos): unknown =>
  menu.abrir({ soloPropios: false, elegidos: {}, mostrar });

function filt_proy({ estado: { soloPropios, elegidos, mostrar } }: Abierto): void {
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

function elegir(una: Abierto, filtro: Filtro): void {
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

/** Gets nothing for "Ninguno". */
type AlElegir = (codigo?: string, nombre?: string) => void;

const sublista = crearVista<Opciones & { lista: Lista; alElegir: AlElegir }>('v_menu_2', ({ estado }) =>
  vistaOpciones(estado, {
    volver: () => sublista.cerrar(),
    elegir(...opcion) {
      sublista.cerrar();
      estado.alElegir(...opcion);
    },
    reintentar: () => abrirOpciones(estado.lista, estado.alElegir),
  }),
);

async function abrirOpciones(lista: Lista, alElegir: AlElegir): Promise<void> {
  const { titulo, seccion } = lista;
  const una = sublista.abrir({ titulo, seccion, leido: false, lista, alElegir });
  const opciones = await una.esperar(lista.leer());
  una.poner({ opciones, leido: true });
}
