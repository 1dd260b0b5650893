import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { modpresu } from './modpresu.ts';

pantalla(html`${modpresu.vista}`, () => modpresu.fn.iniciar());
