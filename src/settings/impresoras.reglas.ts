const texto = (x: number, palabra: string) => `^FT${x},89^A0R,175,264^FB1070,1,0,C^FH^FD${palabra}^FS`;

/** A label of 799 by 1199 dots that says what it is, with the company's logo if there is one. */
export const etiquetaPrueba = (velocidad: string, logo: string): string =>
  [
    '\x10CT~~CD,~CC^~CT~^XA~TA000~JSN^LT0^MNW^MTD^PON^PMN^LH0,0^JMA^PR',
    velocidad,
    ',7~SD8^JUS^LRN^CI0^XZ^XA^MMT^PW799^LL1199^LS0',
    texto(573, 'Prueba'),
    texto(352, 'de'),
    texto(131, 'Impresion'),
    '^PQ1,0,1,Y',
    logo && `^FO672,65^GFA,${logo}`,
    '^XZ',
  ].join('');
