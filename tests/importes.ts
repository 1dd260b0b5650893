import type { Page } from 'playwright-core';

/** The amounts in sight that can't be read to their end, because they run out of a box around them. */
export const cortados = (pagina: Page): Promise<string[]> =>
  pagina.evaluate(() => {
    const textos = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const trozo = document.createRange();
    const fuera: string[] = [];
    while (textos.nextNode()) {
      const { textContent, parentElement } = textos.currentNode;
      if (!/\d\.\d\d/.test(textContent ?? '') || !parentElement?.checkVisibility()) continue;
      trozo.selectNodeContents(textos.currentNode);
      const { left, right } = trozo.getBoundingClientRect();
      for (let caja: Element | null = parentElement; caja; caja = caja.parentElement) {
        const borde = caja.getBoundingClientRect();
        if (left >= borde.left - 1 && right <= borde.right + 1) continue;
        fuera.push(textContent?.trim() ?? '');
        break;
      }
    }
    return fuera;
  });
