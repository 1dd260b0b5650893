import { html, nothing, type TemplateResult } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { repeat } from 'lit-html/directives/repeat.js';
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
import { edicionActual } from '../shell/ediciones.ts';
import { icono } from '../shell/iconos.ts';
import type { Servidor } from '../shell/servidores.ts';
import type { Comprobacion } from './comprobacion.ts';
import { alEnviar } from './index.vistas.ts';

const verificando = html`${icono(LoaderCircle, 'girando')}Verificando...`;

const resultados: Record<NonNullable<Comprobacion['resultado']>, TemplateResult> = {
  'en linea': html`${icono(CircleCheck, 'bien')}En línea`,
  anticuado: html`${icono(TriangleAlert, 'mal')}Actualice el servidor KIV3`,
  fuera: html`${icono(CircleAlert, 'mal')}Servidor de KIV3 ERP fuera de línea.`,
};

export interface Inicio {
  /** A new device says where to begin. */
  ayuda: boolean;
}

interface DatosInicio extends Inicio {
  incompatible: boolean;
  hayServidores: boolean;
  /** Name of the quick server. */
  rapido?: string;
  comprobacion: Comprobacion;
}

/** What stands under the quick server's name; nothing while all is well. */
function situacion({
  incompatible,
  hayServidores,
  rapido,
  comprobacion: { enCurso, resultado },
}: DatosInicio) {
  const aviso = (texto: string) => html`${icono(TriangleAlert, 'mal')}${texto}`;
  if (incompatible)
    return aviso(`El aplicativo ${edicionActual().clave.toUpperCase()} no es compatible para teléfonos `);
  if (!hayServidores) return aviso('Crea un nuevo Servidor para usar el aplicativo');
  if (rapido === undefined) return aviso('Elige en Servidores con cuál trabajas');
  if (resultado === 'en linea') return undefined;
  return resultado && !enCurso ? resultados[resultado] : verificando;
}

interface AccionesInicio {
  ir_server(): void;
  admin_servidor(): void;
  anadir_servidor(): void;
}

export function vistaInicio(datos: DatosInicio, a: AccionesInicio): TemplateResult {
  const { ayuda, incompatible, hayServidores, rapido, comprobacion } = datos;
  const linea = situacion(datos);
  const abierta = rapido !== undefined && comprobacion.abierta && !incompatible;
  const atenuado = incompatible ? 'opacity: 0.2' : nothing;
  const bodega = edicionActual().edicion === 'warehouses';
  return html`
    <main id="v_inicio" class="vista panel" hidden>
      <p id="server_select" class="elegido">${rapido === undefined ? nothing : `Servidor: ${rapido}`}</p>
      <p id="status_server" class="estado" aria-live="polite" ?hidden=${!linea}>${linea}</p>
      <p id="install_one" class="suave" ?hidden=${!ayuda || bodega}>
        Pide a tu empresa la dirección de su servidor y añádelo aquí.
      </p>
      <p id="install_one_almacen" class="suave" ?hidden=${!ayuda || !bodega}>
        Pide al encargado de bodega la dirección del servidor y añádelo aquí.
      </p>
      <button
        id="b_server"
        style="opacity: ${abierta ? 1 : 0.5}"
        aria-disabled=${!abierta && (incompatible || comprobacion.enCurso)}
        ?hidden=${!hayServidores}
        @click=${a.ir_server}
      >
        Entrar ${icono(ArrowRight)}
      </button>
      <div id="buttons_serv" class="botones">
        <button id="admin_servidores" class="secundario" style=${atenuado} @click=${a.admin_servidor}>
          ${icono(Server)}Servidores
        </button>
        <button
          id="b_anadir_servidor"
          class=${hayServidores ? 'secundario' : ''}
          style=${atenuado}
          @click=${a.anadir_servidor}
        >
          ${icono(Plus)}Añadir
        </button>
      </div>
    </main>
  `;
}

interface Tarjeta extends Servidor {
  rapido: boolean;
  comprobacion: Comprobacion;
}

export interface Administracion {
  /** The card that is marked, and the one whose name is being changed. */
  marcada: string;
  editando: string;
  /** Grows with each drawing, which brings the stored names back into the fields. */
  dibujo: number;
}

interface DatosServidores extends Administracion {
  servidores: Tarjeta[];
}

interface AccionesServidores {
  left_servidores(): void;
  recueperar_conex(): void;
  marcar(serial: string): void;
  editar(serial: string): void;
  guardar(serial: string, alias: string): void;
  eliminar(serial: string): void;
}

export function vistaServidores(datos: DatosServidores, a: AccionesServidores): TemplateResult {
  const rapidas = datos.servidores.filter(({ rapido }) => rapido);
  const otras = datos.servidores.filter(({ rapido }) => !rapido);
  const tarjetas = (unas: Tarjeta[]) =>
    keyed(
      datos.dibujo,
      html`${repeat(
        unas,
        ({ serial }) => serial,
        (una) => tarjeta(una, datos, a),
      )}`,
    );
  return html`
    <main id="v_servidores" class="vista panel" hidden>
      <header>
        <button class="simple" aria-label="Volver" @click=${a.left_servidores}>${icono(ArrowLeft)}</button>
        <h2>Servidores</h2>
        <button class="simple" aria-label="Verificar de nuevo" @click=${a.recueperar_conex}>
          ${icono(RefreshCw)}
        </button>
      </header>
      <div id="v_servidores_opacity" style="opacity: ${rapidas.length ? 1 : 0.8}">
        <h3>Servidor rápido</h3>
        <div id="server_fast" class="ranura" data-vacia="Arrastra aquí el servidor con el que trabajas">${tarjetas(rapidas)}</div>
      </div>
      <h3>Otros servidores</h3>
      <div id="servidores">${tarjetas(otras)}</div>
    </main>
  `;
}

function tarjeta(
  { serial, nombre_server, comprobacion: { enCurso, resultado } }: Tarjeta,
  { marcada, editando }: DatosServidores,
  a: AccionesServidores,
): TemplateResult {
  const abierta = serial === editando;
  const guardar = (toque: Event) => {
    const alias = (toque.currentTarget as Element)
      .closest('article')
      ?.querySelector<HTMLInputElement>('.alias');
    a.guardar(serial, alias?.value ?? '');
  };
  return html`
    <article id="server-${serial}" class="server_card tarjeta ${abierta ? 'editando' : ''}" data-serial=${serial}>
      <span class="my-handle">
        ${icono(GripVertical)}
        <input
          type="radio"
          name="check_servers"
          id="check-${serial}"
          value=${serial}
          aria-label="Último usado"
          .checked=${serial === marcada}
          @change=${() => a.marcar(serial)}
        />
      </span>
      <div class="datos" @click=${() => a.marcar(serial)}>
        <input class="alias" aria-label="Nombre del servidor" ?readonly=${!abierta} .value=${nombre_server} />
        <p class="estado">${enCurso || !resultado ? verificando : resultados[resultado]}</p>
      </div>
      <button class="simple engranaje" aria-label="Editar servidor" @click=${() => a.editar(serial)}>
        ${icono(Settings)}
      </button>
      <div class="edicion">
        <button class="simple mal" aria-label="Eliminar servidor" @click=${() => a.eliminar(serial)}>
          ${icono(Trash2)}
        </button>
        <button class="simple" aria-label="Cerrar sin guardar" @click=${() => a.editar('')}>${icono(X)}</button>
        <button class="simple bien" aria-label="Guardar nombre" @click=${guardar}>${icono(Check)}</button>
      </div>
    </article>
  `;
}

export interface Alta {
  alias: string;
  direccion: string;
  aviso: string;
  /** The labels edition knows its server's address. */
  soloAlias: boolean;
}

interface AccionesAlta {
  escribir(cambios: Partial<Alta>): void;
  aceptar_anadir_servidor(): void;
  cancelar_anadir_servidor(): void;
}

export function vistaServidorNuevo(
  { alias, direccion, aviso, soloAlias }: Alta,
  a: AccionesAlta,
): TemplateResult {
  const completo = alias !== '' && (soloAlias || direccion !== '');
  return html`
    <main id="v_servidor_nuevo" class="vista panel" hidden><form novalidate @submit=${alEnviar(a.aceptar_anadir_servidor)}>
      <h2>Añadir servidor</h2>
      <label>
        Nombre
        <input
          id="servidor_alias"
          autocomplete="off"
          placeholder="Nombre servidor"
          .value=${alias}
          @input=${({ target }: Event) => a.escribir({ alias: (target as HTMLInputElement).value })}
        />
      </label>
      <label id="servidor_direccion" ?hidden=${soloAlias}>
        Dirección
        <input
          id="servidor_ip"
          type="url"
          inputmode="url"
          autocomplete="off"
          autocapitalize="none"
          placeholder="servidor.miempresa.com:8080"
          .value=${direccion}
          @input=${({ target }: Event) => a.escribir({ direccion: (target as HTMLInputElement).value })}
        />
      </label>
      <p id="error_anadir_servidor" class="error" role="alert">${aviso}</p>
      <div class="botones">
        <button id="b_cancelar_anadir_servidor" type="button" class="secundario" @click=${a.cancelar_anadir_servidor}>
          Cancelar
        </button>
        <button id="b_aceptar_anadir_servidor" class=${completo ? 'completo' : ''}>Aceptar</button>
      </div>
    </form></main>
  `;
}
