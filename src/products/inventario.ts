import { html } from 'lit-html';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { modinv } from './modinv.ts';

const menu = Number(parametro('menu') ?? 4);

pantalla(
  html``,
  () => {
    if (menu === 4 || menu === 8) {
      monit_navegacion('');
      modulos_reg_navegacion('cslt_invt');
    }
    if (menu === 15) modulos_reg_navegacion('act_fotogra');
    modinv.fn.busqueda({ titulo: menu === 15 ? 'Fotos de productos' : 'Inventario' });
  },
  menu,
);
