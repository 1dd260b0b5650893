import { puente } from './puente.ts';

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
