import { html, nothing, type TemplateResult } from 'lit-html';
import { GripVertical, Network, Printer, X } from 'lucide';
import { entrada } from '../shell/entradas.ts';
import { icono } from '../shell/iconos.ts';
import type { Impresora, Uso } from '../shell/printing/impresoras.ts';
import { cabecera } from '../shell/vistas.ts';

/** What label printers are for: the element that takes a printer, and the column that keeps it. */
export const modulos: { id: string; uso: Uso; nombre: string }[] = [
  { id: 'mod_lin_ind', uso: 'line_indv', nombre: 'Línea, una por una' },
  { id: 'mod_lin_masiv', uso: 'line_masiv', nombre: 'Línea, por lotes' },
  { id: 'mod_consul_cajas', uso: 'consult_cajas', nombre: 'Consulta de cajas' },
  { id: 'mod_cajas_gen', uso: 'generales', nombre: 'Cajas generales' },
];

export interface Registro {
  /** Missing until the device has told them. */
  impresoras?: Impresora[];
  /** What paired devices are called, by their addresses. */
  nombres: Record<string, string>;
  /** Address of the company's label server. */
  servidor: string;
  /** The printer that test labels go to. */
  prueba: string;
}

interface Acciones {
  volver(): void;
  delete_printer(uso: Uso, id: number): void;
  conf_printer_network(): void;
  borrar_conf(): void;
  cambiarServidor(): void;
  cambiarPrueba(): void;
}

export const vistaImpresoras = (r: Registro, hacer: Acciones): TemplateResult => {
  const todas = r.impresoras ?? [];
  const tarjeta = ({ id, printer }: Impresora, quitar?: () => void) => html`
    <li class="impresora" data-id=${id}>
      <span class="asa">${icono(GripVertical)}</span>
      <span class="texto">${
        r.nombres[printer] ? html`${r.nombres[printer]}<small>${printer}</small>` : printer
      }</span>
      ${
        quitar
          ? html`<button class="simple" aria-label="Quitar ${printer}" @click=${quitar}>${icono(X)}</button>`
          : nothing
      }
    </li>
  `;
  const disponibles = (titulo: string, tipo: Impresora['tipo']) => html`
    <section class="tarjeta disponibles">
      <h3>${titulo}</h3>
      <ul id="impresoras_${tipo}" class="impresoras" data-vacia="Ninguna">
        ${todas.filter((una) => una.tipo === tipo).map((una) => tarjeta(una))}
      </ul>
    </section>
  `;
  return html`
    <section id="impresoras" class="vista" hidden>
      ${cabecera('Impresoras de etiquetas', { volver: hacer.volver })}
      <main class="contenido ajustes">
        <p class="suave">Arrastra cada impresora por los puntos de su izquierda hasta lo que debe imprimir.</p>
        <div class="tarjeta modulos">
          ${modulos.map(
            ({ id, uso, nombre }) => html`
              <section>
                <h3>${nombre}</h3>
                <ul id=${id} class="impresoras" data-vacia="Suéltala aquí">
                  ${todas
                    .filter(({ usos }) => usos.includes(uso))
                    .map((una) => tarjeta(una, () => hacer.delete_printer(uso, una.id)))}
                </ul>
              </section>
            `,
          )}
        </div>
        ${disponibles('En la red', 'network')} ${disponibles('Por Bluetooth', 'bluetooth')}
        <div class="botones">
          <button class="secundario" ?disabled=${!todas.length} @click=${hacer.borrar_conf}>Borrar todas</button>
          <button @click=${hacer.conf_printer_network}>Agregar de red</button>
        </div>
        <h2 class="titulo-seccion">Red de la empresa</h2>
        <div class="entradas">
          ${entrada({
            texto: 'Servidor de impresión',
            detalle: r.servidor || 'Sin dirección',
            dibujo: Network,
            alTocar: hacer.cambiarServidor,
          })}
          ${entrada({
            texto: 'Impresora de la etiqueta de prueba',
            detalle: r.prueba || 'Sin dirección',
            dibujo: Printer,
            alTocar: hacer.cambiarPrueba,
          })}
        </div>
      </main>
    </section>
  `;
};

/** How box labels are printed. */
export interface Impresion {
  velocidad: string;
  generales: string;
  linea: string;
}

const eleccion = (
  titulo: string,
  grupo: string,
  valor: string,
  radio_config: (radio: HTMLInputElement) => void,
) => html`
  <fieldset class="tarjeta">
    <legend>${titulo}</legend>
    ${[
      ['auto', 'Automática'],
      ['manual', 'Manual'],
    ].map(
      ([uno, texto]) => html`
        <label>
          <input
            type="radio"
            name=${grupo}
            value=${uno}
            .checked=${valor === uno}
            @change=${({ target }: Event) => radio_config(target as HTMLInputElement)}
          />
          ${texto}
        </label>
      `,
    )}
  </fieldset>
`;

export const vistaImpresion = (
  { velocidad, generales, linea }: Impresion,
  hacer: {
    volver(): void;
    cambiarVelocidad(velocidad: string): void;
    radio_config(radio: HTMLInputElement): void;
  },
): TemplateResult => html`
  <section id="opciones_etiquetas_conf" class="vista" hidden>
    ${cabecera('Impresión de etiquetas', { volver: hacer.volver })}
    <main class="contenido ajustes">
      <label class="tarjeta velocidad">
        Velocidad <output>${velocidad}</output>
        <input
          type="range"
          min="2"
          max="12"
          .value=${velocidad}
          @input=${({ target }: Event) => hacer.cambiarVelocidad((target as HTMLInputElement).value)}
        />
      </label>
      ${eleccion('Cajas generales', 'radioCGenerales', generales, hacer.radio_config)}
      ${eleccion('Monitor de línea', 'radioMLinea', linea, hacer.radio_config)}
    </main>
  </section>
`;
