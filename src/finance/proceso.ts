import './proceso.css';
import { html } from 'lit-html';
import { direccion } from '../platform/red.ts';
import { borrador } from '../shell/borrador.ts';
import { sesionPerdida } from '../shell/caducidad.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { enviarCambio } from '../shell/escritura.ts';
import { type Fila, filasDe, texto } from '../shell/filas.ts';
import { pedirDatos } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';

const columnas = { c1: texto('c1'), c2: texto('c2') };
type Respuesta = Fila<typeof columnas>[];

const leerFilas = (respuesta: string): Respuesta | undefined =>
  filasDe(respuesta, columnas, { porLugar: true });

/** The first row says what the others belong to; without it nothing was said. */
function leerRespuesta(respuesta: string): Respuesta | undefined {
  const filas = leerFilas(respuesta);
  return filas?.[0]?.c1 || filas?.[0]?.c2 ? filas : undefined;
}

/**
 * How far the server is: 0 at rest, up to 100 at work, 101 when its end waits to be told. Other values mean nothing, and
 * some servers have them when they are at rest.
 */
interface Avance {
  avance: number;
  /** The step it is at, or what went wrong in it. */
  mensaje: string;
  error: boolean;
}

interface FormaProceso {
  servicio: 'Cnvr_mnd' | 'revalorizacion';
  /** Title of the page and heading, while it runs and when it has ended. */
  titulos: [enMarcha: string, terminado: string];
  encabezados: [enMarcha: string, terminado: string];
  /** Said while it runs, where the server says nothing of its steps. */
  enMarcha: string;
  /** The server says at which step it is. */
  conPasos?: true;
  /** It isn't started unless the server says that it is at rest. */
  soloEnReposo?: true;
  /** What the user reads of what the server says at the end. */
  final(texto: string): string;
}

interface Proceso {
  terminado: boolean;
  avance: number;
  mensaje: string;
}

const revisar = 'Revisa en el KIV3 si el proceso ya se hizo antes de iniciarlo otra vez.';

function sinRespuesta({ avance, mensaje, error }: Avance): string {
  if (avance === 0) return `No llegó respuesta, y ahora el servidor está en reposo. ${revisar}`;
  return `${error ? `${mensaje}\n` : ''}No llegó respuesta. ${revisar}`;
}

const sinEstado = 'No se pudo saber si el servidor está libre. Inténtalo de nuevo en un momento.';

const otraVez =
  'El último inicio quedó sin respuesta, y puede que el servidor lo esté preparando o ya lo haya terminado. Revísalo en el KIV3: otro inicio cambiaría los asientos dos veces.\n¿Iniciar de todos modos?';

const sinFinal = 'No llegó el resumen del servidor. Revisa en el KIV3 cómo terminó.';

/** Some servers answer a start only when they have prepared it. Given up before, it would look as if nothing had begun. */
const limiteArranque = 3_600_000;

/** A server at rest may still be preparing a start whose connection broke. */
const preparacion = 20_000;

/**
 * A long process of the server, which goes on whether somebody looks or not. It is started once, and from then on its view
 * shows how far it is.
 */
export function crearProceso(forma: FormaProceso) {
  const vista = crearVista<Proceso>('proceso', ({ estado: { terminado, avance, mensaje } }) => {
    const fase = Number(terminado) as 0 | 1;
    return html`
      <section id="proceso" class="vista" hidden>
        ${cabecera(forma.titulos[fase])}
        <main class="contenido proceso">
          <h2>${forma.encabezados[fase]}</h2>
          <output class="porcentaje">${avance}%</output>
          <progress max="100" value=${avance} aria-label=${forma.encabezados[fase]}></progress>
          <p role="status">${mensaje}</p>
        </main>
      </section>
    `;
  });

  /** A start of which nobody knows whether it arrived. It outlives the page: the server goes on without it. */
  const enDuda = borrador<{ vComan: string }>(`arranque ${forma.servicio}`, 'id_emp_kiv');

  const lugar = (vComan: string, valores: Record<string, string> = {}) =>
    direccion(sesion.leer('ip_kiv'), `kivmovil/${forma.servicio}`, {
      vsesion: sesion.leer('sesion_kiv'),
      vComan,
      ...valores,
    });

  async function preguntar(callada = true): Promise<Avance | undefined> {
    const filas = await pedirDatos<Respuesta>(lugar('termo'), leerFilas, { callada });
    if (!filas) return undefined;
    const [primera, segunda] = filas;
    if (primera?.c1 === 'Error') return { avance: Number.NaN, mensaje: primera.c2, error: true };
    return { avance: Number.parseInt(primera?.c2 ?? '', 10), mensaje: segunda?.c2 ?? '', error: false };
  }

  const enMarcha = ({ avance }: Avance): boolean => avance >= 1 && avance <= 101;

  const libre = (uno: Avance): boolean => (forma.soloEnReposo ? uno.avance === 0 : !enMarcha(uno));

  /** Shows the process, and asks the server every second until it has ended. */
  async function seguir(primero: Avance): Promise<void> {
    enDuda.tomar();
    const texto = (dicho: string) => (forma.conPasos && dicho) || forma.enMarcha;
    const una = vista.abrir({ terminado: false, avance: 0, mensaje: texto(primero.mensaje) });
    for (let uno: Avance | undefined = primero; uno?.avance !== 101; ) {
      // An error says nothing of how far it is, and the server may well go on.
      if (uno?.error) una.poner({ mensaje: uno.mensaje });
      else if (uno && enMarcha(uno)) una.poner({ avance: uno.avance, mensaje: texto(uno.mensaje) });
      [uno] = await Promise.all([preguntar(), sleep(1000)]);
    }
    una.poner({ terminado: true, avance: 100 });
    una.poner({ mensaje: await leerFinal() });
  }

  /** What the server says at the end: how it went, or what went wrong. */
  async function leerFinal(): Promise<string> {
    for (let veces = 0; veces < 3; veces++) {
      const [dicho] = (await pedirDatos<Respuesta>(lugar('fin'), leerRespuesta, { callada: true })) ?? [];
      if (dicho?.c1 === 'Error') return dicho.c2;
      if (dicho) return dicho.c1 === 'Fin' && dicho.c2 ? forma.final(dicho.c2) : forma.encabezados[1];
      await sleep(1000);
    }
    return sinFinal;
  }

  /** Looks whether the server is at work, until the answer to the start has come. */
  async function mirarHasta(respuesta: Promise<unknown>): Promise<Avance | undefined> {
    let llego = false;
    const fin = respuesta.then(() => {
      llego = true;
    });
    while (!llego) {
      await Promise.race([fin, sleep(1000)]);
      const uno = llego ? undefined : await preguntar();
      if (!llego && uno && enMarcha(uno)) return uno;
    }
    return undefined;
  }

  /** Whether one can be started now. Somebody else may have done so since the page opened, which then shows. */
  async function sigueLibre(): Promise<boolean> {
    const uno = await preguntar(false);
    if (!uno || libre(uno)) return uno !== undefined;
    if (enMarcha(uno)) seguir(uno);
    else await alerta(uno.mensaje || sinEstado);
    return false;
  }

  /** Starts it with one request, however long the server takes to answer, and shows it. */
  async function arrancar(vComan: string, valores: Record<string, string>): Promise<void> {
    if (!(await sigueLibre())) return;
    // While its user thinks, the last one may begin.
    if ((await enDuda.hay()) && !((await confirmar(otraVez, 'Iniciar')) && (await sigueLibre()))) return;
    await enDuda.guardar({ vComan });
    const respuesta = enviarCambio({
      lugar: lugar(vComan, valores),
      unaVez: true,
      limite: limiteArranque,
      leer(respuesta) {
        const [dicha] = leerRespuesta(respuesta) ?? [];
        return dicha?.c1 === 'Error' ? dicha.c2 : dicha !== undefined || undefined;
      },
    });
    const visto = await mirarHasta(respuesta);
    if (visto) return void seguir(visto);
    const { solicitud, ...fin } = await respuesta;
    if (fin.fin !== 'dudoso') await enDuda.tomar();
    if (sesionPerdida(solicitud.texto)) return;
    if (fin.fin === 'rechazado') return alerta(fin.motivo);
    if (fin.fin === 'guardado') {
      const [{ c2: mensaje } = { c2: '' }] = leerRespuesta(fin.texto) ?? [];
      return void seguir({ avance: 0, mensaje, error: false });
    }
    // It may have begun all the same, and a second start would change the accounts twice.
    const hasta = Date.now() + preparacion;
    for (let uno = await preguntar(); ; [uno] = await Promise.all([preguntar(), sleep(1000)])) {
      if (uno && enMarcha(uno)) return void seguir(uno);
      if (uno && Date.now() >= hasta) return alerta(sinRespuesta(uno));
    }
  }

  let arranque: Promise<void> | undefined;

  return {
    /** Shows a process that runs already or has ended. True when one can be started. */
    async alAbrir(): Promise<boolean> {
      const uno = await preguntar(false);
      if (uno?.error) await alerta(uno.mensaje || sinEstado);
      if (uno && enMarcha(uno)) seguir(uno);
      return uno !== undefined && libre(uno);
    },

    /** A start is on its way, and nobody knows yet whether the server took it. */
    arrancando: (): boolean => arranque !== undefined,

    /**
     * Starts it, one at a time. It is over when the process shows, or when the user has been told that the server refused
     * or isn't at it.
     */
    async iniciar(vComan: string, valores: Record<string, string>): Promise<void> {
      arranque ??= arrancar(vComan, valores).finally(() => {
        arranque = undefined;
      });
      await arranque;
    },
  };
}
