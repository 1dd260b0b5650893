import type { Ejes, Serie } from '../shell/charts/graficos.ts';
import {
  areasDe,
  type Cliente,
  casosAbiertos,
  casosDeArea,
  casosPorDia,
  casosPorMes,
  clientesAlPrincipio,
  clientesCalificados,
  clientesPorMes,
  conCasosPorCalificacion,
  duracionesDeArea,
  type FechaCaso,
  registrosPorCalificacion,
} from './graficos.datos.ts';
import {
  type Cubo,
  dias,
  diasPorCaso,
  lineaDeArea,
  lineaDeDuracion,
  meses,
  movimiento,
  porCalificacion,
  porCliente,
} from './graficos.reglas.ts';

/** What a chart draws, and what it will draw once more has come. */
export interface Trazado extends Ejes {
  resto?: Promise<Ejes | undefined>;
  /** Whose cases stand at each label. */
  clientes?: Cliente[];
}

/** A chart with what it asks the server for; nothing comes when that couldn't be read. */
export interface Grafico {
  titulo: string;
  leer(): Promise<Trazado | undefined>;
}

const enTiempo = (cubos: Cubo[], series: Serie[]): Ejes => ({
  etiquetas: cubos.map(({ etiqueta }) => etiqueta),
  series,
  giro: 90,
});

async function casos(
  cubos: Cubo[],
  leer: typeof casosPorMes | typeof casosPorDia,
): Promise<Trazado | undefined> {
  const nuevos = await leer('Fecha_Solicitud');
  const cerrados = nuevos && (await leer('Cierre_Fecha'));
  const abiertos = cerrados && (await casosAbiertos());
  return abiertos === undefined || !cerrados
    ? undefined
    : enTiempo(cubos, movimiento(cubos, nuevos, cerrados, abiertos));
}

/** The areas show at once, and their lines when all of them have come. */
async function porArea(
  columna: FechaCaso,
  leerLinea: (area: string) => Promise<Serie | undefined>,
): Promise<Trazado | undefined> {
  const areas = await areasDe(columna);
  if (!areas) return undefined;
  const resto = Promise.all(areas.map(leerLinea)).then((lineas) => {
    const series = lineas.filter((una) => una !== undefined);
    return series.length === areas.length ? enTiempo(meses(), series) : undefined;
  });
  const vacias = areas.map((area) => lineaDeArea(area, []));
  return { ...enTiempo(meses(), vacias), ...(areas.length && { resto }) };
}

const cuentaDeArea = (columna: FechaCaso) => async (area: string) => {
  const filas = await casosDeArea(columna, area);
  return filas && lineaDeArea(area, filas);
};

async function duracionDeArea(area: string): Promise<Serie | undefined> {
  const filas = await duracionesDeArea(area);
  return filas && lineaDeDuracion(area, filas);
}

async function casosPorCliente(): Promise<Trazado | undefined> {
  const nuevos = await casosPorMes('Fecha_Solicitud');
  const alPrincipio = nuevos && (await clientesAlPrincipio());
  const registrados = alPrincipio === undefined ? undefined : await clientesPorMes();
  return nuevos && alPrincipio !== undefined && registrados
    ? enTiempo(meses(), porCliente(meses(), nuevos, alPrincipio, registrados))
    : undefined;
}

const calificados = (calificacion: string) => async (): Promise<Trazado | undefined> => {
  const clientes = await clientesCalificados(calificacion);
  return (
    clientes && {
      clientes,
      etiquetas: clientes.map(({ nombre }) => nombre),
      series: [
        { nombre: 'Casos', tipo: 'columna', color: '#4F81BC', valores: clientes.map(({ casos }) => casos) },
        {
          nombre: 'Promedio',
          tipo: 'linea',
          color: '#C0504E',
          valores: clientes.map(diasPorCaso),
          segundoEje: true,
        },
      ],
      giro: 90,
      ajustadas: true,
    }
  );
};

async function calificaciones(): Promise<Trazado | undefined> {
  const registros = await registrosPorCalificacion();
  const conCasos = registros && (await conCasosPorCalificacion());
  return conCasos && { ...porCalificacion(registros, conCasos), giro: 0 };
}

export const graficos: Grafico[] = [
  { titulo: 'Casos últimos 12 meses', leer: () => casos(meses(), casosPorMes) },
  { titulo: 'Casos últimos 30 días', leer: () => casos(dias(), casosPorDia) },
  {
    titulo: 'Casos nuevos por área',
    leer: () => porArea('Fecha_Solicitud', cuentaDeArea('Fecha_Solicitud')),
  },
  { titulo: 'Casos cerrados por área', leer: () => porArea('Cierre_Fecha', cuentaDeArea('Cierre_Fecha')) },
  { titulo: 'Promedio días de solución', leer: () => porArea('Cierre_Fecha', duracionDeArea) },
  { titulo: 'Número de casos por cliente', leer: casosPorCliente },
  { titulo: 'Clientes calificación A', leer: calificados('A') },
  { titulo: 'Clientes calificación B', leer: calificados('B') },
  { titulo: 'Clientes calificación C', leer: calificados('C') },
  { titulo: 'Clientes por calificación', leer: calificaciones },
];
