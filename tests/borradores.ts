import type { Page } from 'playwright-core';

/**
 * Gives the document that the page left unfinished the lines of an earlier version, which called the columns of a product
 * by their places. The user opens the page again afterwards. `campo` is what the form calls them, or another field to be
 * filled, and `sin` a field that the earlier version didn't have yet.
 */
export async function conLineasAnteriores(
  pagina: Page,
  cajon: string,
  lineas: object | string,
  campo = 'lineas',
  sin = '',
): Promise<void> {
  const direccion = pagina.url();
  // A page that has the document open would write it again.
  await pagina.goto(direccion.replace(/\w+\.html/, '1.html'));
  await pagina.evaluate(
    ([nombre, nuevas, campo, sin]) =>
      new Promise<void>((listo, fallo) => {
        const apertura = indexedDB.open(nombre);
        apertura.onsuccess = () => {
          const base = apertura.result;
          const cambio = base.transaction(base.objectStoreNames, 'readwrite');
          const cursor = cambio.objectStore(base.objectStoreNames[0] ?? '').openCursor();
          cursor.onsuccess = () => {
            if (!cursor.result) return fallo(new Error(`Nothing was left in "${nombre}"`));
            const { [sin]: _, ...anterior } = cursor.result.value;
            cursor.result.update({ ...anterior, [campo]: nuevas });
          };
          cambio.oncomplete = () => {
            base.close();
            listo();
          };
        };
      }),
    [cajon, lineas, campo, sin] as const,
  );
  await pagina.goto(direccion);
}
