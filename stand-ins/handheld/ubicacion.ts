import type { ConfiguracionUbicacion, Posicion, ServicioUbicacion } from '../../src/platform/puente.ts';

/** What the device measures of itself at one moment. */
export interface Medida extends Omit<Posicion, 'momento'> {
  /** Metres above the sea. */
  altitud?: number;
  /** Metres a second. */
  velocidad?: number;
  /** Degrees from north. */
  rumbo?: number;
}

/**
 * One position as it is sent, with the configuration's extra fields beside these. A batch is a JSON array of
 * them, the oldest first. One that was sent but not confirmed comes again under the same `id`.
 */
export interface Registro extends Required<Medida> {
  id: string;
  /** ISO date and time in UTC. */
  fecha: string;
  /** Percent. */
  bateria: number;
  enCarga: boolean;
  [extra: string]: string | number | boolean;
}

export interface Lote {
  fecha: string;
  cantidad: number;
  ultimo?: Registro;
  /** Status of the server's answer; 0 when none came. */
  estado: number;
}

/** Outlives pages: the service goes on with it wherever the app is. */
export interface EstadoUbicacion {
  activo: boolean;
  configuracion?: ConfiguracionUbicacion;
  /** Where the last position was recorded; the next one must lie far enough from it. */
  ultima?: Posicion;
  pendientes: Registro[];
  /** The last batches sent, the newest first. */
  lotes: Lote[];
}

interface Entorno {
  estado(): EstadoUbicacion;
  guardar(cambios: Partial<EstadoUbicacion>): void;
  medida(): Medida;
  hayPermiso(): boolean;
}

const esperaTrasFallo = 10_000;
const lotesVisibles = 20;
const unDia = 24 * 60 * 60 * 1000;

/** Records the positions of a moving device and posts them, over and over until the server has taken them. */
export class ServicioPosiciones implements ServicioUbicacion {
  readonly #entorno: Entorno;
  #enviando = false;
  #reintento: ReturnType<typeof setTimeout> | undefined;

  constructor(entorno: Entorno) {
    this.#entorno = entorno;
    window.addEventListener('online', () => this.enviar());
  }

  async configurar(configuracion: ConfiguracionUbicacion): Promise<{ activo: boolean }> {
    this.#entorno.guardar({ configuracion });
    this.enviar();
    return { activo: this.#entorno.estado().activo };
  }

  async iniciar(): Promise<void> {
    this.#exigirPermiso();
    this.#entorno.guardar({ activo: true });
    this.#registrar();
  }

  async detener(): Promise<void> {
    this.#entorno.guardar({ activo: false });
  }

  async actual(): Promise<Posicion> {
    this.#exigirPermiso();
    const { latitud, longitud, precision } = this.#entorno.medida();
    return { latitud, longitud, precision };
  }

  alMover(): void {
    const { activo, configuracion, ultima } = this.#entorno.estado();
    const lejos = !ultima || metros(ultima, this.#entorno.medida()) >= (configuracion?.distancia ?? 0);
    if (activo && lejos) this.#registrar();
  }

  #exigirPermiso() {
    if (!this.#entorno.hayPermiso()) throw new Error('The user does not allow the location');
  }

  #registrar() {
    const { configuracion, pendientes } = this.#entorno.estado();
    if (!configuracion) return;
    const { diasGuardados, registrosGuardados, extras } = configuracion;
    const ahora = Date.now();
    const nuevo: Registro = {
      precision: 5,
      altitud: 0,
      velocidad: 0,
      rumbo: 0,
      ...this.#entorno.medida(),
      id: crypto.randomUUID(),
      fecha: new Date(ahora).toISOString(),
      bateria: 80,
      enCarga: false,
      ...extras,
    };
    const vigentes = pendientes.filter(({ fecha }) => ahora - Date.parse(fecha) < diasGuardados * unDia);
    this.#entorno.guardar({ ultima: nuevo, pendientes: [...vigentes, nuevo].slice(-registrosGuardados) });
    this.enviar();
  }

  /** Posts what waits, if nothing is on its way already. */
  async enviar(): Promise<void> {
    const { configuracion, pendientes } = this.#entorno.estado();
    if (this.#enviando || !configuracion?.envioAutomatico || !pendientes.length) return;
    clearTimeout(this.#reintento);
    this.#enviando = true;
    const registros = configuracion.porLotes ? pendientes : pendientes.slice(0, 1);
    const estado = await publicar(configuracion, registros);
    this.#enviando = false;

    const tomado = estado >= 200 && estado < 300;
    const enviados = new Set(tomado ? registros.map(({ id }) => id) : []);
    const { pendientes: ahora, lotes } = this.#entorno.estado();
    const lote = {
      fecha: new Date().toISOString(),
      cantidad: registros.length,
      ultimo: registros.at(-1),
      estado,
    };
    this.#entorno.guardar({
      pendientes: ahora.filter(({ id }) => !enviados.has(id)),
      lotes: [lote, ...lotes].slice(0, lotesVisibles),
    });
    if (tomado) this.enviar();
    else this.#reintento = setTimeout(() => this.enviar(), esperaTrasFallo);
  }
}

async function publicar(
  { direccion, metodo }: ConfiguracionUbicacion,
  registros: Registro[],
): Promise<number> {
  try {
    const respuesta = await fetch(direccion, {
      method: metodo,
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(registros),
    });
    return respuesta.status;
  } catch {
    return 0;
  }
}

function metros(a: Posicion, b: Posicion): number {
  const radianes = Math.PI / 180;
  const alto = (b.latitud - a.latitud) * radianes;
  const ancho = (b.longitud - a.longitud) * radianes * Math.cos(((a.latitud + b.latitud) / 2) * radianes);
  return Math.hypot(alto, ancho) * 6_371_000;
}
