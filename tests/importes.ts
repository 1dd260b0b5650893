import type { Page } from 'playwright-core';

/** The amounts in sight that can't be read at once: they run out of a box around them, or go on in the next line. */
export const cortados = (pagina: Page): Promise<string[]> =>
  pagina.evaluate(() => {
    const textos = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const trozo = document.createRange();
    const fuera: string[] = [];
    while (textos.nextNode()) {
      const { textContent, parentElement } = textos.currentNode;
      const importe = /[\d,]+\.\d\d/.exec(textContent ?? '');
      if (!importe || !parentElement?.checkVisibility()) continue;
      trozo.setStart(textos.currentNode, importe.index);
      trozo.setEnd(textos.currentNode, importe.index + importe[0].length);
      if (trozo.getClientRects().length > 1) fuera.push(importe[0]);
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
