import { modcliente } from '../customers/modcliente.ts';
import { monedasEmpresa } from '../shell/company/monedas.datos.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { exigir, ligado } from '../shell/record/formulario.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import type { Codigo } from './pedidos.tipos.ts';
import { bodegasSucursal, vendedoresSucursal } from './ventaoffline.datos.ts';
import { type Venta, vistaVenta } from './ventaoffline.vistas.ts';

const venta = crearVista<Venta>('v_venta', (una) =>
  vistaVenta(una, {
    irmenu,
    tabs: (pestana) => tabs(una, pestana),
    iniciarclientes: () => iniciarclientes(una),
    avisarBloqueo,
  }),
);

/** Opens an empty sale, with what its head can be chosen from. */
export async function nuevopedido(): Promise<Abierta<Venta>> {
  const una = venta.abrir({
    fechapedido: '',
    vendedor: '',
    fechavalidez: '',
    fechaentrega: '',
    moneda: '',
    bodega: '',
    observaciones: '',
    listas: {},
    lineas: [],
    pestana: 0,
  });
  const ofrecer = (lista: keyof Venta['listas'], leer: () => Promise<Codigo[] | undefined>) =>
    cargarLista(una, lista, {
      leer,
      guardar: (codigos) => ({ listas: { ...una.estado.listas, [lista]: codigos } }),
      inicial: () => '',
    });
  await una.esperar(
    Promise.all([
      ofrecer('vendedor', vendedoresSucursal),
      ofrecer('moneda', monedasEmpresa),
      ofrecer('bodega', bodegasSucursal),
    ]),
  );
  return una;
}

/** Products are for a complete head, and the summary is for products. */
function tabs(una: Abierta<Venta>, pestana: number): void {
  const { cliente, fechapedido, vendedor, fechavalidez, fechaentrega, moneda, bodega } = una.estado;
  const requisitos = { cliente, fechapedido, vendedor, fechavalidez, fechaentrega, moneda, bodega };
  if (pestana !== 1 || exigir(una, requisitos)) una.poner({ pestana });
}

function iniciarclientes(una: Abierta<Venta>): void {
  modcliente.fn.iniciar({
    modo: 1,
    edicion: 0,
    div: 'v_venta',
    callback: ({ datos: { codigo, nombre, lista } }) => {
      modcliente.aux.atras();
      ligado(una, 'cliente').escribir({ id: codigo, nombre, lista });
    },
  });
}

const avisarBloqueo = (): Promise<void> =>
  alerta('Edición deshabilitada, usted ya ha agregado un producto al pedido.');

async function irmenu(): Promise<void> {
  if (await dejarCambios()) venta.cerrar();
}
