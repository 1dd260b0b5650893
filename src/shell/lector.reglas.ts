/** Signs that follow each other faster than this come from a reader, not from fingers. */
const entreSignos = 50;

/**
 * Tells a code that a reader types from what a person does: its signs come in one burst. `minimo` is how many make one
 * where people type on real keys too.
 */
export class Rafaga {
  #signos = '';
  #ultimo = Number.NEGATIVE_INFINITY;

  constructor(readonly minimo: number) {}

  /** Takes what was typed at a moment, in milliseconds. True when it begins anew. */
  agregar(signos: string, momento: number): boolean {
    const nueva = momento - this.#ultimo > entreSignos;
    this.#signos = nueva ? signos : this.#signos + signos;
    this.#ultimo = momento;
    return nueva;
  }

  /** The code, if what came since the last pause is one; then the next burst begins. */
  terminar(): string | undefined {
    const codigo = this.#signos.trim();
    this.#signos = '';
    this.#ultimo = Number.NEGATIVE_INFINITY;
    return codigo.length >= this.minimo ? codigo : undefined;
  }
}
