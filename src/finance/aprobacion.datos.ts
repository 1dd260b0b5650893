import { alta, cambio } from '../shell/cambios.ts';
import type { Fin } from '../shell/escritura.reglas.ts';
import { intentar } from '../shell/escritura.ts';
import { bandera, entero, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { Sentencia, sentencia, entero as sinComillas } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';

const columnas = {
  cheque: real('PAGO_NUMERO'),
  fecha: fecha('FECHA_PAGO'),
  beneficiario: texto('BENEFICIARIO'),
  valor: real('VALOR'),
  cuenta: texto('NOMBRE_CUENTA_CONTABLE'),
  codigo: entero('CODIGO_MOVIMIENTO'),
  memo: texto('memo'),
};

/** A payment that waits for somebody's approval. */
export type Pago = Fila<typeof columnas>;

const pendiente = new Sentencia('AUTORIZADO = False AND ANULADO = False AND IMPRESO = False');

export const pagosPendientes = (): Promise<Pago[] | undefined> =>
  leerTabla(
    columnas,
    sentencia`FROM BANC_Movimientos_Principal WHERE ${pendiente} AND EMPRESA = ${sesion.leer('id_emp_kiv')}`,
  );

const delPago = (codigo: number): Sentencia =>
  sentencia`Codigo_movimiento = ${sinComillas(codigo) ?? sentencia`''`} AND EMPRESA = ${sesion.leer('id_emp_kiv')}`;

/** A payment as it waits now; no row when it doesn't wait any more. */
export const releerPago = (codigo: number): Promise<Pago[] | undefined> =>
  leerTabla(columnas, sentencia`FROM BANC_Movimientos_Principal WHERE ${pendiente} AND ${delPago(codigo)}`);

/** User, day and time, with which a stamp begins. A server may shorten the rest. */
const quienYCuando = (sello: string): string => sello.split(';', 3).join(';');

const deSello = texto('info_autorizacion_pago');

const aprobacion = {
  autorizado: bandera('AUTORIZADO'),
  sello: { ...deSello, leer: (valor: unknown) => quienYCuando(deSello.leer(valor)) },
};

/**
 * Approves a payment that is still pending, as the server sees it now. Whatever the server answers, the movement itself
 * says whether it is approved, and its stamp by whom: somebody else may do so at the same moment.
 */
export function aprobarPago(codigo: number): Promise<Fin> {
  const ahora = new Date();
  const sello = [
    sesion.leer('id_kiv'),
    tiempo.fecha(ahora),
    tiempo.horas(ahora, 2),
    sesion.leer('nombres_kiv'),
    'webmovil',
  ].join(';');
  return intentar({
    ...cambio({
      tabla: sentencia`BANC_Movimientos_Principal`,
      columnas: aprobacion,
      valores: { autorizado: 'true', sello },
      donde: delPago(codigo),
      si: pendiente,
    }),
    contenido: 'aprobado',
    marcar: () => ({ autorizado: 'true', sello: quienYCuando(sello) }),
    nombre: 'la aprobación',
    leer: () => undefined,
    // The first one that arrives leaves the others nothing to change, and only its own stamp.
    unaVez: true,
  });
}

const actividad = {
  usuario: entero('[USER ID]'),
  clase: texto('Tipo_Identificacion'),
  documento: texto('DOC_ID'),
  accion: texto('Accion'),
  nombre: texto('By_Name'),
  fecha: fecha('By_Date'),
  hora: texto('BY_Time'),
  empresa: texto('CORP'),
  sucursal: texto('ORIGIN'),
};

/** Writes down who approved a payment. The approval stands without it, so nobody hears of a failure. */
export async function anotarAprobacion(codigo: number): Promise<void> {
  const ahora = new Date();
  const usuario = sesion.leer('id_kiv');
  const valores = {
    usuario: sinComillas(usuario) ?? usuario,
    clase: 'Cheque',
    documento: String(codigo),
    accion: 'AUTORIZADO',
    nombre: sesion.leer('nombres_kiv'),
    fecha: tiempo.fecha(ahora),
    hora: tiempo.horas(ahora, 2),
    empresa: sesion.leer('id_emp_kiv'),
    sucursal: sesion.leer('id_suc_kiv'),
  };
  await intentar(
    alta({
      tabla: sentencia`SIST_Usuario_Actividades`,
      columnas: actividad,
      valores,
      donde: sentencia`DOC_ID = ${String(codigo)}`,
      unica: ['usuario', 'documento', 'fecha', 'hora'],
    }),
  );
}
