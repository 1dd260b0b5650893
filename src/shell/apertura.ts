/** Tells whether the view is still the one that asked. */
export type Vigente = () => boolean;

/**
 * Guards a view that loads: each opening gets a mark, and an answer whose mark is old belongs to what the view
 * showed before and is dropped.
 */
export function apertura() {
  let ultima = 0;
  let relevar = () => {};
  let relevo = Promise.resolve();
  const pasar = () => {
    ultima++;
    relevar();
    relevo = new Promise((listo) => {
      relevar = listo;
    });
  };
  return {
    abrir(): Vigente {
      pasar();
      const propia = ultima;
      return () => propia === ultima;
    },
    /** The view is closed: nothing that is still on its way may enter it. */
    cerrar: pasar,
    /** Settles when the opening that holds now is over. */
    relevo: () => relevo,
  };
}
