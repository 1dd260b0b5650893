import { diaDe, horaDe } from '../datos/azar.ts';
import { type Externo, guardarExterno } from '../datos/crm.ts';
import { casillas } from '../datos/proyectos.ts';
import { filaDeError } from '../motor/http.ts';
import type { Area, Llamada, Servicio } from '../motor/servidor.ts';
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

type Atendida = Parameters<Servicio>[0];

const diaISO = (columna: string) =>
  `format('%s-%s-%s', substr(${columna}, 7), substr(${columna}, 4, 2), substr(${columna}, 1, 2))`;

/** Events (1) or tasks (2) that some of the users attend, of the days from one to another. */
function agenda({ valor, base, sesion }: Atendida, tipo: string, desde: string, hasta: string) {
  const pedidos = valor('v_users').split(',');
  return base
    .filas<{ unit_id: string }>(
      `SELECT rowid id, ASUNTO asun, TEXTO text, RELACION relacion, ASISTENTES unit_id, AUTOR = ? mod, REPITE v_recor,
         ${diaISO('FECHA')} || ' ' || INICIO start_date, ${diaISO('HASTA')} || ' ' || FIN end_date
       FROM SRV_Agenda WHERE TIPO = ? AND FECHA <= ? AND HASTA >= ?`,
      [sesion.usuario, tipo, hasta, desde],
    )
    .filter(({ unit_id }) => unit_id.split(',').some((uno) => pedidos.includes(uno)));
}

const sinComillas = (texto: string) => texto.replaceAll("'", '').trim();

/** Days arrive in quotes, or year first from who asks for whole months. */
function ls_events(llamada: Atendida) {
  const { valor } = llamada;
  const dia = (nombre: string, deMes: string) =>
    sinComillas(valor(nombre)) || valor(deMes).split('-').reverse().join('/');
  return agenda(llamada, valor('v_tipo') || '1', dia('v_fecha1', 'from'), dia('v_fecha2', 'to'));
}

const colores = ['#2474C7', '#23824A', '#B4540A', '#8E3FA8', '#C42D2C'];

/** Those who have a calendar, the one who asks first. */
const ls_users = ({ base, sesion }: Atendida) =>
  base
    .filas<Persona>(`${leerPersona} ORDER BY ID <> ?, ID DESC`, [sesion.usuario])
    .map(({ ID, nombres, apellidos }, n) => ({
      key: ID,
      label: `${nombres} ${apellidos}`,
      color: colores[n % colores.length] ?? '',
      check: n < 2,
    }));

/** Stores a new event, or the one that `v_id` names, which only its author may change. */
function guardarEvento({ valor, base, sesion }: Atendida, id = '') {
  const momentos = ['v_fecha1', 'v_fecha2'].map((nombre) =>
    /^(\d\d)\/(\d\d)\/(\d{4}) (\d\d:\d\d)$/.exec(valor(nombre)),
  );
  if (momentos.includes(null) || !valor('v_user')) return filaDeError('El evento no está completo');
  const valores = [
    ...momentos.flatMap((uno) => (uno ? [`${uno[2]}/${uno[1]}/${uno[3]}`, uno[4] ?? ''] : [])),
    valor('v_asun'),
    valor('v_desc'),
    valor('v_user'),
    valor('v_recor'),
  ];
  const columnas = 'FECHA, INICIO, HASTA, FIN, ASUNTO, TEXTO, ASISTENTES, REPITE';
  const tocados = id
    ? base.ejecutar(
        `UPDATE SRV_Agenda SET (${columnas}) = (?, ?, ?, ?, ?, ?, ?, ?) WHERE rowid = ? AND AUTOR = ?`,
        [...valores, Number(id), sesion.usuario],
      )
    : base.ejecutar(
        `INSERT INTO SRV_Agenda (${columnas}, TIPO, AUTOR) VALUES (?, ?, ?, ?, ?, ?, ?, ?, 1, ?)`,
        [...valores, sesion.usuario],
      );
  return tocados ? 'OK' : filaDeError('El evento no se puede cambiar');
}

/** The kinds of records that take files, by the number of their table there or on a KIV3 server. */
const destinos: Record<string, Pick<Externo, 'tabla' | 'tipo'>> = {
  24: { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: 'YEK_PROSP' },
  29: { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: 'YEK_OPOR' },
  56: { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: '56' },
  299: { tabla: 'CRM_ARCHIVOS_EXTERNOS', tipo: 'YEK_PROSP' },
  304: { tabla: 'CRM_ARCHIVOS_EXTERNOS', tipo: 'YEK_OPOR' },
};

/** Puts a file into a field of a record: the signature below a work record. */
function recibirCampo({ valor, base }: Llamada, contenido: Buffer) {
  const registro = 'SELECT 1 FROM YEK_Proy_Reg_Traba_Cab WHERE id_reg_traba = ?';
  if (valor('id_tab') !== '94' || !base.filas(registro, [Number(valor('id_reg'))]).length)
    return filaDeError('El registro no existe');
  base.insertar('SRV_Campos', [
    {
      TABLA: 94,
      REGISTRO: valor('id_reg'),
      CAMPO: valor('id_cam'),
      TEXTO: subido + contenido.toString('base64'),
    },
  ]);
  return 'OK';
}

/** Takes a file for a record. A picture has no name of its own, so that comes beside it. */
function recibirArchivo(llamada: Llamada) {
  const { valor, base, peticion } = llamada;
  const archivo = peticion.archivos.get('archivo');
  if (archivo && valor('id_cam')) return recibirCampo(llamada, archivo.contenido);
  const destino = destinos[valor('id_tab')];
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

/** The values that projects have in a group of added fields. */
const valoresDeArea = ({ valor, base }: Llamada, ids: string[]) =>
  base.filas(
    `SELECT id_reg, ${casillas.join(', ')} FROM SRV_AreaValores WHERE AREA = ? AND id_reg IN (SELECT value + 0 FROM json_each(?))`,
    [Number(valor('vArea')), JSON.stringify(ids)],
  );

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
    'w_cal/ls_tareas': (llamada) =>
      agenda(llamada, '2', sinComillas(llamada.valor('v_fecha1')), sinComillas(llamada.valor('v_fecha2'))),
    'w_cal/ls_users': ls_users,
    'w_cal/new_event': (llamada) => guardarEvento(llamada),
    'w_cal/modif_event': (llamada) => guardarEvento(llamada, llamada.valor('v_id')),
    'ws_aa/lis_a': ({ valor, base }) =>
      valor('vTab') === '56' ? base.filas('SELECT ID id, NOMBRE nom FROM SRV_Areas') : [],
    'ws_aa/lis_c': ({ valor, base }) =>
      base
        .filas<{ CAMPOS: string }>('SELECT CAMPOS FROM SRV_Areas WHERE ID = ?', [Number(valor('varea'))])
        .flatMap(({ CAMPOS }) => CAMPOS.split('|').map((nom) => ({ nom }))),
    'ws_aa/val_lis': (llamada) => valoresDeArea(llamada, llamada.valor('vLisReg').split(';').filter(Boolean)),
    'ws_aa/val_reg': (llamada) => valoresDeArea(llamada, [llamada.valor('vReg')]),
    '4DACTION/Web_GetFile_Gen': recibirArchivo,
    'PortalV2/downl': downl,
  },
};
