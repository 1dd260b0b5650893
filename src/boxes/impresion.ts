import { avisoResultado } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { imprimir_bluethoo_monit_linea, imprimir_network_monit_linea } from '../shell/printing/etiquetas.ts';
import { type Impresora, impresoraDe, type Uso } from '../shell/printing/impresoras.ts';
import { sesion } from '../shell/sesion.ts';
import { avisoVoz } from '../shell/voz.ts';
import type { Caja } from './caja.datos.ts';
import {
  type AjustesEtiqueta,
  etiquetaCliente,
  etiquetaPrincipal,
  paraImpresora,
} from './etiquetas.reglas.ts';

export const ajustesEtiqueta = (): AjustesEtiqueta => ({
  velocidad: sesion.leer('speed_print'),
  prefijoGS1: sesion.leer('empresa_GS1'),
  empresa: sesion.leer('name_emp_kiv'),
  logo: sesion.leer('logo_zpl'),
});

/** Tells what went wrong to people who look at the box and not at the screen. */
export function avisarError(motivo: string): void {
  avisoVoz('Error');
  avisoResultado('error', motivo);
}

const etiquetas = { principal: etiquetaPrincipal, cliente: etiquetaCliente };
export type Etiqueta = keyof typeof etiquetas;

/** The printer that the user gave a use. Without one he is told. */
export async function impresoraPara(uso: Uso): Promise<Impresora | undefined> {
  const impresora = await impresoraDe(uso).catch(() => undefined);
  if (!impresora) avisarError('No se ha encontrado una Impresora agregada al dispositivo!');
  return impresora;
}

interface Envio {
  caja: Caja;
  cuales: Etiqueta[];
  impresora: Impresora;
  /** How many milliseconds a printer without a cable has for a label before it gets the next one. */
  pausa?: number;
  enRed?: typeof imprimir_network_monit_linea;
  /** What follows for each label that came out. */
  alImprimir(): Promise<boolean>;
}

/**
 * Prints labels of a box, all made from the record as it is now. A network printer gets them at once, any other one after
 * the other. True when all came out.
 */
export async function imprimirEtiquetas(envio: Envio): Promise<boolean> {
  const { caja, cuales, impresora, pausa = 0, enRed = imprimir_network_monit_linea, alImprimir } = envio;
  let textos: string[];
  try {
    textos = cuales.map((cual) => etiquetas[cual](caja, ajustesEtiqueta()));
  } catch (error) {
    avisarError((error as Error).message);
    return false;
  }
  const sinCable = impresora.tipo === 'bluetooth';
  const imprimir = async (zpl: string): Promise<boolean> =>
    (sinCable
      ? await imprimir_bluethoo_monit_linea(paraImpresora(zpl), impresora.printer)
      : await enRed(zpl, caja.numero, impresora.printer)) && alImprimir();
  if (!sinCable) return (await Promise.all(textos.map(imprimir))).every(Boolean);
  let bien = true;
  for (const [n, zpl] of textos.entries()) {
    const [impresa] = await Promise.all([imprimir(zpl), n < textos.length - 1 && sleep(pausa)]);
    bien &&= impresa;
  }
  return bien;
}
