/** Written so that no text can be read in two ways: a refusal takes no longer than the text is long. */
const forma = /^\w+(?:[.-]\w+)*@\w+(?:[.-]\w+)*\.\w{2,3}$/;

/** Whether the server's mail takes the address. */
export const ValidateEmail = (direccion: string): boolean => forma.test(direccion);
