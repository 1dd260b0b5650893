import './masiva.css';
import { html, render } from 'lit-html';
import { avisoResultado, confirmar, dialogo } from '../shell/dialogs/dialogos.ts';
import { elemento } from '../shell/fragmento.ts';
import { type EtiquetaLote, send_printer_php } from '../shell/printing/etiquetas.ts';
import { impresoraDe } from '../shell/printing/impresoras.ts';
import { sesion } from '../shell/sesion.ts';
import { type LugarCaja, marcarEtiquetada, RecuperaInfoCaja } from './caja.datos.ts';
import { etiquetaPrincipal, paraImpresora } from './etiquetas.reglas.ts';
import { ajustesEtiqueta, avisarError } from './impresion.ts';
import { type Corrida, type FilaMasiva, pendientes, vistaMasiva } from './masiva.vistas.ts';
import { cajasDe, packingDe } from './monitor.reglas.ts';

/** The packing whose boxes are printed, as it was when the run began. */
interface Encargo extends Omit<LugarCaja, 'caja'> {
  titulo: string;
  /** Hears of each box that is noted as labelled. */
  alMarcar(caja: LugarCaja): void;
}

const panel = elemento(html`<div id="modalFlotPrinterMasiv"></div>`);
let encargo: Encargo;
let corrida: Corrida | undefined;

export const imprimiendo = (): boolean => corrida?.enCurso ?? false;

let porDibujar = false;

/** Draws what changed, once however much that is. */
function dibujar(): void {
  if (porDibujar) return;
  porDibujar = true;
  requestAnimationFrame(() => {
    porDibujar = false;
    if (corrida) render(vistaMasiva(corrida, { imprimir: repetir, alMarcar: dibujar }), panel);
  });
}

function mostrar(): void {
  dibujar();
  // A code that is read meanwhile goes to the monitor.
  if (!panel.closest('dialog[open]')) dialogo(html`${panel}`, 'corrida aviso');
}

/** Prints the labels of all boxes of a packing. */
export async function printer_data_masivo(packing: Encargo & { masiva: string }): Promise<void> {
  if (imprimiendo()) {
    mostrar();
    return avisoResultado('warning', 'Espera a que terminen las etiquetas que se están imprimiendo.');
  }
  encargo = packing;
  await imprimir(cajasDe(packing.masiva));
}

async function repetir(): Promise<void> {
  if (!corrida || imprimiendo()) return;
  const otras = pendientes(corrida);
  const dudosas = otras.filter(({ dudosa }) => dudosa).length;
  const aviso = `De ${dudosas} cajas no se sabe si su etiqueta salió. Revísalas antes de imprimir otra vez.`;
  if (!dudosas || (await confirmar(aviso, 'Imprimir'))) await imprimir(otras.map(({ caja }) => caja));
}

/** Does something with each, four at a time: the server has other users, and this one goes on working. */
async function conCada<T>(lista: T[], hacer: (uno: T) => Promise<void>): Promise<void> {
  const siguientes = lista.values();
  const trabajar = async () => {
    for (const uno of siguientes) await hacer(uno);
  };
  await Promise.all(Array.from({ length: 4 }, trabajar));
}

/** A label of the run, with the row that tells what becomes of it. */
interface Pedida extends EtiquetaLote {
  fila: FilaMasiva;
  /** Where the server finds its box. */
  lugar: LugarCaja;
}

async function imprimir(cajas: string[]): Promise<void> {
  if (!cajas.length) return;
  const filas = cajas.map(
    (caja): FilaMasiva => ({ caja, estado: 'ERROR', nota: '', dudosa: false, marcada: false }),
  );
  const actual: Corrida = { titulo: encargo.titulo, filas, buscadas: 0, enCurso: true };
  const suyo = encargo;
  corrida = actual;
  mostrar();
  try {
    const etiquetas: Pedida[] = [];
    await conCada(filas, async (fila) => {
      const etiqueta = await componer(suyo, fila);
      if (etiqueta) etiquetas.push(etiqueta);
      actual.buscadas++;
      dibujar();
    });
    filas.sort((a, b) => Number(a.caja) - Number(b.caja));
    etiquetas.sort((a, b) => Number(a.vNumcaja) - Number(b.vNumcaja));
    await enviar(suyo, etiquetas);
  } finally {
    actual.enCurso = false;
    dibujar();
  }
}

/** The label of a box; nothing after its row says why there is none. */
async function componer({ packing, empresa, tipo }: Encargo, fila: FilaMasiva): Promise<Pedida | undefined> {
  const registro = await RecuperaInfoCaja({ packing, caja: fila.caja, empresa, tipo }, undefined, {
    callada: true,
    limite: 60_000,
  });
  if (registro === undefined || typeof registro === 'string') {
    fila.nota = registro ?? 'El servidor no respondió';
    return undefined;
  }
  try {
    const { numero } = registro;
    const suyo = packingDe(registro, tipo, packing);
    const zpl = etiquetaPrincipal({ ...registro, packing: suyo }, ajustesEtiqueta());
    fila.caja = numero;
    return {
      vNumcaja: numero,
      label: btoa(paraImpresora(zpl)),
      fila,
      lugar: { packing: suyo, caja: numero, empresa, tipo },
    };
  } catch (error) {
    fila.nota = (error as Error).message;
    return undefined;
  }
}

/** Slow printers get fewer labels at once. */
const porLote = () => (Number(sesion.leer('speed_print')) < 6 ? 20 : 50);

async function enviar(suyo: Encargo, etiquetas: Pedida[]): Promise<void> {
  const impresora = await impresoraDe('line_masiv').catch(() => undefined);
  const marcas: Promise<void>[] = [];
  const cuantas = porLote();
  for (let desde = 0; desde < etiquetas.length; desde += cuantas) {
    const lote = etiquetas.slice(desde, desde + cuantas);
    const impresas = await send_printer_php(
      lote.map(({ vNumcaja, label }) => ({ vNumcaja, label })),
      impresora?.printer ?? '',
    );
    for (const { fila } of lote) {
      if (impresas?.includes(fila.caja)) fila.estado = 'OK';
      else fila.nota = impresas ? 'No se imprimió' : 'Sin respuesta: revisa si salió';
      fila.dudosa = !impresas;
    }
    if (impresas?.length) mostrar();
    else dibujar();
    marcas.push(marcar(suyo, lote));
  }
  await Promise.all(marcas);
}

/** Notes the printed boxes of a batch as labelled. */
async function marcar({ alMarcar }: Encargo, lote: Pedida[]): Promise<void> {
  let motivo: string | undefined;
  await conCada(
    lote.filter(({ fila }) => fila.estado === 'OK'),
    async ({ fila, lugar }) => {
      const respuesta = await marcarEtiquetada(lugar, { callada: true });
      if (respuesta === 'OK') return alMarcar(lugar);
      fila.nota = 'Impresa, pero el servidor no lo anotó';
      motivo ??= respuesta;
      dibujar();
    },
  );
  if (motivo) avisarError(motivo);
}
