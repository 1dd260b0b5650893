const utf8 = new TextDecoder('utf-8', { fatal: true });
const latino = new TextDecoder('windows-1252');

function decodificarBytes(escapes: string): string {
  const bytes = Buffer.from(escapes.replaceAll('%', ''), 'hex');
  try {
    return utf8.decode(bytes);
  } catch {
    return latino.decode(bytes);
  }
}

/**
 * One name or value of a query. Clients write an "é" as %C3%A9 or as %E9 and a "€" also as %u20AC; "+" is a
 * blank, and a "%" without a code stays as it is.
 */
const decodificar = (texto: string): string =>
  texto
    .replaceAll('+', ' ')
    .replace(/%u([\da-f]{4})|(?:%[\da-f]{2})+/gi, (escapes, unidad?: string) =>
      unidad ? String.fromCharCode(Number.parseInt(unidad, 16)) : decodificarBytes(escapes),
    );

/** The values of a query, the text after "?" of an address. */
export function leerConsulta(texto: string): URLSearchParams {
  const valores = new URLSearchParams();
  for (const parte of texto.split('&').filter(Boolean)) {
    const igual = parte.includes('=') ? parte.indexOf('=') : parte.length;
    valores.append(decodificar(parte.slice(0, igual)), decodificar(parte.slice(igual + 1)));
  }
  return valores;
}
