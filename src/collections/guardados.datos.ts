import { nombreDispositivo } from '../platform/dispositivo.ts';
import { type Codigo, otraMoneda } from '../shell/company/monedas.datos.ts';
import { conLugares, conNombres } from '../shell/filas.ts';
import { divisas } from '../shell/numeros.ts';
import { servicioKiv } from '../shell/peticiones.ts';
import type { Canal } from '../shell/sending/envio.ts';
import { type Guardado, Guardados } from '../shell/sending/guardados.datos.ts';
import { leerJson, leerRegistros } from '../shell/sending/guardados.reglas.ts';
import { sesion } from '../shell/sesion.ts';
import {
  type Cobro,
  leerRegistro,
  payment_detail,
  receipt_application,
  receipt_header,
  sinNumero,
} from './envio.reglas.ts';
import type { Factura } from './facturas.reglas.ts';
import { type CodigoForma, columnasPago, esForma, formaDe } from './formas.ts';
import { columnasCuota } from './formulario.datos.ts';
import { seguirCobro } from './seguimiento.ts';

const columnas = [
  'empresa',
  'sucursal',
  'cliente',
  'saldo',
  'valor',
  'fecha_cobro',
  'moneda',
  'form_pago',
  'form_pago1',
  'nombre',
  'cedula',
  'telefono',
  'facturas',
  'diferencia',
  ...columnasPago,
  'id_cobro',
  'observaciones',
  'geo_inicio',
  'geo_fin',
  'nomb_pago',
  'hora',
  'cobrador',
] as const;

type Columna = (typeof columnas)[number];
export type CobroGuardado = Guardado<Columna>;

/** The collections that are on the device. */
export const guardados = new Guardados<Columna>({
  archivo: 'cobros_movil1.db',
  pendientes: 'Cobros_Pendientes',
  realizados: 'Cobros_Realizados',
  columnas,
  numero: 'id_cobro',
  dia: 'fecha_cobro',
  vence: (semana, actual) => semana <= actual - 6,
  plazo: 7,
  otras: [
    `CREATE TABLE IF NOT EXISTS Visitas (id INTEGER PRIMARY KEY AUTOINCREMENT, empresa, sucursal, vendedor,
      cliente, fecha, observaciones, contacto, geo_inicio, geo_fin)`,
  ],
});

export const canal: Canal<Columna> = {
  guardados,
  numero: leerRegistro,
  seguir: seguirCobro,
};

/** Address that sends a collection. Its parts are encoded already, so nothing encodes them again. */
export function direccionCobro(uno: Cobro): string {
  const sucursal = sesion.leer('id_suc_kiv');
  const facturas = uno.facturas.map((una) => receipt_application(una, sucursal));
  return `${servicioKiv('movil_cob')}&vData=${receipt_header(uno, nombreDispositivo, sucursal)}&vData2=[${facturas}]&vData3=${payment_detail(uno)}`;
}

const sinCodigo: Codigo = { id: '', nombre: '' };

const facturaVacia: Factura = {
  referencia: '',
  emitida: '',
  vence: '',
  deuda: Number.NaN,
  documento: '',
  clase: '',
  codigoMoneda: '',
  tipo: '',
  origen: '',
  clasePagada: '',
  num: 0,
  moneda: '',
  cantidad: Number.NaN,
  saldo: '',
};

/** The invoices of a collection as the device keeps them. */
export const enDisco = (facturas: Factura[]): string =>
  JSON.stringify(facturas.map((una) => conLugares(columnasCuota, una)));

const leerFacturas = (texto: string): Factura[] =>
  leerRegistros<Partial<Factura>>(texto, {}).map((una) => ({
    ...facturaVacia,
    ...conNombres(columnasCuota, una),
  }));

/** The columns of a kept collection that hold records. */
export type ColumnasCobro = Pick<
  CobroGuardado,
  'cliente' | 'cobrador' | 'moneda' | 'form_pago' | 'form_pago1' | 'facturas' | (typeof columnasPago)[number]
>;

/** The records inside a kept collection. */
export const leerCobro = (fila: ColumnasCobro) => {
  const form_pago = leerJson(fila.form_pago, sinCodigo);
  const forma: CodigoForma = esForma(form_pago.id) ? form_pago.id : 'OT';
  const { columna } = formaDe(forma);
  return {
    cliente: leerJson(fila.cliente, sinCodigo),
    cobrador: leerJson(fila.cobrador, sinCodigo),
    moneda: leerJson(fila.moneda, sinCodigo),
    form_pago,
    form_pago1: leerJson(fila.form_pago1, sinCodigo),
    forma,
    detalle: leerJson<Record<string, string>>(columna ? fila[columna] : '', {}),
    facturas: leerFacturas(fila.facturas),
  };
};

/** Whether the session's user took the money. Earlier versions noted only its collector, whose code may have changed. */
export function esPropio({ cobrador, usuario }: Pick<CobroGuardado, 'cobrador' | 'usuario'>): boolean {
  if (usuario) return usuario === sesion.leer('id_kiv');
  const id = leerJson(cobrador, sinCodigo).id.trim();
  return !id || id === sesion.leer('pedidos_vendedor');
}

/** The name of the currency of a kept collection. */
export const monedaDe = ({ moneda }: Pick<CobroGuardado, 'moneda'>): string =>
  leerJson(moneda, sinCodigo).nombre;

/** Whose money it is, and how much, as its user reads it before it leaves. */
export function nombreCobro(fila: ColumnasCobro & Pick<CobroGuardado, 'valor'>): string {
  const { cliente, moneda } = leerCobro(fila);
  return `Cobro de ${cliente.nombre} por ${divisas(fila.valor)} ${otraMoneda(moneda.id) && moneda.nombre}`.trimEnd();
}

/** Address that sends a collection that waited. Cash names its payer in place of a document. */
export function direccionGuardado(fila: CobroGuardado): string {
  const { cliente, cobrador, moneda, form_pago1, forma, detalle, facturas } = leerCobro(fila);
  return direccionCobro({
    cliente: cliente.id,
    fecha: fila.fecha_cobro,
    moneda: moneda.id,
    forma,
    subtipo: form_pago1.id,
    nombre: fila.nombre,
    cedula: fila.cedula,
    telefono: fila.telefono,
    observaciones: fila.observaciones,
    valor: fila.valor,
    cobrador: cobrador.id,
    facturas,
    detalle: forma === 'EF' ? { num_ck: fila.nombre, fecha: fila.fecha_cobro } : detalle,
  });
}

/** Only the end of a card's number stays on the device once nobody has to send it any more. */
export function sinTarjeta(detalle: string): string {
  if (!detalle) return '';
  const { num_taj = '', ...otros } = leerJson<Record<string, string>>(detalle, {});
  return JSON.stringify({
    num_taj: `**** ${num_taj.replace(/\D/g, '').slice(-4)}`,
    ...otros,
    ...('expi' in otros && { expi: '' }),
  });
}

/** The time of day as receipts show it. */
export const horaCobro = (ahora = new Date()): string => `${ahora.getHours()}:${ahora.getMinutes()}`;

type Tarjetas = Pick<CobroGuardado, 'tarj_cred' | 'tarj_deb'>;

/** What the number of a collection changes in its copy. While it has yet to come, the server may still refuse the card. */
export function conNumero(numero: string, { tarj_cred, tarj_deb }: Tarjetas) {
  const tarjeta = numero === sinNumero ? (detalle: string) => detalle : sinTarjeta;
  return {
    id_cobro: numero || sinNumero,
    tarj_cred: tarjeta(tarj_cred),
    tarj_deb: tarjeta(tarj_deb),
  };
}

/** What of an accepted collection differs from how it waited. */
export const cambiosRealizado = (numero: string, tarjetas: Tarjetas) => ({
  ...conNumero(numero, tarjetas),
  hora: horaCobro(),
});
