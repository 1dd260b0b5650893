import { grabar, unoMas } from '../shell/escritura.ts';
import { dicenIgual, texto } from '../shell/filas.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { envioYek, leerFormularioYek } from '../shell/yek.ts';
import { buscarCasos, type Caso } from './casos.datos.ts';
import { pares } from './casos.reglas.ts';

const listas = {
  idsProductos: texto('c_lis_pro_id'),
  productos: texto('c_lis_pro_nom'),
  idsPatrones: texto('c_lis_patr_id'),
  patrones: texto('c_lis_patr_nom'),
  idsTipos: texto('c_lis_tipo_id'),
  tipos: texto('c_lis_tipo_nom'),
  idsPrioridades: texto('c_lis_prio_id'),
  prioridades: texto('c_lis_prio_nom'),
};

/**
 * The entries of a list, each by id and name: its place may be another one when an unfinished ticket comes back. A list
 * without any still has one that can be chosen, and says nothing.
 */
const entradas = (ids: string, nombres: string): Opcion[] =>
  nombres ? pares(ids, nombres).map(([id, nombre]) => [`${id},${nombre}`, nombre]) : [[',', '']];

/** What the portal is told of a choice: its place in the list, the first being 1. */
const lugarEn = (opciones: Opcion[], elegida: string): string =>
  String(opciones.findIndex(([codigo]) => codigo === elegida) + 1);

/** What a new ticket is chosen from. A list whose names nobody can tell apart is empty. */
export interface Listas {
  productos: Opcion[];
  patrones: Opcion[];
  tipos: Opcion[];
  prioridades: Opcion[];
}

export async function leerListas(): Promise<Listas | undefined> {
  const [una] = (await leerFormularioYek(2, 'portalv2/listas_nuevo_caso', {}, listas)) ?? [];
  return (
    una && {
      productos: entradas(una.idsProductos, una.productos),
      patrones: entradas(una.idsPatrones, una.patrones),
      tipos: entradas(una.idsTipos, una.tipos),
      prioridades: entradas(una.idsPrioridades, una.prioridades),
    }
  );
}

const deProducto = {
  idsModulos: texto('c_lis_mod_id'),
  modulos: texto('c_lis_mod_nom'),
  idsVersiones: texto('c_lis_ver_id'),
  versiones: texto('c_lis_ver_nom'),
};

/** What one product has to choose from. */
export interface DeProducto {
  modulos: Opcion[];
  versiones: Opcion[];
}

export async function leerDeProducto(producto: string): Promise<DeProducto | undefined> {
  const [v_prod_id = ''] = producto.split(',');
  const [una] = (await leerFormularioYek(2, 'portalv2/listas_modu_ver', { v_prod_id }, deProducto)) ?? [];
  return (
    una && {
      modulos: entradas(una.idsModulos, una.modulos),
      versiones: entradas(una.idsVersiones, una.versiones),
    }
  );
}

/** What was chosen is the code of its entry. */
export interface CasoNuevo {
  producto: string;
  modulo: string;
  version: string;
  release: string;
  tipo: string;
  prioridad: string;
  patron: string;
  so: string;
  asunto: string;
  descripcion: string;
  pasos: string;
}

type Dicho = Pick<CasoNuevo, 'asunto' | 'descripcion'>;

/** The tickets that say what this one says. */
async function iguales({ asunto, descripcion }: Dicho): Promise<Caso[] | undefined> {
  const hallados = await buscarCasos(asunto.trim(), false, { callada: true });
  return hallados?.filter(
    (otro) => dicenIgual(otro.asunto, asunto) && dicenIgual(otro.descripcion, descripcion),
  );
}

/** The number that the portal gave a ticket which it has just stored; empty when it can't be asked. */
export async function numeroDe(uno: Dicho): Promise<string> {
  const numeros = (await iguales(uno))?.map(({ id }) => Number(id) || 0) ?? [];
  return String(Math.max(0, ...numeros) || '');
}

/** `formulario`: when its form was begun. */
export const guardarCaso = (
  uno: CasoNuevo,
  listas: Listas & DeProducto,
  formulario: number,
): Promise<boolean> =>
  grabar(
    envioYek(
      2,
      'portalv2/grabar_caso',
      {
        nc_prod: lugarEn(listas.productos, uno.producto),
        nc_ver: lugarEn(listas.versiones, uno.version),
        nc_modu: lugarEn(listas.modulos, uno.modulo),
        nc_rele: uno.release,
        nc_prio: lugarEn(listas.prioridades, uno.prioridad),
        nc_tipo: lugarEn(listas.tipos, uno.tipo),
        nc_patron: lugarEn(listas.patrones, uno.patron),
        nc_so: uno.so,
        nc_asunto: uno.asunto,
        nc_descri: uno.descripcion,
        nc_pasos: uno.pasos,
      },
      {
        registro: 'caso nuevo',
        formulario,
        ...unoMas<Dicho>(
          { asunto: uno.asunto, descripcion: uno.descripcion },
          async (dicho) => (await iguales(dicho))?.length,
        ),
      },
    ),
  );
