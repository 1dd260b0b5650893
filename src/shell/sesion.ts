import { almacen } from '../platform/almacen.ts';

/**
 * The session record: what the pages know of the running session, as texts in the key-value store. Each key
 * says what it depends on, so that another user, company or branch never works with the values of the last.
 */
const claves = {
  // Server and login
  ip_kiv: 'servidor',
  nombre_server: 'servidor',
  KIV_comp: 'servidor',
  fabricante: 'servidor',
  token: 'servidor',
  impresora: 'servidor',
  alerted: 'servidor',
  sesion_kiv: 'servidor',
  recordarme: 'servidor',
  modcli_render: 'servidor',
  red_local: 'servidor',
  modinv_render: 'servidor',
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
  msj_gps: 'usuario',
  modalNotif: 'usuario',
  // Rights and parameters
  lista_accesos: 'usuario',
  clnt_mostrar: 'usuario',
  accesos_descar_file: 'usuario',
  user_Gps: 'usuario',
  Modf_prom_User: 'usuario',
  CRM0: 'usuario',
  CRM1: 'usuario',
  geo_ped: 'usuario',
  ocultar_menus: 'usuario',
  ocultar_existencias: 'usuario',
  acceso: 'usuario',
  archivos_dig: 'usuario',
  // Second server
  YEK_interno: 'usuario',
  yek1: 'usuario',
  ip_yek1: 'usuario',
  sesion_yek1: 'usuario',
  id_user_yek1: 'usuario',
  nombres_yek1: 'usuario',
  id_emp_yek1: 'usuario',
  yek2: 'usuario',
  ip_yek2: 'usuario',
  sesion_yek2: 'usuario',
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
} as const satisfies Record<string, 'servidor' | 'usuario' | 'empresa' | 'sucursal'>;

export type ClaveSesion = keyof typeof claves;

/** Keys of the device itself: they outlive every session and never enter a server record. */
export const clavesDispositivo = [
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

export const sesion = {
  /** The key's text, empty when it was never written. */
  leer: (clave: Clave): string => almacen.leer(clave) ?? '',
  tiene: (clave: Clave): boolean => almacen.leer(clave) !== null,
  escribir: (clave: Clave, texto: string): boolean => almacen.escribir(clave, texto),
  borrar: (clave: Clave): void => almacen.borrar(clave),
};

/** A saved server: its name and address, and the last session on it, key by key. */
export interface Servidor {
  nombre_server: string;
  serial: string;
  ip_kiv: string;
  [clave: string]: string | undefined;
}

/**
 * Too large to be copied into every server record: a few records with pictures would fill the store. Each login
 * loads them again or takes them from the local configuration database.
 */
const grandes = ['kiv_zonas', 'foto_kiv', 'foto_emp_kiv', 'logo_zpl'];

const esDeDispositivo = (clave: string) => (clavesDispositivo as readonly string[]).includes(clave);

/** The saved servers; nothing when the stored text is damaged. */
export function leerServidores(): Servidor[] | undefined {
  try {
    const lista: unknown = JSON.parse(sesion.leer('servidores') || '[]');
    return Array.isArray(lista) ? lista : undefined;
  } catch {
    return undefined;
  }
}

export const guardarServidores = (servidores: Servidor[]): boolean =>
  sesion.escribir('servidores', JSON.stringify(servidores));

/** Copies the running session into its server's record; the record keeps the address it was given. */
export function guardarSesion(servidor: Servidor): void {
  for (const clave of almacen.claves())
    if (!esDeDispositivo(clave) && clave !== 'ip_kiv' && !grandes.includes(clave))
      servidor[clave] = almacen.leer(clave) ?? '';
}

/** Starts from the last session on this server. The push token and the printer belong to the device as well. */
export function restaurarSesion(servidor: Servidor): void {
  borrarSesion(['token', 'impresora']);
  sesion.escribir('serial', servidor.serial);
  sesion.escribir('server', servidor.serial);
  for (const [clave, texto] of Object.entries(servidor))
    if (!esDeDispositivo(clave) && !grandes.includes(clave)) almacen.escribir(clave, String(texto));
}

export function borrarSesion(excepto: string[] = []): void {
  for (const clave of almacen.claves())
    if (!esDeDispositivo(clave) && !excepto.includes(clave)) almacen.borrar(clave);
}

const alcance = { usuario: 0, empresa: 1, sucursal: 2 };

/**
 * Drops what depends on a user, company or branch that is about to change, and what depends on it in turn:
 * another company has other branches.
 */
export function olvidar(desde: keyof typeof alcance): void {
  for (const [clave, depende] of Object.entries(claves))
    if (depende !== 'servidor' && alcance[depende] >= alcance[desde]) almacen.borrar(clave);
}
