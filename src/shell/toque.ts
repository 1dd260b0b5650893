let ultimo = new MouseEvent('click');

/** Whether a tap is the second one of a hasty finger, who hasn't seen yet what the first one did. */
export function esRepetido(toque: MouseEvent): boolean {
  const { timeStamp, clientX, clientY } = ultimo;
  ultimo = toque;
  const lejos = Math.hypot(toque.clientX - clientX, toque.clientY - clientY);
  return toque.timeStamp - timeStamp < 400 && lejos < 24;
}

/** Enter and Space do what a tap does, on a row that is a button without being one for the browser. */
export function teclaComoToque(tecla: KeyboardEvent): void {
  if (tecla.key !== 'Enter' && tecla.key !== ' ') return;
  tecla.preventDefault();
  (tecla.target as HTMLElement).click();
}
