import { entero, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { ordenarPorNombre } from '../shell/list/listado.ts';
import { sinLimite } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { nombreUsuarioYek, propios, usuarioYek, visibles } from '../shell/yek.acceso.ts';
import { leerTablaYek } from '../shell/yek.ts';
import { type Comentario, leerComentarios, nombreEn } from './registros.datos.ts';

// These pages know only the tables of a KIV3 server, whatever the second server is.
const usuarios = sentencia`CRM_SIS_USUARIOS`;
export const archivosComerciales = sentencia`CRM_ARCHIVOS_EXTERNOS`;

/** A row of the table. What stands for a missing name is no name: it's filed under none. */
export interface FilaComercial {
  id: string;
  nombre: string;
  sinNombre: string;
}

type Filas = Promise<FilaComercial[] | undefined>;

const oportunidades = sentencia`CRM_OPORTUNIDADES`;
const prospectos = sentencia`CRM_PROSPECTOS`;

/** The user's own opportunities, or the open ones that he may see. Nothing when nobody knows his company. */
function alcance(soloPropias: boolean): Sentencia | undefined {
  const { empresa } = usuarioYek();
  if (!empresa) return undefined;
  const suyas = soloPropias
    ? propios(oportunidades)
    : sentencia`CRM_OPORTUNIDADES.estatus = 1 AND ${visibles(oportunidades)}`;
  return sentencia`CRM_PROSPECTOS.id_prospecto = CRM_OPORTUNIDADES.id_prospecto AND ${suyas}
    AND CRM_OPORTUNIDADES.ID_Empresa = ${empresa}`;
}

async function leerFilas(nombre: string, sinNombre: string, resto: Sentencia): Filas {
  const columnas = { id: texto('CRM_OPORTUNIDADES.id_oportunidad'), nombre: texto(nombre) };
  const filas = await leerTablaYek(1, columnas, resto, sinLimite);
  return filas?.map((una) => ({ ...una, sinNombre }));
}

/** Opportunities under the names of their prospects. */
export function listarOportunidades(soloPropias: boolean): Filas | undefined {
  const condicion = alcance(soloPropias);
  return (
    condicion &&
    leerFilas(
      'CRM_PROSPECTOS.Nombre_Comercial',
      'Nombre oportunidad (No registrado)',
      sentencia`FROM CRM_OPORTUNIDADES, CRM_PROSPECTOS WHERE ${condicion}`,
    )
  );
}

/** Opportunities under their own names, found by these or by their ids. */
export function buscarOportunidades(buscado: string, soloPropias: boolean): Filas | undefined {
  const condicion = alcance(soloPropias);
  return (
    condicion &&
    leerFilas(
      'CRM_OPORTUNIDADES.Nombre',
      'Nombre prospecto (No registrado)',
      sentencia`FROM CRM_OPORTUNIDADES, CRM_PROSPECTOS WHERE (CRM_OPORTUNIDADES.Nombre LIKE ${contiene(buscado)}
        OR CRM_OPORTUNIDADES.id_oportunidad LIKE ${contiene(buscado)}) AND ${condicion}`,
    )
  );
}

const filaProspecto = { id: texto('id_prospecto'), nombre: texto('Nombre') };

async function leerProspectos(condicion: Sentencia): Filas {
  const resto = sentencia`FROM CRM_PROSPECTOS WHERE ${condicion} LIMIT 300`;
  const filas = await leerTablaYek(1, filaProspecto, resto, sinLimite);
  return filas?.map((una) => ({ ...una, sinNombre: 'Nombre prospecto (No registrado)' }));
}

/** Prospects that aren't customers yet: the user's own, or those that he may see. */
export async function listarProspectos(soloPropios: boolean): Filas {
  const suyos = soloPropios ? propios(prospectos) : visibles(prospectos);
  const filas = await leerProspectos(sentencia`${suyos} AND Cliente = false`);
  return filas && ordenarPorNombre(filas, ({ nombre }) => nombre);
}

/** Prospects and customers that the user may see, by their names or ids. */
export const buscarProspectos = (buscado: string): Filas =>
  leerProspectos(sentencia`(id_prospecto LIKE ${contiene(buscado)} OR Nombre LIKE ${contiene(buscado)})
    AND ${visibles(prospectos)}`);

const oportunidad = {
  prospecto: texto('CRM_OPORTUNIDADES.id_prospecto'),
  oportunidad: texto('CRM_OPORTUNIDADES.nombre'),
  nombre: texto('CRM_PROSPECTOS.Nombre_Comercial'),
  inicio: fecha('CRM_OPORTUNIDADES.fecha'),
  cierre: fecha('CRM_OPORTUNIDADES.fecha_cierre_prob'),
  vigencia: fecha('CRM_OPORTUNIDADES.fecha_vigencia'),
  origen: texto('CRM_OPORTUNIDADES.origen_oportunidad'),
  valorUS: real('CRM_OPORTUNIDADES.VALOR_US'),
  valor: real('CRM_OPORTUNIDADES.VALOR'),
  cotizacion: texto('CRM_OPORTUNIDADES.NUM_COTIZACION'),
  probabilidad: real('CRM_OPORTUNIDADES.PROBABILIDAD'),
  comentario: texto('CRM_OPORTUNIDADES.ultimo_comentario'),
  reactivacion: fecha('CRM_OPORTUNIDADES.maduracion_fecha_reactiva'),
  maduracion: texto('CRM_OPORTUNIDADES.maduracion_comentario'),
  asignado: entero('CRM_OPORTUNIDADES.user_asig'),
  supervisor: entero('CRM_OPORTUNIDADES.user_super'),
  gerente: entero('CRM_OPORTUNIDADES.User_Ger'),
  estado: texto('estado_oportunidad'),
  tipo: texto('tipo_oportunidad'),
  ciclo: texto('CRM_OPORTUNIDADES.Ciclo_Venta_Codi'),
};

export type Oportunidad = Fila<typeof oportunidad>;

export const leerOportunidad = (id: string): Promise<Oportunidad[] | undefined> =>
  leerTablaYek(
    1,
    oportunidad,
    sentencia`FROM CRM_OPORTUNIDADES, CRM_PROSPECTOS WHERE CRM_OPORTUNIDADES.id_oportunidad = ${id}
      AND CRM_PROSPECTOS.id_prospecto = CRM_OPORTUNIDADES.id_prospecto`,
    sinLimite,
  );

const persona = (id: number) => (id === 0 ? 'Ninguno' : nombreUsuarioYek(id, usuarios));

const personas = ({
  asignado,
  supervisor,
  gerente,
}: Record<'asignado' | 'supervisor' | 'gerente', number>) => ({
  asignado: persona(asignado),
  supervisor: persona(supervisor),
  gerente: persona(gerente),
});

/** The name of a code in the list of that name. Some lists are kept with the first company only. */
const enLista = (codigo: string, lista: string, resto = sentencia``) =>
  nombreEn(
    codigo,
    'CRM_SIS_LISTAS_DET.texto_item',
    sentencia`FROM CRM_SIS_LISTAS_CAB, CRM_SIS_LISTAS_DET WHERE CRM_SIS_LISTAS_DET.ID_Item = ${codigo}
      AND CRM_SIS_LISTAS_CAB.Nombre_Lista = ${lista}
      AND CRM_SIS_LISTAS_DET.ID_Lista = CRM_SIS_LISTAS_CAB.ID_Lista${resto}`,
  );

const dePrimeraEmpresa = sentencia` AND CRM_SIS_LISTAS_CAB.ID_Empresa = 1`;

/** Asks what the codes of an opportunity stand for. */
export const nombresOportunidad = (una: Oportunidad) => ({
  ...personas(una),
  estado: enLista(una.estado, 'Oportunidades Estados', dePrimeraEmpresa),
  tipo: enLista(una.tipo, 'Oportunidades Tipos', dePrimeraEmpresa),
  ciclo: enLista(una.ciclo, 'Oportunidad Ciclo de Venta'),
});

const comentario = {
  fecha: fecha('fecha'),
  asunto: texto('Asunto'),
  texto: texto('Observacion'),
  hora: entero('hora'),
};

/** The comments on an opportunity, also of authors that the server has forgotten. */
export async function comentariosOportunidad(id: string): Promise<Comentario[] | undefined> {
  const resto = sentencia`FROM CRM_Oportunidades_Comenta WHERE id_oportunidad = ${id}`;
  const filas = await leerTablaYek(1, comentario, resto, sinLimite);
  return filas?.map((uno) => ({ ...uno, nombres: '', apellidos: '' }));
}

export const comentariosProspecto = (id: string): Promise<Comentario[] | undefined> =>
  leerComentarios(
    { comentarios: sentencia`CRM_Prospectos_Observ`, clave: sentencia`id_prospecto` },
    id,
    usuarios,
  );

const prospecto = {
  nombre: texto('nombre'),
  comercial: texto('Nombre_Comercial'),
  rfc: texto('nit_cif'),
  empleados: entero('num_empleados'),
  sucursales: entero('nume_sucursales'),
  calificacion: texto('calificacion'),
  promocion: texto('codigo_promocion'),
  giro: texto('giro'),
  reserva: fecha('fecha_reserva'),
  clienteExterno: texto('CODI_CLIENTE_EXTERNO'),
  domicilio: texto('Dire_1_domicilio'),
  colonia: texto('Dire_1_colonia'),
  municipio: texto('Dire_1_municipio'),
  region: texto('Dire_1_estado'),
  referencias: texto('Dire_1_obser'),
  exterior: texto('Dire_1_num_exterior'),
  interior: texto('Dire_1_num_interior'),
  localidad: texto('Dire_1_localidad'),
  ciudad: texto('Dire_1_ciudad'),
  pais: texto('Dire_1_pais'),
  postal: texto('Dire_1_codi_postal'),
  telefono: texto('telefono_principal'),
  comentarios: texto('comentarios'),
  pagina: texto('pagina_web'),
  email: texto('email'),
  urlRegistro: texto('URL_origen'),
  urlInformacion: texto('URL_info_origen'),
  ingresos: real('ingresos_anuales'),
  asignado: entero('user_asig'),
  supervisor: entero('user_super'),
  gerente: entero('User_Ger'),
  tipo: texto('id_tipo_prospecto'),
  tipoOportunidad: texto('Tipo_Oportu_Ppal'),
  origen: texto('Origen_Candidato'),
  origenDetalle: texto('Origen_Candi_Deta'),
  sector: texto('Cod_Sector'),
  segmento: texto('Cod_Segmento'),
  tamano: texto('Tamano'),
  estado: texto('Estado_prospecto'),
};

const contacto = {
  nombres: texto('Nombres'),
  apellidos: texto('Apellidos'),
  email: texto('Email_Contacto'),
};

export type Contacto = Fila<typeof contacto>;

/** A prospect with its contacts, as far as these came. */
export type Prospecto = Fila<typeof prospecto> & { contactos: Contacto[] | undefined };

export async function leerProspecto(id: string): Promise<Prospecto[] | undefined> {
  const [filas, contactos] = await Promise.all([
    leerTablaYek(1, prospecto, sentencia`FROM CRM_PROSPECTOS WHERE id_prospecto = ${id}`, sinLimite),
    leerTablaYek(1, contacto, sentencia`FROM CRM_CONTACTOS WHERE ID_Prospecto = ${id}`),
  ]);
  return filas?.map((uno) => ({ ...uno, contactos }));
}

/** Asks what the codes of a prospect stand for. */
export const nombresProspecto = (uno: Prospecto) => {
  const relacionado = (codigo: string) =>
    nombreEn(
      codigo,
      'CRM_LISTAS_RELA_ITEMS1.nombre',
      sentencia`FROM CRM_LISTAS_RELA_CAB, CRM_LISTAS_RELA_ITEMS1 WHERE CRM_LISTAS_RELA_ITEMS1.codi_Item = ${codigo}
        AND CRM_LISTAS_RELA_CAB.ID_Lista_Rela = CRM_LISTAS_RELA_ITEMS1.ID_Lista_Rela`,
    );
  return {
    ...personas(uno),
    tipo: nombreEn(uno.tipo, 'texto_item', sentencia`FROM CRM_SIS_LISTAS_DET WHERE ID_Item = ${uno.tipo}`),
    estado: enLista(uno.estado, 'Clientes Estados'),
    origen: relacionado(uno.origen),
    sector: relacionado(uno.sector),
    segmento: nombreEn(
      uno.segmento,
      'nombre',
      sentencia`FROM CRM_LISTAS_RELA_ITEMS2 WHERE codi_Item = ${uno.segmento}`,
    ),
  };
};
