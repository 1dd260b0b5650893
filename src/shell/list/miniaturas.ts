import type { Categoria } from './modcache.datos.ts';
import { type CeldaMiniatura, modcache } from './modcache.ts';

export interface OpcionesMiniaturas {
  categoria: Categoria;
  tam: number;
}

/**
 * Loads the pictures of a long list as their rows come near the screen: nobody waits or pays for thousands that are
 * never looked at. Rows are watched in groups, because watching each one makes scrolling heavy.
 */
export function miniaturasAlVer(lista: Element, { categoria, tam }: OpcionesMiniaturas) {
  const cerca = new Set<Element>();
  let pausa: ReturnType<typeof setTimeout>;

  const cargar = () => {
    const celdas = [...cerca].flatMap((grupo) => [...grupo.querySelectorAll<CeldaMiniatura>('.miniatura')]);
    for (const grupo of cerca) vigia.unobserve(grupo);
    cerca.clear();
    if (celdas.length) modcache.init(celdas, categoria, tam);
  };

  const vigia = new IntersectionObserver(
    (grupos) => {
      for (const { target, isIntersecting } of grupos)
        if (isIntersecting) cerca.add(target);
        else cerca.delete(target);
      // Rows that only rush by need no picture.
      clearTimeout(pausa);
      pausa = setTimeout(cargar, 100);
    },
    { root: lista, rootMargin: '50%' },
  );

  return {
    vigilar(grupo: Element): void {
      if (grupo.querySelector('.miniatura')) vigia.observe(grupo);
    },
    /** The list is drawn anew. */
    olvidar(): void {
      vigia.disconnect();
      cerca.clear();
    },
  };
}
