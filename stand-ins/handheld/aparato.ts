import type { OrigenFoto } from '../../src/platform/camara.ts';
import type {
  Aviso,
  OpcionesLectura,
  OpcionesOido,
  OyenteAvisos,
  Puente,
} from '../../src/platform/puente.ts';
import { ediciones } from '../../src/shell/ediciones.ts';
import { disco } from './archivos.ts';
import { bluetoothDeFabrica, type EstadoBluetooth } from './impresoras.ts';
import { type Forma, modelo, type Plataforma } from './modelos.ts';
import { type EstadoUbicacion, type Medida, ServicioPosiciones } from './ubicacion.ts';

export interface Opciones {
  /** `clave` of the edition table: it decides the package that the app finds itself in. */
  edicion: string;
  plataforma: Plataforma;
  forma: Forma;
  uuid: string;
  version: string;
  /** It sends the app's requests itself, through the server that the page is from. */
  conRed: boolean;
}

/** What the device remembers while the app goes from page to page, much of it asked for by the app. */
export interface Estado {
  /** When the app was installed, as a time. */
  instalada: number;
  red: boolean;
  /** What its user allows the app. */
  permisos: { avisos: boolean; ubicacion: boolean };
  microfono: boolean;
  medida: Medida;
  /** False while another app is in front. */
  delante: boolean;
  presentacion: boolean;
  barra: string;
  orientacion: 'vertical' | 'libre';
  teclado: 'encima' | 'encoge';
  lectorAbierto: boolean;
  /** Names this device to the sender of push messages. */
  token: string;
  insignia: number;
  hablado: string[];
  /** The drive that the navigation app was opened for. */
  navegacion?: { inicio: string; destinos: string[] };
  /** Address of the file that another app shows, or showed last when nobody closes it; else empty. */
  visor: string;
  ubicacion: EstadoUbicacion;
  bluetooth: EstadoBluetooth;
}

const alEncender: Estado = {
  instalada: Date.now(),
  red: true,
  permisos: { avisos: true, ubicacion: true },
  microfono: true,
  medida: { latitud: 20.67668, longitud: -103.34769 },
  delante: true,
  presentacion: true,
  barra: '#000000',
  orientacion: 'libre',
  teclado: 'encoge',
  lectorAbierto: true,
  token: 'aviso-1',
  insignia: 0,
  hablado: [],
  visor: '',
  ubicacion: { activo: false, pendientes: [], lotes: [] },
  bluetooth: bluetoothDeFabrica,
};

/** The page of the app that is on the screen. */
export interface Pagina {
  eventos: EventTarget;
  avisos?: OyenteAvisos;
  /** False when there is no page before it. */
  volver(): boolean;
}

/** The app waits for its user in front of the camera. */
export interface Camara {
  pide: 'foto' | 'codigo';
  origen: OrigenFoto;
  opciones: OpcionesLectura;
  entregar(resultado: string | undefined): void;
}

/** The app listens to its user. */
interface Escucha {
  opciones: OpcionesOido;
  alOir(alternativas: string[]): void;
  terminar(): void;
}

const clave = 'aparato';

/**
 * The device in its user's hand. The frame's panel and the tests do with it what a user does, and see what the
 * app asked of it. What the user does waits some seconds until the app is ready for it.
 */
export class Aparato extends EventTarget {
  opciones: Opciones;
  // The app clears and copies `localStorage`, so the device keeps its own things elsewhere.
  readonly estado: Estado = { ...alEncender, ...JSON.parse(sessionStorage.getItem(clave) ?? '{}') };
  readonly disco = disco;
  readonly ubicacion: ServicioPosiciones;
  pagina?: Pagina;
  camara?: Camara;
  escucha?: Escucha;

  constructor(opciones: Opciones) {
    super();
    this.opciones = opciones;
    this.ubicacion = new ServicioPosiciones({
      estado: () => this.estado.ubicacion,
      guardar: (cambios) => this.cambiar({ ubicacion: { ...this.estado.ubicacion, ...cambios } }),
      medida: () => this.estado.medida,
      hayPermiso: () => this.estado.permisos.ubicacion,
    });
  }

  get dispositivo(): Puente['dispositivo'] {
    const { plataforma, forma, uuid } = this.opciones;
    const { pantalla, ...datos } = modelo(plataforma, forma);
    return { ...datos, plataforma, uuid, tableta: forma === 'tableta' };
  }

  get aplicacion(): Puente['aplicacion'] {
    const { edicion, version } = this.opciones;
    const una = ediciones.find(({ clave }) => clave === edicion);
    if (!una) throw new Error(`There is no edition "${edicion}"`);
    const instalada = new Date(this.estado.instalada);
    return { paquete: una.paquete, version, nombre: una.nombre, instalada, compilada: new Date(2026, 0, 15) };
  }

  cambiar(cambios: Partial<Estado>): void {
    Object.assign(this.estado, cambios);
    sessionStorage.setItem(clave, JSON.stringify(this.estado));
    this.avisarCambio();
  }

  /** Something that the panel shows or that a waiting user needs is different now. */
  avisarCambio(): void {
    this.dispatchEvent(new Event('cambio'));
  }

  /** Holds a code before the camera, if the app reads with it, or else before the built-in reader. */
  async escanear(codigo: string): Promise<void> {
    const conCamara = () => this.camara?.pide === 'codigo';
    const conLector = () => this.opciones.forma === 'terminal' && this.estado.lectorAbierto;
    await this.#cuando(
      () => conCamara() || conLector(),
      'Neither the camera nor a built-in reader reads codes',
    );
    if (conCamara()) this.camara?.entregar(codigo);
    else this.pagina?.eventos.dispatchEvent(new CustomEvent('lectura', { detail: codigo }));
  }

  /** Gives the picture that the app waits for, as base64 text. */
  async fotografiar(foto: string): Promise<void> {
    await this.#cuando(() => this.camara?.pide === 'foto', 'The app did not ask for a picture');
    this.camara?.entregar(foto);
  }

  /** Says something to the app, which hears it word by word. */
  async decir(frase: string): Promise<void> {
    await this.#cuando(() => this.escucha !== undefined, 'The app does not listen');
    const { escucha } = this;
    const palabras = frase.split(' ');
    let oidas = 0;
    const contar = () => escucha?.alOir([palabras.slice(0, oidas).join(' ')]);
    while (oidas < palabras.length && this.escucha === escucha) {
      oidas++;
      contar();
      await new Promise((seguir) => setTimeout(seguir, 50));
    }
    if (this.escucha !== escucha) {
      // One that is told to stop thinks it over and gives all that it heard once more.
      await new Promise((seguir) => setTimeout(seguir, 300));
      contar();
    } else if (this.opciones.plataforma === 'Android') escucha?.terminar();
  }

  /** A push message arrives, or its notice is tapped. */
  async avisar({ esAviso = true, tocado = false, datos = {} }: Partial<Aviso> = {}): Promise<void> {
    await this.#cuando(
      () => this.pagina?.avisos !== undefined,
      'The page did not register for push messages',
    );
    if (tocado && !this.estado.delante) this.reanudar();
    this.pagina?.avisos?.mensaje({ esAviso, tocado, datos });
  }

  menu(): void {
    this.#pulsar('menu');
  }

  /**
   * Closes what lies over the app. Then, unless the page prevents it, the page is left for the one before it, and
   * the first page for another app.
   */
  atras(): void {
    if (this.camara) this.camara.entregar(undefined);
    else if (this.estado.visor) this.cambiar({ visor: '' });
    else if (this.#pulsar('atras') && !this.pagina?.volver()) this.apartar();
  }

  /** Puts the app behind another one. */
  apartar(): void {
    this.cambiar({ delante: false });
  }

  reanudar(): void {
    this.cambiar({ delante: true });
    this.#pulsar('reanudar');
  }

  mover(medida: Medida): void {
    this.cambiar({ medida });
    this.ubicacion.alMover();
  }

  conectar(red: boolean): void {
    if (red === this.estado.red) return;
    this.cambiar({ red });
    this.dispatchEvent(new Event('red'));
  }

  /** False when the page prevents what the button does by itself. */
  #pulsar(boton: 'menu' | 'atras' | 'reanudar'): boolean {
    return this.pagina?.eventos.dispatchEvent(new Event(boton, { cancelable: true })) ?? true;
  }

  #cuando(listo: () => boolean, falta: string): Promise<void> {
    return new Promise((seguir, fallo) => {
      const fin = new AbortController();
      const limite = setTimeout(() => terminar(() => fallo(new Error(falta))), 5000);
      const terminar = (paso: () => void) => {
        clearTimeout(limite);
        fin.abort();
        paso();
      };
      const revisar = () => listo() && terminar(seguir);
      this.addEventListener('cambio', revisar, { signal: fin.signal });
      revisar();
    });
  }
}

declare global {
  interface Window {
    aparato: Aparato;
  }
}
