import { html, type TemplateResult } from 'lit-html';
import { X } from 'lucide';
import type { Adjunto } from '../shell/files/adjuntos.ts';
import { zonaAdjunto } from '../shell/files/adjuntos.vistas.ts';
import { extensionDe } from '../shell/files/documentos.vistas.ts';
import { icono } from '../shell/iconos.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { enLinea } from '../shell/listas.ts';
import { textoTamano } from '../shell/numeros.ts';
import { seccion } from '../shell/record/detalle.ts';
import { barraEnviar, type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import type { DocumentoNuevo, Repositorio } from './captura.datos.ts';
import { nombreGuardado } from './captura.reglas.ts';
import { repositorios } from './listado.reglas.ts';

/** A document on its way into the store. */
export interface Captura extends ConFaltas {
  titulo: string;
  abierta: Date;
  usuario?: DetalleUsuario;
  adjunto?: Adjunto | undefined;
  repositorio: Repositorio;
  /** The name under which it's stored. */
  referencia: string;
  privado: boolean;
  visible: boolean;
  comentario: string;
}

interface Acciones {
  arch_dig_rep(repositorio: Repositorio): void;
  nuevodocu(): void;
  nueva_foto(): void;
  cancelarcambioimagen(): void;
  cancelar(): void;
  actualizar(): void;
}

/** Whether something would be lost with the form. */
export const empezada = ({ adjunto, comentario }: Pick<Captura, 'adjunto' | 'comentario'>): boolean =>
  Boolean(adjunto || comentario);

/** Says that a document is stored, and names what keeps it out of the menu's lists. */
export function textoGuardado({ nombre, repositorio, privado, visible }: DocumentoNuevo): string {
  const motivos = [
    ...(privado ? ['con “Privado”'] : []),
    ...(visible ? [] : ['sin “Visualizar / Descargar KIV3”']),
  ].join(' y ');
  return `Se guardó “${nombre}”.${motivos && ` No aparece en “${repositorios[repositorio]}”, porque se guardó ${motivos}.`}`;
}

export function vistaCaptura(una: Abierta<Captura>, a: Acciones): TemplateResult {
  const { titulo, abierta, usuario, adjunto, repositorio, referencia, privado, visible, comentario } =
    una.estado;
  const nombre = adjunto ? nombreGuardado(referencia, adjunto.nombre) : referencia;
  const fechas = adjunto && (adjunto.modificado ? tiempo.momento(adjunto.modificado) : tiempo.fecha(abierta));
  return html`
    <section id="scan_documentos" class="vista" hidden>
      ${cabecera(titulo, {
        id: 'id_titulo',
        controles: html`
          <button class="simple" aria-label="Volver a empezar" ?hidden=${!empezada(una.estado)} @click=${a.cancelar}>
            ${icono(X)}
          </button>
        `,
      })}
      <main class="contenido">
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${zonaAdjunto(adjunto, {
            elegirArchivo: a.nuevodocu,
            tomarImagen: a.nueva_foto,
            quitar: a.cancelarcambioimagen,
            falta: ligado(una, 'adjunto').falta,
          })}
          <div class="marcas-fijas">
            ${campo({
              ...ligado(una, 'comentario'),
              forma: 'parrafo',
              etiqueta: 'Comentario',
              cambiado: comentario !== '',
            })}
          </div>
          ${campo({
            ...ligado(una, 'referencia'),
            etiqueta: 'Referencia',
            nota: referencia && nombre !== referencia && `Se guarda como “${nombre}”.`,
          })}
          ${campo({
            ...ligado(una, 'repositorio'),
            forma: 'lista',
            etiqueta: 'Repositorio',
            opciones: Object.entries(repositorios),
            escribir: (elegido) => a.arch_dig_rep(elegido as Repositorio),
          })}
          ${campo({ ...ligado(una, 'privado'), forma: 'bandera', etiqueta: 'Privado' })}
          ${campo({ ...ligado(una, 'visible'), forma: 'bandera', etiqueta: 'Visualizar / Descargar KIV3' })}
          ${
            visible && !privado
              ? ''
              : html`<small class="suave">Así no aparecerá en “${repositorios[repositorio]}”.</small>`
          }
        </form>
        <div class="secciones">
          ${seccion(
            'Datos del Archivo',
            html`${dato('Usuario', usuario && enLinea(usuario.nombre, usuario.apellido))}
            ${dato('Departamento', usuario?.departamento)} ${dato('Nombre Original', adjunto?.nombre)}
            ${dato('Fecha Registro', tiempo.fecha(abierta))}`,
          )}
          ${seccion(
            'Información Adicional',
            html`${dato('Creado', fechas)} ${dato('Modificado', fechas)}
            ${dato('Tamaño', adjunto && textoTamano(adjunto.contenido.size))}
            ${dato('Tipo', adjunto && extensionDe(adjunto.nombre))}`,
          )}
        </div>
      </main>
      ${barraEnviar('Guardar', a.actualizar)}
    </section>
  `;
}
