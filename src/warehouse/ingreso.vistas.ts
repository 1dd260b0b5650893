import { html, nothing, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { Ban, Calculator, CloudUpload, PackageCheck, Search } from 'lucide';
import { tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { cifra, number_format, toFixedDown } from '../shell/numeros.ts';
import { noCargado, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { nombreSucursal } from './bodegas.datos.ts';
import type { Cola } from './cola.ts';
import type { Documento, Producto } from './ingreso.datos.ts';
import { piezas } from './ingreso.reglas.ts';
import type { ConLecturas } from './lecturas.ts';

/** What comes from another warehouse, with how much of it is there. */
export interface Ingreso extends ConLecturas {
  documento: Documento;
  bodegaOrigen: string;
  bodegaDestino: string;
  /** Missing until they have come. */
  productos?: Producto[];
  /** Their quantities, in the same order, and the changes that the server doesn't have yet. */
  lineas: Cola['lineas'];
  sinRespuesta: boolean;
  /** Place of the product that was read last. */
  leida?: number;
  /** The server is ending the document. */
  terminando: boolean;
  pestana: number;
  leido: boolean;
}

interface Acciones {
  atras_ingreso(): void;
  reintentar(): void;
  tabs_ingreso(pestana: number): void;
  cantidades(linea: number): void;
  producto_detalle(codigo: string): void;
  confirmar_egreso(): void;
  anular(): void;
}

export const filaDocumento = ({ numero, fecha, sucursalOrigen }: Documento): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('Ajuste Nº.', html`<strong>${numero}</strong>`)} ${renglon('Fecha', fecha)}
      ${renglon('Sucursal origen', sucursalOrigen)}
    </dl>
  </div>
`;

export const vistaIngreso = (uno: Ingreso, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'v_nevo_ingreso',
    idTitulo: 'ing_titulo',
    titulo: `Ajuste # ${uno.documento.numero}`,
    volver: a.atras_ingreso,
    controles: porEnviar(uno),
    ids: { contenido: 'ing_contenido', pagina: 'ing_pestana', boton: 'tab_ing' },
    pestana: uno.pestana,
    alElegir: a.tabs_ingreso,
    pestanas: [
      ['Ajuste', encabezado(uno)],
      ['Productos', productos(uno, a)],
      ['Resumen', resumen(uno, a)],
    ],
  });

/** What was counted and isn't on the server yet, in sight on every page. */
function porEnviar({ lineas, sinRespuesta }: Ingreso): unknown {
  const cuantas = lineas.reduce((suma, linea) => suma + linea.cambios.length, 0);
  return cuantas
    ? html`<span class="por-enviar ${sinRespuesta ? 'sin-respuesta' : ''}" role="status"
        >${icono(CloudUpload)}${cuantas} por enviar</span
      >`
    : nothing;
}

function encabezado({ documento, bodegaOrigen, bodegaDestino }: Ingreso): TemplateResult {
  const { numero, fecha, sucursalOrigen, sucursalDestino, memo } = documento;
  return html`
    ${seccion('Documento', html`${dato('Ajuste Nº.', numero, 'te_nun_ajuste')} ${dato('Fecha', fecha, 'te_fecha')}`)}
    ${seccion(
      'Origen',
      html`${dato('Sucursal', nombreSucursal(sucursalOrigen), 'te_suc_origen')}
        ${dato('Bodega', bodegaOrigen, 'te_bod_origen')}`,
    )}
    ${seccion(
      'Destino',
      html`${dato('Sucursal', nombreSucursal(sucursalDestino), 'te_suc_dest')}
        ${dato('Bodega', bodegaDestino, 'te_bod_dest')}`,
    )}
    ${seccion('Memo', dato('', memo, 'te_memo'))}
  `;
}

const productos = ({ productos, lineas, leida, leido }: Ingreso, a: Acciones): TemplateResult => html`
  ${productos ? nothing : noCargado(leido, a.reintentar)}
  <div id="ing_productos" class="tarjetas-linea">
    ${
      productos?.length === 0
        ? vacia('Sin registros')
        : productos?.map((uno, n) =>
            guard([uno, cantidad(lineas[n]), n === leida], () =>
              producto(uno, cantidad(lineas[n]), n, n === leida, a),
            ),
          )
    }
  </div>
`;

/** What the server has, and what it will have once it knows of all that was counted. */
const cantidad = (linea: Ingreso['lineas'][number] | undefined) =>
  linea?.cambios.length ? `${linea.cantidad} → ${linea.quedara}` : linea?.cantidad;

function producto(
  { codigo, nombre, unidad, referencia }: Producto,
  cuanto: string | undefined,
  n: number,
  leida: boolean,
  a: Acciones,
): TemplateResult {
  const teclear = () => a.cantidades(n);
  return tarjeta({
    codigo,
    nombre,
    leida,
    datos: html`<p>Unidad de medida: ${unidad}</p>`,
    cuentas: [
      { rotulo: 'Cant. Referencia:', valor: cifra(referencia) },
      { rotulo: 'Cant. a transferir:', valor: cuanto, alTocar: teclear },
    ],
    opciones: [
      { nombre: 'Cantidad', icono: Calculator, alTocar: teclear },
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
    ],
  });
}

function resumen({ productos, lineas, leido }: Ingreso, a: Acciones): TemplateResult {
  if (!productos) return noCargado(leido, a.reintentar);
  const total = piezas(lineas);
  return html`
    ${seccion(
      'Resumen',
      html`${dato('Productos', productos.length, 'ing_articulos')}
        ${dato('Piezas', number_format(total, 2), 'ing_piezas')} ${dato('Total', toFixedDown(total, 2), 'ing_total')}`,
    )}
    <div class="barra-enviar terminar">
      <button class="secundario" @click=${a.anular}>${icono(Ban)}Anular</button>
      <button class="enviar" @click=${a.confirmar_egreso}>${icono(PackageCheck)}Confirmar</button>
    </div>
  `;
}
