import { alerta } from '../shell/dialogs/dialogos.ts';
import { asignacion, type Columnas, entero, insercion, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, modificar } from '../shell/peticiones.ts';
import type { Paso } from '../shell/record/pasos.ts';
import { entero as numeroLibre, Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import type { Abierta } from '../shell/vista.ts';

const usuario = (): Sentencia => numeroLibre(sesion.leer('id_kiv')) ?? new Sentencia('0');

/** The user's own records in this company. Other companies may use the same codes. */
export const propios = (): Sentencia =>
  sentencia`CODIGO_USUARIO = ${usuario()} AND Empresa = ${sesion.leer('id_emp_kiv')}`;

export const suyo = (codigo: string): Sentencia => sentencia`${propios()} AND Doc_id_Corp = ${codigo}`;

/** What the numbers of expenses, reports and trip budgets begin with. */
type Prefijo = 'GST' | 'INF' | 'PRE';

async function pedirCodigo(prefijo: Prefijo): Promise<string | undefined> {
  const filas = await leerServicio(
    'Secuencial',
    { vPrefijo: prefijo },
    { codigo: texto(`${prefijo}_Secuencial`) },
  );
  const codigo = filas?.[0]?.codigo;
  if (filas && !codigo) await alerta('El servidor no dio un número. Inténtalo de nuevo en un momento.');
  return codigo;
}

/** What a form keeps of the record that it makes, until all of it is stored. */
export interface Nuevo {
  /** Its number, once the server has given one. */
  codigo: string;
  /** It was sent: even without an answer the server may have it. */
  enviado: boolean;
}

export const sinRegistrar: Nuevo = { codigo: '', enviado: false };

interface Tabla<C extends Columnas> {
  nombre: string;
  prefijo: Prefijo;
  columnas: C;
}

/**
 * Stores a new record of the user, numbered at the first attempt. At another one the server may have it already, and
 * takes what the form holds by then: there is never a second record.
 */
export const registrar =
  <E extends Nuevo, C extends Columnas>(
    una: Abierta<E>,
    { nombre, prefijo, columnas }: Tabla<C>,
    valores: () => { [N in keyof C]?: string },
  ): Paso =>
  async () => {
    const codigo = una.estado.codigo || (await pedirCodigo(prefijo));
    if (!codigo) return false;
    const repetido = una.estado.enviado;
    una.poner({ codigo, enviado: true } as Partial<E>);
    const tabla = new Sentencia(nombre);
    const clave = { clave: texto('Doc_id_Corp') };
    const guardados = repetido ? await leerTabla(clave, sentencia`FROM ${tabla} WHERE ${suyo(codigo)}`) : [];
    if (!guardados) return false;
    if (guardados.length)
      return modificar(
        sentencia`UPDATE ${tabla} SET ${asignacion(columnas, valores())} WHERE ${suyo(codigo)}`,
      );
    const todas = {
      ...clave,
      ...columnas,
      dueno: entero('CODIGO_USUARIO'),
      empresa: texto('Empresa'),
    };
    const dueno = { clave: codigo, dueno: usuario(), empresa: sesion.leer('id_emp_kiv') };
    return modificar(
      sentencia`INSERT INTO ${tabla} ${insercion<Columnas>(todas, { ...valores(), ...dueno })}`,
    );
  };
