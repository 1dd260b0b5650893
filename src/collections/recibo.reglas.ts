import { number_format } from '../shell/numeros.ts';
import type { Pieza } from '../shell/printing/recibos.ts';
import type { Factura } from './facturas.reglas.ts';
import type { CodigoForma } from './formas.ts';

const importe = (valor: number | string) => number_format(valor, 2);
/** The signs that a line holds. */
const papel = 32;
/** Labels are as wide as this, so that their values stand below each other; less where a value needs the room. */
const renglon = (etiqueta: string, valor: string, ancho = 21) =>
  `${`${etiqueta} `.padEnd(Math.min(ancho, papel - valor.length))}${valor}\n`;
const firma = ' Firma:   _________________    ';
const raya = (signos: number) => '-'.repeat(signos);

export interface Recibo {
  numero: string;
  fecha: string;
  hora: string;
  /** Name of the form of payment. */
  forma: string;
  /** Named where it isn't the company's first one. */
  moneda: string;
  usuario: string;
  cliente: string;
  total: string;
  facturas: Pick<Factura, 'referencia' | 'deuda' | 'cantidad' | 'saldo'>[];
  notas: string;
}

const factura = (una: Recibo['facturas'][number], original: string): string =>
  renglon('NUM FACT.', una.referencia) +
  renglon(original, importe(una.deuda)) +
  renglon('VALOR PAGO.', importe(una.cantidad)) +
  renglon('SALDO DEUDA.', importe(una.saldo));

/** The receipt of a collection. The printers of iOS have narrower paper, and the total comes after the invoices. */
export function receipt_print(uno: Recibo, enIOS: boolean): Pieza[] {
  const cabeza = `\n${renglon('RECIBO No.', uno.numero)}${renglon('FECHA', uno.fecha)}${renglon('HORA', uno.hora)}${renglon('FORMA PAGO', uno.forma)}${uno.moneda && renglon('MONEDA', uno.moneda)}`;
  const total = (ancho: number) => `${raya(ancho)}\nVALOR TOTAL:    ${importe(uno.total)}\n${raya(ancho)}`;
  const textos = enIOS
    ? [
        cabeza,
        `USUARIO:   ${uno.usuario}   \nCLIENTE: ${uno.cliente}\n\n`,
        ...uno.facturas.map((una) => `${factura(una, 'VALOR ORG FACT.')}\n`),
        `${total(29)}\n\n\n${firma}\n\n`,
        `OBS: ${uno.notas}\n\n\n\n`,
      ]
    : [
        `${cabeza}USUARIO:   ${uno.usuario}\n${renglon('CLIENTE', uno.cliente, 18)}${total(32)}`,
        ...uno.facturas.map((una) => `\n${factura(una, 'VALOR ORG. FACT')}`),
        `\n\n\n${firma}\n\nOBS: ${uno.notas}\n\n\n\n`,
      ];
  return textos.map((texto) => ({ texto }));
}

export interface ResumenDinero {
  desde: string;
  hasta: string;
  hoy: string;
  hora: string;
  usuario: string;
  /** Named where there is money of another one too. */
  moneda: string;
  /** What was collected in each form of payment. */
  sumas: Record<CodigoForma, number>;
  total: number;
}

const rotulos: [forma: CodigoForma, rotulo: string][] = [
  ['CK', 'CHEQUE.'],
  ['EF', 'EFECTIVO.'],
  ['TC', 'TARJETA DE CREDITO.'],
  ['TD', 'TARJETA DE DEBITO.'],
  ['OT', 'OTROS.'],
  ['TR', 'TRANSFERENCIA.'],
];

/** The money collected in a period, on paper. */
export function summary_print(uno: ResumenDinero, enIOS: boolean): Pieza[] {
  const periodo = `\n        RESUMEN DE COBROS \n\n${renglon('FECHA DESDE', uno.desde)}${renglon('FECHA HASTA', uno.hasta)}${uno.moneda && renglon('MONEDA', uno.moneda)}`;
  const impreso = `${uno.hoy} ${uno.hora}`;
  const formas = rotulos.map(([forma, rotulo]) => renglon(rotulo, importe(uno.sumas[forma])));
  const total = (ancho: number) => `${raya(ancho)}\nVALOR COBRADO:    ${importe(uno.total)}\n${raya(ancho)}`;
  if (enIOS)
    return [
      `${periodo}${renglon('FECHA', impreso, 12)}${renglon('Usuario', uno.usuario, 14)}`,
      formas.slice(0, 4).join(''),
      formas.slice(4).join(''),
      `${total(29)}\n\n\n${firma}\n\n\n\n`,
    ].map((texto) => ({ texto }));
  return [
    {
      texto: `${periodo}${renglon('FECHA', impreso, 13)}${renglon('USUARIO', uno.usuario, 11)}\n${formas.join('')}${total(32)}`,
    },
    { texto: `\n\n\n${firma}\n\n \n\n`, alineacion: 1 },
  ];
}
