import { paginaOrdenes } from './ordenes.ts';

paginaOrdenes(false, 'monit_manufact');
