import { sesion } from '../sesion.ts';

/** A country, state or city, with the codes of those that it lies in. */
export interface Zona {
  nombre: string;
  clase: string;
  pais: string;
  estado: string;
  ciudad: string;
}

/** A country, state or city: its name, and what lies in it by code. One known only through a child has no name. */
interface NodoZona {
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
  for (const { nombre, clase, pais, estado, ciudad } of filas) {
    if (clase === 'PAIS' || clase === 'País') paises[pais] = { nombre };
    else if (clase === 'ESTAD') dentro(paises, pais)[estado] = { nombre };
    else if (clase === 'CIUDA') dentro(dentro(paises, pais), estado)[ciudad] = { nombre };
  }
  return paises;
}

let paises: NodoZona | undefined;

/** The name of a country, or of a state in a country; nothing for codes that the session's tree lacks. */
export function nombreZona(...codigos: string[]): string | undefined {
  paises ??= JSON.parse(sesion.leer('kiv_zonas') || '{}');
  const zona = codigos.reduce<NodoZona | undefined>(
    (nodo, codigo) => nodo?.[codigo] as NodoZona | undefined,
    paises,
  );
  return zona?.nombre;
}
