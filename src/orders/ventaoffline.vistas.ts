import { html, type TemplateResult } from 'lit-html';
import { FilePlus2, RefreshCw } from 'lucide';
import { sumar } from '../shell/numeros.ts';
import { type IdsPestanas, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import { vistaMenu } from '../shell/sending/guardados.vistas.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato, vacia } from '../shell/vistas.ts';
import type { ClienteDocumento, Codigo } from './pedidos.tipos.ts';

const sinProductos = 'Aquí todavía no se pueden agregar productos. Para vender, usa Pedidos.';

export const vistaInicio = (
  titulo: string,
  sincronizando: boolean,
  nuevopedido: () => void,
  sincronizar: () => void,
): TemplateResult =>
  vistaMenu(titulo, [
    [
      sinProductos,
      [
        { texto: 'Nueva venta', id: 'nuevopedido', dibujo: FilePlus2, principal: true, alTocar: nuevopedido },
        {
          texto: 'Sincronizar',
          id: 'sincronizar',
          dibujo: RefreshCw,
          detalle: sincronizando ? 'Sincronizando...' : 'Copia las listas a este equipo',
          alTocar: sincronizar,
        },
      ],
    ],
  ]);

type Lista = 'vendedor' | 'moneda' | 'bodega';

/** The sale that is being written. */
export interface Venta extends ConFaltas {
  cliente?: ClienteDocumento;
  fechapedido: string;
  vendedor: string;
  fechavalidez: string;
  fechaentrega: string;
  moneda: string;
  bodega: string;
  observaciones: string;
  /** Those that have come. */
  listas: { [L in Lista]?: Codigo[] };
  /** While there are some the head can't change, because their prices depend on it. */
  lineas: { cantidad: number }[];
  pestana: number;
}

interface AccionesVenta {
  irmenu(): void;
  tabs(pestana: number): void;
  iniciarclientes(): void;
  /** Says why the head can't be changed. */
  avisarBloqueo(): void;
}

const idsVenta: IdsPestanas = {
  contenido: 'venta_contenido',
  pagina: 'venta_pagina',
  boton: 'venta_tab',
};

export const vistaVenta = (una: Abierta<Venta>, a: AccionesVenta): TemplateResult => {
  const { pestana, lineas } = una.estado;
  return vistaDetalle({
    id: 'v_venta',
    idTitulo: 'venta_titulo',
    titulo: 'Nueva venta',
    volver: a.irmenu,
    ids: idsVenta,
    pestana,
    alElegir: a.tabs,
    inactivas: lineas.length ? [] : [2],
    pestanas: [
      ['Encabezado', encabezado(una, a)],
      ['Productos', vacia(sinProductos)],
      ['Resumen', resumen(una.estado)],
    ],
  });
};

const opciones = (codigos?: Codigo[]) => codigos?.map(({ id, nombre }): Opcion => [id, nombre]);

function encabezado(una: Abierta<Venta>, a: AccionesVenta): TemplateResult {
  const { cliente, listas, lineas } = una.estado;
  const bloqueado = lineas.length > 0;
  const fecha = (nombre: 'fechapedido' | 'fechavalidez' | 'fechaentrega', etiqueta: string) =>
    campo({
      ...ligado(una, nombre),
      forma: 'fecha',
      etiqueta,
      ...(bloqueado && { abrir: a.avisarBloqueo }),
    });
  const lista = (nombre: Lista, id: string, etiqueta: string) =>
    campo({
      ...ligado(una, nombre),
      id,
      forma: 'lista',
      etiqueta,
      opciones: opciones(listas[nombre]),
      bloqueado,
    });
  return html`
    <div class="formulario">
      ${campo({
        ...ligado(una, 'cliente'),
        id: 'clinped',
        forma: 'traido',
        etiqueta: 'Cliente',
        marcador: 'Elegir cliente',
        valor: cliente?.nombre ?? '',
        abrir: bloqueado ? a.avisarBloqueo : a.iniciarclientes,
      })}
      <div class="pareja">${fecha('fechapedido', 'Fecha pedido')} ${lista('vendedor', 'vendedores', 'Vendedor')}</div>
      <div class="pareja">${fecha('fechavalidez', 'Fecha validez')} ${fecha('fechaentrega', 'Fecha entrega')}</div>
      <div class="pareja">${lista('moneda', 'monedas', 'Moneda')} ${lista('bodega', 'bodegas', 'Bodega')}</div>
      ${campo({ ...ligado(una, 'observaciones'), forma: 'parrafo', etiqueta: 'Observaciones' })}
    </div>
  `;
}

const resumen = ({ lineas }: Venta) =>
  seccion(
    'Totales',
    html`${dato('Artículos', lineas.length, 'totalarticulos')}
      ${dato('Piezas', sumar(...lineas.map(({ cantidad }) => cantidad)), 'totalpiezas')}`,
  );
