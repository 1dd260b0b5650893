import { html, type TemplateResult } from 'lit-html';
import { Check, X } from 'lucide';
import { enDispositivo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { crearFirma, type Firma } from '../shell/files/firma.ts';
import { elemento, porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { verVista } from '../shell/pila.ts';
import { elegirFoto } from '../shell/record/fotos.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { tiempo } from '../shell/tiempo.ts';
import { cabecera } from '../shell/vistas.ts';
import { ponerValor } from './formulario.campos.ts';
import { aux } from './formulario.ts';

/** What the area of attachments always holds: its title and a word on them. */
const fijos = 2;

/** Adds a picture to the open page. It is neither stored nor sent with the document. */
function adjuntar(direccion: string, clase: 'Imagen' | 'Firma'): void {
  const lugar = porId('pn_adjuntos');
  const ahora = new Date();
  const nombre = `${clase}_${tiempo.fecha(ahora)}_${tiempo.horas(ahora, 2)}`;
  const adjunto = elemento(html`
    <figure class="adjunto">
      <img src=${direccion} alt=${clase} />
      <button
        type="button"
        class="simple"
        aria-label="Quitar"
        @click=${() => {
          adjunto.remove();
          lugar?.toggleAttribute('hidden', lugar.children.length === fijos);
        }}
      >
        ${icono(X)}
      </button>
      <input aria-label="Nombre" autocomplete="off" .value=${nombre} />
    </figure>
  `);
  lugar?.append(adjunto);
  lugar?.removeAttribute('hidden');
  aux.tabs(0);
  adjunto.scrollIntoView({ block: 'center' });
}

let lienzo: Firma | undefined;

export async function imagen_nueva(): Promise<void> {
  if (!enDispositivo) return;
  const foto = await elegirFoto({ camara: [1024, 1024], galeria: [1024, 1024] });
  if (foto) adjuntar(direccionFoto(foto), 'Imagen');
}

/** Marks the icon that was used last. */
export function icons(num: number): void {
  [...(porId('pn_icons')?.children ?? [])].forEach((uno, n) => {
    uno.classList.toggle('activo', n === num);
  });
}

/** Opens an empty signature pad. */
export function firma(): void {
  verVista('v_firma');
  if (lienzo) lienzo.limpiar();
  else lienzo = crearFirma(porId('pn_firma') as HTMLElement, 'undo_firma');
}

export const atras_firma = (): void => verVista('v_pedido_nuevo');

export function guardar_firma(): void {
  atras_firma();
  if (lienzo) adjuntar(lienzo.imagen(), 'Firma');
}

export const undo_firma = (): void => porId('undo_firma')?.click();

/** Reads a product's code with the camera and searches it. */
export async function codigo_barras(buscar: () => void): Promise<void> {
  if (!enDispositivo) return;
  try {
    const codigo = await puente?.camara?.leerCodigo?.();
    if (!codigo) return;
    ponerValor('var_items_busq', codigo);
    buscar();
  } catch (error) {
    ponerValor('var_items_busq', '');
    alerta(`Fallo de escaner: ${error instanceof Error ? error.message : error}`);
  }
}

export const vistaFirma = (): TemplateResult => html`
  <section id="v_firma" class="vista" hidden>
    ${cabecera('Firma', { volver: atras_firma })}
    <main class="contenido">
      <div class="formulario">
        <div id="pn_firma"></div>
        <button class="enviar" @click=${guardar_firma}>${icono(Check)}Guardar firma</button>
      </div>
    </main>
  </section>
`;
