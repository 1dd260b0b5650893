import { activos, usuarios } from '../shell/list/moduser.datos.ts';
import { paginaUsuarios } from './paginausuarios.ts';

paginaUsuarios('lsta_users', { fuente: () => usuarios(activos) });
