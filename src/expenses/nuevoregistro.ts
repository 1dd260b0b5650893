import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { borradoresAlDia, conBorrador } from '../shell/borrador.ts';
import { alta } from '../shell/cambios.ts';
import { dejarCambios } from '../shell/dialogs/dialogos.ts';
import { grabar } from '../shell/escritura.ts';
import { type Columnas, entero, texto } from '../shell/filas.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { guardarEnOrden, type Paso } from '../shell/record/pasos.ts';
import type { Sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { diaUTC, tiempo } from '../shell/tiempo.ts';
import type { Abierta } from '../shell/vista.ts';
import { type Prefijo, pedirCodigo, suyo, usuario } from './registro.datos.ts';

/** What a form keeps of the record that it makes, until all of it is stored. */
export interface Nuevo {
  /** Its number, once the server has given one. */
  codigo: string;
  /** It was sent: even without an answer the server may have it. */
  enviado: boolean;
  /** The server has it; what belongs to it may still be missing. */
  registrado: boolean;
  /** The last save stopped on its way. */
  incompleto: boolean;
}

export const sinRegistrar: Nuevo = {
  codigo: '',
  enviado: false,
  registrado: false,
  incompleto: false,
};

/** The date of a new record. */
export interface Fechado {
  fecha: string;
  /** The day that the form itself gave: its user may have chosen another one. */
  dada: string;
}

export function deHoy(): Fechado {
  const hoy = tiempo.corta(new Date());
  return { fecha: hoy, dada: hoy };
}

/** The date of a form that has nothing in it any more: today, unless its user chose another than it gave. */
export const alDia = ({ fecha, dada }: Fechado): Fechado =>
  diaUTC(fecha) === diaUTC(dada) ? deHoy() : { fecha, dada };

/** Saves a new record with all that belongs to it, beginning with `registrar`. */
export async function guardarNuevo<E extends Nuevo>(una: Abierta<E>, ...pasos: Paso[]): Promise<boolean> {
  const hecho = await guardarEnOrden(una, ...pasos);
  una.poner({ incompleto: !hecho && una.estado.enviado } as Partial<E>);
  return hecho;
}

/** Stands in a form whose record was begun. `otro` leaves that as it is and begins the next one. */
export const avisoIncompleto = ({ incompleto, registrado, codigo }: Nuevo, otro?: () => void): unknown =>
  incompleto
    ? html`<div class="aviso-formulario" role="status">
        ${codigo} no está completo. Toca Guardar para terminarlo.
        ${registrado && otro ? html`<button type="button" class="secundario" @click=${otro}>Dejarlo así</button>` : ''}
      </div>`
    : '';

/** What the page loads anew. */
const cargado = ['usuario', 'catalogo', 'monedas', 'faltas'];

/**
 * Looks after the page's form until its record is stored: what is in it outlives the app and the session, and the user is
 * asked before he leaves it behind. `empezado` tells whether there is any. An empty form that was left open takes the day on
 * which he comes back, unless he chose another than it gave.
 */
export async function cuidar<E extends Nuevo & Fechado>(
  nombre: string,
  actual: () => Abierta<E> | undefined,
  empezado: (estado: E) => boolean,
): Promise<void> {
  const porPerder = () => {
    const estado = actual()?.estado;
    return estado && (estado.incompleto || empezado(estado)) ? estado : undefined;
  };
  alEvento('reanudar', () => {
    const una = actual();
    if (una && !una.estado.enviado && !empezado(una.estado)) una.poner(alDia(una.estado) as Partial<E>);
  });
  const { soltar } = await conBorrador<Partial<E>>(nombre)({
    registro: '',
    leer() {
      const estado = porPerder();
      const entradas = Object.entries(estado ?? {}).filter(([campo]) => !cargado.includes(campo));
      return estado && (Object.fromEntries(entradas) as Partial<E>);
    },
    // Whoever took it for stored would write his next one over it. Earlier versions didn't note which date they gave.
    poner: (entradas) =>
      actual()?.poner({ dada: entradas.fecha, ...entradas, incompleto: entradas.enviado } as Partial<E>),
  });
  alSalir(async () => {
    const estado = porPerder();
    if (!estado) return true;
    const motivo = estado.incompleto
      ? `${estado.codigo} no está completo, y lo que falta se borrará.`
      : undefined;
    if (!(await dejarCambios(motivo))) return false;
    await soltar();
    return true;
  });
}

interface Tabla<C extends Columnas> {
  tabla: Sentencia;
  prefijo: Prefijo;
  columnas: C;
}

/**
 * Stores a new record of the user, numbered at the first attempt. Whatever became of that, another one leads to the same
 * record, with what the form holds by then.
 */
export const registrar =
  <E extends Nuevo, C extends Columnas>(
    una: Abierta<E>,
    { tabla, prefijo, columnas }: Tabla<C>,
    valores: () => { [N in keyof C]?: string },
  ): Paso =>
  async () => {
    const usado = una.estado.codigo;
    const codigo = usado || (await pedirCodigo(prefijo));
    if (!codigo) return false;
    una.poner({ codigo, enviado: true } as Partial<E>);
    await borradoresAlDia();
    const registrado = await grabar({
      ...alta<Columnas>({
        tabla,
        columnas: {
          clave: texto('Doc_id_Corp'),
          ...columnas,
          dueno: entero('CODIGO_USUARIO'),
          empresa: texto('Empresa'),
        },
        valores: { ...valores(), clave: codigo, dueno: usuario(), empresa: sesion.leer('id_emp_kiv') },
        donde: suyo(codigo),
        unica: 'por lugar',
      }),
      repetida: usado !== '',
    });
    if (registrado) una.poner({ registrado } as Partial<E>);
    return registrado;
  };
