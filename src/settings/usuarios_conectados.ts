import { html } from 'lit-html';
import { porId } from '../shell/fragmento.ts';
import { usuariosConectados } from '../shell/list/moduser.datos.ts';
import { moduser } from '../shell/list/moduser.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';

pantalla(html`<main id="usuarios" class="vista"></main>`, () => {
  modulos_reg_navegacion('users_online');
  monit_navegacion('');
  moduser.init(porId('usuarios') as HTMLElement, { fuente: usuariosConectados });
});
