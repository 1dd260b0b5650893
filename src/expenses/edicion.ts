import { html, type TemplateResult } from 'lit-html';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { vistaDetalle } from '../shell/record/detalle.ts';
import type { Enviado } from '../shell/record/edicion.reglas.ts';
import { crearEdicion, type FormaEdicion } from '../shell/record/edicion.ts';
import { barraEnviar, type ConFaltas } from '../shell/record/formulario.ts';
import { guardarEnOrden, type Paso } from '../shell/record/pasos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerAnexos } from './detalle.ts';
import { type Anexo, anexos } from './registros.vistas.ts';

/** An open editor of a stored record. */
export interface Edicion extends ConFaltas, Enviado {
  /** The key of every write. */
  codigo: string;
  titulo: string;
  pestana: number;
  anexos: Anexo[] | undefined;
  /** The small pictures were asked for, and have come or won't. */
  anexosLeidos?: boolean;
}

export interface DescripcionEditor<E extends Edicion> {
  /** Its pages before the last one, which shows the small pictures. */
  pestanas(una: Abierta<E>): [titulo: string, pagina: TemplateResult][];
  /** What stands beside each small picture. */
  anexo(estado: E): unknown[];
  /** Whether what was typed can be stored; if not, the form shows what is wrong. */
  valida?(una: Abierta<E>): boolean;
  /** What a save has to do; nothing when there is nothing to store. */
  pasos(una: Abierta<E>): Paso[];
  /** What is said where a save has nothing to do; without it the editor just closes. */
  nadaQueHacer?: string;
  cambios: FormaEdicion<E>['cambios'];
  alAbrir?: FormaEdicion<E>['alAbrir'];
  /** What goes, or stays as it is, when the editor is left with these changes; without it they are just lost. */
  perdida?(estado: E): string | undefined;
}

/** What its user finds again when the device has ended the app. */
export const formularioDe = ({ codigo }: Edicion) => ({ registro: referenciaDe(codigo), titulo: codigo });

/** The list that the record was opened from. */
export interface Lista {
  fn: { buscar(): void; detalles(codigo: string): void };
}

/** The editor of a record, over its detail. It closes when the server has all of what was changed. */
export function crearEditor<E extends Edicion>({
  pestanas,
  anexo,
  valida,
  pasos,
  nadaQueHacer,
  cambios,
  alAbrir,
  perdida,
}: DescripcionEditor<E>) {
  let lista: Lista;
  const vista = crearVista<E>('modclienteedicion', (una) =>
    vistaDetalle({
      id: 'modclienteedicion',
      idTitulo: 'eclientelabel',
      titulo: una.estado.titulo,
      volver: () => edicion.salir(una),
      pie: barraEnviar('Guardar', () => actualizar(una)),
      ids: { contenido: 'modcliedicionpestanas', pagina: 'modcliedicionpesta', boton: 'modcliediciontab' },
      pestana: una.estado.pestana,
      alElegir: (pestana) => una.poner({ pestana } as Partial<E>),
      pestanas: [
        ...pestanas(una),
        [
          'Anexos',
          html`${anexos(
            una.estado.anexos,
            una.estado.anexosLeidos === true,
            () => cargarAnexos(una),
            () => anexo(una.estado),
          )}`,
        ],
      ],
    }),
  );

  const edicion = crearEdicion<E>(vista, {
    nombre: 'registro-gastos',
    formulario: formularioDe,
    cambios,
    pregunta: (estado) => dejarCambios(perdida?.(estado)),
    refrescar({ codigo }) {
      lista.fn.buscar();
      lista.fn.detalles(codigo);
    },
    ...(alAbrir && { alAbrir }),
  });

  async function actualizar(una: Abierta<E>): Promise<void> {
    if (valida && !valida(una)) return;
    const porHacer = pasos(una);
    if (!porHacer.length && nadaQueHacer) return alerta(nadaQueHacer);
    una.poner({ enviado: true } as Partial<E>);
    if (await guardarEnOrden(una, ...porHacer)) edicion.cerrar(una);
  }

  async function cargarAnexos(una: Abierta<E>): Promise<void> {
    una.poner({ anexosLeidos: false } as Partial<E>);
    una.poner({ anexos: await leerAnexos(una.estado.codigo), anexosLeidos: true } as Partial<E>);
  }

  function abrir(inicial: E, desde: Lista): Abierta<E> {
    lista = desde;
    const una = edicion.abrir(inicial);
    if (!inicial.anexos) cargarAnexos(una);
    return una;
  }

  return { abrir };
}
