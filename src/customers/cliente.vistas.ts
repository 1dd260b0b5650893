import { html, nothing, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { email, telefono } from '../shell/dialogs/campos.ts';
import { icono } from '../shell/iconos.ts';
import { boleanos } from '../shell/listas.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { enMapa, type IdsPestanas, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { campos, type NombreCampo, secciones } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';

export const pestanasDetalle: IdsPestanas = {
  contenido: 'modcli_pestanas',
  pagina: 'modcli_pestana',
  boton: 'modcli_tab',
};

/** The customer that the detail shows, as far as the server has told it. */
export interface Detalle extends Cliente {
  /** Whether it may be edited here. */
  edicion: boolean;
  volver(): void;
  /** Missing until the server has answered; false when the company has no such customer. */
  existe?: boolean;
  archivos?: TemplateResult;
  /** Settles when the photo has come, or is known not to come. */
  fotoLeida: Promise<void>;
}

interface Acciones {
  editar(): void;
  elegir(pestana: number): void;
  verMapa(direccion: string): void;
}

export const vistaCliente = (uno: Detalle, { editar, elegir, verMapa }: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modclidetal',
    idTitulo: 'modcli_nombre',
    titulo: uno.nombre || uno.codigo,
    volver: uno.volver,
    controles: html`<button id="modcli_edit" class="simple" aria-label="Editar" ?hidden=${!uno.edicion || !uno.existe} @click=${editar}>
      ${icono(Pencil)}
    </button>`,
    ids: pestanasDetalle,
    pestanas: [
      [
        'Información',
        html`${retrato('Imagen', 'modcli_imagen')}
          <div id="modcli_ficha" class="secciones">
            ${uno.existe ? informacion(uno) : uno.existe === false ? vacia('Sin registros') : nothing}
          </div>
          <section>
            <h2 class="titulo-seccion">Archivos Digitales</h2>
            <div id="modcli_archivos" class="datos-registro">${uno.archivos}</div>
          </section>`,
      ],
      [
        'Direccion',
        html`<div id="modcli_direccion" class="secciones">${uno.existe ? direccion(uno, verMapa) : nothing}</div>`,
      ],
      [
        'Contactos',
        html`<div id="modcli_contactos">${uno.contactos ? tarjetasContacto(uno.contactos) : nothing}</div>`,
      ],
    ],
    alElegir: elegir,
  });

/** Id of the place where the detail shows a field. */
const idCampo = (nombre: NombreCampo): string => `modcli_d_${nombre}`;

type Mapa = (direccion: string) => void;

function valorDe(cliente: Cliente, nombre: NombreCampo, verMapa: Mapa): unknown {
  const valor = cliente[nombre];
  if (typeof valor === 'boolean') return boleanos(valor);
  if (typeof valor === 'object') return valor.label;
  if (/^telefono/.test(nombre)) return telefono(valor);
  if (/^email/.test(nombre)) return email(valor);
  return /^direccion/.test(nombre) ? enMapa(valor, verMapa) : valor;
}

/** Groups of the customer's fields; a field that is a group by itself needs no name of its own. */
const grupo = (cliente: Cliente, titulo: keyof typeof secciones, verMapa: Mapa) => {
  const nombres: NombreCampo[] = secciones[titulo];
  const unico = nombres.length === 1;
  return seccion(
    titulo,
    html`${titulo === 'Cliente' ? dato('Codigo', cliente.codigo) : ''}
    ${nombres.map((nombre) =>
      dato(unico ? '' : campos[nombre].etiqueta, valorDe(cliente, nombre, verMapa), idCampo(nombre)),
    )}`,
  );
};

const informacion = (cliente: Cliente): TemplateResult =>
  html`${(['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'] as const).map((titulo) => grupo(cliente, titulo, () => {}))}`;

const direccion = (cliente: Cliente, verMapa: Mapa): TemplateResult =>
  html`${(['Contacto', 'Direcciones', 'Varios', 'Memo'] as const).map((titulo) => grupo(cliente, titulo, verMapa))}`;
