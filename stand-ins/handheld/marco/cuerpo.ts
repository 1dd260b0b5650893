import { html, nothing } from 'lit-html';
import {
  BatteryMedium,
  ChevronLeft,
  Circle,
  Menu,
  RotateCw,
  ScanBarcode,
  SlidersHorizontal,
  Wifi,
  WifiOff,
} from 'lucide';
import { ediciones } from '../../../src/shell/ediciones.ts';
import { icono } from '../../../src/shell/iconos.ts';
import { logo } from '../../../src/shell/marca.ts';
import { modelo } from '../modelos.ts';
import { vistaCamara } from './camara.ts';
import { abrirApp, ajustar, aparato, marco } from './marco.ts';
import { leerMuestra } from './muestras.ts';
import { vistaVisor } from './visor.ts';

/** The device as it lies on the table, with whatever its system shows over the app. */
export function cuerpo() {
  const { plataforma, forma } = aparato.opciones;
  const { barra, delante, orientacion, presentacion } = aparato.estado;
  const [ancho, alto] = modelo(plataforma, forma).pantalla;
  const acostado = marco.girado && orientacion === 'libre';
  const [x, y] = acostado ? [alto, ancho] : [ancho, alto];
  return html`
    <main class="mesa">
      <div
        class="aparato ${plataforma} ${forma} ${acostado ? 'acostado' : ''}"
        style="--ancho: ${x}px; --alto: ${y}px; --escala: ${escala(x, y, forma === 'terminal')}"
      >
        <div class="pantalla">
          ${barraEstado(delante && !presentacion ? barra : '')}
          <div class="app">
            ${marco.app} ${delante ? nothing : escritorio()} ${presentacion && delante ? portada() : nothing}
            ${vistaCamara()} ${vistaVisor()} ${marco.aviso ? notificacion() : nothing}
          </div>
          ${plataforma === 'Android' ? navegacion() : html`<button class="raya" aria-label="Ir al inicio del aparato" @click=${apartar}></button>`}
        </div>
        ${forma === 'terminal' ? teclaLectora() : nothing}
      </div>
      <button class="girar" @click=${() => ajustar({ girado: !marco.girado })}>${icono(RotateCw)} Girar</button>
    </main>
    <button class="abrir-panel" aria-label="Abrir el panel del aparato" @click=${() => ajustar({ panelAbierto: true })}>
      ${icono(SlidersHorizontal)}
    </button>
  `;
}

const anchoPanel = 392;
const margen = 72;

/** The screen keeps its real size in points; a device too large for the table is drawn smaller. */
function escala(ancho: number, alto: number, conTeclas: boolean): number {
  const sitio = [
    (innerWidth - anchoPanel - margen) / ancho,
    (innerHeight - margen) / (alto + (conTeclas ? 110 : 0)),
  ];
  return Math.min(1, ...sitio);
}

const apartar = () => aparato.apartar();

function barraEstado(fondo: string) {
  const hora = new Date().toLocaleTimeString('es', { hour: '2-digit', minute: '2-digit', hour12: false });
  return html`
    <div class="barra" style="background: ${fondo || 'transparent'}; color: ${esClaro(fondo) ? '#111' : '#fff'}">
      <span>${hora}</span>
      <span>${icono(aparato.estado.red ? Wifi : WifiOff)} ${icono(BatteryMedium)}</span>
    </div>
  `;
}

function esClaro(color: string): boolean {
  const [r = 0, g = 0, b = 0] = (color.match(/[\da-f]{2}/gi) ?? []).map((par) => Number.parseInt(par, 16));
  return r * 0.3 + g * 0.59 + b * 0.11 > 160;
}

const navegacion = () => html`
  <nav class="teclas" aria-label="Botones del aparato">
    <button aria-label="Atrás" title="Atrás" @click=${() => aparato.atras()}>${icono(ChevronLeft)}</button>
    <button aria-label="Inicio" title="Inicio del aparato" @click=${apartar}>${icono(Circle)}</button>
    <button aria-label="Menú" title="Botón de menú" @click=${() => aparato.menu()}>${icono(Menu)}</button>
  </nav>
`;

const teclaLectora = () => html`
  <button class="tecla-lectora" ?disabled=${!aparato.estado.lectorAbierto} @click=${leerMuestra}>
    ${icono(ScanBarcode)} ${aparato.estado.lectorAbierto ? 'Leer' : 'Lector cerrado'}
  </button>
`;

const edicion = () => ediciones.find(({ clave }) => clave === aparato.opciones.edicion);

const portada = () => html`
  <div class="portada" @click=${() => aparato.cambiar({ presentacion: false })}>
    ${logo(edicion()?.segundaMarca === true)}
    <p>${edicion()?.nombre}</p>
  </div>
`;

const escritorio = () => html`
  <div class="escritorio">
    <button class="icono-app" @click=${() => aparato.reanudar()}>
      <span class="dibujo" aria-hidden="true">${edicion()?.nombre.charAt(0)}</span>
      ${aparato.estado.insignia ? html`<span class="insignia">${aparato.estado.insignia}</span>` : nothing}
      ${edicion()?.nombre}
    </button>
    <button class="cerrar-app" @click=${abrirApp}>Cerrar la app y abrirla de nuevo</button>
  </div>
`;

function notificacion() {
  const tocar = () => {
    ajustar({ aviso: false });
    aparato.avisar({ tocado: true });
  };
  return html`
    <button class="notificacion" @click=${tocar}>
      <strong>${edicion()?.nombre}</strong>
      Tienes un mensaje nuevo
    </button>
  `;
}
