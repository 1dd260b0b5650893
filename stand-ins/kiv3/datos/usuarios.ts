import type { Base } from '../motor/base.ts';

/** What the server tells the app about a user beside the access rights; 1 is yes. */
export interface Parametros {
  /** Sees only the customers of the own salesman code. */
  cli_ver1: number;
  par_GAD_desc: number;
  /** Is tracked in the background. */
  geo_mon: number;
  mod_uniGra: number;
  /** Agenda and CRM, tickets. */
  CRM0: number;
  CRM1: number;
  geo_ped: number;
  /** Denied menu entries are hidden. */
  par_menu_ocu: number;
  /** Stock figures are hidden. */
  par_exis_ocu: number;
}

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
};

export interface UsuarioDemo {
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
  vendedor?: string;
  /** Access codes that the user lacks. */
  negados?: string[];
  parametros?: Partial<Parametros>;
  revocado?: true;
}

export const usuariosDemo: UsuarioDemo[] = [
  {
    codigo: 1,
    usuario: 'demo',
    clave: 'demo',
    nombre: 'Mariana',
    apellido: 'Robles Ibarra',
    cargo: 'Gerente general',
    muestra: 'puede todo',
    departamento: 'GER',
    empresas: ['01', '02'],
    sucursal: '001',
  },
];

export function llenarUsuarios(base: Base): void {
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
}
