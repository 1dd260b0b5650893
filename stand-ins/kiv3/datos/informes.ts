/*
 * Makes the ready-made reports and stores them as JSON, one record each. An `Informe` is a recipe
 * for rows and columns; `filasDe` turns it into rows with the fields `c1`, `c2` and so on, and
 * `llenarInformes` adds chart points and titles. Columns are filled from left to right, so a
 * formula can use only columns to its left, and a share must stand right after the column it
 * divides. All reports draw from one `Azar`, so a new amount column also shifts the figures of the
 * reports after it.
 */
import type { Base } from '../motor/base.ts';
import { Azar, centavos, dia } from './azar.ts';

/** What follows from the columns before it in the same row, which are told by their titles, and from the row's place. */
type Cuenta = (de: (titulo: string) => number, lugar: number) => number;

/**
 * How a column is filled, after its title: an amount up to a largest one, what others make together, its share of them
 * all, or one of some texts.
 */
type Columna = [titulo: string, valores: number | Cuenta | '%' | readonly string[]];

/**
 * Fields are numbered over the whole row: `c1` holds the names, and the first entry of `columnas`
 * is `c2`. `grafico` counts the same way, so 2 means the first entry of `columnas`.
 */
interface Informe {
  /** What the rows are named by, in the first column. */
  nombres: [titulo: string, nombres: readonly string[]];
  /**
   * Order matters here, both for the numbering and for what formulas can already read.
   */
  columnas: Columna[];
  /** The column that the chart shows. */
  grafico: number;
}

/**
 * `Cli_Ven_ResuCA` makes as many codes as there are names here, which keeps codes and names in
 * step when one is added.
 */
const clientes = [
  'Abarrotes Doña Lupita',
  'Hotel Marina Dorada',
  'Cadena Súper Familia',
  "Restaurante O'Higgins & Hijos",
  'Comedor escolar La Esperanza',
  'Hospital Santa Fe',
  'Cremería El Roble',
  'Mercado San Juan, local 14',
];
/**
 * `codigos('C', 3)` gives C00001, C00002 and C00003.
 */
const codigos = (letra: string, cuantos: number) =>
  Array.from({ length: cuantos }, (_, n) => `${letra}${String(n + 1).padStart(5, '0')}`);
/**
 * As a column these repeat down the rows, so the fifth customer gets the first salesperson again;
 * in `Cli_Ven_ResuVA` they are the rows themselves.
 */
const vendedores = ['Rosa Ibarra', 'Julián Peña', 'Marta Cisneros', 'Óscar Ñáñez'];
const sucursales = ['Matriz Guadalajara', 'León'];
const meses = ['Ene', 'Feb', 'Mar', 'Abr', 'May', 'Jun', 'Jul', 'Ago', 'Sep', 'Oct', 'Nov', 'Dic'];

/**
 * An amount with its share beside it. The two must stay neighbours, because `filasDe` takes a
 * share from the field just before. All shares have the title '%', so a formula can't look one up
 * by title.
 */
const conParte = (titulo: string, valores: number | Cuenta): Columna[] => [
  [titulo, valores],
  ['%', '%'],
];

/**
 * Takes the titles first and gives back a formula for one row. The titles must be those of columns
 * further left, spelled alike.
 */
const suma =
  (...titulos: string[]): Cuenta =>
  (de) =>
    titulos.reduce((total, titulo) => total + de(titulo), 0);
/**
 * Reads its base by title, so it fits only reports with an earlier 'Subtotal Facturas': 100,000
 * there gives 16,000.
 */
const impuestos: Cuenta = (de) => 0.16 * de('Subtotal Facturas');
/**
 * Depends on the row's place alone: 12, 19, 26 and so on.
 */
const contados: Cuenta = (_, lugar) => 12 + 7 * lugar;
const facturado = suma('Subtotal Facturas', 'Total Impuestos');

/**
 * Sales by salesperson or by segment, which differ only in the letter of their codes and their
 * names. The chart's 8 is 'Total Facturas': code, name and branch take `c1` to `c3`, then come
 * subtotal, share, taxes and share.
 */
const ventas = (codigo: string, nombres: readonly string[]): Informe => ({
  nombres: ['Codigo', codigos(codigo, nombres.length)],
  columnas: [
    ['Nombre', nombres],
    ['Sucursal Asignada', sucursales],
    ...conParte('Subtotal Facturas', 900_000),
    ...conParte('Total Impuestos', impuestos),
    ...conParte('Total Facturas', facturado),
    ...conParte('Total Cobros', 800_000),
    ...conParte('ND / NC en Facturas', 9000),
    ...conParte('Total Dcto en Cobros', 12_000),
    ...conParte('Total Retenciones', 8000),
    ...conParte('Balance Actual', 300_000),
    ...conParte('ND / NC en Periodo', 7000),
    ...conParte('Valor Ventas Neto', suma('Subtotal Facturas', 'ND / NC en Periodo')),
  ],
  grafico: 8,
});

/**
 * Financial ratios. The single `tipo` repeats on each row, while the two interpretations alternate
 * by row, whatever the figure beside them is.
 */
const indices = (nombres: string[], tipo: string): Informe => ({
  nombres: ['Nombre', nombres],
  columnas: [
    ['Indice', 4],
    ['Tipo', [tipo]],
    [
      'Interpretacion',
      ['Por cada peso de deuda a corto plazo hay más de un peso disponible.', 'Por debajo del sector.'],
    ],
  ],
  grafico: 2,
});

/**
 * The keys are the codes under which the reports are stored, and the panel's list refers to them.
 * In `Emp_Saldo_Resu1` the place of a row decides its side: the first three names put their value
 * under 'Activo' and 0 under 'Pasivo', the last two the other way round, so a new name must go in
 * on the right side of that border.
 */
const informes: Record<string, Informe> = {
  Emp_Saldo_Resu1: {
    nombres: ['Nombre', ['Bancos', 'Cuentas por cobrar', 'Inventario', 'Cuentas por pagar', 'Anticipos']],
    columnas: [
      ['Valor', 2_400_000],
      ['Cantidad', contados],
      ['Activo', (de, lugar) => (lugar < 3 ? de('Valor') : 0)],
      ['Pasivo', (de, lugar) => (lugar < 3 ? 0 : de('Valor'))],
    ],
    grafico: 2,
  },
  Cli_Ven_Resu3: {
    nombres: ['Fecha', meses],
    columnas: [
      ...conParte('Subtotal Facturas', 5_000_000),
      ...conParte('Total Impuestos', impuestos),
      ...conParte('Total Facturas', facturado),
      ...conParte('Total Cobros', 5_200_000),
      ...conParte('Ndcl / Nccl en Facturas', 40_000),
      ...conParte('Total Dcto en Cobros', 60_000),
      ...conParte('Total Retenciones', 30_000),
      ...conParte('Saldo Actual', 900_000),
      ...conParte('Ndcl / Nccl en Periodo', 30_000),
      ...conParte('Total Ventas Neto', suma('Subtotal Facturas', 'Ndcl / Nccl en Periodo')),
    ],
    grafico: 6,
  },
  Cli_Ven_ResuCA: {
    nombres: ['Codigo', codigos('C', clientes.length)],
    columnas: [
      ['Nombre', clientes],
      ['Vendedor Actual', vendedores],
      ['Sucursal Actual', sucursales],
      ['Zona Actual', ['Norte', 'Sur']],
      ...conParte('Subtotal Facturas', 900_000),
      ...conParte('Total Impuestos', impuestos),
      ...conParte('Total Facturas', facturado),
      ['Total Cobros', 800_000],
      ...conParte('ND / NC en Facturas', 9000),
      ...conParte('Total Dcto. en Cobros', 12_000),
      ...conParte('Total Retenciones', 8000),
      ...conParte('Balance Actual', 300_000),
      ...conParte('ND / NC en Periodo', 7000),
      ...conParte('Valor Ventas Neto', suma('Subtotal Facturas', 'ND / NC en Periodo')),
      ['Documentos Ventas', contados],
    ],
    grafico: 10,
  },
  Cli_Ven_ResuVA: ventas('V', vendedores),
  Cli_Ven_Res_SegA: ventas('S', ['Autoservicio', 'Hoteles', 'Hospitales', 'Tiendas']),
  Cli_CxC_Res1: {
    nombres: ['Clientes', clientes],
    columnas: [
      ...conParte('Vigente', 300_000),
      ...conParte('_1-15', 80_000),
      ...conParte('16-30', 50_000),
      ...conParte('31-45', 20_000),
      ...conParte('46+', 40_000),
      ...conParte('Total', suma('Vigente', '_1-15', '16-30', '31-45', '46+')),
      ['Anticipo', 9000],
      ['Neto', (de) => de('Total') - de('Anticipo')],
      ['Suc Cliente', ['001', '002']],
      ['Zona', ['Norte', 'Sur']],
      ['Vendedor', ['V00001', 'V00002']],
      ['Bloqueado', ['No', 'No', 'Si']],
    ],
    grafico: 12,
  },
  Banc_Saldo_Res1: {
    nombres: ['Sucursal', ['001', '001', '002', '002']],
    columnas: [
      ['Banco', ['Banco del Valle', 'Banca Occidente', 'Caja Popular Zapopan']],
      ['Moneda', ['PESOS', 'PESOS', 'DOLARES']],
      ...conParte('Valor', 1_200_000),
      ['Fecha Conciliación', ['30/11/2026']],
      ['Dias Conciliación', ['12', '40']],
    ],
    grafico: 4,
  },
  Indi_Fina_Liqui1: indices(['Razón circulante', 'Prueba ácida'], 'Veces'),
  Indi_Fina_Rotac1: indices(['Rotación de inventario', 'Rotación de cartera'], 'Veces'),
  Indi_Fina_Apala1: indices(['Deuda entre capital', 'Deuda entre activo'], 'Veces'),
  Indi_Fina_Renta1: indices(['Margen neto', 'Retorno sobre activos'], 'Porcentaje'),
  Indi_Fina_PorVe1: indices(['Costo de ventas', 'Gastos de venta'], 'Porcentaje'),
};

/** The reports of the executive panel. The first two are for another program's screen. */
const panel = [
  ['Clima1', 'Clima'],
  ['Tipo_Cambio1', 'Tipo de cambio'],
  ['Cli_Ven_Resu3', 'Ventas del año'],
  ['Cli_CxC_Res1', 'Cuentas por cobrar'],
  ['Banc_Saldo_Res1', 'Saldo de Bancos'],
  ['Emp_Saldo_Resu1', 'Saldos de la empresa'],
];

/**
 * One row by field name, `c1` upwards; amounts stay numbers and texts stay texts.
 */
type Fila = Record<string, string | number>;

/**
 * Works column by column and not row by row, because a share needs the sum of the whole column
 * before it.
 */
function filasDe({ nombres: [, nombres], columnas }: Informe, azar: Azar): Fila[] {
  const filas = nombres.map((c1): Fila => ({ c1 }));
  // Position in `columnas` plus 2: in `Cli_Ven_Resu3`, 'Total Impuestos' is at index 2 and so in
  // `c4`. The first column with the title wins. An unknown title gives -1 and thus `c1`, the row's
  // name, so titles in formulas must match exactly.
  const campoDe = (titulo: string) => `c${columnas.findIndex(([uno]) => uno === titulo) + 2}`;
  // Numbers stand for the largest amount: with 900,000 and a drawn fraction of 0.5 the cell gets
  // 0.55 of it, 495,000. The 0.1 keeps amounts away from zero, and with them the sums that shares
  // are divided by. Lists of texts start again when the rows outnumber them.
  for (const [n, [, valores]] of columnas.entries()) {
    const [esta, anterior] = [`c${n + 2}`, `c${n + 1}`];
    // Worked out for every column but used by shares only; after a column of texts it is NaN,
    // which does no harm as no share follows one.
    const suma = filas.reduce((total, fila) => total + Number(fila[anterior]), 0);
    for (const [m, fila] of filas.entries()) {
      // With 300 and 100 in the column before, the shares are 75 and 25.
      if (valores === '%') fila[esta] = centavos((Number(fila[anterior]) * 100) / suma);
      else if (typeof valores === 'function')
        fila[esta] = centavos(valores((titulo) => Number(fila[campoDe(titulo)]), m));
      else if (typeof valores === 'number') fila[esta] = centavos(valores * (0.1 + 0.9 * azar.fraccion()));
      else fila[esta] = valores[m % valores.length] ?? '';
    }
  }
  return filas;
}

/** What the server prepares for the owner every night. */
export function llenarInformes(base: Base): void {
  const azar = new Azar(57);
  // Points and titles are left out for the panel's own record, which then stores empty JSON lists
  // for them.
  const registro = (codigo: string, datos: object[], puntos: object[] = [], titulos: string[] = []) => ({
    codigo,
    CORP: '01',
    Json_Datos: JSON.stringify(datos),
    Json_Chart: JSON.stringify(puntos),
    Json_Etiquetas: JSON.stringify(titulos.map((c1) => ({ c1 }))),
    Error_Desc: 'OK',
    Fecha_Creacion: dia(0),
    Hora_Creacion: '05:12:40',
  });
  // The panel's list lies in the same table as the reports, under a code of its own; its `cod_rep`
  // values are the `codigo` of other records, apart from the first two, which `informes` doesn't
  // have.
  base.insertar('RSRV_Reportes_Impresion', [
    registro(
      'CFG_PANEL_EJEC',
      panel.map(([cod_rep, titu1]) => ({ cod_rep, titu1 })),
    ),
    ...Object.entries(informes).map(([codigo, informe]) => {
      const filas = filasDe(informe, azar);
      // Chart labels should be readable names. `Cli_Ven_ResuCA` has 'Nombre' as its first further
      // column, so `c2` labels the points and not C00001; `Cli_Ven_Resu3` starts with an amount
      // there, so its months in `c1` do.
      const nombre = /Nombre|Banco/.test(informe.columnas[0]?.[0] ?? '') ? 'c2' : 'c1';
      // A point has its label in `c1` and its value in `c3`, whichever columns of the report they
      // came from.
      const puntos = filas.map((fila) => ({ c1: fila[nombre], c3: fila[`c${informe.grafico}`] }));
      return registro(codigo, filas, puntos, [
        informe.nombres[0],
        ...informe.columnas.map(([titulo]) => titulo),
      ]);
    }),
  ]);
}
