/** Signs that follow each other faster than this come from a reader, not from fingers. */
const entreSignos = 50;

/** A reader's radio link may hold a sign back for so long. */
const demora = 100;

/** Slow readers are no faster than quick fingers, but they type long numbers without a pause. */
const codigoLento = /^(?=.*\d{3})\S{8,}$/;

/**
 * Tells a code that a reader types from what a person does: its signs come in one burst. `minimo` is how many make one
 * where people type on real keys too.
 */
export class Rafaga {
  /** What came so far, parted where a sign took longer than a reader needs. */
  #partes: string[] = [];
  #ultimo = Number.NEGATIVE_INFINITY;

  constructor(readonly minimo: number) {}

  /** Whether a sign that comes at this moment, in milliseconds, goes on with the burst. */
  sigue(momento: number): boolean {
    return momento - this.#ultimo <= demora;
  }

  /** Whether it comes as fast as only a reader types. */
  enSeguida(momento: number): boolean {
    return momento - this.#ultimo <= entreSignos;
  }

  agregar(signos: string, momento: number): void {
    if (!this.sigue(momento)) this.#partes = [];
    const seguidos = this.enSeguida(momento) ? (this.#partes.pop() ?? '') : '';
    this.#partes.push(seguidos + signos);
    this.#ultimo = momento;
  }

  /**
   * The code, if what came since the last pause is one; then the next burst begins. `cierre` is the moment of the key
   * that ends it, which counts like a sign when it comes as fast. `minimo` holds where nobody else types.
   */
  terminar(cierre = Number.POSITIVE_INFINITY, minimo = this.minimo): string | undefined {
    const signos = this.#partes.join('');
    const largos = this.#partes.map((parte) => parte.trim().length);
    if (this.enSeguida(cierre)) largos.push((largos.pop() ?? 0) + 1);
    this.#partes = [];
    this.#ultimo = Number.NEGATIVE_INFINITY;
    return Math.max(0, ...largos) >= minimo || codigoLento.test(signos) ? signos.trim() : undefined;
  }
}
