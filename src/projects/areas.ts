import { html, nothing } from 'lit-html';
import { campo } from '../shell/record/formulario.ts';
import { sesion } from '../shell/sesion.ts';
import { type Area, leerAreas } from './proyectos.datos.ts';

let pedidas: Promise<Area[] | undefined> | undefined;

/** The groups of added fields, asked for once; again only when they didn't come. */
export async function areas(): Promise<Area[] | undefined> {
  pedidas ??= leerAreas();
  const leidas = await pedidas;
  if (!leidas) pedidas = undefined;
  return leidas;
}

/**
 * The group whose fields are shown: the only one, or the one that was chosen on this device. A choice may come from
 * another server.
 */
export const areaElegida = (todas: Area[]): Area | undefined =>
  todas.length === 1 ? todas[0] : todas.find(({ id }) => id === sesion.leer('id_area_regis'));

/** Lets the user choose the group, where there are several. */
export const selectorArea = (todas: Area[], alElegir: () => void): unknown =>
  todas.length > 1
    ? html`<div class="selector-area">
        ${campo({
          id: 'areas_filtrer',
          forma: 'lista',
          etiqueta: 'Área adicional',
          valor: areaElegida(todas)?.id ?? '',
          opciones: todas.map(({ id, nombre }) => [id, nombre]),
          escribir(id) {
            sesion.escribir('id_area_regis', id);
            alElegir();
          },
        })}
      </div>`
    : nothing;
