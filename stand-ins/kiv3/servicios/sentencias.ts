import type { Valor } from '../motor/base.ts';
import { filaDeError, type Respuesta } from '../motor/http.ts';
import type { Area, Llamada } from '../motor/servidor.ts';
import { diaCorto, diaIso, parteDeFecha } from '../motor/valores.ts';

/** A statement that can't run is a mistake in the app, so it's told on the console too. */
function correr({ valor, base }: Llamada, conFecha: (dia: string) => string): object[] {
  const sentencia = valor('vSQL');
  try {
    return base.sentencia(sentencia, conFecha);
  } catch (error) {
    const mensaje = error instanceof Error ? error.message : String(error);
    console.error(`KIV3 can't run a statement: ${mensaje}\n  ${sentencia.slice(0, 2000)}`);
    return filaDeError(mensaje);
  }
}

const enKiv3 = (llamada: Llamada): Respuesta => correr(llamada, process.env.OTRO ? diaCorto : (dia) => dia);

/** The second server ends every answer with a row that carries no data. */
const enYek = (llamada: Llamada): Respuesta => [...correr(llamada, diaIso), { fin: true }];

/** A report that is stored as JSON is the answer itself; without one there is nothing in it. */
function informes(llamada: Llamada): Respuesta {
  const filas = enKiv3(llamada) as Record<string, string>[];
  const guardado = /^SELECT Json_/i.test(llamada.valor('vSQL')) && !filas.some((fila) => 'ERR' in fila);
  return guardado ? (filas[0]?.c1 ?? '') : filas;
}

const diaUTC = (fecha: Valor) =>
  Date.UTC(parteDeFecha(fecha, 2), parteDeFecha(fecha, 1) - 1, parteDeFecha(fecha, 0));

export const sentencias: Area = {
  servicios: { kivmovil: enKiv3, 'pages/clientes': informes, wsql: enYek },
  funciones(base) {
    base.funcion('YEK_fnYear', (fecha) => parteDeFecha(fecha, 2));
    base.funcion('YEK_fnMonth', (fecha) => parteDeFecha(fecha, 1));
    base.funcion('YEK_fn_Date_Difference', (hasta, desde) => (diaUTC(hasta) - diaUTC(desde)) / 86_400_000);
  },
};
