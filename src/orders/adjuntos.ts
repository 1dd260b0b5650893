import { html, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { Check, X } from 'lucide';
import { enDispositivo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { crearFirma, type Firma } from '../shell/files/firma.ts';
import { porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { elegirFoto } from '../shell/record/fotos.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { tiempo } from '../shell/tiempo.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';

/** A picture on the open page. It is neither stored nor sent with the document. */
export interface Adjunto {
  direccion: string;
  clase: 'Imagen' | 'Firma';
  nombre: string;
}

function nuevo(direccion: string, clase: Adjunto['clase']): Adjunto {
  const ahora = new Date();
  return { direccion, clase, nombre: `${clase}_${tiempo.fecha(ahora)}_${tiempo.horas(ahora, 2)}` };
}

/** Takes or chooses a picture; nothing when the user gave up. */
export async function tomarImagen(): Promise<Adjunto | undefined> {
  const foto = enDispositivo && (await elegirFoto({ camara: [1024, 1024], galeria: [1024, 1024] }));
  return foto ? nuevo(direccionFoto(foto), 'Imagen') : undefined;
}

/** Reads a product's code with the camera; nothing when there is none. */
export async function leerProducto(): Promise<string | undefined> {
  try {
    return enDispositivo ? await puente?.camara?.leerCodigo?.() : undefined;
  } catch (error) {
    alerta(`Fallo de escaner: ${error instanceof Error ? error.message : error}`);
    return undefined;
  }
}

let lienzo: Firma | undefined;

const vistaFirma = crearVista<{ alFirmar(firma: Adjunto): void }>('v_firma', (una): TemplateResult => {
  const guardar = () => {
    vistaFirma.cerrar();
    if (lienzo) una.estado.alFirmar(nuevo(lienzo.imagen(), 'Firma'));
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
export function firmar(alFirmar: (firma: Adjunto) => void): void {
  vistaFirma.abrir({ alFirmar });
  if (lienzo) lienzo.limpiar();
  else lienzo = crearFirma(porId('pn_firma') as HTMLElement, 'undo_firma');
}

export const atras_firma = vistaFirma.cerrar;
export const guardar_firma = (): void => porId('pn_guardar_firma')?.click();
export const undo_firma = (): void => porId('undo_firma')?.click();

/** The attachments of the page; a document that is begun later finds them still there. */
export const vistaAdjuntos = (
  adjuntos: Adjunto[],
  cambiar: (nuevos: Adjunto[]) => void,
): TemplateResult => html`
  <section id="pn_adjuntos" class="adjuntos" ?hidden=${!adjuntos.length}>
    <h2 class="titulo-seccion">Adjuntos</h2>
    <p class="suave">Se quedan en esta pantalla; no se envían con el documento.</p>
    ${repeat(
      adjuntos,
      (uno) => uno,
      (uno) => html`
        <figure class="adjunto">
          <img src=${uno.direccion} alt=${uno.clase} />
          <button
            type="button"
            class="simple"
            aria-label="Quitar"
            @click=${() => cambiar(adjuntos.filter((otro) => otro !== uno))}
          >
            ${icono(X)}
          </button>
          <input
            aria-label="Nombre"
            autocomplete="off"
            .value=${uno.nombre}
            @input=${({ target }: Event) => {
              uno.nombre = (target as HTMLInputElement).value;
            }}
          />
        </figure>
      `,
    )}
  </section>
`;
