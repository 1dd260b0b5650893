import { direccion, type Peticion } from '../../platform/red.ts';
import { alta, baja } from '../cambios.ts';
import { huella, sinPalabras } from '../escritura.reglas.ts';
import { grabar } from '../escritura.ts';
import { entero, filasDe, imagen, texto } from '../filas.ts';
import { conAvance } from '../files/subida.ts';
import { leerTabla, pedirDatos, sentenciaKiv } from '../peticiones.ts';
import { entero as numeroSql, type Sentencia, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { pedirConSesion } from '../solicitud.ts';
import { modporcentajes } from './modporcentajes.ts';

/** Where a picture stands on the server. */
export interface LugarFoto {
  /** Code of the record, "-" and the company. */
  referencia: string;
  /** Products, customers, suppliers, expenses. */
  categoria: 'I' | 'C' | 'P' | 'G';
  posicion: 1 | 2 | 3;
}

/** Asks for pictures, which take long, and shows in the box how much has arrived. The caller draws over the ring. */
export function pedirConAnillo(lugar: string, idCaja: string): Peticion {
  return pedirConSesion(lugar, {
    alAvanzar(hechos, total) {
      const porcentaje = total ? Math.round((100 * hechos) / total) : 0;
      modporcentajes.fn.porcentaje(Math.min(100, porcentaje), idCaja);
    },
  });
}

/** The record's pictures, which `leerFotos` finds in the answer. */
export const direccionFotos = ({ referencia, categoria }: Omit<LugarFoto, 'posicion'>): string =>
  sentenciaKiv(sentencia`SELECT Fotografia, Posicion FROM SIST_Imagenes WHERE (Referencia = ${referencia})
    AND (Categoria = ${categoria}) AND (Posicion IN (1, 2, 3)) INTO :apGen1, :alGen1`);

/** Pictures by their positions; nothing when the server gave no list of them. */
export const leerFotos = (respuesta: string): { foto: string; posicion: number }[] | undefined =>
  filasDe(respuesta, { foto: imagen('c1'), posicion: entero('c2') });

/** The only picture of a record that has no more than one. */
export const direccionFotoUnica = ({ referencia, categoria }: Omit<LugarFoto, 'posicion'>): string =>
  sentenciaKiv(sentencia`SELECT Fotografia FROM SIST_Imagenes WHERE Referencia = ${referencia}
    AND Categoria = ${categoria} AND Posicion = 1 INTO :apGen1`);

export const leerFotoUnica = (respuesta: string): string =>
  filasDe(respuesta, { foto: imagen('c1') })?.[0]?.foto ?? '';

/** Numbers that the server takes without quotes; their types leave nothing else. */
const numero = (valor: LugarFoto['posicion'] | 5000 | 64000) => numeroSql(valor) as Sentencia;

/** How many pictures stand at a place, 0 or 1; nothing after the user has been told that nobody knows. */
export async function contarFotos({
  referencia,
  categoria,
  posicion,
}: LugarFoto): Promise<number | undefined> {
  const filas = await leerTabla(
    { cuantas: entero('COUNT(*)') },
    sentencia`FROM SIST_Imagenes WHERE (Referencia = ${referencia}) AND (Categoria = ${categoria})
      AND (Posicion = ${numero(posicion)})`,
  );
  return filas?.[0]?.cuantas;
}

const columnas = {
  referencia: texto('Referencia'),
  categoria: texto('Categoria'),
  posicion: entero('Posicion'),
};

const enLugar = ({ referencia, categoria, posicion }: LugarFoto) =>
  sentencia`Referencia = ${referencia} AND Categoria = ${categoria} AND Posicion = ${numero(posicion)}`;

/** Makes sure that there is a row to fill. */
async function prepararFila(lugar: LugarFoto): Promise<boolean> {
  const cuantas = await contarFotos(lugar);
  if (cuantas !== 0) return cuantas !== undefined;
  const { referencia, categoria, posicion } = lugar;
  return grabar(
    alta({
      tabla: sentencia`SIST_Imagenes`,
      columnas,
      valores: { referencia, categoria, posicion: numero(posicion) },
      donde: enLugar(lugar),
      unica: ['referencia', 'categoria', 'posicion'],
    }),
  );
}

/**
 * Stores a picture in base64. True only when the server says so; otherwise the user has been told, and the picture
 * must stay where it can be sent again. `almacenada`: the record is known to have a picture at this place.
 */
export async function subirFoto(
  lugar: LugarFoto,
  tamano: 5000 | 64000,
  foto: string,
  almacenada = false,
): Promise<boolean> {
  if (!almacenada && !(await prepararFila(lugar))) return false;
  const { referencia, categoria, posicion } = lugar;
  return enviarFoto({
    cambio: sentencia`SELECT {FN Web_SQL_Sist_Imagenes(${referencia}, ${categoria}, ${numero(posicion)},
    ${sesion.leer('id_emp_kiv')}, ${sesion.leer('id_suc_kiv')}, ${numero(tamano)}, ${foto}) AS VARCHAR }
    FROM SIST_Imagenes WHERE (Referencia = ${referencia}) INTO :atGen1`,
    registro: `foto ${referencia} ${categoria} ${posicion}`,
    foto,
    guardada: sentencia`SELECT Fotografia FROM SIST_Imagenes WHERE ${enLugar(lugar)} INTO :apGen1`,
  });
}

/** Takes away the picture of a place. One that is still on its way there finds no row to fill. */
export const quitarFoto = (lugar: LugarFoto): Promise<boolean> =>
  grabar(baja(sentencia`SIST_Imagenes`, columnas, enLugar(lugar)));

interface FotoEnviada {
  /** The statement that the picture is in, which is too long for an address. */
  cambio: Sentencia;
  registro: string;
  foto: string;
  /** Reads the picture that the record has. */
  guardada: Sentencia;
  /** The server may take it without a word. */
  sinTexto?: boolean;
}

/** Stores a picture by a statement. */
export function enviarFoto({ cambio, registro, foto, guardada, sinTexto }: FotoEnviada): Promise<boolean> {
  const cuerpo = new FormData();
  cuerpo.append('vSesion', sesion.leer('sesion_kiv'));
  cuerpo.append('vSQL', cambio.sql);
  return grabar({
    acompanar: (peticion) => conAvance('Enviando la foto', peticion),
    lugar: direccion(sesion.leer('ip_kiv'), 'kivmovil/'),
    cuerpo,
    leer(respuesta) {
      if (sinTexto && !respuesta.trim()) return true;
      // An answer without a row says nothing: the picture itself tells whether there was one to fill.
      const [fila] = filasDe(respuesta, { resultado: texto('c1') }) ?? [];
      return fila && (!/^err/i.test(fila.resultado) || sinPalabras);
    },
    registro,
    contenido: foto,
    nombre: 'la foto',
    marcar: () => huella(foto),
    async esta(marca) {
      const leida = await pedirDatos(sentenciaKiv(guardada), (una) => filasDe(una, { foto: imagen('c1') }), {
        callada: true,
        limite: 60_000,
      });
      return leida && huella(leida[0]?.foto ?? '') === marca;
    },
  });
}
