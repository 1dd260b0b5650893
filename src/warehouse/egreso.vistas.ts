import { html, nothing, type TemplateResult } from 'lit-html';
import { Calculator, Camera, Minus, ScanLine, Search, Send } from 'lucide';
import { enDispositivo } from '../platform/dispositivo.ts';
import { buscarProducto } from '../products/agregar.ts';
import { tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import { type Imagen, vistaImagenes } from '../shell/files/imagenes.ts';
import { icono } from '../shell/iconos.ts';
import { hayLectorCamara } from '../shell/lector.ts';
import { bolean } from '../shell/listas.ts';
import { cifra, number_format, sumar, toFixedDown } from '../shell/numeros.ts';
import { seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import { sesion } from '../shell/sesion.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import { type Linea, totalDe } from './egreso.reglas.ts';

/** A transfer that is being prepared. In the fields with a list stand the codes of what was chosen. */
export interface Egreso extends ConFaltas {
  referencia: string;
  tipo: string;
  fecha: string;
  salida: string;
  sucursal: string;
  destino: string;
  observaciones: string;
  /** Warehouses that may send, and those of the chosen branch that may receive. */
  salidas: Opcion[];
  sucursales: Opcion[];
  destinos: Opcion[];
  lineas: Linea[];
  imagenes: Imagen[];
  /** What stands in the lines' search box. */
  buscado: string;
  pestana: number;
}

interface Acciones {
  atras(): void;
  tabs(pestana: number): void;
  chang_bod_destino(sucursal: string): void;
  agregar_item(): void;
  codigo_barras(): void;
  imagen_nueva(): void;
  cantidad(linea: Linea): void;
  producto_detalle(codigo: string): void;
  eliminar(linea: Linea): void;
  confirmar(): void;
}

export const vistaEgreso = (una: Abierta<Egreso>, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'v_nevo_egreso',
    idTitulo: 'pn_titulo',
    titulo: 'Nueva transferencia',
    volver: a.atras,
    controles:
      una.estado.pestana === 1 && hayLectorCamara
        ? html`<button class="simple" aria-label="Escanear producto" @click=${a.codigo_barras}>${icono(ScanLine)}</button>`
        : nothing,
    ids: { contenido: 'pn_contenido', pagina: 'pn_pestana', boton: 'tab' },
    pestana: una.estado.pestana,
    alElegir: a.tabs,
    pestanas: [
      ['Datos', encabezado(una, a)],
      ['Productos', productos(una, a)],
      ['Resumen', resumen(una.estado, a)],
    ],
  });

function encabezado(una: Abierta<Egreso>, a: Acciones): TemplateResult {
  const { fecha, salidas, sucursales, destinos, imagenes } = una.estado;
  return html`
    <div class="formulario transferencia">
      <p>Aquí puedes preparar la transferencia, pero todavía no enviarla.</p>
      ${campo({ ...ligado(una, 'referencia'), id: 'pn_referencia', etiqueta: 'Referencia' })}
      <div class="pareja">
        ${campo({
          ...ligado(una, 'tipo'),
          id: 'pn_tipoTransf',
          forma: 'lista',
          etiqueta: 'Tipo de transferencia',
          opciones: [['', 'Ninguno']],
        })}
        ${campo({ id: 'pn_fecha_pedido', etiqueta: 'Fecha', valor: fecha, bloqueado: true, escribir() {} })}
      </div>
      ${campo({
        ...ligado(una, 'salida'),
        id: 'pn_bodega_salida',
        forma: 'lista',
        etiqueta: 'Bodega de salida',
        opciones: salidas,
      })}
      ${campo({
        ...ligado(una, 'sucursal'),
        id: 'pn_suc_destino',
        forma: 'lista',
        etiqueta: 'Sucursal de destino',
        opciones: sucursales,
        escribir: a.chang_bod_destino,
      })}
      ${campo({
        ...ligado(una, 'destino'),
        id: 'pn_bodega_destino',
        forma: 'lista',
        etiqueta: 'Bodega de destino',
        opciones: destinos,
      })}
      ${campo({
        ...ligado(una, 'observaciones'),
        id: 'pn_observaciones',
        forma: 'parrafo',
        etiqueta: 'Observaciones',
      })}
      ${
        enDispositivo
          ? html`<button type="button" class="secundario" @click=${a.imagen_nueva}>${icono(Camera)}Agregar imagen</button>`
          : nothing
      }
      ${vistaImagenes(imagenes, (nuevas) => una.poner({ imagenes: nuevas }))}
    </div>
  `;
}

function productos(una: Abierta<Egreso>, a: Acciones): TemplateResult {
  const { lineas, buscado } = una.estado;
  const total = lineas.length ? `Total: ${number_format(totalDe(lineas), 2)}` : 'Subtotal: 0.00';
  return html`
    ${buscarProducto(buscado, (texto) => una.poner({ buscado: texto }), a.agregar_item)}
    <div id="pn_productos" class="tarjetas-linea">${lineas.map((linea) => producto(linea, a))}</div>
    <p id="pn_p_subtotal" class="subtotal">${total}</p>
  `;
}

function producto(linea: Linea, a: Acciones): TemplateResult {
  const { codigo, nombre, unidad, disponible, cantidad } = linea;
  const teclear = () => a.cantidad(linea);
  return tarjeta({
    codigo,
    nombre,
    datos: html`<p>UM: ${unidad}</p>`,
    cuentas: [
      {
        rotulo: 'Existencia:',
        valor: bolean(sesion.leer('ocultar_existencias')) ? '' : cifra(sumar(disponible)),
      },
      { rotulo: 'Cant. a Transferir:', valor: toFixedDown(cantidad, 2), alTocar: teclear },
    ],
    opciones: [
      { nombre: 'Cantidad', icono: Calculator, alTocar: teclear },
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
      { nombre: 'Quitar', icono: Minus, alTocar: () => a.eliminar(linea) },
    ],
  });
}

function resumen({ lineas }: Egreso, a: Acciones): TemplateResult {
  const total = number_format(totalDe(lineas), 2);
  return html`
    ${seccion(
      'Resumen',
      html`${dato('Productos', lineas.length, 'pn_articulos')} ${dato('Piezas', total, 'pn_piezas')}
        ${dato('Total a transferir', total, 'res_tot_transf')}`,
    )}
    <div class="barra-enviar">
      <button id="pn_confirmar" class="enviar" @click=${a.confirmar}>${icono(Send)}Confirmar</button>
    </div>
  `;
}
