import type { Zona } from './cargas.datos.ts';

/** A country, state or city: its name, and what lies in it by code. One known only through a child has no name. */
export interface NodoZona {
  nombre?: string;
  [codigo: string]: NodoZona | string | undefined;
}

const dentro = (padre: NodoZona, codigo: string): NodoZona => {
  padre[codigo] ??= {};
  return padre[codigo] as NodoZona;
};

/** The company's countries with their states and cities. Rows come countries first, then states, then cities. */
export function arbolZonas(filas: Zona[]): NodoZona {
  const paises: NodoZona = {};
  for (const { c1: nombre, c2: clase, c3: pais, c4: estado, c5: ciudad } of filas) {
    if (clase === 'PAIS' || clase === 'País') paises[pais] = { nombre };
    else if (clase === 'ESTAD') dentro(paises, pais)[estado] = { nombre };
    else if (clase === 'CIUDA') dentro(dentro(paises, pais), estado)[ciudad] = { nombre };
  }
  return paises;
}
