import 'leaflet/dist/leaflet.css';
import './mapa.css';
import {
  canvas,
  circle,
  control,
  divIcon,
  type LatLngLiteral,
  latLngBounds,
  layerGroup,
  type Marker,
  map,
  marker,
  polyline,
  tileLayer,
} from 'leaflet';
import { html, type TemplateResult } from 'lit-html';
import { MapPin } from 'lucide';
import { creditoMapa, teselasMapa } from '../../entorno.ts';
import { posicionActual } from '../../platform/posicion.ts';
import { elemento } from '../fragmento.ts';
import { icono } from '../iconos.ts';

export type Punto = LatLngLiteral;

const inicial: Punto = { lat: 0, lng: 0 };

/** A mark of the page's own drawing, whose foot stands on the place. */
export interface Marca {
  dibujo: TemplateResult;
  clase?: string;
  /** Width and height, in pixels. */
  medida: [ancho: number, alto: number];
  titulo: string;
  /** What a tap on it tells. */
  globo?: () => TemplateResult;
}

/** A map in an element of the page, which must be visible when the map is made. */
export class Mapa {
  readonly #mapa;
  readonly #marcas = layerGroup();
  #propia: Marker | undefined;

  constructor(caja: HTMLElement) {
    // Fading, the last place's name would stand over the next one.
    this.#mapa = map(caja, {
      zoomControl: false,
      attributionControl: creditoMapa !== '',
      fadeAnimation: false,
      // Thousands of pieces of a track are one picture.
      renderer: canvas({ padding: 0.5 }),
    });
    // Its own link would lead out of the app.
    this.#mapa.attributionControl?.setPrefix(false);
    if (teselasMapa) tileLayer(teselasMapa, { maxZoom: 19, attribution: creditoMapa }).addTo(this.#mapa);
    control.zoom({ zoomInTitle: 'Acercar', zoomOutTitle: 'Alejar' }).addTo(this.#mapa);
    this.#marcas.addTo(this.#mapa);
  }

  /** Shows the whole world without marks, so that nothing is left of the last place. */
  limpiar(centro = inicial): void {
    this.#marcas.clearLayers();
    this.mover(centro, 2);
  }

  /** Marks a place and tells what it is. */
  marcar(lugar: Punto, titulo: string, detalle = ''): void {
    this.poner(lugar, {
      dibujo: html`${icono(MapPin)}`,
      clase: 'marca-mapa',
      medida: [40, 40],
      titulo,
      globo: () => html`<strong>${titulo}</strong><p>${detalle}</p>`,
    }).openPopup();
  }

  /** Puts a mark on the map. The result can be opened, or taken away. */
  poner(lugar: Punto, { dibujo, clase = '', medida, titulo, globo }: Marca): Marker {
    const [ancho, alto] = medida;
    const icon = divIcon({
      html: elemento(html`<div>${dibujo}</div>`),
      className: clase,
      iconSize: medida,
      iconAnchor: [ancho / 2, alto],
    });
    const puesta = marker(lugar, { icon, alt: titulo, title: titulo }).addTo(this.#marcas);
    if (globo)
      puesta
        .bindPopup(() => elemento(html`<div class="globo-mapa">${globo()}</div>`), {
          offset: [0, 10 - alto],
          maxWidth: 280,
        })
        .on('popupopen', ({ popup }) =>
          popup
            .getElement()
            ?.querySelector('.leaflet-popup-close-button')
            ?.setAttribute('aria-label', 'Cerrar'),
        );
    return puesta;
  }

  /** Draws a way. Later ones lie above earlier ones. */
  trazar(puntos: Punto[], color: string): void {
    polyline(puntos, { color, weight: 7, opacity: 1, interactive: false, smoothFactor: 1 }).addTo(
      this.#marcas,
    );
  }

  /** Marks the ground around a place, so many metres wide. */
  rodear(lugar: Punto, radius: number, color: string): void {
    circle(lugar, {
      radius,
      color,
      weight: 2,
      opacity: 0.9,
      fillColor: color,
      fillOpacity: 0.2,
      interactive: false,
    }).addTo(this.#marcas);
  }

  /** Shows all places at once, no nearer than a zoom. */
  encuadrar(puntos: Punto[], zoom: number): void {
    this.#mapa.invalidateSize();
    if (puntos.length)
      this.#mapa.fitBounds(latLngBounds(puntos), {
        maxZoom: zoom,
        animate: false,
        paddingTopLeft: [32, 72],
        paddingBottomRight: [32, 32],
      });
  }

  /** Shows where the device is, if it tells, whatever else is drawn then. */
  async verPropia(): Promise<void> {
    const propia = await posicionActual(10_000);
    if (!propia) return;
    const icon = divIcon({ className: 'posicion-propia', iconSize: [20, 20] });
    this.#propia?.remove();
    this.#propia = marker([propia.lat, propia.long], { icon, interactive: false, keyboard: false });
    const marca = this.#propia.addTo(this.#mapa).getElement();
    marca?.setAttribute('role', 'img');
    marca?.setAttribute('aria-label', 'Tu posición');
  }

  mover(lugar: Punto, zoom: number): void {
    this.#mapa.invalidateSize();
    this.#mapa.setView(lugar, zoom, { animate: false });
  }
}
