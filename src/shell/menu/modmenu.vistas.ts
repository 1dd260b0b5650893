import { html, nothing } from 'lit-html';
import { ChevronRight, CircleUserRound, Globe, LogOut, Wifi } from 'lucide';
import { botonAsistente } from '../assistant/asistente.vistas.ts';
import { uxa } from '../assistant/uxa.ts';
import { edicionActual } from '../ediciones.ts';
import { icono } from '../iconos.ts';
import { logo } from '../marca.ts';
import { deUbicacion, link, puede } from './accesos.ts';
import { type Entrada, type Seccion, secciones } from './menu.entradas.ts';
import { seAbre } from './menu.reglas.ts';

interface Usuario {
  foto: string;
  nombre: string;
  cargo: string;
  redLocal: boolean;
  segundaMarca: boolean;
}

const cuentaChat = html`<span id="modmenu_chat_num" class="insignia" hidden>0</span>`;

const enlace = ({ pagina, codigo }: Entrada, contenido: unknown) =>
  html`<a href="#" @click=${(toque: Event) => {
    toque.preventDefault();
    link(pagina, codigo);
  }}>${contenido}</a>`;

/** Whoever may not see where others are isn't even offered it. */
const seOfrece = ({ codigo }: Entrada) => !deUbicacion.includes(codigo) || puede(codigo);

const entradaLista = (entrada: Entrada) =>
  html`<li id=${entrada.codigo} class=${entrada.clases ?? nothing} ?hidden=${!seOfrece(entrada)}>
    ${enlace(entrada, html`<span>${entrada.etiqueta}</span>${entrada.codigo === 'ChatCorp' ? cuentaChat : nothing}`)}
  </li>`;

/** A section without pages to open keeps its place, unseen, because screens name sections by number. */
function seccion({ etiqueta, icono: dibujo, entradas, id, abierta }: Seccion) {
  const hechas = entradas.filter((entrada) => seAbre(entrada, edicionActual()));
  const [unica] = entradas;
  if (!hechas.length) return html`<li hidden></li>`;
  if (entradas.length === 1 && unica)
    return html`<li id=${unica.codigo}>${enlace(unica, html`${icono(dibujo)}<span>${etiqueta}</span>`)}</li>`;
  return html`<li id=${id ?? nothing} class="has-sub ${abierta ? 'active' : ''}" ?hidden=${!hechas.some(seOfrece)}>
    <a href="#" role="button">${icono(dibujo)}<span>${etiqueta}</span>${icono(ChevronRight, 'giro')}</a>
    <ul>${hechas.map(entradaLista)}</ul>
  </li>`;
}

export const vistaMenu = (usuario: Usuario, cerrar: () => void, salir: () => void) => html`
  <div id="modmenu_modal" class="menu-fondo" hidden @click=${cerrar}></div>
  <nav id="modmenu" class="menu contenido" aria-label="Menú principal" inert>
    <header>
      <div id="modmenu_foto" class=${usuario.foto ? nothing : 'sin-foto'}>
        ${
          usuario.foto
            ? html`<img class="modmenu_user_foto" alt="" src="data:image/png;base64,${usuario.foto}" />`
            : icono(CircleUserRound)
        }
      </div>
      <div>
        <strong id="modmenu_nombre">${usuario.nombre}</strong>
        <span id="modmenu_cargo">${usuario.cargo}</span>
      </div>
      <span id="status_red" title=${usuario.redLocal ? 'Red local de la empresa' : 'Internet'}>
        ${icono(usuario.redLocal ? Wifi : Globe)}
      </span>
    </header>
    ${botonAsistente(uxa)}
    <ul id="cssmenu">${secciones.map(seccion)}</ul>
    <button class="salir" @click=${salir}>${icono(LogOut)}<span>Cerrar sesión</span></button>
    <div id="modmenu_logo">${logo(usuario.segundaMarca)}</div>
  </nav>
`;
