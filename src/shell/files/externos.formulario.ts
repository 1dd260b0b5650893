import { html, nothing } from 'lit-html';
import { X } from 'lucide';
import { conBorrador } from '../borrador.ts';
import { confirmar } from '../dialogs/dialogos.ts';
import { icono } from '../iconos.ts';
import { textoTamano } from '../numeros.ts';
import { seccion } from '../record/detalle.ts';
import { barraEnviar, type ConFaltas, campo, exigir, ligado } from '../record/formulario.ts';
import { tiempo } from '../tiempo.ts';
import { type Abierta, crearVista } from '../vista.ts';
import { cabecera, dato } from '../vistas.ts';
import { type Adjunto, adjuntarArchivo, adjuntarImagen, conImagen, imagenInterrumpida } from './adjuntos.ts';
import { zonaAdjunto } from './adjuntos.vistas.ts';
import { extensionDe } from './documentos.vistas.ts';
import { type Destino, noCabeExterno, subirExterno } from './externos.ts';

interface Entradas {
  adjunto?: Adjunto;
  referencia: string;
  comentario: string;
  /** When the form was begun. */
  formulario: number;
}

interface Opciones {
  /** The record that the file is for, and the number of its table. */
  registro: string;
  tabla: number;
  lista: Destino['lista'];
  /** What its user calls it. */
  nombre: string;
  /** Takes pictures too, under a name that the user may give them. */
  conFotos?: boolean;
  /** The next file begins with what was entered for this one. */
  repiteEntradas?: boolean;
  alFallarEscaner?(motivo: string): void;
  /** Runs when the record has a new file, or may have one. */
  alCambiar(): void;
}

interface Formulario extends Entradas, Opciones, ConFaltas {
  /** A file was sent. Even without an answer the server may have it. */
  enviado: boolean;
  /** What it began with, of the file before: the server has that. */
  repetidas: typeof vacias;
}

type Abierto = Abierta<Formulario>;

const vacias: Omit<Entradas, 'formulario'> = { adjunto: undefined, referencia: '', comentario: '' };

/** Whether something would be lost with the form. */
const empezado = ({ adjunto, referencia, comentario, repetidas }: Formulario): boolean =>
  (adjunto && (adjunto !== repetidas.adjunto || referencia !== repetidas.referencia)) ||
  (comentario !== '' && comentario !== repetidas.comentario);

/** What the form of a record begins with. Another one's would put its file into the wrong record. */
let siguientes = { registro: '', entradas: vacias };

const formulario = crearVista<Formulario>('modscandoc', (una) => {
  const { adjunto, comentario, conFotos } = una.estado;
  const momento = adjunto?.modificado && tiempo.momento(adjunto.modificado);
  return html`
    <section id="modscandoc" class="vista" hidden>
      ${cabecera('Archivos Externos', {
        volver: () => atras_arch_ext(una),
        controles: html`
          <button class="simple" aria-label="Volver a empezar" ?hidden=${!conFotos || (!adjunto && !comentario)} @click=${() => cancelar(una)}>
            ${icono(X)}
          </button>
        `,
      })}
      <main class="contenido">
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${zonaAdjunto(adjunto, {
            elegirArchivo: () => adjuntar(una, adjuntarArchivo(noCabeExterno)),
            ...(conFotos && {
              tomarImagen: () => adjuntar(una, adjuntarImagen({ ...una.estado, para: para(una.estado) })),
            }),
            quitar: () => una.poner({ adjunto: undefined, referencia: '' }),
            falta: ligado(una, 'adjunto').falta,
          })}
          ${conFotos ? campo({ ...ligado(una, 'referencia'), etiqueta: 'Referencia' }) : nothing}
          ${campo({ ...ligado(una, 'comentario'), forma: 'parrafo', etiqueta: 'Comentario' })}
        </form>
        <div class="secciones">
          ${seccion(
            'Datos del Archivo',
            html`${dato('Nombre Original', adjunto?.nombre)} ${dato('Fecha Registro', tiempo.fecha(new Date()))}
            ${conFotos ? nothing : html`${dato('Creado', momento)} ${dato('Modificado', momento)}`}`,
          )}
          ${seccion(
            'Información Adicional',
            html`${dato('Tamaño', adjunto && textoTamano(adjunto.contenido.size))}
            ${dato('Tipo', adjunto && extensionDe(adjunto.nombre))}`,
          )}
        </div>
      </main>
      ${barraEnviar('Guardar', () => guardar(una))}
    </section>
  `;
});

/** What its user finds again when the device has ended the app. */
const para = ({ tabla, registro, nombre }: Opciones) => ({
  registro: `${tabla} ${registro}`,
  titulo: `Archivo de ${nombre || registro}`,
});

const recuperar = conBorrador<Entradas>('archivo-externo');

/** Opens the form for a new file over the record on the second server that it is for. */
export function add_documents(opciones: Opciones): void {
  const { registro, entradas } = siguientes;
  const inicio = registro === opciones.registro ? entradas : vacias;
  const una = formulario.abrir({
    ...inicio,
    repetidas: inicio,
    ...opciones,
    formulario: Date.now(),
    enviado: false,
  });
  recuperar({
    ...para(opciones),
    leer() {
      const { adjunto, referencia, comentario, formulario: desde } = una.estado;
      return una === formulario.actual() && empezado(una.estado)
        ? { adjunto, referencia, comentario, formulario: desde }
        : undefined;
    },
    poner: ({ adjunto, ...textos }) => una.poner({ ...textos, adjunto: adjunto && conImagen(adjunto) }),
  }).then(() => adjuntar(una, imagenInterrumpida({ para: para(opciones) })));
}

async function adjuntar(una: Abierto, eleccion: Promise<Adjunto | undefined>): Promise<void> {
  const adjunto = await eleccion;
  if (!adjunto) return;
  ligado(una, 'adjunto').escribir(adjunto);
  ligado(una, 'referencia').escribir(adjunto.nombre);
}

async function guardar(una: Abierto): Promise<void> {
  const { registro, adjunto, referencia, comentario, repiteEntradas } = una.estado;
  // A file can do without the reference. Whoever has to go back for something else is reminded of it.
  const falta = !adjunto || !comentario;
  if (!exigir(una, { adjunto, comentario, ...(falta && { referencia }) }) || !adjunto) return;
  // Sent once more it's another file, which may not arrive.
  una.poner({ enviado: true, repetidas: vacias });
  if (!(await una.guardar(() => subirExterno(adjunto, una.estado)))) return;
  siguientes = { registro, entradas: repiteEntradas ? { adjunto, referencia, comentario } : vacias };
  salir(una);
}

function salir({ estado }: Abierto): void {
  formulario.cerrar();
  if (estado.enviado) estado.alCambiar();
}

const descartar = async ({ estado }: Abierto): Promise<boolean> =>
  !empezado(estado) || confirmar('El archivo no está guardado. ¿Descartarlo?', 'Descartar', 'Seguir aquí');

async function cancelar(una: Abierto): Promise<void> {
  if (await descartar(una)) una.poner({ ...vacias, faltas: [] });
}

async function atras_arch_ext(una: Abierto): Promise<void> {
  if (!(await descartar(una))) return;
  const { registro } = una.estado;
  if (siguientes.registro === registro) siguientes = { registro, entradas: vacias };
  salir(una);
}
