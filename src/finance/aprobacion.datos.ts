import { entero, type Fila, fecha, filasDe, insercion, real, texto } from '../shell/filas.ts';
import { leerTabla, pedirDatos, sentenciaKiv } from '../shell/peticiones.ts';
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

const primera = { c1: texto('c1') };

/**
 * Approves a payment that is still pending, as the server sees it now. `rechazado`: somebody else was there first, or the
 * server refused. Nothing when no answer came, and neither does anybody know.
 */
export async function aprobarPago(codigo: number): Promise<'aprobado' | 'rechazado' | undefined> {
  const movimiento = sinComillas(codigo);
  if (!movimiento) return 'rechazado';
  const cual = sentencia`Codigo_movimiento = ${movimiento} AND EMPRESA = ${sesion.leer('id_emp_kiv')}`;
  const ahora = new Date();
  const usuario = sesion.leer('id_kiv');
  const sello = [
    usuario,
    tiempo.fecha(ahora),
    tiempo.horas(ahora, 2),
    sesion.leer('nombres_kiv'),
    'webmovil',
  ].join(';');
  const respuesta = await pedirDatos(
    sentenciaKiv(
      sentencia`UPDATE BANC_Movimientos_Principal SET AUTORIZADO = True, info_autorizacion_pago = ${sello}
        WHERE ${cual} AND ${pendiente}`,
    ),
    (una) => una,
    { consejo: '\nAntes de repetirlo, comprueba si el pago sigue pendiente.' },
  );
  const filas = respuesta === undefined ? undefined : (filasDe(respuesta, primera) ?? []);
  if (filas && !(filas.length === 1 && filas[0]?.c1.startsWith('OK'))) return 'rechazado';
  // Two users may approve at the same moment; the movement bears the stamp of the one who did.
  const [guardado] =
    (await leerTabla(
      { sello: texto('info_autorizacion_pago') },
      sentencia`FROM BANC_Movimientos_Principal WHERE ${cual}`,
      { callada: true },
    )) ?? [];
  if (guardado?.sello.split(';')[0] === usuario) return 'aprobado';
  return filas && guardado ? 'rechazado' : undefined;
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
  const valores = insercion(actividad, {
    usuario: sinComillas(usuario) ?? usuario,
    clase: 'Cheque',
    documento: String(codigo),
    accion: 'AUTORIZADO',
    nombre: sesion.leer('nombres_kiv'),
    fecha: tiempo.fecha(ahora),
    hora: tiempo.horas(ahora, 2),
    empresa: sesion.leer('id_emp_kiv'),
    sucursal: sesion.leer('id_suc_kiv'),
  });
  const fila = sentencia`INSERT INTO SIST_Usuario_Actividades ${valores}`;
  await pedirDatos(sentenciaKiv(fila), (una) => una, { callada: true });
}
