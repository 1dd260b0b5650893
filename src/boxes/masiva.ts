import './masiva.css';
import { html, render } from 'lit-html';
import { borrador } from '../shell/borrador.ts';
import { avisoResultado, confirmar, dialogo } from '../shell/dialogs/dialogos.ts';
import { enFila } from '../shell/enfila.ts';
import { sinRepetir } from '../shell/espera.ts';
import { elemento } from '../shell/fragmento.ts';
import { cuantos } from '../shell/numeros.ts';
import { type EtiquetaLote, send_printer_php } from '../shell/printing/etiquetas.ts';
import { sesion } from '../shell/sesion.ts';
import { type LugarCaja, RecuperaInfoCaja } from './caja.datos.ts';
import { etiquetaPrincipal, paraImpresora } from './etiquetas.reglas.ts';
import { ajustesEtiqueta, avisarError, impresoraPara } from './impresion.ts';
import { type Corrida, type FilaMasiva, pendientes, porHallar, vistaMasiva } from './masiva.vistas.ts';
import { cajasDe, mismaCaja, packingDe } from './monitor.reglas.ts';

/** The packing whose boxes are printed, as it was when the run began. */
interface Encargo extends Omit<LugarCaja, 'caja'> {
  titulo: string;
  masiva: string;
  /** Has the server note a box as labelled. The result is what its user must hear of that. */
  anotar(caja: LugarCaja): Promise<string>;
}

type Packing = Omit<Encargo, 'masiva' | 'anotar'>;

/** Names a packing on this device. */
const claveDe = ({ tipo, empresa, titulo }: Packing) => [tipo, empresa, titulo].join(' ');

const panel = elemento(html`<div id="modalFlotPrinterMasiv"></div>`);
let encargo: Encargo;
let corrida: Corrida | undefined;

export const imprimiendo = (): boolean => corrida?.enCurso ?? false;

/** The boxes of runs that left some without their labels, by their packings, until one leaves none. */
const guardadas = borrador<Record<string, FilaMasiva[]>>('lotes', 'id_emp_kiv');
let anteriores: Promise<Record<string, FilaMasiva[]>> | undefined;

const leerAnteriores = () => {
  anteriores ??= guardadas.leer().then((todas = {}) => todas);
  return anteriores;
};

async function guardar({ clave, filas }: Corrida): Promise<void> {
  const todas = await leerAnteriores();
  if (filas.some(({ estado }) => estado !== 'OK')) todas[clave] = filas;
  else delete todas[clave];
  await guardadas.guardar(todas);
}

/** Its label is out, or its user says so. */
const conEtiqueta = { estado: 'OK', nota: '', dudosa: false, marcada: false } as const;
const sinEtiqueta = { ...conEtiqueta, estado: 'ERROR' } as const;

/** Notes that a box got its label by itself, where a run had left some without. */
export async function etiquetada(packing: Packing, caja: string): Promise<void> {
  const todas = await leerAnteriores();
  const filas = todas[claveDe(packing)];
  if (!filas) return;
  const fila = filas.find((una) => mismaCaja(una.caja, caja));
  if (fila) Object.assign(fila, conEtiqueta);
  // It was packed after the run.
  else filas.push({ caja, packing: packing.packing, ...conEtiqueta });
  dibujar();
  await guardadas.guardar(todas);
}

let porDibujar = false;

/** Draws what changed, once however much that is. */
function dibujar(): void {
  if (porDibujar) return;
  porDibujar = true;
  requestAnimationFrame(() => {
    porDibujar = false;
    if (corrida) render(vistaMasiva(corrida, { imprimir: repetir, todas, hallar, alMarcar: dibujar }), panel);
  });
}

function mostrar(): void {
  dibujar();
  // A code that is read meanwhile goes to the monitor, and leaves the list where it is.
  if (!panel.closest('dialog[open]')) dialogo(html`${panel}`, 'corrida aviso', { firme: true });
}

/** Those without a label come first. */
const porFaltar = (una: FilaMasiva, otra: FilaMasiva) =>
  Number(una.estado === 'OK') - Number(otra.estado === 'OK') || Number(una.caja) - Number(otra.caja);

/** Prints the labels of all boxes of a packing. Where a run left some without, its user first sees which are so now. */
export async function printer_data_masivo(packing: Encargo): Promise<void> {
  if (imprimiendo()) {
    mostrar();
    return void avisoResultado('warning', 'Espera a que terminen las etiquetas que se están imprimiendo.');
  }
  const clave = claveDe(packing);
  const anteriores = await leerAnteriores();
  // A hasty finger taps twice.
  if (imprimiendo()) return;
  const antes = anteriores[clave];
  const cajas = cajasDe(packing.masiva);
  // Those that were packed since the packing was opened aren't in its list yet.
  for (const { caja, estado } of antes ?? [])
    if (estado === 'OK' && !cajas.some((una) => mismaCaja(una, caja))) cajas.push(caja);
  const filas: FilaMasiva[] = cajas.map((caja) => ({
    packing: packing.packing,
    ...sinEtiqueta,
    ...antes?.find((una) => mismaCaja(una.caja, caja)),
    caja,
    marcada: false,
  }));
  encargo = packing;
  corrida = { clave, titulo: packing.titulo, filas, porBuscar: 0, buscadas: 0, enCurso: false };
  if (!antes) return todas();
  anteriores[clave] = filas.sort(porFaltar);
  const completa = 'Todas las cajas ya tienen su etiqueta. ¿Quieres imprimirlas otra vez?';
  if (filas.some(({ estado }) => estado !== 'OK')) mostrar();
  else if (await confirmar(completa, 'Imprimir')) await imprimirTodas();
}

const imprimirTodas = async () => corrida && imprimir(corrida, [...corrida.filas]);

/** Asks first: a packing may have hundreds of boxes, and what the printer has can't be called back. */
const todas = sinRepetir(async () => {
  const etiquetas = corrida?.filas.length;
  const pregunta = etiquetas && `¿Imprimir ${cuantos(etiquetas, 'etiqueta')}?`;
  if (pregunta && (await confirmar(pregunta, 'Imprimir'))) await imprimirTodas();
});

async function repetir(): Promise<void> {
  if (!corrida || imprimiendo()) return;
  const otras = pendientes(corrida);
  const dudosas = otras.filter(({ dudosa }) => dudosa).length;
  const aviso = `Cajas de las que no se sabe si su etiqueta salió: ${dudosas}. Revisa antes de imprimir otra vez.`;
  if (!dudosas || (await confirmar(aviso, 'Imprimir'))) await imprimir(corrida, otras);
}

/** Takes the word of a user who has found labels that nobody told of. */
async function hallar(): Promise<void> {
  if (!corrida || imprimiendo()) return;
  const halladas = porHallar(corrida);
  const pregunta = `Cajas sin respuesta: ${halladas.length}. ¿Salieron sus etiquetas?`;
  if (!halladas.some(({ marcada }) => marcada) && !(await confirmar(pregunta, 'Sí', 'No'))) return;
  for (const fila of halladas) Object.assign(fila, conEtiqueta);
  dibujar();
  guardadas.guardar(await leerAnteriores());
  await marcar(encargo, halladas);
}

/** So many boxes at a time: the server has other users, and this one goes on working. */
const lineas = 4;

/** A label of the run, with the row that tells what becomes of it. */
interface Pedida extends EtiquetaLote {
  fila: FilaMasiva;
}

async function imprimir(actual: Corrida, filas: FilaMasiva[]): Promise<void> {
  if (!filas.length || imprimiendo()) return;
  for (const fila of filas) Object.assign(fila, sinEtiqueta);
  Object.assign(actual, { porBuscar: filas.length, buscadas: 0, enCurso: true });
  const suyo = encargo;
  mostrar();
  try {
    const etiquetas: Pedida[] = [];
    const buscar = async (fila: FilaMasiva) => {
      const etiqueta = await componer(suyo, fila);
      if (etiqueta) etiquetas.push(etiqueta);
      actual.buscadas++;
      dibujar();
      // Without a result the other boxes would be left out.
      return true;
    };
    await enFila(filas, buscar, lineas);
    actual.filas.sort(porFaltar);
    etiquetas.sort((a, b) => Number(a.vNumcaja) - Number(b.vNumcaja));
    await enviar(actual, suyo, etiquetas, filas);
  } finally {
    actual.enCurso = false;
    actual.filas.sort(porFaltar);
    guardar(actual);
    mostrar();
  }
}

/** The label of a box; nothing after its row says why there is none. */
async function componer({ packing, empresa, tipo }: Encargo, fila: FilaMasiva): Promise<Pedida | undefined> {
  const lugar = { packing, caja: fila.caja, empresa, tipo };
  const registro = await RecuperaInfoCaja(lugar, { callada: true, limite: 60_000 });
  if (registro === undefined || typeof registro === 'string') {
    fila.nota = registro ?? 'El servidor no respondió';
    return undefined;
  }
  try {
    const { numero } = registro;
    const suyo = packingDe(registro, tipo, packing);
    const zpl = etiquetaPrincipal({ ...registro, packing: suyo }, ajustesEtiqueta());
    Object.assign(fila, { caja: numero, packing: suyo });
    return { vNumcaja: numero, label: btoa(paraImpresora(zpl)), fila };
  } catch (error) {
    fila.nota = (error as Error).message;
    return undefined;
  }
}

/** Slow printers get fewer labels at once. */
const porLote = () => (Number(sesion.leer('speed_print')) < 6 ? 20 : 50);

async function enviar(
  actual: Corrida,
  suyo: Encargo,
  etiquetas: Pedida[],
  filas: FilaMasiva[],
): Promise<void> {
  const impresora = await impresoraPara('line_masiv');
  const marcas: Promise<void>[] = [];
  const cuantas = porLote();
  let avisado = false;
  for (let desde = 0; desde < etiquetas.length; desde += cuantas) {
    const lote = etiquetas.slice(desde, desde + cuantas);
    const suyas = lote.map(({ fila }) => fila);
    // Should the app end now, nobody would know of them.
    for (const fila of suyas) fila.dudosa = true;
    await guardar(actual);
    const { impresas, motivo } = await send_printer_php(
      lote.map(({ vNumcaja, label }) => ({ vNumcaja, label })),
      impresora?.printer ?? '',
    );
    for (const fila of suyas) {
      if (impresas?.includes(fila.caja)) fila.estado = 'OK';
      else if (impresas) fila.nota = 'No se imprimió';
      fila.dudosa = !impresas;
    }
    if (motivo) avisarError(motivo);
    avisado ||= motivo !== undefined;
    dibujar();
    marcas.push(marcar(suyo, suyas));
  }
  const faltan = filas.filter(({ estado }) => estado !== 'OK').length;
  if (!faltan) avisoResultado('success', `Impresión de Caja #${etiquetas.at(-1)?.fila.caja} correctamente`);
  else if (!avisado) avisarError(`Cajas sin etiqueta: ${faltan}`);
  await Promise.all(marcas);
}

/** Has the server note those of some boxes that have their labels. */
async function marcar({ anotar, empresa, tipo }: Encargo, filas: FilaMasiva[]): Promise<void> {
  const impresas = filas.filter(({ estado }) => estado === 'OK');
  const anotarUna = ({ packing, caja }: FilaMasiva) => anotar({ packing, caja, empresa, tipo });
  const motivo = (await enFila(impresas, anotarUna, lineas))?.find(Boolean);
  if (motivo) avisarError(motivo);
}
