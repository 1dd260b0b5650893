import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { modcliente } from './modcliente.ts';

pantalla(html``, () => modcliente.fn.iniciar({ modo: 0, edicion: 1 }));
