import { html, nothing, type TemplateResult } from 'lit-html';
import { FolderSearch, ListFilter } from 'lucide';
import { entrada } from '../shell/entradas.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { noCargado } from '../shell/record/detalle.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { type Elegidos, type Filtro, filtros } from './filtros.reglas.ts';

export interface Menu {
  /** Only the projects that were given to the user. */
  soloPropios: boolean;
  elegidos: Elegidos;
}

interface AccionesMenu {
  cambiar(cambios: Partial<Menu>): void;
  elegir(filtro: Filtro): void;
  listar(): void;
  buscar(): void;
}

/** The page's menu: all projects, or those that pass the chosen filters. */
export const vistaMenu = ({ soloPropios, elegidos }: Menu, a: AccionesMenu): TemplateResult => html`
  <section id="v_menu" class="vista" hidden>
    ${cabecera('Gestor de Proyectos')}
    ${conmutador({
      id: 'modproy_registros',
      nombre: 'Vistas',
      opciones: ['Mis registros', 'Mostrar todos'],
      elegida: soloPropios ? 0 : 1,
      alElegir: (cual) => a.cambiar({ soloPropios: cual === 0 }),
    })}
    <main class="contenido menu-proyectos">
      <h2 class="titulo-seccion">Búsqueda</h2>
      <div class="entradas">
        ${entrada({ texto: 'Búsqueda', dibujo: FolderSearch, alTocar: a.listar })}
      </div>
      <h2 class="titulo-seccion">Filtro</h2>
      <div class="entradas">
        ${(Object.keys(filtros) as Filtro[]).map((filtro) => {
          const elegido = elegidos[filtro]?.nombre;
          return entrada({
            texto: elegido ? `${filtros[filtro]}: ${elegido}` : filtros[filtro],
            dibujo: ListFilter,
            alTocar: () => a.elegir(filtro),
          });
        })}
      </div>
    </main>
    <div class="botones pie-proyectos">
      <button class="secundario" @click=${() => a.cambiar({ elegidos: {}, soloPropios: false })}>Limpiar</button>
      <button @click=${a.buscar}>Buscar</button>
    </div>
  </section>
`;

export interface Opciones {
  titulo: string;
  seccion: string;
  opciones?: Opcion[] | undefined;
  leido: boolean;
}

interface AccionesOpciones {
  volver(): void;
  /** Gets nothing for "Ninguno". */
  elegir(codigo?: string, nombre?: string): void;
  reintentar(): void;
}

/** What one filter offers. */
export function vistaOpciones(
  { titulo, seccion, opciones, leido }: Opciones,
  a: AccionesOpciones,
): TemplateResult {
  const opcion = (texto: string, codigo?: string) =>
    html`<button @click=${() => a.elegir(codigo, texto)}>${texto || codigo}</button>`;
  return html`
    <section id="v_menu_2" class="vista" hidden>
      ${cabecera(titulo, { volver: a.volver })}
      <main class="contenido menu-proyectos">
        <h2 class="titulo-seccion">${seccion}</h2>
        <div class="entradas">${opcion('Ninguno')} ${opciones?.map(([codigo, texto]) => opcion(texto, codigo))}</div>
        ${opciones ? (opciones.length ? nothing : vacia('Sin registros')) : noCargado(leido, a.reintentar)}
      </main>
    </section>
  `;
}
