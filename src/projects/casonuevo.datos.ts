import { grabar, unoMas } from '../shell/escritura.ts';
import { dicenIgual, type Fila, texto } from '../shell/filas.ts';
import { envioYek, leerFormularioYek } from '../shell/yek.ts';
import { buscarCasos } from './casos.datos.ts';

const listas = {
  productos: texto('c_lis_pro_nom'),
  idsProductos: texto('c_lis_pro_id'),
  patrones: texto('c_lis_patr_nom'),
  tipos: texto('c_lis_tipo_nom'),
  prioridades: texto('c_lis_prio_nom'),
};

/** What a new ticket is chosen from: names, and ids, separated by commas. */
export type Listas = Fila<typeof listas>;

export const leerListas = async (): Promise<Listas | undefined> =>
  (await leerFormularioYek(2, 'portalv2/listas_nuevo_caso', {}, listas))?.[0];

const deProducto = { modulos: texto('c_lis_mod_nom'), versiones: texto('c_lis_ver_nom') };

export const leerDeProducto = async (id: string): Promise<Fila<typeof deProducto> | undefined> =>
  (await leerFormularioYek(2, 'portalv2/listas_modu_ver', { v_prod_id: id }, deProducto))?.[0];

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

/** How many tickets say what this one says. */
async function contarCasos({ asunto, descripcion }: Pick<CasoNuevo, 'asunto' | 'descripcion'>) {
  const hallados = await buscarCasos(asunto.trim(), false, { callada: true });
  return hallados?.filter(
    (otro) => dicenIgual(otro.asunto, asunto) && dicenIgual(otro.descripcion, descripcion),
  ).length;
}

export const guardarCaso = (uno: CasoNuevo): Promise<boolean> =>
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
        ...unoMas({ asunto: uno.asunto, descripcion: uno.descripcion }, contarCasos),
      },
    ),
  );
