import type { Base } from '../motor/base.ts';
import { Azar, centavos, dia } from './azar.ts';

const cuentas: [descripcion: string, saldo: number, moneda: string, local: string][] = [
  ['BANCO DEL VALLE CTA. CHEQUES 4471', 1_284_350.77, 'PESOS', ''],
  ['BANCO DEL VALLE NOMINA', 86_120.4, 'PESOS', '001'],
  ['BANCA OCCIDENTE USD 0092', 41_975.1, 'DOLARES', ''],
  ['CRÉDITO AGRÍCOLA LINEA REVOLVENTE', -1_250_000, 'PESOS', ''],
  ['CAJA POPULAR ZAPOPAN', 15_820, 'PESOS', '002'],
];

const beneficiarios = [
  'Molinos del Bajío',
  'Transportes El Correcaminos',
  "Talleres O'Farrill",
  'Comisión de Electricidad',
  'Papelería La Pluma',
  'Lácteos Pradera',
];

/** The company's accounts, cash and closed ones among them, and its payments, of which some wait for their approval. */
export function llenarBancos(base: Base): void {
  const azar = new Azar(83);
  const cuenta = (
    EMPRESA: string,
    n: number,
    [descripcion, saldo, moneda, local]: (typeof cuentas)[number],
  ) => ({
    EMPRESA,
    CUENTA_BANCO_DESCRIPCION: descripcion,
    BALANCE_CUENTA: saldo,
    NOMBRE_MONEDA: moneda,
    CODIGO_LOCAL: local,
    CODIGO_BANCO_EMPRESA: `B${n + 1}-${EMPRESA}`,
    MODIFICACION_TEMPORAL: false,
    INACTIVO: false,
    CUENTA_CAJA_EFECTIVO: false,
  });
  base.insertar('BANC_Ficha_Principal', [
    ...cuentas.map((una, n) => cuenta('01', n, una)),
    { ...cuenta('01', 5, ['CAJA CHICA MATRIZ', 5000, 'PESOS', '']), CUENTA_CAJA_EFECTIVO: true },
    { ...cuenta('01', 6, ['BANCO ANTIGUO', 12.5, 'PESOS', '']), INACTIVO: true },
    cuenta('02', 0, ['BANCO DEL VALLE SALSAS', 210_400, 'PESOS', '']),
  ]);
  base.insertar(
    'BANC_Movimientos_Principal',
    Array.from({ length: 24 }, (_, n) => ({
      CODIGO_MOVIMIENTO: 90_210 + n,
      PAGO_NUMERO: 3301 + n,
      FECHA_PAGO: dia(-azar.entre(0, 12)),
      BENEFICIARIO: beneficiarios[n % beneficiarios.length] ?? '',
      VALOR: centavos(azar.entre(900, 240_000) + azar.fraccion()),
      NOMBRE_CUENTA_CONTABLE: cuentas[n % 3]?.[0] ?? '',
      memo: n % 3 ? '' : 'Factura del mes, con recibo firmado',
      AUTORIZADO: n % 8 === 5,
      ANULADO: n % 8 === 6,
      IMPRESO: n % 8 === 7,
      EMPRESA: n === 20 ? '02' : '01',
    })),
  );
}

/**
 * The server's long processes. `AVANCE`: 0 at rest, up to 100 at work, 101 done. `PASO`: by how much each question
 * about it brings it on. `AVISO`: an error that it reports until the text is taken away. `USUARIOS`: who else works.
 */
export function llenarProcesos(base: Base): void {
  base.crearTabla('SRV_Procesos', {
    SERVICIO: 'text',
    AVANCE: 'int',
    PASO: 'int',
    AVISO: 'text',
    USUARIOS: 'int',
  });
  base.crearTabla('SRV_Procesos_Inicios', { SERVICIO: 'text', PEDIDO: 'text' });
  base.insertar(
    'SRV_Procesos',
    ['Cnvr_mnd', 'revalorizacion'].map((SERVICIO) => ({ SERVICIO, PASO: 9, USUARIOS: 2 })),
  );
}
