import { alerta } from '../shell/dialogs/dialogos.ts';
import { enFila } from '../shell/enfila.ts';
import type { Usuario } from '../shell/list/moduser.datos.ts';
import { enLinea, sortJSON } from '../shell/listas.ts';
import { buscarLugares, type LugarHallado } from '../shell/map/modmapa.datos.ts';
import {
  type Equipo,
  leerDispositivos,
  leerEquipos,
  leerPersona,
  leerUltimo,
  type Periodo,
  type Persona,
  type Ultimo,
} from './actividades.datos.ts';
import { momentoDe, nivelesLugar, tienePosicion } from './actividades.reglas.ts';

/** A device with its user, and where it was last. */
export interface Dispositivo extends Usuario {
  dispositivo: string;
  nombreDispositivo: string;
  fabricante: string;
  modelo: string;
  ultimo: Ultimo;
  momento: Date;
  /** Country, region and city, as far as they are known. */
  lugar: string[];
  direccion: string;
}

const sinDatos = 'Sin datos';

/** Asks once for what several devices of a user share. */
function unaVez<T>(pedir: (usuario: number) => Promise<T>): (usuario: number) => Promise<T> {
  const pedidos = new Map<number, Promise<T>>();
  return (usuario) => {
    const pedido = pedidos.get(usuario) ?? pedir(usuario);
    pedidos.set(usuario, pedido);
    return pedido;
  };
}

/** After so many requests in a row without an answer the rest isn't worth its waiting. */
const sinRemedio = 6;

/**
 * Asks for each element. Of hundreds of answers one may not come: only that one is missing then, as `null`. There is
 * nothing when none comes, or none any more.
 */
async function casiTodos<T, R>(
  elementos: readonly T[],
  pedir: (uno: T) => Promise<R | undefined>,
  lineas?: number,
): Promise<(R | null)[] | undefined> {
  let seguidos = 0;
  const hechos = await enFila<T, R | null>(
    elementos,
    async (uno) => {
      const hecho = await pedir(uno);
      seguidos = hecho === undefined ? seguidos + 1 : 0;
      return seguidos < sinRemedio ? (hecho ?? null) : undefined;
    },
    lineas,
  );
  return hechos?.length && hechos.every((uno) => uno === null) ? undefined : hechos;
}

/**
 * The devices that reported something in a time, each with its last place. Nothing comes back when no place could be
 * read. What doesn't come of a single device is missing, and the user has been told.
 */
export async function cargarDispositivos(periodo: Periodo): Promise<Dispositivo[] | undefined> {
  const codigos = await leerDispositivos(periodo);
  const leidos = codigos && (await casiTodos(codigos, (codigo) => leerUltimo(codigo, periodo)));
  if (!leidos) return undefined;
  const ultimos = leidos.flatMap((uno) => uno ?? []);
  const personaDe = unaVez(leerPersona);
  const equiposDe = unaVez(leerEquipos);
  const [hallados, personas, equipos] = await Promise.all([
    buscarLugares(
      ultimos.map((uno) => (tienePosicion(uno) ? { latlng: `${uno.lat},${uno.lng}` } : undefined)),
    ),
    casiTodos(ultimos, ({ usuario }) => personaDe(usuario), 3),
    casiTodos(ultimos, ({ usuario }) => equiposDe(usuario), 3),
  ]);
  const faltan = leidos.filter((uno) => uno === null).length;
  if (faltan)
    alerta(
      `No se pudo leer la posición de ${faltan === 1 ? 'un dispositivo' : `${faltan} dispositivos`}. Actualiza para intentarlo de nuevo.`,
    );
  if (hallados.includes(undefined))
    alerta('El servicio de mapas no respondió. Algunos dispositivos quedan sin el nombre de su lugar.');
  return ultimos.map((ultimo, n) =>
    reunir(ultimo, personas?.[n]?.[0], equipos?.[n] ?? [], hallados[n] ?? null),
  );
}

function reunir(
  ultimo: Ultimo,
  persona: Persona | undefined,
  equipos: Equipo[],
  hallado: LugarHallado | null,
): Dispositivo {
  const equipo = equipos.find(({ dispositivo }) => dispositivo === ultimo.dispositivo);
  return {
    codigo: ultimo.usuario,
    nombre: persona ? enLinea(persona.nombre, persona.apellido) : sinDatos,
    apellido: '',
    acceso: persona?.acceso ?? '',
    cargo: persona ? persona.cargo : sinDatos,
    dispositivo: ultimo.dispositivo,
    nombreDispositivo: ultimo.nombre,
    fabricante: equipo?.fabricante ?? '',
    modelo: equipo?.modelo ?? '',
    ultimo,
    momento: momentoDe(ultimo),
    lugar: hallado ? nivelesLugar(hallado.address_components) : ['Desconocido'],
    direccion: hallado?.formatted_address ?? '',
  };
}

/** The devices in a place, which is named from the country down, by the names of their users. */
export const enLugar = (dispositivos: readonly Dispositivo[], lugar: readonly string[]): Dispositivo[] =>
  sortJSON(
    dispositivos.filter((uno) => lugar.every((nombre, n) => uno.lugar[n] === nombre)),
    'nombre',
    'ASC',
  );
