import { html, type TemplateResult } from 'lit-html';
import { email, telefono } from '../shell/dialogs/campos.ts';
import { boleanos } from '../shell/listas.ts';
import { enMapa, noCargado, seccion } from '../shell/record/detalle.ts';
import { dato, vacia } from '../shell/vistas.ts';
import type { Campo, FichaAbierta } from './fichas.ts';

export interface AccionesFicha {
  volver(): void;
  reintentar(): void;
  elegir(pestana: number): void;
  verMapa(direccion: string): void;
}

interface Forma<N extends string, F> {
  campos: Record<N, Campo>;
  /** What the id of each value's element begins with; the field's name follows. */
  id: string;
  /** A value as people read it. */
  texto(ficha: F, nombre: N): unknown;
}

/** Numbers are called, addresses written to or shown on the map. The fields' names tell which they are. */
function enlazado(nombre: string, guardado: unknown, verMapa: AccionesFicha['verMapa']): unknown {
  const texto = String(guardado);
  if (/^tel/.test(nombre)) return telefono(texto);
  if (/^email/.test(nombre)) return email(texto);
  return /^dir/.test(nombre) ? enMapa(texto, verMapa) : undefined;
}

/** Groups of a record's fields; a field that is a group by itself needs no name of its own. */
export function gruposFicha<N extends string, F extends Record<N, unknown>>(
  { ficha, leido }: FichaAbierta<N, F>,
  grupos: Record<string, readonly N[]>,
  { campos, id, texto }: Forma<N, F>,
  { reintentar, verMapa }: AccionesFicha,
): unknown {
  if (!ficha) return ficha === null ? vacia('Sin registros') : noCargado(leido, reintentar);
  const valor = (nombre: N) => {
    const guardado = ficha[nombre];
    if (typeof guardado === 'boolean') return boleanos(guardado);
    return enlazado(nombre, guardado, verMapa) ?? texto(ficha, nombre);
  };
  return Object.entries(grupos).map(
    ([titulo, nombres]): TemplateResult =>
      seccion(
        titulo,
        html`${nombres.map((nombre) =>
          dato(nombres.length > 1 ? campos[nombre].etiqueta : '', valor(nombre), id + nombre),
        )}`,
      ),
  );
}
