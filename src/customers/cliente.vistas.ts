import { html, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { email, telefono } from '../shell/dialogs/campos.ts';
import { icono } from '../shell/iconos.ts';
import { boleanos } from '../shell/listas.ts';
import { enMapa, type IdsPestanas, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato } from '../shell/vistas.ts';
import { campos, type NombreCampo, secciones } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';

export const pestanasDetalle: IdsPestanas = {
  contenido: 'modcli_pestanas',
  pagina: 'modcli_pestana',
  boton: 'modcli_tab',
};

export const detalleVacio = (
  volver: () => void,
  editar: () => void,
  elegir: (pestana: number) => void,
): TemplateResult =>
  vistaDetalle({
    id: 'modclidetal',
    idTitulo: 'modcli_nombre',
    volver,
    controles: html`<button id="modcli_edit" class="simple" aria-label="Editar" hidden @click=${editar}>
      ${icono(Pencil)}
    </button>`,
    ids: pestanasDetalle,
    pestanas: [
      [
        'Información',
        html`${retrato('Imagen', 'modcli_imagen')}
          <div id="modcli_ficha" class="secciones"></div>
          <section>
            <h2 class="titulo-seccion">Archivos Digitales</h2>
            <div id="modcli_archivos" class="datos-registro"></div>
          </section>`,
      ],
      ['Direccion', html`<div id="modcli_direccion" class="secciones"></div>`],
      ['Contactos', html`<div id="modcli_contactos"></div>`],
    ],
    alElegir: elegir,
  });

/** Id of the place where the detail shows a field. */
export const idCampo = (nombre: NombreCampo): string => `modcli_d_${nombre}`;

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

export const informacion = (cliente: Cliente): TemplateResult =>
  html`${(['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'] as const).map((titulo) => grupo(cliente, titulo, () => {}))}`;

export const direccion = (cliente: Cliente, verMapa: Mapa): TemplateResult =>
  html`${(['Contacto', 'Direcciones', 'Varios', 'Memo'] as const).map((titulo) => grupo(cliente, titulo, verMapa))}`;
