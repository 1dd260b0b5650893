/** Why something didn't count, and which code or product that was. */
export type Negado = [motivo: string, cual: string];

export const noEsCaja = 'Este código no es de una caja:';
export const noEstaProducto = '¡No existe el producto escaneado!';
export const sinCantidad = 'Esta etiqueta no dice cuánto contiene. Escribe la cantidad.';
