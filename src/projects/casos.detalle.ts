import { carpeta } from '../platform/archivos.ts';
import type { Peticion } from '../platform/red.ts';
import { apertura } from '../shell/apertura.ts';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, dejarCambios, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { cajaCopia, type Remoto } from '../shell/files/copias.ts';
import { nombreVisible } from '../shell/files/documentos.vistas.ts';
import { porId } from '../shell/fragmento.ts';
import { cargarDetalle } from '../shell/record/detalle.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import {
  type Caso,
  type Entrada,
  guardarComentario,
  leerComentarios,
  leerDocumentos,
  leerHistoria,
  traerDocumento,
} from './casos.datos.ts';
import { editarcaso } from './casos.edicion.ts';
import { filtros } from './casos.reglas.ts';
import { type Detalle, esArchivo, type Nuevo, vistaCaso, vistaComentario } from './casos.vistas.ts';

/** Copies live no longer than a ticket is looked at. Documents and the files of the history are numbered apart. */
const copias = carpeta('casos');
const copiasHistoria = carpeta('casos', 'historia');

export function vaciarCopias(): void {
  copias.vaciar();
  copiasHistoria.vaciar();
}

const caja = (lugar: typeof copias, remoto: Remoto) => cajaCopia(lugar, remoto, { eliminable: false });

/** The list below tells some of what is edited. */
export const alEditar = { releer(_caso: Caso): void {} };

/** What the last page showed when the user last chose; other tickets begin with it. */
let papeles: Detalle['papeles'] = 'comentarios';

const detalle = crearVista<Detalle>('detalles', (una) => {
  const { caso, filtro, pestana } = una.estado;
  return vistaCaso(una.estado, sesion.leer('id_user_yek2'), {
    volver: () => detalle.cerrar(),
    reintentar: () => rendercaso(caso, filtro, pestana),
    elegir: (cual) => una.poner({ pestana: cual }),
    verPapeles(cuales) {
      papeles = cuales;
      una.poner({ papeles });
    },
    editar: () =>
      editarcaso(caso.id, una, () => {
        rendercaso(caso);
        alEditar.releer(caso);
      }),
    comentar: () => nuevocomen(una),
    filtrar: () => filtro_timeline(una),
    ampliar: (ampliada) => una.poner({ ampliada }),
  });
});

/** Opens a ticket, or opens it anew with another part of its history. */
export function rendercaso(caso: Caso, filtro = 0, pestana = 0): void {
  if (!caso.id) return void alerta('El servidor no dio el número de este ticket. Carga la lista de nuevo.');
  vaciarCopias();
  const una = detalle.abrir({
    caso,
    filtro,
    pestana,
    recorrido: false,
    leido: false,
    ampliada: false,
    papeles,
  });
  cargarHistoria(una);
  // The list has told all that a ticket says of itself.
  cargarDetalle(una, Promise.resolve(true), rendercomentarios(una), renderdocumentos(una));
}

/** What was asked for again since, for a comment that an earlier answer may lack, is dropped. */
const lecturas = { historia: apertura(), comentarios: apertura() };

async function cargarHistoria(una: Abierta<Detalle>): Promise<void> {
  const { caso, filtro } = una.estado;
  const vigente = lecturas.historia.abrir();
  const leida = await leerHistoria(caso.id, (filtros[filtro] ?? filtros[0])[1]);
  if (!vigente()) return;
  const historia = leida?.map((entrada) =>
    esArchivo(entrada) ? { ...entrada, caja: cajaHistoria(una, entrada) } : entrada,
  );
  una.poner({ ...(historia && { historia }), recorrido: true });
}

async function rendercomentarios(una: Abierta<Detalle>): Promise<void> {
  const vigente = lecturas.comentarios.abrir();
  const comentarios = await leerComentarios(una.estado.caso.id);
  if (vigente()) una.poner({ comentarios });
}

async function renderdocumentos(una: Abierta<Detalle>): Promise<void> {
  const leidos = await leerDocumentos(una.estado.caso.id);
  const documentos = leidos?.map((uno) => ({
    ...uno,
    // Without its number the server can't be asked for it.
    ...(uno.id && {
      caja: caja(copias, {
        clave: uno.id,
        nombre: uno.nombre,
        traer: (alAvanzar) => traerDocumento(uno, alAvanzar),
      }),
    }),
  }));
  una.poner({ documentos });
}

/** A file of the history is known by its name alone; the documents tell which one that is. */
function cajaHistoria(una: Abierta<Detalle>, { referencia, texto: nombre }: Entrada): HTMLElement {
  const traer: Remoto['traer'] = (alAvanzar) => {
    const { documentos } = una.estado;
    const documento = documentos?.find((uno) => uno.nombre === nombre);
    return documento ? traerDocumento(documento, alAvanzar) : sinDocumento(nombre, documentos !== undefined);
  };
  return caja(copiasHistoria, { clave: referencia || nombre, nombre, traer });
}

function sinDocumento(nombre: string, leidos: boolean): Peticion {
  alerta(
    leidos
      ? `“${nombreVisible(nombre)}” ya no está entre los documentos de este ticket.`
      : 'No se pudieron leer los documentos de este ticket. Ábrelo de nuevo.',
  );
  return { desenlace: Promise.resolve({ fin: 'detenida', estado: 0, texto: '' }), detener() {} };
}

async function filtro_timeline({ estado }: Abierta<Detalle>): Promise<void> {
  const nombres = filtros.map(([nombre]) => nombre);
  const elegido = await hojaAcciones('Filtrar', nombres, estado.filtro);
  if (elegido !== undefined) rendercaso(estado.caso, elegido, 1);
}

const formulario = crearVista<Nuevo>('comentario', (una) =>
  vistaComentario(una, { volver: () => atrascomen(una), guardar: () => grabarcomen(una) }),
);

const recuperar = conBorrador<Pick<Nuevo, 'texto' | 'enviado' | 'formulario'>>('comentario-caso');

function nuevocomen(de: Abierta<Detalle>): void {
  const una = formulario.abrir({ de, texto: '', formulario: Date.now() });
  recuperar({
    registro: de.estado.caso.id,
    titulo: `Comentario del ticket ${de.estado.caso.id}`,
    leer() {
      const { de: _, ...escrito } = una.estado;
      return una === formulario.actual() && escrito.texto ? escrito : undefined;
    },
    poner: (entradas) => una.poner(entradas),
  });
}

async function grabarcomen(una: Abierta<Nuevo>): Promise<void> {
  const { de, texto, formulario: desde } = una.estado;
  if (!texto) return alerta('Escriba un comentario');
  una.poner({ enviado: true });
  if (!(await una.guardar(() => guardarComentario(de.estado.caso.id, texto, desde)))) return;
  de.esperar(rendercomentarios(de));
  formulario.cerrar();
  // It is part of the history too.
  cargarHistoria(de);
  porId('detalles_contenido')?.scrollTo(0, 0);
}

async function atrascomen({ estado: { de, texto, enviado } }: Abierta<Nuevo>): Promise<void> {
  if (texto && !(await dejarCambios())) return;
  formulario.cerrar();
  if (enviado) de.esperar(rendercomentarios(de));
}
