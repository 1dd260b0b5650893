import './retrato.css';
import { html, type TemplateResult } from 'lit-html';
import type { Peticion } from '../../platform/red.ts';
import { elemento, porId } from '../fragmento.ts';
import { pedirConAnillo } from './fotos.datos.ts';
import { direccionFoto, esBase64 } from './imagenes.ts';

/** The place of a record's picture in its detail. */
export const retrato = (titulo: string, idCaja: string): TemplateResult => html`
  <figure class="retrato" hidden>
    <figcaption class="titulo-seccion">${titulo}</figcaption>
    <div id=${idCaja}></div>
  </figure>
`;

const enCamino = new Map<string, Peticion>();

/**
 * Shows a record's picture, behind a ring while it arrives; without one its place goes. `leer` finds the base64
 * text in the answer. The result is that text, empty when there is no picture or another one was asked for.
 */
export async function cargarRetrato(
  idCaja: string,
  lugar: string,
  leer: (texto: string) => string,
): Promise<string> {
  detenerRetrato(idCaja);
  const caja = porId(idCaja) as HTMLElement;
  const marco = caja.parentElement as HTMLElement;
  marco.hidden = false;
  const peticion = pedirConAnillo(lugar, idCaja);
  enCamino.set(idCaja, peticion);
  const { estado, texto } = await peticion.desenlace;
  if (enCamino.get(idCaja) !== peticion) return '';
  const leida = estado === 200 ? leer(texto) : '';
  const foto = esBase64(leida) ? leida : '';
  marco.hidden = !foto;
  caja.replaceChildren(...(foto ? [elemento(html`<img alt="" src=${direccionFoto(foto)} />`)] : []));
  return foto;
}

/** The detail is left or shows another record: its picture goes, and nobody waits for it any more. */
export function detenerRetrato(idCaja: string): void {
  const peticion = enCamino.get(idCaja);
  enCamino.delete(idCaja);
  peticion?.detener();
  const caja = porId(idCaja);
  caja?.replaceChildren();
  caja?.parentElement?.setAttribute('hidden', '');
}
