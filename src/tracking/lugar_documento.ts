import { html } from 'lit-html';
import { servicioMapas } from '../settings.ts';
import type { Vigente } from '../shell/apertura.ts';
import { elemento, escribir, porId } from '../shell/fragmento.ts';
import { modmapa } from './modmapa.ts';

/**
 * Tells in the detail of a kept document where it was written: its coordinates at once, and the place's name when
 * the map has found it. A tap shows it on the map. Documents without a position hold the word "undefined".
 */
export function mostrarLugar(geo_inicio: unknown, vigente: Vigente): void {
  if (geo_inicio === 'undefined') return escribir('pd_geo', 'Sin Geolocalización');
  const { lat, long, time } = JSON.parse(String(geo_inicio));
  const enlace = elemento(html`
    <button class="enlace" @click=${() => modmapa.fn.pruebas('pd_geo')}>${lat}, ${long}</button>
  `);
  porId('pd_geo')?.replaceChildren(enlace);
  if (!servicioMapas) return;
  modmapa.fn.geo_cords('v_pedido_detalle', lat, long, time, () => {
    const nombre = modmapa.dir?.address_components[0]?.long_name;
    if (vigente() && nombre) enlace.textContent = nombre;
  });
}
