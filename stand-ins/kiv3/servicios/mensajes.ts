import type { Area } from '../motor/servidor.ts';

export const mensajes: Area = {
  servicios: {
    cht_getsinleer: ({ base, sesion }) => {
      const sinLeer = base.filas(
        `SELECT DE User, count(*) Cant FROM SRV_Mensajes WHERE PARA = ? AND LEIDO = 'false' GROUP BY DE`,
        [sesion.usuario],
      );
      return sinLeer.length ? sinLeer : [{ User: -1, Cant: -1 }];
    },
    /** The last column tells in two digits whether the user has the app and is on line. */
    WS_Users_Conec: ({ base }) =>
      base.filas(
        `SELECT CODIGO_USUARIO c1, FIRST_NAME || ' ' || LAST_NAME c2, FECHA c3, HORA c4, PROCESO c5,
           FUNCTION || ' · ' || PROCESO c6, iif(CON_APP = 'true', '1', '0') || iif(EN_LINEA = 'true', '1', '0') c7
         FROM SRV_Conexiones JOIN SIST_Usuario_Principal ON CODIGO_USUARIO = USUARIO ORDER BY c2`,
      ),
    movil_ConfigPaneles: ({ base }) =>
      base.filas(`SELECT CODIGO c1, TITULO c2, '' c3, TEXTO c4, AL_DIA c5 FROM SRV_Paneles`),
  },
};
