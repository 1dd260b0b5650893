import './externos.css';
import { html, type TemplateResult } from 'lit-html';
import { renglon } from '../list/listado.vistas.ts';
import { textoTamano } from '../numeros.ts';
import { momentoYek } from '../yek.acceso.ts';
import { nombreCopia } from './copias.ts';
import { nombreVisible } from './documentos.vistas.ts';
import type { Externo } from './externos.ts';

/** An attached file, with the box that downloads and opens it; without its number the server can't be asked for it. */
export interface ExternoConCaja {
  externo: Externo;
  caja: HTMLElement | undefined;
}

export const tarjetaExterno = ({ externo, caja }: ExternoConCaja): TemplateResult => html`
  <article class="tarjeta archivo-externo">
    <dl class="renglones">
      ${renglon('Nombre:', html`<strong>${nombreVisible(externo.nombre)}</strong>`)}
      ${renglon('Alias:', caja && nombreCopia({ clave: externo.id, nombre: externo.nombre }))}
      ${renglon('Tamaño:', textoTamano(externo.bytes))} ${renglon('Observación:', externo.comentario)}
      ${renglon('Fecha y hora:', momentoYek(externo.fecha, externo.hora))}
    </dl>
    ${caja}
  </article>
`;
