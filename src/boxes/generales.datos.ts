import type { Fin } from '../shell/escritura.reglas.ts';
import { intentar } from '../shell/escritura.ts';
import { entero, type Fila, filasDe, real, texto } from '../shell/filas.ts';
import { toFixedDown } from '../shell/numeros.ts';
import { pedirDatos, servicioKiv, type Valores } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { type Caja, leerCaja, leerCambio, palabras, RecuperaInfoCaja } from './caja.datos.ts';

const columnasPedido = {
  empresa: texto('c1'),
  clave: texto('c2'),
  cliente: texto('c4'),
  entrega: texto('c5'),
  transporte: texto('c7'),
  numero: texto('c8'),
  cajas: entero('c9'),
};

/** An order that waits for boxes. */
export type Pedido = Fila<typeof columnasPedido>;

const columnasProducto = {
  codigo: texto('c1'),
  nombre: texto('c2'),
  porAsignar: entero('c3'),
  asignadas: entero('c5'),
};

export type ProductoPedido = Fila<typeof columnasProducto>;

const columnasCandidata = {
  /** Key of the box, which it's picked by. */
  registro: texto('c1'),
  caja: texto('c2'),
  peso: real('c3'),
  ingreso: texto('c6'),
  documento: texto('c7'),
};

/** One of several boxes that a code may mean. */
export type Candidata = Fila<typeof columnasCandidata>;

const sinPedidos = 'No existen Pedidos al momento para asignar Cajas Generales';

/** The company's orders that wait for boxes. Nothing after the user was told why. */
export const ListadoPedidosCajasGenerales = (): Promise<Pedido[] | undefined> =>
  pedirDatos(
    servicioKiv('ListadoPedidosCajasGenerales', { vCorpPacking: sesion.leer('id_emp_kiv') }),
    (respuesta) => (respuesta === sinPedidos ? [] : filasDe(respuesta, columnasPedido)),
  );

export const ProductosPedidosCajasGenerales = ({
  clave,
  empresa,
}: Pedido): Promise<ProductoPedido[] | undefined> =>
  pedirDatos(
    servicioKiv('ProductosPedidosCajasGenerales', { vNumPedido: clave, vCorpPacking: empresa }),
    (respuesta) => filasDe(respuesta, columnasProducto),
  );

const dePedido = ({ numero, empresa }: Pedido) => ({ vNumPedido: numero, vCorpPedido: empresa });
const deUsuario = () => ({ vUsuarioCalif: sesion.leer('user_kiv') });

/** How a box was asked for. `codigo` and `packing`: the product and the packing that its label names. */
export interface Lectura {
  leido: string;
  origen: 'GS1' | 'NumCajaBarcode' | 'manual';
  caja: string;
  peso: string;
  codigo?: string;
  packing?: number;
}

/** The box that is meant, the ones that may be meant, or the server's words. */
export const VerificarInfoAntesAsignacion = (
  pedido: Pedido,
  producto: string,
  { origen, caja, peso }: Lectura,
): Promise<Caja | Candidata[] | string | undefined> =>
  pedirDatos<Caja | Candidata[] | string>(
    servicioKiv('VerificarInfoAntesAsignacion', {
      ...dePedido(pedido),
      vCodigoProducto: producto,
      vNumCaja: caja,
      vPesoCaja: peso,
      ...deUsuario(),
      // The weight counts only beside a number that was typed.
      vSinPeso: origen === 'manual' && peso ? 0 : 1,
    }),
    (respuesta) => filasDe(respuesta, columnasCandidata) ?? leerCaja(respuesta),
    { enPalabras: palabras },
  );

/** A box that was picked, or the server's words. */
export const AsignaciondeListadoVerificarInfoAntes = (
  pedido: Pedido,
  registro: string,
): Promise<Caja | string | undefined> =>
  pedirDatos(
    servicioKiv('AsignaciondeListadoVerificarInfoAntes', {
      vNumRegistroEmpaque: registro,
      ...dePedido(pedido),
      ...deUsuario(),
    }),
    leerCaja,
  );

/** Whether a box came with an inventory movement. Others did with a purchase order. */
export const esDeMovimiento = ({ entrada }: Caja): boolean => entrada.startsWith('A');

/** The box as it is now, or the server's words. Its user isn't told when no answer came. */
export const cajaAhora = (pedido: Pedido, caja: Caja): Promise<Caja | string | undefined> =>
  RecuperaInfoCaja(
    {
      packing: caja.packing,
      caja: caja.numero,
      empresa: pedido.empresa,
      tipo: esDeMovimiento(caja) ? 'MA' : 'OC',
    },
    { callada: true },
    { vEntradaDoc: caja.entrada, vModulo: 'CG' },
  );

/** Gives a box to the order, once: the box itself says which order it is in. */
const asignar = (servicio: string, valores: Valores, pedido: Pedido, caja: Caja): Promise<Fin> =>
  intentar({
    lugar: servicioKiv(servicio, { ...valores, ...deUsuario() }),
    leer: leerCambio,
    registro: `caja ${caja.packing} ${caja.numero} ${caja.entrada}`,
    contenido: pedido.numero,
    marcar: () => pedido.numero,
    async esta(numero) {
      const ahora = await cajaAhora(pedido, caja);
      return typeof ahora === 'object' ? ahora.pedido === numero : undefined;
    },
  });

/** Gives a box to a product of the order. */
export const AsignacionCajasGenerales = (
  pedido: Pedido,
  producto: string,
  escrita: string,
  caja: Caja,
): Promise<Fin> =>
  asignar(
    'AsignacionCajasGenerales',
    {
      ...dePedido(pedido),
      vCodigoProducto: producto,
      vNumCaja: escrita,
      vPesoCaja: Number.isNaN(caja.pesoNeto) ? '' : toFixedDown(caja.pesoNeto, 2),
    },
    pedido,
    caja,
  );

/** The same with a box that was picked. */
export const SeleccionarCajasdeLista = (pedido: Pedido, registro: string, caja: Caja): Promise<Fin> =>
  asignar('SeleccionarCajasdeLista', { vNumRegistroEmpaque: registro, ...dePedido(pedido) }, pedido, caja);
