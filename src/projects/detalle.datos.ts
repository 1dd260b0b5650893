import { entero, type Fila, fecha, texto } from '../shell/filas.ts';
import { entero as numero, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { nombreUsuarioYek } from '../shell/yek.acceso.ts';
import { leerTablaYek } from '../shell/yek.ts';
import { usuariosYek } from './proyectos.datos.ts';

const columnas = {
  id: entero('id_proyecto'),
  responsable: entero('User_Asig'),
  supervisor: entero('User_Super'),
  gerente: entero('User_Ger'),
  nombre: texto('nombre'),
  descripcion: texto('descripcion'),
  cliente: texto('id_cliente'),
  estado: texto('Codigo_Estado'),
  tipo: texto('Tipo_Proyecto'),
  area: entero('id_area'),
  portafolio: entero('ID_Portafolio'),
  prioridad: entero('Prioridad'),
  contrato: texto('num_contrato'),
  factura: texto('num_factura'),
  fechaFactura: fecha('fecha_factura'),
  inicioPlan: fecha('fecha_inicio_plan'),
  horaInicioPlan: entero('hora_inicio_plan'),
  finPlan: fecha('fecha_fin_plan'),
  horaFinPlan: entero('hora_fin_plan'),
  inicioReal: fecha('fecha_inicio_real'),
  horaInicioReal: entero('hora_inicio_real'),
  finReal: fecha('fecha_fin_real'),
  horaFinReal: entero('hora_fin_real'),
  medida: entero('Tipo_Medida'),
  planificado: entero('tiempo_planificado'),
  consumido: entero('tiempo_consumido'),
  porcentajeTiempo: entero('porcen_tiempo'),
  porcentajeDesarrollo: entero('porcen_desarrollo'),
  asignado: entero('tiem_asig_proye'),
  prepago: entero('tiem_asig_consu_prepa'),
  medidaAsignado: entero('Tiem_Asig_Tipo_Medida'),
  conCargo: entero('tiem_asig_consu_cargo'),
};

export type Ficha = Fila<typeof columnas>;

/** Ids come from the server as numbers, and go back to it without quotes. */
const comoId = (id: number): Sentencia => numero(id) ?? sentencia`-1`;

export const leerFicha = (id: number): Promise<Ficha[] | undefined> =>
  leerTablaYek(1, columnas, sentencia`FROM YEK_PROY_PROYECTOS WHERE id_proyecto = ${comoId(id)}`);

/** What a code stands for; empty when the server doesn't know it. */
async function leerNombre(columna: string, resto: Sentencia): Promise<string | undefined> {
  const filas = await leerTablaYek(1, { nombre: texto(columna) }, resto);
  return filas && (filas[0]?.nombre ?? '');
}

const deLista = (lista: string, codigo: string) =>
  leerNombre(
    'CRM_SIS_LISTAS_DET.texto_item',
    sentencia`FROM CRM_SIS_LISTAS_DET, CRM_SIS_LISTAS_CAB
      WHERE CRM_SIS_LISTAS_DET.ID_Lista = CRM_SIS_LISTAS_CAB.ID_Lista
        AND CRM_SIS_LISTAS_DET.ID_Item = ${codigo} AND CRM_SIS_LISTAS_CAB.Nombre_Lista = ${lista}`,
  );

/** Asks what the codes of a project stand for. One that isn't set stands for nothing, one that can't be read for nobody knows what. */
export function nombresFicha(una: Ficha): Record<string, Promise<string | undefined> | string> {
  const de = <C extends string | number>(codigo: C, pedir: (codigo: C) => Promise<string | undefined>) =>
    Number.isNaN(codigo) ? '' : codigo ? pedir(codigo) : 'Ninguno';
  const usuario = (id: number) => nombreUsuarioYek(id, usuariosYek);
  return {
    portafolio: de(una.portafolio, (id) =>
      leerNombre('Nombre', sentencia`FROM YEK_PROY_PORTAFOLIOS WHERE ID_Portafolio = ${comoId(id)}`),
    ),
    area: de(una.area, (id) =>
      leerNombre('Nombre', sentencia`FROM YEK_PROY_AREAS WHERE ID_Area = ${comoId(id)}`),
    ),
    tipo: de(una.tipo, (codigo) => deLista('Proyectos Tipos de Proyecto', codigo)),
    estado: de(una.estado, (codigo) => deLista('Proyectos Estados', codigo)),
    responsable: de(una.responsable, usuario),
    supervisor: de(una.supervisor, usuario),
    gerente: de(una.gerente, usuario),
  };
}

const columnasActividad = {
  id: entero('id_proy_actividad'),
  nombre: texto('nombre'),
  inicio: fecha('fecha_inicio_plan'),
  padre: entero('nume_padre'),
  horas: entero('tiempo_planificado'),
  avance: entero('porcen_desarrollo'),
};

export type Actividad = Fila<typeof columnasActividad>;

export const leerActividades = (id: number): Promise<Actividad[] | undefined> =>
  leerTablaYek(
    1,
    columnasActividad,
    sentencia`FROM YEK_PROY_ACTIVIDADES WHERE id_proyecto = ${comoId(id)} ORDER BY nume_orden`,
  );

const columnasTrabajo = {
  id: entero('id_reg_traba'),
  fecha: fecha('fecha'),
  actividades: texto('actividades'),
  consultor: texto('nombre_consultor'),
};

/** Work that was done for the customer on one day. */
export type Trabajo = Fila<typeof columnasTrabajo>;

export const leerTrabajos = (id: number): Promise<Trabajo[] | undefined> =>
  leerTablaYek(
    1,
    columnasTrabajo,
    sentencia`FROM [YEK_Proy_Reg_Traba_Cab] WHERE id_proyecto = ${comoId(id)}`,
  );
