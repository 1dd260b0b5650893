import { setTimeout as pausa } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, inject } from 'vitest';
import { tiempo } from '../src/shell/tiempo.ts';
import type { Opciones } from '../stand-ins/handheld/aparato.ts';
import { guionAparato } from '../stand-ins/handheld/guion.ts';
import type { Sesion } from '../stand-ins/kiv3/motor/servidor.ts';
import { iniciarKiv3, type Kiv3 } from '../stand-ins/kiv3/servidor.ts';
import { entrar } from './entrar.ts';
import { reloj } from './reloj.ts';

declare module 'vitest' {
  export interface ProvidedContext {
    /** Address of the built app. */
    app: string;
    /** Where the tests reach the browser that they share. */
    navegador: string;
    /** What the login of the user "demo" left on his device, and at a server that is gone. */
    ingreso: { direccion: string; estado: Estado; sesiones: [string, Sesion][] };
    /** The code of the stand-in device, built once for all. */
    aparato: string;
  }
}

/** What the login leaves behind: the page's local storage. */
type Estado = Record<string, string>;

interface Apertura {
  /** Login name of a demo user who is already in; without one the page opens as on a new device. */
  usuario?: string;
  aparato?: Partial<Opciones>;
  ancho?: number;
  alto?: number;
  /** Takes the page's errors, for a test that judges them itself. */
  errores?: string[];
}

/**
 * Gives the first page of a device what a login left behind. The browser can do so too, but opens another page for it,
 * which costs as much as the test's own. The cookie is for this alone.
 */
const sembrar = (estado: Estado) => `
  if (location.protocol === 'http:' && !document.cookie) {
    document.cookie = 'usado=si';
    Object.assign(localStorage, ${JSON.stringify(estado)});
  }
`;

export interface App {
  /** The company's server, with its database and its faults. */
  readonly kiv3: Kiv3;
  /** Opens a page of the built app ("pedidos?vista=_COTIZACION") on a device of its own. */
  abrir(pagina: string, apertura?: Apertura): Promise<Page>;
}

/**
 * Closes a page, or a device with all its pages. The browser may never say that it closed one that was on its way to
 * another page: that is left to the end of the browser.
 */
export const cerrar = (una: Page | BrowserContext): Promise<void> =>
  Promise.race([una.close(), pausa(3000, undefined, { ref: false })]);

/** One of many tries: its failure names it, also when it stands still. How long they all take is up to the machine. */
export async function enPlazo<T>(nombre: string, intento: Promise<T>): Promise<T> {
  const limite = pausa(300_000, undefined, { ref: false }).then(() => {
    throw new Error('no termina');
  });
  return Promise.race([intento, limite]).catch((error) => {
    throw new Error(`${nombre}: ${error.message}`);
  });
}

/** Waits until all that the page has begun to write is on disk, also what it writes after that. */
export async function enDisco(pagina: Page): Promise<void> {
  await pagina.evaluate(async () => {
    for (let vuelta = 0; vuelta < 3; vuelta++)
      for (const { name = '' } of await indexedDB.databases())
        await new Promise<void>((listo) => {
          const apertura = indexedDB.open(name);
          apertura.onsuccess = () => {
            const base = apertura.result;
            const seguir = () => {
              base.close();
              listo();
            };
            if (!base.objectStoreNames.length) return seguir();
            // Whoever changes something goes after those before him.
            base.transaction(base.objectStoreNames, 'readwrite').oncomplete = seguir;
          };
          apertura.onerror = () => listo();
        });
  });
}

/**
 * The device ends the app without a word, as it does while its camera is open, and its user opens it again, on the same
 * page or on another one. Devices don't do so in the moment of a tap; `alInstante` does.
 */
export async function reabrir(
  pagina: Page,
  { en = pagina.url(), alInstante = false }: { en?: string; alInstante?: boolean } = {},
): Promise<Page> {
  if (!alInstante) await enDisco(pagina);
  await cerrar(pagina);
  const otra = await pagina.context().newPage();
  await otra.goto(en);
  return otra;
}

/**
 * The browser is killed before the page's last keys have reached the disk, where those of before still are, and its user
 * opens the app again.
 */
export async function matar(pagina: Page, deAntes: Estado): Promise<Page> {
  await pagina.evaluate((estado) => {
    localStorage.clear();
    Object.assign(localStorage, estado);
  }, deAntes);
  return reabrir(pagina);
}

/** The keys that the page holds now. */
export const estadoDe = (pagina: Page): Promise<Estado> => pagina.evaluate(() => ({ ...localStorage }));

/** Opens the app again on the next day, by a user who has read what it warns of on some of them. */
export async function abrirAlDiaSiguiente(pagina: Page): Promise<Page> {
  await pagina.context().addInitScript(() => {
    const { now } = Date;
    Date.now = () => now() + 24 * 3_600_000;
    if (location.protocol === 'http:') localStorage.alerted = new Date().toLocaleDateString('en-GB');
  });
  return reabrir(pagina);
}

/**
 * The device ends the app behind its open camera, and has the picture that was taken there when the app is back. It can
 * be asked for nothing until a moment after the page has begun.
 */
export async function reabrirConFoto(pagina: Page, en = pagina.url()): Promise<Page> {
  await pagina.waitForFunction(() => window.aparato.camara);
  await pagina.context().addInitScript(() => {
    const foto = document.createElement('canvas').toDataURL().replace(/^.*,/, '');
    const { puente } = window;
    if (!puente?.camara || !puente.archivos) return;
    let despierto = false;
    const { listar } = puente.archivos;
    puente.archivos.listar = async (carpeta) => {
      if (!despierto) throw new Error('The device is not ready');
      return listar(carpeta);
    };
    puente.camara.pendiente = async () => (despierto ? foto : undefined);
    puente.listo = new Promise((listo) => {
      const despertar = () => {
        despierto = true;
        listo();
      };
      document.addEventListener('DOMContentLoaded', () => setTimeout(despertar, 1500));
    });
  });
  return reabrir(pagina, { en });
}

/** Has the device take half a second longer for all that the page writes. */
export const discoLento = (pagina: Page): Promise<void> =>
  pagina.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...valores) {
      const hasta = Date.now() + 500;
      const ocupar = () => {
        if (Date.now() < hasta) this.count().onsuccess = ocupar;
      };
      const peticion = put.apply(this, valores);
      ocupar();
      return peticion;
    };
  });

/**
 * The built app for the tests of a file: in a real browser, on the stand-in device, with a server of its own. The browser
 * is the one that all files share, unless they begin another one.
 */
export function usarApp(abrirNavegador = () => chromium.connect(inject('navegador'))): App {
  let kiv3: Kiv3;
  let navegador: Browser;
  const abiertos: BrowserContext[] = [];
  const errores: string[] = [];
  const ingresos = new Map<string, Promise<Estado>>();
  /** The sessions of these logins as they began. A test may end one or lead it to another company. */
  const sesiones = new Map<string, Sesion>();

  beforeAll(async () => {
    [kiv3, navegador] = await Promise.all([iniciarKiv3(), abrirNavegador()]);
  });
  beforeEach(() => {
    kiv3.ejecutar('SAVEPOINT intento');
  });
  afterEach(async ({ task }) => {
    await Promise.all(abiertos.splice(0).map(cerrar));
    // A second try finds the server as the first one did.
    if (task.result?.state === 'fail') {
      kiv3.ejecutar('ROLLBACK TO intento');
      kiv3.averias.length = 0;
    }
    kiv3.ejecutar('RELEASE intento');
    for (const [clave, sesion] of sesiones) kiv3.sesiones.set(clave, { ...sesion });
    expect(errores.splice(0), 'errors on the page').toEqual([]);
  });
  afterAll(async () => {
    await navegador.close();
    await kiv3.cerrar();
  });

  async function nuevaPagina({
    usuario,
    aparato,
    ancho = 390,
    alto = 844,
    ...resto
  }: Apertura): Promise<Page> {
    // On some days the app warns once of what waits on the device. He has read that.
    const avisado = { alerted: tiempo.fecha(new Date()) };
    const estado = usuario ? { ...(await sesionDe(usuario, aparato)), ...avisado } : {};
    const contexto = await navegador.newContext({
      viewport: { width: ancho, height: alto },
      reducedMotion: 'reduce',
      hasTouch: true,
      locale: 'es-EC',
    });
    abiertos.push(contexto);
    const servidor = { nombre_server: 'Demo', serial: 'demo', ip_kiv: kiv3.direccion };
    const opciones = { conRed: Boolean(process.env.RED), ...aparato };
    const dispositivo = await guionAparato(opciones, servidor, inject('aparato'));
    await contexto.addInitScript({ content: reloj + sembrar(estado) + dispositivo });
    contexto.setDefaultTimeout(20_000);
    contexto.on('weberror', (uno) => {
      const error = uno.error();
      (resto.errores ?? errores).push(String(error.stack ?? error));
    });
    return contexto.newPage();
  }

  /** Logs in through the app itself, once for each user and edition; later pages start from that session. */
  function sesionDe(usuario: string, aparato: Partial<Opciones> = {}): Promise<Estado> {
    const clave = `${usuario} ${aparato.edicion}`;
    const comun = usuario === 'demo' && !aparato.edicion;
    const ingreso = ingresos.get(clave) ?? (comun ? ingresoComun() : ingresar(usuario, aparato));
    ingresos.set(clave, ingreso);
    return ingreso;
  }

  /** Goes on at this file's server with the login that all files share. */
  async function ingresoComun(): Promise<Estado> {
    const { direccion, estado, sesiones: abiertas } = inject('ingreso');
    for (const [clave, sesion] of abiertas) {
      sesiones.set(clave, sesion);
      kiv3.sesiones.set(clave, { ...sesion });
    }
    return JSON.parse(JSON.stringify(estado).replaceAll(direccion, kiv3.direccion));
  }

  async function ingresar(usuario: string, aparato: Partial<Opciones>): Promise<Estado> {
    const pagina = await nuevaPagina({ aparato });
    await pagina.goto(`${inject('app')}/index.html`);
    const antes = new Set(kiv3.sesiones.keys());
    await entrar(pagina, usuario);
    for (const [clave, sesion] of kiv3.sesiones) if (!antes.has(clave)) sesiones.set(clave, { ...sesion });
    return estadoDe(pagina);
  }

  return {
    get kiv3() {
      return kiv3;
    },
    async abrir(direccion, apertura = {}) {
      const pagina = await nuevaPagina(apertura);
      await pagina.goto(`${inject('app')}/${direccion.replace(/^[^?]*/, '$&.html')}`);
      return pagina;
    },
  };
}
