import { type Columna, entero, real, texto } from '../shell/filas.ts';
import { sinLimite } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { nombreCompleto, usuarioYek } from '../shell/yek.acceso.ts';
import { leerServicioYek, leerTablaYek, servicioYek } from '../shell/yek.ts';

/** The users behind projects. Unlike the CRM's, their table has the same name on every server. */
export const usuariosYek = sentencia`YEK_SIS_USUARIOS`;

/** The number of the projects' table in the services that serve several. */
export const tablaProyectos = '56';

const columnas = {
  id: entero('YEK_PROY_PROYECTOS.id_proyecto'),
  nombre: texto('YEK_PROY_PROYECTOS.nombre'),
  avance: real('YEK_PROY_PROYECTOS.porcen_desarrollo'),
  asignado: entero('YEK_PROY_PROYECTOS.User_Asig'),
  supervisa: entero('YEK_PROY_PROYECTOS.User_Super'),
  dirige: entero('YEK_PROY_PROYECTOS.User_Ger'),
  descripcion: texto('YEK_PROY_PROYECTOS.descripcion'),
};

const columnasUsuario = {
  id: entero('id_usuario'),
  nombres: texto('nombres'),
  apellidos: texto('apellidos'),
  cargo: texto('cargo'),
};

export interface Usuario {
  id: number;
  nombre: string;
  cargo: string;
}

/** Everyone that the second server knows. */
export async function leerUsuarios(): Promise<Usuario[] | undefined> {
  const filas = await leerTablaYek(1, columnasUsuario, sentencia`FROM ${usuariosYek}`, sinLimite);
  return filas
    ?.filter(({ id }) => !Number.isNaN(id))
    .map(({ id, cargo, ...persona }) => ({ id, cargo, nombre: nombreCompleto(persona) }));
}

/**
 * The fields that a company adds to its projects come under these names, whatever group they are of. The group's names stand
 * for them in this order.
 */
const casillas = {
  c66: texto('c66'),
  c67: texto('c67'),
  c68: texto('c68'),
  c71: texto('c71'),
  c69: texto('c69'),
  c70: texto('c70'),
  c16: texto('c16'),
  c91: texto('c91'),
  c92: texto('c92'),
  c93: texto('c93'),
  c94: texto('c94'),
};

const servicioAreas = (nombre: string, valores: Record<string, string | number>) =>
  servicioYek(1, `ws_aa/${nombre}`, valores, 'vSesion');

/** A group of added fields. */
export interface Area {
  id: string;
  nombre: string;
}

export const leerAreas = (): Promise<Area[] | undefined> =>
  leerServicioYek(servicioAreas('lis_a', { vTab: tablaProyectos }), {
    id: texto('id'),
    nombre: texto('nom'),
  });

/** The names of a group's fields, in its order. */
export async function leerCampos(area: string): Promise<string[] | undefined> {
  const filas = await leerServicioYek(servicioAreas('lis_c', { varea: area }), { nombre: texto('nom') });
  return filas?.map(({ nombre }) => nombre);
}

/** What a project has in the fields of a group. */
export async function leerValores(proyecto: number, area: string): Promise<string[] | undefined> {
  const filas = await leerServicioYek(
    servicioAreas('val_reg', { vTab: tablaProyectos, vReg: proyecto, vArea: area }),
    casillas,
  );
  return filas && Object.values(filas[0] ?? {});
}

/** A project as the lists show it. */
export interface Proyecto {
  id: number;
  /** As it is stored, which may be empty. */
  nombre: string;
  descripcion: string;
  responsable: string;
  supervisor: string;
  gerente: string;
  /** In percent. */
  avance: number;
}

/** Not every server takes an address with all ids of a large company. */
const idsPorPeticion = 500;

/** What projects have in the fields of a group, by their ids. */
export async function leerAdicionales(
  ids: number[],
  area: string,
): Promise<Map<number, string[]> | undefined> {
  const valores = new Map<number, string[]>();
  let siguientes = 0;
  do {
    const vLisReg = ids.slice(siguientes, siguientes + idsPorPeticion).map((id) => `${id};`);
    const filas = await leerServicioYek(
      servicioAreas('val_lis', { vTab: tablaProyectos, vLisReg: vLisReg.join(''), vArea: area }),
      { registro: entero('id_reg'), ...casillas },
      sinLimite,
    );
    if (!filas) return undefined;
    for (const { registro, ...suyos } of filas) valores.set(registro, Object.values(suyos));
    siguientes += idsPorPeticion;
  } while (siguientes < ids.length);
  return valores;
}

/** `resto` names the tables and the condition. Nothing comes back unless all parts of the rows have come. */
async function leerProyectos(resto: Sentencia, distintas = false): Promise<Proyecto[] | undefined> {
  const [filas, usuarios] = await Promise.all([
    leerTablaYek(1, columnas, resto, { ...sinLimite, distintas }),
    leerUsuarios(),
  ]);
  if (!filas || !usuarios) return undefined;
  const conocidos = filas.filter(({ id }) => !Number.isNaN(id));
  const nombres = new Map(usuarios.map(({ id, nombre }) => [id, nombre]));
  return conocidos.map(({ asignado, supervisa, dirige, ...fila }) => ({
    ...fila,
    responsable: nombres.get(asignado) ?? '',
    supervisor: nombres.get(supervisa) ?? '',
    gerente: nombres.get(dirige) ?? '',
  }));
}

/** All projects of the user's company, whoever works on them. */
export const listarProyectos = (): Promise<Proyecto[] | undefined> =>
  leerProyectos(
    sentencia`FROM YEK_PROY_PROYECTOS WHERE YEK_PROY_PROYECTOS.id_empresa = ${usuarioYek().empresa}`,
  );

/** Areas of several companies may have the same number, and a project would come once for each of them. */
export const buscarProyectos = (tablas: Sentencia, condicion: Sentencia): Promise<Proyecto[] | undefined> =>
  leerProyectos(sentencia`FROM ${tablas} WHERE ${condicion}`, true);

async function leerOpciones(codigo: Columna, nombre: string, resto: Sentencia) {
  const filas = await leerTablaYek(1, { codigo, nombre: texto(nombre) }, resto);
  return filas?.map((fila): Opcion => [String(fila.codigo), fila.nombre]);
}

export const tiposProyecto = (): Promise<Opcion[] | undefined> =>
  leerOpciones(
    texto('CRM_SIS_LISTAS_DET.ID_Item'),
    'CRM_SIS_LISTAS_DET.texto_item',
    sentencia`FROM CRM_SIS_LISTAS_DET, CRM_SIS_LISTAS_CAB
      WHERE CRM_SIS_LISTAS_DET.ID_Lista = CRM_SIS_LISTAS_CAB.ID_Lista
        AND CRM_SIS_LISTAS_CAB.Nombre_Lista = 'Proyectos Tipos de Proyecto'`,
  );

export const areasEmpresa = (): Promise<Opcion[] | undefined> =>
  leerOpciones(
    entero('YEK_PROY_AREAS.id_area'),
    'YEK_PROY_AREAS.Nombre',
    sentencia`FROM YEK_PROY_AREAS WHERE Id_Empresa = ${usuarioYek().empresa}`,
  );

export const portafolios = (): Promise<Opcion[] | undefined> =>
  leerOpciones(
    entero('YEK_PROY_PORTAFOLIOS.ID_Portafolio'),
    'YEK_PROY_PORTAFOLIOS.Nombre',
    sentencia`FROM YEK_PROY_PORTAFOLIOS, YEK_PROY_AREAS
      WHERE YEK_PROY_PORTAFOLIOS.id_area = YEK_PROY_AREAS.id_area`,
  );
