import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

/** What the service leaves out for each use; without one it gives every customer of the company. */
const usos: Record<string, string> = {
  pedidos: `AND INACTIVO = 'false'`,
  cobros: `AND INACTIVO = 'false' AND balance <> 0`,
};

const movil_clnt = ({ base, sesion, valor }: Llamada & { sesion: Sesion }) =>
  base.filas(
    `SELECT CODIGO_CLIENTE c1, NOMBRE_CLIENTE c2, IDENTIFICACION_FISCAL c3, PRICELIST c4, TIPO_MONEDA c5,
       Codigo_pais c6, Codigo_estado c7, Codigo_ciudad c8, balance c9, CODIGO_CLIENTE_EMPRESA c10, SALESMAN c11,
       E_MAIL c12, bloqueadopedidos c13
     FROM CLNT_Ficha_Principal WHERE EMPRESA = ? AND TEMP_MODIFY = 'false' ${usos[valor('vtipo')] ?? ''}`,
    [sesion.empresa],
  );

export const clientes: Area = { servicios: { movil_clnt } };
