import { html, type TemplateResult } from 'lit-html';
import { Clock, Trash2 } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { barraEnviar, type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';

/** When somebody came and left, and how that time is charged. */
export interface Bloque {
  ingreso: string;
  salida: string;
  horas: string;
  cargos: readonly string[];
}

interface Firma {
  nombre: string;
  imagen: string;
  contenido: Blob;
}

export interface Formulario extends ConFaltas {
  proyecto: { id: number; nombre: string };
  /** The number that the record will probably get. */
  numero?: number | undefined;
  fecha: string;
  consultor: { id: string; nombre: string };
  actividades: string;
  obser_consultor: string;
  obser_cliente: string;
  persona_cliente: string;
  firma?: Firma | undefined;
  bloques: readonly Bloque[];
  /** The number that the record went out under, and whether the server has it. */
  enviado?: number | undefined;
  guardado: boolean;
  /** It came back after an interruption that may have met its save. */
  incompleto?: boolean;
  /** When it was begun. */
  formulario: number;
  /** Runs when the project has a new record, or may have one. */
  alCambiar(): void;
}

export type Abierto = Abierta<Formulario>;

interface Acciones {
  volver(): void;
  guardar(): void;
  elegirConsultor(): void;
  firmar(): void;
  agregarBloque(): void;
}

const cargos = ['Prepago', 'Con Cargo', 'Sin Cargo', 'Traslado'];

export function vistaTrabajo(una: Abierto, a: Acciones): TemplateResult {
  const { proyecto, numero, consultor, firma, bloques, enviado, guardado: bloqueado } = una.estado;
  const parrafo = (nombre: 'actividades' | 'obser_consultor' | 'obser_cliente', etiqueta: string) =>
    campo({ ...ligado(una, nombre), forma: 'parrafo', etiqueta, bloqueado });
  return html`
    <section id="modregtrab" class="vista" hidden>
      ${cabecera('Registro de trabajo', {
        volver: a.volver,
      })}
      <main class="contenido">
        ${
          bloqueado
            ? html`<p class="aviso-formulario">El registro ya está guardado.${firma && ' Falta enviar la firma.'}</p>`
            : una.estado.incompleto && enviado !== undefined
              ? html`<p class="aviso-formulario">El registro ${enviado} no está completo. Toca Guardar para terminarlo.</p>`
              : ''
        }
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          <p class="suave">Registro <b id="id_reg_trab">${numero ?? '—'}</b> · <span id="vn_cliente">${proyecto.nombre || proyecto.id}</span></p>
          ${campo({ ...ligado(una, 'fecha'), id: 'fecha_reg_act', forma: 'fecha', etiqueta: 'Fecha', bloqueado })}
          ${campo({
            id: 'nombre_consultor',
            forma: 'traido',
            etiqueta: 'Consultor',
            valor: consultor.nombre,
            marcador: 'Elegir consultor',
            abrir: a.elegirConsultor,
            // What may have arrived is found by him.
            bloqueado: enviado !== undefined,
          })}
          ${parrafo('actividades', 'Actividades')}
          ${parrafo('obser_consultor', 'Observaciones del consultor')}
          ${parrafo('obser_cliente', 'Observaciones del cliente')}
          ${campo({ ...ligado(una, 'persona_cliente'), etiqueta: 'Quién firma por el cliente', bloqueado })}
          ${campo({
            id: 'pn_adjuntos',
            forma: 'traido',
            etiqueta: 'Firma del cliente',
            valor: firma?.nombre ?? '',
            imagen: firma?.imagen ?? '',
            marcador: 'Firmar',
            abrir: a.firmar,
            quitar: () => una.poner({ firma: undefined }),
          })}
          <section id="pn_reg_trab" class="bloques">
            ${bloques.map((bloque, n) => vistaBloque(una, bloque, n))}
            <button type="button" class="secundario" @click=${a.agregarBloque}>${icono(Clock)}Otra entrada y salida</button>
            <small class="suave">Las entradas y salidas no se envían: el registro no las guarda.</small>
          </section>
        </form>
      </main>
      ${barraEnviar('Guardar', a.guardar)}
    </section>
  `;
}

function vistaBloque(una: Abierto, bloque: Bloque, n: number): TemplateResult {
  const cambiar = (cambios: Partial<Bloque>) =>
    una.poner({
      bloques: una.estado.bloques.map((otro) => (otro === bloque ? { ...otro, ...cambios } : otro)),
    });
  const texto = (nombre: 'ingreso' | 'salida' | 'horas', etiqueta: string) =>
    campo({
      id: `${nombre}_${n}`,
      forma: nombre === 'horas' ? 'numero' : 'hora',
      etiqueta,
      valor: bloque[nombre],
      escribir: (valor: string) => cambiar({ [nombre]: valor }),
    });
  return html`
    <fieldset class="tarjeta bloque">
      <div class="pareja">
        ${texto('ingreso', 'Ingreso')} ${texto('salida', 'Salida')} ${texto('horas', 'Horas')}
        <button
          type="button"
          class="secundario"
          aria-label="Eliminar entrada y salida"
          @click=${() => una.poner({ bloques: una.estado.bloques.filter((otro) => otro !== bloque) })}
        >
          ${icono(Trash2)}Eliminar
        </button>
      </div>
      <div class="pareja">
        ${cargos.map((cargo) =>
          campo({
            id: `${cargo.replace(' ', '_')}_${n}`,
            forma: 'bandera',
            etiqueta: cargo,
            valor: bloque.cargos.includes(cargo),
            escribir: (si) =>
              cambiar({
                cargos: si ? [...bloque.cargos, cargo] : bloque.cargos.filter((otro) => otro !== cargo),
              }),
          }),
        )}
      </div>
    </fieldset>
  `;
}
