/*
 * Builds the login's screens as lit-html templates: the brand header, the form for user and
 * password, and the form for company and branch. They keep no state: each takes plain data, draws
 * it, and hands what is typed or pressed to the callbacks it was given. What was typed comes back
 * in the data of the next drawing. Both forms carry a fixed `hidden`, so drawing one doesn't show
 * it, and drawing it again doesn't hide it once that attribute has been removed.
 */
import { html, type TemplateResult } from 'lit-html';
import { ArrowLeft, ArrowRight, LoaderCircle } from 'lucide';
import type { Sucursal } from '../shell/company/empresa.datos.ts';
import type { Edicion } from '../shell/ediciones.ts';
import { icono } from '../shell/iconos.ts';
import { logo } from '../shell/marca.ts';

/** Runs a form's action on its button and on the keyboard's Enter alike. */
export const alEnviar = (accion: () => void) => (envio: Event) => {
  // Without this the browser would submit the form itself and load the page anew, losing what was
  // typed.
  envio.preventDefault();
  accion();
};

/**
 * Serves text fields and selects, whose value is a string. The checkbox needs `checked`, so it has
 * a handler of its own.
 */
const alEscribir = (escribir: (valor: string) => void) => (cambio: Event) =>
  escribir((cambio.target as HTMLInputElement | HTMLSelectElement).value);

export const vistaMarca = ({ nombre, segundaMarca }: Edicion): TemplateResult => html`
  <header class="marca">
    <div id="modmenu_logo">${logo(segundaMarca === true)}</div>
    <p id="name_app">${nombre}</p>
  </header>
`;

/** What is typed to log in. */
export interface Credenciales {
  userid: string;
  usuario: string;
  contra: string;
  recordar: boolean;
}

/**
 * The data has to follow each keystroke. lit-html compares a `.value` with the one it drew last,
 * not with the field: drawing '' again after 'ana' was typed leaves 'ana' standing.
 */
export interface Formulario extends Credenciales {
  /** The server that they are for. */
  serial: string;
  /** The labels edition knows no user codes. */
  etiquetas: boolean;
  /** A login is under way: the next button takes the whole row and no further press. */
  ocupado: boolean;
  aviso: string;
}

/**
 * These are passed on detached from their object, so an implementation can't count on `this` being
 * it. `escribir` gets just the field that changed, to be merged with the rest.
 */
interface AccionesUsuario {
  escribir(cambios: Partial<Credenciales>): void;
  login_user(): void;
  ver_servidores(): void;
}

/**
 * Atrás has `type="button"`, which leaves Siguiente as the form's submit button, also for Enter.
 * The code field is hidden rather than left out, so it stays bound to `userid` in the labels
 * edition too.
 */
export const vistaUsuario = (f: Formulario, a: AccionesUsuario): TemplateResult => html`
  <main id="v_usuario" class="vista panel" hidden><form novalidate @submit=${alEnviar(a.login_user)}>
    <h2>Iniciar sesión</h2>
    <label id="campo_userid" ?hidden=${f.etiquetas}>
      Código
      <input
        id="userid"
        inputmode="numeric"
        autocomplete="off"
        .value=${f.userid}
        @input=${alEscribir((userid) => a.escribir({ userid }))}
      />
    </label>
    <label>
      Usuario
      <input
        id="usuario"
        autocomplete="username"
        autocapitalize="none"
        autocorrect="off"
        .value=${f.usuario}
        @input=${alEscribir((usuario) => a.escribir({ usuario }))}
      />
    </label>
    <label>
      Contraseña
      <input
        id="contra"
        type="password"
        autocomplete="current-password"
        .value=${f.contra}
        @input=${alEscribir((contra) => a.escribir({ contra }))}
      />
    </label>
    <label class="marca-si">
      <input
        id="recordarme"
        type="checkbox"
        .checked=${f.recordar}
        @change=${({ target }: Event) => a.escribir({ recordar: (target as HTMLInputElement).checked })}
      />
      Recordar contraseña
    </label>
    <p id="error4" class="error" role="alert">${f.aviso}</p>
    <div class="botones">
      <button id="batras" type="button" class="secundario" ?hidden=${f.ocupado} @click=${a.ver_servidores}>
        ${icono(ArrowLeft)}Atrás
      </button>
      <button id="bsiguiente" aria-busy=${f.ocupado}>
        Siguiente ${f.ocupado ? icono(LoaderCircle, 'girando') : icono(ArrowRight)}
      </button>
    </div>
  </form></main>
`;

/**
 * `sucursales` and `falta` together give four states. Missing and '' shows the loading text;
 * missing with a reason shows the reason and Reintentar; a list with a reason shows the reason
 * alone; a list and '' hides the line. An empty list counts as arrived.
 */
export interface Eleccion {
  empresas: Sucursal[];
  empresa: string;
  /** Those of the chosen company; missing while they are on their way. */
  sucursales?: Sucursal[];
  /**
   * A code that `sucursales` lacks draws a blank option; otherwise the browser would show the
   * first branch as if it had been chosen.
   */
  sucursal: string;
  /** Why there are none. */
  falta: string;
  aviso: string;
}

/**
 * Reintentar calls `cambiarEmpresa` with the code already chosen, so an unchanged code must load
 * the branches again.
 */
interface AccionesEmpresa {
  cambiarEmpresa(codigo: string): void;
  cambiarSucursal(codigo: string): void;
  login_empresa(): void;
  atras_usuarios(): void;
}

/** A code that isn't in the list leaves it without a choice. */
const opciones = (lista: Sucursal[], elegida: string) => html`
  ${lista.some(({ codigo }) => codigo === elegida) || !lista.length ? '' : html`<option value="" hidden selected></option>`}
  ${lista.map(({ codigo, nombre }) => html`<option value=${codigo} .selected=${codigo === elegida}>${nombre || codigo}</option>`)}
`;

export const vistaEmpresa = (e: Eleccion, a: AccionesEmpresa): TemplateResult => html`
  <main id="v_empresa" class="vista panel" hidden><form novalidate @submit=${alEnviar(a.login_empresa)}>
    <h2>¿Dónde trabajas hoy?</h2>
    <label>
      Empresa
      <select id="emp" @change=${alEscribir(a.cambiarEmpresa)}>${opciones(e.empresas, e.empresa)}</select>
    </label>
    <label>
      Sucursal
      <select id="suc" @change=${alEscribir(a.cambiarSucursal)}>${opciones(e.sucursales ?? [], e.sucursal)}</select>
    </label>
    <p id="estado_suc" class="suave" aria-live="polite" ?hidden=${e.sucursales && !e.falta}>
      ${e.falta || 'Cargando sucursales...'}
      <button
        type="button"
        class="secundario"
        ?hidden=${e.sucursales || !e.falta}
        @click=${() => a.cambiarEmpresa(e.empresa)}
      >
        Reintentar
      </button>
    </p>
    <p id="error5" class="error" role="alert">${e.aviso}</p>
    <div id="buttos_empresa" class="botones">
      <button type="button" class="secundario" @click=${a.atras_usuarios}>${icono(ArrowLeft)}Atrás</button>
      <button id="b_empresa">Entrar ${icono(ArrowRight)}</button>
    </div>
  </form></main>
`;
