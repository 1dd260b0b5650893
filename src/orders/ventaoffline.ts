import { html } from 'lit-html';
import { paginas } from '../pages.ts';
import { pantalla } from '../shell/pantalla.ts';
import { crearVista } from '../shell/vista.ts';
import { sincronizar } from './ventaoffline.datos.ts';
import { nuevopedido } from './ventaoffline.formulario.ts';
import { vistaInicio } from './ventaoffline.vistas.ts';

const inicio = crearVista<{ sincronizando: boolean }>('v_menu', (una) =>
  vistaInicio(paginas.ventaoffline?.titulo ?? '', una.estado.sincronizando, nuevopedido, async () => {
    if (una.estado.sincronizando) return;
    una.poner({ sincronizando: true });
    await sincronizar().catch((error) => console.warn('ventas:', error));
    una.poner({ sincronizando: false });
  }),
);

pantalla(html``, () => inicio.abrir({ sincronizando: false }));
