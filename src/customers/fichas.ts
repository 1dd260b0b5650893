import type { Columna } from '../shell/filas.ts';
import type { Abierta } from '../shell/vista.ts';
import type { ListaCodigos } from './codigos.datos.ts';

/** A value of a record, with the name that people know it by. */
export interface Campo<T = unknown> extends Columna<T> {
  etiqueta: string;
  /** The list that its code is in. A zone's list is that of the zones it lies in. */
  codigos?(dentroDe: string[]): ListaCodigos;
  /** What an empty code means. */
  vacio?: string;
}

export const campo = <T>(
  columna: Columna<T>,
  etiqueta: string,
  codigos?: Campo['codigos'],
  vacio?: string,
): Campo<T> => ({ ...columna, etiqueta, codigos, vacio });

/** Each zone lies in the one before it. */
export const cadenaZonas = ['pais', 'estado', 'ciudad', 'sector'] as const;
type Zona = (typeof cadenaZonas)[number];

/** The zones that a zone lies in; none for what is no zone. */
export const zonasSobre = (nombre: string): Zona[] =>
  cadenaZonas.slice(0, Math.max(0, cadenaZonas.indexOf(nombre as Zona)));

/** What the codes of a record stand for, as far as the server has told: empty where its list lacks the code. */
export type Textos<N extends string> = Partial<Record<N, string>>;

/** Asks what the codes of a record stand for, and shows the texts as they come. */
export function explicar<N extends string>(
  una: Abierta<{ textos: Textos<N> }>,
  campos: Record<N, Campo>,
  ficha: Record<N | Zona, unknown>,
): void {
  let sabidos: Textos<N> | undefined;
  // Texts that are remembered come all at once, and are drawn at once.
  function juntar(nombre: N, texto: string): void {
    if (!sabidos)
      queueMicrotask(() => {
        const textos = { ...una.estado.textos, ...sabidos };
        sabidos = undefined;
        una.poner({ textos });
      });
    sabidos = { ...sabidos, [nombre]: texto };
  }
  for (const nombre of Object.keys(campos) as N[]) {
    const { codigos } = campos[nombre];
    if (!codigos || !ficha[nombre]) continue;
    const lista = codigos(zonasSobre(nombre).map((zona) => String(ficha[zona])));
    lista.textoDe(String(ficha[nombre])).then((texto) => {
      if (texto !== undefined) juntar(nombre, texto);
    });
  }
}

/** The record on show, as far as the server has told it. */
export interface FichaAbierta<N extends string, F extends Record<N, unknown>> {
  codigo: string;
  /** Missing until the server has answered; `null` when the company has no such record. */
  ficha?: F | null;
  textos: Textos<N>;
  pestana: number;
  /** The record and its contacts have come, or won't. */
  leido: boolean;
}

/** Shows a record with its codes as soon as it comes; what they stand for follows. */
export async function cargarFicha<N extends string, F extends Record<N | Zona, unknown>>(
  una: Abierta<FichaAbierta<N, F>>,
  campos: Record<N, Campo>,
  pedida: Promise<F[] | undefined>,
): Promise<F | null | undefined> {
  const fichas = await pedida;
  if (!fichas) return undefined;
  const [ficha = null] = fichas;
  una.poner({ ficha });
  if (ficha) explicar(una, campos, ficha);
  return ficha;
}
