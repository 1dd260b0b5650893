import { avisoResultado } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { codigoLegible } from '../shell/gs1.ts';
import { type Fallo, imprimirEtiqueta } from '../shell/printing/etiquetas.ts';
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

/** What a code that led to no box is called. */
export const nombreCodigo = (leido: string): string => `Código ${codigoLegible(leido)}`;

/** Tells what went wrong to people who look at the box and not at the screen. True when one says that he has read it. */
export function avisarError(motivo: string, detalle = ''): Promise<boolean> {
  avisoVoz('Error');
  return avisoResultado('error', motivo, detalle);
}

const etiquetas = { principal: etiquetaPrincipal, cliente: etiquetaCliente };
export type Etiqueta = keyof typeof etiquetas;

export const sinImpresora = '¡No se ha encontrado una Impresora agregada al dispositivo!';

/** There may be one that serves other uses. */
export const comoAsignarla = 'Asigna una impresora a esta tarea en Ajustes, “Impresoras de etiquetas”.';

/** The printer that the user gave a use, if he did. */
export const impresoraPara = (uso: Uso): Promise<Impresora | undefined> =>
  impresoraDe(uso).catch(() => undefined);

interface Envio {
  caja: Caja;
  cuales: Etiqueta[];
  impresora: Impresora;
  /** How many milliseconds a printer without a cable has for a label before it gets the next one. */
  pausa?: number;
}

/** What became of a box's labels. */
export interface Salida {
  impresas: Etiqueta[];
  /** Why the first of the others isn't out. */
  fallo?: Fallo;
}

/**
 * Prints labels of a box, all made from the record as it is now. A network printer gets them at once, any other one after
 * the other. Nobody is told yet: to the user they are one.
 */
export async function imprimirEtiquetas({ caja, cuales, impresora, pausa = 0 }: Envio): Promise<Salida> {
  let textos: string[];
  try {
    textos = cuales.map((cual) => etiquetas[cual](caja, ajustesEtiqueta()));
  } catch (error) {
    return { impresas: [], fallo: { motivo: (error as Error).message } };
  }
  if (impresora.tipo === 'network') {
    const fallos = await Promise.all(textos.map((zpl) => imprimirEtiqueta(impresora, zpl, caja.numero)));
    return {
      impresas: cuales.filter((_, n) => !fallos[n]),
      // One that may be out has to be looked for.
      fallo: fallos.find((uno) => uno?.dudosa) ?? fallos.find(Boolean),
    };
  }
  for (const [n, zpl] of textos.entries()) {
    const ultima = n === textos.length - 1;
    const [fallo] = await Promise.all([
      imprimirEtiqueta(impresora, paraImpresora(zpl), caja.numero),
      !ultima && sleep(pausa),
    ]);
    if (fallo) return { impresas: cuales.slice(0, n), fallo };
  }
  return { impresas: cuales };
}

const nombres = { principal: 'la etiqueta principal', cliente: 'la etiqueta del cliente' };

/** What a box lacks, in words. */
export const loQueFalta = (faltan: Etiqueta[], { dudosa = false } = {}): string =>
  `${dudosa ? 'Revisa si salió' : 'Falta'} ${faltan.map((una) => nombres[una]).join(' y ')}.`;
