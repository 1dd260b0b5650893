import { claveGuionMapas, guionMapas } from '../entorno.ts';
import { direccion } from '../platform/red.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import type { Posicion } from './actividades.reglas.ts';
import { type Destino, deConfianza, enPiezas, type Pieza, repartir, type Tramo } from './ruta.reglas.ts';

/** A place as the vendor's script gives it. */
type Lugar = { lat(): number; lng(): number };

interface Respuesta {
  routes?: {
    legs?: {
      start_address?: string;
      start_location?: Lugar;
      distance?: { text?: string };
      duration?: { text?: string };
    }[];
    overview_path?: Lugar[];
  }[];
}

interface Servicio {
  route(pedido: object, responder: (respuesta: Respuesta | null, estado: string) => void): unknown;
}

declare global {
  interface Window {
    google?: { maps?: { DirectionsService?: new () => Servicio } };
    /** The vendor's script calls it when it is ready. */
    initMap?: () => void;
  }
}

/** The way from the depot through the stops and back: its drives, and the line that it draws on a map. */
export interface Trazado {
  tramos: Tramo[];
  linea: Posicion[];
}

/** Whether this build has a service that finds the way. Without one nothing may be asked of it. */
export const hayServicio = deConfianza(guionMapas);

const limite = 15_000;

const alPasar = <T>(valor: T) => new Promise<T>((listo) => setTimeout(listo, limite, valor));

let servicio: Promise<Servicio | undefined> | undefined;

function cargar(): Promise<Servicio | undefined> {
  const guion = document.createElement('script');
  guion.src = direccion(guionMapas, '', {
    key: claveGuionMapas,
    language: 'es',
    callback: 'initMap',
  }).replace('/?', '?');
  const listo = new Promise<Servicio | undefined>((hecho) => {
    window.initMap = () => {
      const { DirectionsService } = window.google?.maps ?? {};
      hecho(DirectionsService && new DirectionsService());
    };
    guion.onerror = () => hecho(undefined);
  });
  document.head.append(guion);
  return Promise.race([listo, alPasar(undefined)]);
}

const punto = (lugar: Lugar): Posicion => ({ lat: lugar.lat(), lng: lugar.lng() });

function leer(respuesta: Respuesta | null): Trazado {
  const { legs = [], overview_path = [] } = respuesta?.routes?.[0] ?? {};
  return {
    tramos: legs.map(({ start_address = '', start_location, distance, duration }) => ({
      start_address,
      start_location: start_location && punto(start_location),
      distance: distance?.text ?? '',
      duration: duration?.text ?? '',
    })),
    linea: overview_path.map(punto),
  };
}

/** Asks for the best way through a piece. The result is why there is none, otherwise. */
async function pedirPieza(vendedor: Servicio, pieza: Pieza): Promise<Trazado | string> {
  const { origen, paradas, destino } = pieza;
  const pedido = {
    origin: origen.location,
    destination: destino.location,
    waypoints: paradas.map(({ location: { lat, lng } }) => ({ location: `${lat},${lng}`, stopover: true })),
    optimizeWaypoints: true,
    travelMode: 'DRIVING',
  };
  const [respuesta, estado] = await Promise.race([
    new Promise<[Respuesta | null, string]>((listo) => {
      // The script also fails the promise that it gives; the answer says the same.
      const pedida = vendedor.route(pedido, (...hecho) => listo(hecho));
      if (pedida instanceof Promise) pedida.catch(() => listo([null, 'UNKNOWN_ERROR']));
    }),
    alPasar<[null, string]>([null, 'TIMEOUT']),
  ]);
  if (estado !== 'OK') return estado;
  const { tramos, linea } = leer(respuesta);
  return { tramos: repartir(tramos, pieza), linea };
}

/**
 * Asks for the best way from the depot through all stops and back, however many there are. Nothing comes back once the user
 * was told why.
 */
export async function pedirRuta(deposito: Destino, destinos: Destino[]): Promise<Trazado | undefined> {
  servicio ??= cargar();
  const vendedor = await servicio;
  if (!vendedor) {
    servicio = undefined;
    await alerta('No se pudo abrir el servicio de rutas. Revisa tu conexión e inténtalo de nuevo.');
    return undefined;
  }
  const trazados = await Promise.all(
    enPiezas(deposito, destinos).map((pieza) => pedirPieza(vendedor, pieza)),
  );
  const fallo = trazados.find((uno) => typeof uno === 'string');
  if (fallo) {
    await alerta(`Solicitud de direcciones fallida debido a ${fallo}`);
    return undefined;
  }
  const hechos = trazados as Trazado[];
  return { tramos: hechos.flatMap(({ tramos }) => tramos), linea: hechos.flatMap(({ linea }) => linea) };
}
