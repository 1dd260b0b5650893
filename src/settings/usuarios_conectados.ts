import { usuariosConectados } from '../shell/list/moduser.datos.ts';
import { paginaUsuarios } from './paginausuarios.ts';

paginaUsuarios({ fuente: usuariosConectados });
