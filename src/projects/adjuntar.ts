import { html } from 'lit-html';
import { Save } from 'lucide';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { type Adjunto, adjuntarArchivo } from '../shell/files/adjuntos.ts';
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
import { tablaProyectos } from './proyectos.datos.ts';

interface Formulario extends ConFaltas {
  proyecto: number;
  adjunto?: Adjunto | undefined;
  comentario: string;
  /** A file was sent. Even without an answer the server may have it. */
  enviado: boolean;
  /** Runs when the project has a new file, or may have one. */
  alCambiar(): void;
}

type Abierto = Abierta<Formulario>;

const momento = (cuando: Date) => `${tiempo.corta(cuando)} ${tiempo.horas(cuando)}`;

const formulario = crearVista<Formulario>('modscandoc', (una) => {
  const { adjunto } = una.estado;
  const modificado = adjunto?.modificado && momento(adjunto.modificado);
  return html`
    <section id="modscandoc" class="vista" hidden>
      ${cabecera('Archivos Externos', {
        volver: () => atras_arch_ext(una),
        controles: html`<button class="simple" aria-label="Guardar" @click=${() => save_arch_ext(una)}>${icono(Save)}</button>`,
      })}
      <div class="contenido">
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${zonaAdjunto(adjunto, {
            async elegirArchivo() {
              const elegido = await adjuntarArchivo(noCabeExterno);
              if (elegido) ligado(una, 'adjunto').escribir(elegido);
            },
            quitar: () => una.poner({ adjunto: undefined }),
            falta: ligado(una, 'adjunto').falta,
          })}
          ${campo({ ...ligado(una, 'comentario'), forma: 'parrafo', etiqueta: 'Comentario' })}
        </form>
        ${seccion(
          'Datos del Archivo',
          html`${dato('Fecha Registro', tiempo.corta(new Date()))} ${dato('Nombre Original', adjunto?.nombre)}
          ${dato('Creado', modificado)} ${dato('Modificado', modificado)}
          ${dato('Tamaño', adjunto && textoTamano(adjunto.contenido.size))}
          ${dato('Tipo', adjunto && extensionDe(adjunto.nombre))}`,
        )}
      </div>
    </section>
  `;
});

const recuperar = conBorrador<Pick<Formulario, 'adjunto' | 'comentario'>>('documento-proyecto');

/** Opens the form for a new document of a project. */
export function archi_externos_subir(proyecto: number, alCambiar: () => void): void {
  const una = formulario.abrir({ proyecto, comentario: '', enviado: false, alCambiar });
  recuperar({
    registro: String(proyecto),
    leer() {
      const { adjunto, comentario } = una.estado;
      return una.visible() && (adjunto || comentario) ? { adjunto, comentario } : undefined;
    },
    poner({ adjunto, comentario }) {
      // The picture's address belonged to the page that is gone.
      const imagen = adjunto?.imagen && URL.createObjectURL(adjunto.contenido);
      una.poner({ comentario, adjunto: adjunto && { ...adjunto, imagen } });
    },
  });
}

function salir({ estado }: Abierto): void {
  formulario.cerrar();
  if (estado.enviado) estado.alCambiar();
}

async function save_arch_ext(una: Abierto): Promise<void> {
  const { proyecto, adjunto, comentario } = una.estado;
  if (!exigir(una, { adjunto, comentario }) || !adjunto) return;
  una.poner({ enviado: true });
  const destino = { registro: String(proyecto), tabla: Number(tablaProyectos), comentario };
  if (await una.guardar(() => subirExterno(adjunto, destino))) salir(una);
}

async function atras_arch_ext(una: Abierto): Promise<void> {
  if (!una.estado.adjunto || (await confirmar('Esta seguro que desea cancelar'))) salir(una);
}
