import { html } from 'lit-html';
import { enListado, Listado } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { importe } from '../shell/numeros.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { cabe } from '../shell/vistas.ts';
import { leerPresupuestos, type Presupuesto } from './presupuestos.datos.ts';
import { tarjeta } from './registros.vistas.ts';

const id = 'lista_rutas';
let alElegir: (codigo: string) => void = () => {};

function crearListado(): Listado<Presupuesto> {
  const nuevo = new Listado<Presupuesto>({
    ids: {
      vista: id,
      buscador: 'rutas_buscar',
      cuenta: 'rutas_num',
      lista: 'rutas_filas',
      indices: 'rutas_indices',
    },
    titulo: 'Rutas - Presupuestos',
    marcador: 'Buscar presupuesto...',
    aspectos: [
      enListado(({ codigo, fecha, valor, comentario }) =>
        tarjeta(html`
          ${renglon('Cód. Presupuesto', codigo)} ${renglon('Fecha Registro', fecha)}
          ${renglon('Valor Presupuesto', cabe(importe(valor)))} ${renglon('Comentario', comentario)}
        `),
      ),
    ],
    coincide: ({ codigo, fecha, comentario }, texto) =>
      `${codigo}\n${fecha}\n${comentario}`.toLowerCase().includes(texto.trim().toLowerCase()),
    acciones: { volver: () => cerrarVista(id) },
    alTocar: ({ datos }) => {
      cerrarVista(id);
      alElegir(datos.codigo);
    },
  });
  document.body.append(nuevo.vista);
  nuevo.abrirComo('selector', 'Rutas - Presupuestos');
  return nuevo;
}

let listado: Listado<Presupuesto> | undefined;

/** Lets the user choose one of his trip budgets, over the view in sight. */
export function elegirPresupuesto(elegir: typeof alElegir): void {
  alElegir = elegir;
  listado ??= crearListado();
  listado.vaciar();
  verVista(id);
  listado.cargar(() => leerPresupuestos());
}
