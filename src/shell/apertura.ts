/** Tells whether the view is still the one that asked. */
export type Vigente = () => boolean;

/**
 * Guards a view that loads: each opening gets a mark, and an answer whose mark is old belongs to what the view
 * showed before and is dropped.
 */
export function apertura() {
  let ultima = 0;
  const marca = (): Vigente => {
    const propia = ultima;
    return () => propia === ultima;
  };
  return {
    abrir(): Vigente {
      ultima++;
      return marca();
    },
    /** The mark of the opening that holds now. */
    actual: marca,
    /** The view is closed: nothing that is still on its way may enter it. */
    cerrar(): void {
      ultima++;
    },
  };
}
