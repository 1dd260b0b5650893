/** Tells whether the view is still the one that asked. */
export type Vigente = () => boolean;

/**
 * Guards a view that loads: each opening gets a mark, and an answer whose mark is old belongs to what the view
 * showed before and is dropped.
 */
export function apertura() {
  let ultima = 0;
  return {
    abrir(): Vigente {
      const propia = ++ultima;
      return () => propia === ultima;
    },
    /** The view is closed: nothing that is still on its way may enter it. */
    cerrar(): void {
      ultima++;
    },
  };
}
