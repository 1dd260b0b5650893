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

/** The portal knows an entry by its place. A list without any still has one that can be chosen, and says nothing. */
const porLugar = (ids: string, nombres: string): Opcion[] =>
  nombres ? pares(ids, nombres).map(([, nombre], n) => [String(n + 1), nombre]) : [['1', '']];

/** What a new ticket is chosen from. A list whose names nobody can tell apart is empty. */
export interface Listas {
  productos: Opcion[];
  patrones: Opcion[];
  tipos: Opcion[];
  prioridades: Opcion[];
  /** What the portal calls the products, by their places. */
  idsProductos: string[];
}

export async function leerListas(): Promise<Listas | undefined> {
  const [una] = (await leerFormularioYek(2, 'portalv2/listas_nuevo_caso', {}, listas)) ?? [];
  return (
    una && {
      productos: porLugar(una.idsProductos, una.productos),
      patrones: porLugar(una.idsPatrones, una.patrones),
      tipos: porLugar(una.idsTipos, una.tipos),
      prioridades: porLugar(una.idsPrioridades, una.prioridades),
      idsProductos: una.idsProductos.split(','),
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

export async function leerDeProducto(id: string): Promise<DeProducto | undefined> {
  const [una] = (await leerFormularioYek(2, 'portalv2/listas_modu_ver', { v_prod_id: id }, deProducto)) ?? [];
  return (
    una && {
      modulos: porLugar(una.idsModulos, una.modulos),
      versiones: porLugar(una.idsVersiones, una.versiones),
    }
  );
}

/** What was chosen is the place in its list, the first being 1. */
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
export const guardarCaso = (uno: CasoNuevo, formulario: number): Promise<boolean> =>
  grabar(
    envioYek(
      2,
      'portalv2/grabar_caso',
      {
        nc_prod: uno.producto,
        nc_ver: uno.version,
        nc_modu: uno.modulo,
        nc_rele: uno.release,
        nc_prio: uno.prioridad,
        nc_tipo: uno.tipo,
        nc_patron: uno.patron,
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
