import { entero, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { sinLimite } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { nombreUsuarioYek, tablasYek, visibles } from '../shell/yek.acceso.ts';
import { leerTablaYek } from '../shell/yek.ts';
import { condicionListado, type Filtro, type Registro } from './registros.datos.ts';

const tabla = sentencia`CRM_OPORTUNIDADES`;

const fila = {
  id: texto('CRM_OPORTUNIDADES.id_oportunidad'),
  nombre: texto('CRM_PROSPECTOS.Nombre'),
  registrado: fecha('CRM_OPORTUNIDADES.fecha_reg'),
};

const leerFilas = (condicion: Sentencia): Promise<Registro[] | undefined> =>
  leerTablaYek(
    1,
    fila,
    sentencia`FROM CRM_OPORTUNIDADES, CRM_PROSPECTOS
      WHERE CRM_OPORTUNIDADES.id_prospecto = CRM_PROSPECTOS.id_prospecto AND ${condicion}`,
    sinLimite,
  );

/** Finds opportunities of any status and company, by their id or name. */
export const buscarOportunidades = (buscado: string): Promise<Registro[] | undefined> =>
  leerFilas(sentencia`(CRM_OPORTUNIDADES.id_oportunidad LIKE ${contiene(buscado)}
    OR CRM_OPORTUNIDADES.nombre LIKE ${contiene(buscado)}) AND ${visibles(tabla)}`);

export function listarOportunidades(filtro: Filtro): Promise<Registro[] | undefined> | undefined {
  const condicion = condicionListado(tabla, filtro);
  return condicion && leerFilas(condicion);
}

const ficha = {
  id: texto('id_oportunidad'),
  prospecto: texto('id_prospecto'),
  asignado: entero('User_Asig'),
  supervisor: entero('user_super'),
  gerente: entero('User_Ger'),
  nombre: texto('nombre'),
  inicio: fecha('fecha'),
  cierre: fecha('fecha_cierre_prob'),
  vigencia: fecha('fecha_vigencia'),
  origen: texto('origen_oportunidad'),
  cotizacion: entero('NUM_COTIZACION'),
  tipo: texto('Tipo_Oportunidad'),
  ciclo: texto('Ciclo_Venta_Codi'),
  estado: texto('Estado_Oportunidad'),
  probabilidad: real('Probabilidad'),
  reactivacion: fecha('Maduracion_Fecha_Reactiva'),
  maduracion: texto('maduracion_comentario'),
  valorUS: real('valor_mon1'),
  valorMN: real('valor_mon2'),
  proporcionalUS: real('valor_proporcional1'),
  proporcionalMN: real('valor_proporcional2'),
};

export type Oportunidad = Fila<typeof ficha>;

export const leerOportunidad = (id: string): Promise<Oportunidad[] | undefined> =>
  leerTablaYek(1, ficha, sentencia`FROM CRM_OPORTUNIDADES WHERE id_oportunidad = ${id}`, sinLimite);

/** The name of the stage that a sale is in; each type of opportunity has its own. */
async function nombreCiclo({ tipo, ciclo }: Oportunidad): Promise<string | undefined> {
  if (!tipo) return '';
  const filas = await leerTablaYek(
    1,
    { nombre: texto('nombre') },
    sentencia`FROM ${tablasYek().clasificaciones} WHERE Grupo_Categoria = ${`OPOR-${tipo}`} AND Codigo = ${ciclo}`,
    sinLimite,
  );
  return filas && (filas[0]?.nombre ?? '');
}

/** Asks what the codes of an opportunity stand for. */
export const nombresOportunidad = (una: Oportunidad) => ({
  asignado: nombreUsuarioYek(una.asignado),
  supervisor: nombreUsuarioYek(una.supervisor),
  gerente: nombreUsuarioYek(una.gerente),
  ciclo: nombreCiclo(una),
});
