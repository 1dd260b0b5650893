import './pasarela.css';

export interface Pasarela {
  /** Brings the next one to the front, or the one before; after the last comes the first. */
  next(): void;
  prev(): void;
}

/** So many on each side are seen behind the one in front. */
const alcance = 4;

/**
 * Makes a coverflow of a strip of pictures: the browser moves it under the finger, the one in the middle stands in
 * front and its neighbours step back. `alElegir` gets the place of the one in front, the first one at once. `ancho` is
 * that of a picture behind it.
 */
export function pasarela(tira: HTMLElement, alElegir: (posicion: number) => void, ancho = 150): Pasarela {
  tira.style.setProperty('--ancho', `${ancho}px`);
  let actual = -1;
  let cercanas: HTMLElement[] = [];

  const colocar = () => {
    const lugar = tira.scrollLeft / ancho;
    const centro = Math.round(lugar);
    const primera = Math.max(0, centro - alcance);
    for (const una of cercanas) una.classList.remove('cerca', 'actual');
    cercanas = Array.from(tira.children).slice(primera, centro + alcance + 1) as HTMLElement[];
    cercanas.forEach((una, n) => {
      const lado = primera + n - lugar;
      una.classList.add('cerca');
      una.classList.toggle('actual', primera + n === centro);
      una.style.setProperty('--lado', String(lado));
      una.style.setProperty('--lejos', String(Math.abs(lado)));
      una.style.zIndex = String(alcance + 1 - Math.round(Math.abs(lado)));
    });
    if (centro === actual) return;
    actual = centro;
    alElegir(centro);
  };

  tira.addEventListener('scroll', colocar, { passive: true });
  tira.addEventListener('click', ({ target }) => {
    const tocada = cercanas.find((una) => una.contains(target as Node));
    if (tocada) tocada.scrollIntoView({ behavior: 'smooth', inline: 'center', block: 'nearest' });
  });
  colocar();
  const avanzar = (pasos: number) => {
    const cuantas = tira.childElementCount;
    tira.scrollTo({ left: ((actual + pasos + cuantas) % cuantas) * ancho, behavior: 'smooth' });
  };
  return { next: () => avanzar(1), prev: () => avanzar(-1) };
}
