import { diaDe, horaDe } from '../datos/azar.ts';
import type { Area } from '../motor/servidor.ts';

/** Names a message by its sender, its receiver and a text of the server's own, which neither grows nor is a number. */
const referencia = `DE || '_' || PARA || '_' || enLetras(rowid)`;

const letras = 'hqzamtbxcn';

export const mensajes: Area = {
  funciones(base) {
    base.funcion('enLetras', (numero) =>
      String(numero).replace(/\d/g, (cifra) => letras[Number(cifra)] ?? ''),
    );
  },
  servicios: {
    /** A conversation: all of it, from a message on, or its last 20. Whoever asks for it has read it. */
    cht_leer({ base, sesion: { usuario }, valor }) {
      const otro = valor('vUsr');
      const desde = valor('vSeq');
      base.ejecutar(`UPDATE SRV_Mensajes SET LEIDO = 'true' WHERE DE = ? AND PARA = ?`, [otro, usuario]);
      const lista = base.filas(
        `SELECT ${referencia} id, FECHA || ' ' || HORA fec, TEXTO msg FROM SRV_Mensajes
         WHERE (DE = ?1 AND PARA = ?2 OR DE = ?2 AND PARA = ?1)
           AND rowid >= coalesce((SELECT rowid FROM SRV_Mensajes WHERE ${referencia} = ?3), 0) ORDER BY rowid`,
        [usuario, otro, desde],
      );
      return desde ? lista : lista.slice(-20);
    },
    cht_esc({ base, sesion, valor }) {
      const ahora = new Date();
      base.insertar('SRV_Mensajes', [
        {
          DE: sesion.usuario,
          PARA: Number(valor('vUsr')),
          TEXTO: valor('vMsg'),
          FECHA: diaDe(ahora),
          HORA: horaDe(ahora),
          LEIDO: false,
        },
      ]);
      return [{ c1: 'OK' }];
    },
    /** What the sender of push messages has for the device of a user: references of the messages after the last one. */
    avisos: ({ base, sesion, valor }) =>
      base.filas(`SELECT rowid numero, ${referencia} id_kiv FROM SRV_Mensajes WHERE PARA = ? AND rowid > ?`, [
        sesion.usuario,
        Number(valor('desde')),
      ]),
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
