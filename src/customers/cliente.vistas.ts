import { html, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { campos, type Ficha, type NombreCampo, type Seccion, secciones } from './cliente.campos.ts';
import { textoVisible } from './cliente.reglas.ts';
import type { ContactoCliente } from './contactos.datos.ts';
import type { FichaAbierta } from './fichas.ts';
import { type AccionesFicha, gruposFicha } from './fichas.vistas.ts';

/** The customer that the detail shows. */
export interface Cliente extends FichaAbierta<NombreCampo, Ficha> {
  /** The photo in base64 once it has come, empty without one. */
  foto: Promise<string>;
  contactos?: ContactoCliente[];
  archivos?: TemplateResult;
  /** Whether it may be edited here. */
  edicion: boolean;
}

interface Acciones extends AccionesFicha {
  editar(): void;
}

const grupos = (uno: Cliente, titulos: Seccion[], a: Acciones) =>
  gruposFicha(
    uno,
    Object.fromEntries(titulos.map((titulo) => [titulo, secciones[titulo]])),
    { campos, id: 'modcli_d_', texto: (ficha, nombre) => textoVisible(ficha, uno.textos, nombre) },
    a,
  );

export const vistaCliente = (uno: Cliente, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modclidetal',
    idTitulo: 'modcli_nombre',
    titulo: uno.ficha?.nombre || uno.codigo,
    volver: a.volver,
    controles: html`<button id="modcli_edit" class="simple" aria-label="Editar" ?hidden=${!uno.edicion || !uno.ficha} @click=${a.editar}>
      ${icono(Pencil)}
    </button>`,
    ids: { contenido: 'modcli_pestanas', pagina: 'modcli_pestana', boton: 'modcli_tab' },
    pestana: uno.pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        'Información',
        html`${retrato('Imagen', 'modcli_imagen')}
          <div id="modcli_ficha" class="secciones">
            ${grupos(uno, ['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'], a)}
          </div>
          <section>
            <h2 class="titulo-seccion">Archivos Digitales</h2>
            <div id="modcli_archivos" class="datos-registro">${uno.archivos}</div>
          </section>`,
      ],
      [
        'Dirección',
        html`<div id="modcli_direccion" class="secciones">
          ${grupos(uno, ['Contacto', 'Direcciones', 'Varios', 'Memo'], a)}
        </div>`,
      ],
      [
        'Contactos',
        html`<div id="modcli_contactos">${uno.contactos ? tarjetasContacto(uno.contactos) : noCargado(uno.leido, a.reintentar)}</div>`,
      ],
    ],
  });
