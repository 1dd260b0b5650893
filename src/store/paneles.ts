type Sentido = 'horizontal' | 'vertical';

/** How far a finger moves before it drags, in pixels, and how much of a pane turns it. */
const umbral = 10;
const paraPasar = 20;

/** What a finger has done so far: one that began in the other direction drags nothing until it is lifted. */
interface Arrastre {
  desde: [x: number, y: number];
  movido: number;
  mio?: boolean;
}

/** The middle of all fingers. */
function centro({ touches }: TouchEvent): [x: number, y: number] {
  const dedos = [...touches];
  const media = (valores: number[]) => valores.reduce((suma, uno) => suma + uno, 0) / dedos.length;
  return [media(dedos.map(({ clientX }) => clientX)), media(dedos.map(({ clientY }) => clientY))];
}

/**
 * Panes beside or below each other, of which one is in sight; a finger drags them. One carousel may stand in a pane of
 * another with the other direction: each drag belongs to the one whose direction it begins in.
 */
export class PaneCarousel {
  readonly #contenedor: HTMLElement;
  readonly #sentido: Sentido;
  #actual = 0;
  #arrastre: Arrastre | undefined;

  constructor(contenedor: HTMLElement, sentido: Sentido) {
    this.#contenedor = contenedor;
    this.#sentido = sentido;
    contenedor.addEventListener('touchstart', (toque) => {
      this.#arrastre ??= { desde: centro(toque), movido: 0 };
    });
    contenedor.addEventListener('touchmove', (toque) => this.#mover(toque), { passive: false });
    contenedor.addEventListener('touchend', (toque) => toque.touches.length || this.#soltar(true));
    contenedor.addEventListener('touchcancel', () => this.#soltar(false));
    this.show(0);
  }

  /** Shows a pane, moved by so many percent of its size. */
  show(posicion: number, porcentaje = 0, animado = false): void {
    const paneles = [...this.#contenedor.children] as HTMLElement[];
    this.#actual = Math.max(0, Math.min(posicion, paneles.length - 1));
    this.#contenedor.classList.toggle('animate', animado);
    const eje = this.#sentido === 'horizontal' ? 'X' : 'Y';
    paneles.forEach((panel, n) => {
      panel.style.transform = `translate${eje}(${(n - this.#actual) * 100 + porcentaje}%)`;
    });
  }

  #mover(toque: TouchEvent): void {
    const arrastre = this.#arrastre;
    if (!arrastre || arrastre.mio === false) return;
    const [x, y] = centro(toque);
    const [dx, dy] = [x - arrastre.desde[0], y - arrastre.desde[1]];
    if (arrastre.mio === undefined) {
      if (Math.max(Math.abs(dx), Math.abs(dy)) < umbral) return;
      arrastre.mio = Math.abs(dx) > Math.abs(dy) === (this.#sentido === 'horizontal');
      if (!arrastre.mio) return;
    }
    toque.preventDefault();
    const { clientWidth, clientHeight } = this.#contenedor;
    arrastre.movido = this.#sentido === 'horizontal' ? (100 * dx) / clientWidth : (100 * dy) / clientHeight;
    this.show(this.#actual, arrastre.movido);
  }

  /** A drag that was long enough turns to the next pane; any other one springs back. */
  #soltar(entero: boolean): void {
    const { mio, movido = 0 } = this.#arrastre ?? {};
    this.#arrastre = undefined;
    if (!mio) return;
    const pasa = entero && Math.abs(movido) > paraPasar;
    this.show(this.#actual - (pasa ? Math.sign(movido) : 0), 0, true);
  }
}
