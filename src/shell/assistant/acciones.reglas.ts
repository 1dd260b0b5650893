/** The pages that the assistant may open, and the keys under which they get its values. */
const acciones: Record<string, [pagina: string, claves: string[]]> = {
  OpcionesTablero: ['tablero?', ['Sec', 'Tipo', 'a', 'numero']],
  OpcionesChat: ['mensajes?', ['Nomb']],
  Opciones: ['opciones?', ['Cambio']],
  OpcionesPedidos: ['pedidos?', ['Cambio']],
  OpcionesCobros: ['cobros_clnt?', ['Cambio']],
  OpcionesCotizacion: ['pedidos?vista=_COTIZACION&', ['Cambio']],
  OpcionesScanDocumen: ['scan_documentos?', ['Cambio']],
};

/** The attributes in which an answer names an action and its values, a list in JSON. */
export const atributosAccion = ['data-accion', 'data-valores'];

function leerValores(texto = ''): string[] {
  try {
    const valores: unknown = JSON.parse(texto || '[]');
    return Array.isArray(valores) ? valores.map((valor) => String(valor ?? '')) : [];
  } catch {
    return [];
  }
}

/** The address that an action opens; nothing for one that the app doesn't know. A value that is missing has no key. */
export function direccionAccion(nombre = '', textoValores?: string): string | undefined {
  if (!Object.hasOwn(acciones, nombre)) return undefined;
  const [pagina, claves] = acciones[nombre] as (typeof acciones)[string];
  const valores = leerValores(textoValores);
  const pares = claves.flatMap((clave, n) =>
    valores[n] ? [`${clave}=${encodeURIComponent(valores[n])}`] : [],
  );
  return `${pagina}${pares.join('&')}`.replace(/[?&]$/, '');
}
