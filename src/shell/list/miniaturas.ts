import { type CeldaMiniatura, modcache } from './modcache.ts';

/**
 * Boxes are watched one by one only while their group is near the screen: to watch each of thousands makes scrolling
 * heavy.
 */
const grupos = new IntersectionObserver(
  (cambios) => {
    for (const { target, isIntersecting } of cambios) {
      const celdas = target.querySelectorAll<CeldaMiniatura>('.miniatura');
      if (isIntersecting) modcache.init(celdas);
      else modcache.soltar(celdas);
    }
  },
  { scrollMargin: '50%' },
);

/** Loads the pictures of a group of rows when the user comes near them. Groups that got more rows are looked at anew. */
export function vigilarMiniaturas(grupo: Element): void {
  grupos.unobserve(grupo);
  if (grupo.querySelector('.miniatura')) grupos.observe(grupo);
}
