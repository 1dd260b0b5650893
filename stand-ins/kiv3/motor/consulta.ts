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

/** Clients write an "é" as %C3%A9 or as %E9 and a "€" also as %u20AC; a "%" without a code stays as it is. */
const decodificar = (texto: string): string =>
  texto.replace(/%u([\da-f]{4})|(?:%[\da-f]{2})+/gi, (escapes, unidad?: string) =>
    unidad ? String.fromCharCode(Number.parseInt(unidad, 16)) : decodificarBytes(escapes),
  );

function partir(consulta: string): [nombre: string, valor: string][] {
  const partes = consulta.split('&').filter(Boolean);
  return partes.map((parte) => {
    const igual = parte.includes('=') ? parte.indexOf('=') : parte.length;
    return [parte.slice(0, igual), parte.slice(igual + 1)];
  });
}

/** The values of a query, the text after "?" of an address; "+" is a blank. */
export function leerConsulta(consulta: string): URLSearchParams {
  const valores = new URLSearchParams();
  for (const parte of partir(consulta))
    valores.append(...(parte.map((uno) => decodificar(uno.replaceAll('+', ' '))) as [string, string]));
  return valores;
}

/** A value made of fields with "|" between them. They are parted once it is decoded, so an encoded "|" parts them too. */
export const leerCampos = (consulta: string, nombre: string): string[] =>
  (leerConsulta(consulta).get(nombre) ?? '').split('|');
