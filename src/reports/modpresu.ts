import { html } from 'lit-html';
import { importe } from '../expenses/gastos.reglas.ts';
import { leerPresupuestos, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { crearRegistros } from '../expenses/registros.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { dato } from '../shell/vistas.ts';
import {
  aspectosRegistro,
  botonLiquidar,
  type DatosRegistro,
  leerDatosRegistro,
  paginaAnexos,
  paginaGastos,
  paginaInformacion,
} from './detalle.ts';
import { type Linea, leerLineas } from './registros.datos.ts';
import { filaTotal, lineasPlaneadas } from './registros.vistas.ts';
import { type Totales, total, totales } from './totales.reglas.ts';

export interface DatosPresupuesto extends DatosRegistro {
  lineas: Linea[];
}

/** What was spent of a budget, once everything that it takes has come. */
export const totalesDe = ({ registro, lineas, gastos }: Partial<DatosPresupuesto>): Totales | undefined =>
  registro && lineas && gastos ? totales(registro.valor, lineas, gastos) : undefined;

const diferenciaVisible = (diferencia: number) =>
  html`<span class=${diferencia < 0 ? 'en-contra' : ''}>${importe(diferencia)}</span>`;

/** The user's trip budgets in this company. */
export const modpresu = crearRegistros<Presupuesto, DatosPresupuesto>({
  titulo: 'Listado de Presupuestos',
  marcador: 'Buscar presupuestos...',
  aspectos: aspectosRegistro(
    'Cod. Presupuesto',
    ({ fecha }) => fecha,
    ({ fecha }) => fecha,
  ),
  nombre: ({ fecha }) => fecha,
  listar: () => leerPresupuestos(),
  buscar: leerPresupuestos,
  detalle: {
    titulo: ({ codigo }) => `Prespuesto ( ${codigo} )`,
    leer: { ...leerDatosRegistro, lineas: leerLineas },
    controles: botonLiquidar,
    pestanas({ estado }, acciones) {
      const { datos, leido } = estado;
      const { lineas, gastos, catalogo } = datos;
      const sumas = totalesDe(datos);
      return [
        [
          'Información',
          html`${paginaInformacion(
            estado,
            acciones.reintentar,
            ['Información de Presupuesto', 'Cod. Presupuesto'],
            ({ valor }) => html`
              ${dato('Valor Presupuesto', importe(valor))}
              ${dato('Valor Gastado', sumas && `$ ${cifra(sumas.gastado)}`)}
              ${dato('Diferencia', sumas && diferenciaVisible(sumas.diferencia))}
            `,
          )}
            <h2 class="titulo-seccion">Detalle de Gastos</h2>
            ${
              lineas
                ? html`${lineasPlaneadas(lineas, catalogo)} ${filaTotal('Total', importe(total(lineas)))}`
                : noCargado(leido, acciones.reintentar)
            }`,
        ],
        ['Gastos', paginaGastos(estado, acciones.reintentar, gastos && importe(total(gastos)))],
        ['Multidimención', paginaAnexos(estado, acciones)],
      ];
    },
    editable: (datos) => Boolean(totalesDe(datos)),
    async editar(uno) {
      const { modclienteedicion_presupuesto } = await import('./modclienteedicion_presupuesto.ts');
      if (uno.visible()) modclienteedicion_presupuesto.iniciar(uno);
    },
  },
});
