import { html } from 'lit-html';
import { cajon } from '../platform/cajon.ts';
import { alDejar } from '../platform/dejada.ts';
import { confirmar, dialogo } from './dialogs/dialogos.ts';
import { modmensajes, sleep } from './dialogs/modmensajes.ts';
import { conEspera } from './espera.ts';
import { paginaActual } from './pagina.ts';
import { direccionServidor } from './servidores.ts';
import { type ClaveSesion, sesion } from './sesion.ts';
import { alCambiarVistas, type Vista } from './vista.ts';

/** What is on its way to the disk. */
const escrituras = new Set<Promise<unknown>>();

/** Waits until all that was typed is on disk: before it leaves, and before the login takes the place of the page. */
export async function borradoresAlDia(): Promise<void> {
  // All that one tap changes goes together, a moment after it.
  await Promise.resolve();
  while (escrituras.size) await Promise.all(escrituras);
}

/** Keeps writing what `leer` gives, in order, as long as it has changed since. */
function alDisco(escribir: () => Promise<void>): () => void {
  let cambiado = false;
  let escritura: Promise<void> | undefined;
  async function seguir(): Promise<void> {
    while (cambiado) {
      await Promise.resolve();
      cambiado = false;
      await escribir();
    }
    if (escritura) escrituras.delete(escritura);
    escritura = undefined;
  }
  return () => {
    cambiado = true;
    if (escritura) return;
    escritura = seguir();
    escrituras.add(escritura);
  };
}

/** Whose work it is, by these keys of the session too. Servers number their users alike. */
export const duenoCon = (claves: readonly ClaveSesion[]) =>
  [direccionServidor(), ...['id_kiv' as const, ...claves].map(sesion.leer)].join('/');

const llenoDicho = 'dispositivo lleno';
let diciendolo = false;

/**
 * Tells once in each launch that nothing more is kept. Neither codes nor letters that are typed meanwhile take it away, and
 * no message waits for it: a server may say that it took what its user would send again.
 */
async function avisarLleno(): Promise<void> {
  if (diciendolo || sessionStorage.getItem(llenoDicho)) return;
  diciendolo = true;
  await dialogo(
    html`<p tabindex="-1" autofocus>Este dispositivo está lleno. Puedes seguir, pero lo que no envíes se perderá al cerrar la app. Borra fotos o videos para hacer espacio.</p>
      <div class="botones"><button value="ok">Ok</button></div>`,
    'alerta aviso',
    { firme: true },
  );
  sessionStorage.setItem(llenoDicho, 'si');
}

/** Texts and pictures that a page holds, by their names. */
function lugarDe<T extends object>(nombre: string) {
  const valores = cajon(nombre);
  return {
    leer: (clave: string): Promise<T | undefined> =>
      valores<T | undefined>('readonly', (lugar) => lugar.get(clave)).catch(() => undefined),
    /** `enLugarDe`: what goes away in the same step. */
    async escribir(clave: string, valor?: T, enLugarDe: string[] = []): Promise<void> {
      await valores('readwrite', (lugar): IDBRequest => {
        for (const otra of enLugarDe) lugar.delete(otra);
        return valor ? lugar.put(valor, clave) : lugar.delete(clave);
      }).catch((error) => {
        console.warn('borrador:', error);
        // Nobody waits for the answer: a document may leave meanwhile.
        if (error?.name === 'QuotaExceededError') avisarLleno();
      });
    },
    claves: (): Promise<IDBValidKey[]> =>
      valores<IDBValidKey[]>('readonly', (lugar) => lugar.getAllKeys()).catch(() => []),
  };
}

/**
 * What a user was at when he was interrupted, kept for the next time that he opens the page. `claves` name what else of
 * the session it belongs to.
 */
export function borrador<T extends object>(nombre: string, ...claves: ClaveSesion[]) {
  const { leer, escribir } = lugarDe<T>(nombre);
  const dueno = () => duenoCon(claves);

  return {
    guardar: (valor: T): Promise<void> => escribir(dueno(), valor),

    leer: (): Promise<T | undefined> => leer(dueno()),

    hay: async (): Promise<boolean> => (await leer(dueno())) !== undefined,

    /** Takes it out again, if there is any. */
    async tomar(): Promise<T | undefined> {
      const clave = dueno();
      const valor = await leer(clave);
      if (valor) await escribir(clave);
      return valor;
    },

    /**
     * Keeps what a view is open with, change by change, until the view is closed: a device ends the app without a word,
     * above all while its camera is open. `deVista` leaves out what can't or needn't be kept.
     */
    mantener<E extends object = T>(
      vista: Vista<E>,
      deVista: (estado: E) => T | undefined = (estado) => estado as unknown as T,
    ) {
      return {
        /** Waits until the last change is on disk. */
        alDia: borradoresAlDia,

        /**
         * Begins to keep it. The result is what was open when the app or the session ended. While another window of the
         * same user keeps his work, there is none, and this one keeps nothing.
         */
        retomar: (): Promise<T | undefined> =>
          // What the user opened meanwhile would take its place.
          conEspera(async () => {
            const clave = dueno();
            if (!(await reservar(`${nombre}/${clave}`))) return undefined;
            const antes = await leer(clave);
            let ultimo: object | undefined = antes;
            const seguir = alDisco(async () => {
              const estado = vista.actual()?.estado;
              // As it is now: the disk takes it later, when a document that left has been emptied.
              await escribir(clave, estado && deVista({ ...estado }));
            });
            alCambiarVistas(() => {
              const actual = vista.actual()?.estado;
              // Other views of the page change too.
              if (actual || ultimo) seguir();
              ultimo = actual;
            });
            return antes;
          }),

        /** Closes the view for good: its user gave it up, or the server has what was in it. */
        async soltar(): Promise<true> {
          vista.cerrar();
          await borradoresAlDia();
          return true;
        },
      };
    },
  };
}

/**
 * Keeps a list that several windows of a page may add to, each to its own. The next one takes over what those have left
 * that are gone.
 */
export function porVentana<T>(nombre: string, lista: () => T[]) {
  const { leer, escribir, claves } = lugarDe<T[]>(nombre);
  let propia = '';
  return {
    anotar: alDisco(() => escribir(propia, lista())),

    async retomar(): Promise<T[]> {
      const dueno = duenoCon([]);
      propia = `${dueno}\n${Date.now()}`;
      await reservar(`${nombre}/${propia}`);
      const suyas = (await claves()).map(String).filter((clave) => clave.split('\n')[0] === dueno);
      const libres = await Promise.all(suyas.map((clave) => reservar(`${nombre}/${clave}`)));
      const dejadas = suyas.filter((_, n) => libres[n]);
      const valores = (await Promise.all(dejadas.map(leer))).flatMap((una) => una ?? []);
      await escribir(propia, valores, dejadas);
      return valores;
    },
  };
}

/** What was entered into a form for one record, and what its user calls that. */
interface Entrado {
  titulo: string;
  entradas: object;
}

const formularios = lugarDe<Entrado>('formularios');

interface FormularioCuidado<E> {
  /** The record that it's for; empty where the page itself is the form. */
  registro: string;
  /** What its user calls it: "el comentario de Proyecto Norte". */
  titulo?: string;
  /** What was entered; nothing when the form is empty or closed. */
  leer(): E | undefined;
  poner(entradas: E): void;
}

const iguales = (uno: object | undefined, otro: object | undefined) => {
  if (!uno || !otro) return uno === otro;
  const valores = new Map<string, unknown>(Object.entries(uno));
  const nuevos = Object.entries(otro);
  return nuevos.length === valores.size && nuevos.every(([nombre, valor]) => valores.get(nombre) === valor);
};

const claveFormulario = (nombre: string, registro: string) =>
  [duenoCon(['id_emp_kiv']), paginaActual, nombre, registro].join('\n');

/**
 * Keeps what is entered for a record from the first letter on, until the form is closed, and puts it back when the form is
 * opened for that record again, whatever ended the app or the session. What is still on its way when the form goes on to
 * another record stays kept until `leer` gives nothing more. `soltar` forgets it, for a user who leaves the form behind on
 * purpose.
 */
export function conBorrador<E extends object>(nombre: string) {
  /** Ends the watch over a record. */
  const vigilados = new Map<string, () => void>();
  let abierto: string;
  return async ({ registro, titulo = '', leer, poner }: FormularioCuidado<E>) => {
    const clave = claveFormulario(nombre, registro);
    abierto = clave;
    vigilados.get(clave)?.();
    // Whoever saved before it's back would save without it.
    const guardado = await conEspera(() => formularios.leer(clave));
    let escrito = guardado?.entradas;
    if (guardado) {
      poner(guardado.entradas as E);
      modmensajes.fn.mensaje('Sigue donde te quedaste', 'var(--bien)', 4000);
    }
    const seguir = alDisco(() => formularios.escribir(clave, escrito && { titulo, entradas: escrito }));
    const revisar = () => {
      const entradas = leer();
      if (!iguales(escrito, entradas)) {
        escrito = entradas;
        seguir();
      }
      if (entradas || clave === abierto) return;
      dejar();
      vigilados.delete(clave);
    };
    const dejar = alCambiarVistas(revisar);
    vigilados.set(clave, dejar);
    revisar();
    return {
      async soltar(): Promise<void> {
        dejar();
        escrito = undefined;
        seguir();
        await borradoresAlDia();
      },
    };
  };
}

/** Notes that the page is at something for a record until it's over. Its user is told of it as of an unfinished form. */
export function trabajoAbierto(nombre: string, registro: string) {
  const clave = claveFormulario(nombre, registro);
  return {
    clave,
    anotar: (titulo: string): Promise<void> => formularios.escribir(clave, { titulo, entradas: {} }),
    sigue: async (): Promise<boolean> => (await formularios.leer(clave)) !== undefined,
    terminar: (): Promise<void> => formularios.escribir(clave),
  };
}

/** A form that is for no record yet: only the page can lead back to it. */
interface Suelto<E> {
  /** What its user calls it, by what he entered. */
  titulo(entradas: E): string;
  abrir(entradas: E): void;
}

const sueltos = new Map<string, Suelto<never>>();

/** Names what opens the forms of a name again, each from what was entered into it. */
export const alRetomar = <E extends object>(nombre: string, suelto: Suelto<E>): unknown =>
  sueltos.set(nombre, suelto);

/**
 * Tells the user, once in each launch, for which records of this page he left something unfinished. What only this leads
 * back to is told each time.
 */
export async function avisarSinTerminar(): Promise<void> {
  const dueno = `${duenoCon(['id_emp_kiv'])}\n${paginaActual}\n`;
  const suyas = (await formularios.claves())
    .map(String)
    .filter((clave) => clave.startsWith(dueno) && !clave.endsWith('\n'));
  const dejados = (
    await Promise.all(
      suyas.map(async (clave) => {
        const { titulo = '', entradas } = (await formularios.leer(clave)) ?? {};
        const suelto = sueltos.get(clave.slice(dueno.length).split('\n')[0] ?? '');
        const abrir = suelto && (() => suelto.abrir(entradas as never));
        return { clave, titulo: suelto && entradas ? suelto.titulo(entradas as never) : titulo, abrir };
      }),
    )
  ).filter(({ clave, titulo, abrir }) => titulo && (abrir || !sessionStorage.getItem(clave)));
  if (!dejados.length) return;
  for (const { clave } of dejados) sessionStorage.setItem(clave, 'avisado');
  const distintos = dejados.filter(
    (uno, n) => uno.abrir || dejados.findIndex(({ titulo }) => titulo === uno.titulo) === n,
  );
  const respuesta = await dialogo(
    html`<p>Quedó sin terminar:</p>
      <ul>
        ${distintos.map(
          ({ titulo, abrir }, n) =>
            html`<li>${abrir ? html`<button value=${n}>${titulo}</button>` : titulo}</li>`,
        )}
      </ul>
      <p>Ábrelo para seguir donde te quedaste.</p>
      <div class="botones"><button value="descartar">Descartar</button><button value="" autofocus>Entendido</button></div>`,
    'alerta',
    { mensaje: true },
  );
  if (respuesta === 'descartar') {
    const seguro = await confirmar('Se borrará todo lo que quedó sin terminar. ¿Está seguro?', 'Borrar');
    for (const { clave } of dejados)
      if (seguro) await formularios.escribir(clave);
      else sessionStorage.removeItem(clave);
    // Whoever only missed the button beside it has to read what there is.
    if (!seguro) await avisarSinTerminar();
  } else if (respuesta) distintos[Number(respuesta)]?.abrir?.();
}

/** Takes a name for this page until it's left. False when another page has it. */
const tomarNombre = (nombre: string): Promise<boolean> =>
  new Promise((listo) => {
    navigator.locks
      .request(nombre, { ifAvailable: true }, (candado) => {
        listo(candado !== null);
        return candado && new Promise<void>(alDejar);
      })
      // A browser that gives no names keeps the work all the same.
      .catch(() => listo(true));
  });

/** The same for a page that has just begun: the one before it may hold the name a little longer. */
async function reservar(nombre: string): Promise<boolean> {
  // An address without https has no locks. There each window takes itself for the only one.
  if (!('locks' in navigator)) return true;
  for (let intento = 0; intento < 5; intento++) {
    if (await tomarNombre(nombre)) return true;
    await sleep(300);
  }
  return false;
}
