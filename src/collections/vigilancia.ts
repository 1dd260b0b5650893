import { referenciaDe } from '../shell/referencia.ts';
import type { Vigilancia } from '../shell/sending/envio.ts';
import { cobrado, type Factura } from './facturas.reglas.ts';
import { leerCuotas } from './formulario.datos.ts';
import { guardados, leerCobro } from './guardados.datos.ts';

/** Whether the server may still book other money of that customer: what he owes then tells nothing of this collection. */
async function hayOtros(cliente: string, id?: number): Promise<boolean> {
  const { pendientes } = guardados.tablas;
  const [dudosos, enCola] = await Promise.all([
    guardados.filas(pendientes, "AND coalesce(enviado, '') <> ''"),
    guardados.sinNumerar(),
  ]);
  return [...dudosos.filter((uno) => uno.id !== id), ...enCola].some(
    (uno) => leerCobro(uno).cliente.id === cliente,
  );
}

/**
 * Compares what is owed with how it was right before. What was owed when the collection was written says nothing, since
 * somebody else may have collected the same invoice meanwhile. `id` is where it waits, if it left as it is now before.
 */
export function vigilarDeuda(
  cliente: string,
  pagadas: Pick<Factura, 'referencia' | 'cantidad'>[],
  id?: number,
): Vigilancia {
  const leer = () => leerCuotas(referenciaDe(cliente), { callada: true, limite: 5000 });
  return {
    de: cliente,
    async mirar() {
      const antes = (await hayOtros(cliente, id).catch(() => true)) ? undefined : await leer();
      return async () => {
        const ahora = antes && pagadas.length ? await leer() : undefined;
        return antes && ahora && cobrado(pagadas, antes, ahora);
      };
    },
  };
}
