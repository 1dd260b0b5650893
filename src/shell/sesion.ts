import { almacen } from '../platform/almacen.ts';
import { prefijoCopias } from '../platform/copia.ts';

/**
 * What a key of the session depends on. What belongs to a user, company or branch never reaches the next one.
 * `registro`: it stands in the server's record. `ingreso`: every login brings it anew, and it ends with the session.
 * `aparato`: the device was told it, and whoever works with it next still finds it so.
 */
type Alcance = 'registro' | 'aparato' | 'ingreso' | 'servidor' | 'usuario' | 'empresa' | 'sucursal';

/** The session record: what the pages know of the running session, as texts in the key-value store. */
const claves = {
  // The server
  ip_kiv: 'registro',
  nombre_server: 'registro',
  KIV_comp: 'registro',
  token: 'registro',
  // The device, its printers and its reader
  impresora: 'aparato',
  msj_audio: 'aparato',
  servidor_impresion: 'aparato',
  impresora_prueba: 'aparato',
  speed_print: 'aparato',
  printML_config: 'aparato',
  printCG_config: 'aparato',
  modo_scan: 'aparato',
  modo_scanCG: 'aparato',
  // What the user chose on this server
  fabricante: 'servidor',
  recordarme: 'servidor',
  modcli_render: 'servidor',
  modinv_render: 'servidor',
  activos_render: 'servidor',
  modyek_oport: 'servidor',
  modopor_render: 'servidor',
  modcyekprosp: 'servidor',
  modpros_render: 'servidor',
  modproy_render: 'servidor',
  id_area_regis: 'servidor',
  // An order stays delivered, whoever works with the device next and for which branch.
  estados_ruta: 'servidor',
  // The login
  sesion_kiv: 'ingreso',
  sesion_yek1: 'ingreso',
  sesion_yek2: 'ingreso',
  red_local: 'ingreso',
  paneles_avisados: 'ingreso',
  // Rights and parameters
  lista_accesos: 'ingreso',
  clnt_mostrar: 'ingreso',
  accesos_descar_file: 'ingreso',
  user_Gps: 'ingreso',
  Modf_prom_User: 'ingreso',
  CRM0: 'ingreso',
  CRM1: 'ingreso',
  geo_ped: 'ingreso',
  ocultar_menus: 'ingreso',
  ocultar_existencias: 'ingreso',
  // The user
  user_kiv: 'usuario',
  id_kiv: 'usuario',
  nombres_kiv: 'usuario',
  foto_kiv: 'usuario',
  funcion_kiv: 'usuario',
  pedidos_vendedor: 'usuario',
  pedidos_fechas: 'usuario',
  ControlesAnulacion: 'usuario',
  nombre_moneda1: 'usuario',
  QS_MON: 'usuario',
  RegDiag: 'usuario',
  reg_navegacion: 'usuario',
  emps_kiv: 'usuario',
  msj_sin_leer: 'usuario',
  msj_por_traer: 'usuario',
  msj_por_enviar: 'usuario',
  msj_gps: 'usuario',
  alerted: 'usuario',
  modalNotif: 'usuario',
  acceso: 'usuario',
  fecha_sem_1: 'usuario',
  // Second server
  YEK_interno: 'usuario',
  yek1: 'usuario',
  ip_yek1: 'usuario',
  id_user_yek1: 'usuario',
  nombres_yek1: 'usuario',
  id_emp_yek1: 'usuario',
  yek2: 'usuario',
  ip_yek2: 'usuario',
  id_user_yek2: 'usuario',
  registros_todos: 'usuario',
  lista_emp_suc_yek: 'usuario',
  // Company and branch
  id_emp_kiv: 'empresa',
  name_emp_kiv: 'empresa',
  lista_suc_kiv: 'empresa',
  lista_suc_kiv_2: 'empresa',
  foto_emp_kiv: 'empresa',
  kiv_zonas: 'empresa',
  logo_zpl: 'empresa',
  empresa_GS1: 'empresa',
  prod: 'empresa',
  id_suc_kiv: 'sucursal',
  name_suc_kiv: 'sucursal',
  QS_CLI: 'sucursal',
  QS_BOG: 'sucursal',
  QS_LISTP: 'sucursal',
} as const satisfies Record<string, Alcance>;

export type ClaveSesion = keyof typeof claves;

/** Keys of the device itself: they outlive every session and never enter a server record. */
const clavesDispositivo = [
  'servidores',
  'server',
  'serial',
  'server_fast',
  'app',
  'app_Slice',
  'uuid',
  'version_app',
] as const;

type Clave = ClaveSesion | (typeof clavesDispositivo)[number];

/** Keys of the session with their texts. */
export type ValoresSesion = { [clave in ClaveSesion]?: string | undefined };

export const sesion = {
  /** The key's text, empty when it was never written. */
  leer: (clave: Clave): string => almacen.leer(clave) ?? '',
  tiene: (clave: Clave): boolean => almacen.leer(clave) !== null,
  escribir: (clave: Clave, texto: string): boolean => almacen.escribir(clave, texto),
  /** Writes all that have a text. False when the device has no room for them. */
  escribirTodo: (valores: ValoresSesion): boolean =>
    Object.entries(valores)
      .map(([clave, texto]) => texto === undefined || almacen.escribir(clave, texto))
      .every(Boolean),
  borrar: (clave: Clave): void => almacen.borrar(clave),
};

/** What the device was told. */
export const ajustesAparato = (Object.keys(claves) as ClaveSesion[]).filter(
  (clave) => claves[clave] === 'aparato',
);

const esDeDispositivo = (clave: string) =>
  ([...clavesDispositivo, ...ajustesAparato] as string[]).includes(clave) || clave.startsWith(prefijoCopias);

/**
 * Too large to be copied into every server record: a few records with pictures would fill the store. Each login
 * loads them again or takes them from the local configuration database.
 */
const grandes = ['kiv_zonas', 'foto_kiv', 'foto_emp_kiv', 'logo_zpl'];

/** What the next session on a server may begin with: neither its tokens nor its rights are among it. */
const recordables = (Object.keys(claves) as ClaveSesion[]).filter(
  (clave) => !['registro', 'ingreso'].includes(claves[clave]) && !grandes.includes(clave),
);

/** Takes from a source of texts what a server record keeps of a session. */
export function recordable(leer: (clave: ClaveSesion) => unknown): ValoresSesion {
  const textos = recordables.map((clave) => [clave, leer(clave)]);
  return Object.fromEntries(textos.filter(([, texto]) => typeof texto === 'string'));
}

/** Whether a session runs. The login writes its rights last, so one that isn't finished is none. */
export const haySesion = (): boolean => sesion.tiene('sesion_kiv') && sesion.tiene('lista_accesos');

/** Ends the session. The keys of the device itself stay, and those named here. */
export function borrarSesion(excepto: ClaveSesion[] = []): void {
  for (const clave of almacen.claves())
    if (!esDeDispositivo(clave) && !excepto.includes(clave as ClaveSesion)) almacen.borrar(clave);
}

const dependientes = {
  ingreso: ['ingreso'],
  usuario: ['usuario', 'empresa', 'sucursal'],
  empresa: ['empresa', 'sucursal'],
  sucursal: ['sucursal'],
};

/**
 * Drops what depends on a login, user, company or branch that is over, and what depends on it in turn: another
 * company has other branches.
 */
export function olvidar(de: keyof typeof dependientes): void {
  for (const [clave, alcance] of Object.entries(claves))
    if (dependientes[de].includes(alcance)) almacen.borrar(clave);
}
