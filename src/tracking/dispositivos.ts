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

/**
 * The devices that reported something in a time, each with its last place. They are whole or none: an answer of the
 * company's server that is missing ends it, and the user has been told. What only the map vendor knows may be missing.
 */
export async function cargarDispositivos(periodo: Periodo): Promise<Dispositivo[] | undefined> {
  const codigos = await leerDispositivos(periodo);
  const ultimos = codigos && (await enFila(codigos, (codigo) => leerUltimo(codigo, periodo)))?.flat();
  if (!ultimos) return undefined;
  const personaDe = unaVez(leerPersona);
  const equiposDe = unaVez(leerEquipos);
  const [hallados, personas] = await Promise.all([
    buscarLugares(
      ultimos.map((uno) => (tienePosicion(uno) ? { latlng: `${uno.lat},${uno.lng}` } : undefined)),
    ),
    enFila(ultimos, async ({ usuario }) => {
      const persona = await personaDe(usuario);
      const equipos = persona && (await equiposDe(usuario));
      return equipos && { persona: persona[0], equipos };
    }),
  ]);
  if (personas && hallados.includes(undefined))
    alerta('El servicio de mapas no respondió. Algunos dispositivos quedan sin el nombre de su lugar.');
  return personas?.map(({ persona, equipos }, n) =>
    reunir(ultimos[n] as Ultimo, persona, equipos, hallados[n] ?? null),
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
