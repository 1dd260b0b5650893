import { entero, texto } from '../shell/filas.ts';
import { subirArchivo } from '../shell/files/subida.ts';
import { entero as numero, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { dicenIgual, formularioYek, leerTablaYek, modificarYek } from '../shell/yek.ts';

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

export const insertar = (id: number, uno: Registro): Promise<boolean> =>
  modificarYek(
    1,
    sentencia`INSERT INTO ${tabla} (id_reg_traba, id_usuario, id_proyecto, fecha, actividades,
        observaciones_consul, observaciones_cliente, persona_firma_nomb, nombre_consultor)
      VALUES (${sinComillas(id)}, ${sinComillas(uno.usuario)}, ${sinComillas(uno.proyecto)}, ${uno.fecha},
        ${uno.actividades}, ${uno.observaciones}, ${uno.delCliente}, ${uno.firmante}, ${uno.consultor})`,
  );

const escrito = { actividades: texto('actividades'), firmante: texto('persona_firma_nomb') };

/** Whether the server has this very record under a number; nothing after the user has been told why nobody knows. */
export async function yaGuardado(id: number, uno: Registro): Promise<boolean | undefined> {
  const filas = await leerTablaYek(
    1,
    escrito,
    sentencia`FROM ${tabla} WHERE id_reg_traba = ${sinComillas(id)} AND id_proyecto = ${sinComillas(uno.proyecto)}`,
  );
  return filas?.some(
    ({ actividades, firmante }) =>
      dicenIgual(actividades, uno.actividades) && dicenIgual(firmante, uno.firmante),
  );
}

/** Puts the customer's signature below a record that is stored. */
export const subirFirma = (id: number, firma: Blob): Promise<boolean> =>
  subirArchivo({
    nombre: 'Firma',
    contenido: firma,
    ...formularioYek(1, '4DACTION/Web_GetFile_Gen/', {
      id_reg: String(id),
      id_tab: '94',
      id_cam: '7',
      archivo: firma,
    }),
  });
