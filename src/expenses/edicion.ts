import { html, type TemplateResult } from 'lit-html';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar, type ConFaltas } from '../shell/record/formulario.ts';
import { guardarEnOrden, type Paso } from '../shell/record/pasos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerAnexos } from './detalle.ts';
import { type Anexo, anexos } from './registros.vistas.ts';

/** An open editor of a stored record. */
export interface Edicion extends ConFaltas {
  /** The key of every write. */
  codigo: string;
  titulo: string;
  pestana: number;
  anexos: Anexo[] | undefined;
  /** The small pictures were asked for, and have come or won't. */
  anexosLeidos: boolean;
  /** Something was sent, whatever came of it: what the view below shows may be old. */
  enviado: boolean;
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
  /** What the user changed, if anything: it waits for him when his session ends. */
  entradas(estado: E): Partial<E> | undefined;
  /** Runs when the editor is open, with what was entered before an interruption. */
  alAbrir?(una: Abierta<E>): void;
  /** Asked before the editor is left with a save half done. */
  pendiente?(una: Abierta<E>): string | undefined;
}

/** What its user finds again when the device has ended the app. */
export const formularioDe = ({ codigo }: Edicion) => ({ registro: referenciaDe(codigo), titulo: codigo });

/** The list that the record was opened from. */
export interface Lista {
  fn: { buscar(): void; detalles(codigo: string): void };
}

/**
 * What the server has of an editor's fields. What is on its way there is unknown until the answer has come: whoever puts
 * the old value back must have it sent again.
 */
export const sinSaber = <V extends object>(guardado: Partial<V>, enviados: Partial<V>): Partial<V> =>
  Object.fromEntries(Object.entries(guardado).filter(([nombre]) => !(nombre in enviados))) as Partial<V>;

/** The editor of a record, over its detail. It closes when the server has all of what was changed. */
export function crearEditor<E extends Edicion>({
  pestanas,
  anexo,
  valida,
  pasos,
  nadaQueHacer,
  entradas,
  alAbrir,
  pendiente,
}: DescripcionEditor<E>) {
  let lista: Lista;
  const recuperar = conBorrador<Partial<E>>('registro-gastos');

  const vista = crearVista<E>('modclienteedicion', (una) =>
    vistaDetalle({
      id: 'modclienteedicion',
      idTitulo: 'eclientelabel',
      titulo: una.estado.titulo,
      volver: () => atras(una),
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
            una.estado.anexosLeidos,
            () => cargarAnexos(una),
            () => anexo(una.estado),
          )}`,
        ],
      ],
    }),
  );

  async function actualizar(una: Abierta<E>): Promise<void> {
    if (valida && !valida(una)) return;
    const porHacer = pasos(una);
    if (!porHacer.length && nadaQueHacer) return alerta(nadaQueHacer);
    if (porHacer.length) una.poner({ enviado: true } as Partial<E>);
    if (!(await guardarEnOrden(una, ...porHacer))) return;
    vista.cerrar();
    lista.fn.buscar();
    lista.fn.detalles(una.estado.codigo);
  }

  async function cargarAnexos(una: Abierta<E>): Promise<void> {
    una.poner({ anexosLeidos: false } as Partial<E>);
    una.poner({ anexos: await leerAnexos(una.estado.codigo), anexosLeidos: true } as Partial<E>);
  }

  /** Leaves the editor; what wasn't stored is dropped. */
  async function atras(una: Abierta<E>): Promise<void> {
    const pregunta =
      pendiente?.(una) ?? (entradas(una.estado) && 'Los cambios no están guardados. ¿Salir sin guardarlos?');
    if (pregunta && !(await confirmar(pregunta, 'Salir'))) return;
    vista.cerrar();
    if (una.estado.enviado) lista.fn.detalles(una.estado.codigo);
  }

  function abrir(inicial: E, desde: Lista): Abierta<E> {
    lista = desde;
    const una = vista.abrir(inicial);
    if (!inicial.anexos) cargarAnexos(una);
    recuperar({
      ...formularioDe(inicial),
      leer: () => (una === vista.actual() ? entradas(una.estado) : undefined),
      poner: una.poner,
    }).then(() => alAbrir?.(una));
    return una;
  }

  return { abrir };
}
