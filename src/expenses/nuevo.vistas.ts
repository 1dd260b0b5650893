import './registros.css';
import { html, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { Camera, X } from 'lucide';
import { icono } from '../shell/iconos.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { barraEnviar, type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import { type Catalogo, opcionesCategoria, opcionesTipo } from './catalogo.datos.ts';
import { nombreCompleto } from './detalle.ts';
import { formasPago, motivoImporte } from './gastos.reglas.ts';
import { campoMoneda } from './monedas.ts';
import { avisoIncompleto, type Fechado, type Nuevo } from './nuevoregistro.ts';

/** What the user writes. */
interface Escrito {
  categoria: string;
  tipo: string;
  /** Code of the budget that the expense goes to. */
  enlace: string;
  forma: string;
  fecha: string;
  moneda: string;
  valor: string;
  localizacion: string;
  comentario: string;
}

/** An expense on its way to the server. */
export interface Captura extends Escrito, Nuevo, Fechado, ConFaltas {
  usuario?: DetalleUsuario | null;
  catalogo?: Catalogo;
  monedas: Opcion[];
  /** The receipt in base64; empty without one. */
  foto: string;
  /** A receipt of this expense left without an answer: the server may have it. */
  fotoEnviada: boolean;
  /** The fields as they were at the beginning. */
  inicio: Partial<Escrito>;
}

interface Acciones {
  actualizar(): void;
  cambiarimagen(): void;
  cancelarcambioimagen(): void;
  verRecibo(): void;
  dejarAsi(): void;
  elegirCategoria(codigo: string): void;
  filtrar_rut_pres(opcion: string): void;
}

/** Small, so that what has to be written stays in sight; a tap shows whether it can be read. */
const recibo = (foto: string, a: Acciones) =>
  foto
    ? html`<div class="recibo">
        <button type="button" class="simple" aria-label="Ver el recibo" @click=${a.verRecibo}>
          <img alt="" src=${guard([foto], () => direccionFoto(foto))} />
        </button>
        <button type="button" class="secundario" @click=${a.cambiarimagen}>${icono(Camera)}Cambiar</button>
        <button type="button" class="simple" aria-label="Quitar el recibo" @click=${a.cancelarcambioimagen}>${icono(X)}</button>
      </div>`
    : html`<button type="button" class="fotografiar" @click=${a.cambiarimagen}>${icono(Camera)}Fotografiar el recibo</button>`;

export function vistaCaptura(una: Abierta<Captura>, a: Acciones): TemplateResult {
  const { estado } = una;
  const { usuario, catalogo = [], categoria, enlace, inicio, foto } = estado;
  const marcado = <N extends keyof Escrito>(nombre: N) => ({
    ...ligado(una, nombre),
    cambiado: estado[nombre] !== (inicio[nombre] ?? ''),
  });
  return html`
    <section id="modnewgast" class="vista" hidden>
      ${cabecera('Nuevo Gasto')}
      <main class="contenido">
        ${avisoIncompleto(estado, a.dejarAsi)}
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${recibo(foto, a)}
          <div class="pareja">
            ${campo({ ...marcado('valor'), forma: 'numero', etiqueta: 'Valor', motivo: motivoImporte })}
            ${campo({ ...marcado('forma'), forma: 'lista', etiqueta: 'Tipo de Pago', opciones: formasPago })}
          </div>
          ${campo({ ...marcado('comentario'), forma: 'parrafo', etiqueta: 'Comentario' })}
          <div class="pareja">
            ${campo({
              ...marcado('categoria'),
              forma: 'lista',
              etiqueta: 'Categoría',
              opciones: opcionesCategoria(catalogo),
              escribir: a.elegirCategoria,
            })}
            ${campo({
              ...marcado('tipo'),
              forma: 'lista',
              etiqueta: 'Tipo Gasto',
              opciones: opcionesTipo(catalogo, categoria),
            })}
          </div>
          <div class="pareja">
            ${campo({ ...ligado(una, 'fecha'), forma: 'fecha', etiqueta: 'Fecha Registro' })}
            ${campo({
              id: 'enlace',
              forma: 'lista',
              etiqueta: 'Ruta / Presupuesto',
              valor: enlace ? '0' : '1',
              opciones: [
                ['0', enlace || 'Seleccionar Presupuesto'],
                ['1', 'Ninguno'],
              ],
              escribir: a.filtrar_rut_pres,
            })}
          </div>
          ${campo({ ...ligado(una, 'localizacion'), etiqueta: 'Localización', marcador: 'Dirección, si hace falta' })}
          ${campoMoneda(una)}
          <dl class="datos-registro">
            ${dato('Nombre', nombreCompleto(usuario))} ${dato('Departamento', usuario?.departamento)}
          </dl>
        </form>
      </main>
      ${barraEnviar('Guardar', a.actualizar)}
    </section>
  `;
}
