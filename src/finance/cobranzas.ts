import { html } from 'lit-html';
import { crearAnalisis } from '../shell/ageing/analisis.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';

pantalla(html``, () => {
  modulos_reg_navegacion('anls_cobrazas');
  crearAnalisis('cobros').abrir('Análisis de Cobranza');
});
