// `npm run bench`: what each page costs and how long lists take, in the built app, with the processor slowed four
// times. Each figure stands beside its floor from the same run: an empty page in the same browser. A part of it runs
// alone with its name: `npm run bench -- listas`.
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { type Browser, type BrowserContext, chromium, type Page, type Response } from 'playwright-core';
import { buscarNavegador } from '../scripts/navegador.mjs';
import { paginas } from '../src/pages.ts';
import { construirApp } from '../stand-ins/construir.ts';
import { servirApp } from '../stand-ins/estatico.ts';
import { guionAparato } from '../stand-ins/handheld/guion.ts';
import { iniciarKiv3, type Kiv3 } from '../stand-ins/kiv3/servidor.ts';
import { entrar } from '../tests/entrar.ts';

const freno = 4;
const vacia = 'vacia';

const mediana = (valores: number[]) =>
  [...valores].sort((a, b) => a - b)[Math.floor(valores.length / 2)] ?? 0;
const kilos = (bytes: number) => (bytes / 1024).toFixed(1);

async function frenar(pagina: Page) {
  const depurador = await pagina.context().newCDPSession(pagina);
  await depurador.send('Emulation.setCPUThrottlingRate', { rate: freno });
  return depurador;
}

interface Sitio {
  direccion: string;
  contexto: BrowserContext;
}

const esObrero = (direccion: string) => /obrero|async-proxy/.test(direccion);

/** A script that an address left behind when it led on to another page is no longer there to be weighed. */
const pesar = async (respuesta: Response): Promise<[direccion: string, bytes: number]> => [
  respuesta.url(),
  await respuesta.body().then(
    (cuerpo) => gzipSync(cuerpo).length,
    () => 0,
  ),
];

/** Compressed script of the page and of its database worker, and the milliseconds until the page can be used. */
async function medirPagina({ direccion, contexto }: Sitio, nombre: string) {
  const tiempos: number[] = [];
  let guiones = 0;
  let obrero = 0;
  for (let vuelta = 0; vuelta < 3; vuelta++) {
    const pagina = await contexto.newPage();
    await frenar(pagina);
    const llegados: Promise<[direccion: string, bytes: number]>[] = [];
    pagina.on('response', (respuesta) => {
      if (respuesta.request().resourceType() === 'script' && !respuesta.url().includes('inyectado'))
        llegados.push(pesar(respuesta));
    });
    await pagina.goto(`${direccion}/${nombre}.html`);
    const marca = await pagina.waitForFunction(() => performance.getEntriesByName('usable')[0]?.startTime);
    tiempos.push((await marca.jsonValue()) as number);
    await pagina.waitForLoadState('networkidle');
    const pesos = await Promise.all(llegados);
    const sumar = (cuales: typeof pesos) => cuales.reduce((suma, [, bytes]) => suma + bytes, 0);
    guiones = sumar(pesos.filter(([lugar]) => !esObrero(lugar)));
    obrero = sumar(pesos.filter(([lugar]) => esObrero(lugar)));
    await pagina.close();
  }
  return { guiones, obrero, usable: mediana(tiempos) };
}

/**
 * Lists all products of a server that has so many. Told are the time from its last answer to the first rows on the
 * screen, and the longest moment in which the page didn't answer its user.
 */
async function medirLista({ direccion, contexto }: Sitio, kiv3: Kiv3, filas: number) {
  const productos = Array.from({ length: filas }, (_, n) => ({
    ...{ c1: `P${n}`, c2: `Producto ${(n * 7919) % filas}`, c3: 'UN', c4: 'false', c5: 'Venta', c6: '01' },
    ...{ c7: '', c8: n, c9: `P${n}-01`, c10: 10.5, c11: 'false', c12: 'false', c13: '', c14: '' },
  }));
  kiv3.averias.push({ en: 'movil_invt', respuesta: productos });
  // A near server takes about so long to price them; the page sorts them meanwhile.
  const precios = productos.map(() => ({ c1: '', c2: 12.5 }));
  kiv3.averias.push({ en: 'Produc_precio_Ped2', espera: 100, respuesta: precios });
  const primeras: number[] = [];
  const bloqueos: number[] = [];
  for (let vuelta = 0; vuelta < 5; vuelta++) {
    const pagina = await contexto.newPage();
    await frenar(pagina);
    await pagina.goto(`${direccion}/inventario.html`);
    await pagina.waitForLoadState('networkidle');
    const medida = pagina.evaluate(observarLista, filas);
    await pagina.getByRole('button', { name: 'Listar todos' }).click();
    const { primera, bloqueo } = await medida;
    primeras.push(primera);
    bloqueos.push(bloqueo);
    await pagina.close();
  }
  kiv3.averias.length = 0;
  return { primera: mediana(primeras), bloqueo: mediana(bloqueos) };
}

/** Runs in the page: settles when all rows stand in the list. */
function observarLista(filas: number): Promise<{ primera: number; bloqueo: number }> {
  const lista = document.querySelector('#modinv_b_items') as HTMLElement;
  let bloqueo = 0;
  new PerformanceObserver((tareas) => {
    for (const { duration } of tareas.getEntries()) bloqueo = Math.max(bloqueo, duration);
  }).observe({ type: 'longtask' });
  return new Promise((listo) => {
    let primera = 0;
    new MutationObserver(() => {
      const dibujadas = lista.querySelectorAll('.producto').length;
      if (dibujadas && !primera) {
        const respuesta = performance
          .getEntriesByType('resource')
          .filter(({ name }) => /precio/i.test(name))
          .at(-1);
        const fin = (respuesta as PerformanceResourceTiming).responseEnd;
        primera = Number.POSITIVE_INFINITY;
        // The browser itself tells when a marked text was painted.
        new PerformanceObserver((pintados) => {
          const [pintado] = pintados.getEntries() as (PerformanceEntry & { renderTime: number })[];
          primera = (pintado?.renderTime ?? 0) - fin;
        }).observe({ type: 'element' });
        lista.querySelector('.producto .datos')?.setAttribute('elementtiming', 'primera');
      }
      if (dibujadas >= filas) setTimeout(() => listo({ primera, bloqueo }), 500);
    }).observe(lista, { childList: true, subtree: true });
  });
}

async function memoriaTrasDiez({ direccion, contexto }: Sitio) {
  const pagina = await contexto.newPage();
  const depurador = await pagina.context().newCDPSession(pagina);
  const nombres = Object.keys(paginas).filter((nombre) => nombre !== 'index');
  const megas: number[] = [];
  for (let n = 0; n < 10; n++) {
    await pagina.goto(`${direccion}/${nombres[n % nombres.length]}.html`);
    await pagina.waitForLoadState('networkidle');
    await depurador.send('HeapProfiler.collectGarbage');
    const { usedSize } = await depurador.send('Runtime.getHeapUsage');
    megas.push(usedSize / 1024 / 1024);
  }
  await pagina.close();
  return { primera: megas[0] ?? 0, ultima: megas.at(-1) ?? 0 };
}

async function abrirSitio(navegador: Browser, carpeta: string, kiv3: string): Promise<Sitio> {
  await writeFile(
    join(carpeta, `${vacia}.html`),
    `<!doctype html><title>Vacía</title><script type="module">
      document.addEventListener('DOMContentLoaded', () => performance.mark('usable'));
    </script>`,
  );
  const { direccion } = await servirApp({ carpeta });
  const contexto = await navegador.newContext({ viewport: { width: 390, height: 844 } });
  await contexto.addInitScript({
    content: await guionAparato({}, { nombre_server: 'Demo', serial: 'demo', ip_kiv: kiv3 }),
  });
  const pagina = await contexto.newPage();
  await pagina.goto(`${direccion}/index.html`);
  await entrar(pagina);
  await pagina.close();
  return { direccion, contexto };
}

const carpeta = await mkdtemp(join(tmpdir(), 'bench-'));
const kiv3 = await iniciarKiv3();
const navegador = await chromium.launch({ executablePath: buscarNavegador() });
try {
  await construirApp(carpeta);
  const sitio = await abrirSitio(navegador, carpeta, kiv3.direccion);

  const partes = {
    async paginas() {
      const suelo = await medirPagina(sitio, vacia);
      console.log(
        `\nPages, processor slowed ${freno} times (empty page: ${suelo.usable.toFixed(0)} ms): script + database worker, time`,
      );
      for (const nombre of Object.keys(paginas)) {
        const { guiones, obrero, usable } = await medirPagina(sitio, nombre);
        console.log(
          `  ${nombre.padEnd(22)}${kilos(guiones).padStart(7)} KB +${kilos(obrero).padStart(5)} KB${usable.toFixed(0).padStart(7)} ms` +
            `${(usable / suelo.usable).toFixed(1).padStart(6)} x`,
        );
      }
    },
    async listas() {
      console.log('\nLists: first screenful, and the longest moment without an answer');
      for (const filas of [250, 5000]) {
        const { primera, bloqueo } = await medirLista(sitio, kiv3, filas);
        console.log(
          `  ${String(filas).padStart(5)} rows${primera.toFixed(0).padStart(7)} ms${(bloqueo ? bloqueo.toFixed(0) : 'under 50').padStart(10)} ms`,
        );
      }
    },
    async memoria() {
      const { primera, ultima } = await memoriaTrasDiez(sitio);
      console.log(
        `\nMemory: ${primera.toFixed(1)} MB on the first page, ${ultima.toFixed(1)} MB on the tenth`,
      );
    },
  };
  const pedidas = process.argv.slice(3);
  for (const [nombre, medir] of Object.entries(partes))
    if (!pedidas.length || pedidas.includes(nombre)) await medir();
} finally {
  await navegador.close();
  await kiv3.cerrar();
  await rm(carpeta, { recursive: true, force: true });
}
process.exit(0);
