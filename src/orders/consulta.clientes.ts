import { enListado, Listado } from '../shell/list/listado.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { buscarClientes, type ClienteConsulta, todosLosClientes } from './consulta.datos.ts';
import { filaCliente } from './consulta.vistas.ts';

let listado: Listado<ClienteConsulta> | undefined;
let alElegir: (cliente: ClienteConsulta) => void;

const atras = () => cerrarVista('consulta_clientes');

function crearListado(): Listado<ClienteConsulta> {
  const nuevo = new Listado<ClienteConsulta>({
    ids: {
      vista: 'consulta_clientes',
      buscador: 'consulta_bus',
      cuenta: 'consulta_clientes_num',
      lista: 'consulta_clientes_lista',
      indices: 'consulta_indices',
    },
    titulo: 'Seleccionar cliente',
    marcador: 'Buscar cliente...',
    aspectos: [{ ...enListado(filaCliente), porLetras: true, conFotos: true }],
    nombre: ({ nombre }) => nombre,
    buscar: buscarClientes,
    listar: todosLosClientes,
    acciones: { volver: atras },
    alTocar: ({ datos }) => {
      atras();
      alElegir(datos);
    },
  });
  document.body.append(nuevo.vista);
  return nuevo;
}

/** Lets the user choose a customer of the company, whoever sells to it. */
export function elegirCliente(recibir: (cliente: ClienteConsulta) => void): void {
  alElegir = recibir;
  listado ??= crearListado();
  listado.abrirComo('selector', 'Seleccionar cliente');
  verVista('consulta_clientes');
  listado.listar();
}
