import { html } from 'lit-html';
import { Save } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { boleanos } from '../shell/listas.ts';
import { editable } from '../shell/record/editable.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { type Cambiable, type EdicionCaso, guardarEdicion, leerEdicion } from './casos.datos.ts';

interface Edicion extends EdicionCaso, Cambiable {
  caso: string;
  alGuardar(): void;
}

const editor = crearVista<Edicion>('editar', (una) => {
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
      ${cabecera('Edición de ticket', {
        volver: () => editor.cerrar(),
        controles: html`<button class="simple" aria-label="Guardar" @click=${() => guardaredicion(una)}>
          ${icono(Save)}
        </button>`,
      })}
      <div class="contenido">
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
      </div>
    </section>
  `;
});

/** Lets the manager of a ticket change it, over the view that shows it. */
export async function editarcaso<E>(caso: string, de: Abierta<E>, alGuardar: () => void): Promise<void> {
  const leida = await de.esperar(leerEdicion(caso));
  if (leida && de.visible()) editor.abrir({ ...leida, ...leida.guardado, caso, alGuardar });
}

async function guardaredicion(una: Abierta<Edicion>): Promise<void> {
  const { caso, area, usuario, prioridad, enfoque, guardado, usuarioDudoso, alGuardar } = una.estado;
  // Whoever left the name alone didn't choose among those who share it.
  const elegido = usuarioDudoso && usuario === guardado.usuario ? undefined : usuario;
  const cambio = { area, usuario: elegido, prioridad, enfoque };
  if (await una.guardar(() => guardarEdicion(caso, cambio))) alGuardar();
}
