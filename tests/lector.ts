import type { Page } from 'playwright-core';

/** Keys by what they do; the others only write their sign. */
const teclas: Record<string, { key: string; windowsVirtualKeyCode: number }> = {
  '\r': { key: 'Enter', windowsVirtualKeyCode: 13 },
  ' ': { key: ' ', windowsVirtualKeyCode: 32 },
};

interface Tecleo {
  /** So many milliseconds later comes the last sign. */
  tarde?: number;
  /** The keys don't tell what they write, as those on the screen of a phone. */
  sinNombre?: boolean;
}

/**
 * Types what a reader does that works like a keyboard: the signs follow each other by so many milliseconds, however busy
 * this machine is. "\r" is Enter. Readers that write a whole code at once do what `keyboard.insertText` does.
 */
export async function teclear(
  pagina: Page,
  texto: string,
  intervalo = 8,
  { tarde = 0, sinNombre = false }: Tecleo = {},
): Promise<void> {
  const consola = await pagina.context().newCDPSession(pagina);
  // The browser's own clock, whatever day the tests live through.
  const ahora = performance.timeOrigin + performance.now();
  await Promise.all(
    [...texto].flatMap((text, n) => {
      const momento = ahora + n * intervalo + (n === texto.length - 1 ? tarde : 0);
      const nombre = sinNombre
        ? { key: 'Unidentified', windowsVirtualKeyCode: 229 }
        : { key: text, ...teclas[text] };
      const tecla = { ...nombre, timestamp: momento / 1000 };
      return [
        consola.send('Input.dispatchKeyEvent', { type: 'keyDown', text, ...tecla }),
        consola.send('Input.dispatchKeyEvent', { type: 'keyUp', ...tecla }),
      ];
    }),
  );
  await consola.detach();
}
