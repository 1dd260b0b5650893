/** One element of a GS1 code: what its identifier stands for, and what follows it. */
interface ElementoGS1 {
  /** The application identifier; that of a measure ends with the number of its decimals: "3202". */
  ai: string;
  titulo: string;
  /** Measures and amounts with their decimals in place, days as dd/mm/yyyy, all else as it was read. */
  contenido: string;
  /** What a measure counts in, or the number of an amount's currency. */
  unidad: string;
}

type Lectura = Pick<ElementoGS1, 'contenido'> & Partial<ElementoGS1>;
type Lector = (datos: string, decimales: number) => Lectura;

const igual: Lector = (contenido) => ({ contenido });

/** Day 0 stands for the whole month. */
const dia: Lector = (fecha) => ({
  contenido: fecha.replace(/(..)(..)(..)/, '$3/$2/20$1').replace(/^00\//, ''),
});

const numero: Lector = (digitos, decimales) => ({ contenido: String(Number(digitos) / 10 ** decimales) });

const enMoneda: Lector = (datos, decimales) => ({
  ...numero(datos.slice(3), decimales),
  unidad: datos.slice(0, 3),
});

/**
 * The identifiers with the titles of the standard, by the form of their data; "n" is any digit. Where the code ends, data
 * of a fixed length may be shorter, unless someone counts with it. Data of a free length ends at a separator.
 */
const formas: [datos: RegExp, leer: Lector, campos: string][] = [
  [/^\d{1,18}/, igual, '00 SSCC'],
  [/^\d{1,14}/, igual, '01 GTIN|02 CONTENT|03 MTO GTIN'],
  [/^\d{1,2}/, igual, '20 VARIANT'],
  [
    /^\d{1,13}/,
    igual,
    `410 SHIP TO LOC|411 BILL TO|412 PURCHASE FROM|413 SHIP FOR LOC|414 LOC No.|415 PAY TO|416 PROD/SERV LOC|417 PARTY`,
  ],
  [
    /^\d{6}/,
    dia,
    `11 PROD DATE|12 DUE DATE|13 PACK DATE|15 BEST BEFORE or BEST BY|16 SELL BY|17 USE BY OR EXPIRY|4326 REL DATE|
     7006 FIRST FREEZE DATE`,
  ],
  [
    /^\d{6}/,
    numero,
    `310n NET WEIGHT (kg)|311n LENGTH (m)|312n WIDTH (m)|313n HEIGHT (m)|314n AREA (m²)|315n NET VOLUME (l)|
     316n NET VOLUME (m³)|320n NET WEIGHT (lb)|321n LENGTH (in)|322n LENGTH (ft)|323n LENGTH (yd)|324n WIDTH (in)|
     325n WIDTH (ft)|326n WIDTH (yd)|327n HEIGHT (in)|328n HEIGHT (ft)|329n HEIGHT (yd)|330n GROSS WEIGHT (kg)|
     331n LENGTH (m), log|332n WIDTH (m), log|333n HEIGHT (m), log|334n AREA (m²), log|335n VOLUME (l), log|
     336n VOLUME (m³), log|337n KG PER m²|340n GROSS WEIGHT (lb)|341n LENGTH (in), log|342n LENGTH (ft), log|
     343n LENGTH (yd), log|344n WIDTH (in), log|345n WIDTH (ft), log|346n WIDTH (yd), log|347n HEIGHT (in), log|
     348n HEIGHT (ft), log|349n HEIGHT (yd), log|350n AREA (in²)|351n AREA (ft²)|352n AREA (yd²)|353n AREA (in²), log|
     354n AREA (ft²), log|355n AREA (yd²), log|356n NET WEIGHT (troy oz)|357n NET VOLUME (oz)|360n NET VOLUME (qt)|
     361n NET VOLUME (gal)|362n VOLUME (qt), log|363n VOLUME (gal), log|364n VOLUME (in³)|365n VOLUME (ft³)|
     366n VOLUME (yd³)|367n VOLUME (in³), log|368n VOLUME (ft³), log|369n VOLUME (yd³), log`,
  ],
  [/^\d{1,8}$/, igual, '30 VAR. COUNT|37 COUNT'],
  [/^\d{1,15}$/, numero, '390n AMOUNT|392n PRICE|394n PRCNT OFF|395n PRICE/UoM'],
  [/^\d{4,18}$/, enMoneda, '391n AMOUNT|393n PRICE'],
  [
    /^.+/s,
    igual,
    `10 BATCH/LOT|21 SERIAL|22 CPV|235 TPX|240 ADDITIONAL ID|241 CUST. PART No.|242 MTO VARIANT|243 PCN|
     250 SECONDARY SERIAL|251 REF. TO SOURCE|253 GDTI|254 GLN EXTENSION COMPONENT|255 GCN|400 ORDER NUMBER|401 GINC|
     402 GSIN|403 ROUTE|420 SHIP TO POST|421 SHIP TO POST|422 ORIGIN|423 COUNTRY - INITIAL PROCESS|424 COUNTRY - PROCESS|
     425 COUNTRY - DISASSEMBLY|426 COUNTRY - FULL PROCESS|427 ORIGIN SUBDIVISION|7001 NSN|7002 MEAT CUT|7003 EXPIRY TIME|
     7004 ACTIVE POTENCY|7005 CATCH AREA|7007 HARVEST DATE|7008 AQUATIC SPECIES|7009 FISHING GEAR TYPE|7010 PROD METHOD|
     7011 TEST BY DATE|7020 REFURB LOT|7021 FUNC STAT|7022 REV STAT|7023 GIAI - ASSEMBLY|703n PROCESSOR|7040 UIC+EXT|
     710 NHRN PZN|711 NHRN CIP|712 NHRN CN|713 NHRN DRN|714 NHRN AIM|715 NHRN NDC|716 NHRN AIC|723n CERT|
     8001 DIMENSIONS|8002 CMT No.|8003 GRAI|8004 GIAI|8005 PRICE PER UNIT|8006 ITIP|8007 IBAN|8008 PROD TIME|8010 CPID|
     8011 CPID SERIAL|8012 VERSION|8013 GMN|8017 GSRN - PROVIDER|8018 GSRN - RECIPIENT|8019 SRIN|8020 REF No.|
     8026 ITIP CONTENT|8200 PRODUCT URL|9n INTERNAL`,
  ],
];

const campos = new Map(
  formas.flatMap(([datos, leer, lista]) =>
    lista.split('|').map((campo) => {
      const [, ai = '', titulo = ''] = /(\w+) (.+)/.exec(campo) ?? [];
      return [ai, { titulo, datos, leer }] as const;
    }),
  ),
);

function leerElemento(codigo: string): [elemento: ElementoGS1, largo: number] | undefined {
  for (const largo of [2, 3, 4]) {
    const ai = codigo.slice(0, largo);
    const campo = campos.get(ai) ?? campos.get(ai.replace(/\d$/, 'n'));
    if (!campo) continue;
    const [datos] = campo.datos.exec(codigo.slice(largo)) ?? [];
    if (!datos) return undefined;
    const [, unidad = ''] = /\((.+)\)/.exec(campo.titulo) ?? [];
    const elemento = { ai, titulo: campo.titulo, unidad, ...campo.leer(datos, Number(ai.at(-1))) };
    return [elemento, largo + datos.length];
  }
  return undefined;
}

/**
 * The elements of a GS1 code in their order, each with its identifier. Nothing comes back for a code of another kind, nor
 * for one of which a part can't be understood.
 */
export function leerGS1(codigo: string): ElementoGS1[] | undefined {
  const elementos: ElementoGS1[] = [];
  // Readers may say first what kind of code it is.
  for (let tramo of codigo.replace(/^\](?:C1|e[012]|d2|Q3)/, '').split('\x1d'))
    while (tramo) {
      const [elemento, largo] = leerElemento(tramo) ?? [];
      if (!elemento) return undefined;
      elementos.push(elemento);
      tramo = tramo.slice(largo);
    }
  return elementos.length ? elementos : undefined;
}

/** A code as people can read it: a separator has no sign of its own. */
export const codigoLegible = (codigo: string): string => codigo.replaceAll('\x1d', ' ');

/** What a code says under an identifier. If it does so twice, the last one counts. */
export const contenidoGS1 = (elementos: ElementoGS1[], ai: string): string | undefined =>
  elementos.filter((uno) => uno.ai === ai).at(-1)?.contenido;

/** Takes the serial number (21) of the company's own box labels apart: seven digits are the packing, the rest the box. */
export const leerSerie = (serie: string): { packing: number; caja: string } => ({
  packing: Number(serie.slice(0, 7)),
  caja: serie.slice(7),
});

/** The box number in a plain barcode, which many suppliers fill up with zeros. */
export const cajaDeCodigo = (codigo: string): string =>
  codigo.length > 12 ? codigo.slice(-12).replace(/^0+/, '') : codigo;
