import { html } from 'lit-html';
import { elemento, porId } from '../shell/fragmento.ts';
import { pantalla } from '../shell/pantalla.ts';
import { sesion } from '../shell/sesion.ts';
import { modinv } from './modinv.ts';
import { ponerPrecios } from './productos.datos.ts';

/** A store that shows its products in the digital catalogue, at the prices of its own customer. */
const { vars, fn } = modinv;

vars.callback_pre_render_visual = async (filas) => {
  const condiciones = { vCli_ID: sesion.leer('QS_CLI'), vCli_Lista: sesion.leer('QS_LISTP') };
  if (await ponerPrecios(filas, condiciones)) {
    if (vars.slider_buscar) fn.render_visual('slider_img_busca', 'table_busq_', filas);
    else fn.render_visual('slider_img', 'table_list_', filas);
    porId('barra_buscar')?.toggleAttribute('hidden', !vars.slider_buscar);
    porId('barra_listado')?.toggleAttribute('hidden', vars.slider_buscar);
    vars.slider_buscar = false;
  }
};
vars.producto_agregar_visual = () => {
  const { c1, pu } = JSON.parse(sesion.leer('prod'));
  porId('carrito')?.append(elemento(html`<li>${c1} ${pu}</li>`));
};

/** The store's page adds tabs of its own to the view. */
const agregarPestanas = () =>
  porId('modinv_busqueda')?.append(elemento(html`<nav class="pestanas"><button>Carrito</button></nav>`));

pantalla(html`<ul id="carrito"></ul>`, () =>
  fn.busqueda('', undefined, agregarPestanas, undefined, '&vNoBloq=1'),
);
