/**
 * The key-value store: texts that outlive pages and launches. It holds about five million characters; a text
 * that no longer fits leaves the old one in place and is told with the event `almacenlleno` on the window.
 */
export const almacen = {
  leer: (clave: string): string | null => localStorage.getItem(clave),

  escribir(clave: string, texto: string): boolean {
    try {
      localStorage.setItem(clave, texto);
      return true;
    } catch {
      window.dispatchEvent(new Event('almacenlleno'));
      return false;
    }
  },

  borrar: (clave: string): void => localStorage.removeItem(clave),

  claves: (): string[] => Object.keys(localStorage),
};
