import './proceso.css';
import { html } from 'lit-html';
import { direccion } from '../platform/red.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { type Fila, filasDe, texto } from '../shell/filas.ts';
import { pedirDatos } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';

const columnas = { c1: texto('c1'), c2: texto('c2') };
type Respuesta = Fila<typeof columnas>[];

/** The first row says what the others belong to; without it nothing was said. */
function leerRespuesta(respuesta: string): Respuesta | undefined {
  const filas = filasDe(respuesta, columnas, { porLugar: true });
  return filas?.[0]?.c1 || filas?.[0]?.c2 ? filas : undefined;
}

/** How far the server is: 0 at rest, up to 100 at work, 101 when its end waits to be told. */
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
  /** What the user reads of what the server says at the end. */
  final(texto: string): string;
}

interface Proceso {
  terminado: boolean;
  avance: number;
  mensaje: string;
}

const cadaSegundo = () => new Promise((seguir) => setTimeout(seguir, 1000));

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
        <div class="contenido proceso">
          <h2>${forma.encabezados[fase]}</h2>
          <output class="porcentaje">${avance}%</output>
          <progress max="100" value=${avance} aria-label=${forma.encabezados[fase]}></progress>
          <p role="status">${mensaje}</p>
        </div>
      </section>
    `;
  });

  const pedir = (vComan: string, valores: Record<string, string> = {}, callada = true) =>
    pedirDatos<Respuesta>(
      direccion(sesion.leer('ip_kiv'), `kivmovil/${forma.servicio}`, {
        vsesion: sesion.leer('sesion_kiv'),
        vComan,
        ...valores,
      }),
      leerRespuesta,
      { callada },
    );

  async function preguntar(callada = true): Promise<Avance | undefined> {
    const [primera, segunda] = (await pedir('termo', {}, callada)) ?? [];
    if (!primera) return undefined;
    if (primera.c1 === 'Error') return { avance: Number.NaN, mensaje: primera.c2, error: true };
    return { avance: Number.parseInt(primera.c2, 10), mensaje: segunda?.c2 ?? '', error: false };
  }

  const enMarcha = ({ avance }: Avance): boolean => avance >= 1 && avance <= 101;

  /** Shows the process, and asks the server every second until it has ended. */
  async function seguir(primero: Avance): Promise<void> {
    const texto = (dicho: string) => (forma.conPasos && dicho) || forma.enMarcha;
    const una = vista.abrir({ terminado: false, avance: 0, mensaje: texto(primero.mensaje) });
    for (let uno: Avance | undefined = primero; uno?.avance !== 101; ) {
      // An error says nothing of how far it is, and the server may well go on.
      if (uno?.error) una.poner({ mensaje: uno.mensaje });
      else if (uno && enMarcha(uno)) una.poner({ avance: uno.avance, mensaje: texto(uno.mensaje) });
      [uno] = await Promise.all([preguntar(), cadaSegundo()]);
    }
    una.poner({ terminado: true, avance: 100 });
    const [fin] = (await pedir('fin')) ?? [];
    una.poner({ mensaje: fin?.c1 === 'Fin' && fin.c2 ? forma.final(fin.c2) : forma.encabezados[1] });
  }

  /** What the server said when the page opened. */
  let alPrincipio: Promise<Avance | undefined> | undefined;

  /** Starts it with one request, and shows it. */
  async function arrancar(vComan: string, valores: Record<string, string>): Promise<void> {
    // The user may be faster than the first answer, which shows a process that somebody else has started.
    const antes = await alPrincipio;
    if (antes && enMarcha(antes)) return;
    const [respuesta] = (await pedir(vComan, valores)) ?? [];
    if (respuesta?.c1 === 'Error') return alerta(respuesta.c2);
    if (respuesta) return void seguir({ avance: 0, mensaje: respuesta.c2, error: false });
    // It may have begun all the same, and a second start would change the accounts twice.
    for (let uno = await preguntar(); ; [uno] = await Promise.all([preguntar(), cadaSegundo()])) {
      if (uno && enMarcha(uno)) return void seguir(uno);
      if (uno?.avance === 0) return alerta('El servidor no inició el proceso. Inténtalo de nuevo.');
    }
  }

  let arranque: Promise<void> | undefined;

  return {
    /** Shows a process that runs already or has ended. True when the server is at rest, so that one can be started. */
    async alAbrir(): Promise<boolean> {
      alPrincipio = preguntar(false);
      const uno = await alPrincipio;
      if (uno?.error) await alerta(uno.mensaje);
      if (uno && enMarcha(uno)) seguir(uno);
      return uno?.avance === 0;
    },

    /** A start is on its way, and nobody knows yet whether the server took it. */
    arrancando: (): boolean => arranque !== undefined,

    /**
     * Starts it, one at a time. It is over when the process shows, or when the user has been told that the server refused
     * or is at rest.
     */
    async iniciar(vComan: string, valores: Record<string, string>): Promise<void> {
      arranque ??= arrancar(vComan, valores).finally(() => {
        arranque = undefined;
      });
      await arranque;
    },
  };
}
