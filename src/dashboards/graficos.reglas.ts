import type { Serie } from '../shell/charts/graficos.ts';
import { tiempo } from '../shell/tiempo.ts';

const datachart1 = tiempo.mes_min.map((mes) => mes.charAt(0).toUpperCase() + mes.slice(1));

/** Today (1), the first day of the eleventh month before this one (2), or the first of the thirty days that end today (3). */
export function fechas(cual: 1 | 2 | 3, hoy = new Date()): string {
  const [anio, mes, dia] = [hoy.getFullYear(), hoy.getMonth(), hoy.getDate()];
  if (cual === 1) return tiempo.fecha(hoy);
  return tiempo.fecha(cual === 2 ? new Date(anio, mes - 11, 1) : new Date(anio, mes, dia - 29));
}

/** A month or a day of a chart, with its label. */
export interface Cubo {
  anio: number;
  mes: number;
  dia?: number;
  etiqueta: string;
}

export const meses = (hoy = new Date()): Cubo[] =>
  Array.from({ length: 12 }, (_, n) => {
    const uno = new Date(hoy.getFullYear(), hoy.getMonth() - 11 + n, 1);
    const [anio, mes] = [uno.getFullYear(), uno.getMonth()];
    return { anio, mes: mes + 1, etiqueta: `${datachart1[mes]} ${String(anio).slice(-2)}` };
  });

export const dias = (hoy = new Date()): Cubo[] =>
  Array.from({ length: 30 }, (_, n) => {
    const uno = new Date(hoy.getFullYear(), hoy.getMonth(), hoy.getDate() - 29 + n);
    const [mes, dia] = [uno.getMonth(), uno.getDate()];
    return { anio: uno.getFullYear(), mes: mes + 1, dia, etiqueta: `${datachart1[mes]} ${dia}` };
  });

/** How many there were in a month or on a day. */
export interface Cuenta {
  anio: number;
  mes: number;
  dia?: number;
  cuenta: number;
}

/** What the rows say of each month or day, wherever they stand; nothing where there is none. */
const enCubos = <C extends Cuenta>(cubos: Cubo[], filas: C[], valor: (fila: C) => number) =>
  cubos.map(({ anio, mes, dia }) => {
    const fila = filas.find((una) => una.anio === anio && una.mes === mes && una.dia === dia);
    return fila ? valor(fila) : null;
  });

const cuenta = ({ cuenta }: Cuenta) => cuenta;

const linea = (nombre: string, valores: (number | null)[], marcas = 0): Serie => ({
  nombre,
  tipo: 'linea',
  valores,
  marcas,
});

/** What is open now is known; what was open before follows from what came and went since. */
export function movimiento(cubos: Cubo[], nuevos: Cuenta[], cerrados: Cuenta[], abiertos: number): Serie[] {
  const llegados = enCubos(cubos, nuevos, cuenta).map(Number);
  const resueltos = enCubos(cubos, cerrados, cuenta).map(Number);
  const enCurso = cubos.map(() => abiertos);
  for (let n = cubos.length - 2; n >= 0; n--)
    enCurso[n] = (enCurso[n + 1] ?? 0) - (llegados[n + 1] ?? 0) + (resueltos[n + 1] ?? 0);
  return [linea('Cerrados', resueltos), linea('Abiertos', enCurso), linea('Nuevos', llegados)];
}

/** One line, which needs marks to be seen when it lacks months. */
export const lineaDeArea = <C extends Cuenta>(
  area: string,
  filas: C[],
  valor: (fila: C) => number = cuenta,
): Serie => linea(area || 'Sin área', enCubos(meses(), filas, valor), filas.length < 12 ? 8 : 0);

/** How many days a case took on average, in whole ones. */
export const diasPorCaso = ({ dias, casos }: { dias: number; casos: number }): number =>
  Math.round(dias / casos);

export const lineaDeDuracion = (area: string, filas: (Cuenta & { dias: number })[]): Serie =>
  lineaDeArea(area, filas, ({ dias, cuenta }) => diasPorCaso({ dias, casos: cuenta }));

/** New cases beside the customers there were, and how many each of them had. */
export function porCliente(
  cubos: Cubo[],
  nuevos: Cuenta[],
  alPrincipio: number,
  registrados: Cuenta[],
): Serie[] {
  const altas = enCubos(cubos, registrados, cuenta);
  const casos = enCubos(cubos, nuevos, cuenta);
  let total = alPrincipio;
  const clientes = altas.map((suyas, n) => {
    total += suyas ?? 0;
    return { total, cambia: n === 0 || suyas !== null };
  });
  const primero = casos.findIndex((uno) => uno !== null);
  const promedio = casos.map((uno, n) => {
    const { total = 0 } = clientes[n] ?? {};
    if (uno === null || total === 0) return null;
    return n === primero ? uno / total : Math.round(uno / total);
  });
  return [
    linea(
      'Clientes',
      clientes.map(({ total, cambia }) => (cambia ? total : null)),
      8,
    ),
    linea('Promedio', promedio),
    linea('Casos nuevos', casos),
  ];
}

interface Calificacion {
  calificacion: string;
  cuenta: number;
}

/** Of each rating from A to E, who has open cases and who has none. */
export function porCalificacion(
  registros: Calificacion[],
  conCasos: Calificacion[],
): { etiquetas: string[]; series: Serie[] } {
  const conocidas = registros.filter(({ calificacion }) => /^[A-E]$/.test(calificacion));
  const con = conocidas.map(
    ({ calificacion }) => conCasos.find((una) => una.calificacion === calificacion)?.cuenta ?? null,
  );
  return {
    etiquetas: conocidas.map(({ calificacion }) => calificacion),
    series: [
      { nombre: 'Con casos', tipo: 'apilada', valores: con },
      {
        nombre: 'Sin casos',
        tipo: 'apilada',
        valores: conocidas.map(({ cuenta }, n) => cuenta - (con[n] ?? 0)),
      },
    ],
  };
}
