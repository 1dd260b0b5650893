/*
 * Describes the devices that can be simulated, one for each pair of system and shape that exists.
 * modelo looks a pair up and throws if there is none, so callers have to choose a valid one first.
 */
import type { Puente } from '../../src/platform/puente.ts';

/**
 * Taken from the bridge's own type, so both accept the same systems.
 */
export type Plataforma = Puente['dispositivo']['plataforma'];
/** A `terminal` is the rugged Android handheld of warehouses, with a barcode reader and a key for it. */
export type Forma = 'telefono' | 'tableta' | 'terminal';

export interface Modelo {
  fabricante: string;
  modelo: string;
  versionSO: string;
  nombre: string;
  /** Size of its upright screen, in points. */
  pantalla: [ancho: number, alto: number];
}

/**
 * Each system needs an entry, but its shapes are partial: iOS has no terminal.
 */
const modelos: Record<Plataforma, Partial<Record<Forma, Modelo>>> = {
  Android: {
    telefono: {
      fabricante: 'samsung',
      modelo: 'SM-A546E',
      versionSO: '14',
      nombre: 'Teléfono de ventas',
      pantalla: [390, 844],
    },
    tableta: {
      fabricante: 'samsung',
      modelo: 'SM-T510',
      versionSO: '11',
      nombre: 'Tableta del local',
      pantalla: [768, 1024],
    },
    terminal: {
      fabricante: 'Zebra',
      modelo: 'TC26',
      versionSO: '11',
      nombre: 'Terminal de bodega',
      pantalla: [360, 640],
    },
  },
  iOS: {
    telefono: {
      fabricante: 'Apple',
      modelo: 'iPhone14,7',
      versionSO: '17.5',
      nombre: 'iPhone de ventas',
      pantalla: [390, 844],
    },
    tableta: {
      fabricante: 'Apple',
      modelo: 'iPad13,18',
      versionSO: '17.5',
      nombre: 'iPad del local',
      pantalla: [820, 1180],
    },
  },
};

export function modelo(plataforma: Plataforma, forma: Forma): Modelo {
  const hallado = modelos[plataforma][forma];
  // Fails here with both names, rather than later when a field of the missing model is read.
  if (!hallado) throw new Error(`There is no ${forma} with ${plataforma}`);
  return hallado;
}
