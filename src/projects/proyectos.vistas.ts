import { html, type TemplateResult } from 'lit-html';
import type { FormaRejilla } from '../shell/grid/rejilla.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { cifra } from '../shell/numeros.ts';
import { valorVisible } from '../shell/vistas.ts';
import type { Proyecto } from './proyectos.datos.ts';

export const nombreVisible = ({ nombre }: Proyecto): string => nombre || 'Nombre no registrado';

export const filaListado = (uno: Proyecto): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID proyecto', uno.id)} ${renglon('Nombre proyecto', html`<strong>${nombreVisible(uno)}</strong>`)}
      ${renglon('Descripción', uno.descripcion)} ${renglon('Responsable', uno.responsable)}
      ${renglon('Supervisor', uno.supervisor)} ${renglon('Gerente', uno.gerente)}
    </dl>
  </div>
`;

export const filaIndice = (uno: Proyecto): TemplateResult => html`
  <div class="ficha">
    <div class="datos">
      <strong>${uno.id} ${nombreVisible(uno)}</strong>
      <p class="una-linea suave">Descripción: ${valorVisible(uno.descripcion)}</p>
      <p class="suave">Responsable: ${valorVisible(uno.responsable)}</p>
      <p class="suave">Supervisor: ${valorVisible(uno.supervisor)}</p>
    </div>
    <div class="avance-proyecto" style="--hecho: ${uno.avance || 0}%"><span>${cifra(uno.avance)}%</span></div>
  </div>
`;

/** All that the lists know of projects, with a column for each field that the company added. */
export function tablaMatricial(
  campos: string[],
  valores: (id: number) => string[] | undefined,
  alAbrir: (id: number) => void,
): FormaRejilla<Proyecto> {
  const ancho = 'min(320px, 45%)';
  return {
    llena: true,
    ordenable: true,
    columnas: [
      { titulo: 'ID', valor: ({ id }) => id, escribir: cifra },
      { titulo: 'Nombre Proyecto', valor: ({ nombre }) => nombre, ancho, fija: true },
      { titulo: 'Descripción', valor: ({ descripcion }) => descripcion, ancho },
      { titulo: 'Responsable', valor: ({ responsable }) => responsable, ancho },
      { titulo: 'Supervisor', valor: ({ supervisor }) => supervisor, ancho },
      { titulo: 'Gerente', valor: ({ gerente }) => gerente, ancho },
      ...campos.map((titulo, n) => ({
        titulo,
        valor: ({ id }: Proyecto) => valores(id)?.[n] ?? '',
      })),
    ],
    alAbrir: ({ id }) => alAbrir(id),
  };
}
