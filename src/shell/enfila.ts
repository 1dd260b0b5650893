/**
 * Does the same with each element, a few at a time, so that a request's time limit begins when it really leaves. The
 * results stand in the order of the elements. One that fails, by giving nothing, ends it all: the rest isn't begun.
 * A browser has six lines to a server; who lets the user go on meanwhile leaves him some of them.
 */
export async function enFila<T, R>(
  elementos: readonly T[],
  hacer: (elemento: T) => Promise<R | undefined>,
  lineas = 6,
): Promise<R[] | undefined> {
  const hechos: R[] = [];
  let siguiente = 0;
  let fallo = false;
  const linea = async () => {
    while (!fallo && siguiente < elementos.length) {
      const lugar = siguiente++;
      const hecho = await hacer(elementos[lugar] as T);
      if (hecho === undefined) fallo = true;
      else hechos[lugar] = hecho;
    }
  };
  await Promise.all(Array.from({ length: lineas }, linea));
  return fallo ? undefined : hechos;
}
