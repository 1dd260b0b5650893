import { diaDe, horaDe } from '../datos/azar.ts';
import { type Externo, guardarExterno } from '../datos/crm.ts';
import { filaDeError } from '../motor/http.ts';
import type { Area, Llamada } from '../motor/servidor.ts';
import { archivoDe, subido } from './documentos.ts';

interface Persona {
  ID: number;
  nombres: string;
  apellidos: string;
  EMPRESAS: string;
}

const leerPersona = 'SELECT * FROM SRV_Yek JOIN YEK_SIS_USUARIOS ON ID = ID_USUARIO';

function ingresar({ valor, base, abrirSesion }: Llamada) {
  const [persona] = base.filas<Persona>(`${leerPersona} WHERE SRV_Yek.LOGIN = ? AND CLAVE = ?`, [
    valor('v_user'),
    valor('v_pass'),
  ]);
  if (!persona) return [{ id: 'Error', desc: 'Usuario o clave incorrectos' }];
  const [empresa = ''] = persona.EMPRESAS.split(',');
  const id = abrirSesion({ usuario: persona.ID, empresa, sucursal: '' });
  return [
    { id, desc: `${persona.nombres} ${persona.apellidos}` },
    { id: String(persona.ID), desc: 'usuario' },
    { id: 'empresa', desc: empresa },
  ];
}

/** Events or tasks of some users between two days, which arrive in quotes. */
function ls_events({ valor, base, sesion }: Llamada & { sesion: { usuario: number } }) {
  const sinComillas = (nombre: string) => valor(nombre).replaceAll("'", '').trim();
  return base.filas(
    `SELECT rowid id, ASUNTO asun, TEXTO text, RELACION relacion, USUARIO unit_id, USUARIO = ? mod, 0 v_recor,
       format('%s-%s-%s %s', substr(FECHA, 7), substr(FECHA, 4, 2), substr(FECHA, 1, 2), INICIO) start_date,
       format('%s-%s-%s %s', substr(FECHA, 7), substr(FECHA, 4, 2), substr(FECHA, 1, 2), FIN) end_date
     FROM SRV_Agenda WHERE instr(',' || ? || ',', ',' || USUARIO || ',') AND TIPO = ? AND FECHA BETWEEN ? AND ?`,
    [sesion.usuario, valor('v_users'), valor('v_tipo'), sinComillas('v_fecha1'), sinComillas('v_fecha2')],
  );
}

/** The kinds of records that take files, by the number of their table there or on a KIV3 server. */
const destinos: Record<string, Pick<Externo, 'tabla' | 'tipo'>> = {
  24: { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: 'YEK_PROSP' },
  29: { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: 'YEK_OPOR' },
  56: { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: '56' },
  299: { tabla: 'CRM_ARCHIVOS_EXTERNOS', tipo: 'YEK_PROSP' },
  304: { tabla: 'CRM_ARCHIVOS_EXTERNOS', tipo: 'YEK_OPOR' },
};

/** Takes a file for a record. A picture has no name of its own, so that comes beside it. */
function recibirArchivo({ valor, base, peticion }: Llamada) {
  const destino = destinos[valor('id_tab')];
  const archivo = peticion.archivos.get('archivo');
  if (!destino || !archivo || !valor('id_reg')) return filaDeError('El archivo no llegó completo');
  const ahora = new Date();
  const externo = {
    ...destino,
    registro: valor('id_reg'),
    nombre: valor('filename') || archivo.nombre,
    comentario: valor('obs'),
    texto: subido + archivo.contenido.toString('base64'),
  };
  guardarExterno(base, externo, diaDe(ahora), horaDe(ahora));
  return 'OK';
}

/** The file itself, asked for under its name, of the record that it belongs to. */
function downl({ valor, base, peticion }: Llamada) {
  const [archivo] = base.filas<{ NOMBRE: string; TEXTO: string }>(
    `SELECT NOMBRE, TEXTO FROM SRV_Externos WHERE ID = ? AND EXISTS (
       SELECT 1 FROM (SELECT * FROM CRM_ARCHIVOS_EXTERNOS UNION ALL SELECT * FROM YEK_ARCHIVOS_EXTERNOS)
       WHERE id_archi_exter = ID AND id_regis = ? AND ID_tabla = ?)`,
    [Number(valor('ae')), valor('id'), valor('tab')],
  );
  const nombre = decodeURIComponent(peticion.servicio.replace(/.*\//, ''));
  return archivo?.NOMBRE === nombre ? archivoDe(archivo) : undefined;
}

/** What a second server answers; the KIV3 server answers it too and then works as its own second server. */
export const yek: Area = {
  abiertos: { 'portalv2/login': ingresar },
  servicios: {
    'portalv2/fn_User_Supervisa': ({ valor, base }) =>
      base.filas('SELECT SUPERVISA c1 FROM SRV_Yek WHERE ID = ?', [valor('v_user')]),
    'portalv2/lista_emp': ({ base, sesion }) => {
      const [persona] = base.filas<Persona>(`${leerPersona} WHERE ID = ?`, [sesion.usuario]);
      const empresas = persona?.EMPRESAS.split(',') ?? [];
      return [{ emp: empresas.join(','), suc: empresas.map((una) => `${una}001`).join(',') }];
    },
    'w_cal/ls_events': ls_events,
    '4DACTION/Web_GetFile_Gen': recibirArchivo,
    'PortalV2/downl': downl,
  },
};
