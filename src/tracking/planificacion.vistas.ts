import { html, type TemplateResult } from 'lit-html';
import { Calculator, Search } from 'lucide';
import { tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import type { LineaPedido } from '../shell/dispatch/pedidos.datos.ts';
import { diasDesde } from '../shell/dispatch/pedidos.vistas.ts';
import { cifra, sumar } from '../shell/numeros.ts';
import { enMapa, noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { type Entrega, partesDireccion } from './planificacion.datos.ts';

/** How much of a product is prepared, as far as the user noted it; it stays on the screen. */
export type LineaEntrega = LineaPedido & { preparada?: number };

export interface EntregaAbierta {
  pedido: Entrega;
  lineas?: LineaEntrega[];
  /** The products have come, or won't. */
  leido: boolean;
}

interface Acciones {
  atras(): void;
  reintentar(): void;
  mapa(): void;
  cantidades(linea: LineaEntrega): void;
  producto_detalle(codigo: string): void;
}

export const vistaEntrega = ({ pedido, lineas, leido }: EntregaAbierta, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modprepdetal',
    idTitulo: 'modpreplabel',
    titulo: `Pedido # ${cifra(pedido.numero)}`,
    volver: a.atras,
    ids: { contenido: 'modpreppestanas', pagina: 'modclipesta', boton: 'modcont' },
    pestanas: [
      [
        'Pedido',
        html`
          <dl class="datos-registro">
            ${dato('Pedido #', cifra(pedido.numero), 'prep_pedido')} ${dato('Cliente', pedido.cliente, 'prep_clnt')}
            ${dato('Fecha pedido', pedido.fecha, 'prep_fe_ped')}
            ${dato('Fecha entrega', pedido.entrega, 'prep_fe_entr')}
            ${dato('Días desde el pedido', diasDesde(pedido.fecha), 'prep_dias')}
            ${dato('Transporte', pedido.transporte, 'prep_transp')}
            ${dato('País', partesDireccion(pedido)[0], 'clipais')}
            ${dato('Dirección', enMapa(pedido.linea, a.mapa), 'clidir1')}
          </dl>
          ${lineas ? productos(lineas, (linea) => producto(linea, a)) : noCargado(leido, a.reintentar)}
        `,
      ],
    ],
  });

/** The products of an order, with how many there are and how many units of them. */
export const productos = <L extends LineaPedido>(
  lineas: L[],
  dibujar: (linea: L) => TemplateResult,
): TemplateResult => html`
  <p id="total_productos" class="titulo-seccion">Total Productos: ${lineas.length}</p>
  <div id="prepa_productos" class="tarjetas-linea">${lineas.length ? lineas.map(dibujar) : vacia('Sin registros')}</div>
  <p id="total_unidades" class="titulo-seccion">
    Total Unidades: ${cifra(sumar(...lineas.map(({ cantidad }) => cantidad)))}
  </p>
`;

function producto(linea: LineaEntrega, a: Acciones): TemplateResult {
  const { codigo, nombre, unidad, cantidad, preparada = '' } = linea;
  return tarjeta({
    codigo,
    nombre,
    datos: html`<p>Unidad de medida: ${unidad}</p>`,
    cuentas: [
      { rotulo: 'Por despachar:', valor: cifra(cantidad) },
      { rotulo: 'Preparado:', valor: preparada },
    ],
    opciones: [
      { nombre: 'Cantidad', icono: Calculator, alTocar: () => a.cantidades(linea) },
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
    ],
  });
}
