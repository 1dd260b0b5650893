/** What a collector writes down of a payment, as far as its form asks for it. The names are the ids of the fields. */
export const camposPago = {
  cb_nombre: { etiqueta: 'Nombre' },
  cb_cedula: { etiqueta: 'Cédula #', forma: 'numero' },
  cb_telf: { etiqueta: 'Teléfono', forma: 'tel' },
  cb_cheque: { etiqueta: 'Cheque #', forma: 'numero' },
  cb_fecha_cheque: { etiqueta: 'Fecha cheque', forma: 'fecha', titulo: 'Fecha cheque' },
  cb_banco: { etiqueta: 'Banco' },
  cb_tarjeta: { etiqueta: 'Tarjeta #' },
  cb_fecha_voucher: { etiqueta: 'Fecha Voucher', forma: 'fecha', titulo: 'Fecha de voucher' },
  cb_tarj_tip: { etiqueta: 'Tarjeta Tipo' },
  cb_fecha_expi: { etiqueta: 'Expiración', forma: 'fecha' },
  cb_doc: { etiqueta: 'Doc #' },
  cd_fecha_otro: { etiqueta: 'Fecha', forma: 'fecha', titulo: 'Fecha de cobro' },
  cb_tipo: { etiqueta: 'Tipo' },
} as const satisfies Record<
  string,
  { etiqueta: string; forma?: 'numero' | 'tel' | 'fecha'; titulo?: string }
>;

export type CampoPago = keyof typeof camposPago;

/** Columns of a kept collection that hold what its form of payment tells. */
export const columnasPago = ['cheque_det', 'tarj_cred', 'tarj_deb', 'otros', 'transferencia'] as const;

interface FormaPago {
  nombre: string;
  /** Number of its list of subtypes on the server. */
  lista: number;
  /** Where a kept collection holds its details. Cash has none to keep. */
  columna?: (typeof columnasPago)[number];
  /** The details under the names that the server knows, in its order, with the fields that they come from. */
  detalle: Record<string, CampoPago>;
  /** The fields that can't stay empty. */
  exige: CampoPago[];
}

const documento = { doc: 'cb_doc', fecha: 'cd_fecha_otro', tipo: 'cb_tipo' } as const;
const debito = { num_taj: 'cb_tarjeta', fecha: 'cb_fecha_voucher', tipo: 'cb_tarj_tip' } as const;

/** The forms of payment, in the order in which they are offered. */
export const formas = {
  CK: {
    nombre: 'Cheque',
    lista: 1,
    columna: 'cheque_det',
    detalle: { num_ck: 'cb_cheque', fecha: 'cb_fecha_cheque', banco: 'cb_banco' },
    exige: ['cb_cheque', 'cb_fecha_cheque', 'cb_banco'],
  },
  EF: { nombre: 'Efectivo', lista: 2, detalle: {}, exige: [] },
  TC: {
    nombre: 'Tarjeta de Crédito',
    lista: 3,
    columna: 'tarj_cred',
    detalle: { ...debito, expi: 'cb_fecha_expi' },
    exige: ['cb_tarjeta', 'cb_fecha_voucher', 'cb_tarj_tip', 'cb_fecha_expi'],
  },
  TD: {
    nombre: 'Tarjeta de Débito',
    lista: 4,
    columna: 'tarj_deb',
    detalle: debito,
    exige: ['cb_tarjeta', 'cb_fecha_voucher', 'cb_tarj_tip'],
  },
  OT: { nombre: 'Otros', lista: 5, columna: 'otros', detalle: documento, exige: ['cb_doc'] },
  TR: { nombre: 'Transferencia', lista: 6, columna: 'transferencia', detalle: documento, exige: ['cb_doc'] },
} as const satisfies Record<string, FormaPago>;

export type CodigoForma = keyof typeof formas;

export const esForma = (codigo: string): codigo is CodigoForma => Object.hasOwn(formas, codigo);

export const formaDe = (codigo: CodigoForma): FormaPago => formas[codigo];

/** The fields that a form of payment shows. Cash asks for nothing, not even who pays. */
export const camposDe = (codigo: CodigoForma): CampoPago[] =>
  codigo === 'EF'
    ? []
    : ['cb_nombre', 'cb_cedula', 'cb_telf', ...new Set<CampoPago>(Object.values(formas[codigo].detalle))];
