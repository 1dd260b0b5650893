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

/** Watches the boxes of a long list by their groups of rows. Groups that got more rows are looked at anew. */
export function vigilarMiniaturas(grupo: Element): void {
  const celdas = grupo.querySelectorAll<CeldaMiniatura>('.miniatura');
  modcache.soltar(celdas);
  grupos.unobserve(grupo);
  if (celdas.length) grupos.observe(grupo);
}
