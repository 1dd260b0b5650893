import { html, type TemplateResult } from 'lit-html';
import { type Lugar, posicionActual } from '../../platform/posicion.ts';
import { apertura, type Vigente } from '../apertura.ts';
import { alerta, alertDismissed, confirmar } from '../dialogs/dialogos.ts';
import { conEspera, sinRepetir } from '../espera.ts';
import { escribir, fragmento, porId } from '../fragmento.ts';
import { verVista } from '../pila.ts';
import { elegirPestana } from '../record/detalle.ts';
import { vacia } from '../vistas.ts';
import type { LectorNumero } from './envio.reglas.ts';
import { avisoPosible, type EnvioHecho, enviarDocumento, explicarFallo } from './envio.ts';
import type { Cambios, Guardado, Guardados } from './guardados.datos.ts';
import { ficha, idsDetalle, type Renglones, vistaGuardado, vistaLista } from './guardados.vistas.ts';

/** What the documents of a page have of their own. */
export interface OpcionesDocumentos {
  guardados: Guardados;
  titulos: {
    /** Of the lists. */
    pendientes: string;
    realizados: string;
    /** Of one document. */
    pendiente: string;
    realizado: string;
  };
  /** What a document shows in its list. */
  ficha(fila: Guardado, realizado: boolean): Renglones;
  /** Captions of the detail's pages, and what they hold. */
  paginas: string[];
  detalle(fila: Guardado, realizado: boolean): TemplateResult[];
  /** Further controls of the detail's bar. */
  controles?: TemplateResult;
  /** Runs when the detail shows; what it loads belongs there only while `vigente` says so. */
  alAbrir?(fila: Guardado, vigente: Vigente): void;
  alContar?(): void;
  /** How a waiting document is sent. */
  envio: {
    pregunta(): string;
    direccion(fila: Guardado): string;
    numero: LectorNumero;
    limite?: number;
    /** What the accepted copy has otherwise than the document that waited. */
    cambios(numero: string): Cambios;
    /** What follows; without it the menu shows. */
    alAceptar?(fila: Guardado, numero: string): void;
  };
}

/** A position as documents keep it; the word "undefined" stands for none. */
export const textoPosicion = (lugar: Lugar | undefined): string =>
  lugar ? JSON.stringify(lugar) : 'undefined';

/** How long a document waits for the position it was sent from. */
const limitePosicion = 15_000;

async function posicionFinal(buscada?: Promise<Lugar | undefined>): Promise<string> {
  if (!buscada) return 'undefined';
  const lugar = await buscada;
  if (!lugar) alerta('Error GPS').then(alertDismissed);
  return textoPosicion(lugar);
}

/**
 * The screens of the documents that a page keeps on the device: the counters of its menu, the lists of waiting and
 * accepted documents, one document's detail, and sending one that waited. A page holds one set of them.
 */
export function pantallasDocumentos(opciones: OpcionesDocumentos) {
  const { guardados, titulos, envio } = opciones;
  const { pendientes, realizados } = guardados.tablas;

  const aux = {
    /** Shows how many documents wait and how many were accepted. */
    async contador(): Promise<void> {
      const cuentas = await guardados.contar().catch(reportError);
      if (!cuentas) return;
      for (const final of ['', '2']) {
        escribir(`num_pedidos_pendientes${final}`, cuentas.pendientes);
        escribir(`num_pedidos_realizados${final}`, cuentas.realizados);
      }
      opciones.alContar?.();
    },
  };

  function lista(tabla: string, vista: string) {
    const dibujo = apertura();
    const dibujada = (fila: Guardado) =>
      ficha(opciones.ficha(fila, tabla === realizados), () => pedido_detalle.detalles(fila.id, tabla));
    return {
      async listar(): Promise<void> {
        verVista(vista);
        const vigente = dibujo.abrir();
        const lugar = porId(vista)?.querySelector('.fichas');
        lugar?.replaceChildren();
        const filas = await guardados.filas(tabla);
        if (!vigente()) return;
        lugar?.replaceChildren(
          fragmento(filas.length ? html`${filas.map(dibujada)}` : vacia('Sin registros')),
        );
      },
      atras(): void {
        aux.contador();
        verVista('v_menu');
      },
    };
  }

  const pedidos_pendientes = lista(pendientes, 'v_pedidos_pendientes');
  const pedidos_confirmados = lista(realizados, 'v_pedidos_realizados');

  /** Sends a waiting document and moves it; several may be under way at once. */
  function enviar(fila: Guardado): Promise<EnvioHecho | undefined> {
    // Looked for beside the sending: an accepted document shouldn't wait among the unsent ones for its position.
    const posicion = fila.geo_inicio === 'undefined' ? undefined : posicionActual(limitePosicion, true);
    return enviarDocumento({
      guardados,
      id: fila.id,
      direccion: envio.direccion(fila),
      numero: envio.numero,
      limite: envio.limite,
      copia: async (numero) => ({
        ...fila,
        geo_fin: await posicionFinal(posicion),
        ...envio.cambios(numero),
      }),
    });
  }

  const aperturaDetalle = apertura();
  const pedido_detalle = {
    /** The list that the detail returns to, and the document it shows. */
    div: 'v_pedidos_pendientes',
    pendiente: undefined as Guardado | undefined,

    async detalles(id: number, tabla: string): Promise<void> {
      const realizado = tabla === realizados;
      const vigente = aperturaDetalle.abrir();
      pedido_detalle.div = realizado ? 'v_pedidos_realizados' : 'v_pedidos_pendientes';
      pedido_detalle.pendiente = undefined;
      escribir('pd_titulo', realizado ? titulos.realizado : titulos.pendiente);
      porId('pd_confirmar')?.toggleAttribute('hidden', realizado);
      porId(idsDetalle.contenido)
        ?.querySelectorAll(':scope > div')
        .forEach((pagina) => {
          pagina.replaceChildren();
        });
      verVista('v_pedido_detalle');
      const fila = await conEspera(() => guardados.fila(tabla, id));
      if (!fila || !vigente()) return;
      pedido_detalle.pendiente = fila;
      opciones.detalle(fila, realizado).forEach((pagina, n) => {
        porId(idsDetalle.pagina + n)?.replaceChildren(fragmento(pagina));
      });
      pedido_detalle.tabs(0);
      opciones.alAbrir?.(fila, vigente);
    },

    tabs: (pagina: number): void => elegirPestana(idsDetalle, pagina),

    atras(): void {
      aperturaDetalle.cerrar();
      verVista(pedido_detalle.div);
    },

    /** Sends the waiting document that the detail shows. */
    confirmar: sinRepetir(async (): Promise<void> => {
      const fila = pedido_detalle.pendiente;
      if (!fila) return;
      const momento = await guardados.envioSinRespuesta(fila.id);
      const pregunta = [...(momento ? [avisoPosible(momento)] : []), envio.pregunta()].join('\n\n');
      if (!(await confirmar(pregunta, 'OK'))) return;
      const hecho = await conEspera(() => enviar(fila));
      if (hecho?.fin !== 'aceptado') return hecho && explicarFallo(hecho);
      await aux.contador();
      if (envio.alAceptar) envio.alAceptar(fila, hecho.numero);
      else verVista('v_menu');
    }),
  };

  const vistas = (): TemplateResult[] => [
    vistaLista(
      { vista: 'v_pedidos_pendientes', titulo: 'tit_pendi', cuenta: 'num_pedidos_pendientes2' },
      titulos.pendientes,
      pedidos_pendientes.atras,
    ),
    vistaLista(
      { vista: 'v_pedidos_realizados', titulo: 'tit_confir', cuenta: 'num_pedidos_realizados2' },
      titulos.realizados,
      pedidos_confirmados.atras,
    ),
    vistaGuardado(opciones.paginas, pedido_detalle.atras, pedido_detalle.confirmar, opciones.controles),
  ];

  return { vistas, aux, pedidos_pendientes, pedidos_confirmados, pedido_detalle, enviar };
}
