import { entero, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { sinLimite } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { nombreUsuarioYek, tablasYek, visibles } from '../shell/yek.acceso.ts';
import { leerTablaYek } from '../shell/yek.ts';
import { condicionListado, type Filtro, nombreEn, type Registro } from './registros.datos.ts';

const tabla = sentencia`CRM_PROSPECTOS`;

const fila = { id: texto('id_prospecto'), nombre: texto('Nombre'), registrado: fecha('fecha_reg') };

const leerFilas = (condicion: Sentencia): Promise<Registro[] | undefined> =>
  leerTablaYek(1, fila, sentencia`FROM CRM_PROSPECTOS WHERE ${condicion}`, sinLimite);

/** Finds prospects of any status and company, also those that are customers by now. */
export const buscarProspectos = (buscado: string): Promise<Registro[] | undefined> =>
  leerFilas(sentencia`(id_prospecto LIKE ${contiene(buscado)} OR nombre LIKE ${contiene(buscado)}
    OR Nombre_Comercial LIKE ${contiene(buscado)}) AND ${visibles(tabla)} LIMIT 300`);

export function listarProspectos(filtro: Filtro): Promise<Registro[] | undefined> | undefined {
  const condicion = condicionListado(tabla, filtro);
  return condicion && leerFilas(sentencia`${condicion} AND Cliente = false`);
}

const ficha = {
  asignado: entero('user_asig'),
  supervisor: entero('user_super'),
  gerente: entero('User_Ger'),
  nombre: texto('nombre'),
  comercial: texto('Nombre_Comercial'),
  rfc: texto('nit_cif'),
  empleados: entero('num_empleados'),
  sucursales: entero('nume_sucursales'),
  ingresos: real('ingresos_anuales'),
  tipo: texto('ID_Tipo_Prospecto'),
  estado: texto('Estado_Prospecto'),
  sector: texto('Cod_Sector'),
  segmento: texto('Cod_Segmento'),
  giro: texto('giro'),
  reserva: fecha('Fecha_Reserva'),
  clienteExterno: texto('codi_cliente_externo'),
  pagina: texto('pagina_web'),
  email: texto('email'),
  origen: texto('Origen_Candidato'),
  comentariosOrigen: texto('comentarios'),
  urlRegistro: texto('URL_origen'),
  urlInformacion: texto('URL_info_origen'),
  calificacion: texto('marke_calif_digital'),
  palabras: texto('marke_palabras_busca'),
  adwords: texto('marke_keyword_adworks'),
  telefono: texto('telefono_principal'),
  domicilio: texto('Dire_1_domicilio'),
  colonia: texto('dire_1_colonia'),
  municipio: texto('dire_1_municipio'),
  region: texto('dire_1_estado'),
  exterior: texto('dire_1_num_exterior'),
  localidad: texto('dire_1_localidad'),
  ciudad: texto('dire_1_ciudad'),
  pais: texto('dire_1_pais'),
};

export type Prospecto = Fila<typeof ficha>;

export const leerProspecto = (id: string): Promise<Prospecto[] | undefined> =>
  leerTablaYek(1, ficha, sentencia`FROM CRM_PROSPECTOS WHERE id_prospecto = ${id}`, sinLimite);

/** Asks what the codes of a prospect stand for. */
export function nombresProspecto(uno: Prospecto) {
  const { listas, sectores, segmentos } = tablasYek();
  // A status that reads as zero is none.
  const estado = Number(uno.estado) === 0 ? '' : uno.estado;
  return {
    asignado: nombreUsuarioYek(uno.asignado),
    supervisor: nombreUsuarioYek(uno.supervisor),
    gerente: nombreUsuarioYek(uno.gerente),
    tipo:
      uno.tipo &&
      nombreEn(uno.tipo, 'Texto_Item', sentencia`FROM CRM_SIS_LISTAS_DET WHERE ID_Item = ${uno.tipo}`),
    estado: nombreEn(
      estado,
      'nombre',
      sentencia`FROM CRM_Clasificaciones WHERE Grupo_Categoria = ${`PROS-${uno.tipo}`} AND codigo = ${estado}`,
    ),
    sector: nombreEn(
      uno.sector,
      `${sectores.sql}.nombre`,
      sentencia`FROM ${listas}, ${sectores}
        WHERE ${sectores}.codi_Item = ${uno.sector} AND ${listas}.ID_Lista_Rela = ${sectores}.ID_Lista_Rela`,
    ),
    segmento: nombreEn(
      uno.segmento,
      'nombre',
      sentencia`FROM ${segmentos} WHERE codi_Item = ${uno.segmento}`,
    ),
    origen: nombreEn(uno.origen, 'nombre', sentencia`FROM ${sectores} WHERE codi_Item = ${uno.origen}`),
  };
}
