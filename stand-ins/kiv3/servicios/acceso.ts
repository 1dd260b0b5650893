/*
 * Matches a name and a password to a user, opens his session and answers what that user may do.
 * `login` puts the user's first company and his branch into the session, and `Val_Login` later
 * overwrites both with the ones chosen. Permissions and password resets read the same joined user
 * row again by its code, so a change in the tables shows on the next call.
 */
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

interface Usuario {
  CODIGO_USUARIO: number;
  FIRST_NAME: string;
  LAST_NAME: string;
  ORIGIN: string;
  'REVOKE ACCESS': string;
  EMPRESAS: string;
  VENDEDOR: string;
  NEGADOS: string;
  PARAMETROS: string;
}

const leerUsuario = `SELECT * FROM SIST_Usuario_Principal JOIN SRV_Accesos USING (CODIGO_USUARIO)`;

const nombreDe = ({ FIRST_NAME, LAST_NAME }: Usuario) => `${FIRST_NAME} ${LAST_NAME}`;

/**
 * A refused login has -1 in `c1`, where an accepted one has 1 or, in the labels edition, the
 * token.
 */
const rechazo = (mensaje: string) => [{ c1: -1, c2: mensaje }];

/** The labels edition knows no user codes, and its answer has the token in the first column. */
function login({ valor, base, abrirSesion }: Llamada) {
  // Bound as the last parameter of the query below: when it is true, the OR is met whatever
  // `vUserID` holds.
  const conEtiquetas = valor('vTipoProd').endsWith('LABELS');
  // Spaces are taken out of the stored name only, so 'Caja Uno' is found by 'cajauno' but not by
  // 'caja uno'. The stored password is put in capitals before it is compared, so the bound one
  // must have no small letters.
  const [usuario] = base.filas<Usuario>(
    `${leerUsuario} WHERE replace(USER_NAME, ' ', '') = ? COLLATE NOCASE AND upper(CLAVE) = ?
       AND (CODIGO_USUARIO = ? OR ?)`,
    [valor('vUserNom'), valor('vUserPass'), valor('vUserID'), conEtiquetas],
  );
  if (!usuario) return rechazo('El código, el usuario o la clave no son correctos.');
  if (usuario['REVOKE ACCESS'] === 'true')
    return rechazo('Su acceso fue revocado. Consulte con el administrador.');
  // With '01,02' the session starts in company 01.
  const codigos = usuario.EMPRESAS.split(',');
  const sesion: Sesion = {
    usuario: usuario.CODIGO_USUARIO,
    empresa: codigos[0] ?? '',
    sucursal: usuario.ORIGIN,
  };
  const clave = abrirSesion(sesion);
  if (conEtiquetas) return [{ c1: clave, c2: nombreDe(usuario) }];
  // The first seven rows are told apart by their place, so the blank ones must stay. The companies
  // follow them, one row for each whose code occurs in the text of EMPRESAS.
  return [
    { c1: 1, c2: clave },
    { c1: usuario.CODIGO_USUARIO, c2: nombreDe(usuario) },
    { c1: '', c2: '' },
    { c1: '', c2: '' },
    { c1: '', c2: `${usuario.VENDEDOR},true,0,${monedas(base, sesion.empresa)},` },
    { c1: sesion.empresa, c2: sesion.sucursal },
    { c1: '', c2: String(Date.now()) },
    ...base.filas(`SELECT CORP c1, [CORPORATION NAM] c2 FROM SIST_Parametros_Empresa WHERE instr(?, CORP)`, [
      usuario.EMPRESAS,
    ]),
  ];
}

/**
 * Gives the currencies as one text with commas inside, which `login` sets into its fifth row, or
 * an empty text when the company has no parameters.
 */
function monedas(base: Llamada['base'], empresa: string): string {
  const [moneda] = base.filas<{ texto: string }>(
    `SELECT format('MON1=%s,MON2=%s,0,%s,%s', [CURRENCY CODE 1], [CURRENCY CODE 2], [CURRENCY NAME1],
       [CURRENCY NAME2]) texto FROM SIST_Parametros_1 WHERE CORP = ?`,
    [empresa],
  );
  return moneda?.texto ?? '';
}

/** The new password is told to whoever asked for it. */
function WS_Pass_Reset({ valor, base }: Llamada) {
  const codigo = Number(valor('vUserReset'));
  // Code 3 at a moment ending in 481 gives KIV3481. The letters are capitals because `login`
  // compares capitals, and nothing is stored until both checks below have passed.
  const clave = `KIV${codigo}${String(Date.now()).slice(-3)}`;
  const [usuario] = base.filas<Usuario>(`${leerUsuario} WHERE CODIGO_USUARIO = ?`, [codigo]);
  if (!usuario) return [{ c1: 'ERR: El usuario no existe.' }];
  if (usuario['REVOKE ACCESS'] === 'true') return [{ c1: 'ERR: El usuario tiene el acceso revocado.' }];
  base.ejecutar('UPDATE SRV_Accesos SET CLAVE = ? WHERE CODIGO_USUARIO = ?', [clave, codigo]);
  return [{ c1: `La nueva clave de ${nombreDe(usuario)} es ${clave}` }];
}

export const acceso: Area = {
  abiertos: {
    '': () => 'KIV3',
    kiv_ver: () => 'OK|21 R5.2',
    login,
    Lista_Sucur: ({ valor, base }) =>
      base.filas(
        `SELECT CODE c1, TEXTO1_20 c2 FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'ALMAC' AND CORP = ? ORDER BY CODE`,
        [valor('vemp')],
      ),
  },
  servicios: {
    Val_Login: ({ valor, sesion }) => {
      sesion.empresa = valor('vEmpre_Cod');
      sesion.sucursal = valor('vSucur_Cod');
      return 'OK';
    },
    get_access: ({ base, sesion }) => {
      const [usuario] = base.filas<Usuario>(`${leerUsuario} WHERE CODIGO_USUARIO = ?`, [sesion.usuario]);
      // Splitting an empty text gives one empty item, which the filter drops; otherwise the answer
      // would get a permission without a name. The denied codes are spread after the defaults, so
      // 'GeoRutas' in NEGADOS turns its 1 into 0.
      const negados = usuario?.NEGADOS.split(',').filter(Boolean) ?? [];
      return {
        Access: {
          GeoUbAc: 1,
          GeoRutas: 1,
          ...Object.fromEntries(negados.map((codigo) => [codigo, 0])),
        },
        Params: JSON.parse(usuario?.PARAMETROS ?? '{}'),
      };
    },
    WS_Pass_Reset,
    Geg_IP_Local: ({ direccion }) => direccion,
  },
};
