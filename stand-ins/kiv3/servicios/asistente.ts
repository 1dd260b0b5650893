/*
 * Answers a sentence with a piece of HTML. `Uxa` tries the patterns of `respuestas` from first to
 * last on the body of the request, and the first that fits builds the answer: markup that names a
 * page to open, or a list of stock read from the database. When none fits, the help text goes
 * back.
 */
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

type Llamado = Llamada & { sesion: Sesion };

/** An answer that opens a page of the app says which in an element of its markup. */
const accion = (texto: string, nombre: string, ...valores: string[]) =>
  `<p data-accion="${nombre}" data-valores='${JSON.stringify(valores)}'>${texto}</p>`;

/** What the assistant understands, the more exact phrases first. */
const respuestas: [frase: RegExp, responder: (llamada: Llamado, hallado: RegExpExecArray) => string][] = [
  [/nuev\w+ cotiz/, () => accion('Abriendo una cotización nueva…', 'OpcionesCotizacion', 'NuevaCotiz')],
  [/nuevo pedido/, () => accion('Abriendo un pedido nuevo…', 'OpcionesPedidos', 'NuevoPedido')],
  [/pedidos pendientes/, () => accion('Tus pedidos pendientes…', 'OpcionesPedidos', 'PendientPedid')],
  [/nuevo cobro/, () => accion('Abriendo un cobro nuevo…', 'OpcionesCobros', 'NuevoCobro')],
  [/cambi\w+ de empresa/, () => accion('Elige la empresa…', 'Opciones', 'CambioEmpresa')],
  [/escane\w+/, () => accion('Abriendo el escáner…', 'OpcionesScanDocumen', '')],
  [/tablero|ventas/, () => accion('Abriendo el tablero…', 'OpcionesTablero', 'ClienteVentasAnual', 'G')],
  [/mensaje (?:a|para) (.+)/, (_, [, quien = '']) => accion('Abriendo el chat…', 'OpcionesChat', quien)],
  [
    /existencias? (?:de )?(.+)/,
    ({ base, sesion }, [, buscado = '']) => {
      // From 'existencias de arroz' the optional group takes 'de ', so `buscado` is 'arroz'. It
      // may stand anywhere in the product name, within the session's company, and five products at
      // most are shown.
      const filas = base.filas<{ nombre: string; existencia: number; unidad: string }>(
        `SELECT PRODUCT_NAME nombre, AVAILABLE existencia, UM unidad FROM INVT_Ficha_Principal
         WHERE corp = ? AND PRODUCT_NAME LIKE ? ORDER BY PRODUCT_NAME LIMIT 5`,
        [sesion.empresa, `%${buscado}%`],
      );
      const celdas = filas.map((una) => `<li>${una.nombre}: <b>${una.existencia} ${una.unidad}</b></li>`);
      return celdas.length ? `<ul>${celdas.join('')}</ul>` : '<p>No encontré ese producto.</p>';
    },
  ],
];

const ayuda = `<p>No te entendí. Puedes decir, por ejemplo:</p>
  <ul><li>Nuevo pedido</li><li>Pedidos pendientes</li><li>Existencias de arroz</li><li>Mensaje a Paola</li></ul>`;

function Uxa(llamada: Llamado): string {
  // Where two patterns fit, the place in the list decides: 'nuevo cobro de ventas' opens a
  // collection, as that pattern stands before the one for 'ventas'. No pattern has the `g` flag,
  // so `exec` keeps no position from one request to the next.
  for (const [frase, responder] of respuestas) {
    const hallado = frase.exec(llamada.peticion.cuerpo);
    if (hallado) return responder(llamada, hallado);
  }
  return ayuda;
}

export const asistente: Area = { servicios: { Uxa } };
