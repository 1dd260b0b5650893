import { posicionActual } from '../platform/posicion.ts';
import { leerMonedas } from '../shell/company/monedas.datos.ts';
import type { OpcionesDatos } from '../shell/peticiones.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierto, type Formulario, type Lista, vars } from './estado.ts';
import {
  decimalesInventario,
  leerBodegas,
  leerDescuentoMaximo,
  leerTransportes,
  leerVendedor,
} from './formulario.datos.ts';
import { sinTransporte } from './guardados.datos.ts';
import type { Codigo } from './pedidos.tipos.ts';

/** Why the form can't stay open. */
export class Negativa extends Error {
  constructor(
    motivo: string,
    readonly boton?: string,
  ) {
    super(motivo);
  }
}

async function tomarPosicion(una: Abierto): Promise<void> {
  if (sesion.leer('geo_ped') !== 'true') return;
  const geo_inicio = await posicionActual(3000);
  if (!geo_inicio)
    throw new Negativa('GPS desactivado.\nActive la geolocalización y vuelva a intentar.', 'ok');
  una.poner({ geo_inicio });
}

async function vendedorPropio(): Promise<Codigo[] | undefined> {
  const leidos = await leerVendedor();
  if (leidos?.length === 0)
    throw new Negativa(
      'Sus permisos de vendedor no corresponden a esta empresa y/o sucursal, consulte con su administrador de sistema.',
    );
  return leidos;
}

async function transportes(): Promise<Codigo[] | undefined> {
  const leidos = await leerTransportes();
  return leidos && [sinTransporte, ...leidos];
}

/** The only way there is needs no choosing. */
const transporteInicial = ([ninguno, unico, otro]: Codigo[]): string =>
  (otro ? ninguno : (unico ?? ninguno))?.id ?? '';

export function formularioVacio(): Formulario {
  const ahora = new Date();
  return {
    cliente: undefined,
    vendedor: '',
    moneda: '',
    bodega: '',
    transporte: '',
    contacto: '',
    fecha_pedido: tiempo.fecha(ahora),
    fecha_entrega: '',
    observaciones: '',
    descuento: '0',
    lineas: [],
    listas: {},
    promociones: false,
    inicio: ahora.getTime(),
    dia: tiempo.fecha(ahora),
    hora: tiempo.horas(ahora),
    enviado: '',
    buscado: '',
    adjuntos: [],
  };
}

/** What each list offers, and what is chosen at first. */
const ofertas: Record<
  Lista,
  [leer: () => Promise<Codigo[] | undefined>, inicial?: (codigos: Codigo[]) => string]
> = {
  vendedor: [vendedorPropio],
  moneda: [leerMonedas],
  transporte: [transportes, transporteInicial],
  bodega: [leerBodegas],
};

/** Loads the lists that haven't come yet: without them there is nothing to choose. */
export async function cargarListas(una: Abierto): Promise<void> {
  const faltan = (Object.keys(ofertas) as Lista[]).filter((lista) => !una.estado.listas[lista]?.length);
  await Promise.all(
    faltan.map((lista) => {
      const [leer, inicial] = ofertas[lista];
      return cargarLista(una, lista, {
        leer,
        guardar: (codigos) => ({ listas: { ...una.estado.listas, [lista]: codigos } }),
        inicial,
      });
    }),
  );
}

export async function cargarDescuento(una: Abierto, opciones?: OpcionesDatos): Promise<void> {
  const descuentoMaximo = await leerDescuentoMaximo(opciones);
  if (descuentoMaximo !== undefined) una.poner({ descuentoMaximo });
}

/** Until they are known, quantities may have decimals. */
export async function cargarDecimales(): Promise<void> {
  // Only a company has decimals of its own.
  if (vars.decimales_cant || !sesion.leer('id_emp_kiv')) return;
  const modo = await decimalesInventario();
  vars.decimales_cant ||= modo;
}

/** Fills the head with what the session and the server know; throws a `Negativa` when the form has to close. */
export const cargarEncabezado = (una: Abierto): Promise<unknown> =>
  Promise.all([tomarPosicion(una), cargarDescuento(una), cargarListas(una)]);
