import { conCeros } from '../datos/azar.ts';
import { filaDeError } from '../motor/http.ts';
import type { Area, Llamada } from '../motor/servidor.ts';

/** The tables whose records are numbered by a prefix. */
const tablas: Record<string, string> = {
  GST: 'MOVIL_RegistroGastos',
  INF: 'Movil_presupuesto_Informe',
  PRE: 'Movil_presupuesto_Informe',
};

/** The last number that was given out, of each server. */
const dados = new WeakMap<object, Record<string, number>>();

/** Gives out the next code. One that nobody used is lost. */
function Secuencial({ valor, base }: Llamada) {
  const prefijo = valor('vPrefijo');
  const tabla = tablas[prefijo];
  if (!tabla) return filaDeError(`Prefijo desconocido: ${prefijo}`);
  const [usado] = base.filas<{ n: number }>(
    `SELECT max(CAST(substr(Doc_id_Corp, 4) AS INTEGER)) AS n FROM ${tabla} WHERE Doc_id_Corp LIKE ?`,
    [`${prefijo}%`],
  );
  const numeros = dados.get(base) ?? {};
  numeros[prefijo] = Math.max(numeros[prefijo] ?? 0, usado?.n ?? 0) + 1;
  dados.set(base, numeros);
  return [{ [`${prefijo}_Secuencial`]: prefijo + conCeros(numeros[prefijo], 6) }];
}

export const gastos: Area = { servicios: { Secuencial } };
