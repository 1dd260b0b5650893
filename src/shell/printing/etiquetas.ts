import { servidorImpresion } from '../../entorno.ts';
import { puente } from '../../platform/puente.ts';
import { codificar, type Desenlace, direccion, pedir } from '../../platform/red.ts';
import { avisoResultado } from '../dialogs/dialogos.ts';
import { conEspera } from '../espera.ts';
import { filasDe, texto } from '../filas.ts';
import { textoFallo } from '../peticiones.ts';
import { sesion } from '../sesion.ts';
import { aTiempo, sinRespuesta } from './bluetooth.ts';
import type { Impresora } from './impresoras.ts';

/** Address of the server on the company's network that hands labels to its printers. */
export const direccionImpresion = (): string => sesion.leer('servidor_impresion') || servidorImpresion;

/**
 * Writes a label into an address. Characters that it holds as %F1 are for the server to read and stay so. Everything else
 * that may stand in an address stays too: a label is long, and servers take only so much.
 */
const enDireccion = (zpl: string): string =>
  zpl.replace(/%(?!u[\da-f]{4}|[\da-f]{2})|[&#+]|[^!-~]+/gi, (parte) => codificar(parte));

const sinServidor =
  'Falta la dirección del servidor de impresión. Escríbela en Ajustes, “Impresoras de etiquetas”.';

/** The address of one of the server's services, or nothing where none is known. */
function servicio(nombre: string): string | undefined {
  const servidor = direccionImpresion();
  return servidor && direccion(servidor, `PrinterZebra/${nombre}`);
}

const GET_printer = (lugar: string): Promise<Desenlace> =>
  conEspera(() => pedir(lugar, { limite: 8000, escribe: 'una vez' }).desenlace);

/** What the server says of a label; nothing where anything else answers, or something stands before its words. */
const dichoDe = (respuesta: string): string | undefined =>
  filasDe(`[${respuesta}]`, { resp: texto('resp') })?.[0]?.resp;

/** Why a label isn't printed, as far as anybody knows. `dudosa`: nobody said so, and it may be out all the same. */
export interface Fallo {
  motivo: string;
  dudosa?: boolean;
}

/** Prints a label on a printer of the company's network. Nothing comes back for one that is printed. */
async function imprimirEnRed(zpl: string, caja: string, impresora: string): Promise<Fallo | undefined> {
  const lugar = servicio('printerZebra.php');
  if (!lugar) return { motivo: sinServidor };
  const { estado, texto: respuesta } = await GET_printer(
    `${lugar}?vZpl=${enDireccion(zpl)}&vPrinter=${codificar(impresora)}&vNumCaja=${codificar(caja)}`,
  );
  if (estado !== 200)
    return {
      motivo: `¡Error de conexión a la impresora (${estado})!`,
      dudosa: estado === 0 || estado >= 500,
    };
  const dicho = dichoDe(respuesta);
  if (dicho === 'OK') return undefined;
  return { motivo: '¡Error de configuración de IP Impresora!', dudosa: dicho === undefined };
}

/** The same on a printer that is reached by Bluetooth, where the first attempt may only wake it. */
async function imprimirSinCable(zpl: string, impresora: string): Promise<Fallo | undefined> {
  const { etiquetas } = puente?.bluetooth ?? {};
  if (!etiquetas) return { motivo: '¡Este aparato no imprime etiquetas por Bluetooth!' };
  const imprimir = () =>
    // The graphics in labels have "*" for "+", which would not survive the way through an address.
    aTiempo(etiquetas.imprimir(impresora, zpl.replaceAll('*', '+')));
  try {
    const fin = await conEspera(() => imprimir().catch(imprimir));
    return fin === sinRespuesta ? { motivo: '¡La impresora no respondió!', dudosa: true } : undefined;
  } catch (error) {
    return { motivo: `${(error as Error).message}!` };
  }
}

/** Prints a box's label on a printer, whichever way leads there. Nothing comes back for one that is printed. */
export const imprimirEtiqueta = (
  { tipo, printer }: Pick<Impresora, 'tipo' | 'printer'>,
  zpl: string,
  caja: string,
): Promise<Fallo | undefined> =>
  tipo === 'bluetooth' ? imprimirSinCable(zpl, printer) : imprimirEnRed(zpl, caja, printer);

export const avisarImpresa = (): Promise<boolean> =>
  avisoResultado('success', 'La impresión se ha realizado correctamente');

/** A label of a batch, in base64. */
export interface EtiquetaLote {
  vNumcaja: string | number;
  label: string;
}

const columnasLote = { resp: texto('resp'), caja: texto('caja') };

/** What became of a batch. */
interface SalidaLote {
  /** The boxes whose labels are printed; missing when no answer tells which ones are. */
  impresas?: string[];
  /** Why others aren't: what is said of the first one. */
  motivo?: string;
}

/** Prints a batch of labels on a printer of the company's network. */
export async function send_printer_php(lote: EtiquetaLote[], impresora: string): Promise<SalidaLote> {
  const lugar = servicio('printerZebra_Masiv.php');
  if (!lugar) return { impresas: [], motivo: sinServidor };
  const solicitud = await pedir(`${lugar}?vPrinter=${codificar(impresora)}`, {
    cuerpo: new URLSearchParams({ vData: JSON.stringify(lote) }),
    escribe: 'una vez',
    // It answers once all are printed.
    limite: 600_000,
  }).desenlace;
  if (solicitud.estado === 404)
    return { impresas: [], motivo: 'El servidor de impresión no imprime etiquetas por lotes.' };
  const respuestas = solicitud.estado === 200 ? filasDe(solicitud.texto, columnasLote) : undefined;
  if (!respuestas) return { motivo: textoFallo(solicitud) ?? '' };
  const fallida = respuestas.find(({ resp }) => resp !== 'OK');
  return {
    impresas: respuestas.filter(({ resp }) => resp === 'OK').map(({ caja }) => caja),
    motivo: fallida && (fallida.resp || `La caja #${fallida.caja} no se imprimió`),
  };
}
