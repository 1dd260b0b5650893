import { filaDeError, type Respuesta } from '../motor/http.ts';
import type { Area, Llamada } from '../motor/servidor.ts';
import { diaIso } from '../motor/valores.ts';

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

const enKiv3 = (llamada: Llamada): Respuesta => correr(llamada, (dia) => dia);

/** The second server ends every answer with a row that carries no data. */
const enYek = (llamada: Llamada): Respuesta => [...correr(llamada, diaIso), { fin: true }];

export const sentencias: Area = { servicios: { kivmovil: enKiv3, wsql: enYek } };
