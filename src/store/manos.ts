/** A hand in the camera's picture, in its pixels. */
export interface Caja {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface Ajustes {
  /** Shows the picture as a mirror would. */
  espejo: boolean;
  /** How many hands it looks for, and how sure it must be of each. */
  maximo: number;
  certeza: number;
}

/** Finds hands in a picture. */
export interface Detector {
  detectar(video: HTMLVideoElement): Promise<{ manos: Caja[]; imagen: CanvasImageSource }>;
}

export interface Punto {
  x: number;
  y: number;
  target: Element;
}

export interface Opciones {
  /** One that is ready; without it the app's own is loaded. */
  model?: Detector;
  modelParams?: Partial<Ajustes>;
  /** Where on the page a hand touches. */
  transform?(mano: Caja, video: HTMLVideoElement, elemento: Element): Punto;
}

const ajustesNormales: Ajustes = { espejo: true, maximo: 2, certeza: 0.6 };

const sobreElemento: NonNullable<Opciones['transform']> = (mano, video, target) => {
  const { left, top, width, height } = target.getBoundingClientRect();
  return {
    x: ((mano.left + mano.width / 2) / video.width) * width + left,
    y: ((mano.top + mano.height / 2) / video.height) * height + top,
    target,
  };
};

async function encender(video: HTMLVideoElement): Promise<void> {
  try {
    const { width, height } = video;
    video.srcObject = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'user', width, height },
    });
    await video.play();
  } catch (causa) {
    throw new Error('Start video failed', { cause: causa });
  }
}

/** Touches the page as fingers would. */
function tocar(elemento: Element, tipo: 'touchstart' | 'touchmove' | 'touchend', puntos: Punto[]): void {
  const dedos = puntos.map(
    ({ x, y, target }, identifier) => new Touch({ identifier, target, clientX: x, clientY: y }),
  );
  const quedan = tipo === 'touchend' ? [] : dedos;
  elemento.dispatchEvent(
    new TouchEvent(tipo, {
      touches: quedan,
      targetTouches: quedan,
      changedTouches: dedos,
      bubbles: true,
      cancelable: true,
    }),
  );
}

function dibujar(pincel: CanvasRenderingContext2D, imagen: CanvasImageSource, manos: Caja[]): void {
  const { width, height } = pincel.canvas;
  pincel.drawImage(imagen, 0, 0, width, height);
  pincel.strokeStyle = '#7ffe00';
  pincel.lineWidth = 3;
  for (const mano of manos) pincel.strokeRect(mano.left, mano.top, mano.width, mano.height);
}

export const HandTouch = {
  /**
   * Makes each hand before the camera a finger on the element, as long as the page is open. Settles when it has begun, and
   * fails without a camera.
   */
  async start(
    elemento: Element,
    video: HTMLVideoElement,
    lienzo: HTMLCanvasElement,
    { model, modelParams, transform = sobreElemento }: Opciones = {},
  ): Promise<void> {
    await encender(video);
    const detector =
      model ??
      (await (await import('./manos.kit.ts')).cargarDetector({ ...ajustesNormales, ...modelParams }));
    const pincel = lienzo.getContext('2d') as CanvasRenderingContext2D;
    let antes: Caja[] = [];
    const paso = async () => {
      const { manos, imagen } = await detector.detectar(video);
      dibujar(pincel, imagen, manos);
      const puntos = (manos.length ? manos : antes).map((mano) => transform(mano, video, elemento));
      if (puntos.length)
        tocar(elemento, !antes.length ? 'touchstart' : manos.length ? 'touchmove' : 'touchend', puntos);
      antes = manos;
      requestAnimationFrame(paso);
    };
    paso();
  },
};
