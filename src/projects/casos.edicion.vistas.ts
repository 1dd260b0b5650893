import { html, type TemplateResult } from 'lit-html';
import { boleanos } from '../shell/listas.ts';
import type { Editado } from '../shell/record/edicion.reglas.ts';
import { conGuardado } from '../shell/record/edicion.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar, type ConFaltas, type Opcion } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import type { Cambiable, EdicionCaso } from './casos.datos.ts';

export interface Edicion extends EdicionCaso, Cambiable, Editado<Cambiable>, ConFaltas {
  caso: string;
  /** The ticket was changed, or may have been. */
  alCambiar(): void;
}

export function vistaEdicion(
  una: Abierta<Edicion>,
  a: Record<'volver' | 'guardar', () => void>,
): TemplateResult {
  const { listas, enfoque } = una.estado;
  const lista = (id: string, nombre: 'area' | 'usuario' | 'prioridad', etiqueta: string, de: Opcion[]) =>
    editable({
      ...conGuardado(una, nombre),
      id,
      etiqueta,
      forma: 'lista',
      opciones: de,
      valor: una.estado[nombre] ?? '',
    });
  return html`
    <section id="editar" class="vista" hidden>
      ${cabecera('Edición de ticket', { volver: a.volver })}
      <main class="contenido">
        <div class="datos-registro">
          ${lista('earea', 'area', 'Área de solución', listas.areas)}
          ${lista('eusuario', 'usuario', 'Usuario asignado', listas.usuarios)}
          ${lista('eprioridad', 'prioridad', 'Prioridad', listas.prioridades)}
          ${editable({
            ...conGuardado(una, 'enfoque'),
            id: 'eenfoque',
            etiqueta: 'Enfoque',
            forma: 'bandera',
            nota: boleanos(enfoque),
          })}
        </div>
      </main>
      ${barraEnviar('Guardar', a.guardar)}
    </section>
  `;
}
