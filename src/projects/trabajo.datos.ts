import { alta } from '../shell/cambios.ts';
import type { Escritura } from '../shell/escritura.ts';
import { entero, fecha, texto } from '../shell/filas.ts';
import { subirArchivo } from '../shell/files/subida.ts';
import { entero as numero, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { formularioYek, leerTablaYek, tablasDe } from '../shell/yek.ts';

const tabla = sentencia`[YEK_Proy_Reg_Traba_Cab]`;
const soloId = { id: entero('id_reg_traba') };

/** The number for the next work record. Nobody keeps it for us, so it is asked for just before it is used. */
export async function siguienteId(): Promise<number | undefined> {
  const filas = await leerTablaYek(1, soloId, sentencia`FROM ${tabla}`, { limite: 0 });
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

/** Stores a work record under a number, which somebody else may have taken meanwhile. */
export const insertar = (id: number, uno: Registro): Escritura =>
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
    donde: sentencia`id_reg_traba = ${sinComillas(id)}`,
    unica: 'por valores',
  });

/** Puts the customer's signature below a record that is stored. */
export const subirFirma = (id: number, firma: Blob): Promise<boolean> =>
  subirArchivo('Firma', {
    ...formularioYek(1, '4DACTION/Web_GetFile_Gen/', {
      id_reg: String(id),
      id_tab: '94',
      id_cam: '7',
      archivo: firma,
    }),
    registro: `firma ${id}`,
    contenido: String(firma.size),
  });
