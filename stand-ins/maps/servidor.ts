/*
 * Answers a map service's requests on a local HTTP server: geocoding, scripts, directions and
 * tiles. One callback picks the answer by request path, and geocoding and directions compare the
 * key first. The address that the server gets on starting goes into its script answers and into
 * `ajustes`, which leads a build here.
 */
import { escuchar, type Peticion, type Servidor } from '../kiv3/motor/http.ts';
import { buscarDireccion, buscarPosicion } from './lugares.ts';
import { cargador, guionRutas, trazarRuta } from './rutas.ts';
import { tesela } from './teselas.ts';

const claveDemo = 'clave-demo';

function geocodificar({ valores }: Peticion) {
  if (valores.get('key') !== claveDemo) return { results: [], status: 'REQUEST_DENIED' };
  // Without `latlng` both stay NaN, which does no harm because the address is then looked up
  // instead.
  const [lat = Number.NaN, lng = Number.NaN] = valores.get('latlng')?.split(',').map(Number) ?? [];
  const lugar = valores.has('latlng')
    ? buscarPosicion(lat, lng)
    : buscarDireccion(valores.get('address') ?? '');
  return lugar ? { results: [lugar], status: 'OK' } : { results: [], status: 'ZERO_RESULTS' };
}

/** Vendors keep most of their script on other hosts than the one that their customers name. */
const hermano = (direccion: string) => direccion.replace('127.0.0.1', 'localhost');

interface Mapas extends Servidor {
  /** What a build of the app needs to use it, by the names of its settings. */
  ajustes: Record<string, string>;
}

/** The map vendor: addresses, positions and the tiles of the map. */
export async function iniciarMapas({ puerto = 0 } = {}): Promise<Mapas> {
  // The callback may name `servidor` because it reads it only when a request comes, after
  // `escuchar` has resolved.
  const servidor = await escuchar(puerto, (peticion) => {
    if (peticion.servicio === 'maps/api/geocode/json') return geocodificar(peticion);
    if (peticion.servicio === 'maps/api/js') return cargador(hermano(servidor.direccion), peticion.consulta);
    if (peticion.servicio === 'maps/api/js/rutas') return guionRutas(servidor.direccion, peticion.valores);
    if (peticion.servicio === 'maps/api/directions/json')
      return peticion.valores.get('key') === claveDemo
        ? trazarRuta(peticion.valores)
        : { status: 'REQUEST_DENIED' };
    // "teselas/12/3/5.png" gives x "3" and y "5". The zoom is matched but dropped, so the same x
    // and y look alike at each level. Column "0" passes the check below, being a string that isn't
    // empty.
    const [, x, y] = /^teselas\/\d+\/(\d+)\/(\d+)\.png$/.exec(peticion.servicio) ?? [];
    return x && y ? tesela(Number(x), Number(y)) : undefined;
  });
  return {
    ...servidor,
    ajustes: {
      VITE_SERVICIO_MAPAS: servidor.direccion,
      VITE_CLAVE_MAPAS: claveDemo,
      VITE_GUION_MAPAS: `${servidor.direccion}/maps/api/js`,
      VITE_CLAVE_GUION_MAPAS: claveDemo,
      VITE_FUENTES_GUION_MAPAS: hermano(servidor.direccion),
      VITE_DIRECCION_DEPOSITO: 'Calzada Independencia 1200, Guadalajara, Jalisco, México',
      VITE_POSICION_DEPOSITO: '20.6597,-103.3496',
      VITE_TESELAS_MAPA: `${servidor.direccion}/teselas/{z}/{x}/{y}.png`,
      VITE_CREDITO_MAPA: 'Mapa de muestra',
    },
  };
}
