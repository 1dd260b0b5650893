import { html, type TemplateResult } from 'lit-html';
import { Trash2 } from 'lucide';
import { type Lugar, posicionActual } from '../../platform/posicion.ts';
import { sesionPerdida } from '../caducidad.ts';
import { alerta, confirmar } from '../dialogs/dialogos.ts';
import { enFila } from '../enfila.ts';
import { conAviso } from '../escritura.ts';
import { sinRepetir } from '../espera.ts';
import { escribir } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { verVista } from '../pila.ts';
import { elegirPestana } from '../record/detalle.ts';
import { type Abierta, crearVista } from '../vista.ts';
import { momentoDe } from './envio.reglas.ts';
import {
  type Canal,
  type EnvioHecho,
  enviarDocumento,
  esperarServidor,
  explicarFallo,
  palabrasDe,
  preguntarEnvio,
  type Vigilancia,
} from './envio.ts';
import { type Cambios, type Guardado, leido } from './guardados.datos.ts';
import { textoPosicion } from './guardados.reglas.ts';
import { type IdsLista, idsDetalle, type Renglones, vistaGuardado, vistaLista } from './guardados.vistas.ts';

/** A kept document in its detail. */
export interface Detalle<C extends string> {
  realizado: boolean;
  /** Missing until it has been read. */
  fila?: Guardado<C>;
  /** What the map calls the place where it was written, once it has said so. */
  lugar?: string;
}

/** What the documents of a page have of their own. */
interface OpcionesDocumentos<C extends string> {
  canal: Canal<C>;
  titulos: {
    /** Of the lists. */
    pendientes: string;
    realizados: string;
    /** Of one document. */
    pendiente: string;
    realizado: string;
  };
  /** What a document shows in its list. */
  ficha(fila: Guardado<C>, realizado: boolean): Renglones;
  /** Captions of the detail's pages, and what they hold. */
  paginas: string[];
  detalle(fila: Guardado<C>, uno: Detalle<C>): TemplateResult[];
  /** Further controls of the detail's bar. */
  controles?: TemplateResult;
  /** Why the session's user may look at a waiting document but neither send nor drop it; empty for one of his own. */
  deOtro?(fila: Guardado<C>): string;
  /** Tells a document from the others. */
  nombre(fila: Guardado<C>): string;
  /** Runs when the detail shows a document, and may load more for it. */
  alAbrir?(una: Abierta<Detalle<C>>, fila: Guardado<C>): void;
  alContar?(cuentas: { pendientes: number; realizados: number }): void;
  /** How a waiting document is sent. */
  envio: {
    pregunta(fila: Guardado<C>): string;
    /** What a document lacks that never left, as far as it can be had now. */
    completar?(fila: Guardado<C>): Promise<Cambios<C> | undefined>;
    /** Whether it may still leave, however long it has waited. If not, the user has been told why. */
    puedeSalir?(fila: Guardado<C>): Promise<boolean>;
    direccion(fila: Guardado<C>): string;
    vigilancia?(fila: Guardado<C>): Vigilancia;
    /** What the accepted copy has otherwise than the document that waited. */
    cambios(numero: string, fila: Guardado<C>): Cambios<C>;
    /** What follows; without it the menu shows. */
    alAceptar?(fila: Guardado<C>, numero: string): void;
  };
}

/** What the device knows of a document that waits. */
const estadoDe = ({ cola, enviado, rechazo }: Notado): string => {
  if (cola) return 'En la cola del KIV3';
  if (enviado) return `Salió el ${momentoDe(enviado)} y no llegó respuesta`;
  return rechazo ? `Rechazado: ${rechazo}` : 'Sin enviar';
};

type Notado = Pick<Guardado<never>, 'cola' | 'enviado' | 'rechazo'>;

/** The amount stays the last line. */
const conEstado = (renglones: Renglones, estado: string): Renglones => [
  ...renglones.slice(0, -1),
  ['Estado', estado],
  ...renglones.slice(-1),
];

const sinCorregir =
  'El KIV3 lo tiene como estaba al salir, sin tus últimos cambios. Haz otro documento con lo que falta y elimina este.';

const yaSale = 'Este documento ya se está enviando. Espera un momento.';

/** How long a document waits for the position it was sent from. */
const limitePosicion = 15_000;

async function posicionFinal(buscada?: Promise<Lugar | undefined>): Promise<string> {
  if (!buscada) return 'undefined';
  const lugar = await buscada;
  if (!lugar) alerta('No se obtuvo la posición. El documento va sin ella.');
  return textoPosicion(lugar);
}

/**
 * The screens of the documents that a page keeps on the device: the counters of its menu, the lists of waiting and
 * accepted documents, one document's detail, and sending one that waited. A page holds one set of them.
 */
export function pantallasDocumentos<C extends string>(opciones: OpcionesDocumentos<C>) {
  const { canal, titulos, envio } = opciones;
  const { guardados } = canal;
  const { pendientes, realizados } = guardados.tablas;

  /** Reads one document as it is now. One that has left its list meanwhile leads back to what the list has now. */
  async function releer(tabla: string, id: number): Promise<Guardado<C> | undefined> {
    const filas = await leido(guardados.filas(tabla, 'AND id = ?', id));
    if (filas?.length === 0) await avisarAjeno();
    return filas?.[0];
  }

  async function avisarAjeno(): Promise<void> {
    await explicarFallo({ fin: 'ajeno', enviado: '' });
    pedidos_pendientes.listar();
  }

  const aux = {
    /** Shows how many documents wait and how many were accepted. */
    async contador(): Promise<void> {
      const cuentas = await guardados.contar().catch(reportError);
      if (!cuentas) return;
      escribir('num_pedidos_pendientes', cuentas.pendientes);
      escribir('num_pedidos_realizados', cuentas.realizados);
      opciones.alContar?.(cuentas);
    },
  };

  function lista(tabla: string, ids: IdsLista, titulo: string) {
    const realizado = tabla === realizados;
    const vista = crearVista<{ filas?: Guardado<C>[] }>(ids.vista, ({ estado: { filas } }) =>
      vistaLista(
        ids,
        titulo,
        () => modulo.atras(),
        filas?.map((fila) => [
          realizado
            ? opciones.ficha(fila, true)
            : conEstado(opciones.ficha(fila, false), enCamino.has(fila.id) ? 'Enviándose' : estadoDe(fila)),
          () => pedido_detalle.detalles(fila.id, tabla),
        ]),
      ),
    );
    const modulo = {
      async listar(): Promise<void> {
        const una = vista.abrir({});
        una.poner({ filas: await leido(guardados.filas(tabla)) });
      },
      /** Reads the open list anew, under the user's eyes. */
      async actualizar(): Promise<void> {
        const una = vista.actual();
        if (una) una.poner({ filas: await leido(guardados.filas(tabla)) });
      },
      atras(): void {
        vista.cerrar();
        aux.contador();
      },
    };
    return modulo;
  }

  const pedidos_pendientes = lista(
    pendientes,
    { vista: 'v_pedidos_pendientes', titulo: 'tit_pendi', cuenta: 'num_pedidos_pendientes2' },
    titulos.pendientes,
  );
  const pedidos_confirmados = lista(
    realizados,
    { vista: 'v_pedidos_realizados', titulo: 'tit_confir', cuenta: 'num_pedidos_realizados2' },
    titulos.realizados,
  );

  /** Waiting documents that are being sent or will be in a moment, by their `id`. */
  const enCamino = new Set<number>();

  async function explicar(hecho: EnvioHecho): Promise<void> {
    if (!hecho.solicitud || !sesionPerdida(hecho.solicitud.texto)) await explicarFallo(hecho);
  }

  const deOtro = (fila: Guardado<C>): string => opciones.deOtro?.(fila) ?? '';

  /** A refusal or a doubt says whose it is: the user didn't ask for this document alone. */
  function conNombre(hecho: EnvioHecho, fila: Guardado<C>): EnvioHecho {
    if (hecho.fin === 'aceptado' || hecho.fin === 'ajeno') return hecho;
    const enDuda = hecho.fin === 'sin respuesta' && hecho.pudoLlegar;
    const motivo = hecho.motivo || (enDuda ? palabrasDe(hecho) || 'No llegó respuesta.' : '');
    return motivo ? { ...hecho, motivo: `${opciones.nombre(fila)}:\n${motivo}` } : hecho;
  }

  /** Sends a waiting document and moves it. */
  async function enviar(fila: Guardado<C>, yaLlego = false): Promise<EnvioHecho> {
    // Looked for beside the sending: an accepted document shouldn't wait among the unsent ones for its position.
    const posicion =
      yaLlego || fila.geo_inicio === 'undefined' ? undefined : posicionActual(limitePosicion, true);
    enCamino.add(fila.id);
    const hecho = enviarDocumento(canal, {
      id: fila.id,
      enviado: fila.enviado,
      cola: fila.cola,
      yaLlego,
      vigilancia: envio.vigilancia?.(fila),
      direccion: envio.direccion(fila),
      copia: async (numero) => ({
        ...fila,
        geo_fin: await posicionFinal(posicion),
        ...envio.cambios(numero, fila),
      }),
    });
    return hecho.finally(() => enCamino.delete(fila.id));
  }

  /**
   * Sends waiting documents a few at a time, while the user goes on. Each is noted as sent only when its turn has come, so
   * that a device that dies meanwhile leaves few of them in doubt. True when the server has them all.
   */
  async function enviarVarios(filas: Guardado<C>[]): Promise<boolean> {
    for (const { id } of filas) enCamino.add(id);
    const hechos = await enFila(
      filas,
      async (fila) => {
        const hecho = await enviar(fila);
        await Promise.all([aux.contador(), pedidos_pendientes.actualizar()]);
        explicar(conNombre(hecho, fila));
        return hecho;
      },
      4,
    );
    return hechos?.every(({ fin }) => fin === 'aceptado') ?? false;
  }

  async function completar(fila: Guardado<C>): Promise<Guardado<C>> {
    const cambios = fila.enviado || fila.cola ? undefined : await envio.completar?.(fila);
    if (cambios) await leido(guardados.cambiar(fila.id, cambios));
    return { ...fila, ...cambios };
  }

  const detalle = crearVista<Detalle<C>>('v_pedido_detalle', (una) => {
    const { fila, realizado } = una.estado;
    const paginas = fila && opciones.detalle(fila, una.estado);
    return vistaGuardado({
      titulo: realizado ? titulos.realizado : titulos.pendiente,
      paginas: opciones.paginas.map((titulo, n) => [titulo, paginas?.[n] ?? html``]),
      volver: () => pedido_detalle.atras(),
      enviar: realizado ? undefined : () => pedido_detalle.confirmar(),
      controles: html`${opciones.controles}
        <button
          class="simple"
          aria-label="Eliminar"
          ?hidden=${realizado || !fila || fila.cola !== '' || deOtro(fila) !== ''}
          @click=${() => pedido_detalle.eliminar()}
        >
          ${icono(Trash2)}
        </button>`,
    });
  });

  const pedido_detalle = {
    /** The document that the detail shows. */
    get pendiente(): Guardado<C> | undefined {
      return detalle.actual()?.estado.fila;
    },

    async detalles(id: number, tabla: string): Promise<void> {
      const una = detalle.abrir({ realizado: tabla === realizados });
      pedido_detalle.tabs(0);
      const fila = await releer(tabla, id);
      una.poner({ fila });
      if (fila) opciones.alAbrir?.(una, fila);
    },

    tabs: (pagina: number): void => elegirPestana(idsDetalle, pagina),

    atras: detalle.cerrar,

    /** Drops a waiting document that its user will not send any more. */
    async eliminar(): Promise<void> {
      const una = detalle.actual();
      const fila = una?.estado.fila && (await releer(pendientes, una.estado.fila.id));
      if (fila && enCamino.has(fila.id)) return alerta(yaSale);
      if (!una || !fila || fila.cola) return;
      const llegada = fila.enviado
        ? `Salió el ${momentoDe(fila.enviado)} y puede que el KIV3 lo tenga. Búscalo ahí primero.`
        : 'No llegó al KIV3.';
      const pregunta = `${opciones.nombre(fila)}\n\n${llegada}\n\n¿Eliminar este documento del dispositivo?`;
      if (!(await confirmar(pregunta, 'Eliminar'))) return;
      await leido(guardados.eliminar([fila.id]));
      detalle.cerrar();
      await Promise.all([aux.contador(), pedidos_pendientes.actualizar()]);
    },

    /** Sends the waiting document that the detail shows. */
    confirmar: sinRepetir(async (): Promise<void> => {
      const una = detalle.actual();
      // Another page may have sent it since it was opened.
      let guardada = una?.estado.fila && (await releer(pendientes, una.estado.fila.id));
      if (!una || !guardada) return;
      if (enCamino.has(guardada.id)) return alerta(yaSale);
      if (deOtro(guardada)) return alerta(deOtro(guardada));
      if (guardada.enviado && !guardada.cola) {
        if ((await esperarServidor(guardada.enviado)) === undefined) return;
        // Whoever sent it has noted meanwhile what became of it.
        guardada = await releer(pendientes, guardada.id);
        if (!guardada) return;
      }
      const fila = await una.esperar(completar(guardada));
      una.poner({ fila });
      // The server is only asked what became of a document in its queue.
      const pregunta = `${envio.pregunta(fila)}\n\n${opciones.nombre(fila)}`;
      const respuesta = await preguntarEnvio(pregunta, fila.cola ? '' : fila.enviado);
      if (!respuesta) return;
      if (respuesta === 'ya llegó' && fila.corregido) {
        await leido(guardados.anotar(fila.id, { enviado: '', corregido: '' }));
        pedidos_pendientes.actualizar();
        return alerta(sinCorregir);
      }
      const sale = respuesta === 'enviar' && !fila.cola;
      if (sale && envio.puedeSalir && !(await una.esperar(envio.puedeSalir(fila)))) return;
      const hecho = await una.esperar(conAviso(() => enviar(fila, respuesta === 'ya llegó')));
      if (hecho.fin === 'ajeno') return avisarAjeno();
      if (hecho.fin !== 'aceptado') return explicar(hecho);
      await aux.contador();
      verVista('v_menu');
      envio.alAceptar?.(fila, hecho.numero);
    }),
  };

  return { aux, pedidos_pendientes, pedidos_confirmados, pedido_detalle, enviarVarios, enCamino };
}
