import { type Oido, puente } from './puente.ts';

/** Says a text aloud and settles when it is said; fails where the device has no voice. */
export function hablar(texto: string, idioma: string, velocidad: number): Promise<void> {
  if (puente?.hablar) return puente.hablar(texto, idioma, velocidad);
  return new Promise((listo, fallo) => {
    const frase = new SpeechSynthesisUtterance(texto);
    frase.lang = idioma;
    frase.rate = velocidad;
    frase.onend = () => listo();
    frase.onerror = ({ error }) => fallo(new Error(error));
    speechSynthesis.speak(frase);
  });
}

/** What browsers have, under the name that most give it. */
interface Reconocedor extends EventTarget {
  lang: string;
  maxAlternatives: number;
  interimResults: boolean;
  start(): void;
  stop(): void;
}

type Resultados = Event & { results: ArrayLike<ArrayLike<{ transcript: string }>> };

const { webkitSpeechRecognition: Reconocedor } = globalThis as {
  webkitSpeechRecognition?: new () => Reconocedor;
};

function deNavegador(Clase: new () => Reconocedor): Oido {
  let actual: Reconocedor | undefined;
  return {
    disponible: async () => true,
    // The browser asks by itself when it begins to listen.
    permitido: async () => true,
    pedirPermiso: async () => {},
    escuchar: ({ idioma, alternativas }, alOir) =>
      new Promise((listo, fallo) => {
        actual = new Clase();
        Object.assign(actual, { lang: idioma, maxAlternatives: alternativas, interimResults: true });
        actual.addEventListener('result', (evento) => {
          const partes = Array.from((evento as Resultados).results);
          alOir([partes.map((parte) => parte[0]?.transcript ?? '').join('')]);
        });
        actual.addEventListener('error', () => fallo(new Error('Nothing was understood')));
        actual.addEventListener('end', () => listo());
        actual.start();
      }),
    detener: async () => actual?.stop(),
  };
}

/** Missing where neither the device nor its browser understands speech. */
export const oido: Oido | undefined = puente?.oido ?? (Reconocedor && deNavegador(Reconocedor));

/** A short sign for the hand that holds the device. */
export function vibrar(milisegundos: number): void {
  if (puente?.vibrar) puente.vibrar(milisegundos);
  else navigator.vibrate?.(milisegundos);
}
