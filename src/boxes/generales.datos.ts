import { entero, type Fila, filasDe, real, texto } from '../shell/filas.ts';
import { type OpcionesDatos, pedirDatos, servicioKiv, type Valores } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { type Caja, leerCaja, palabras } from './caja.datos.ts';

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

/** What is asked for: a box number, with the weight where somebody typed it. */
export interface Busqueda {
  caja: string;
  peso: string;
  sinPeso: boolean;
}

/** The box that is meant, the ones that may be meant, or the server's words. */
export const VerificarInfoAntesAsignacion = (
  pedido: Pedido,
  producto: string,
  { caja, peso, sinPeso }: Busqueda,
): Promise<Caja | Candidata[] | string | undefined> =>
  pedirDatos<Caja | Candidata[] | string>(
    servicioKiv('VerificarInfoAntesAsignacion', {
      ...dePedido(pedido),
      vCodigoProducto: producto,
      vNumCaja: caja,
      vPesoCaja: peso,
      ...deUsuario(),
      vSinPeso: Number(sinPeso),
    }),
    (respuesta) => filasDe(respuesta, columnasCandidata) ?? leerCaja(respuesta),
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

const consejo: OpcionesDatos = {
  consejo: '\nAntes de repetirlo, comprueba si la caja ya quedó asignada.',
};

const asignar = (servicio: string, valores: Valores) =>
  pedirDatos(servicioKiv(servicio, valores), palabras, consejo);

/** Gives a box to a product of the order. "Ok", or why the server didn't do it. */
export const AsignacionCajasGenerales = (
  pedido: Pedido,
  producto: string,
  caja: string,
  peso: number,
): Promise<string | undefined> =>
  asignar('AsignacionCajasGenerales', {
    ...dePedido(pedido),
    vCodigoProducto: producto,
    vNumCaja: caja,
    vPesoCaja: Number.isNaN(peso) ? '' : peso,
    ...deUsuario(),
  });

/** The same with a box that was picked. */
export const SeleccionarCajasdeLista = (pedido: Pedido, registro: string): Promise<string | undefined> =>
  asignar('SeleccionarCajasdeLista', {
    vNumRegistroEmpaque: registro,
    ...dePedido(pedido),
    ...deUsuario(),
  });
