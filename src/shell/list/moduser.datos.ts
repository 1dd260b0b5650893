import { consultar, pedirFilas, servicioKiv } from '../peticiones.ts';
import { entero, type Sentencia, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';

/** A user in a list. Rows of other modules bring more; they need at least `c1` and the letter. */
export interface Usuario {
  /** Code. */
  c1: number;
  /** First name. */
  c2: string;
  /** Last name. */
  c3: string;
  /** Login name. */
  c4?: string;
  /** Job title, or the second line of a connected user. */
  c5: string;
  /** Access revoked. */
  c6?: string;
  /** Device code and secondary code, in the list of users with activity. */
  c7?: string;
  c8?: string;
  indice: string;
  /** Has the app; is connected. */
  cell?: boolean;
  online?: boolean;
  dispositivo?: string;
}

type SinIndice = Omit<Usuario, 'indice'>;

/** A connection: `c1` user, `c2` name, `c3` date, `c4` time, `c5` process, `c6` second line, `c7` two flag digits. */
export interface Conexion {
  c1: number;
  c2: string;
  c3: string;
  c4: string;
  c5: string;
  c6: string;
  c7: string;
}

const conectadas = (): Promise<Conexion[] | undefined> => pedirFilas<Conexion>(servicioKiv('WS_Users_Conec'));

const senales = ({ c7 }: Conexion) => ({ cell: c7[0] === '1', online: c7[1] === '1' });

export async function usuariosConectados(): Promise<SinIndice[] | undefined> {
  return (await conectadas())?.map((conexion) => ({
    ...senales(conexion),
    c1: conexion.c1,
    c2: conexion.c2.trim(),
    c3: '',
    c5: conexion.c6,
  }));
}

/** The users that a condition selects, with the signs of those who are connected. */
export async function usuarios(condicion: Sentencia): Promise<SinIndice[] | undefined> {
  const filas = await consultar<SinIndice>(
    sentencia`SELECT CODIGO_USUARIO, FIRST_NAME, LAST_NAME, USER_NAME, FUNCTION, [REVOKE ACCESS]
      FROM SIST_Usuario_Principal ${condicion} ORDER BY 1 ASC
      INTO :alGen2, :atGen3, :atGen4, :atGen5, :atGen6, :abGen1`,
  );
  const conexiones = filas && (await conectadas());
  if (!conexiones) return undefined;
  const porCodigo = new Map(conexiones.map((conexion) => [conexion.c1, conexion]));
  return filas.map((fila) => {
    const conexion = porCodigo.get(fila.c1);
    return { ...fila, c2: fila.c2.trim(), ...(conexion && senales(conexion)) };
  });
}

/** The users whose devices reported something between two days. The condition begins with WHERE. */
export async function usuariosConActividad(
  condicion: Sentencia,
  desde: string,
  hasta: string,
): Promise<SinIndice[] | undefined> {
  const filas = await consultar<SinIndice>(
    sentencia`SELECT DISTINCT SIST_Usuario_Principal.CODIGO_USUARIO, FIRST_NAME, LAST_NAME, USER_NAME, FUNCTION,
      [REVOKE ACCESS], codigo_dispositivo, codigo_secundario FROM SIST_Usuario_Principal, Movil_Actividades ${condicion}
      AND Movil_Actividades.codigo_usuario = SIST_Usuario_Principal.CODIGO_USUARIO
      AND Movil_Actividades.Fecha >= ${desde} AND Movil_Actividades.Fecha <= ${hasta} ORDER BY 1 ASC
      INTO :alGen2, :atGen3, :atGen4, :atGen5, :atGen6, :abGen1, :atGen7, :atGen8`,
  );
  return filas?.map((fila) => ({ ...fila, c2: fila.c2.trim() }));
}

/** `c1` code, `c2` login, `c3` and `c4` names, `c5` job title, `c6` department, `c7` company, `c8` access revoked. */
export interface DetalleUsuario {
  c1: number;
  c2: string;
  c3: string;
  c4: string;
  c5: string;
  c6: string;
  c7: string;
  c8: string;
}

export interface Detalle {
  /** Missing for a user of another branch or without a department. */
  usuario: DetalleUsuario | undefined;
  conexion: Conexion | undefined;
}

export async function detalleUsuario(codigo: number): Promise<Detalle | undefined> {
  const usuario = entero(codigo);
  const conexiones = usuario && (await conectadas());
  if (!conexiones) return undefined;
  const filas = await consultar<DetalleUsuario>(
    sentencia`SELECT SIST_Usuario_Principal.CODIGO_USUARIO, SIST_Usuario_Principal.USER_NAME,
      SIST_Usuario_Principal.FIRST_NAME, SIST_Usuario_Principal.LAST_NAME, SIST_Usuario_Principal.FUNCTION,
      RSRV_Departments.DEP_NAME_LANG2, SIST_Parametros_Empresa.[CORPORATION NAM], [REVOKE ACCESS]
      FROM SIST_Usuario_Principal, SIST_Parametros_Empresa, RSRV_Departments
      WHERE RSRV_Departments.DEP_CODE = SIST_Usuario_Principal.StartUpDept
      AND SIST_Usuario_Principal.CODIGO_USUARIO = ${usuario}
      AND SIST_Usuario_Principal.ORIGIN = ${sesion.leer('id_suc_kiv')}
      AND SIST_Parametros_Empresa.CORP = ${sesion.leer('id_emp_kiv')} LIMIT 1
      INTO :alGen1, :atGen2, :atGen3, :atGen4, :atGen5, :atGen6, :atGen7, :abGen8`,
  );
  return filas && { usuario: filas[0], conexion: conexiones.find(({ c1 }) => c1 === codigo) };
}
