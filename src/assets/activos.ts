import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { crearActivos } from './modactivos.ts';

const activos = crearActivos();

pantalla(html`${activos.vista}`, () => {
  activos.iniciar();
  modulos_reg_navegacion('cslt_actFijos');
  monit_navegacion('');
});
