import { enDispositivo, esIOS } from '../../platform/dispositivo.ts';
import { puente } from '../../platform/puente.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { sleep } from '../dialogs/modmensajes.ts';
import { edicionActual } from '../ediciones.ts';
import { conEspera } from '../espera.ts';
import { enOccidental } from '../files/pdf.ts';
import { sesion } from '../sesion.ts';
import { aTiempo } from './bluetooth.ts';

/** A text that the printer gets at once. Only Android places it: 0 is left, 1 is centred. */
export interface Pieza {
  texto: string;
  alineacion?: 0 | 1;
}

/** How a print ended. `sin conexión`: the printer didn't even answer. */
type Impresion = 'impresa' | 'sin conexión' | (Error & { code?: string });

/** The last piece tells how all went: a printer that stops takes nothing more. */
const ultima = (envios: Promise<void>[]): Promise<Impresion> =>
  aTiempo(
    Promise.allSettled(envios).then((fines) => {
      const fin = fines.at(-1);
      return fin?.status === 'rejected' ? fin.reason : 'impresa';
    }),
  );

/** Prints on a receipt printer of Android, which has a name. `logo` is a picture in base64. */
export async function imprimirPorNombre(nombre: string, piezas: Pieza[], logo = ''): Promise<Impresion> {
  const { recibos } = puente?.bluetooth ?? {};
  if (!recibos) return 'sin conexión';
  const soltar = () => recibos.desconectar(nombre).catch(() => {});
  const conexion = await aTiempo(recibos.conectar(nombre)).catch(() => 'sin conexión' as const);
  if (conexion) {
    soltar();
    return conexion;
  }
  const cabeza = logo ? [recibos.imagen(logo, 1)] : [];
  const fin = ultima([
    ...cabeza,
    ...piezas.map(({ texto, alineacion = 0 }) => recibos.texto(texto, 0, alineacion)),
  ]);
  soltar();
  return fin;
}

const servicio = 'E7810A71-73AE-499D-8C15-FAA9AEF0C3F2';
const caracteristica = 'BEF8D6C9-9C21-4C9E-B632-BD58C1009F9F';

/**
 * Has a printer read one byte for each character, as Windows-1252 numbers them. Most begin with an alphabet of their own,
 * many with Chinese, whose signs have two bytes.
 */
const alfabeto = '\x1c.\x1bt\x10';

const enBytes = (texto: string) => btoa(alfabeto + texto.replace(/[^\t\n\r]+/g, enOccidental));

/** iOS waits for a device for ever. */
const comoMucho = (milisegundos: number, paso: Promise<unknown>) =>
  Promise.race([paso.catch(() => {}), sleep(milisegundos)]);

/** Prints on a receipt printer of iOS, which has an address. */
export async function imprimirPorDireccion(direccion: string, piezas: Pieza[]): Promise<Impresion> {
  const { cercanos } = puente?.bluetooth ?? {};
  if (!cercanos) return 'sin conexión';
  if (direccion) {
    await comoMucho(3000, cercanos.conectar(direccion));
    await comoMucho(2000, cercanos.descubrir(direccion));
  }
  return ultima(
    piezas.map(({ texto }) => cercanos.escribir(direccion, servicio, caracteristica, enBytes(texto))),
  );
}

/** `after sending`: the user was asked just now whether to print. `stored`: he prints again what the device keeps. */
type Variante = 'after sending' | 'stored';

const sinImpresora: Record<Variante, string> = {
  'after sending':
    'No hay impresora de recibos. Elígela en "Ajustes", "Impresora de recibos".\nEl recibo se puede imprimir después en "Cobros confirmados".',
  stored: 'No hay impresora de recibos. Elígela en "Ajustes", "Impresora de recibos", y vuelve a imprimir.',
};

/** Whether a receipt printer can be chosen: in a phone container, but for the edition that has no printers. */
export const hayRecibos = (): boolean => enDispositivo && edicionActual().edicion !== 'entry';

/**
 * Prints on the receipt printer that the user chose in the settings, with the company's logo (a picture in base64) where
 * the platform can. The veil is up until the printer has the last piece.
 */
export const receipt_bt_print = (piezas: Pieza[], logo: string, variante: Variante): Promise<void> =>
  conEspera(async () => {
    const impresora = sesion.leer('impresora');
    if (!impresora)
      return void alerta(hayRecibos() ? sinImpresora[variante] : 'Aquí no se pueden imprimir recibos.');
    const alEnviar = variante === 'after sending';
    if (esIOS) {
      if (!alEnviar) puente?.bluetooth?.cercanos?.desconectar(impresora).catch(() => {});
      const fin = await imprimirPorDireccion(impresora, piezas);
      const apagada =
        typeof fin === 'object' && ['isNotConnected', 'neverConnected'].includes(fin.code ?? '');
      if (apagada && !alEnviar) alerta('Verifique la conectividad del dispositivo bluetooth');
      return;
    }
    if (alEnviar) await sleep(2000);
    const fin = await imprimirPorNombre(impresora, piezas, logo);
    if (fin === 'sin conexión') alerta('¡Error de conexión a Impresora!');
    else if (fin === 'impresa' && alEnviar) alerta('Impresión finalizada con éxito');
  });
