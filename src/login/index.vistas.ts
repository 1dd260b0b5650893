import { html, type TemplateResult } from 'lit-html';
import {
  ArrowLeft,
  ArrowRight,
  Check,
  CircleAlert,
  CircleCheck,
  GripVertical,
  LoaderCircle,
  Plus,
  RefreshCw,
  Server,
  Settings,
  Trash2,
  TriangleAlert,
  X,
} from 'lucide';
import { icono } from '../shell/iconos.ts';
import type { Servidor } from '../shell/servidores.ts';

export interface Acciones {
  ir_server(): void;
  admin_servidor(): void;
  left_servidores(): void;
  recueperar_conex(): void;
  anadir_servidor(): void;
  check_anadir_server(): void;
  aceptar_anadir_servidor(): void;
  cancelar_anadir_servidor(): void;
  login_user(): void;
  ver_servidores(): void;
  cambiarEmpresa(): void;
  login_empresa(): void;
  atras_usuarios(): void;
}

/** Runs a form's action on its button and on the keyboard's Enter alike. */
const alEnviar = (accion: () => void) => (envio: Event) => {
  envio.preventDefault();
  accion();
};

export const verificando = () => html`${icono(LoaderCircle, 'girando')}Verificando...`;
export const enLinea = () => html`${icono(CircleCheck, 'bien')}En linea`;
export const aviso = (texto: string) => html`${icono(TriangleAlert, 'mal')}${texto}`;
export const anticuado = () => aviso('Actualize el servidor KIV3');
export const fueraDeLinea = () => html`${icono(CircleAlert, 'mal')}Servidor de KIV3 ERP fuera de linea.`;

export const vistaLogin = (a: Acciones) => html`
  <main class="login">
    <div class="marca">
      <div id="modmenu_logo"></div>
      <p id="name_app"></p>
    </div>

    <section id="v_inicio" class="panel" hidden>
      <p id="server_select" class="elegido"></p>
      <p id="status_server" class="estado" aria-live="polite">${verificando()}</p>
      <p id="install_one" class="suave" hidden>Pide a tu empresa la dirección de su servidor y añádelo aquí.</p>
      <p id="install_one_almacen" class="suave" hidden>
        Pide al encargado de bodega la dirección del servidor y añádelo aquí.
      </p>
      <button id="b_server" style="opacity: 0.5" @click=${a.ir_server}>Entrar ${icono(ArrowRight)}</button>
      <div id="buttons_serv" class="botones">
        <button id="admin_servidores" class="secundario" @click=${a.admin_servidor}>
          ${icono(Server)}Servidores
        </button>
        <button id="b_anadir_servidor" class="secundario" @click=${a.anadir_servidor}>${icono(Plus)}Añadir</button>
      </div>
    </section>

    <section id="v_servidores" class="panel" hidden>
      <header>
        <button class="simple" aria-label="Volver" @click=${a.left_servidores}>${icono(ArrowLeft)}</button>
        <h2>Servidores</h2>
        <button class="simple" aria-label="Verificar de nuevo" @click=${a.recueperar_conex}>
          ${icono(RefreshCw)}
        </button>
      </header>
      <div id="v_servidores_opacity">
        <h3>Servidor rápido</h3>
        <div id="server_fast" class="ranura" data-vacia="Arrastra aquí el servidor con el que trabajas"></div>
      </div>
      <h3>Otros servidores</h3>
      <div id="servidores"></div>
    </section>

    <form id="v_servidor_nuevo" class="panel" novalidate hidden @submit=${alEnviar(a.aceptar_anadir_servidor)}>
      <h2>Añadir servidor</h2>
      <label>
        Nombre
        <input id="servidor_alias" autocomplete="off" placeholder="Nombre servidor" @input=${a.check_anadir_server} />
      </label>
      <label id="servidor_direccion">
        Dirección
        <input
          id="servidor_ip"
          type="url"
          inputmode="url"
          autocomplete="off"
          autocapitalize="none"
          placeholder="servidor.miempresa.com:8080"
          @input=${a.check_anadir_server}
        />
      </label>
      <p id="error_anadir_servidor" class="error" role="alert"></p>
      <div class="botones">
        <button id="b_cancelar_anadir_servidor" type="button" class="secundario" @click=${a.cancelar_anadir_servidor}>
          Cancelar
        </button>
        <button id="b_aceptar_anadir_servidor">Aceptar</button>
      </div>
    </form>

    <form id="v_usuario" class="panel" novalidate hidden @submit=${alEnviar(a.login_user)}>
      <h2>Iniciar sesión</h2>
      <label id="campo_userid">Código <input id="userid" inputmode="numeric" autocomplete="off" /></label>
      <label>Usuario <input id="usuario" autocomplete="username" autocapitalize="none" /></label>
      <label>Contraseña <input id="contra" type="password" autocomplete="current-password" /></label>
      <label class="marca-si"><input id="recordarme" type="checkbox" />Recordar contraseña</label>
      <p id="error4" class="error" role="alert"></p>
      <div class="botones">
        <button id="batras" type="button" class="secundario" @click=${a.ver_servidores}>${icono(ArrowLeft)}Atrás</button>
        <button id="bsiguiente">
          Siguiente ${icono(ArrowRight, 'si-libre')}${icono(LoaderCircle, 'girando si-ocupado')}
        </button>
      </div>
    </form>

    <form id="v_empresa" class="panel" novalidate hidden @submit=${alEnviar(a.login_empresa)}>
      <h2>¿Dónde trabajas hoy?</h2>
      <label>Empresa <select id="emp" @change=${a.cambiarEmpresa}></select></label>
      <label>Sucursal <select id="suc"></select></label>
      <p id="estado_suc" class="suave" aria-live="polite"></p>
      <p id="error5" class="error" role="alert"></p>
      <div id="buttos_empresa" class="botones">
        <button type="button" class="secundario" @click=${a.atras_usuarios}>${icono(ArrowLeft)}Atrás</button>
        <button id="b_empresa">Entrar ${icono(ArrowRight)}</button>
      </div>
    </form>

    <section id="splash" class="presentacion" hidden>
      <div id="logo_app"></div>
      ${icono(LoaderCircle, 'girando')}
      <p id="splash_estado" aria-live="polite"></p>
      <p id="splash_server" class="suave"></p>
    </section>
  </main>
`;

export interface AccionesTarjeta {
  marcar(): void;
  editar(): void;
  cerrar(): void;
  guardar(alias: string): void;
  eliminar(): void;
}

export const tarjetaServidor = (
  { serial, nombre_server }: Servidor,
  a: AccionesTarjeta,
): TemplateResult => html`
  <article id="server-${serial}" class="server_card tarjeta" data-serial=${serial}>
    <span class="my-handle">
      ${icono(GripVertical)}
      <input type="radio" name="check_servers" id="check-${serial}" value=${serial} aria-label="Último usado" />
    </span>
    <div class="datos" @click=${a.marcar}>
      <input class="alias" aria-label="Nombre del servidor" readonly .value=${nombre_server} />
      <p class="estado">${verificando()}</p>
    </div>
    <button class="simple engranaje" aria-label="Editar servidor" @click=${a.editar}>${icono(Settings)}</button>
    <div class="edicion">
      <button class="simple mal" aria-label="Eliminar servidor" @click=${a.eliminar}>${icono(Trash2)}</button>
      <button class="simple" aria-label="Cerrar sin guardar" @click=${a.cerrar}>${icono(X)}</button>
      <button
        class="simple bien"
        aria-label="Guardar nombre"
        @click=${(toque: Event) =>
          a.guardar(
            (toque.currentTarget as Element).closest('article')?.querySelector<HTMLInputElement>('.alias')
              ?.value ?? '',
          )}
      >
        ${icono(Check)}
      </button>
    </div>
  </article>
`;
