import type { Bluetooth } from '../../src/platform/puente.ts';
import { type Impresora, impresora, imprimirHoja } from '../impresora.ts';
import type { Plataforma } from './modelos.ts';

/** A device within reach. Not every one is a printer, though the phone may be paired with it. */
interface Cercano extends Impresora {
  clase: 'recibos' | 'etiquetas' | 'otra';
}

/** What a receipt printer got in one call. iOS knows neither size nor alignment. */
export type Trozo = { alineacion: number } & ({ texto: string; tamano: number } | { imagen: string });

/** A piece of paper: a receipt, or a label as its ZPL text. */
export type Hoja = { impresora: string } & ({ trozos: Trozo[] } | { zpl: string });

export interface EstadoBluetooth {
  encendido: boolean;
  cercanos: Cercano[];
  /** What came out of the printers, newest last. */
  hojas: Hoja[];
}

export const bluetoothDeFabrica: EstadoBluetooth = {
  encendido: true,
  cercanos: [
    { ...impresora('Recibos 58 mm', '66:12:AB:04:7E:31'), clase: 'recibos' },
    { ...impresora('Etiquetas móvil', 'AC:3F:A4:52:10:9C'), clase: 'etiquetas' },
    { ...impresora('Audífonos', '20:74:CF:88:01:5D'), clase: 'otra' },
    { ...impresora('', '5B:90:E2:17:C3:08'), clase: 'otra' },
  ],
  hojas: [],
};

const fallo = (texto: string, code?: string) => Object.assign(new Error(texto), code && { code });

/** The radio of the device and the printers around it. */
class Radio {
  #conectada?: { una: Cercano; trozos: Trozo[] };
  #cola: Promise<unknown> = Promise.resolve();

  constructor(
    readonly estado: EstadoBluetooth,
    readonly guardar: () => void,
  ) {}

  /** A device that answers. */
  hallar(cumple: (uno: Cercano) => boolean): Cercano {
    if (!this.estado.encendido) throw fallo('Bluetooth está apagado', 'enable');
    const uno = this.estado.cercanos.find(cumple);
    if (!uno?.encendida) throw fallo('No se pudo conectar con el dispositivo', 'isNotConnected');
    return uno;
  }

  /** Does what is asked of a receipt printer in the order of asking. */
  enOrden<T>(paso: () => Promise<T>): Promise<T> {
    const hecho = this.#cola.then(paso);
    this.#cola = hecho.catch(() => {});
    return hecho;
  }

  async conectar(cumple: (uno: Cercano) => boolean): Promise<Cercano> {
    const una = this.hallar(cumple);
    await new Promise((seguir) => setTimeout(seguir, una.demora));
    this.#conectada = { una, trozos: [] };
    return una;
  }

  soltar(): void {
    this.#conectada = undefined;
  }

  /** One connection makes one receipt. */
  async imprimir(trozo: Trozo): Promise<void> {
    if (this.#conectada?.una.clase !== 'recibos') throw fallo('Sin impresora conectada', 'neverConnected');
    const { una, trozos } = this.#conectada;
    await this.#gastar(una);
    if (!trozos.length) this.#sacar({ impresora: una.nombre, trozos });
    trozos.push(trozo);
    this.guardar();
  }

  async imprimirEtiqueta(direccion: string, zpl: string): Promise<void> {
    const una = this.hallar((otra) => otra.clase === 'etiquetas' && otra.direccion === direccion);
    await this.#gastar(una);
    this.#sacar({ impresora: una.nombre, zpl });
    this.guardar();
  }

  async #gastar(una: Cercano): Promise<void> {
    const falla = await imprimirHoja(una);
    if (falla) throw fallo(falla);
  }

  #sacar(hoja: Hoja): void {
    this.estado.hojas.push(hoja);
    if (this.estado.hojas.length > 20) this.estado.hojas.shift();
  }
}

/** What a page of the app reaches, in the way of the device's platform. `guardar` is called after each change. */
export const crearBluetooth = (
  plataforma: Plataforma,
  estado: EstadoBluetooth,
  guardar: () => void,
): Bluetooth => (plataforma === 'Android' ? deAndroid : deIOS)(new Radio(estado, guardar));

const presentar = ({ nombre, direccion }: Cercano) => ({ nombre, direccion });

const deAndroid = (radio: Radio): Bluetooth => ({
  vinculados: {
    async listar() {
      if (!radio.estado.encendido) throw fallo('Bluetooth está apagado');
      return radio.estado.cercanos.filter(({ nombre }) => nombre).map(presentar);
    },
    async probar(direccion) {
      await radio.conectar((uno) => uno.direccion === direccion);
      radio.soltar();
    },
  },
  recibos: {
    conectar: (nombre) =>
      radio.enOrden(async () => {
        await radio.conectar((uno) => uno.clase === 'recibos' && uno.nombre === nombre);
      }),
    texto: (texto, tamano, alineacion) => radio.enOrden(() => radio.imprimir({ texto, tamano, alineacion })),
    imagen: (imagen, alineacion) => radio.enOrden(() => radio.imprimir({ imagen, alineacion })),
    desconectar: () => radio.enOrden(async () => radio.soltar()),
  },
  etiquetas: { imprimir: (direccion, zpl) => radio.imprimirEtiqueta(direccion, zpl) },
});

function deIOS(radio: Radio): Bluetooth {
  let busqueda = 0;
  let descubierta = '';
  return {
    cercanos: {
      async buscar(alOir) {
        if (!radio.estado.encendido) throw fallo('Bluetooth is not enabled', 'enable');
        const esta = ++busqueda;
        const encendidos = radio.estado.cercanos.filter(({ encendida }) => encendida);
        encendidos.forEach((uno, n) => {
          setTimeout(() => esta === busqueda && alOir(presentar(uno)), 200 * (n + 1));
        });
      },
      async dejarDeBuscar() {
        busqueda++;
      },
      async conectar(direccion) {
        const enAlcance = () =>
          radio.estado.cercanos.some((uno) => uno.encendida && uno.direccion === direccion);
        while (radio.estado.encendido && !enAlcance()) await new Promise((seguir) => setTimeout(seguir, 300));
        return presentar(await radio.conectar((uno) => uno.direccion === direccion));
      },
      async desconectar() {
        radio.soltar();
      },
      async descubrir(direccion) {
        radio.hallar((uno) => uno.direccion === direccion);
        descubierta = direccion;
      },
      escribir: (direccion, _servicio, _caracteristica, bytes) =>
        radio.enOrden(async () => {
          if (!direccion) throw fallo('No connection address');
          if (direccion !== descubierta) throw fallo('Device is not connected', 'isNotConnected');
          // Until it's told the alphabet, such a printer takes accents for other signs.
          const [, enOccidental = ''] = atob(bytes).split('\x1bt\x10');
          const codigos = Uint8Array.from(enOccidental, (signo) => signo.charCodeAt(0));
          const texto = new TextDecoder('windows-1252').decode(codigos);
          await radio.imprimir({ texto, tamano: 0, alineacion: 0 });
        }),
    },
  };
}
