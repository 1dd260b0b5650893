/** Behaviour that page markup gets by its classes. */
export const init = {
  /** Lets every field of class `auto` grow with its text, never below four rows once it is typed into. */
  texarea(filas = 0): void {
    for (const campo of document.querySelectorAll<HTMLTextAreaElement>('textarea.auto')) {
      campo.rows = filas >= 2 ? filas : 4;
      campo.addEventListener('input', () => {
        campo.rows = 4;
        campo.rows = Math.max(4, Math.floor(campo.scrollHeight / 15));
      });
    }
  },

  /** Switches of class `checkbox` follow a swipe: to the right is on, to the left or no movement is off. */
  checkbox(): void {
    for (const interruptor of document.querySelectorAll<HTMLElement>('.checkbox')) {
      const entrada = interruptor.firstElementChild as HTMLInputElement;
      let desde = 0;
      interruptor.addEventListener('touchstart', (toque) => {
        desde = toque.changedTouches[0]?.clientX ?? 0;
      });
      interruptor.addEventListener('touchend', (toque) => {
        const marcado = (toque.changedTouches[0]?.clientX ?? 0) > desde;
        if (marcado === entrada.checked) return;
        entrada.checked = marcado;
        entrada.dispatchEvent(new Event('change', { bubbles: true }));
      });
    }
  },
};
