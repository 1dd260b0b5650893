import { readFileSync } from 'node:fs';
import { Base, type TipoColumna } from '../motor/base.ts';
import { llenarEmpresas } from './empresas.ts';
import { llenarUsuarios } from './usuarios.ts';

/** Each area's demo data, in the order in which they need each other. */
const areas = [llenarEmpresas, llenarUsuarios];

/** Creates the tables of the given servers, as `tablas.tsv` lists them. */
export function crearTablas(base: Base, servidores: string[]): void {
  const lineas = readFileSync(new URL('../tablas.tsv', import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .slice(1);
  const tablas = new Map<string, Record<string, TipoColumna>>();
  for (const linea of lineas) {
    const [servidor = '', tabla = '', columna = '', tipo] = linea.split('\t');
    if (!servidores.includes(servidor)) continue;
    if (!tablas.has(tabla)) tablas.set(tabla, {});
    Object.assign(tablas.get(tabla) ?? {}, { [columna]: tipo });
  }
  for (const [tabla, columnas] of tablas) base.crearTabla(tabla, columnas);
}

const copias = new Map<boolean, Uint8Array>();

/** The demo company's database. It's built once; every server starts from a copy of its own. */
export function baseDemo(grande: boolean): Base {
  let copia = copias.get(grande);
  if (!copia) {
    const base = new Base();
    base.transaccion(() => {
      crearTablas(base, ['kiv', 'yek']);
      for (const llenar of areas) llenar(base);
    });
    copia = base.exportar();
    copias.set(grande, copia);
    base.cerrar();
  }
  return new Base(copia);
}
