import { fragmento, porId } from '../fragmento.ts';
import { verVista } from '../pila.ts';
import type { Guardados } from '../sending/guardados.datos.ts';
import { vacia } from '../vistas.ts';
import { clasificar, type Puesto, ultimaSemana } from './estadisticas.reglas.ts';
import { filasClasificacion } from './estadisticas.vistas.ts';
import { graficoEjes, graficoPastel } from './graficos.ts';

const sinRegistros = (id: string) => porId(id)?.replaceChildren(fragmento(vacia('Sin registros')));

/** Charts of the documents on the device: today's, and those of each day of the last week. */
export function graficosDocumentos(guardados: Guardados) {
  const { pendientes, realizados } = guardados.tablas;
  const graficos = {
    async ir(): Promise<void> {
      verVista('v_graficos');
      const semana = ultimaSemana();
      const dias = semana.map(({ dia }) => dia);
      const cuentas = await Promise.all(
        [pendientes, realizados].map((tabla) => guardados.porDia(tabla, dias)),
      );
      const [esperan = [], aceptados = []] = cuentas;
      graficos.render1(esperan.at(-1) ?? 0, aceptados.at(-1) ?? 0);
      graficos.render2(
        semana.map(({ etiqueta }) => etiqueta),
        esperan,
        aceptados,
      );
    },

    render1(esperan: number, aceptados: number): void {
      if (!esperan && !aceptados) return void sinRegistros('grafico_hoy');
      graficoPastel('grafico_hoy', {
        partes: [
          { nombre: 'Pendientes', valor: esperan },
          { nombre: 'Realizados', valor: aceptados },
        ],
        etiqueta: (_, porcentaje) => `${porcentaje}%`,
        dentro: true,
        leyenda: ({ nombre, valor }) => `${valor} ${nombre}`,
      });
    },

    render2(etiquetas: string[], esperan: number[], aceptados: number[]): void {
      const mayor = Math.max(...esperan, ...aceptados);
      if (!mayor) return void sinRegistros('grafico_semana');
      graficoEjes('grafico_semana', {
        etiquetas,
        series: [
          { nombre: 'Pendientes', tipo: 'linea', valores: esperan, marcas: 8 },
          { nombre: 'Realizados', tipo: 'linea', valores: aceptados, marcas: 8 },
        ],
        // One line for each document, while there is room for the lines.
        ejeY: {
          type: 'value',
          position: 'right',
          scale: true,
          minInterval: 1,
          ...(mayor <= 15 && { interval: 1 }),
        },
        giro: 0,
        leyenda: true,
        animado: true,
      });
    },

    atras: (): void => verVista('v_menu'),
  };
  return graficos;
}

/** Fills a table with the ten largest. */
export function mostrarClasificacion(
  tabla: string,
  entradas: Puesto[],
  alTocar?: (id: string) => void,
): void {
  porId(tabla)?.replaceChildren(fragmento(filasClasificacion(clasificar(entradas), alTocar)));
}

/** The customers with the most accepted documents on the device. */
export async function clasificarClientes(
  guardados: Guardados,
  tabla: string,
  alTocar?: (id: string) => void,
): Promise<void> {
  const clientes = await guardados.columna(guardados.tablas.realizados, 'cliente');
  const entradas = clientes.map((texto) => ({ ...JSON.parse(texto), cantidad: 1 }));
  mostrarClasificacion(tabla, entradas, alTocar);
}
