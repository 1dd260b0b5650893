import { type Columna as ColumnaFila, real, texto } from '../shell/filas.ts';
import type { ColumnaRejilla, FormaRejilla } from '../shell/grid/rejilla.ts';
import { sortJSON } from '../shell/listas.ts';
import { cifra, sumar } from '../shell/numeros.ts';

/** How the values of a column look: amounts have two decimals, a quantity has its own. */
type Clase = 'texto' | 'centro' | 'derecha' | 'importe' | 'cantidad';
type Columna = [
  titulo: string,
  clase: Clase,
  total?: 'suma' | 'cuenta',
  ancho?: ColumnaRejilla<FilaReporte>['ancho'],
];

export type FilaReporte = Record<string, string | number>;

export interface Seccion {
  /** Its name in the page's address. */
  clave: string;
  titulo: string;
  codigo: string;
  /** Which columns are c1, c2 ... of the report. */
  columnas: Columna[];
  /** What its owner wants to know first: the columns whose sums stand above all else. */
  principales?: string[];
  /** The column with the currency of each row: amounts of different ones have no common sum. */
  moneda?: string;
  /** The column that its rows are ranked by. */
  clasificadaPor?: string;
  ordenable?: boolean;
}

const suma = (titulo: string): Columna => [titulo, 'importe', 'suma'];
const porcentaje: Columna = ['%', 'importe'];
const sumas = (...titulos: string[]): Columna[] => titulos.flatMap((titulo) => [suma(titulo), porcentaje]);

/** Names stay in sight while the amounts move, so they leave room for them. */
const anchoNombre = 'min(220px, 40%)';
const nombre = (titulo: string, total?: 'cuenta'): Columna => [titulo, 'texto', total, anchoNombre];

const ventasDe = (sucursal: Clase): Columna[] => [
  ['Código', 'texto', 'cuenta'],
  nombre('Nombre'),
  ['Sucursal Asignada', sucursal],
  ...sumas(
    'Subtotal Facturas',
    'Total Impuestos',
    'Total Facturas',
    'Total Cobros',
    'ND / NC en Facturas',
    'Total Dcto en Cobros',
    'Total Retenciones',
    'Balance Actual',
    'ND / NC en Periodo',
    'Valor Ventas Neto',
  ),
];

const indices = (claseTipo: Clase = 'centro'): Columna[] => [
  nombre('Nombre'),
  ['Índice', 'importe'],
  ['Tipo', claseTipo],
  ['Interpretación', 'texto', undefined, '60%'],
];

export const secciones: Seccion[] = [
  {
    clave: 'SaldoEmpresa',
    titulo: 'Saldos',
    codigo: 'Emp_Saldo_Resu1',
    columnas: [
      nombre('Nombre', 'cuenta'),
      suma('Valor'),
      ['Cantidad', 'cantidad', 'suma'],
      suma('Activo'),
      suma('Pasivo'),
    ],
    principales: ['Activo', 'Pasivo'],
  },
  {
    clave: 'ClienteVentasAnual',
    titulo: 'Ventas',
    codigo: 'Cli_Ven_Resu3',
    columnas: [
      ['Fecha', 'texto', 'cuenta'],
      ...sumas(
        'Subtotal Facturas',
        'Total Impuestos',
        'Total Facturas',
        'Total Cobros',
        'Ndcl / Nccl en Facturas',
        'Total Dcto en Cobros',
        'Total Retenciones',
        'Saldo Actual',
        'Ndcl / Nccl en Periodo',
        'Total Ventas Neto',
      ),
    ],
    principales: ['Total Facturas'],
  },
  {
    clave: 'ClienteAnual',
    titulo: 'Clientes año',
    codigo: 'Cli_Ven_ResuCA',
    columnas: [
      ['Código', 'texto', 'cuenta'],
      nombre('Nombre'),
      ['Vendedor Actual', 'texto'],
      ['Sucursal Actual', 'texto'],
      ['Zona Actual', 'centro'],
      ...sumas('Subtotal Facturas', 'Total Impuestos', 'Total Facturas'),
      suma('Total Cobros'),
      ...sumas('ND / NC en Facturas', 'Total Dcto. en Cobros', 'Total Retenciones', 'Balance Actual'),
      ['ND / NC en Periodo', 'importe'],
      porcentaje,
      suma('Valor Ventas Neto'),
      ['%', 'derecha'],
      suma('Documentos Ventas'),
    ],
    principales: ['Total Facturas'],
    clasificadaPor: 'c10',
  },
  {
    clave: 'ClienteVendedoresAnual',
    titulo: 'Vendedores año',
    codigo: 'Cli_Ven_ResuVA',
    columnas: ventasDe('derecha'),
    principales: ['Total Facturas'],
    clasificadaPor: 'c8',
  },
  {
    clave: 'ClienteVentasSegmento',
    titulo: 'Ventas por segmento año',
    codigo: 'Cli_Ven_Res_SegA',
    columnas: ventasDe('texto'),
    principales: ['Total Facturas'],
  },
  {
    clave: 'ClienteCuentasCobrar',
    titulo: 'Cuentas por cobrar',
    codigo: 'Cli_CxC_Res1',
    columnas: [
      nombre('Clientes', 'cuenta'),
      ...sumas('Vigente'),
      suma('_1-15'),
      suma('%'),
      ...sumas('16-30', '31-45', '46+', 'Total'),
      suma('Anticipo'),
      suma('Neto'),
      ['Suc Cliente', 'texto'],
      ['Zona', 'centro'],
      ['Vendedor', 'centro'],
      ['Bloqueado', 'derecha'],
    ],
    principales: ['Total'],
    ordenable: true,
  },
  {
    clave: 'BancosSaldos',
    titulo: 'Saldos',
    codigo: 'Banc_Saldo_Res1',
    columnas: [
      ['Sucursal', 'texto', 'cuenta'],
      nombre('Banco'),
      ['Moneda', 'texto'],
      ...sumas('Valor'),
      ['Fecha Conciliación', 'derecha'],
      ['Días Conciliación', 'derecha'],
    ],
    principales: ['Valor'],
    moneda: 'c3',
  },
  { clave: 'IndicesLiquidez', titulo: 'Liquidez', codigo: 'Indi_Fina_Liqui1', columnas: indices() },
  { clave: 'IndicesRotacion', titulo: 'Rotación', codigo: 'Indi_Fina_Rotac1', columnas: indices('texto') },
  {
    clave: 'IndicesApalancamiento',
    titulo: 'Apalancamiento',
    codigo: 'Indi_Fina_Apala1',
    columnas: indices(),
  },
  { clave: 'IndicesRentabilidad', titulo: 'Rentabilidad', codigo: 'Indi_Fina_Renta1', columnas: indices() },
  {
    clave: 'IndicesPorcentajeVentas',
    titulo: 'Porcentaje sobre ventas',
    codigo: 'Indi_Fina_PorVe1',
    columnas: indices(),
  },
];

const esNumero = (clase: Clase): boolean => clase === 'importe' || clase === 'cantidad';

/** The columns to read of the report, by their names in it. */
export const columnasDe = ({ columnas }: Seccion): Record<string, ColumnaFila<string | number>> =>
  Object.fromEntries(
    columnas.map(([, clase], n) => [`c${n + 1}`, (esNumero(clase) ? real : texto)(`c${n + 1}`)]),
  );

export function formaDe(
  { columnas, ordenable = false, moneda }: Seccion,
  filas: FilaReporte[],
): FormaRejilla<FilaReporte> {
  const sumable = !moneda || new Set(filas.map((fila) => fila[moneda])).size < 2;
  return {
    llena: true,
    ordenable,
    columnas: columnas.map(([titulo, clase, total, ancho], n) => ({
      titulo,
      valor: (fila) => fila[`c${n + 1}`] ?? '',
      ...(clase === 'cantidad' && { escribir: cifra }),
      ...((clase === 'centro' || clase === 'derecha') && { alinear: clase }),
      ...(total && (total === 'cuenta' || sumable) && { total }),
      ...(ancho && { ancho, fija: ancho === anchoNombre }),
    })),
  };
}

/** The sums that a section is opened for, each with its name. */
export function sumasPrincipales(
  { columnas, principales = [], moneda }: Seccion,
  filas: FilaReporte[],
): [nombre: string, suma: number][] {
  const grupos = moneda ? [...new Set(filas.map((fila) => fila[moneda]))] : [undefined];
  return principales.flatMap((titulo) => {
    const campo = `c${columnas.findIndex(([uno]) => uno === titulo) + 1}`;
    return grupos.map((grupo): [string, number] => {
      const suyas = moneda ? filas.filter((fila) => fila[moneda] === grupo) : filas;
      return [String(grupo || titulo), sumar(...suyas.map((fila) => Number(fila[campo])))];
    });
  });
}

/** Which rows of a ranked section show, and in which order. */
export interface Clasificacion {
  orden: string;
  /** How many, as the address has it. */
  numero: string;
}

/** The best rows first, or the worst ones; another order leaves them as they came. */
export function clasificar(
  filas: FilaReporte[],
  columna: string,
  { orden, numero }: Clasificacion,
): FilaReporte[] {
  // What can't be read is neither the best nor the worst.
  const sinValor = filas.filter((fila) => Number.isNaN(fila[columna]));
  const ordenadas = ['ASC', 'DESC'].includes(orden)
    ? [
        ...sortJSON(
          filas.filter((fila) => !sinValor.includes(fila)),
          columna,
          orden,
        ),
        ...sinValor,
      ]
    : filas;
  return numero === '100' ? ordenadas : ordenadas.slice(0, Math.max(0, Number(numero) || 0));
}
