import { Calculator, ListPlus, Search, Trash2 } from 'lucide';
import type { vars as productos } from '../products/modinv.vars.ts';
import { leerPrecios } from '../products/productos.datos.ts';
import { verProducto } from '../products/verproducto.ts';
import { sesionPerdida } from '../shell/caducidad.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { alternarOpciones, cerrando, type Opcion } from '../shell/list/opciones.ts';
import { sesion } from '../shell/sesion.ts';
import { pedidos_areas_adic } from './areas_adicionales.ts';
import { condiciones, documentoDe, elegido, iguales } from './documento.reglas.ts';
import { type Abierto, type Formulario, vars } from './estado.ts';
import { pedirPrecios, peticionDe } from './lineas.datos.ts';
import {
  conCantidad,
  conOtroPrecio,
  conPrecios,
  type free_goods_entry,
  type order_pricing_request,
  type Totales,
} from './lineas.reglas.ts';
import type { AccionesLinea } from './lineas.vistas.ts';
import { esCotizacion } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

const peticion = (uno: Formulario): order_pricing_request => peticionDe(documentoDe(uno));

/** The server's totals, as long as they are those of the document as it is now. */
export const totalesDe = (uno: Formulario): Totales | undefined =>
  uno.valoracion && iguales(uno.valoracion.documento, peticion(uno)) ? uno.valoracion.totales : undefined;

/**
 * Has the server price the document. An answer counts only while the document is still the one that it was asked for.
 * Without one the totals are unknown, and the user is told unless it is `callada`.
 */
export async function calcular(una: Abierto, { callada = false } = {}): Promise<void> {
  if (!una.estado.lineas.length) return;
  const documento = peticion(una.estado);
  const { precios, solicitud } = await una.esperar(pedirPrecios(documento));
  if (!iguales(documento, peticion(una.estado))) return;
  if (precios) {
    const { promociones, lineas } = una.estado;
    una.poner({
      valoracion: { documento, totales: precios.totales },
      lineas: conPrecios(lineas, precios.lineas, { conservar: promociones, esCotizacion }),
    });
  } else if (!callada && una.visible() && !sesionPerdida(solicitud.texto))
    alerta('No se pudieron calcular los precios. Se calcularán de nuevo con el próximo cambio o al enviar.');
}

/** Changes the lines. Whatever was priced before belongs to other ones. */
export function cambiar(
  una: Abierto,
  lineas: order_item[],
  opciones?: Parameters<typeof calcular>[1],
): Promise<void> {
  una.poner({ lineas, valoracion: undefined });
  return calcular(una, opciones);
}

export const cambiarLinea = (
  una: Abierto,
  codigo: string,
  cambio: (linea: order_item) => order_item,
): Promise<void> =>
  cambiar(
    una,
    una.estado.lineas.map((linea) => (linea.codigo === codigo ? cambio(linea) : linea)),
  );

/** Prices related products for the document as it is then. Here they are only looked at, so any of them may lack its price. */
export const valorarPara =
  (una: Abierto): typeof productos.valorar =>
  async (filas) => {
    await leerPrecios(filas, condiciones(una.estado), elegido(una.estado, 'moneda').nombre);
    return true;
  };

const opcionVer = (una: Abierto, codigo: string): Opcion => ({
  nombre: 'Ver producto',
  icono: Search,
  alTocar: () => verProducto(codigo, 'v_pedido_nuevo', valorarPara(una)),
});

/** The quantity comes first, and has a button of its own beside the options. */
function acciones(pedirCantidad: () => void, rotulo: string, otras: Opcion[]): AccionesLinea {
  const cantidad = cerrando({ nombre: rotulo, icono: Calculator, alTocar: pedirCantidad });
  return {
    tocar: (fila) => alternarOpciones(fila, [cantidad, ...otras.map(cerrando)]),
    pedirCantidad: cantidad.alTocar,
  };
}

/** What there is to do with a line. */
export const accionesLinea = (una: Abierto, linea: order_item): AccionesLinea =>
  acciones(() => pedirCantidad(una, linea), 'Cantidad', [
    opcionVer(una, linea.codigo),
    {
      nombre: 'Datos adicionales',
      icono: ListPlus,
      alTocar: () =>
        pedidos_areas_adic.iniciar(linea, String(una.estado.inicio), (pedido) =>
          // It may have another price by now, on the day after.
          cambiarLinea(una, linea.codigo, (otra) =>
            conOtroPrecio({ ...otra, ...pedido, precio: linea.precio }, otra.precio),
          ),
        ),
    },
    { nombre: 'Eliminar', icono: Trash2, alTocar: () => eliminar(una, linea) },
  ]);

export const accionesGratis = (una: Abierto, regalo: free_goods_entry): AccionesLinea =>
  acciones(() => pedirGratis(una, regalo), 'Unidades gratis', [opcionVer(una, regalo.codigo)]);

async function pedirCantidad(una: Abierto, linea: order_item): Promise<void> {
  const { codigo, nombre, cantidad, unidad } = linea;
  const nueva = await teclearNumero({ inicio: cantidad, nombre, unidad, modo: vars.decimales_cant });
  if (nueva === undefined) return;
  una.poner({ promociones: false });
  await cambiarLinea(una, codigo, (otra) => conCantidad(otra, nueva));
}

/** The user may take free units away, never add to what the server granted. */
async function pedirGratis(una: Abierto, regalo: free_goods_entry): Promise<void> {
  const { codigo, nombre, cantidad, unigratis, unidad } = regalo;
  const gratis = await teclearNumero({
    inicio: cantidad,
    nombre,
    unidad,
    modo: 'pedidos',
    revisar: () =>
      sesion.leer('Modf_prom_User') === '1'
        ? undefined
        : 'El Usuario no puede modificar las Unidades Gratis.',
  });
  if (gratis === undefined) return;
  una.poner({ promociones: true });
  if (gratis > unigratis) return alerta('La cantidad ingresada no puede ser mayor a la cantidad gratis.');
  await cambiarLinea(una, codigo, (linea) => ({ ...linea, gratis }));
}

async function eliminar(una: Abierto, { codigo, nombre }: order_item): Promise<void> {
  if (!(await confirmar(`¿Está seguro de que desea eliminar ${nombre}?`, 'OK'))) return;
  await cambiar(
    una,
    una.estado.lineas.filter((linea) => linea.codigo !== codigo),
  );
}
