import type { Page, Request, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { paginas } from '../src/pages.ts';
import { usarApp } from './app.ts';

const app = usarApp();

/** What a server, or something on the way to it, may answer in place of the truth. */
const averias: Record<string, (ruta: Route) => Promise<void>> = {
  nada: (ruta) => ruta.fulfill({ body: '' }),
  'una fila de error': (ruta) => ruta.fulfill({ json: [{ ERR: 'No se pudo' }] }),
  '[null]': (ruta) => ruta.fulfill({ json: [null] }),
  'una página': (ruta) => ruta.fulfill({ contentType: 'text/html', body: '<html><p>Portal</p></html>' }),
  silencio: async () => {},
  async 'filas con huecos'(ruta) {
    const respuesta = await ruta.fetch();
    const datos = await respuesta.json().catch(() => undefined);
    if (!datos) return ruta.fulfill({ response: respuesta });
    const conHuecos = Array.isArray(datos)
      ? datos.map((fila, n) => (n === 0 ? vaciar(fila) : n === 1 ? ultimo(fila) : fila))
      : vaciar(datos);
    return ruta.fulfill({ json: conHuecos });
  },
};

const vaciar = (fila: object) => Object.fromEntries(Object.keys(fila ?? {}).map((clave) => [clave, null]));
const ultimo = (fila: object) => Object.fromEntries(Object.entries(fila ?? {}).slice(-1));

/** Logs, which nobody waits for, pictures, whose place stays empty, and names of codes, which then stand for themselves. */
const calladas =
  /^(Mov_Acceso_Update|cht_|movil_act|miniaturas|movil_VersionIMG|SIST_Imagenes|user_Foto|SIST_Lista_\d|SIST_Parametros_1)/i;

/** An empty answer is the truth there: the server has prepared no such report. */
const vaciaSiNoHay = /^RSRV_Reportes_Impresion$/;

/** What is asked: a service, or the table of a statement. */
function asunto(direccion: string): string {
  const { pathname, searchParams } = new URL(direccion);
  const tabla = /\b(?:FROM|INTO|UPDATE)\s+\[?(\w+)/i.exec(searchParams.get('vSQL') ?? '')?.[1];
  return tabla ?? pathname.replace(/^\/(kivmovil\/)?|\/$/gi, '').replace(/\/.*/, '');
}

interface Visita {
  /** What the page asked for, and what the user saw of it. */
  pedidos: Set<string>;
  visto: string;
  quejas: string[];
}

/** What the user reads on the page, but for the time of day. */
const textoVisible = async (pagina: Page) =>
  (await pagina.locator('body').innerText()).replace(/\d\d:\d\d(:\d\d)?/g, '');

/** A page on a device of its own, which is visited again and again. */
async function crearVisitante(direccion: string) {
  let visita: Visita = { pedidos: new Set(), visto: '', quejas: [] };
  let averiado: string | undefined;
  let averia = '';
  const enCamino = new Set<Request>();
  const errores: string[] = [];
  const pagina = await app.abrir('vista.muestra', { usuario: 'demo', errores });
  const { origin } = new URL(pagina.url());
  await pagina.clock.install();
  await pagina.route(`${app.kiv3.direccion}/**`, async (ruta) => {
    const pedido = asunto(ruta.request().url());
    visita.pedidos.add(pedido);
    await (pedido === averiado ? averias[averia]?.(ruta) : ruta.continue())?.catch(() => {});
  });
  pagina.on('request', (peticion) => {
    if (averia !== 'silencio' || asunto(peticion.url()) !== averiado) enCamino.add(peticion);
  });
  pagina.on('requestfinished', (peticion) => enCamino.delete(peticion));
  pagina.on('requestfailed', (peticion) => enCamino.delete(peticion));

  /** Lets the page come to rest, and reads and closes what it tells its user. */
  async function reposar(): Promise<void> {
    for (let quieto = 0, vueltas = 0; quieto < 3 && vueltas < 60; vueltas++) {
      await new Promise((seguir) => setTimeout(seguir, 25));
      const dialogo = pagina.locator('dialog[open]').last();
      quieto = enCamino.size ? 0 : quieto + 1;
      if (await dialogo.isVisible()) {
        visita.visto += await dialogo.innerText();
        await dialogo.locator('button').last().click();
        quieto = 0;
      }
      // Nobody answers any more: the limits of the requests pass at once.
      if (averia === 'silencio' && quieto === 2 && vueltas < 20) {
        await pagina.clock.fastForward(61_000);
        quieto = 0;
      }
    }
    visita.visto += await textoVisible(pagina);
  }

  return {
    cerrar: () => pagina.context().close(),

    /** Opens the page and goes on as a user does: lists everything, opens the first record, goes back. */
    async visitar(pedido?: string, falla = ''): Promise<Visita> {
      const quejas: string[] = [];
      visita = { pedidos: new Set(), visto: '', quejas };
      [averiado, averia] = [pedido, falla];
      enCamino.clear();
      errores.length = 0;
      const tocar = (selector: string, queja: string) =>
        pagina
          .locator(selector)
          .first()
          .tap({ timeout: 5000 })
          .catch(() => quejas.push(queja));
      await pagina.goto(`${origin}/${direccion}.html`);
      await reposar();
      for (const siguiente of [
        '[aria-label="Listar todos"]',
        '.tanda > *',
        '.row_options button',
        '[data-abrir]',
      ]) {
        if (!(await pagina.locator(siguiente).first().isVisible())) continue;
        await tocar(siguiente, `${siguiente} no responde`);
        await reposar();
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

const avisado =
  /no se pud|fuera de linea|failed|actualize|no pudo|no respond|no entreg|error|verifica|not connect|inténtalo|intente/i;

test('every page tells its user what it could not read, and lets him go on', async () => {
  const fallos: string[] = [];
  const direcciones = Object.keys(paginas);
  const probados = new Set<string>();
  async function probar(): Promise<void> {
    for (let direccion = direcciones.shift(); direccion; direccion = direcciones.shift()) {
      const visitante = await crearVisitante(direccion);
      const sana = await visitante.visitar();
      fallos.push(...sana.quejas.map((queja) => `${direccion}: ${queja}`));
      for (const pedido of sana.pedidos) {
        // What several pages ask for is read by one piece of code.
        if (probados.has(pedido)) continue;
        probados.add(pedido);
        for (const averia of Object.keys(averias)) {
          const { visto, quejas } = await visitante.visitar(pedido, averia);
          const esVerdad = averia === 'filas con huecos' || (averia === 'nada' && vaciaSiNoHay.test(pedido));
          const debeDecirlo = !esVerdad && !calladas.test(pedido) && visto !== sana.visto;
          if (debeDecirlo && !avisado.test(visto)) quejas.push('no dice nada');
          fallos.push(...quejas.map((queja) => `${direccion}, ${pedido} responde ${averia}: ${queja}`));
        }
      }
      await visitante.cerrar();
    }
  }
  await Promise.all(Array.from({ length: 6 }, probar));
  expect(fallos).toEqual([]);
}, 600_000);
