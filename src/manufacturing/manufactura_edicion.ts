import { paginaOrdenes } from './ordenes.ts';

paginaOrdenes(true, 'act_ordens');
