/*
 * Builds one table of states and cities and derives from it the flat rows of countries, states,
 * cities and sectors that fill a list table. The arrays are computed once at load, in order:
 * `estados` feeds `ciudades`, and both feed `zonas`. A state or city added to the first table
 * therefore reaches every level below it, while the rows for the United States are written by
 * hand. `llenarZonas` then inserts the whole list once for each company.
 */
import type { Base } from '../motor/base.ts';
import { empresas } from './empresas.ts';

interface Ciudad {
  codigo: string;
  nombre: string;
  colonias: string[];
  cp: string;
}

interface Estado {
  codigo: string;
  nombre: string;
  ciudades: Ciudad[];
}

/**
 * The postal digits come before the neighbourhoods because a rest parameter must be last.
 */
const ciudad = (codigo: string, nombre: string, cp: string, ...colonias: string[]): Ciudad => ({
  codigo,
  nombre,
  cp,
  colonias,
});

/** The states that the company delivers to. */
export const estados: Estado[] = [
  {
    codigo: 'JAL',
    nombre: 'Jalisco',
    ciudades: [
      ciudad('GDL', 'Guadalajara', '441', 'Centro', 'Americana', 'Santa Tere', 'Oblatos'),
      ciudad('ZAP', 'Zapopan', '450', 'Chapalita', 'Las Águilas', 'Ciudad Granja'),
      ciudad('TLQ', 'Tlaquepaque', '455', 'San Pedrito', 'El Álamo'),
      ciudad('PVR', 'Puerto Vallarta', '483', 'Emiliano Zapata', 'Versalles'),
    ],
  },
  {
    codigo: 'GTO',
    nombre: 'Guanajuato',
    ciudades: [
      ciudad('LEO', 'León', '370', 'Jardines del Moral', 'San Juan de Dios', 'León Moderno'),
      ciudad('IRA', 'Irapuato', '365', 'Las Reynas', 'Moderna'),
    ],
  },
  {
    codigo: 'MIC',
    nombre: 'Michoacán',
    ciudades: [ciudad('MOR', 'Morelia', '580', 'Chapultepec Norte', 'Vasco de Quiroga')],
  },
  {
    codigo: 'NAY',
    nombre: 'Nayarit',
    ciudades: [ciudad('TEP', 'Tepic', '630', 'San Juan', 'Mololoa')],
  },
];

/** Cities with their state, as customers and suppliers name them. */
export const ciudades = estados.flatMap((estado) =>
  estado.ciudades.map((una) => ({ ...una, estado: estado.codigo, nombreEstado: estado.nombre })),
);

/**
 * The deeper the level, the more codes a row carries: a country has only the first, a state adds
 * the second, a city the third and a sector `CODE`.
 */
interface Zona {
  GROUP_CATEGORY: string;
  DESCRIPTION_SPN: string;
  CODE1_STRNG_10: string;
  CODE2_STRNG_10?: string;
  CODE3_STRNG_25?: string;
  CODE?: string;
}

/**
 * Guadalajara yields the city row MX, JAL, GDL and the sectors GDL-N and GDL-S. Laredo gets no
 * sectors, as it is not in `ciudades`.
 */
const zonas: Zona[] = [
  { GROUP_CATEGORY: 'PAIS', DESCRIPTION_SPN: 'México', CODE1_STRNG_10: 'MX' },
  { GROUP_CATEGORY: 'PAIS', DESCRIPTION_SPN: 'Estados Unidos', CODE1_STRNG_10: 'US' },
  ...estados.map(({ codigo, nombre }) => ({
    GROUP_CATEGORY: 'ESTAD',
    DESCRIPTION_SPN: nombre,
    CODE1_STRNG_10: 'MX',
    CODE2_STRNG_10: codigo,
  })),
  { GROUP_CATEGORY: 'ESTAD', DESCRIPTION_SPN: 'Texas', CODE1_STRNG_10: 'US', CODE2_STRNG_10: 'TX' },
  ...ciudades.map(({ estado, codigo, nombre }) => ({
    GROUP_CATEGORY: 'CIUDA',
    DESCRIPTION_SPN: nombre,
    CODE1_STRNG_10: 'MX',
    CODE2_STRNG_10: estado,
    CODE3_STRNG_25: codigo,
  })),
  {
    GROUP_CATEGORY: 'CIUDA',
    DESCRIPTION_SPN: 'Laredo',
    CODE1_STRNG_10: 'US',
    CODE2_STRNG_10: 'TX',
    CODE3_STRNG_25: 'LAR',
  },
  ...ciudades.flatMap(({ estado, codigo }) =>
    ['Norte', 'Sur'].map((sector) => ({
      GROUP_CATEGORY: 'SECTO',
      DESCRIPTION_SPN: `Sector ${sector}`,
      CODE1_STRNG_10: 'MX',
      CODE2_STRNG_10: estado,
      CODE3_STRNG_25: codigo,
      CODE: `${codigo}-${sector.charAt(0)}`,
    })),
  ),
];

/**
 * Gives rows of every level the same keys. It has to be spread before the zone, or it would
 * overwrite the zone's own codes.
 */
const vacia = { CODE2_STRNG_10: '', CODE3_STRNG_25: '', CODE: '' };

/**
 * Each company gets fresh row objects, so changing one company's rows cannot alter `zonas` or
 * another's.
 */
export function llenarZonas(base: Base): void {
  for (const { codigo } of empresas)
    base.insertar(
      'SIST_LISTA_5',
      zonas.map((zona) => ({ ...vacia, ...zona, CORP: codigo })),
    );
}
