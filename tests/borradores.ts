import type { Page } from 'playwright-core';

/**
 * Gives the document that the page left unfinished the lines of an earlier version, which called the columns of a product
 * by their places. The user opens the page again afterwards. `campo` is what the form calls them.
 */
export async function conLineasAnteriores(
  pagina: Page,
  cajon: string,
  lineas: object[],
  campo = 'lineas',
): Promise<void> {
  const direccion = pagina.url();
  // A page that has the document open would write it again.
  await pagina.goto(direccion.replace(/\w+\.html/, '1.html'));
  await pagina.evaluate(
    ([nombre, nuevas, campo]) =>
      new Promise<void>((listo, fallo) => {
        const apertura = indexedDB.open(nombre);
        apertura.onsuccess = () => {
          const base = apertura.result;
          const cambio = base.transaction(base.objectStoreNames, 'readwrite');
          const cursor = cambio.objectStore(base.objectStoreNames[0] ?? '').openCursor();
          cursor.onsuccess = () => {
            if (cursor.result) cursor.result.update({ ...cursor.result.value, [campo]: nuevas });
            else fallo(new Error(`Nothing was left in "${nombre}"`));
          };
          cambio.oncomplete = () => {
            base.close();
            listo();
          };
        };
      }),
    [cajon, lineas, campo] as const,
  );
  await pagina.goto(direccion);
}
