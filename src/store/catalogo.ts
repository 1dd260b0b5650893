import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { abrirTienda } from './tienda.ts';

pantalla(html``, () => abrirTienda());
