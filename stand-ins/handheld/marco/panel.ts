/*
 * Frames the side panel: the choice of edition, device and system on top, the tabs below, and the
 * sheet of the chosen tab. Choices about the device go to elegir, those about the panel itself to
 * ajustar. Just the chosen sheet's `vista` is called, so the work that another sheet starts when
 * drawn, such as reading the disk, doesn't happen.
 */
import { html, type TemplateResult } from 'lit-html';
import { X } from 'lucide';
import { ediciones } from '../../../src/shell/ediciones.ts';
import { icono } from '../../../src/shell/iconos.ts';
import type { Forma, Plataforma } from '../modelos.ts';
import { ajustar, aparato, elegir, marco } from './marco.ts';
import { vistaArchivos } from './panel.archivos.ts';
import { vistaEstado } from './panel.estado.ts';
import { vistaImpresoras } from './panel.impresoras.ts';
import { vistaUbicacion } from './panel.ubicacion.ts';
import { vistaUsar } from './panel.usar.ts';

/**
 * Typed by the values of marco.panel, so a new value there doesn't compile until it has a sheet
 * here. The order of the entries is the order of the tabs.
 */
const hojas: Record<typeof marco.panel, { titulo: string; vista(): TemplateResult }> = {
  usar: { titulo: 'Usar', vista: vistaUsar },
  ubicacion: { titulo: 'Ubicación', vista: vistaUbicacion },
  archivos: { titulo: 'Archivos', vista: vistaArchivos },
  impresoras: { titulo: 'Impresoras', vista: vistaImpresoras },
  estado: { titulo: 'Estado', vista: vistaEstado },
};

export function panel() {
  const { edicion, plataforma, forma } = aparato.opciones;
  // Choosing the terminal also sets Android, because modelos.ts has no terminal for iOS and modelo
  // throws for that pair. For the other shapes the spread of `false` adds nothing, and the system
  // stays as it was.
  return html`
    <aside class="panel ${marco.panelAbierto ? 'abierto' : ''}" aria-label="Panel del aparato">
      <header>
        <label>
          Edición
          <select @change=${({ target }: Event) => elegir({ edicion: (target as HTMLSelectElement).value })}>
            ${ediciones.map(
              ({ clave, nombre }) =>
                html`<option value=${clave} ?selected=${clave === edicion}>${nombre} (${clave})</option>`,
            )}
          </select>
        </label>
        <button class="cerrar-panel" aria-label="Cerrar el panel" @click=${() => ajustar({ panelAbierto: false })}>
          ${icono(X)}
        </button>
        ${opciones<Forma>(
          'Aparato',
          forma,
          { telefono: 'Teléfono', tableta: 'Tableta', terminal: 'Terminal' },
          (nueva) => elegir({ forma: nueva, ...(nueva === 'terminal' && { plataforma: 'Android' }) }),
        )}
        ${opciones<Plataforma>('Sistema', plataforma, { Android: 'Android', iOS: 'iOS' }, (nueva) => elegir({ plataforma: nueva }))}
      </header>
      ${opciones('Panel', marco.panel, mapear(hojas), (hoja) => ajustar({ panel: hoja }), 'pestanas')}
      <div class="hoja-panel">${hojas[marco.panel].vista()}</div>
    </aside>
  `;
}

/**
 * Keeps the titles alone, as in `{ usar: 'Usar', estado: 'Estado' }`, the form that opciones
 * takes. Object.fromEntries forgets which keys there are, hence the cast.
 */
const mapear = (todas: typeof hojas) =>
  Object.fromEntries(Object.entries(todas).map(([clave, { titulo }]) => [clave, titulo])) as Record<
    keyof typeof hojas,
    string
  >;

/** A row of buttons of which one is chosen. */
function opciones<T extends string>(
  nombre: string,
  elegida: T,
  textos: Record<T, string>,
  elegirOtra: (otra: T) => void,
  clase = 'opciones',
) {
  // Pressing the chosen button again does nothing, so elegirOtra runs for real changes alone. That
  // matters for choices that go through elegir.
  return html`
    <div class=${clase} role="group" aria-label=${nombre}>
      ${(Object.entries(textos) as [T, string][]).map(
        ([clave, texto]) =>
          html`<button aria-pressed=${clave === elegida} @click=${() => clave !== elegida && elegirOtra(clave)}>${texto}</button>`,
      )}
    </div>
  `;
}
