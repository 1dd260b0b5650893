import { html, nothing, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { email, telefono } from '../shell/dialogs/campos.ts';
import { icono } from '../shell/iconos.ts';
import { boleanos } from '../shell/listas.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { enMapa, noCargado, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { campos, type Ficha, type NombreCampo, type Seccion, secciones } from './cliente.campos.ts';
import { type Textos, textoVisible } from './cliente.reglas.ts';
import type { ContactoCliente } from './contactos.datos.ts';

/** The customer that the detail shows, as far as the server has told it. */
export interface Cliente {
  codigo: string;
  /** Missing until the server has answered; `null` when the company has no such customer. */
  ficha?: Ficha | null;
  textos: Textos;
  /** The photo in base64 once it has come, empty without one. */
  foto: Promise<string>;
  contactos?: ContactoCliente[];
  archivos?: TemplateResult;
  /** Whether it may be edited here. */
  edicion: boolean;
  pestana: number;
  /** The record and its contacts have come, or won't. */
  leido: boolean;
}

interface Acciones {
  volver(): void;
  reintentar(): void;
  editar(): void;
  elegir(pestana: number): void;
  verMapa(direccion: string): void;
}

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
            ${
              uno.ficha === null
                ? vacia('Sin registros')
                : grupos(uno, ['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'], a)
            }
          </div>
          <section>
            <h2 class="titulo-seccion">Archivos Digitales</h2>
            <div id="modcli_archivos" class="datos-registro">${uno.archivos}</div>
          </section>`,
      ],
      [
        'Direccion',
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

function valor(ficha: Ficha, textos: Textos, nombre: NombreCampo, { verMapa }: Acciones): unknown {
  const guardado = ficha[nombre];
  if (typeof guardado === 'boolean') return boleanos(guardado);
  if (/^telefono/.test(nombre)) return telefono(guardado);
  if (/^email/.test(nombre)) return email(guardado);
  if (/^direccion/.test(nombre)) return enMapa(guardado, verMapa);
  return textoVisible(ficha, textos, nombre);
}

/** Groups of the customer's fields; a field that is a group by itself needs no name of its own. */
const grupos = ({ codigo, ficha, textos, leido }: Cliente, titulos: Seccion[], a: Acciones) =>
  ficha
    ? titulos.map((titulo) => {
        const nombres: NombreCampo[] = secciones[titulo];
        return seccion(
          titulo,
          html`${titulo === 'Cliente' ? dato('Codigo', codigo) : nothing}
          ${nombres.map((nombre) =>
            dato(
              nombres.length > 1 ? campos[nombre].etiqueta : '',
              valor(ficha, textos, nombre, a),
              `modcli_d_${nombre}`,
            ),
          )}`,
        );
      })
    : noCargado(leido, a.reintentar);
