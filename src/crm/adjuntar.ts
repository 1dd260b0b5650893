import { html } from 'lit-html';
import { Save, X } from 'lucide';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { type Adjunto, adjuntarArchivo, adjuntarImagen } from '../shell/files/adjuntos.ts';
import { zonaAdjunto } from '../shell/files/adjuntos.vistas.ts';
import { extensionDe } from '../shell/files/documentos.vistas.ts';
import { noCabeExterno, subirExterno } from '../shell/files/externos.ts';
import { icono } from '../shell/iconos.ts';
import { textoTamano } from '../shell/numeros.ts';
import { conBorrador } from '../shell/record/borrador.ts';
import { seccion } from '../shell/record/detalle.ts';
import { type ConFaltas, campo, exigir, ligado } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';

interface Entradas {
  adjunto?: Adjunto | undefined;
  referencia: string;
  comentario: string;
}

/** The record that the file is for. */
interface Destino {
  registro: string;
  tabla: number;
  /** Runs when the record has a new file, or may have one. */
  alCambiar(): void;
}

interface Opciones {
  repiteEntradas?: boolean;
  alFallarEscaner?(motivo: string): void;
}

interface Formulario extends Entradas, Destino, ConFaltas {
  opciones: Opciones;
  /** A file was sent. Even without an answer the server may have it. */
  enviado: boolean;
}

type Abierto = Abierta<Formulario>;

const vacias: Entradas = { adjunto: undefined, referencia: '', comentario: '' };

/** What the form begins with. */
let siguientes = vacias;

const fechaRegistro = tiempo.corta(new Date());

const formulario = crearVista<Formulario>('modscandoc', (una) => {
  const { adjunto, comentario } = una.estado;
  return html`
    <section id="modscandoc" class="vista" hidden>
      ${cabecera('Archivos Externos', {
        volver: () => atras_arch_ext(una),
        controles: html`
          <button class="simple" aria-label="Volver a empezar" ?hidden=${!adjunto && !comentario} @click=${() => cancelar(una)}>
            ${icono(X)}
          </button>
          <button class="simple" aria-label="Guardar" @click=${() => guardar(una)}>${icono(Save)}</button>
        `,
      })}
      <div class="contenido">
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${zonaAdjunto(adjunto, {
            elegirArchivo: () => adjuntar(una, adjuntarArchivo(noCabeExterno)),
            tomarImagen: () => adjuntar(una, adjuntarImagen(una.estado.opciones)),
            quitar: () => una.poner({ adjunto: undefined, referencia: '' }),
            falta: ligado(una, 'adjunto').falta,
          })}
          ${campo({ ...ligado(una, 'referencia'), etiqueta: 'Referencia' })}
          ${campo({ ...ligado(una, 'comentario'), forma: 'parrafo', etiqueta: 'Comentario' })}
        </form>
        <div class="secciones">
          ${seccion(
            'Datos del Archivo',
            html`${dato('Nombre Original', adjunto?.nombre)} ${dato('Fecha Registro', fechaRegistro)}`,
          )}
          ${seccion(
            'Información Adicional',
            html`${dato('Tamaño', adjunto && textoTamano(adjunto.contenido.size))}
            ${dato('Tipo', adjunto && extensionDe(adjunto.nombre))}`,
          )}
        </div>
      </div>
    </section>
  `;
});

const recuperar = conBorrador<Entradas>('archivo-externo');

/** Opens the form over the record. */
export function add_documents(destino: Destino, opciones: Opciones): void {
  const una = formulario.abrir({ ...siguientes, ...destino, opciones, enviado: false });
  recuperar({
    registro: `${destino.tabla} ${destino.registro}`,
    leer() {
      const { adjunto, referencia, comentario } = una.estado;
      return una.visible() && (adjunto || comentario) ? { adjunto, referencia, comentario } : undefined;
    },
    poner({ adjunto, ...textos }) {
      // The picture's address belonged to the page that is gone.
      const imagen = adjunto?.imagen && URL.createObjectURL(adjunto.contenido);
      una.poner({ ...textos, adjunto: adjunto && { ...adjunto, imagen } });
    },
  });
}

async function adjuntar(una: Abierto, eleccion: Promise<Adjunto | undefined>): Promise<void> {
  const adjunto = await eleccion;
  if (!adjunto) return;
  ligado(una, 'adjunto').escribir(adjunto);
  ligado(una, 'referencia').escribir(adjunto.nombre);
}

async function guardar(una: Abierto): Promise<void> {
  const { adjunto, referencia, comentario, opciones } = una.estado;
  // A file can do without the reference. Whoever has to go back for something else is reminded of it.
  const falta = !adjunto || !comentario;
  if (!exigir(una, { adjunto, comentario, ...(falta && { referencia }) }) || !adjunto) return;
  una.poner({ enviado: true });
  if (!(await una.guardar(() => subirExterno(adjunto, una.estado)))) return;
  siguientes = opciones.repiteEntradas ? { adjunto, referencia, comentario } : vacias;
  salir(una);
}

function salir({ estado }: Abierto): void {
  formulario.cerrar();
  if (estado.enviado) estado.alCambiar();
}

const abandonar = () => confirmar('Esta seguro que desea cancelar!');

async function cancelar(una: Abierto): Promise<void> {
  if (await abandonar()) una.poner({ ...vacias, faltas: [] });
}

async function atras_arch_ext(una: Abierto): Promise<void> {
  if (!(await abandonar())) return;
  siguientes = vacias;
  salir(una);
}
