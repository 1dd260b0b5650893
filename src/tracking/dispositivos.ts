import { enFila } from '../shell/enfila.ts';
import type { Usuario } from '../shell/list/moduser.datos.ts';
import { sortJSON } from '../shell/listas.ts';
import { buscarLugar, type LugarHallado } from '../shell/map/modmapa.datos.ts';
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
 * The devices that reported something in a time, each with its last place. They are whole or none: an answer that is
 * missing ends it, and the user has been told.
 */
export async function cargarDispositivos(periodo: Periodo): Promise<Dispositivo[] | undefined> {
  const codigos = await leerDispositivos(periodo);
  const ultimos = codigos && (await enFila(codigos, (codigo) => leerUltimo(codigo, periodo)));
  const personaDe = unaVez(leerPersona);
  const equiposDe = unaVez(leerEquipos);
  const completar = async (ultimo: Ultimo): Promise<Dispositivo | undefined> => {
    const enMapa = tienePosicion(ultimo) ? buscarLugar({ latlng: `${ultimo.lat},${ultimo.lng}` }) : null;
    const persona = await personaDe(ultimo.usuario);
    const equipos = persona && (await equiposDe(ultimo.usuario));
    const hallado = await enMapa;
    return equipos && hallado !== undefined ? reunir(ultimo, persona[0], equipos, hallado) : undefined;
  };
  return ultimos && enFila(ultimos.flat(), completar);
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
    nombre: persona ? `${persona.nombre} ${persona.apellido}` : sinDatos,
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
