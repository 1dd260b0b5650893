/**
 * What a phone container offers. It puts an object of this form on the page as `window.puente` before the app's
 * own code runs. Every capability may be missing; the other files of this folder then use what the web has, or
 * tell that the device can't.
 */
export interface Puente {
  /** Settles when the device can be asked for the rest. All members are there from the beginning; only calls wait. */
  listo: Promise<void>;
  /**
   * The web's `fetch`, done by the device: it reaches every server, by http too and without cross-origin headers, and
   * keeps no cookies. `lugar` leaves sign by sign as it is, also where a library would refuse or encode a `|`, a `{` or
   * `%u`: the server tells `|` from `%7C`. `new Request(lugar, opciones)` gives the body's bytes and their type. With
   * `escribe` the request leaves on a connection of its own, and nothing sends it again, the phone's HTTP library
   * included: the server would do its work twice. It has no time limit but its `signal`, which ends it on the phone too.
   * Where a server redirects, also with 301 and 302, method and body stay.
   */
  traer?(lugar: string, opciones: RequestInit, escribe: boolean): Promise<Response>;
  dispositivo: {
    uuid: string;
    fabricante: string;
    modelo: string;
    plataforma: 'Android' | 'iOS';
    versionSO: string;
    /** The name its owner gave the device. */
    nombre: string;
    tableta: boolean;
  };
  aplicacion: {
    paquete: string;
    version: string;
    /** The name under its icon. */
    nombre?: string;
    instalada?: Date;
    /** When this build was made. */
    compilada?: Date;
  };
  /**
   * `reanudar`, `menu`, `atras`, and `lectura` with the scanned code as its detail. A reader that types its codes doesn't
   * tell them here as well: they would count twice. Unless the page prevents it, `atras` leaves the page for the one
   * before, and from the first page the app.
   */
  eventos: EventTarget;
  ventana?: {
    colorBarra(color: string): void;
    ocultarPresentacion(): void;
    orientacion(modo: 'vertical' | 'libre'): void;
    teclado(modo: 'encima' | 'encoge'): void;
    /** Shows or hides the system's own bar. */
    barraVisible?(visible: boolean): void;
  };
  /** The barcode reader built into handheld terminals. `abrir` lets its button work, and doesn't begin to read. */
  lector?: { abrir(): void; cerrar(): void };
  avisos?: {
    pedirPermiso(): Promise<boolean>;
    registrar(oyente: OyenteAvisos): void;
    insignia(numero: number): void;
  };
  ubicacion?: ServicioUbicacion;
  archivos?: Archivos;
  camara?: {
    /**
     * A picture as base64 text, or nothing when the user gave up. The app takes any failure for that, so the container
     * tells him itself that he has refused it the camera.
     */
    tomar(origen: 'camara' | 'galeria'): Promise<string | undefined>;
    /** A sheet of paper, cut out of the camera's picture and straightened, in the same form. */
    escanear?(): Promise<string | undefined>;
    /**
     * The picture or sheet that was taken after the device had ended the app behind its camera; each is given once. A
     * container that can't find it again leaves this out.
     */
    pendiente?(): Promise<string | undefined>;
    /** A code read through the camera, or nothing when the user gave up. */
    leerCodigo?(opciones?: OpcionesLectura): Promise<string | undefined>;
    /** Takes the camera away, as if its user had given up. */
    cerrar?(): void;
  };
  bluetooth?: Bluetooth;
  /**
   * Opens the device's navigation app for a drive from an address through all destinations, which are positions with
   * "+to:" between them. What fails says so with an `Error` whose text is the platform's own.
   */
  navegar?(inicio: string, destinos: string): Promise<void>;
  hablar?(texto: string, idioma: string, velocidad: number): Promise<void>;
  oido?: Oido;
  vibrar?(milisegundos: number): void;
}

export interface OpcionesLectura {
  /** Reads with the camera beside the screen, for a device on a stand. */
  frontal?: boolean;
  /** Lets the user change to the other camera. */
  conCambio?: boolean;
}

/** How the device is to listen. */
export interface OpcionesOido {
  idioma: string;
  /** In how many ways it may understand what is said. */
  alternativas: number;
  /** The system shows that it listens. */
  ventana: boolean;
}

/**
 * Understands what is said. Any question to it fails where the device can't answer it.
 */
export interface Oido {
  disponible(): Promise<boolean>;
  permitido(): Promise<boolean>;
  /** Fails when the user refuses. */
  pedirPermiso(): Promise<void>;
  /**
   * Tells what it has heard up to now, again and again while the user speaks, the likeliest text first. Settles when it no
   * longer listens, and fails when it couldn't.
   */
  escuchar(opciones: OpcionesOido, alOir: (alternativas: string[]) => void): Promise<void>;
  detener(): Promise<void>;
}

export interface DispositivoBluetooth {
  /** Empty when the device tells none. */
  nombre: string;
  direccion: string;
}

/**
 * Printers without a cable. Android knows the devices that it's paired with, iOS those that it hears. What fails says so
 * with an `Error` whose text is the platform's own; some have a `code` as well.
 */
export interface Bluetooth {
  /** Android only. */
  vinculados?: {
    listar(): Promise<DispositivoBluetooth[]>;
    /** Opens the link to a device and closes it again. */
    probar(direccion: string): Promise<void>;
  };
  /**
   * Receipt printers of Android, by the name they are paired under. They print in the order of the calls. Size 0 is the
   * normal one; 0 is left and 1 is centred. Texts bring their own line ends.
   */
  recibos?: {
    conectar(nombre: string): Promise<void>;
    texto(texto: string, tamano: number, alineacion: number): Promise<void>;
    /** A picture in base64, as the company stored it: perhaps wider than the paper, or transparent. */
    imagen(base64: string, alineacion: number): Promise<void>;
    /** What was handed over before is still printed. */
    desconectar(nombre: string): Promise<void>;
  };
  /** Low energy, iOS only. */
  cercanos?: {
    /**
     * Tells each device that it hears, once, until `dejarDeBuscar`. It settles as soon as it listens. With Bluetooth off it
     * fails with the code `enable`.
     */
    buscar(alOir: (dispositivo: DispositivoBluetooth) => void): Promise<void>;
    dejarDeBuscar(): Promise<void>;
    /** Waits as long as the device is out of reach, and not at all when it's connected already. */
    conectar(direccion: string): Promise<DispositivoBluetooth>;
    desconectar(direccion: string): Promise<void>;
    /** Finds out what the device offers; before that nothing can be written. */
    descubrir(direccion: string): Promise<void>;
    /**
     * Writes bytes in base64, in as many parts as the device needs and without waiting for its own answer. Without a link
     * it fails with the code `isNotConnected` or `neverConnected`.
     */
    escribir(direccion: string, servicio: string, caracteristica: string, bytes: string): Promise<void>;
  };
  /** Label printers that take ZPL. */
  etiquetas?: { imprimir(direccion: string, zpl: string): Promise<void> };
}

export interface OyenteAvisos {
  token(token: string): void;
  error(motivo: string): void;
  /** Each message is told once, to the page that registered last. */
  mensaje(mensaje: Aviso): void;
}

/** A push message. */
export interface Aviso {
  /** A notice the user can see, not bare data. */
  esAviso: boolean;
  /** The user tapped it. */
  tocado: boolean;
  datos?: DatosAviso;
}

export interface DatosAviso {
  /** Reference of a new chat message: the codes of its sender and its receiver, and more, with "_" between them. */
  id_kiv?: string;
}

export interface ConfiguracionUbicacion {
  permiso: 'siempre';
  precision: 'alta';
  /** Metres of movement that make a new position. */
  distancia: number;
  direccion: string;
  metodo: 'POST';
  envioAutomatico: boolean;
  porLotes: boolean;
  diasGuardados: number;
  registrosGuardados: number;
  seguirAlCerrar: boolean;
  registro: boolean;
  /** Sent with every position. */
  extras: Record<string, string>;
  explicacion: { titulo: string; mensaje: string; aceptar: string; rechazar: string };
}

export interface Posicion {
  latitud: number;
  longitud: number;
  precision?: number;
  /** When it was measured, in milliseconds since 1970 by the phone's own clock; now where it's missing. */
  momento?: number;
}

/**
 * Records and posts positions on its own, after the page and even the app are closed. It posts a JSON list, with the extra
 * fields beside each position's own. How the KIV3 server wants these, its maker says; `Registro` in
 * `stand-ins/handheld/ubicacion.ts` is what the stand-in reads.
 */
export interface ServicioUbicacion {
  /** Replaces the whole configuration; tells whether the service is already running. */
  configurar(configuracion: ConfiguracionUbicacion): Promise<{ activo: boolean }>;
  iniciar(): Promise<void>;
  detener(): Promise<void>;
  /**
   * The app waits no more than `limite` milliseconds. Unless it asks for a precise position, the last one that is known
   * will do, if it isn't older than a minute.
   */
  actual(opciones: { limite: number; precisa: boolean }): Promise<Posicion>;
}

/** Files of the app, addressed as "folder/name". */
export interface Archivos {
  /** Until the whole file is written the old one stays in its place, or none. */
  escribir(ruta: string, contenido: Blob): Promise<void>;
  leer(ruta: string): Promise<Blob | undefined>;
  /** Names of the files that lie directly in the folder; none when it isn't there. */
  listar(carpeta: string): Promise<string[]>;
  borrar(ruta: string): Promise<void>;
  /** Hands the file to the app that shows its kind. */
  abrir(ruta: string): Promise<'abierto' | 'sin-aplicacion'>;
}

declare global {
  interface Window {
    puente?: Puente;
  }
}

export const puente = globalThis.window?.puente;
