import { html } from 'lit-html';
import { borrador } from '../shell/borrador.ts';
import { alCaducar } from '../shell/caducidad.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { asignacion, type Columnas, entero, insercion, texto } from '../shell/filas.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { guardarEnOrden, type Paso } from '../shell/record/pasos.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import type { Abierta } from '../shell/vista.ts';
import { cambiar, type Prefijo, pedirCodigo, suyo, usuario } from './registro.datos.ts';

/** What a form keeps of the record that it makes, until all of it is stored. */
export interface Nuevo {
  /** Its number, once the server has given one. */
  codigo: string;
  /** It was sent: even without an answer the server may have it. */
  enviado: boolean;
  /** The last save stopped on its way. */
  incompleto: boolean;
}

export const sinRegistrar: Nuevo = { codigo: '', enviado: false, incompleto: false };

/** Saves a new record with all that belongs to it, beginning with `registrar`. */
export async function guardarNuevo<E extends Nuevo>(una: Abierta<E>, ...pasos: Paso[]): Promise<boolean> {
  const hecho = await guardarEnOrden(una, ...pasos);
  una.poner({ incompleto: !hecho && una.estado.enviado } as Partial<E>);
  return hecho;
}

/** Stands in a form whose record was begun. */
export const avisoIncompleto = ({ incompleto, codigo }: Nuevo): unknown =>
  incompleto
    ? html`<p class="aviso-formulario" role="status">${codigo} no está completo. Toca Guardar para terminarlo.</p>`
    : '';

/**
 * Looks after the page's form until its record is stored: the user is asked before he leaves work behind, and when his
 * session ends, it waits for him. `empezado` tells whether there is any. The result is what waited since the last time.
 */
export function cuidar<E extends Nuevo>(
  nombre: string,
  actual: () => Abierta<E> | undefined,
  empezado: (estado: E) => boolean,
): Promise<E | undefined> {
  const guardados = borrador<E>(nombre, 'id_emp_kiv');
  const porPerder = () => {
    const estado = actual()?.estado;
    return estado && (estado.incompleto || empezado(estado)) ? estado : undefined;
  };
  alSalir(async () => {
    const estado = porPerder();
    if (!estado) return true;
    const motivo = estado.incompleto ? `${estado.codigo} no está completo.` : 'Todavía no has guardado.';
    return confirmar(`${motivo} ¿Quieres salir de todos modos?`, 'Salir');
  });
  alCaducar(async () => {
    const estado = porPerder();
    if (estado) await guardados.guardar(estado);
  });
  return guardados.tomar();
}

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
      return cambiar(sentencia`UPDATE ${tabla} SET ${asignacion(columnas, valores())} WHERE ${suyo(codigo)}`);
    const todas = {
      ...clave,
      ...columnas,
      dueno: entero('CODIGO_USUARIO'),
      empresa: texto('Empresa'),
    };
    const dueno = { clave: codigo, dueno: usuario(), empresa: sesion.leer('id_emp_kiv') };
    return cambiar(sentencia`INSERT INTO ${tabla} ${insercion<Columnas>(todas, { ...valores(), ...dueno })}`);
  };
