import { activos, usuarios } from '../shell/list/moduser.datos.ts';
import { paginaUsuarios } from './paginausuarios.ts';

paginaUsuarios({ fuente: () => usuarios(activos) });
