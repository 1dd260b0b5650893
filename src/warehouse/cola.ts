import { masCantidad } from './ingreso.reglas.ts';

/**
 * Sends the whole quantity of a line. The result is why the server refuses it, the empty text when it took it, and
 * nothing when no answer came.
 */
export type Envio = (linea: number, cantidad: string) => Promise<string | undefined>;

/** What a change makes of the quantity that the server has: so much more, or another one. */
export type Cambio = { mas: number } | { total: string };

/** A line as its user sees it: what the server has, what it hasn't yet, and what that will make of it. */
interface LineaEnCola {
  cantidad: string;
  cambios: Cambio[];
  quedara: string;
  /** The server may have another quantity, or get one: a change was given up without an answer. */
  dudosa: boolean;
}

interface Linea extends Pick<LineaEnCola, 'cantidad' | 'dudosa'> {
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
  /** Wakes those that wait to send again. */
  #dormidas: (() => void)[] = [];
  #esperan: ((respondio: boolean) => void)[] = [];
  #negados = 0;

  /** The last attempt got no answer. */
  sinRespuesta = false;

  constructor(
    lineas: Pick<LineaEnCola, 'cantidad' | 'dudosa' | 'cambios'>[],
    enviar: Envio,
    alCambiar: () => void,
    pausa = 3000,
  ) {
    this.#lineas = lineas.map(({ cantidad, dudosa, cambios }) => ({
      cantidad,
      // What was on its way when the app ended.
      dudosa: dudosa || cambios.length > 0,
      cambios: [],
      enCamino: false,
    }));
    this.#enviar = enviar;
    this.#alCambiar = alCambiar;
    this.#pausa = pausa;
  }

  get lineas(): LineaEnCola[] {
    return this.#lineas.map(({ cantidad, dudosa, cambios }) => ({
      cantidad,
      dudosa,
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

  /**
   * Sends the total of each doubtful line once more: what was given up may have been done after a newer request.
   * False when the server refuses something, which `alRechazar` is told, or doesn't answer.
   */
  async asentar(alRechazar: (linea: number, motivo: string) => void): Promise<boolean> {
    if (!(await this.terminar())) return false;
    for (const [n, { cantidad, dudosa }] of this.#lineas.entries())
      if (dudosa) this.cambiar(n, { total: cantidad }).then((motivo) => motivo && alRechazar(n, motivo));
    return this.terminar();
  }

  /**
   * Waits until the server has everything. False when it refused some of it, and as soon as it doesn't answer: only then
   * is there something left to send.
   */
  async terminar(): Promise<boolean> {
    if (!this.porEnviar) return true;
    this.#despertar();
    const antes = this.#negados;
    const respondio = await new Promise<boolean>((listo) => this.#esperan.push(listo));
    return respondio && this.#negados === antes;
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
      if (this.#cerrada || this.#enCamino === lineasLibres) return;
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
    while (linea.cambios.length && !this.#cerrada) {
      const tanda = linea.cambios.slice(0, deUnoEnUno ? 1 : undefined);
      const cantidad = aplicar(tanda, linea.cantidad);
      const motivo = await this.#enviar(n, cantidad);
      if (this.#cerrada) return;
      this.sinRespuesta = motivo === undefined;
      if (motivo === undefined) {
        linea.dudosa = true;
        await this.#descansar();
      }
      // Some of them may fit without the others.
      else if (motivo && tanda.length > 1) deUnoEnUno = true;
      else {
        linea.cambios.splice(0, tanda.length);
        if (motivo) this.#negados++;
        else linea.cantidad = cantidad;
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
