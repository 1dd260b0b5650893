/*
 * Serves support tickets: it searches and opens them and handles their history, comments and
 * documents. A ticket lies in two tables, CRM_CASOS and SRV_Casos, and `grabar_caso` has to write
 * both, since the search shows only tickets found in each. The choices of `opcionesCaso` go out as
 * parallel texts and come back as places, so both directions rely on the same order. A comment is
 * stored as a row of the history, where `get_tl` and `lista_comen` read it.
 */
import { dia, diaDe, horaDe } from '../datos/azar.ts';
import { opcionesCaso } from '../datos/casos.ts';
import type { Base, Registro } from '../motor/base.ts';
import { filaDeError } from '../motor/http.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';
import { archivoDe } from './documentos.ts';

type ConSesion = Llamada & { sesion: Sesion };

/**
 * A null becomes an empty text, not the word 'null'.
 */
const textos = (fila: Registro) =>
  Object.fromEntries(Object.entries(fila).map(([nombre, valor]) => [nombre, String(valor ?? '')]));

/** The tickets that a list or a search asks for, every value as a text. */
function lista_casos2({ valor, base }: Llamada) {
  const buscado = valor('vBus_Val');
  const estatus = { _CASOS_ABIERTOS: 1, _CASOS_CERRADOS: 2, Abiertos: 1, Cerrados: 2 };
  // `busq_movil` wins over `v_busq` when it is filled. A name that is not in the table, such as
  // '_BUSQ_AVAN1', gives 0, which lets tickets of any status through.
  const cual = estatus[(valor('busq_movil') || valor('v_busq')) as keyof typeof estatus] ?? 0;
  // The first placeholder of each condition turns it off when its search was not asked for: AVAN1
  // wants the exact id, AVAN2 a text within id, subject, description or company. An empty or zero
  // `v_opc` becomes -1, which SQLite takes as no limit. Two days and 6 hours open give 2.25 in
  // `c_diasa`.
  return base
    .filas(
      `SELECT ID_CASO c_id, Prioridad_Gerencia c_prioe, round(Dias_Abierto + HORAS / 24.0, 4) c_diasa,
         iif(CRM_CASOS.Estatus = 1, 'Si', 'No') c_abi, CRM_PROSPECTOS.Nombre c_emp_nom, CRM_PROSPECTOS.Nombre c_emp,
         'Matriz' c_sucur, CRM_CONTACTOS.Nombres || ' ' || CRM_CONTACTOS.Apellidos c_usua, REQ_ASUNTO c_asu,
         CODI_ESTADO c_est, PRODUCTO c_prod, MODULO c_mod, VERSION c_ver, Fecha_Solicitud c_fec, TIPO c_tipo,
         DESCRIPCION c_desc, PATRON c_patr, PASOS c_paso, SO c_so, COMPILACION c_comp, GERENTE c_userg
       FROM CRM_CASOS JOIN SRV_Casos ON CASO = ID_CASO LEFT JOIN CRM_CONTACTOS USING (ID_CONTACTO)
         LEFT JOIN CRM_PROSPECTOS ON CRM_PROSPECTOS.ID_Prospecto = CRM_CASOS.ID_Prospecto
       WHERE (? = 0 OR CRM_CASOS.Estatus = ?) AND (? <> '_BUSQ_AVAN1' OR ID_CASO = ?)
         AND (? <> '_BUSQ_AVAN2' OR ID_CASO || ' ' || REQ_ASUNTO || ' ' || DESCRIPCION || ' ' || CRM_PROSPECTOS.Nombre LIKE ?)
       ORDER BY ID_CASO DESC LIMIT ?`,
      [
        cual,
        cual,
        valor('v_busq'),
        Number(buscado),
        valor('v_busq'),
        `%${buscado}%`,
        Number(valor('v_opc')) || -1,
      ],
    )
    .map(textos);
}

/** A list as two texts, names and ids, paired by their place. */
const comoTextos = (clave: string, items: Record<string, string>) => ({
  [`${clave}_nom`]: Object.values(items).join(','),
  [`${clave}_id`]: Object.keys(items).join(','),
});

const { productos, patrones, tipos, prioridades, areas } = opcionesCaso;

const listas_nuevo_caso = () => [
  {
    c_lis_pro_nom: productos.map(({ nombre }) => nombre).join(','),
    c_lis_pro_id: productos.map(({ id }) => id).join(','),
    ...comoTextos('c_lis_patr', patrones),
    ...comoTextos('c_lis_tipo', tipos),
    ...comoTextos('c_lis_prio', prioridades),
  },
];

function listas_modu_ver({ valor }: Llamada) {
  // The product is named by its id here, but by its place in `grabar_caso`.
  const producto = productos.find(({ id }) => id === valor('v_prod_id'));
  if (!producto) return filaDeError('No existe el producto');
  return [{ ...comoTextos('c_lis_mod', producto.modulos), ...comoTextos('c_lis_ver', producto.versiones) }];
}

/** Opens a ticket. What was chosen comes as its place in the list, the first being 1. */
function grabar_caso({ valor, base, sesion }: ConSesion) {
  // '2' takes the second value. An empty text becomes 0 and so index -1, which gives undefined and
  // is caught by the check below.
  const elegido = (nombre: string, items: Record<string, string>) =>
    Object.values(items)[Number(valor(nombre)) - 1];
  const producto = productos[Number(valor('nc_prod')) - 1];
  const nuevo = {
    PRODUCTO: producto?.nombre,
    MODULO: elegido('nc_modu', producto?.modulos ?? {}),
    VERSION: elegido('nc_ver', producto?.versiones ?? {}),
    TIPO: elegido('nc_tipo', tipos),
    PATRON: elegido('nc_patron', patrones),
  };
  const prioridad = elegido('nc_prio', prioridades);
  // `nuevo` holds only columns of SRV_Casos, as it is spread into that row; the priority belongs
  // to CRM_CASOS and is checked apart. The check stands before both inserts, so a refused ticket
  // leaves no half behind.
  if (!prioridad || Object.values(nuevo).includes(undefined)) return filaDeError('Faltan datos del caso');
  // On an empty table `max` still gives one row, with null, and the first ticket gets id 1.
  const [ultimo] = base.filas<{ id: number }>('SELECT max(ID_CASO) id FROM CRM_CASOS');
  const ID_CASO = (ultimo?.id ?? 0) + 1;
  base.insertar('CRM_CASOS', [
    {
      ID_CASO,
      REQ_ASUNTO: valor('nc_asunto'),
      CODI_ESTADO: 'Abierto',
      Estatus: 1,
      USER_ASIG: sesion.usuario,
      ID_CONTACTO: 1,
      ID_Prospecto: '1',
      Fecha_Solicitud: dia(0),
      Prioridad_Gerencia: valor('nc_prio'),
    },
  ]);
  // CASO repeats the new id, which is what joins the two rows. The cast holds because undefined
  // values were refused above.
  base.insertar('SRV_Casos', [
    {
      ...(nuevo as Record<string, string>),
      CASO: ID_CASO,
      GERENTE: sesion.usuario,
      DESCRIPCION: valor('nc_descri'),
      PASOS: valor('nc_pasos'),
      SO: valor('nc_so'),
      COMPILACION: valor('nc_rele'),
    },
  ]);
  return [{ c_id: String(ID_CASO) }];
}

/** The kinds of the history that each code asks for. */
const codigos: Record<string, string> = {
  ArPu: 'arc1',
  ArPr: 'arc0',
  CoPu: 'com1',
  CoPr: 'com0',
  Corr: 'corr',
  CaUs: 'user',
};

function get_tl({ valor, base }: Llamada) {
  // 'ArPu-CoPr' becomes 'arc1' and 'com0'. An unknown code becomes undefined, which equals no kind
  // of row.
  const pedidos = valor('pref')
    .split('-')
    .map((codigo) => codigos[codigo]);
  // The first SELECT names the columns for the whole union. Documents have no mark of their own
  // for public, so odd ids count as 1 and even ones as 0. The filter adds that mark to 'arc' and
  // 'com' before it compares, and lets the subject and the description through whatever was asked.
  return base
    .filas<{ tip: string; pub: number }>(
      `SELECT 'asun' tip, 1 stip, 1 pub, Fecha_Solicitud fec, 'Portal' unom, REQ_ASUNTO des, '' ref FROM CRM_CASOS
         WHERE ID_CASO = ?1
       UNION ALL SELECT 'desc', 1, 1, '', 'Portal', DESCRIPCION, '' FROM SRV_Casos WHERE CASO = ?1
       UNION ALL SELECT TIPO, SUBTIPO, PUBLICO, FECHA, USUARIO, TEXTO, '' FROM SRV_Casos_Historia WHERE CASO = ?1
       UNION ALL SELECT 'arc', 1, ID % 2, FECHA, 'Portal', NOMBRE, ID + 9000 FROM SRV_Casos_Documentos
         WHERE CASO = ?1`,
      [Number(valor('tck'))],
    )
    .filter(
      ({ tip, pub }) =>
        pedidos.includes(['arc', 'com'].includes(tip) ? tip + pub : tip) || ['asun', 'desc'].includes(tip),
    );
}

const lista_comen = ({ valor, base }: Llamada) =>
  base.filas(
    `SELECT TEXTO cc_com, USUARIO cc_usua, FECHA cc_fec_hor FROM SRV_Casos_Historia WHERE CASO = ? AND TIPO = 'com'`,
    [Number(valor('v_caso'))],
  );

/**
 * Gives an empty text for a user that does not exist.
 */
const nombreDe = (base: Base, usuario: number) =>
  base.filas<{ nombre: string }>(
    `SELECT nombres || ' ' || apellidos nombre FROM YEK_SIS_USUARIOS WHERE ID_USUARIO = ?`,
    [usuario],
  )[0]?.nombre ?? '';

function grabar_comentario({ valor, base, sesion }: ConSesion) {
  // Taken once, so that day and hour belong to the same moment even around midnight.
  const ahora = new Date();
  // With PUBLICO 0 the comment appears in `get_tl` under the code CoPr. The user's name is stored
  // as text, so a later change of name does not reach it.
  base.insertar('SRV_Casos_Historia', [
    {
      CASO: Number(valor('nc_caso')),
      TIPO: 'com',
      SUBTIPO: 1,
      PUBLICO: 0,
      FECHA: `${diaDe(ahora)} ${horaDe(ahora)}`,
      USUARIO: nombreDe(base, sesion.usuario),
      TEXTO: valor('nc_com'),
    },
  ]);
  return 'OK';
}

interface Documento {
  ID: number;
  NOMBRE: string;
  COMENTARIO: string;
  FECHA: string;
  TEXTO: string;
}

/**
 * The size is measured on what `archivoDe` returns, the same that `gf` sends.
 */
const lista_docum = ({ valor, base }: Llamada) =>
  base
    .filas<Documento>('SELECT * FROM SRV_Casos_Documentos WHERE CASO = ?', [Number(valor('v_caso'))])
    .map((uno) => ({
      cd_id: String(uno.ID),
      cd_doc: uno.NOMBRE,
      cd_tam: `${archivoDe(uno).length} bytes`,
      cd_obs: uno.COMENTARIO,
      cd_fec_hor: uno.FECHA,
    }));

function gf({ valor, base, peticion }: Llamada) {
  const [uno] = base.filas<Documento>('SELECT * FROM SRV_Casos_Documentos WHERE ID = ?', [
    Number(valor('id')),
  ]);
  // The file name at the end of the path has to agree with the stored one: 'gf/nota%201.txt' is
  // compared as 'nota 1.txt'. A wrong name and an unknown id both give undefined.
  return uno?.NOMBRE === decodeURIComponent(peticion.servicio.replace(/.*\//, ''))
    ? archivoDe(uno)
    : undefined;
}

/** What the managing user can change of a ticket, and what he can choose from. */
function edicion_ger({ valor, base }: Llamada) {
  const [caso] = base.filas<{ prioridad: string; enfoque: string; area: string; usuario: number }>(
    `SELECT Prioridad_Gerencia prioridad, Enfoque enfoque, Req_Area_Solucion area, USER_ASIG usuario FROM CRM_CASOS
     WHERE ID_CASO = ?`,
    [Number(valor('v_id_caso'))],
  );
  if (!caso) return undefined;
  // Read once for both `c19` and `c20`, whose ids and names are paired by their place.
  const personas = base.filas<{ id: number; nombre: string }>(
    `SELECT ID_USUARIO id, nombres || ' ' || apellidos nombre FROM YEK_SIS_USUARIOS`,
  );
  return {
    c15: caso.prioridad,
    c16: caso.enfoque === 'true' ? '1' : '0',
    c17: nombreDe(base, caso.usuario),
    c19: personas.map(({ id }) => id).join(','),
    c20: personas.map(({ nombre }) => nombre).join(','),
    c21: Object.keys(prioridades).join(','),
    c22: Object.values(prioridades).join(','),
    c23: areas.join(','),
    c24: caso.area,
  };
}

/** The support tickets of the second server's portal. Two of its services ask for no session. */
export const casos: Area = {
  abiertos: { 'ws_tck_tl/get_tl': get_tl, 'portalV2/edicion_ger': edicion_ger },
  servicios: {
    'portalv2/lista_casos2': lista_casos2,
    'portalv2/listas_nuevo_caso': listas_nuevo_caso,
    'portalv2/listas_modu_ver': listas_modu_ver,
    'portalv2/grabar_caso': grabar_caso,
    'portalv2/lista_comen': lista_comen,
    'portalv2/grabar_comentario': grabar_comentario,
    'portalv2/lista_docum': lista_docum,
    'PortalV2/gf': gf,
  },
};
