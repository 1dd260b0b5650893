import type { TemplateResult } from 'lit-html';
import { type Guardados, leido } from '../sending/guardados.datos.ts';
import { leerJson } from '../sending/guardados.reglas.ts';
import { crearVista } from '../vista.ts';
import { clasificar, type Puesto, ultimaSemana } from './estadisticas.reglas.ts';
import { type Clasificacion, vistaClasificacion, vistaGraficos } from './estadisticas.vistas.ts';
import { graficoEjes, graficoPastel } from './graficos.ts';

/** How many documents waited and how many were accepted on each day of the last week, the oldest first. */
interface Cuentas {
  esperan: number[];
  aceptados: number[];
}

const hay = (...cuentas: (number | undefined)[]) => cuentas.some(Boolean);

/** Charts of the documents on the device: today's, and those of each day of the last week. */
export function graficosDocumentos<C extends string>(
  guardados: Guardados<C>,
  titulos: { hoy: string; semana: string },
) {
  const { pendientes, realizados } = guardados.tablas;
  const vista = crearVista<Cuentas>(
    'v_graficos',
    ({ estado: { esperan, aceptados } }): TemplateResult =>
      vistaGraficos(
        [
          {
            idTitulo: 'titulo_hoy',
            titulo: titulos.hoy,
            id: 'grafico_hoy',
            vacio: !hay(esperan.at(-1), aceptados.at(-1)),
          },
          {
            idTitulo: 'titulo_semana',
            titulo: titulos.semana,
            id: 'grafico_semana',
            vacio: !hay(...esperan, ...aceptados),
          },
        ],
        vista.cerrar,
      ),
  );

  const graficos = {
    async ir(): Promise<void> {
      const semana = ultimaSemana();
      const dias = semana.map(({ dia }) => dia);
      const cuentas = await leido(
        Promise.all([pendientes, realizados].map((tabla) => guardados.porDia(tabla, dias))),
      );
      const [esperan = [], aceptados = []] = cuentas ?? [];
      vista.abrir({ esperan, aceptados });
      graficos.render1(esperan.at(-1) ?? 0, aceptados.at(-1) ?? 0);
      graficos.render2(
        semana.map(({ etiqueta }) => etiqueta),
        esperan,
        aceptados,
      );
    },

    render1(esperan: number, aceptados: number): void {
      if (!hay(esperan, aceptados)) return;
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
      if (!mayor) return;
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

    atras: vista.cerrar,
  };
  return graficos;
}

/** A view with the ten largest of what `contar` finds in the accepted documents on the device. */
export function clasificacion(opciones: Clasificacion, contar: () => Promise<Puesto[]>) {
  const vista = crearVista<{ puestos?: Puesto[] }>(
    opciones.vista,
    ({ estado: { puestos } }): TemplateResult => vistaClasificacion(opciones, vista.cerrar, puestos),
  );
  return {
    async resumen(): Promise<void> {
      const una = vista.abrir({});
      una.poner({ puestos: clasificar((await leido(contar())) ?? []) });
    },
    atras: vista.cerrar,
  };
}

/** Each accepted document, under its customer. */
export async function porCliente<C extends string>(guardados: Guardados<C | 'cliente'>): Promise<Puesto[]> {
  const clientes = await guardados.columna(guardados.tablas.realizados, 'cliente');
  return clientes.map((texto) => ({ ...leerJson(texto, { id: '', nombre: '' }), cantidad: 1 }));
}
