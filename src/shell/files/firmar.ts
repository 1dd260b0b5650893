import { html, type TemplateResult } from 'lit-html';
import { Check } from 'lucide';
import { alerta } from '../dialogs/dialogos.ts';
import { porId } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { crearVista } from '../vista.ts';
import { cabecera } from '../vistas.ts';
import { crearFirma, type Firma } from './firma.ts';
import { type Imagen, nuevaImagen } from './imagenes.ts';

let lienzo: Firma | undefined;

const vistaFirma = crearVista<{ alFirmar(firma: Imagen): void }>('v_firma', (una): TemplateResult => {
  const guardar = () => {
    if (!lienzo || lienzo.vacia()) {
      alerta('Todavía no hay firma. Firma en el recuadro.');
      return;
    }
    vistaFirma.cerrar();
    una.estado.alFirmar(nuevaImagen(lienzo.imagen(), 'Firma'));
  };
  return html`
    <section id="v_firma" class="vista" hidden>
      ${cabecera('Firma', { volver: vistaFirma.cerrar })}
      <main class="contenido">
        <div class="formulario">
          <div id="pn_firma"></div>
          <button id="pn_guardar_firma" class="enviar" @click=${guardar}>${icono(Check)}Guardar firma</button>
        </div>
      </main>
    </section>
  `;
});

/** Opens an empty signature pad. */
export function firmar(alFirmar: (firma: Imagen) => void): void {
  vistaFirma.abrir({ alFirmar });
  lienzo = crearFirma(porId('pn_firma') as HTMLElement, 'undo_firma');
}

export const atras_firma = vistaFirma.cerrar;
export const guardar_firma = (): void => porId('pn_guardar_firma')?.click();
export const undo_firma = (): void => porId('undo_firma')?.click();
