import 'leaflet/dist/leaflet.css';
import './mapa.css';
import { control, divIcon, type LatLngLiteral, layerGroup, map, marker, tileLayer } from 'leaflet';
import { html } from 'lit-html';
import { MapPin } from 'lucide';
import { creditoMapa, teselasMapa } from '../settings.ts';
import { elemento } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';

export type Punto = LatLngLiteral;

/** A map in an element of the page, which must be visible when the map is made. */
export class Mapa {
  readonly #mapa;
  readonly #marcas = layerGroup();

  constructor(caja: HTMLElement) {
    // Fading, the last place's name would stand over the next one.
    this.#mapa = map(caja, {
      zoomControl: false,
      attributionControl: creditoMapa !== '',
      fadeAnimation: false,
    });
    // Its own link would lead out of the app.
    this.#mapa.attributionControl?.setPrefix(false);
    if (teselasMapa) tileLayer(teselasMapa, { maxZoom: 19, attribution: creditoMapa }).addTo(this.#mapa);
    control.zoom({ zoomInTitle: 'Acercar', zoomOutTitle: 'Alejar' }).addTo(this.#mapa);
    this.#marcas.addTo(this.#mapa);
  }

  /** Shows the whole world without marks, so that nothing is left of the last place. */
  limpiar(): void {
    this.#marcas.clearLayers();
    this.mover({ lat: 0, lng: 0 }, 2);
  }

  /** Marks a place and tells what it is. */
  marcar(lugar: Punto, titulo: string, detalle = ''): void {
    const globo = marker(lugar, {
      icon: divIcon({
        html: elemento(html`<span>${icono(MapPin)}</span>`),
        className: 'marca-mapa',
        iconSize: [40, 40],
        iconAnchor: [20, 38],
      }),
      alt: titulo,
    })
      .addTo(this.#marcas)
      .bindPopup(elemento(html`<div><strong>${titulo}</strong><p>${detalle}</p></div>`), {
        offset: [0, -30],
        maxWidth: 260,
      })
      .openPopup()
      .getPopup();
    globo?.getElement()?.querySelector('.leaflet-popup-close-button')?.setAttribute('aria-label', 'Cerrar');
  }

  /** Shows where the device is. */
  marcarPropia(lugar: Punto): void {
    const icon = divIcon({ className: 'posicion-propia', iconSize: [20, 20] });
    marker(lugar, { icon, alt: 'Tu posición', interactive: false }).addTo(this.#marcas);
  }

  mover(lugar: Punto, zoom: number): void {
    this.#mapa.invalidateSize();
    this.#mapa.setView(lugar, zoom, { animate: false });
  }
}
