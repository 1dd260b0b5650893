import './registros.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Camera } from 'lucide';
import { icono } from '../shell/iconos.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { barraEnviar, type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import { fotoEditable } from '../shell/record/fotoeditable.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import { type Catalogo, opcionesCategoria, opcionesTipo } from './catalogo.ts';
import { nombreCompleto } from './detalle.ts';
import { formasPago, motivoImporte } from './gastos.reglas.ts';
import { avisoIncompleto, type Nuevo } from './nuevoregistro.ts';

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
export interface Captura extends Escrito, Nuevo, ConFaltas {
  usuario?: DetalleUsuario | null;
  catalogo?: Catalogo;
  monedas: Opcion[];
  /** The receipt in base64; empty without one. */
  foto: string;
  /** The fields as they were at the beginning. */
  inicio: Partial<Escrito>;
}

interface Acciones {
  actualizar(): void;
  cambiarimagen(): void;
  cancelarcambioimagen(): void;
  elegirCategoria(codigo: string): void;
  filtrar_rut_pres(opcion: string): void;
}

export function vistaCaptura(una: Abierta<Captura>, a: Acciones): TemplateResult {
  const { estado } = una;
  const { usuario, catalogo = [], categoria, enlace, monedas, inicio, foto } = estado;
  const marcado = <N extends keyof Escrito>(nombre: N) => ({
    ...ligado(una, nombre),
    cambiado: estado[nombre] !== (inicio[nombre] ?? ''),
  });
  return html`
    <section id="modnewgast" class="vista" hidden>
      ${cabecera('Nuevo Gasto', {
        controles: html`
          <button class="simple" aria-label="Fotografiar el recibo" @click=${a.cambiarimagen}>${icono(Camera)}</button>
        `,
      })}
      <div class="contenido">
        ${avisoIncompleto(estado)}
        ${
          foto
            ? fotoEditable(
                'Imagen Factura',
                { imagen: '', nueva: foto },
                { cambiarImagen: a.cambiarimagen, cancelarImagen: a.cancelarcambioimagen },
              )
            : nothing
        }
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          <dl class="datos-registro">
            ${dato('Nombre', nombreCompleto(usuario))} ${dato('Departamento', usuario?.departamento)}
          </dl>
          <div class="pareja">
            ${campo({
              ...marcado('categoria'),
              forma: 'lista',
              etiqueta: 'Categoria',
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
            ${campo({
              id: 'enlace',
              forma: 'lista',
              etiqueta: 'Tipo Ruta / Presupuesto',
              valor: enlace ? '0' : '1',
              opciones: [
                ['0', enlace || 'Seleccionar Presupuesto'],
                ['1', 'Ninguno'],
              ],
              escribir: a.filtrar_rut_pres,
            })}
            ${campo({ ...marcado('forma'), forma: 'lista', etiqueta: 'Tipo de Pago', opciones: formasPago })}
          </div>
          <div class="pareja">
            ${campo({ ...ligado(una, 'fecha'), forma: 'fecha', etiqueta: 'Fecha Registro' })}
            ${campo({ ...ligado(una, 'moneda'), forma: 'lista', etiqueta: 'Moneda', opciones: monedas })}
          </div>
          ${campo({ ...marcado('valor'), forma: 'numero', etiqueta: 'Valor', motivo: motivoImporte })}
          ${campo({ ...ligado(una, 'localizacion'), etiqueta: 'Localización', marcador: 'Dirección, si hace falta' })}
          ${campo({ ...marcado('comentario'), forma: 'parrafo', etiqueta: 'Comentario' })}
        </form>
      </div>
      ${barraEnviar('Guardar', a.actualizar)}
    </section>
  `;
}
