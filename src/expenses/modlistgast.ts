import { enListado, enMiniaturas } from '../shell/list/listado.ts';
import { importe } from '../shell/numeros.ts';
import { traer } from '../shell/traer.ts';
import { type Catalogo, leerCatalogo } from './catalogo.datos.ts';
import { descripcionGasto } from './gasto.ts';
import { buscarGastos, type Gasto, todosLosGastos } from './gastos.datos.ts';
import { crearRegistros } from './registros.ts';
import { categoriaVisible, renglonesGasto, tarjeta, tarjetaConFoto } from './registros.vistas.ts';

let catalogo: Catalogo | undefined;

/** Reads expenses together with the names that they are shown under. */
async function conNombres(gastos: Promise<Gasto[] | undefined>): Promise<Gasto[] | undefined> {
  [catalogo] = await Promise.all([leerCatalogo(), gastos]);
  return gastos;
}

/** The user's expenses in this company. */
export const modlistgast = crearRegistros({
  titulo: 'Listado de Gastos',
  marcador: 'Buscar gastos...',
  aspectos: [
    enListado<Gasto>((gasto) => tarjeta(renglonesGasto(gasto, catalogo))),
    enMiniaturas<Gasto>((gasto) =>
      tarjetaConFoto(
        gasto.codigo,
        categoriaVisible(catalogo, gasto.categoria),
        `${gasto.codigo} · ${gasto.fecha}`,
        importe(gasto.valor),
        gasto.comentario,
      ),
    ),
  ],
  listar: () => conNombres(todosLosGastos()),
  buscar: (texto) => conNombres(buscarGastos(texto)),
  detalle: {
    ...descripcionGasto('modclidetal', 'modcli_imagen'),
    editable: ({ gasto }) => Boolean(gasto),
    async editar(uno) {
      const edicion = await traer(() => import('./modgastosedicion.ts'));
      if (uno.visible()) edicion?.modgastosedicion.iniciar(uno, modlistgast);
    },
  },
});
