import { entero, type Sentencia, sentencia } from '../shell/sentencia.ts';

/** What narrows a search for projects, in the order of the menu and of the statement. */
export const filtros = {
  estatus: 'Estatus',
  tipo: 'Tipo de Proyecto',
  area: 'Proyectos por Área',
  portafolio: 'Proyectos por Portafolio',
  responsable: 'Proyecto por Usuario Responsable',
  gerente: 'Proyectos por Gerente',
  supervisor: 'Proyectos por Supervisor',
} as const;

export type Filtro = keyof typeof filtros;

/** What was chosen for a filter. */
export interface Eleccion {
  codigo: string;
  nombre: string;
}

export type Elegidos = { [F in Filtro]?: Eleccion | undefined };

const deUsuario = (columna: Sentencia) => (id: Sentencia) => sentencia`${columna} = ${id}`;

const condiciones: { [F in Filtro]: (id: Sentencia, codigo: string) => Sentencia } = {
  estatus: (id, codigo) =>
    codigo === '3'
      ? sentencia`YEK_PROY_PROYECTOS.estatus <> 3`
      : sentencia`YEK_PROY_PROYECTOS.estatus = ${id}`,
  tipo: (_, codigo) => sentencia`YEK_PROY_PROYECTOS.tipo_proyecto = ${codigo}`,
  area: (id) =>
    sentencia`YEK_PROY_AREAS.id_area = ${id} AND YEK_PROY_PROYECTOS.id_area = YEK_PROY_AREAS.id_area`,
  portafolio: (id) => sentencia`YEK_PROY_PORTAFOLIOS.ID_Portafolio = ${id}
    AND YEK_PROY_PORTAFOLIOS.id_area = YEK_PROY_AREAS.id_area
    AND YEK_PROY_PROYECTOS.ID_Portafolio = YEK_PROY_PORTAFOLIOS.ID_Portafolio`,
  responsable: deUsuario(sentencia`YEK_PROY_PROYECTOS.User_Asig`),
  gerente: deUsuario(sentencia`YEK_PROY_PROYECTOS.User_Ger`),
  supervisor: deUsuario(sentencia`YEK_PROY_PROYECTOS.User_Super`),
};

/** The condition of the filters that were chosen; nothing when there are none. */
export const condicionDe = (elegidos: Elegidos): Sentencia | undefined =>
  (Object.keys(filtros) as Filtro[])
    .flatMap((filtro) => {
      const codigo = elegidos[filtro]?.codigo;
      // The server takes numbers without quotes, so one that isn't any finds nothing.
      return codigo === undefined ? [] : [condiciones[filtro](entero(codigo) ?? sentencia`-1`, codigo)];
    })
    .reduce<Sentencia | undefined>((todas, una) => (todas ? sentencia`${todas} AND ${una}` : una), undefined);

/** The tables that the condition speaks of. One that is named without need and empty would leave nothing to find. */
export const tablasDe = ({ area, portafolio }: Elegidos): Sentencia =>
  portafolio
    ? sentencia`YEK_PROY_PROYECTOS, YEK_PROY_AREAS, YEK_PROY_PORTAFOLIOS`
    : area
      ? sentencia`YEK_PROY_PROYECTOS, YEK_PROY_AREAS`
      : sentencia`YEK_PROY_PROYECTOS`;
