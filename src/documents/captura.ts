import { html } from 'lit-html';
import { conBorrador } from '../shell/borrador.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import {
  type Adjunto,
  adjuntarArchivo,
  adjuntarImagen,
  conImagen,
  imagenInterrumpida,
} from '../shell/files/adjuntos.ts';
import { fichaUsuario } from '../shell/list/moduser.datos.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { exigir, ligado } from '../shell/record/formulario.ts';
import { seguirCon } from '../shell/record/pasos.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { GAD_graba, type Repositorio } from './captura.datos.ts';
import { noCabe, nombreGuardado, pesoFoto } from './captura.reglas.ts';
import { type Captura, empezada, textoGuardado, vistaCaptura } from './captura.vistas.ts';
import { paginaDe, repositorios } from './listado.reglas.ts';

const formulario = crearVista<Captura>('scan_documentos', (una) => vistaCaptura(una, modScan_doc));

/** A form without anything in it, but with what is already known of the user. */
const vacia = (usuario?: Captura['usuario']): Captura => ({
  titulo: 'Escanear documento',
  abierta: new Date(),
  usuario,
  repositorio: 'USUARIOS',
  referencia: '',
  privado: false,
  visible: false,
  comentario: '',
});

const actual = () => formulario.actual() as NonNullable<ReturnType<typeof formulario.actual>>;

/** A new document takes the place of the one before; without a new one that stays. */
async function adjuntar(eleccion: Promise<Adjunto | undefined>): Promise<void> {
  const una = actual();
  const adjunto = await eleccion;
  if (!adjunto) return;
  // A name that was written before there was a document is meant for this one.
  const escrita = una.estado.adjunto ? '' : una.estado.referencia;
  ligado(una, 'adjunto').escribir(adjunto);
  ligado(una, 'referencia').escribir(escrita || adjunto.nombre);
}

const limiteNavegador = 10 * 1024 * 1024;

/** Takes a document into the hand and puts it into the server's store. */
const modScan_doc = {
  async iniciar(): Promise<void> {
    formulario.abrir(vacia());
    const [usuario] = (await fichaUsuario(sesion.leer('id_kiv'))) ?? [];
    actual().poner({ usuario });
  },

  arch_dig_rep(repositorio: Repositorio): void {
    actual().poner({ repositorio, titulo: repositorios[repositorio] });
  },

  nuevodocu: (): Promise<void> => adjuntar(adjuntarArchivo(noCabe)),

  nueva_foto: (): Promise<void> =>
    adjuntar(
      adjuntarImagen({
        maximo: pesoFoto,
        revisar: ({ size }) => (size < limiteNavegador ? undefined : '¡Error! Tamaño máximo 10MB'),
      }),
    ),

  /** Drops the document; what was written about it stays for the next one. */
  cancelarcambioimagen(): void {
    actual().poner({ adjunto: undefined, referencia: '' });
  },

  async cancelar(): Promise<void> {
    if (await abandonar()) formulario.abrir(vacia(actual().estado.usuario));
  },

  async actualizar(): Promise<void> {
    const una = actual();
    const { adjunto, referencia, comentario } = una.estado;
    if (!exigir(una, { adjunto, referencia, comentario }) || !adjunto) return;
    const nombre = nombreGuardado(referencia, adjunto.nombre);
    const documento = { ...una.estado, nombre };
    if (!(await una.guardar(() => GAD_graba(documento, adjunto)))) return;
    formulario.abrir(vacia(una.estado.usuario));
    const pagina = paginaDe(documento);
    await seguirCon(
      textoGuardado(documento),
      'Subir otro documento',
      pagina ? { 'Ver el documento': pagina } : { 'Ir al inicio': 'inicio' },
    );
  },
};

const abandonar = async (): Promise<boolean> =>
  !empezada(actual().estado) ||
  confirmar('El documento no está guardado. ¿Descartarlo?', 'Descartar', 'Seguir aquí');

const recuperar = conBorrador<Partial<Captura>>('captura');

pantalla(html``, async () => {
  modScan_doc.iniciar();
  const { soltar } = await recuperar({
    registro: '',
    leer() {
      const { usuario: _, faltas: __, ...captura } = actual().estado;
      return empezada(captura) ? captura : undefined;
    },
    poner: ({ adjunto, ...captura }) =>
      actual().poner({ ...captura, adjunto: adjunto && conImagen(adjunto) }),
  });
  alSalir(async () => {
    if (!(await abandonar())) return false;
    await soltar();
    return true;
  });
  await adjuntar(imagenInterrumpida({ maximo: pesoFoto }));
});
