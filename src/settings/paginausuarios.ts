import './paginausuarios.css';
import { html, type TemplateResult } from 'lit-html';
import { porId } from '../shell/fragmento.ts';
import type { Usuario } from '../shell/list/moduser.datos.ts';
import { moduser, type OpcionesUsuarios } from '../shell/list/moduser.ts';
import { pantalla } from '../shell/pantalla.ts';

/** A page that is nothing but the users' list, with what it adds to it. */
export function paginaUsuarios(opciones: OpcionesUsuarios<Usuario>): void {
  pantalla(html`<main id="usuarios" class="vista"></main>`, () => {
    moduser.init(porId('usuarios') as HTMLElement, opciones);
  });
}

/** What may be done with the user whose detail is open. */
export const operaciones = (contenido: unknown): TemplateResult => html`
  <section>
    <h2 class="titulo-seccion">Operaciones</h2>
    <div class="operaciones">${contenido}</div>
  </section>
`;
