import { dispositivoListo } from '../platform/dispositivo.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { type ElementoFila, enIndice, enListado, enMiniaturas, Listado } from '../shell/list/listado.ts';
import { idsModcli } from '../shell/list/listado.vistas.ts';
import { parametro } from '../shell/pagina.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { monit_navegacion } from '../shell/registros.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { traer } from '../shell/traer.ts';
import { abrirDetalle } from './cliente.ts';
import { abrirCuotas } from './cuotas.ts';
import {
  buscarClientes,
  type Condiciones,
  type FilaCliente,
  sinCondicion,
  todosLosClientes,
} from './modcliente.datos.ts';
import { filaIndice, filaListado, filaMiniatura, type Uso } from './modcliente.vistas.ts';

/** The drawn row that the user tapped, with the customer in its `datos`. */
export type FilaTocada = ElementoFila<FilaCliente>;

/** What a caller wants of the list. An option that isn't given keeps its value from the last opening. */
interface OpcionesCliente extends Partial<Condiciones> {
  /** 0 is a screen of its own, anything else a picker over the caller's view. */
  modo?: number;
  /** 1 offers to edit the customer from the detail. */
  edicion?: number;
  /** What a tap on a row does. A picker closes itself with `aux.atras` when it has what it wants. */
  callback?: (fila: FilaTocada) => void;
  /** Id of the caller's view. Another one finds the list empty, and over the order form it marks blocked customers. */
  div?: string;
  /** The use, which the server chooses the customers by; "cobros" also shows their balances. */
  modulo?: 'pedidos' | 'cobros' | '';
}

const vars: Required<Omit<OpcionesCliente, 'callback'>> &
  Pick<OpcionesCliente, 'callback'> & { auto: boolean } = {
  modo: 0,
  edicion: 0,
  callback: undefined,
  div: '',
  sql_add: sinCondicion,
  sql_cobros: sinCondicion,
  clnt_inactivo: sinCondicion,
  modulo: '',
  /** The next search that finds a single customer opens it. */
  auto: false,
};

let listado: Listado<FilaCliente> | undefined;
let analisis: ReturnType<typeof import('../shell/ageing/analisis.ts').crearAnalisis> | undefined;

/** As a screen of its own the list is called what the menu calls it. */
const tituloPropio = (): string =>
  ({ 9: 'Cuotas por cobrar', 10: 'Análisis por cliente' })[parametro('menu') ?? ''] ??
  (vars.edicion ? 'Editar clientes' : 'Clientes');

const uso = (): Uso => ({ cobros: vars.modulo === 'cobros', pedidos: vars.div === 'v_pedido_nuevo' });

function crearListado(): Listado<FilaCliente> {
  const nuevo = new Listado<FilaCliente>({
    ids: idsModcli,
    titulo: 'Clientes',
    marcador: 'Buscar cliente...',
    acciones: {
      buscar: () => modcliente.fn.buscar(),
      listar: () => modcliente.fn.listado(),
      volver: () => modcliente.aux.atras(),
    },
    aspectos: [
      enListado((cliente) => filaListado(cliente, uso())),
      enIndice((cliente) => filaIndice(cliente, uso())),
      enMiniaturas((cliente) => filaMiniatura(cliente, uso())),
    ],
    claveAspecto: 'modcli_render',
    recortada: true,
    nombre: ({ nombre }) => nombre,
    buscar: (texto) => buscarClientes(texto, vars),
    alTocar: (fila) => (vars.callback ?? accionPropia)(fila),
  });
  document.body.append(nuevo.vista);
  return nuevo;
}

/** What a tap does where no caller says it. */
const accionPropia = (fila: FilaTocada) => {
  const { codigo, nombre, clave } = fila.datos;
  const menu = parametro('menu');
  if (menu === '9') modcliente.fn.detail_fact_c_x_c(clave, nombre);
  else if (menu === '10') modcliente.fn.detail_fact_c_x_c_CLNT(clave, nombre);
  else modcliente.fn.detalles(codigo);
};

/** The customers of the KIV3 server: a directory, and the picker of every screen that needs a customer. */
export const modcliente = {
  vars,

  fn: {
    /** Opens the list over the current page. */
    iniciar(opciones: OpcionesCliente = {}): void {
      dispositivoListo.then(() => monit_navegacion(''));
      const anterior = vars.div;
      Object.assign(vars, opciones, { modulo: opciones.modulo ?? '' });
      const menu = parametro('menu');
      if (menu === '9') Object.assign(vars, { modulo: 'cobros', sql_cobros: sentencia`AND Balance <> 0` });
      if (menu === '10') vars.modulo = 'cobros';
      if (!sesion.tiene('modcli_render')) sesion.escribir('modcli_render', '3');
      listado ??= crearListado();
      if (vars.div !== anterior) listado.vaciar();
      if (vars.modo) listado.abrirComo('selector', 'Seleccionar cliente');
      else listado.abrirComo('pantalla', tituloPropio());
      verVista('modclibusq');
      const texto = parametro('query');
      if (!texto) return;
      vars.auto = true;
      listado.buscador.value = texto;
      modcliente.fn.buscar();
    },

    /** Searches for the text of the search box. */
    async buscar(): Promise<void> {
      const [unico, otro] = (await listado?.buscar()) ?? [];
      if (!vars.auto || !unico || otro) return;
      vars.auto = false;
      modcliente.fn.detalles(unico.codigo);
    },

    /** Reads the rows anew while the user looks at one of them. */
    releer: () => listado?.releer(({ codigo }) => codigo),

    /** Lists all customers. */
    async listado(): Promise<void> {
      if (listado && edicionActual().edicion !== 'labels') listado.buscador.value = '';
      await listado?.cargar(() => todosLosClientes(vars.modulo, vars));
    },

    /** Shows the record of a customer, over the view in sight. */
    detalles(codigo: string): void {
      abrirDetalle(codigo, vars.edicion !== 0, modcliente);
    },

    /** Shows what a customer still owes; `id` is its code with the company. */
    detail_fact_c_x_c(id: string, nombre: string): void {
      abrirCuotas(id, nombre);
    },

    /** Shows how old the customer's debt is. */
    async detail_fact_c_x_c_CLNT(id: string, nombre: string): Promise<void> {
      // Tables and charts are loaded only where somebody looks at them.
      const antiguedad = await traer(() => import('../shell/ageing/analisis.ts'));
      analisis ??= antiguedad?.crearAnalisis('cliente');
      analisis?.abrir(nombre, id);
    },
  },

  aux: {
    /** Closes the list and shows the caller's view again. */
    atras(): void {
      cerrarVista('modclibusq');
    },

    /** Forgets what was found: since then something changed that the rows tell. */
    vaciar(): void {
      listado?.vaciar();
    },
  },
};
