import { bandera, entero, type Fila, fecha } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { entero as codigoEntero, sentencia } from '../shell/sentencia.ts';

const columnasRegistro = {
  id: entero('ID_doc'),
  creado: fecha('created'),
  modificado: fecha('Fecha_Aplicacion'),
  privado: bandera('privado'),
  visible: bandera('acceso_web'),
};

/** What the server's own table holds of a document. */
export type Registro = Fila<typeof columnasRegistro>;

export async function leerRegistro(id: number): Promise<Registro[] | undefined> {
  const documento = codigoEntero(id);
  return documento
    ? leerTabla(columnasRegistro, sentencia`FROM doc_documents WHERE ID_doc = ${documento}`)
    : [];
}
