import { Check, Search } from 'lucide';
import { type Catalogo, leerCatalogoPropio } from '../expenses/catalogo.ts';
import { type Gasto, gastosLibres } from '../expenses/gastos.datos.ts';
import { libre, renglonesGasto, tarjeta } from '../expenses/registros.vistas.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { porId } from '../shell/fragmento.ts';
import { type ElementoFila, enListado, Listado } from '../shell/list/listado.ts';
import { alternarOpciones, cerrarOpciones } from '../shell/list/opciones.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';

interface Eleccion {
  /** Whether the form that asks has the expense already. */
  tiene(gasto: Gasto): boolean;
  agregar(gasto: Gasto): void;
  /** Shows an expense in full. */
  ver(codigo: string): void;
}

const id = 'list_gastos';
let eleccion: Eleccion;
let catalogo: Catalogo | undefined;

/** The card leaves the list, which stays where the user is. */
async function tomar(fila: ElementoFila<Gasto>): Promise<void> {
  const { codigo, valor } = fila.datos;
  // The totals would be lost with it.
  if (Number.isNaN(valor))
    return alerta(`No se pudo leer el valor de ${codigo}. Corrígelo antes de agregarlo.`);
  eleccion.agregar(fila.datos);
  cerrarOpciones();
  fila.remove();
  const cuenta = porId('num_lis_gastos');
  const quedan = Number(cuenta?.textContent) - 1;
  if (quedan) cuenta?.replaceChildren(String(quedan));
  else listado?.dibujar();
}

function crearListado(): Listado<Gasto> {
  const nuevo = new Listado<Gasto>({
    ids: {
      vista: id,
      buscador: 'buscar_lis_gastos',
      cuenta: 'num_lis_gastos',
      lista: 'lista_gastos',
      indices: 'indices_lis_gastos',
    },
    titulo: 'Listado de Gastos',
    marcador: 'Buscar gasto...',
    aspectos: [
      enListado((gasto) =>
        tarjeta(renglonesGasto(gasto, catalogo, { categoria: 'Categoria de gasto', estatus: libre })),
      ),
    ],
    coincide: ({ codigo }, texto) => codigo.toLowerCase().includes(texto.toLowerCase()),
    acciones: { volver: () => cerrarVista(id) },
    alTocar: (fila) =>
      alternarOpciones(fila, [
        { nombre: 'Ver', icono: Search, alTocar: () => eleccion.ver(fila.datos.codigo) },
        { nombre: 'Agregar', icono: Check, alTocar: () => tomar(fila) },
      ]),
  });
  nuevo.filtrar((gasto) => !eleccion.tiene(gasto));
  document.body.append(nuevo.vista);
  nuevo.abrirComo('selector', 'Listado de Gastos');
  return nuevo;
}

let listado: Listado<Gasto> | undefined;

/** Lets the user take expenses that belong to no record yet, over the form in sight. */
export function elegirGastos(nueva: Eleccion): void {
  eleccion = nueva;
  listado ??= crearListado();
  listado.vaciar();
  verVista(id);
  listado.cargar(async () => {
    const gastos = gastosLibres();
    catalogo = await leerCatalogoPropio();
    return gastos;
  });
}
