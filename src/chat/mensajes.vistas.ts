import { html, nothing, type TemplateResult } from 'lit-html';
import { ArrowDown, ArrowLeft, CircleAlert, Clock, SendHorizontal } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import type { Usuario } from '../shell/list/moduser.datos.ts';
import { filaUsuario, senales } from '../shell/list/moduser.vistas.ts';
import { enLinea } from '../shell/listas.ts';
import type { IdsPestanas } from '../shell/record/detalle.ts';
import { tiempo } from '../shell/tiempo.ts';
import { cabecera, mensajeLista, vacia } from '../shell/vistas.ts';
import { enlazar, estaDetenido, type Globo, type Mensaje, type Saliente } from './mensajes.reglas.ts';

export const pestanas: IdsPestanas = {
  contenido: 'mensajes_listas',
  pagina: 'mensajes_pagina',
  boton: 'mensajes_tab',
};

export const vistaListas = (
  listas: [titulo: string, lista: HTMLElement][],
  tabs: (numero: number) => void,
): TemplateResult => html`
  <section id=${pestanas.contenido} class="vista">
    ${cabecera('Mensajes')}
    ${listas.map(
      ([, lista], n) =>
        html`<div id="${pestanas.pagina}${n}" class="pagina-lista" role="tabpanel" aria-labelledby="${pestanas.boton}${n}" ?hidden=${n > 0}>
          ${lista}
        </div>`,
    )}
    <nav class="pestanas" role="tablist">
      ${listas.map(
        ([titulo], n) =>
          html`<button id="${pestanas.boton}${n}" role="tab" aria-selected=${n === 0} @click=${() => tabs(n)}>${titulo}</button>`,
      )}
    </nav>
  </section>
`;

/** A user with the number of his messages that aren't read yet. `sinEntregar`: a text for him may not have arrived. */
export const filaContacto = (usuario: Usuario, sinLeer: number, sinEntregar: boolean): TemplateResult => html`
  <div class="ficha">
    ${filaUsuario(
      usuario,
      html`<div class="contacto">
        <span class="sin-entregar" data-sin-entregar=${usuario.codigo} role="img" aria-label="Mensaje por revisar" title="Mensaje por revisar" ?hidden=${!sinEntregar}
          >${icono(CircleAlert)}</span
        >
        <span class="sin-leer" data-sin-leer=${usuario.codigo} title="Sin leer">${sinLeer || ''}</span>
      </div>`,
      senales(usuario),
    )}
  </div>
`;

/** A conversation as far as it's known. */
export interface Conversacion {
  usuario: Pick<Usuario, 'codigo' | 'nombre' | 'apellido'>;
  /** Missing until some have come. */
  mensajes?: Mensaje[];
  /** Settles when the first reading is over. */
  primera?: Promise<void>;
  salientes: Saliente[];
  /** The newest messages didn't come. */
  fallo: boolean;
  /** The user has scrolled away from the newest messages. */
  lejos: boolean;
}

interface Acciones {
  atras(): void;
  enviar(envio: Event): void;
  teclear(tecla: KeyboardEvent): void;
  crecer(): void;
  desplazar(): void;
  final(): void;
  reintentar(): void;
  resolver(saliente: Saliente): void;
  /** What becomes of a text that an earlier page left. */
  mandar(saliente: Saliente): void;
  eliminar(saliente: Saliente): void;
}

type Decisiones = Pick<Acciones, 'resolver' | 'mandar' | 'eliminar'>;

const marcas = {
  esperando: 'Por enviar',
  pendiente: 'Sin enviar',
  enviando: 'Enviando',
  enviado: 'Enviado',
  dudoso: 'Sin confirmar',
  fallido: 'No enviado',
};

const decisiones = (saliente: Saliente, a?: Decisiones) =>
  saliente.estado === 'pendiente'
    ? html`<small>${marcas.pendiente}</small>
        <div class="decisiones">
          <button @click=${() => a?.eliminar(saliente)}>Eliminar</button>
          <button @click=${() => a?.mandar(saliente)}>Enviar</button>
        </div>`
    : html`<button @click=${() => a?.resolver(saliente)}>${marcas[saliente.estado]}</button>`;

/** A message by itself. `apegado`: it goes on what its sender has just said. */
export const burbuja = (
  { propio, texto, momento, saliente }: Globo,
  apegado: boolean,
  a?: Decisiones,
): TemplateResult => {
  const detenido = saliente && estaDetenido(saliente);
  return html`
    <div class="bubble ${propio ? 'bubble--alt' : ''} ${apegado ? 'apegados' : ''} ${detenido ? 'detenido' : ''}">
      <p>${texto}</p>
      ${saliente && !detenido ? html`<span role="img" aria-label=${marcas[saliente.estado]}>${icono(Clock)}</span>` : nothing}
      <time>${tiempo.horas(new Date(momento))}</time>
      ${detenido ? decisiones(saliente, a) : nothing}
    </div>
  `;
};

export const separador = (dia: string): unknown => (dia ? html`<p class="fecha">${dia}</p>` : nothing);

/** A message in its place below the one before it. */
const insertarmensaje = (globo: Globo, anterior: Globo | undefined, a: Decisiones): TemplateResult => {
  const { dia, apegado } = enlazar(globo, anterior);
  return html`${separador(dia)} ${burbuja(globo, apegado, a)}`;
};

const contenido = ({ mensajes, fallo }: Conversacion, globos: Globo[], a: Acciones) => {
  if (fallo) return mensajeLista(mensajes ? 'No se pudo actualizar' : 'No se pudo cargar', a.reintentar);
  if (globos.length) return nothing;
  return vacia(mensajes ? 'Sin registros' : 'Cargando...');
};

export const vistaConversacion = (una: Conversacion, globos: Globo[], a: Acciones): TemplateResult => html`
  <section id="mensajes_chat" class="vista" hidden>
    <header class="cabecera">
      <button class="simple" aria-label="Volver" @click=${a.atras}>${icono(ArrowLeft)}</button>
      ${celdaMiniatura('User_FP', String(una.usuario.codigo))}
      <h1>${enLinea(una.usuario.nombre, una.usuario.apellido)}</h1>
    </header>
    <main id="mensajes_hilo" class="contenido" @scroll=${a.desplazar}>
      <div role="log">
        ${globos.map((globo, n) => insertarmensaje(globo, globos[n - 1], a))}
        ${contenido(una, globos, a)}
      </div>
    </main>
    <form class="redactar" @submit=${a.enviar}>
      <button type="button" class="al-final" aria-label="Ir al final" ?hidden=${!una.lejos} @click=${a.final}>${icono(ArrowDown)}</button>
      <textarea
        id="mensajes_texto"
        rows="1"
        enterkeyhint="send"
        placeholder="Escribe un mensaje"
        aria-label="Mensaje"
        @keydown=${a.teclear}
        @input=${a.crecer}
      ></textarea>
      <button class="simple" aria-label="Enviar">${icono(SendHorizontal)}</button>
    </form>
  </section>
`;
