import { paginaOrdenes } from './ordenes.ts';

paginaOrdenes(true);
