import { type Columnas, entero, type Fila, texto } from '../shell/filas.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { leerTablaYek } from '../shell/yek.ts';
import { fechas } from './graficos.reglas.ts';

/** Where a country is asked for, in a statement on one table, on both, or on one that has no other condition. */
let paisql = sentencia``;
let paisql1 = sentencia``;
let paisql2 = sentencia``;

/** Limits the next charts to a country; an empty one is all of them. */
export function selepais(pais: string): void {
  paisql = pais ? sentencia`AND Dire_1_pais = ${pais}` : sentencia``;
  paisql1 = pais ? sentencia`AND CRM_PROSPECTOS.Dire_1_pais = ${pais}` : sentencia``;
  paisql2 = pais ? sentencia`WHERE CRM_PROSPECTOS.Dire_1_pais = ${pais}` : sentencia``;
}

/** The chart itself says what couldn't be read. */
const leer = <C extends Columnas>(columnas: C, resto: Sentencia): Promise<Fila<C>[] | undefined> =>
  leerTablaYek(2, columnas, resto, { callada: true });

const anio = (columna: string) => entero(`{FN YEK_fnYear(${columna}) AS NUMERIC}`);
const mes = (columna: string) => entero(`{FN YEK_fnMonth(${columna}) AS NUMERIC}`);
const duracion = '{FN YEK_fn_Date_Difference(Cierre_Fecha, Fecha_Solicitud) AS NUMERIC}';

const juntas = (...columnas: { columna: string }[]) =>
  new Sentencia(columnas.map(({ columna }) => columna).join(', '));

export type FechaCaso = 'Fecha_Solicitud' | 'Cierre_Fecha';

const ventana = (columna: string, desde: 2 | 3): Sentencia => {
  const fecha = new Sentencia(columna);
  return sentencia`${fecha} >= ${fechas(desde)} AND ${fecha} <= ${fechas(1)}`;
};

export function casosPorMes(columna: FechaCaso) {
  const cuando = { anio: anio(columna), mes: mes(columna) };
  return leer(
    { ...cuando, cuenta: entero(`COUNT(${columna})`) },
    sentencia`FROM CRM_CASOS WHERE ${ventana(columna, 2)} ${paisql}
      GROUP BY ${juntas(cuando.anio, cuando.mes)} ORDER BY ${juntas(cuando.anio)}`,
  );
}

export function casosPorDia(columna: FechaCaso) {
  const cuando = { dia: entero(`DAY(${columna})`), mes: mes(columna), anio: anio(columna) };
  const { dia } = cuando;
  return leer(
    { ...cuando, cuenta: entero(`COUNT(${columna})`) },
    sentencia`FROM CRM_CASOS WHERE ${ventana(columna, 3)} ${paisql}
      GROUP BY ${juntas(dia, cuando.mes, cuando.anio)} ORDER BY ${juntas(cuando.anio, cuando.mes, dia)}`,
  );
}

/** One number; nothing when it couldn't be read. */
async function contar(resto: Sentencia): Promise<number | undefined> {
  const filas = await leer({ cuenta: entero('COUNT(*)') }, resto);
  return filas && (filas[0]?.cuenta ?? 0);
}

export const casosAbiertos = (): Promise<number | undefined> =>
  contar(sentencia`FROM CRM_CASOS WHERE Estatus = 1 AND Dias_Abierto < 365 ${paisql}`);

export const areasDe = async (columna: FechaCaso): Promise<string[] | undefined> =>
  (
    await leer(
      { area: texto('DISTINCT Req_Area_Solucion') },
      sentencia`FROM CRM_CASOS WHERE ${ventana(columna, 2)} ${paisql} ORDER BY Req_Area_Solucion DESC`,
    )
  )?.map(({ area }) => area);

const deArea = (columna: FechaCaso, area: string, condicion = sentencia``): Sentencia =>
  sentencia`FROM CRM_CASOS WHERE ${ventana(columna, 2)} AND Req_Area_Solucion = ${area} ${condicion} ${paisql}
    GROUP BY ${juntas(anio(columna), mes(columna))} ORDER BY ${juntas(anio(columna))}`;

export const casosDeArea = (columna: FechaCaso, area: string) =>
  leer({ anio: anio(columna), mes: mes(columna), cuenta: entero('COUNT(*)') }, deArea(columna, area));

/** The closed ones with the days that they took; what took longer than a year says nothing of the others. */
export const duracionesDeArea = (area: string) =>
  leer(
    {
      anio: anio('Cierre_Fecha'),
      mes: mes('Cierre_Fecha'),
      cuenta: entero('COUNT(*)'),
      dias: entero(`SUM(${duracion})`),
    },
    deArea('Cierre_Fecha', area, sentencia`AND ${new Sentencia(duracion)} <= 365`),
  );

const clientes = sentencia`FROM CRM_PROSPECTOS WHERE cliente = true AND Estatus = 1`;

export const clientesAlPrincipio = (): Promise<number | undefined> =>
  contar(sentencia`${clientes} AND Fecha_reg <= ${fechas(2)} ${paisql}`);

export function clientesPorMes() {
  const cuando = { anio: anio('Fecha_reg'), mes: mes('Fecha_reg') };
  return leer(
    { ...cuando, cuenta: entero('COUNT(Fecha_reg)') },
    sentencia`${clientes} AND Fecha_reg > ${fechas(2)} AND Fecha_reg <= ${fechas(1)} ${paisql}
      GROUP BY ${juntas(cuando.anio, cuando.mes)} ORDER BY ${juntas(cuando.anio)}`,
  );
}

const abiertosDeClientes = sentencia`FROM CRM_CASOS INNER JOIN CRM_PROSPECTOS
  ON CRM_CASOS.ID_Prospecto = CRM_PROSPECTOS.ID_Prospecto WHERE CRM_CASOS.ESTATUS = 1`;

const cliente = {
  nombre: texto('CRM_PROSPECTOS.Nombre_Comercial'),
  casos: entero('COUNT(*)'),
  dias: entero('SUM(Dias_Abierto)'),
  id: texto('CRM_CASOS.ID_Prospecto'),
};
export type Cliente = Fila<typeof cliente>;

/** The customers of a rating that have open cases, those with most of them first. */
export const clientesCalificados = (calificacion: string): Promise<Cliente[] | undefined> =>
  leer(
    cliente,
    sentencia`${abiertosDeClientes} AND CALIFICA_PORTAL = ${calificacion} ${paisql1}
      GROUP BY ${juntas(cliente.nombre, cliente.id)} ORDER BY COUNT(*) DESC`,
  );

const calificacion = texto('CALIFICA_PORTAL');

export const registrosPorCalificacion = () =>
  leer(
    { calificacion, cuenta: entero('COUNT(ID_Prospecto)') },
    sentencia`FROM CRM_PROSPECTOS ${paisql2} GROUP BY CALIFICA_PORTAL`,
  );

export const conCasosPorCalificacion = () =>
  leer(
    { calificacion, cuenta: entero('COUNT(DISTINCT CRM_CASOS.ID_Prospecto)') },
    sentencia`${abiertosDeClientes} ${paisql1} GROUP BY CALIFICA_PORTAL`,
  );

const caso = {
  id: texto('ID_Caso'),
  dias: entero('Dias_Abierto'),
  asignado: entero('User_ASIG'),
  asunto: texto('Req_Asunto'),
  prioridadGerencia: texto('Prioridad_Gerencia'),
  prioridadEvaluacion: texto('Prioridad_Evalua'),
  estadoInterno: texto('Codi_Estado_Inter'),
  estadoExterno: texto('CRM_CASOS.Codi_Estado'),
};
export type Caso = Fila<typeof caso> & { iniciales: string };

/**
 * The open cases of a customer, as many as his column counts, with the initials of those who work on them. The users have this
 * table on every kind of server.
 */
export async function casosDeCliente(id: string): Promise<Caso[] | undefined> {
  const suyos = sentencia`WHERE CRM_CASOS.ESTATUS = 1 AND ID_Prospecto = ${id}`;
  const [casos, asignados] = await Promise.all([
    leerTablaYek(2, caso, sentencia`FROM CRM_CASOS ${suyos}`),
    leer(
      { id: caso.id, iniciales: texto('Iniciales') },
      sentencia`FROM CRM_CASOS INNER JOIN CRM_SIS_USUARIOS ON CRM_CASOS.User_ASIG = CRM_SIS_USUARIOS.ID_USUARIO ${suyos}`,
    ),
  ]);
  const iniciales = new Map(asignados?.map((uno) => [uno.id, uno.iniciales]));
  return casos?.map((uno) => ({
    ...uno,
    iniciales: uno.asignado ? iniciales.get(uno.id) || '—' : 'Sin asignar',
  }));
}
