import type { Page } from 'playwright-core';

interface Archivo {
  nombre: string;
  tipo?: string;
  /** What it holds; a number makes it that many bytes long, all of them `relleno`. */
  contenido: string | number;
  relleno?: number;
}

/**
 * Chooses a file in the dialog that `abrir` opens. The page makes it itself: one of many megabytes takes a busy machine
 * longer to hand over than a test may wait.
 */
export async function elegirArchivo(
  pagina: Page,
  abrir: () => Promise<void>,
  { nombre, tipo = 'application/pdf', contenido, relleno = 97 }: Archivo,
): Promise<void> {
  const [eleccion] = await Promise.all([pagina.waitForEvent('filechooser'), abrir()]);
  await eleccion.element().evaluate(
    (entrada, [nombre, tipo, contenido, relleno]) => {
      const bytes = typeof contenido === 'number' ? new Uint8Array(contenido).fill(relleno) : contenido;
      const elegidos = new DataTransfer();
      elegidos.items.add(new File([bytes], nombre, { type: tipo }));
      (entrada as HTMLInputElement).files = elegidos.files;
      entrada.dispatchEvent(new Event('change', { bubbles: true }));
    },
    [nombre, tipo, contenido, relleno] as const,
  );
}
