import { html } from 'lit-html';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { modcliente } from './modcliente.ts';

const menu = Number(parametro('menu') ?? 4);

/** What the maker's usage log calls each use of the page. */
const usos: Record<number, string> = {
  4: 'cslt_clnts',
  8: 'cslt_clnts',
  9: 'cslt_ctsXcob',
  10: 'cslt_ctsXcob',
};

pantalla(
  html``,
  () => {
    const uso = usos[menu];
    if (uso) {
      monit_navegacion('');
      modulos_reg_navegacion(uso);
    }
    if (menu === 10) modulos_reg_navegacion('anls_cobrazas');
    modcliente.fn.iniciar({ modo: 0, edicion: 0 });
  },
  menu === 10 ? 3 : menu,
);
