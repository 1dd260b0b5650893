import { enMarcha } from '../shell/escritura.reglas.ts';
import { alTomar, conSuelta, dudosaHasta, type Saldo } from './cola.reglas.ts';
import { dosDecimales } from './ingreso.reglas.ts';

/** What became of a quantity. */
export interface Respuesta {
  /** Why the server refuses it, empty when it took it. Without an answer there is none. */
  motivo?: string;
  /** Until when it may take it all the same, where nobody knows whether it did. */
  hasta?: number;
}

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
    (antes, { cambio }) =>
      'mas' in cambio ? String(dosDecimales(Number(antes) + cambio.mas)) : cambio.total,
    cantidad,
  );

/** So many quantities are under way at once. Browsers have six lines to a server; the user's next tap finds one free. */
const aLaVez = 4;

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
  #detenida = false;
  /** Wakes those that wait to send again. */
  #dormidas: (() => void)[] = [];
  #esperan: (() => void)[] = [];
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

  /** Until when the server may get another quantity than it is to have. */
  get dudosaHasta(): number {
    return Math.max(0, ...this.#lineas.map((linea) => dudosaHasta(linea) ?? 0));
  }

  /** Changes a line. The result is why the server refuses it, or the empty text. */
  cambiar(linea: number, cambio: Cambio): Promise<string> {
    return new Promise((listo) => {
      this.#lineas[linea]?.cambios.push({ cambio, listo });
      this.#alCambiar();
      this.#seguir();
    });
  }

  /** Waits until the server knows of everything, or doesn't answer. True when there is nothing left to send. */
  async terminar(): Promise<boolean> {
    if (this.porEnviar && !this.#detenida) {
      this.#despertar();
      await new Promise<void>((listo) => this.#esperan.push(listo));
    }
    return !this.porEnviar;
  }

  /**
   * The same, until nothing that left before can take its place any more either: `esperarHasta` waits so long. What is
   * changed meanwhile goes along. False also when the server refuses some of it.
   */
  async reposar(esperarHasta: (hasta: number) => Promise<unknown>): Promise<boolean> {
    const antes = this.#negados;
    let hasta: number;
    do {
      if (!(await this.terminar()) || this.#negados > antes) return false;
      hasta = this.dudosaHasta;
      await esperarHasta(hasta);
    } while (this.porEnviar || this.#negados > antes || this.dudosaHasta > hasta);
    return true;
  }

  /**
   * Sends once more what the server is to have of each line where something else may have taken its place. False when it
   * refuses something, which `alRechazar` is told, or doesn't answer.
   */
  async asentar(alRechazar: (linea: number, motivo: string) => void): Promise<boolean> {
    let tomadas = true;
    for (const [n, linea] of this.#lineas.entries()) {
      if (linea.tiene === undefined || dudosaHasta(linea) === undefined) continue;
      const motivo = await this.#mandar(linea, n, linea.tiene);
      if (motivo === undefined) return false;
      if (motivo) alRechazar(n, motivo);
      tomadas &&= !motivo;
    }
    return tomadas;
  }

  /** Keeps back what the server doesn't have yet, until it may go on. */
  detener(): void {
    this.#detenida = true;
    this.#despertar();
    this.#avisar();
  }

  seguir(): void {
    this.#detenida = false;
    this.#seguir();
  }

  #despertar(): void {
    for (const seguir of this.#dormidas.splice(0)) seguir();
  }

  #avisar(): void {
    for (const listo of this.#esperan.splice(0)) listo();
  }

  #seguir(): void {
    for (const [n, linea] of this.#lineas.entries()) {
      if (this.#detenida || this.#enCamino === aLaVez) return;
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
    while (linea.cambios.length && !this.#detenida) {
      const tanda = linea.cambios.slice(0, deUnoEnUno ? 1 : undefined);
      const cantidad = aplicar(tanda, linea.cantidad);
      const motivo = await this.#mandar(linea, n, cantidad);
      // Its document was left, or is being annulled and may refuse it for that alone.
      if (this.#detenida) return;
      if (motivo === undefined) await this.#descansar();
      // Some of them may fit without the others.
      else if (motivo && tanda.length > 1) deUnoEnUno = true;
      else {
        linea.cambios.splice(0, tanda.length);
        if (motivo) this.#negados++;
        else linea.cantidad = cantidad;
        for (const { listo } of tanda) listo(motivo);
        if (!this.porEnviar) this.#avisar();
        this.#alCambiar();
      }
    }
  }

  /** The result is why the server refuses a quantity, the empty text when it took it, and nothing without an answer. */
  async #mandar(linea: Linea, n: number, cantidad: string): Promise<string | undefined> {
    const { sueltas } = linea;
    const salio = Date.now();
    // Whoever comes back after the device ended the app must know that it left.
    linea.sueltas = conSuelta(sueltas, cantidad, salio + enMarcha);
    this.#alCambiar();
    const { motivo, hasta } = await this.#enviar(n, cantidad);
    this.sinRespuesta = motivo === undefined;
    linea.sueltas = hasta === undefined ? sueltas : conSuelta(sueltas, cantidad, hasta);
    if (motivo === '') Object.assign(linea, alTomar(linea, cantidad, salio));
    return motivo;
  }

  async #descansar(): Promise<void> {
    this.#alCambiar();
    this.#avisar();
    await new Promise<void>((seguir) => {
      this.#dormidas.push(seguir);
      setTimeout(() => this.#despertar(), this.#pausa);
    });
  }
}
