import { html } from 'lit-html';
import { modinv } from '../products/modinv.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { leerLineasPedido } from '../shell/dispatch/pedidos.datos.ts';
import { crearTablero } from '../shell/dispatch/tablero.ts';
import { verDireccion } from '../shell/map/direccion.ts';
import { cifra } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { buscarEntregas, type Entrega, leerEntregas, partesDireccion } from './planificacion.datos.ts';
import { type EntregaAbierta, type LineaEntrega, vistaEntrega } from './planificacion.vistas.ts';

const tablero = crearTablero<Entrega>({
  titulo: 'Planificar entregas',
  soloImpresos: false,
  leer: leerEntregas,
  buscar: buscarEntregas,
  alTocar: (pedido) => detalles(pedido),
});

const vista = crearVista<EntregaAbierta>('modprepdetal', (una) =>
  vistaEntrega(una.estado, {
    atras: () => vista.cerrar(),
    reintentar: () => cargar(una),
    mapa: () =>
      verDireccion('modprepdetal', una.estado.pedido.cliente, ...partesDireccion(una.estado.pedido)),
    cantidades: (linea) => cantidades(una, linea),
    producto_detalle: (codigo) => modinv.fn.detalles(codigo, 'modprepdetal'),
  }),
);

const detalles = (pedido: Entrega): Promise<void> => cargar(vista.abrir({ pedido, leido: false }));

async function cargar(una: Abierta<EntregaAbierta>): Promise<void> {
  const lineas = await una.esperar(leerLineasPedido(una.estado.pedido.numero));
  una.poner({ leido: true, ...(lineas && { lineas }) });
}

/** Notes how much of a product is prepared. */
async function cantidades(una: Abierta<EntregaAbierta>, linea: LineaEntrega): Promise<void> {
  const { nombre, unidad, cantidad, preparada = '' } = linea;
  const nueva = await teclearNumero({
    inicio: preparada,
    nombre,
    unidad: `${cifra(cantidad)} ${unidad}`,
    modo: 'cont_fisico',
  });
  const { lineas } = una.estado;
  if (nueva === undefined || !lineas) return;
  una.poner({
    lineas: lineas.map((otra) => (otra === linea ? { ...otra, preparada: Math.trunc(nueva) } : otra)),
  });
}

pantalla(html`${tablero.vista}`, () => void tablero.listar());
