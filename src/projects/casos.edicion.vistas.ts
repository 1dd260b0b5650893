import { html, type TemplateResult } from 'lit-html';
import { boleanos } from '../shell/listas.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar, type Opcion } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import type { Cambiable, EdicionCaso } from './casos.datos.ts';

export interface Edicion extends EdicionCaso, Cambiable {
  caso: string;
  alGuardar(): void;
}

export function vistaEdicion(
  una: Abierta<Edicion>,
  a: Record<'volver' | 'guardar', () => void>,
): TemplateResult {
  const { guardado, listas, enfoque } = una.estado;
  const lista = (id: string, nombre: 'area' | 'usuario' | 'prioridad', etiqueta: string, de: Opcion[]) =>
    editable({
      id,
      etiqueta,
      forma: 'lista',
      opciones: de,
      valor: una.estado[nombre] ?? '',
      guardado: guardado[nombre],
      escribir: (valor) => una.poner({ [nombre]: valor }),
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
            id: 'eenfoque',
            etiqueta: 'Enfoque',
            forma: 'bandera',
            valor: enfoque,
            guardado: guardado.enfoque,
            nota: boleanos(enfoque),
            escribir: (valor) => una.poner({ enfoque: valor }),
          })}
        </div>
      </main>
      ${barraEnviar('Guardar', a.guardar)}
    </section>
  `;
}
