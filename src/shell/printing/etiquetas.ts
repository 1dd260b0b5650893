import { puente } from '../../platform/puente.ts';
import { codificar, type Desenlace, direccion, pedir } from '../../platform/red.ts';
import { servidorImpresion } from '../../settings.ts';
import { avisoResultado } from '../dialogs/dialogos.ts';
import { conEspera } from '../espera.ts';
import { filasDe, texto } from '../filas.ts';
import { textoFallo } from '../peticiones.ts';
import { sesion } from '../sesion.ts';

/** Address of the server on the company's network that hands labels to its printers. */
export const direccionServidor = (): string => sesion.leer('servidor_impresion') || servidorImpresion;

/**
 * Writes a label into an address. Characters that it holds as %F1 are for the server to read and stay so. Everything else
 * that may stand in an address stays too: a label is long, and servers take only so much.
 */
export const enDireccion = (zpl: string): string =>
  zpl.replace(/%(?!u[\da-f]{4}|[\da-f]{2})|[&#+]|[^!-~]+/gi, (parte) => codificar(parte));

/** The address of one of the server's services, or nothing after the user has been told that none is known. */
function servicio(nombre: string): string | undefined {
  const servidor = direccionServidor();
  if (servidor) return direccion(servidor, `PrinterZebra/${nombre}`);
  avisoResultado('warning', 'Falta la dirección del servidor de impresión', 'Escríbela en Ajustes.');
  return undefined;
}

const GET_printer = (lugar: string): Promise<Desenlace> =>
  conEspera(() => pedir(lugar, { limite: 8000 }).desenlace);

/** Whatever else may answer at the address, the server does it in this form. */
function estaImpresa(respuesta: string): boolean {
  try {
    return JSON.parse(respuesta)?.resp === 'OK';
  } catch {
    return false;
  }
}

/**
 * Prints a label on a printer of the company's network. True once it's printed; what fails has been told. This is for a
 * screen that then goes on with the next box.
 */
export async function imprimir_network_cajas_generales(
  zpl: string,
  caja: string,
  impresora: string,
  sinConexion = 'Error de Conexióna a la Impresora! error =',
): Promise<boolean> {
  const lugar = servicio('printerZebra.php');
  if (!lugar) return false;
  const { estado, texto } = await GET_printer(
    `${lugar}?vZpl=${enDireccion(zpl)}&vPrinter=${codificar(impresora)}&vNumCaja=${codificar(caja)}`,
  );
  if (estado !== 200) avisoResultado('error', `${sinConexion}${estado}!`);
  else if (!estaImpresa(texto)) avisoResultado('error', 'Error de configuración de IP Impresora!');
  else return true;
  return false;
}

const avisarImpresa = () => avisoResultado('success', 'La impresión se ha realizado correctamente');

/** The same, and tells as well that it's printed. */
export async function imprimir_network_monit_linea(
  zpl: string,
  caja: string,
  impresora: string,
): Promise<boolean> {
  const impresa = await imprimir_network_cajas_generales(
    zpl,
    caja,
    impresora,
    'Error de Conexióna a la Impresora! error = ',
  );
  if (impresa) avisarImpresa();
  return impresa;
}

/**
 * Prints a label on a printer that is reached by Bluetooth, where the first attempt may only wake it. True once it's
 * printed; the user has been told either way.
 */
export async function imprimir_bluethoo_monit_linea(zpl: string, impresora: string): Promise<boolean> {
  const imprimir = async () => {
    const { etiquetas } = puente?.bluetooth ?? {};
    if (!etiquetas) throw new Error('Este aparato no imprime etiquetas por Bluetooth');
    // The graphics in labels have "*" for "+", which would not survive the way through an address.
    await etiquetas.imprimir(impresora, zpl.replaceAll('*', '+'));
  };
  try {
    await conEspera(() => imprimir().catch(imprimir));
  } catch (error) {
    avisoResultado('error', `${(error as Error).message}!`);
    return false;
  }
  avisarImpresa();
  return true;
}

/** A label of a batch, in base64. */
export interface EtiquetaLote {
  vNumcaja: string | number;
  label: string;
}

const columnasLote = { resp: texto('resp'), caja: texto('caja') };

/**
 * Prints a batch of labels on a printer of the company's network, and gives back the boxes whose labels are printed;
 * nothing when no answer tells which ones are. Of what it tells the user only the last word stands: the first label that
 * failed, or the last one printed.
 */
export async function send_printer_php(
  lote: EtiquetaLote[],
  impresora: string,
): Promise<string[] | undefined> {
  const lugar = servicio('printerZebra_Masiv.php');
  if (!lugar) return [];
  const solicitud = await pedir(`${lugar}?vPrinter=${codificar(impresora)}`, {
    cuerpo: new URLSearchParams({ vData: JSON.stringify(lote) }),
    // It answers once all are printed.
    limite: 600_000,
  }).desenlace;
  const respuestas = solicitud.estado === 200 ? filasDe(solicitud.texto, columnasLote) : undefined;
  if (!respuestas) {
    avisoResultado('error', motivo(solicitud));
    return solicitud.estado === 404 ? [] : undefined;
  }
  const impresas = respuestas.filter(({ resp }) => resp === 'OK').map(({ caja }) => caja);
  const fallida = respuestas.find(({ resp }) => resp !== 'OK');
  if (fallida) avisoResultado('error', fallida.resp || `La caja #${fallida.caja} no se imprimió`);
  else if (impresas.length) avisoResultado('success', `Impresion de Caja #${impresas.at(-1)} correctamente`);
  return impresas;
}

function motivo(solicitud: Desenlace): string {
  if (solicitud.estado === 404) return 'Requested page not found [404].';
  return (solicitud.estado ? textoFallo(solicitud) : undefined) ?? 'Not connect: Verify Network.';
}
