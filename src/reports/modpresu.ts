import { html } from 'lit-html';
import { leerPresupuestos } from '../expenses/presupuestos.datos.ts';
import { importe } from '../shell/numeros.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { traer } from '../shell/traer.ts';
import { dato } from '../shell/vistas.ts';
import { crearListaRegistros, type DatosRegistro, leerDatosRegistro } from './detalle.ts';
import { type Linea, leerLineas } from './registros.datos.ts';
import { filaTotal, lineasPlaneadas } from './registros.vistas.ts';
import { total, totalesDe } from './totales.reglas.ts';

export interface DatosPresupuesto extends DatosRegistro {
  lineas: Linea[];
}

const diferenciaVisible = (diferencia: number) =>
  html`<span class=${diferencia < 0 ? 'en-contra' : ''}>${importe(diferencia)}</span>`;

/** The user's trip budgets. */
export const modpresu = crearListaRegistros<DatosPresupuesto>({
  titulo: 'Listado de Presupuestos',
  marcador: 'Buscar presupuestos...',
  etiqueta: 'Cód. Presupuesto',
  nombre: ({ fecha }) => fecha,
  dia: ({ fecha }) => fecha,
  buscar: leerPresupuestos,
  tituloDetalle: (codigo) => `Presupuesto ${codigo}`,
  leer: { ...leerDatosRegistro, lineas: leerLineas },
  informacion: ['Información de Presupuesto', 'Cód. Presupuesto'],
  valores({ valor }, datos) {
    const sumas = totalesDe(datos);
    return html`
      ${dato('Valor Presupuesto', importe(valor))}
      ${dato('Valor Gastado', sumas && importe(sumas.gastado))}
      ${dato('Diferencia', sumas && diferenciaVisible(sumas.diferencia))}
    `;
  },
  despues: ({ datos: { lineas, catalogo }, leido }, reintentar) => html`
    <h2 class="titulo-seccion">Detalle de Gastos</h2>
    ${
      lineas
        ? html`${lineasPlaneadas(lineas, catalogo)} ${filaTotal('Total', importe(total(lineas)))}`
        : noCargado(leido, reintentar)
    }
  `,
  total: ({ gastos }) => gastos && importe(total(gastos)),
  tituloAnexos: 'Multidimensión',
  editable: (datos) => Boolean(totalesDe(datos)),
  async editar(uno) {
    const edicion = await traer(() => import('./modclienteedicion_presupuesto.ts'));
    if (uno.visible()) edicion?.modclienteedicion_presupuesto.iniciar(uno, modpresu);
  },
});
