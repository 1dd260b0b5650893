import { html } from 'lit-html';
import { pantalla } from '../shell/pantalla.ts';
import { crearActivos } from './modactivos.ts';

const activos = crearActivos();

pantalla(html`${activos.vista}`, activos.iniciar);
