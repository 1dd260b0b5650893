import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { modlistgast } from './modlistgast.ts';

pantalla(html`${modlistgast.vista}`, () => {
  modlistgast.fn.iniciar();
});
