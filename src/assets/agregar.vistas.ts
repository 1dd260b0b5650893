import { html, type TemplateResult } from 'lit-html';
import { barraEnviar, type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';

interface Campo {
  etiqueta: string;
  forma?: 'linea' | 'numero' | 'parrafo' | 'fecha';
  opcional?: boolean;
  marcador?: string;
  /** Whether a value that is there can be taken, and what is said when it can't. */
  vale?(valor: string): boolean;
  motivo?: string;
}

export interface Forma<N extends string = string> {
  id: string;
  titulo: string;
  campos: Record<N, Campo>;
}

export type Nuevo = ConFaltas & {
  codigo: string;
  /** When it was begun. */
  formulario: number;
  alGuardar(hecho: boolean): void;
} & Record<string, unknown>;

interface Acciones {
  volver(): void;
  enviar(): void;
}

/** The form of what is added to an asset. */
export const vistaNuevo = (
  una: Abierta<Nuevo>,
  { id, titulo, campos }: Forma,
  { volver, enviar }: Acciones,
): TemplateResult => html`
  <section id=${id} class="vista" hidden>
    ${cabecera(titulo, { volver })}
    <main class="contenido">
      <div class="formulario">
        ${Object.entries(campos).map(([nombre, { etiqueta, forma = 'linea', marcador, motivo }]) =>
          campo({
            ...ligado(una, nombre),
            id: `${id}_${nombre}`,
            valor: String(una.estado[nombre]),
            forma,
            etiqueta,
            marcador,
            motivo,
          }),
        )}
      </div>
    </main>
    ${barraEnviar('Guardar', enviar)}
  </section>
`;
