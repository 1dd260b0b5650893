import { readFileSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { defineConfig, type Plugin } from 'vite';
import { type Pagina, paginas } from './src/pages.ts';

/** Makes a document of every page in the table, all from one template. */
export function paginasDePlantilla(paginas: Record<string, Pagina>): Plugin {
  const plantilla = readFileSync('src/pagina.html', 'utf8');
  return {
    name: 'paginas',
    resolveId: (id) =>
      basename(id, '.html') in paginas && id.endsWith('.html') ? resolve(basename(id)) : null,
    load(id) {
      const pagina = id.endsWith('.html') ? paginas[basename(id, '.html')] : undefined;
      return pagina && plantilla.replace('%titulo%', pagina.titulo).replace('%modulo%', pagina.modulo);
    },
  };
}

export const documentos = (paginas: Record<string, Pagina>): string[] =>
  Object.keys(paginas).map((direccion) => `${direccion}.html`);

export default defineConfig({
  // Relative addresses: a phone container serves the folder from wherever it likes.
  base: './',
  plugins: [paginasDePlantilla(paginas)],
  worker: { format: 'es' },
  build: {
    rolldownOptions: {
      input: documentos(paginas),
      // One file for what most pages stand on: a page that fetches twenty small ones is later ready.
      output: {
        codeSplitting: {
          groups: [
            { name: 'comun', test: /node_modules.(lit-html|lucide)|src.(platform|shell)/, minShareCount: 4 },
          ],
        },
      },
    },
    // Older browsers load the same files, only one after the other.
    modulePreload: { polyfill: false },
    reportCompressedSize: false,
    // The chart library is larger than the default; only pages that draw load it.
    chunkSizeWarningLimit: 600,
  },
});
