import { type Aspecto, type Fuente, Listado } from '../shell/list/listado.ts';
import { idsModcli } from '../shell/list/listado.vistas.ts';
import { verVista } from '../shell/pila.ts';
import { sesion } from '../shell/sesion.ts';
import { crearDetalle, type DescripcionDetalle } from './detalle.ts';

const idsDetalle = {
  vista: 'modclidetal',
  titulo: 'modcli_nombre',
  foto: 'modcli_imagen',
  contenido: 'modcli_pestanas',
  pagina: 'modcli_pestana',
  boton: 'modcli_tab',
};

interface Descripcion<F, D> {
  titulo: string;
  marcador: string;
  aspectos: Aspecto<F>[];
  /** Files the records under letters. */
  nombre?(fila: F): string;
  listar: Fuente<F>;
  buscar(texto: string): ReturnType<Fuente<F>>;
  detalle: Omit<DescripcionDetalle<D>, 'ids'>;
}

/**
 * The list of a user's expenses, reports or budgets, with the detail of each. A page has one of them, and says what its
 * records are made of.
 */
export function crearRegistros<F extends { codigo: string }, D extends object>(
  descripcion: Descripcion<F, D>,
) {
  const detalle = crearDetalle<D>({ ...descripcion.detalle, ids: idsDetalle });
  const vars = { edicion: 0 };

  const listado = new Listado<F>({
    ...descripcion,
    ids: idsModcli,
    ordenadas: true,
    claveAspecto: 'modcli_render',
    aspectoSupletorio: 1,
    alTocar: ({ datos }) => modulo.fn.detalles(datos.codigo),
  });

  const modulo = {
    vars,
    vista: listado.vista,

    fn: {
      /** Opens the list. `edicion` 0 shows the records without a way to change them. */
      iniciar({ edicion = 1 } = {}): void {
        vars.edicion = edicion;
        if (!sesion.tiene('modcli_render')) listado.cambiarAspecto(3);
        verVista('modclibusq');
        listado.listar();
      },

      /** Reads the rows anew while the user looks at one of them, who needn't wait for it. */
      buscar: () => listado.releer(({ codigo }) => codigo),

      detalles(codigo: string): void {
        detalle.abrir(codigo, vars.edicion !== 0);
      },
    },
  };
  return modulo;
}
