import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

/** What the service leaves out for each use; without one it gives every customer of the company. */
const usos: Record<string, string> = {
  pedidos: `AND INACTIVO = 'false'`,
  cobros: `AND INACTIVO = 'false' AND balance <> 0`,
};

/** The salesman whose customers alone the user may see, when the company wants that. */
function soloDe({ base, sesion }: Llamada & { sesion: Sesion }): string {
  const [usuario] = base.filas<{ vendedor: string }>(
    `SELECT VENDEDOR vendedor FROM SRV_Accesos WHERE CODIGO_USUARIO = ? AND PARAMETROS ->> 'cli_ver1' = 1`,
    [sesion.usuario],
  );
  return usuario?.vendedor ?? '';
}

const movil_clnt = (llamada: Llamada & { sesion: Sesion }) =>
  llamada.base.filas(
    `SELECT CODIGO_CLIENTE c1, NOMBRE_CLIENTE c2, IDENTIFICACION_FISCAL c3, PRICELIST c4, TIPO_MONEDA c5,
       Codigo_pais c6, Codigo_estado c7, Codigo_ciudad c8, balance c9, CODIGO_CLIENTE_EMPRESA c10, SALESMAN c11,
       E_MAIL c12, bloqueadopedidos c13
     FROM CLNT_Ficha_Principal WHERE EMPRESA = ? AND TEMP_MODIFY = 'false' AND ? IN ('', SALESMAN)
     ${usos[llamada.valor('vtipo')] ?? ''}`,
    [llamada.sesion.empresa, soloDe(llamada)],
  );

export const clientes: Area = { servicios: { movil_clnt } };
