import { redondear, sumar } from '../shell/numeros.ts';
import { referenciaDe } from '../shell/referencia.ts';
import type { Vigilancia } from '../shell/sending/envio.ts';
import type { Factura } from './facturas.reglas.ts';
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
 * A collection is booked when each invoice owes less than right before by just what was paid of it, and surely isn't when
 * one owes more than that. What was owed when it was written says nothing, since somebody else may have collected the same
 * invoice meanwhile. `id` is where it waits, if it left as it is now before.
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
        if (!antes || !ahora) return undefined;
        const sobra = pagadas.map(({ referencia }) => {
          // All instalments of an invoice bear its number.
          const deEsta = (una: { referencia: string }) => una.referencia === referencia;
          const debe = (cuotas: typeof antes) => sumar(...cuotas.filter(deEsta).map(({ deuda }) => deuda));
          const pagado = sumar(...pagadas.filter(deEsta).map(({ cantidad }) => Number(cantidad)));
          return Number(redondear(debe(antes) - debe(ahora) - pagado, 2));
        });
        if (sobra.some((una) => una < 0)) return false;
        // Where more was paid than this, there is other money, with this one or without it.
        return sobra.every((una) => una === 0) || undefined;
      };
    },
  };
}
