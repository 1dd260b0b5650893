import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { modcliente_informe } from './modcliente_informe.ts';

pantalla(html`${modcliente_informe.vista}`, () => modcliente_informe.fn.iniciar());
