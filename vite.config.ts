import { readFileSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { defineConfig, type Plugin } from 'vite';
import { type Pagina, paginas } from './src/pages.ts';

/** Makes a document of every page in the table, all from one template. */
export function paginasDePlantilla(paginas: Record<string, Pagina>): Plugin {
  const plantilla = readFileSync('src/pagina.html', 'utf8');
  /** Where the map vendor's script comes from, and what else that needs to run. */
  let guionMapas = '';
  return {
    name: 'paginas',
    configResolved({ env: { VITE_GUION_MAPAS: guion, VITE_FUENTES_GUION_MAPAS: fuentes = '' } }) {
      if (guion) guionMapas = `${new URL(guion).origin} ${fuentes}`;
    },
    resolveId: (id) =>
      basename(id, '.html') in paginas && id.endsWith('.html') ? resolve(basename(id)) : null,
    load(id) {
      const nombre = basename(id, '.html');
      const pagina = id.endsWith('.html') ? paginas[nombre] : undefined;
      return (
        pagina &&
        plantilla
          .replace('%pagina%', nombre)
          .replace('%guiones%', pagina.conGuionMapas ? guionMapas : '')
          .replace('%titulo%', pagina.titulo)
          .replace('%modulo%', pagina.modulo)
      );
    },
    // Until the page has something to show, the browser leaves the one before in sight.
    transformIndexHtml: {
      order: 'post',
      handler: (documento) =>
        documento.replace('<script type="module"', '<script type="module" blocking="render"'),
    },
  };
}

const capas = [
  ['kits', 'node_modules'],
  ['base', 'src/shell/estilos.css'],
  ['piezas', 'src/shell/'],
] as const;

/**
 * Puts every style sheet into a layer, declared in `pagina.html`: an area's rules win over those of the shell's pieces,
 * these over what holds for every page, and all over a library's, whatever order the bundler gives them.
 */
const capasDeEstilos: Plugin = {
  name: 'capas-de-estilos',
  enforce: 'pre',
  transform(codigo, id) {
    // The template's own style declares the order of the layers, which it couldn't do inside one.
    if (!/\.css$/.test(id) || id.includes('html-proxy')) return undefined;
    const [capa] = capas.find(([, lugar]) => id.includes(lugar)) ?? ['areas'];
    return { code: `@layer ${capa} {\n${codigo}\n}`, map: null };
  },
};

const licencias = 'licencias.md';

/** The bundler lists the licences of what pages load, but neither those of their workers nor a notice beside a licence. */
const demasLicencias: Plugin = {
  name: 'demas-licencias',
  generateBundle: {
    order: 'post',
    handler(_, archivos) {
      const lista = archivos[licencias];
      if (lista?.type !== 'asset') throw new Error(`The build has no ${licencias}`);
      for (const aviso of ['@sqlite.org/sqlite-wasm/LICENSE.md', 'echarts/NOTICE'])
        lista.source += `\n## ${aviso}\n\n${readFileSync(`node_modules/${aviso}`, 'utf8').trim()}\n`;
    },
  },
};

export const documentos = (paginas: Record<string, Pagina>): string[] =>
  Object.keys(paginas).map((direccion) => `${direccion}.html`);

export default defineConfig({
  // Relative addresses: a phone container serves the folder from wherever it likes.
  base: './',
  plugins: [paginasDePlantilla(paginas), capasDeEstilos, demasLicencias],
  worker: { format: 'es' },
  build: {
    rolldownOptions: {
      input: documentos(paginas),
      // One file for what most pages stand on: a page that fetches twenty small ones is later ready.
      output: {
        codeSplitting: {
          groups: [
            {
              name: 'comun',
              test: /node_modules.(lit-html|lucide)|src.(platform|shell)/,
              minShareCount: Math.ceil(Object.keys(paginas).length / 2),
            },
          ],
        },
      },
    },
    // Older browsers load the same files, only one after the other.
    modulePreload: { polyfill: false },
    reportCompressedSize: false,
    license: { fileName: licencias },
    // The chart library is larger than the default; only pages that draw load it.
    chunkSizeWarningLimit: 600,
  },
});
