import { carpeta } from '../platform/archivos.ts';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { cajaExterno, leerExternos } from '../shell/files/externos.ts';
import { sinLimite } from '../shell/peticiones.ts';
import { cargarDetalle } from '../shell/record/detalle.ts';
import { verUltima } from '../shell/record/pasos.ts';
import type { Sentencia } from '../shell/sentencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import type { Comentario, Registro } from './registros.datos.ts';
import { type ConNombre, type Detalle, vistaRegistro } from './registros.vistas.ts';

/** What the detail needs to know of one kind of record. */
export interface ClaseDetalle<F extends ConNombre> {
  /** What the page with its values is called. */
  principal?: string;
  /** Stands for the title of one without a name; otherwise its id does. */
  sinNombre?: string;
  leer(id: string): Promise<F[] | undefined>;
  /** Asks what the codes of a record stand for. */
  nombres(ficha: F): Record<string, Promise<string | undefined> | string>;
  secciones(ficha: F, detalle: Detalle<F>): unknown;
  comentarios(id: string): Promise<Comentario[] | undefined>;
  /** What the server calls its files, and their table where that doesn't depend on the server. */
  archivos: { tipo: string; tabla?: Sentencia };
  /** Folder of the copies on this device. They live no longer than a record is looked at. */
  carpeta: string;
}

interface Agregar {
  comentar(registro: Registro, recargar: () => void): void;
  adjuntar(registro: Registro, recargar: () => void): void;
}

/** The view of a record with its comments and files. The result opens it; without `agregar` it's only read. */
export function crearDetalle<F extends ConNombre>(
  clase: ClaseDetalle<F>,
  agregar?: Agregar,
): (registro: Registro) => void {
  const copias = carpeta(clase.carpeta);
  dispositivoListo.then(() => copias.vaciar());

  const detalle = crearVista<Detalle<F>>('modclidetal', (una) => {
    const { registro } = una.estado;
    const recargar = () => detalles(registro, una.estado.pestana);
    return vistaRegistro(una.estado, {
      volver: () => detalle.cerrar(),
      reintentar: recargar,
      elegir: (pestana) => una.poner({ pestana }),
      ...(agregar && {
        comentar: () => agregar.comentar(registro, recargar),
        adjuntar: () => agregar.adjuntar(registro, recargar),
      }),
      secciones: (ficha) => clase.secciones(ficha, una.estado),
      textos: clase,
    });
  });

  /** Who added something to one of its pages comes back to that one, and sees it there. */
  function detalles(registro: Registro, pestana = 0): void {
    copias.vaciar();
    const una = detalle.abrir({ registro, textos: {}, comentado: false, leido: false, pestana });
    const alLlegar = () => {
      if (pestana && una.visible()) verUltima();
    };
    cargarDetalle(una, cargarFicha(una, alLlegar), cargarArchivos(una).then(alLlegar));
  }

  /** Shows the record with its codes at once; what they stand for and its comments follow, each as it comes. */
  async function cargarFicha(una: Abierta<Detalle<F>>, alComentar: () => void): Promise<unknown> {
    const fichas = await clase.leer(una.estado.registro.id);
    if (!fichas) return void una.poner({ comentado: true });
    const [ficha = null] = fichas;
    una.poner({ ficha, ...(!ficha && { comentarios: [] }) });
    if (!ficha) return ficha;
    for (const [nombre, pedido] of Object.entries(clase.nombres(ficha)))
      Promise.resolve(pedido).then((texto) =>
        una.poner({ textos: { ...una.estado.textos, [nombre]: texto ?? 'No se pudo cargar' } }),
      );
    clase.comentarios(una.estado.registro.id).then((comentarios) => {
      una.poner({ comentarios, comentado: true });
      alComentar();
    });
    return ficha;
  }

  async function cargarArchivos(una: Abierta<Detalle<F>>): Promise<void> {
    const { tipo, tabla } = clase.archivos;
    const externos = await leerExternos(una.estado.registro.id, tipo, tabla, sinLimite);
    const archivos = externos?.map((externo) => ({
      externo,
      caja: cajaExterno(copias, tipo, externo, { eliminable: false }),
    }));
    una.poner({ archivos });
  }

  return detalles;
}
