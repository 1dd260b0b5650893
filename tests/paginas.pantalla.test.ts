import axe from 'axe-core';
import type { Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import { paginas } from '../src/pages.ts';
import type { Averia, Peticion } from '../stand-ins/kiv3/motor/http.ts';
import { type App, cerrar, enPlazo, usarApp } from './app.ts';
import { lugarDe } from './retener.ts';

/** Several go through the pages at once, each with a server of his own. */
const apps = Array.from({ length: 6 }, usarApp);

/** What a server, or something on the way to it, may answer in place of the truth. */
const averias: Record<string, Omit<Averia, 'en'>> = {
  nada: { respuesta: '' },
  'una fila de error': { respuesta: [{ ERR: 'No se pudo' }] },
  // The last row of a second server means nothing.
  '[null, null]': { respuesta: [null, null] },
  'una página': { respuesta: '<html><p>Portal</p></html>' },
  silencio: { falla: 'silencio' },
  'filas con huecos': {
    alterar: (datos) =>
      Array.isArray(datos)
        ? datos.map((fila, n) => (n === 0 ? vaciar(fila) : n === 1 ? ultimo(fila) : fila))
        : datos && typeof datos === 'object' && !(datos instanceof Buffer)
          ? vaciar(datos)
          : datos,
  },
};

const vaciar = (fila: object) => Object.fromEntries(Object.keys(fila ?? {}).map((clave) => [clave, null]));
const ultimo = (fila: object) => Object.fromEntries(Object.entries(fila ?? {}).slice(-1));

/** Logs, which nobody waits for, pictures, whose place stays empty, and names of codes, which then stand for themselves. */
const calladas =
  /^(Mov_Acceso_Update|cht_|movil_act|miniaturas|movil_VersionIMG|SIST_Imagenes|user_Foto|SIST_Lista_\d|SIST_Parametros_1)/i;

/** Who is connected only adds a point to the conversations. */
const calla = (pagina: string, pedido: string): boolean =>
  calladas.test(pedido) || (pagina === 'mensajes' && pedido === 'WS_Users_Conec');

/** An empty answer is the truth there: the server has prepared no such report. */
const vaciaSiNoHay = /^RSRV_Reportes_Impresion$/;

/** What is asked: a service, or the table of a statement. */
function asunto({ servicio, valores }: Pick<Peticion, 'servicio' | 'valores'>): string {
  const sentencia = valores.get('vSQL') ?? '';
  // The menu asks for them on every page, and must not stand for the pages of the users.
  if (sentencia.includes('CODIGO_USUARIO IN')) return 'cht_remitentes';
  const tabla = /\b(?:FROM|INTO|UPDATE)\s+\[?(\w+)/i.exec(sentencia)?.[1];
  return tabla ?? servicio.replace(/\/.*/, '');
}

function asuntoDe(solicitud: Request): string {
  const { pathname, searchParams } = new URL(lugarDe(solicitud));
  return asunto({ servicio: pathname.replace(/^\/(kivmovil\/)?/i, ''), valores: searchParams });
}

interface Visita {
  /** What the page asked for, by statements or not, and what the user saw of it. */
  pedidos: Map<string, boolean>;
  visto: string;
  quejas: string[];
}

/** What the user reads on the page, but for the time of day. */
const textoVisible = async (pagina: Page) =>
  (await pagina.locator('body').innerText()).replace(/\d\d:\d\d(:\d\d)?/g, '');

/** What keeps somebody who can't see, point or tell colours from using what is on the page. */
async function barreras(pagina: Page): Promise<string[]> {
  await pagina.evaluate(axe.source);
  const { violations } = await pagina.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] }),
  );
  return violations
    .filter(({ id, impact }) => impact === 'critical' || impact === 'serious' || id === 'landmark-one-main')
    .map(({ help, nodes }) => `${help}: ${nodes[0]?.html.slice(0, 160)}`);
}

/** A page on a device of its own, which is visited again and again. */
async function crearVisitante(app: App, direccion: string) {
  let visita: Visita = { pedidos: new Map(), visto: '', quejas: [] };
  let averiado: string | undefined;
  let averia = '';
  const enCamino = new Set<Request>();
  const errores: string[] = [];
  const pagina = await app.abrir('vista.muestra', { usuario: 'demo', errores });
  const { origin } = new URL(pagina.url());
  await pagina.clock.install();
  pagina.on('request', (peticion) => {
    const pedido = asuntoDe(peticion);
    if (lugarDe(peticion).startsWith(app.kiv3.direccion))
      visita.pedidos.set(pedido, peticion.url().includes('vSQL='));
    if (averia !== 'silencio' || pedido !== averiado) enCamino.add(peticion);
  });
  pagina.on('requestfinished', (peticion) => enCamino.delete(peticion));
  pagina.on('requestfailed', (peticion) => enCamino.delete(peticion));

  /** Waits until no request has been under way for a moment. */
  async function calma(): Promise<void> {
    for (let quieto = 0, vueltas = 0; quieto < 3 && vueltas < 100; vueltas++) {
      await new Promise((seguir) => setTimeout(seguir, 25));
      quieto = enCamino.size ? 0 : quieto + 1;
    }
  }

  /** Reads and closes the dialog in front, if there is one. */
  const leerDialogo = () =>
    pagina.locator('body').evaluate((cuerpo) => {
      const dialogo = [...cuerpo.querySelectorAll<HTMLElement>('dialog[open]')].at(-1);
      const texto = dialogo?.textContent ?? '';
      [...(dialogo?.querySelectorAll('button') ?? [])].at(-1)?.click();
      return texto;
    });

  /** Lets the page come to rest, and reads and closes what it tells its user. */
  async function reposar(): Promise<void> {
    for (let vueltas = 0, callado = 0; vueltas < 20; vueltas++) {
      await calma();
      const dicho = await leerDialogo();
      visita.visto += dicho;
      if (dicho) continue;
      if (averia !== 'silencio' || callado++ === 3) break;
      // Nobody answers any more: the limits of the requests pass at once.
      await pagina.clock.fastForward(61_000);
    }
    visita.visto += await textoVisible(pagina);
  }

  return {
    cerrar: () => cerrar(pagina.context()),

    /** Opens the page and goes on as a user does: lists everything, opens the first record, goes back. */
    async visitar(pedido?: string, falla = ''): Promise<Visita> {
      const quejas: string[] = [];
      visita = { pedidos: new Map(), visto: '', quejas };
      [averiado, averia] = [pedido, falla];
      app.kiv3.averias.length = 0;
      if (pedido) app.kiv3.averias.push({ ...averias[falla], en: (uno) => asunto(uno) === pedido });
      enCamino.clear();
      errores.length = 0;
      const tocar = (selector: string, queja: string) => {
        const primero = pagina.locator(selector).first();
        // On a busy machine a message may have come only now.
        const leerAntes = () => reposar().then(() => primero.tap());
        return primero
          .tap()
          .catch(leerAntes)
          .catch(() => quejas.push(queja));
      };
      // What the last visit left open would come back in place of the list.
      await pagina.evaluate(async () => {
        for (const { name } of await indexedDB.databases()) if (name) indexedDB.deleteDatabase(name);
      });
      await pagina.goto(`${origin}/${direccion}.html`);
      await reposar();
      const mirar = async () => pedido || quejas.push(...(await barreras(pagina)));
      await mirar();
      for (const siguiente of [
        '[aria-label="Listar todos"]',
        '.tanda > *',
        '.row_options button',
        '[data-abrir]',
      ]) {
        if (!(await pagina.locator(siguiente).first().isVisible())) continue;
        await tocar(siguiente, `${siguiente} no responde`);
        await reposar();
        await mirar();
      }
      if (direccion !== 'index')
        await tocar('[aria-label^="Volver"]:visible, [aria-label="Menú"]:visible', 'no se puede seguir');
      const raro = /.*(\b(undefined|NaN|null)\b|\[object).*/.exec(visita.visto);
      if (raro) quejas.push(`dice "${raro[0]}"`);
      quejas.push(...errores.map((error) => error.split('\n').slice(0, 2).join(' ')));
      return visita;
    },
  };
}

const basura = ['nada', 'una fila de error', '[null, null]', 'una página'];
let turno = 0;

/** Answers to statements go through one reader, which has tests of its own: one kind of rubbish stands for all. */
const averiasDe = (esSentencia: boolean) =>
  esSentencia
    ? ['silencio', 'filas con huecos', basura[turno++ % basura.length] ?? '']
    : Object.keys(averias);

const avisado =
  /no se pud|fuera de línea|actualice|no pudo|no respond|no entreg|error|verifica|no hay conexión|inténtalo|intente/i;

/** `PAGINA=pedidos` tries that page alone. */
const elegida = process.env.PAGINA;

test('every page tells its user what it could not read, and lets him go on', async () => {
  const fallos: string[] = [];
  const direcciones = elegida ? [elegida] : Object.keys(paginas);
  const probados = new Set<string>();
  async function probar(app: App): Promise<void> {
    for (let direccion = direcciones.shift(); direccion; direccion = direcciones.shift()) {
      const visitante = await crearVisitante(app, direccion);
      const visitar = (...cual: [pedido?: string, averia?: string]) =>
        enPlazo([direccion, ...cual].join(', '), visitante.visitar(...cual));
      const sana = await visitar();
      let { visto: sano } = sana;
      fallos.push(...sana.quejas.map((queja) => `${direccion}: ${queja}`));
      for (const [pedido, esSentencia] of sana.pedidos) {
        // What several pages ask for is read by one piece of code.
        if (probados.has(pedido)) continue;
        probados.add(pedido);
        for (const averia of averiasDe(esSentencia)) {
          const esVerdad = averia === 'filas con huecos' || (averia === 'nada' && vaciaSiNoHay.test(pedido));
          const juzgar = async () => {
            const { visto, quejas } = await visitar(pedido, averia);
            const debeDecirlo = !esVerdad && !calla(direccion, pedido) && visto !== sano;
            if (debeDecirlo && !avisado.test(visto)) quejas.push('no dice nada');
            return quejas;
          };
          // A busy machine can draw later than the visitor looks; a fault is there the second time too.
          let quejas = await juzgar();
          if (quejas.length) {
            sano = (await visitar()).visto;
            quejas = await juzgar();
          }
          fallos.push(...quejas.map((queja) => `${direccion}, ${pedido} responde ${averia}: ${queja}`));
        }
      }
      await visitante.cerrar();
    }
  }
  await Promise.all(apps.map((app) => probar(app).catch((error) => fallos.push(error.message))));
  expect(fallos).toEqual([]);
}, 1_800_000);
