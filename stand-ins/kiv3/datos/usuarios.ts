/*
 * Defines the demo users and writes them to three places: the main user record, the access table
 * and the pictures. Each user is described once in a list, and the rows are derived from it with
 * the user's code as the link. Rights are expressed as what is missing, through groups of access
 * codes that users share, and parameters as differences from a common default.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Peinado } from '../dibujos/personas.ts';
import type { Base } from '../motor/base.ts';

/** What the server tells the app about a user beside the access rights; 1 is yes. */
interface Parametros {
  /** Sees only the customers of the own salesman code. */
  cli_ver1: number;
  /**
   * Stays at 1 for the users here, since none of them overrides the default.
   */
  par_GAD_desc: number;
  /** Is tracked in the background. */
  geo_mon: number;
  mod_uniGra: number;
  /** Agenda and CRM, tickets. */
  CRM0: number;
  CRM1: number;
  /**
   * Off by default; user 2 is the one who has it on, together with `geo_mon`.
   */
  geo_ped: number;
  /** Denied menu entries are hidden. */
  par_menu_ocu: number;
  /** Stock figures are hidden. */
  par_exis_ocu: number;
  /** Hours in which positions count, and whether weekends do. */
  geo_hor_ini: string;
  geo_hor_fin: string;
  geo_fin_sem: number;
}

/**
 * Starting values for everyone. A user's own `parametros` are spread over these, so a new
 * parameter needs a value here and reaches the users without further edits.
 */
const normales: Parametros = {
  cli_ver1: 0,
  par_GAD_desc: 1,
  geo_mon: 0,
  mod_uniGra: 1,
  CRM0: 1,
  CRM1: 1,
  geo_ped: 0,
  par_menu_ocu: 0,
  par_exis_ocu: 0,
  geo_hor_ini: '08:00',
  geo_hor_fin: '18:00',
  geo_fin_sem: 0,
};

interface UsuarioDemo {
  /**
   * Key that links the rows of a user in the three tables; it must be unique.
   */
  codigo: number;
  usuario: string;
  clave: string;
  nombre: string;
  apellido: string;
  cargo: string;
  /** What this user shows, for whoever tries the app. */
  muestra: string;
  departamento: string;
  /** Companies, the usual one first. */
  empresas: string[];
  sucursal: string;
  /**
   * Left out for users without a salesman code, which is stored as an empty text.
   */
  vendedor?: string;
  /** Percent that this user may take off a whole document. */
  descuento?: number;
  /** How the photo looks; some have none. */
  peinado?: Peinado;
  /** Access codes that the user lacks. */
  negados?: string[];
  /**
   * Just the values that differ from `normales`; the rest is filled in when the access row is
   * written.
   */
  parametros?: Partial<Parametros>;
  /**
   * Either true or left out, so a user without it counts as active.
   */
  revocado?: true;
  /** Has an account of the same name on the separate second server. */
  enYek?: true;
}

/**
 * Access codes in groups, to be spread into `negados`. A code added to a group is taken away from
 * the users who list that group, here 2, 3, 4, 6 and 7; a code in no group and no `negados` is
 * denied to nobody.
 */
const gerencia = [
  'GETablero',
  'GEPanel',
  'GEAnaCob',
  'GECtaPag',
  'GEAprPag',
  'GEBancos',
  'ADConMon',
  'ADRevalo',
];
/**
 * Denied to users 2 to 6, which leaves it to 1, 7 and the revoked 8.
 */
const sistemas = ['ADEstado', 'ADUsuari', 'ADUsuCon', 'ADRevAcc', 'ADResCla', 'ADGrafic'];
const almacen = [
  'BOConteo',
  'BOTransf',
  'BORecepc',
  'BOPrepar',
  'VEEmpPed',
  'VEEmpCot',
  'CAMonito',
  'CAGenera',
];
/**
 * Denied as a whole to users 4 and 7. User 3 lacks three of these codes, listed one by one, and
 * keeps the others, such as `CBCobros`.
 */
const ventas = [
  'VEPedido',
  'VECotiza',
  'COPedido',
  'COVtaOff',
  'CBCobros',
  'CBCuotas',
  'CTEdiCli',
  'GEAnaCli',
];

/**
 * The users are chosen to differ: full rights, own customers only, hidden or visible denied menus,
 * a second server, no photo, revoked access. A change to one may remove the sole example of its
 * case; user 7, for instance, is the one without a photo.
 */
export const usuariosDemo: UsuarioDemo[] = [
  {
    codigo: 1,
    usuario: 'demo',
    clave: 'demo',
    nombre: 'Mariana',
    apellido: 'Robles Ibarra',
    cargo: 'Gerente general',
    muestra: 'puede todo, en las dos empresas',
    departamento: 'GER',
    empresas: ['01', '02'],
    sucursal: '001',
    vendedor: 'K02',
    descuento: 25,
    peinado: 'largo',
  },
  {
    codigo: 2,
    usuario: 'ricardo',
    clave: 'ventas',
    nombre: 'Ricardo',
    apellido: 'Mendoza Luna',
    cargo: 'Vendedor de ruta',
    muestra: 'solo ve a sus clientes y se registra su ubicación',
    departamento: 'VEN',
    empresas: ['01'],
    sucursal: '001',
    vendedor: 'V01',
    descuento: 10,
    peinado: 'corto',
    negados: [...gerencia, ...sistemas, ...almacen],
    parametros: { cli_ver1: 1, geo_mon: 1, geo_ped: 1 },
  },
  {
    codigo: 3,
    usuario: 'joaquin',
    clave: 'cobros',
    nombre: 'Joaquín',
    apellido: 'Salcedo Ruiz',
    cargo: 'Cobrador',
    muestra: 'cobra; los menús que no tiene se ven y avisan',
    departamento: 'COB',
    empresas: ['01'],
    sucursal: '001',
    vendedor: 'K01',
    peinado: 'calvo',
    negados: [...gerencia, ...sistemas, ...almacen, 'VEPedido', 'VECotiza', 'CTEdiCli'],
  },
  {
    codigo: 4,
    usuario: 'lucia',
    clave: 'bodega',
    nombre: 'Lucía',
    apellido: 'Peña Arriaga',
    cargo: 'Jefa de almacén',
    muestra: 'trabaja en la bodega; los demás menús están ocultos',
    departamento: 'ALM',
    empresas: ['01'],
    sucursal: '001',
    peinado: 'recogido',
    negados: [...gerencia, ...sistemas, ...ventas],
    parametros: { par_menu_ocu: 1, CRM0: 0, CRM1: 0 },
  },
  {
    codigo: 5,
    usuario: 'tomas',
    clave: 'externo',
    nombre: 'Tomás',
    apellido: 'Villaseñor Ortega',
    cargo: 'Ejecutivo de cuentas clave',
    muestra: 'tiene su agenda y sus tickets en el segundo servidor',
    departamento: 'VEN',
    empresas: ['01', '02'],
    sucursal: '002',
    vendedor: 'V03',
    peinado: 'corto',
    negados: sistemas,
    enYek: true,
  },
  {
    codigo: 6,
    usuario: 'brenda',
    clave: 'leon',
    nombre: 'Brenda',
    apellido: 'Ochoa Carmona',
    cargo: 'Vendedora de mostrador',
    muestra: 'sucursal León, sin existencias ni CRM',
    departamento: 'VEN',
    empresas: ['01'],
    sucursal: '003',
    vendedor: 'V04',
    peinado: 'largo',
    negados: [...gerencia, ...sistemas, ...almacen],
    parametros: { par_exis_ocu: 1, CRM0: 0, CRM1: 0 },
  },
  {
    codigo: 7,
    usuario: 'omar',
    clave: 'sistemas',
    nombre: 'Omar',
    apellido: 'Núñez Rivas',
    cargo: 'Coordinador de sistemas',
    muestra: 'administra usuarios y servidor; no tiene foto',
    departamento: 'SIS',
    empresas: ['01', '02'],
    sucursal: '001',
    negados: [...gerencia, ...ventas, ...almacen],
  },
  {
    codigo: 8,
    usuario: 'elena',
    clave: 'revocada',
    nombre: 'Elena',
    apellido: 'Cortés Vidal',
    cargo: 'Auxiliar administrativa',
    muestra: 'acceso revocado, el servidor la rechaza',
    departamento: 'GER',
    empresas: ['01'],
    sucursal: '001',
    peinado: 'recogido',
    revocado: true,
  },
];

export const nombreCompleto = ({ nombre, apellido }: UsuarioDemo): string => `${nombre} ${apellido}`;

export function llenarUsuarios(base: Base): void {
  // The first company becomes the user's `CORP`, which is why the order in `empresas` matters. A
  // revoked user gets both the revoked and the inactive flag, and a missing discount becomes 0, so
  // no percentage may be taken off.
  base.insertar(
    'SIST_Usuario_Principal',
    usuariosDemo.map((uno) => ({
      CODIGO_USUARIO: uno.codigo,
      FIRST_NAME: uno.nombre,
      LAST_NAME: uno.apellido,
      USER_NAME: uno.usuario,
      FUNCTION: uno.cargo,
      'REVOKE ACCESS': uno.revocado ?? false,
      UsuarioInactivo: uno.revocado ?? false,
      StartUpDept: uno.departamento,
      CORP: uno.empresas[0] ?? '',
      ORIGIN: uno.sucursal,
      ControlesAnulacion: '0'.repeat(60),
      DescuentoMaximoFactura: uno.descuento ?? 0,
    })),
  );
  // What the login and the access list read; no statement of the app names this table.
  base.crearTabla('SRV_Accesos', {
    CODIGO_USUARIO: 'int',
    CLAVE: 'text',
    EMPRESAS: 'text',
    VENDEDOR: 'text',
    NEGADOS: 'text',
    PARAMETROS: 'text',
  });
  // Lists are stored as text joined with commas, so company and access codes must not contain one;
  // a user who lacks nothing gets an empty text. Parameters go in as JSON with the complete set:
  // for user 2, `cli_ver1`, `geo_mon` and `geo_ped` are 1 and the others keep their defaults. The
  // order of the two spreads matters, because the later one wins.
  base.insertar(
    'SRV_Accesos',
    usuariosDemo.map((uno) => ({
      CODIGO_USUARIO: uno.codigo,
      CLAVE: uno.clave,
      EMPRESAS: uno.empresas.join(','),
      VENDEDOR: uno.vendedor ?? '',
      NEGADOS: (uno.negados ?? []).join(','),
      PARAMETROS: JSON.stringify({ ...normales, ...uno.parametros }),
    })),
  );
  // One photo row per company of the user, so user 1 has '1-01' and '1-02'. Without `peinado` the
  // empty array adds no row. Supplier pictures go into the same table and are told apart by
  // `Categoria`.
  base.insertar(
    'SIST_Imagenes',
    usuariosDemo.flatMap(({ codigo, empresas, peinado }) =>
      peinado
        ? empresas.map((empresa) => ({
            Referencia: `${codigo}-${empresa}`,
            Corp: empresa,
            Categoria: 'User_FP',
            Posicion: 1,
            Version: 1,
            Fotografia: dibujo('persona', peinado, codigo),
          }))
        : [],
    ),
  );
}
