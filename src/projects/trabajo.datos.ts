import { alta, cambio } from '../shell/cambios.ts';
import { type Lector, sinPalabras } from '../shell/escritura.reglas.ts';
import { type Escritura, grabar } from '../shell/escritura.ts';
import { dicenIgual, entero, esNegativa, fecha, texto } from '../shell/filas.ts';
import { subirArchivo } from '../shell/files/subida.ts';
import { sinLimite } from '../shell/peticiones.ts';
import { entero as numero, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { formularioYek, leerTablaYek, tablasDe } from '../shell/yek.ts';

const tabla = sentencia`[YEK_Proy_Reg_Traba_Cab]`;
const soloId = { id: entero('id_reg_traba') };

/** The number for the next work record. Nobody keeps it for us, so it is asked for just before it is used. */
export async function siguienteId(): Promise<number | undefined> {
  const filas = await leerTablaYek(1, soloId, sentencia`FROM ${tabla}`, sinLimite);
  return filas && 1 + filas.reduce((mayor, { id }) => Math.max(mayor, id || 0), 0);
}

/** A work record as it is stored. */
export interface Registro {
  usuario: string;
  proyecto: number;
  fecha: string;
  actividades: string;
  consultor: string;
  observaciones: string;
  delCliente: string;
  firmante: string;
}

const sinComillas = (id: string | number): Sentencia => numero(id) ?? sentencia`${String(id)}`;

const columnas = {
  id: entero('id_reg_traba'),
  usuario: entero('id_usuario'),
  proyecto: entero('id_proyecto'),
  fecha: fecha('fecha'),
  actividades: texto('actividades'),
  observaciones: texto('observaciones_consul'),
  delCliente: texto('observaciones_cliente'),
  firmante: texto('persona_firma_nomb'),
  consultor: texto('nombre_consultor'),
};

/** The user's record of a number, which somebody else may have taken too. */
const lugarDe = (id: number, { proyecto, usuario }: Registro) =>
  sentencia`id_reg_traba = ${sinComillas(id)} AND id_proyecto = ${sinComillas(proyecto)}
    AND id_usuario = ${sinComillas(usuario)}`;

/**
 * Stores a work record under a number, once, with what its form holds by then. The number of one that was deleted comes
 * again, so `formulario`, when its form was begun, tells them apart.
 */
export const insertar = (id: number, uno: Registro, formulario: number): Escritura =>
  alta({
    servidor: tablasDe(1),
    tabla,
    columnas,
    valores: {
      ...uno,
      id: sinComillas(id),
      usuario: sinComillas(uno.usuario),
      proyecto: sinComillas(uno.proyecto),
    },
    donde: lugarDe(id, uno),
    unica: 'por lugar',
    cual: String(formulario),
  });

/** The records of a condition that say what this one says, with their places among all that it finds. */
async function buscar(condicion: Sentencia, uno: Registro) {
  const { id, proyecto, usuario, actividades } = columnas;
  const filas = await leerTablaYek(
    1,
    { id, proyecto, usuario, actividades },
    sentencia`FROM ${tabla} WHERE ${condicion}`,
  );
  return filas?.flatMap((fila, lugar) =>
    fila.proyecto === uno.proyecto &&
    fila.usuario === Number(uno.usuario) &&
    dicenIgual(fila.actividades, uno.actividades)
      ? [{ id: fila.id, lugar }]
      : [],
  );
}

/**
 * The number that a stored record has for itself. Two that were stored at the same moment share one: the first keeps it,
 * the other takes the next, so that each gets its own customer's signature. Nothing after the user has been told why
 * nobody knows it.
 */
export async function numeroPropio(numero: number, uno: Registro): Promise<number | undefined> {
  const suyos = await buscar(sentencia`id_reg_traba = ${sinComillas(numero)}`, uno);
  if (!suyos) return undefined;
  const [suyo] = suyos;
  if (suyo?.lugar === 0) return numero;
  if (!suyo) {
    // An earlier attempt has moved it up, or somebody has changed its text. Equal ones of before have lower numbers.
    const todos = await buscar(sentencia`id_proyecto = ${sinComillas(uno.proyecto)}`, uno);
    return todos && Math.max(numero, ...todos.map(({ id }) => id));
  }
  const siguiente = await siguienteId();
  if (siguiente === undefined) return undefined;
  const mudado = await grabar(
    cambio({
      servidor: tablasDe(1),
      tabla,
      columnas,
      valores: { id: sinComillas(siguiente) },
      donde: lugarDe(numero, uno),
    }),
  );
  return mudado ? numeroPropio(siguiente, uno) : undefined;
}

/**
 * Nobody can look for a signature, so every answer counts that doesn't refuse. A page does too: the record's number was
 * read just before, so it's the server itself that speaks.
 */
const leerFirma: Lector = (respuesta) => /^\s*</.test(respuesta) || !esNegativa(respuesta) || sinPalabras;

/** Puts the customer's signature below a record that is stored. */
export const subirFirma = (id: number, firma: Blob): Promise<boolean> =>
  subirArchivo('Firma', {
    ...formularioYek(1, '4DACTION/Web_GetFile_Gen/', {
      id_reg: String(id),
      id_tab: '94',
      id_cam: '7',
      archivo: firma,
    }),
    leer: leerFirma,
    registro: `firma ${id}`,
    contenido: String(firma.size),
  });
