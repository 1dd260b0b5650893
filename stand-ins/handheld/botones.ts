/** Events of the device that know whether a page takes care of them. */
export class Botones extends EventTarget {
  readonly #oyentes = new Map<string, Set<unknown>>();

  override addEventListener(
    tipo: string,
    oyente: EventListenerOrEventListenerObject | null,
    opciones?: boolean | AddEventListenerOptions,
  ): void {
    super.addEventListener(tipo, oyente, opciones);
    this.#oyentes.set(tipo, (this.#oyentes.get(tipo) ?? new Set()).add(oyente));
  }

  override removeEventListener(
    tipo: string,
    oyente: EventListenerOrEventListenerObject | null,
    opciones?: boolean | EventListenerOptions,
  ): void {
    super.removeEventListener(tipo, oyente, opciones);
    this.#oyentes.get(tipo)?.delete(oyente);
  }

  atiende(tipo: string): boolean {
    return Boolean(this.#oyentes.get(tipo)?.size);
  }
}
