import { crearDetalle } from './detalle.ts';
import { type DatosGasto, descripcionGasto } from './gasto.ts';

const detalle = crearDetalle<DatosGasto>({
  ...descripcionGasto('modgastos_detalles', 'cliimg', false),
  ids: {
    vista: 'modgastos_detalles',
    titulo: 'modclientelabel',
    foto: 'cliimg',
    contenido: 'modclipestanas',
    pagina: 'modclipesta',
    boton: 'modclitab',
  },
});

/** Shows an expense over the list that it can be chosen from. */
export const verGasto = (codigo: string): Promise<void> => detalle.abrir(codigo);
