import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { monit_navegacion } from '../shell/registros.ts';
import { modlistgast } from './modlistgast.ts';

pantalla(html`${modlistgast.vista}`, () => {
  monit_navegacion('');
  modlistgast.fn.iniciar();
});
