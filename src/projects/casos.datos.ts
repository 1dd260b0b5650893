import { codificar, direccion, type Opciones, type Peticion } from '../platform/red.ts';
import { cambio } from '../shell/cambios.ts';
import { grabar, unoMas } from '../shell/escritura.ts';
import { bandera, dicenIgual, entero, type Fila, filasDe, texto } from '../shell/filas.ts';
import { type OpcionesDatos, pedirDatos, type Valores } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { entero as numero, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { pedirConSesion } from '../shell/solicitud.ts';
import { usuarioYek } from '../shell/yek.acceso.ts';
import { envioYek, leerServicioYek, servicioYek, tablasDe } from '../shell/yek.ts';
import { pares } from './casos.reglas.ts';

const caso = {
  id: texto('c_id'),
  prioridad: texto('c_prioe'),
  /** Since it was opened, with their fraction. */
  dias: texto('c_diasa'),
  /** "Si" or "No". */
  abierto: texto('c_abi'),
  nombreEmpresa: texto('c_emp_nom'),
  empresa: texto('c_emp'),
  sucursal: texto('c_sucur'),
  contacto: texto('c_usua'),
  asunto: texto('c_asu'),
  estado: texto('c_est'),
  producto: texto('c_prod'),
  modulo: texto('c_mod'),
  version: texto('c_ver'),
  solicitado: texto('c_fec'),
  tipo: texto('c_tipo'),
  descripcion: texto('c_desc'),
  patron: texto('c_patr'),
  pasos: texto('c_paso'),
  sistema: texto('c_so'),
  compilacion: texto('c_comp'),
  /** The user who manages it. */
  gerente: texto('c_userg'),
};

/** A support ticket, as lists and searches give it. Nothing else tells its values. */
export type Caso = Fila<typeof caso>;

/** The service expects an empty pair before all others. */
const pedirCasos = (valores: Valores, opciones?: OpcionesDatos) =>
  leerServicioYek(servicioYek(2, 'portalv2/lista_casos2', valores).replace('?', '?&'), caso, opciones);

/** So many tickets are listed at most. */
export const maximoCasos = 100;

export const listarCasos = (modo: string): Promise<Caso[] | undefined> =>
  pedirCasos({ v_busq: modo, v_opc: maximoCasos });

/** Finds tickets by their number, or by a text anywhere in them. */
export const buscarCasos = (
  escrito: string,
  porNumero: boolean,
  opciones?: OpcionesDatos,
): Promise<Caso[] | undefined> =>
  pedirCasos({ v_busq: porNumero ? '_BUSQ_AVAN1' : '_BUSQ_AVAN2', vBus_Val: escrito }, opciones);

const estados: Record<string, string> = { _CASOS_ABIERTOS: 'Abiertos', _CASOS_CERRADOS: 'Cerrados' };

/** Finds a text among the tickets of a list. */
export function filtrarCasos(modo: string, escrito: string): Promise<Caso[] | undefined> {
  const estado = estados[modo];
  return pedirCasos({
    v_busq: '_BUSQ_AVAN2',
    vBus_Val: escrito,
    ...(estado && { busq_movil: estado }),
  });
}

/** Some services know no sessions. */
const sinSesion = (ruta: string, valores: Valores) => direccion(sesion.leer('ip_yek2'), ruta, valores);

const entrada = {
  tipo: texto('tip'),
  subtipo: texto('stip'),
  publico: texto('pub'),
  fecha: texto('fec'),
  usuario: texto('unom'),
  texto: texto('des'),
  referencia: texto('ref'),
};

/** Something that happened to a ticket. The text of a file is its name. */
export type Entrada = Fila<typeof entrada>;

export const leerHistoria = (id: string, filtro: string): Promise<Entrada[] | undefined> =>
  leerServicioYek(
    sinSesion('ws_tck_tl/get_tl', { tck: id, corp: usuarioYek().empresa, pref: filtro }),
    entrada,
  );

const comentario = { texto: texto('cc_com'), usuario: texto('cc_usua'), fecha: texto('cc_fec_hor') };

export type Comentario = Fila<typeof comentario>;

export const leerComentarios = (id: string, opciones?: OpcionesDatos): Promise<Comentario[] | undefined> =>
  leerServicioYek(servicioYek(2, 'portalv2/lista_comen', { v_caso: id }), comentario, opciones);

export const guardarComentario = (id: string, escrito: string, formulario: number): Promise<boolean> =>
  grabar(
    envioYek(
      2,
      'portalv2/grabar_comentario',
      { nc_caso: id, nc_com: escrito },
      {
        registro: `comentario ${id}`,
        formulario,
        ...unoMas(
          escrito,
          async (buscado) =>
            (await leerComentarios(id, { callada: true }))?.filter((uno) => dicenIgual(uno.texto, buscado))
              .length,
        ),
      },
    ),
  );

const documento = {
  id: texto('cd_id'),
  nombre: texto('cd_doc'),
  tamano: texto('cd_tam'),
  observacion: texto('cd_obs'),
  fecha: texto('cd_fec_hor'),
};

export type Documento = Fila<typeof documento>;

export const leerDocumentos = (id: string): Promise<Documento[] | undefined> =>
  leerServicioYek(servicioYek(2, 'portalv2/lista_docum', { v_caso: id }), documento);

export const traerDocumento = ({ id, nombre }: Documento, alAvanzar: Opciones['alAvanzar']): Peticion =>
  pedirConSesion(servicioYek(2, `PortalV2/gf/${codificar(nombre)}`, { id }, 'ss'), {
    archivo: true,
    ...(alAvanzar && { alAvanzar }),
  });

const edicion = {
  prioridad: texto('c15'),
  enfoque: bandera('c16'),
  usuario: texto('c17'),
  idsUsuarios: texto('c19'),
  usuarios: texto('c20'),
  idsPrioridades: texto('c21'),
  prioridades: texto('c22'),
  areas: texto('c23'),
  area: texto('c24'),
};

/** What the manager of a ticket can change. A value that its list doesn't offer is missing. */
export interface Cambiable {
  area?: string | undefined;
  usuario?: string | undefined;
  prioridad?: string | undefined;
  enfoque: boolean;
}

interface ListasEdicion {
  areas: Opcion[];
  usuarios: Opcion[];
  prioridades: Opcion[];
}

export interface EdicionCaso {
  guardado: Cambiable;
  listas: ListasEdicion;
  /** Several users have the name of the one who has the ticket: it can be any of them. */
  usuarioDudoso: boolean;
}

export async function leerEdicion(id: string): Promise<EdicionCaso | undefined> {
  const leida = await pedirDatos(
    sinSesion('portalV2/edicion_ger', { v_id_caso: id }),
    (respuesta) => filasDe(`[${respuesta}]`, edicion)?.[0],
  );
  if (!leida) return undefined;
  const listas = {
    areas: pares(leida.areas, leida.areas),
    usuarios: pares(leida.idsUsuarios, leida.usuarios),
    prioridades: pares(leida.idsPrioridades, leida.prioridades),
  };
  const tocayos = listas.usuarios.filter(([, nombre]) => nombre === leida.usuario);
  const codigo = (opciones: Opcion[], buscado: string) => opciones.find(([uno]) => uno === buscado)?.[0];
  return {
    listas,
    guardado: {
      area: codigo(listas.areas, leida.area),
      usuario: tocayos[0]?.[0],
      prioridad: codigo(listas.prioridades, leida.prioridad),
      enfoque: leida.enfoque,
    },
    usuarioDudoso: tocayos.length > 1,
  };
}

const columnas = {
  area: texto('Req_Area_Solucion'),
  usuario: entero('USER_ASIG'),
  prioridad: texto('PRIORIDAD_GERENCIA'),
  enfoque: bandera('Enfoque'),
  enfocadoPor: entero('Enfoque_User'),
};

/** Ids are numbers there, but those of a KIV3 server needn't be. */
const comoId = (id: string): string | Sentencia => numero(id) ?? id;

/** Stores what is there of a ticket's values; what is missing stays as it is. */
export const guardarEdicion = (
  id: string,
  { area, usuario, prioridad, enfoque }: Cambiable,
): Promise<boolean> =>
  grabar(
    cambio({
      servidor: tablasDe(2),
      tabla: sentencia`CRM_CASOS`,
      columnas,
      valores: {
        area,
        usuario: usuario === undefined ? undefined : comoId(usuario),
        prioridad,
        enfoque: String(enfoque),
        enfocadoPor: enfoque ? comoId(sesion.leer('id_user_yek2')) : undefined,
      },
      donde: sentencia`ID_CASO = ${comoId(id)}`,
    }),
  );
