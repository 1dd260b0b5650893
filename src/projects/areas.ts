import { html, nothing } from 'lit-html';
import { campo } from '../shell/record/formulario.ts';
import { sesion } from '../shell/sesion.ts';
import { type Area, leerAreas, leerCampos } from './proyectos.datos.ts';

/** Asks for something once; again only when it didn't come. */
export function recordar<T>(leer: (clave: string) => Promise<T | undefined>) {
  const pedidos = new Map<string, Promise<T | undefined>>();
  return (clave = ''): Promise<T | undefined> => {
    const pedido = pedidos.get(clave) ?? leer(clave);
    pedidos.set(clave, pedido);
    pedido.then((leido) => leido ?? pedidos.delete(clave));
    return pedido;
  };
}

/** The groups of added fields. */
export const areas = recordar<Area[]>(leerAreas);

/** The names of a group's fields. */
export const camposDe = recordar(leerCampos);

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
