import { enMarcha } from '../shell/escritura.reglas.ts';
import { alTomar, conSuelta, dudosaHasta, type Saldo } from './cola.reglas.ts';
import { masCantidad } from './ingreso.reglas.ts';

/**
 * What became of a quantity: why the server refuses it, with the empty text when it took it, or until when it may still
 * take it where no answer came.
 */
export type Respuesta = { motivo: string } | { hasta: number };

/** Sends the whole quantity of a line. */
export type Envio = (linea: number, cantidad: string) => Promise<Respuesta>;

/** What a change makes of the quantity that the server has: so much more, or another one. */
export type Cambio = { mas: number } | { total: string };

/** A line as its user sees it: what was counted and is on the server, what isn't yet, and what that will make of it. */
interface LineaEnCola extends Saldo {
  cantidad: string;
  cambios: Cambio[];
  quedara: string;
}

interface Linea extends Saldo {
  cantidad: string;
  cambios: { cambio: Cambio; listo(motivo: string): void }[];
  enCamino: boolean;
}

const aplicar = (cambios: Linea['cambios'], cantidad: string) =>
  cambios.reduce(
    (antes, { cambio }) => ('mas' in cambio ? masCantidad(cambio.mas)(antes) : cambio.total),
    cantidad,
  );

/** Browsers have six lines to a server; the user's next tap finds one free. */
const lineasLibres = 4;

/**
 * Quantities that the server keeps and that change faster than it answers. Each change builds on what the server took
 * last, in the order in which they were made: none is lost, and none counts twice. As what is sent is always the whole
 * quantity, those that have gathered go together, and what got no answer is sent again.
 */
export class Cola {
  readonly #lineas: Linea[];
  readonly #enviar: Envio;
  readonly #alCambiar: () => void;
  readonly #pausa: number;
  #enCamino = 0;
  #cerrada = false;
  #detenida = false;
  /** Wakes those that wait to send again. */
  #dormidas: (() => void)[] = [];
  #esperan: ((respondio: boolean) => void)[] = [];
  #negados = 0;

  /** The last attempt got no answer. */
  sinRespuesta = false;

  constructor(
    lineas: Omit<LineaEnCola, 'cambios' | 'quedara'>[],
    enviar: Envio,
    alCambiar: () => void,
    pausa = 3000,
  ) {
    // One that an older version kept has nothing under way.
    this.#lineas = lineas.map(({ cantidad, tiene, sueltas = [] }) => ({
      cantidad,
      tiene,
      sueltas,
      cambios: [],
      enCamino: false,
    }));
    this.#enviar = enviar;
    this.#alCambiar = alCambiar;
    this.#pausa = pausa;
  }

  get lineas(): LineaEnCola[] {
    return this.#lineas.map(({ cantidad, tiene, sueltas, cambios }) => ({
      cantidad,
      tiene,
      sueltas,
      cambios: cambios.map(({ cambio }) => cambio),
      quedara: aplicar(cambios, cantidad),
    }));
  }

  get porEnviar(): number {
    return this.#lineas.reduce((suma, { cambios }) => suma + cambios.length, 0);
  }

  /** Changes a line. The result is why the server refuses it, or the empty text. */
  cambiar(linea: number, cambio: Cambio): Promise<string> {
    return new Promise((listo) => {
      this.#lineas[linea]?.cambios.push({ cambio, listo });
      this.#alCambiar();
      this.#seguir();
    });
  }

  /** Until when the server may get another quantity than it is to have. */
  get dudosaHasta(): number {
    return Math.max(0, ...this.#lineas.map((linea) => dudosaHasta(linea) ?? 0));
  }

  /**
   * Sends once more what the server is to have of each line where something else may have taken its place. False when it
   * refuses something, which `alRechazar` is told, or doesn't answer.
   */
  async asentar(alRechazar: (linea: number, motivo: string) => void): Promise<boolean> {
    if (!(await this.terminar())) return false;
    for (const [n, linea] of this.#lineas.entries()) {
      if (dudosaHasta(linea) === undefined) continue;
      this.cambiar(n, { total: linea.tiene ?? '' }).then((motivo) => motivo && alRechazar(n, motivo));
    }
    return this.terminar();
  }

  /**
   * Waits until the server has everything. False when it refused some of it, and as soon as it doesn't answer: only then
   * is there something left to send.
   */
  async terminar(): Promise<boolean> {
    if (this.#cerrada) return false;
    if (!this.porEnviar) return true;
    this.#despertar();
    const antes = this.#negados;
    const respondio = await new Promise<boolean>((listo) => this.#esperan.push(listo));
    return respondio && this.#negados === antes;
  }

  /** Keeps back what hasn't left, until it may go on. */
  detener(): void {
    this.#detenida = true;
  }

  seguir(): void {
    this.#detenida = false;
    this.#seguir();
  }

  /** Gives up what the server doesn't have yet. */
  cerrar(): void {
    this.#cerrada = true;
    this.#despertar();
    this.#avisar(false);
  }

  #despertar(): void {
    for (const seguir of this.#dormidas.splice(0)) seguir();
  }

  #avisar(respondio: boolean): void {
    for (const listo of this.#esperan.splice(0)) listo(respondio);
  }

  #seguir(): void {
    for (const [n, linea] of this.#lineas.entries()) {
      if (this.#cerrada || this.#detenida || this.#enCamino === lineasLibres) return;
      if (linea.enCamino || !linea.cambios.length) continue;
      linea.enCamino = true;
      this.#enCamino++;
      this.#llevar(linea, n).finally(() => {
        linea.enCamino = false;
        this.#enCamino--;
        this.#seguir();
      });
    }
  }

  async #llevar(linea: Linea, n: number): Promise<void> {
    let deUnoEnUno = false;
    while (linea.cambios.length && !this.#cerrada && !this.#detenida) {
      const tanda = linea.cambios.slice(0, deUnoEnUno ? 1 : undefined);
      const cantidad = aplicar(tanda, linea.cantidad);
      const { sueltas } = linea;
      const salio = Date.now();
      // Whoever comes back after the device ended the app must know that it left.
      linea.sueltas = conSuelta(sueltas, cantidad, salio + enMarcha);
      this.#alCambiar();
      const respuesta = await this.#enviar(n, cantidad);
      const motivo = 'motivo' in respuesta ? respuesta.motivo : undefined;
      linea.sueltas = 'hasta' in respuesta ? conSuelta(sueltas, cantidad, respuesta.hasta) : sueltas;
      // A document that is being annulled may refuse it for that alone.
      if (this.#cerrada || (this.#detenida && motivo)) return;
      this.sinRespuesta = motivo === undefined;
      if (motivo === undefined) await this.#descansar();
      // Some of them may fit without the others.
      else if (motivo && tanda.length > 1) deUnoEnUno = true;
      else {
        linea.cambios.splice(0, tanda.length);
        if (motivo) this.#negados++;
        else Object.assign(linea, { cantidad }, alTomar(linea, cantidad, salio));
        for (const { listo } of tanda) listo(motivo);
        if (!this.porEnviar) this.#avisar(true);
        this.#alCambiar();
      }
    }
  }

  async #descansar(): Promise<void> {
    this.#alCambiar();
    this.#avisar(false);
    await new Promise<void>((seguir) => {
      this.#dormidas.push(seguir);
      setTimeout(() => this.#despertar(), this.#pausa);
    });
  }
}
