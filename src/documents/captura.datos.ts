import { comoDireccion } from '../platform/camara.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { unoMas } from '../shell/escritura.ts';
import { conEspera } from '../shell/espera.ts';
import { dicenIgual } from '../shell/filas.ts';
import type { Adjunto } from '../shell/files/adjuntos.ts';
import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { extensionDe } from '../shell/files/documentos.vistas.ts';
import { subirArchivo } from '../shell/files/subida.ts';
import { servicioKiv } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import { leerYek } from '../shell/yek.ts';

/** Where the user's documents are kept: among his own, or among those that belong to no record. */
export type Repositorio = 'USUARIOS' | 'NO_RELACION';

export interface DocumentoNuevo {
  repositorio: Repositorio;
  nombre: string;
  privado: boolean;
  /** May be seen and downloaded in the system. */
  visible: boolean;
  comentario: string;
  /** When its form was begun. */
  abierta: Date;
}

/** Stores a document on the server, for its user. True only when the server has it; otherwise the user has been told. */
export async function GAD_graba(
  { repositorio, nombre, privado, visible, comentario, abierta }: DocumentoNuevo,
  { contenido, nombre: original }: Adjunto,
): Promise<boolean> {
  const vData = await comoDireccion(contenido).catch(() => undefined);
  if (!vData) {
    await alerta(`“${original}” ya no se puede leer. Elígelo de nuevo.`);
    return false;
  }
  const vRegRel = repositorio === 'USUARIOS' ? 'usuarios' : repositorio;
  const contar = async (uno: { nombre: string; comentario: string }) =>
    (
      await GAD_Lista(repositorio, { vRegRel, vDocNom: uno.nombre }, { callada: true, limite: 15_000 })
    )?.filter((otro) => otro.nombre === uno.nombre && dicenIgual(otro.comentario, uno.comentario)).length;
  const { marcar, ...cuenta } = unoMas({ nombre, comentario }, contar);
  const lugar = servicioKiv('GAD_graba', {
    vDocCat: repositorio,
    vRegRel: sesion.leer('id_kiv'),
    vDocNom: nombre,
    vExt: extensionDe(original),
    vData,
    vPriv: Number(privado),
    vWeb: Number(visible),
    vCom: comentario,
  });
  return subirArchivo(nombre, {
    lugar,
    leer: leerYek,
    registro: `documento ${repositorio}`,
    formulario: +abierta,
    contenido: JSON.stringify([nombre, comentario, contenido.size]),
    ...cuenta,
    marcar: () => conEspera(marcar, `Preparando “${nombre}”.`),
  });
}
