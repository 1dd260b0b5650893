import { paginaOrdenes } from './ordenes.ts';

paginaOrdenes(false);
