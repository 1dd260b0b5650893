import './imagenes.css';
import { html, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { X } from 'lucide';
import { icono } from '../iconos.ts';
import { elegirFoto } from '../record/fotos.ts';
import { direccionFoto } from '../record/imagenes.ts';
import { tiempo } from '../tiempo.ts';

/** A picture on the open page. It is neither stored nor sent with the document. */
export interface Imagen {
  direccion: string;
  clase: 'Imagen' | 'Firma';
  nombre: string;
}

export function nuevaImagen(direccion: string, clase: Imagen['clase']): Imagen {
  const ahora = new Date();
  return { direccion, clase, nombre: `${clase}_${tiempo.fecha(ahora)}_${tiempo.horas(ahora, 2)}` };
}

/** Takes or chooses a picture; nothing when the user gave up. */
export async function tomarImagen(): Promise<Imagen | undefined> {
  const foto = await elegirFoto({ camara: [1024, 1024], galeria: [1024, 1024] });
  return foto ? nuevaImagen(direccionFoto(foto), 'Imagen') : undefined;
}

/** The pictures beside a form, each with its name. */
export const vistaImagenes = (
  imagenes: Imagen[],
  cambiar: (nuevas: Imagen[]) => void,
): TemplateResult => html`
  <section id="pn_adjuntos" class="adjuntos" ?hidden=${!imagenes.length}>
    <h2 class="titulo-seccion">Adjuntos</h2>
    <p class="suave">Se quedan en esta pantalla; no se envían con el documento.</p>
    ${repeat(
      imagenes,
      (una) => una,
      (una) => html`
        <figure class="adjunto">
          <img src=${una.direccion} alt=${una.clase} />
          <button
            type="button"
            class="simple"
            aria-label="Quitar"
            @click=${() => cambiar(imagenes.filter((otra) => otra !== una))}
          >
            ${icono(X)}
          </button>
          <input
            aria-label="Nombre"
            autocomplete="off"
            .value=${una.nombre}
            @input=${({ target }: Event) => {
              una.nombre = (target as HTMLInputElement).value;
            }}
          />
        </figure>
      `,
    )}
  </section>
`;
