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

  /** Whether a sign that comes at this moment, in milliseconds, goes on with the burst. */
  sigue(momento: number): boolean {
    return momento - this.#ultimo <= entreSignos;
  }

  agregar(signos: string, momento: number): void {
    this.#signos = this.sigue(momento) ? this.#signos + signos : signos;
    this.#ultimo = momento;
  }

  /**
   * The code, if what came since the last pause is one; then the next burst begins. `cierre` is the moment of the key
   * that ends it, which counts like a sign when it comes as fast. `minimo` holds where nobody else types.
   */
  terminar(cierre = Number.POSITIVE_INFINITY, minimo = this.minimo): string | undefined {
    const codigo = this.#signos.trim();
    const largo = codigo.length + Number(this.sigue(cierre));
    this.#signos = '';
    this.#ultimo = Number.NEGATIVE_INFINITY;
    return largo >= minimo ? codigo : undefined;
  }
}
