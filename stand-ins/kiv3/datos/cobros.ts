import type { Base } from '../motor/base.ts';
import { empresas } from './empresas.ts';

/** Forms of payment in the order of their numbers, with what the company takes of each. */
export const formasCobro: Record<string, [codigo: string, nombre: string][]> = {
  CK: [
    ['CKL', 'Cheque local'],
    ['CKF', 'Cheque foráneo'],
  ],
  EF: [['EFE', 'Efectivo en caja']],
  TC: [
    ['TCB', 'Crédito bancaria'],
    ['TCD', 'Crédito departamental'],
  ],
  TD: [['TDB', 'Débito bancaria']],
  OT: [
    ['VAL', 'Vale de despensa'],
    ['RET', 'Retención'],
  ],
  TR: [
    ['SPE', 'Transferencia interbancaria'],
    ['DEP', 'Depósito en ventanilla'],
  ],
};

/** What the company takes money in, and where the server keeps what collectors send. */
export function llenarCobros(base: Base): void {
  const subtipos = Object.values(formasCobro).flatMap((unos, n) =>
    unos.map(([CODE, DESCRIPTION_SPN]) => ({ CODE, DESCRIPTION_SPN, Int_1: n + 1, Int_2: 0 })),
  );
  const retirado = { CODE: 'CKP', DESCRIPTION_SPN: 'Cheque posfechado', Int_1: 1, Int_2: -1 };
  base.insertar(
    'SIST_Lista_6',
    empresas.flatMap(({ codigo: CORP }) =>
      [retirado, ...subtipos].map((uno) => ({ ...uno, GROUP_CATEGORY: 'TIPAG', CORP })),
    ),
  );

  base.crearTabla('SRV_Cobros', {
    NUMERO: 'int',
    EMPRESA: 'text',
    SUCURSAL: 'text',
    CLIENTE: 'text',
    FECHA: 'date',
    MONEDA: 'text',
    FORMA: 'text',
    SUBTIPO: 'text',
    NOMBRE: 'text',
    CEDULA: 'text',
    TELEFONO: 'text',
    DISPOSITIVO: 'text',
    NOTAS: 'text',
    VALOR: 'real',
    COBRADOR: 'text',
    DETALLE: 'text',
    FACTURAS: 'text',
  });
  // `RESULTADO` is empty until the server has come to a collection, which isn't before `TURNO`, a time.
  base.crearTabla('SRV_Cobros_Cola', { ID: 'int', COBRO: 'text', TURNO: 'int', RESULTADO: 'text' });
  // `ANTIGUO`: a server without a queue. `DEMORA`: how many milliseconds a collection waits in the queue.
  base.crearTabla('SRV_Cobros_Ajustes', { ANTIGUO: 'bool', DEMORA: 'int' });
  base.insertar('SRV_Cobros_Ajustes', [{ ANTIGUO: false, DEMORA: 0 }]);
}
