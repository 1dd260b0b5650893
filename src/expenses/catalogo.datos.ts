import { type Fila, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const columnas = {
  grupo: texto('Grupo_Categoria'),
  codigo: texto('codigo'),
  nombre: texto('Descripcion'),
  icono: texto('info_url_cancelacion'),
  categoria: texto('Codigo_Relacionado'),
  empresa: texto('Empresa'),
};

export type Concepto = Fila<typeof columnas>;

/**
 * The expense categories of this company with the types of expenses, and where budgets lead to. Its own types stand first:
 * others may use the same codes.
 */
export type Catalogo = readonly Concepto[];

/** Servers may fill the codes of companies up with blanks. */
const propia = ({ empresa }: Concepto) => empresa.trimEnd() === sesion.leer('id_emp_kiv').trimEnd();

async function leer(callada: boolean): Promise<Catalogo | undefined> {
  const filas = await leerTabla(
    columnas,
    sentencia`FROM SIST_Lista_7 WHERE Grupo_Categoria IN ('GASCT', 'GASTP', 'GASDP')`,
    // A form can't do without them.
    callada ? { callada } : { limite: 0 },
  );
  const ajena = (una: Concepto) => !propia(una) && una.grupo !== 'GASCT';
  return filas && [...filas.filter(propia), ...filas.filter(ajena)];
}

let leido: Catalogo | undefined;
/** Who only wants names doesn't wait as long as a form. */
const enCamino = new Map<boolean, Promise<Catalogo | undefined>>();

/** Reads the catalogue once for the page. `callada`: it only names what is there, and codes can stand for themselves. */
export async function leerCatalogo(callada = true): Promise<Catalogo | undefined> {
  if (leido) return leido;
  const pedido = enCamino.get(callada) ?? leer(callada);
  enCamino.set(callada, pedido);
  const catalogo = await pedido.finally(() => enCamino.delete(callada));
  if (catalogo?.length) leido = catalogo;
  return catalogo;
}

/** The same for reports and budgets, which take no other company's types. */
export async function leerCatalogoPropio(callada = true): Promise<Catalogo | undefined> {
  const catalogo = await leerCatalogo(callada);
  return catalogo?.filter((uno) => uno.grupo !== 'GASTP' || propia(uno));
}

/** Servers take codes for the same that differ in capitals, or in blanks at the end. */
export const mismoCodigo = (uno: string, otro: string) =>
  uno.trimEnd().toUpperCase() === otro.trimEnd().toUpperCase();

export const categoriaDe = (catalogo: Catalogo, codigo: string): Concepto | undefined =>
  catalogo.find((una) => una.grupo === 'GASCT' && mismoCodigo(una.codigo, codigo));

export const tipoDe = (catalogo: Catalogo, categoria: string, codigo: string): Concepto | undefined =>
  catalogo.find(
    (uno) =>
      uno.grupo === 'GASTP' && mismoCodigo(uno.categoria, categoria) && mismoCodigo(uno.codigo, codigo),
  );

/** The categories that this company offers. */
export const opcionesCategoria = (catalogo: Catalogo): Opcion[] =>
  catalogo.filter(({ grupo }) => grupo === 'GASCT').map(({ codigo, nombre }) => [codigo, nombre]);

/** The types of a category, each code once. */
export const opcionesTipo = (catalogo: Catalogo, categoria: string): Opcion[] =>
  catalogo
    .filter((uno) => mismoCodigo(uno.categoria, categoria) && uno === tipoDe(catalogo, categoria, uno.codigo))
    .map(({ codigo, nombre }) => [codigo, nombre]);

/** The kinds of destination of a trip budget, each code once. */
export const opcionesDestino = (catalogo: Catalogo): Opcion[] => {
  const destinos = catalogo.filter(({ grupo }) => grupo === 'GASDP');
  return destinos
    .filter((uno) => uno === destinos.find(({ codigo }) => codigo === uno.codigo))
    .map(({ codigo, nombre }) => [codigo, nombre]);
};
