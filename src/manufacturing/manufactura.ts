import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { renderitem } from './detalle.ts';
import { crearOrdenes } from './ordenes.ts';

const ordenes = crearOrdenes((id) => renderitem(id, false));

pantalla(html`${ordenes.vista}`, () => {
  ordenes.iniciar();
  modulos_reg_navegacion('monit_manufact');
  monit_navegacion('');
});
