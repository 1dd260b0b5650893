import { leerDia } from '../shell/filas.ts';
import { toFixedDown } from '../shell/numeros.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Caja } from './caja.datos.ts';
import { rotulos } from './rotulos.ts';

/** What a label says that isn't of its box. */
export interface AjustesEtiqueta {
  velocidad: string;
  /** The company's prefix in its GS1 numbers. */
  prefijoGS1: string;
  empresa: string;
  /** The company's logo as the data of a graphic field. */
  logo: string;
}

/** The 13 digits of a product's number in the world's trade, with the one that checks them. */
export function conControl(cifras: string): string {
  const suma = [...cifras].reduce((total, cifra, n) => total + Number(cifra) * (n % 2 ? 1 : 3), 0);
  return cifras + ((10 - (suma % 10)) % 10);
}

/** That number for boxes of the company. 9 stands for goods whose weight differs from box to box. */
export const gtinDe = (prefijo: string, codigo: string): string => conControl(`9${prefijo}${codigo}`);

/** A day as GS1 codes write it: yymmdd. */
const diaGS1 = (fecha: string) => {
  const [dia = '', mes = '', ano = ''] = leerDia(fecha).split('/');
  return ano.slice(-2) + mes + dia;
};

/**
 * What the box's code says, with the identifiers. It fails with a reason for the user where the code couldn't be read
 * back as this box.
 */
function elementos(caja: Caja, prefijo: string, conFechas: boolean): [ai: string, datos: string][] {
  const { codigo, pesoNeto, packing, numero, fechaCaducidad, fechaEmpaque } = caja;
  const rechazar = (motivo: string): never => {
    throw new Error(`La caja #${numero} no se puede etiquetar: ${motivo}`);
  };
  if (!prefijo) rechazar('la empresa no tiene prefijo GS1');
  if (!/^\d{12}$/.test(prefijo + codigo)) rechazar(`el código GS1 ${codigo} del producto no es válido`);
  if (!/^\d{1,7}$/.test(packing)) rechazar(`el packing "${packing}" no es válido`);
  if (!/^\d{1,13}$/.test(numero)) rechazar('su número no es válido');
  if (!(pesoNeto >= 0 && pesoNeto < 10_000)) rechazar('su peso no es válido');
  const fechas: [string, string][] = [
    ['17', diaGS1(fechaCaducidad)],
    ['13', diaGS1(fechaEmpaque)],
  ];
  const puestas = conFechas ? fechas.filter(([, fecha]) => fecha) : [];
  if (!puestas.every(([, fecha]) => /^\d{6}$/.test(fecha))) rechazar('una de sus fechas no es válida');
  return [
    ['01', gtinDe(prefijo, codigo)],
    ...puestas,
    ['3202', String(Math.round(toFixedDown(pesoNeto, 2) * 100)).padStart(6, '0')],
    ['21', packing.padStart(7, '0') + numero],
  ];
}

/** Characters that the printers have beyond Latin-1, with their codes there. */
const agregados: Record<string, number> = {
  '€': 0x80,
  '…': 0x85,
  '‘': 0x91,
  '’': 0x92,
  '“': 0x93,
  '”': 0x94,
  '–': 0x96,
  '—': 0x97,
  '™': 0x99,
};

const enHex = (codigo: number, cifras = 2) => codigo.toString(16).toUpperCase().padStart(cifras, '0');

/**
 * Writes a text so that nothing in it commands the printer or is lost on the way there. All but the free characters take
 * the form in which the label server reads them in an address: "ñ" is %F1.
 */
const escribir = (texto: string, libres: RegExp): string =>
  texto.normalize('NFC').replace(/./gs, (signo) => {
    const codigo = agregados[signo] ?? signo.charCodeAt(0);
    if (signo in agregados || '_^~*%'.includes(signo)) return `_${enHex(codigo)}`;
    if (libres.test(signo)) return signo;
    return codigo > 255 ? `%u${enHex(codigo, 4)}` : `%${enHex(codigo)}`;
  });

const nombre = (texto: string) => escribir(texto, /[\w@+\-./ ]/);
const literal = (texto: string) => escribir(texto, /[ -~]/);

/** The same label for a way on which nobody reads that form: the printer itself does. */
export const paraImpresora = (zpl: string): string =>
  zpl.replace(/%u[\dA-F]{4}/g, '?').replace(/%([\dA-F]{2})/g, '_$1');

/** About how long a text is, counted in widths of its letters. */
const largoDe = (texto: string): number =>
  [...texto].reduce((suma, signo) => {
    if (' !"\'(),./:;I[]fijlrt{|}'.includes(signo)) return suma + 0.33;
    return suma + ('%&-@MWmw'.includes(signo) ? 0.8 : /\p{Lu}/u.test(signo) ? 0.6 : 0.5);
  }, 0);

/**
 * Makes the letters narrower where a text has no room, as long as they can be read. What is still too long shows that
 * something is left out, and keeps a size at its end: it tells one product from the next.
 */
function caber(texto: string, ancho: number, espacio: number): { texto: string; ancho: number } {
  const medida = /\s\S{0,8}\d\S{0,8}(?:\s\S{1,3})?$/.exec(texto)?.[0] ?? '';
  const nombre = texto.slice(0, texto.length - medida.length);
  for (let quedan = nombre.length; ; quedan--) {
    const corto = quedan < nombre.length ? `${nombre.slice(0, quedan).trimEnd()}...${medida}` : texto;
    const justo = Math.floor(espacio / largoDe(corto));
    if (justo >= 0.4 * ancho || quedan <= 0) return { texto: corto, ancho: Math.min(ancho, justo) };
  }
}

/** What a text leaves free of the line that it shares with another. */
function libre(linea: number, vecino: string, ancho: number, espacio: number): number {
  const puesto = caber(vecino, ancho, espacio);
  return linea - Math.ceil(largoDe(puesto.texto) * puesto.ancho) - 20;
}

const dibujo = (lugar: string, datos: string) => `^FO${lugar}^GFA,${datos}`;

/** The logo beside the label's upper edge, and as far from it as the logo is high. */
const dibujoLogo = (y: number, logo: string) => {
  const alto = 8 * Number(logo.split(',')[2] ?? 0);
  return dibujo(`${Math.min(692, 799 - alto)},${y}`, logo);
};

const marco = (lugar: string, medidas: string) => `^FO${lugar}^GB${medidas}^FS`;

type Escritura = (texto: string) => string;
type Letra = [alto: number, ancho: number];

interface Sitio {
  /** So many dots the text has for itself. */
  espacio?: number;
  /** On which side, or in the middle, of its room it stands. */
  bloque?: 'R' | 'C';
  /** How much of that room it may fill. */
  llena?: number;
  como?: Escritura;
}

/** A text from its place on. */
function campo(lugar: string, [alto, ancho]: Letra, contenido: string, sitio: Sitio = {}): string {
  const { espacio = 1000, bloque, llena = espacio, como = nombre } = sitio;
  // Both would begin another line, which has no room.
  const enLinea = contenido.replace(/[\r\n]+/g, ' ').replaceAll('\\', '/');
  const puesto = caber(enLinea, ancho, llena);
  const enBloque = bloque ? `^FB${espacio},1,0,${bloque}` : '';
  return `^FT${lugar}^A0R,${alto},${puesto.ancho}${enBloque}^FH^FD${como(puesto.texto)}^FS`;
}

/** Labels are read from their side: texts run along the second number of each place. */
const inicio = '^XA^MMT^PW799^LL1199^LS0';

/** The alphabet of the names. */
const alfabeto = '^CI27';

const preparacion = (velocidad: string) =>
  `CT~~CD,~CC^~CT~^XA~TA000~JSN^LT0^MNW^MTD^PON^PMN^LH0,0^JMA^PR${velocidad},7~SD8^JUS^LRN^CI0^XZ`;

/** The box's code, as the line that people read and as bars that have so many dots of room. */
function codigoDe(caja: Caja, prefijo: string, espacio: number, conFechas = false) {
  const partes = elementos(caja, prefijo, conFechas);
  const datos = partes.flat().join('');
  const largo = (pares: number) => 2 * (11 * (4 + pares / 2 + datos.length - pares) + 13);
  // Digits go in pairs as far as the first one of the box number, and only with a very long number beyond.
  const primeros = datos.length - caja.numero.length + 1;
  const pares = largo(primeros) <= espacio ? primeros : datos.length - (datos.length % 2);
  return {
    linea: partes.map(([ai, valor]) => `(${ai})${valor}`).join(''),
    barras: `>;>8${datos.slice(0, pares)}>6${datos.slice(pares)}`,
  };
}

const peso = ({ pesoNeto }: Caja) => `${toFixedDown(pesoNeto, 2)} Lb`;

const cliente: Escritura = (texto) => nombre(texto).replaceAll('%26', ' ');

/** The label that every box gets. */
export function etiquetaPrincipal(caja: Caja, ajustes: AjustesEtiqueta): string {
  const largo = caja.numero.length > 6;
  const inicioCodigo = largo ? 344 : 544;
  const codigo = codigoDe(caja, ajustes.prefijoGS1, 1145 - inicioCodigo);
  return [
    preparacion(ajustes.velocidad),
    inicio,
    alfabeto,
    dibujo('458,104', rotulos.caja),
    dibujo('180,72', rotulos.cliente),
    dibujo('578,104', rotulos.producto),
    dibujo('190,30', rotulos.marca),
    dibujo('440,30', rotulos.marca),
    marco('510,89', '137,1078,2'),
    marco('124,89', '137,1078,2'),
    marco('323,89', '187,1078,2'),
    campo('370,117', largo ? [61, 60] : [91, 90], caja.numero.slice(-6)),
    campo('538,842', [71, 70], `${peso(caja)} `, { espacio: 325 }),
    campo(largo ? '350,474' : '350,574', [22, 21], codigo.linea, { como: literal }),
    `^BY2,3,96^FT380,${inicioCodigo}^BCR,,N,N^FD${codigo.barras}^FS`,
    campo('144,811', [51, 43], caja.transporte, { espacio: 335, bloque: 'R' }),
    campo('144,117', [51, 50], caja.cliente, {
      espacio: libre(1029, caja.transporte, 43, 335),
      como: cliente,
    }),
    campo('701,211', [51, 50], caja.producto, {
      espacio: 780,
      llena: ajustes.logo ? 600 : 780,
      bloque: 'C',
    }),
    campo('537,120', [51, 50], caja.codigo),
    campo('47,91', [31, 31], ajustes.empresa, {
      espacio: libre(1063, caja.tercerNombre, 31, 688),
      como: literal,
    }),
    campo('47,466', [31, 31], caja.tercerNombre, { espacio: 688, bloque: 'R' }),
    '^PQ1,0,1,Y',
    dibujoLogo(110, ajustes.logo),
    '^XZ',
  ].join('');
}

/** The label that the box's customer wants, which names goods and customer in his own way. */
export function etiquetaCliente(caja: Caja, ajustes: AjustesEtiqueta): string {
  const { modelo } = caja;
  if (!/^[123]$/.test(modelo)) throw new Error(`No hay etiqueta de cliente del modelo "${modelo}"`);
  const conFechas = modelo === '2';
  const conNombreCientifico = modelo === '3';
  const largo = caja.numero.length > 6 && !conNombreCientifico;
  const [corto, extenso] = conFechas ? [300, 200] : [400, 250];
  const inicioCodigo = largo ? extenso : corto;
  const codigo = codigoDe(caja, ajustes.prefijoGS1, 1105 - inicioCodigo, conFechas);
  return [
    preparacion(ajustes.velocidad),
    inicio,
    alfabeto,
    conFechas && dibujo('480,928', rotulos.venta),
    dibujo('608,864', rotulos.peso),
    dibujo('372,64', rotulos.numeroCaja),
    conFechas && dibujo('480,704', rotulos.empaque),
    dibujo('192,896', rotulos.transporte),
    ...['110,1155', '380,1155', '620,1155'].map((lugar) => dibujo(lugar, rotulos.pie)),
    marco('534,49', '137,1078,2'),
    marco('117,49', '137,1078,2'),
    marco('300,49', '137,1078,2'),
    marco('434,49', '104,1078,2'),
    conFechas && campo('457,942', [31, 31], tiempo.reordenar(leerDia(caja.fechaCaducidad))),
    campo('457,77', [31, 31], `${caja.pais} / ${caja.origen} `, {
      espacio: conFechas ? 620 : 1000,
      como: literal,
    }),
    campo('320,77', largo ? [41, 40] : [51, 50], largo ? caja.numero.slice(-6) : caja.numero, {
      // Scanners need the place before the bars empty.
      espacio: inicioCodigo - 97,
    }),
    conFechas && campo('457,718', [31, 31], tiempo.reordenar(leerDia(caja.fechaEmpaque))),
    campo('562,842', [71, 70], peso(caja), { espacio: 299 }),
    campo('148,618', [51, 50], caja.transporte, { espacio: 488, bloque: 'R' }),
    campo('148,76', [51, 50], caja.subcliente || caja.cliente, {
      espacio: libre(1030, caja.transporte, 50, 488),
      como: cliente,
    }),
    campo(conNombreCientifico ? '721,191' : '701,191', [51, 50], caja.producto, {
      espacio: 780,
      llena: ajustes.logo ? 650 : 780,
      bloque: 'C',
    }),
    conNombreCientifico && campo('680,191', [31, 30], caja.nombreCientifico, { espacio: 780, bloque: 'C' }),
    campo(conFechas ? '308,323' : '308,423', [22, 21], codigo.linea, { como: literal }),
    `^BY2,3,94^FT335,${inicioCodigo}^BCR,,N,N^FD${codigo.barras}^FS`,
    campo('564,67', [51, 50], caja.codigoCliente || caja.codigo, { espacio: 332, como: literal }),
    campo('47,51', [31, 31], ajustes.empresa, {
      espacio: libre(1063, caja.tercerNombre, 31, 688),
      como: literal,
    }),
    campo('50,426', conNombreCientifico ? [31, 30] : [31, 31], caja.tercerNombre, {
      espacio: 688,
      bloque: 'R',
    }),
    campo('564,419', [51, 50], caja.ordenCompra, { espacio: 403, como: literal }),
    '^PQ1,0,1,Y',
    dibujoLogo(65, ajustes.logo),
    marco('15,1140', '769,0,19'),
    marco('15,20', '0,1132,19'),
    marco('765,19', '0,1135,19'),
    marco('15,19', '766,0,19'),
    '^XZ',
  ]
    .filter(Boolean)
    .join('');
}
