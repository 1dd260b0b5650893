/**
 * Assembles a small PDF by hand: a content stream with the text, five numbered objects, the table
 * of their byte offsets and the trailer.
 */
const margen = 56;

/** Lines of text as a PDF file of one A4 page; the first line is its title. */
export function comoPdf(texto: string): Buffer {
  // Backslashes and parentheses delimit or escape PDF strings, so they are escaped before each
  // line is wrapped in them.
  const renglones = texto
    .replace(/[\\()]/g, '\\$&')
    .split('\n')
    .map((linea, n) => `/F1 ${n ? 12 : 22} Tf (${linea}) Tj T*`);
  const pagina = `BT 24 TL ${margen} ${842 - margen * 1.5} Td\n${renglones.join('\n')}\nET`;
  // Position gives the object number: references such as `4 0 R` depend on this order.
  const objetos = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${pagina.length} >>\nstream\n${pagina}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
  ];
  let archivo = '%PDF-1.4\n';
  const lugares = objetos.map((objeto, n) => {
    // The offset must be taken before the object is appended. String length equals bytes because
    // the file is written as latin1.
    const lugar = archivo.length;
    archivo += `${n + 1} 0 obj\n${objeto}\nendobj\n`;
    return `${String(lugar).padStart(10, '0')} 00000 n \n`;
  });
  const indice = `xref\n0 ${objetos.length + 1}\n0000000000 65535 f \n${lugares.join('')}`;
  const cola = `trailer << /Size ${objetos.length + 1} /Root 1 0 R >>\nstartxref\n${archivo.length}\n%%EOF\n`;
  return Buffer.from(archivo + indice + cola, 'latin1');
}
