import { html, type TemplateResult } from 'lit-html';
import { Clock, Save, Trash2 } from 'lucide';
import { conBorrador } from '../shell/borrador.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { conAviso, decir, intentar } from '../shell/escritura.ts';
import { firmar } from '../shell/files/firmar.ts';
import { icono } from '../shell/iconos.ts';
import { type ConFaltas, campo, exigir, ligado } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { nombreUsuarioYek, usuarioYek } from '../shell/yek.acceso.ts';
import { usuariosYek } from './proyectos.datos.ts';
import { insertar, siguienteId, subirFirma } from './trabajo.datos.ts';
import { elegirUsuario } from './usuarios.ts';

/** When somebody came and left, and how that time is charged. */
interface Bloque {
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

interface Formulario extends ConFaltas {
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
  /** Runs when the project has a new record, or may have one. */
  alCambiar(): void;
}

type Abierto = Abierta<Formulario>;

const bloqueVacio = (): Bloque => ({ ingreso: '', salida: '', horas: '', cargos: [] });
const cargos = ['Prepago', 'Con Cargo', 'Sin Cargo', 'Traslado'];

const formulario = crearVista<Formulario>('modregtrab', (una) => {
  const { proyecto, numero, consultor, firma, bloques, guardado: bloqueado } = una.estado;
  const parrafo = (nombre: 'actividades' | 'obser_consultor' | 'obser_cliente', etiqueta: string) =>
    campo({ ...ligado(una, nombre), forma: 'parrafo', etiqueta, bloqueado });
  return html`
    <section id="modregtrab" class="vista" hidden>
      ${cabecera('Registro de trabajo', {
        volver: () => atras_reg_act(una),
        controles: html`<button class="simple" aria-label="Guardar" @click=${() => save_reg_trab(una)}>${icono(Save)}</button>`,
      })}
      <div class="contenido">
        ${
          bloqueado
            ? html`<p class="aviso-formulario">El registro ya está guardado. Falta enviar la firma.</p>`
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
            abrir: () => elegirConsultor(una),
            bloqueado,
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
            abrir: () => guardar_firma(una),
            quitar: () => una.poner({ firma: undefined }),
          })}
          <section id="pn_reg_trab" class="bloques">
            ${bloques.map((bloque, n) => vistaBloque(una, bloque, n))}
            <button type="button" class="secundario" @click=${() => agr_ent_sal(una)}>${icono(Clock)}Otra entrada y salida</button>
            <small class="suave">Las entradas y salidas no se envían: el registro no las guarda.</small>
          </section>
        </form>
      </div>
    </section>
  `;
});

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

const agr_ent_sal = (una: Abierto) => una.poner({ bloques: [...una.estado.bloques, bloqueVacio()] });

/** Who did the work, until another project is opened. */
let elegido: Formulario['consultor'] | undefined;

export const olvidarConsultor = (): void => {
  elegido = undefined;
};

const recuperar = conBorrador<Omit<Formulario, 'proyecto' | 'alCambiar'>>('registro-trabajo');

/** Opens the form for a new work record of a project. */
export async function agr_reg_trab(proyecto: Formulario['proyecto'], alCambiar: () => void): Promise<void> {
  const { id, nombre } = usuarioYek();
  const una = formulario.abrir({
    proyecto,
    fecha: tiempo.fecha(new Date()),
    consultor: elegido ?? { id, nombre },
    actividades: '',
    obser_consultor: '',
    obser_cliente: '',
    persona_cliente: '',
    bloques: [bloqueVacio()],
    guardado: false,
    alCambiar,
  });
  const [numero, propio] = await una.esperar(
    Promise.all([siguienteId(), elegido ? undefined : nombreUsuarioYek(Number(id), usuariosYek)]),
  );
  una.poner({ numero, ...(propio && { consultor: { id, nombre: propio } }) });
  recuperar({
    registro: String(proyecto.id),
    titulo: `Registro de trabajo de ${proyecto.nombre || proyecto.id}`,
    leer() {
      // Also while he signs or chooses the consultant over the form.
      if (una !== formulario.actual() || !hayTexto(una)) return undefined;
      const { proyecto: _, alCambiar: __, ...entradas } = una.estado;
      return entradas;
    },
    poner: (entradas) => una.poner(entradas),
  });
}

const elegirConsultor = (una: Abierto) =>
  elegirUsuario((usuario) => {
    if (!usuario) return;
    elegido = { id: String(usuario.id), nombre: usuario.nombre };
    una.poner({ consultor: elegido });
  });

const guardar_firma = (una: Abierto) =>
  firmar(async ({ nombre, direccion }) => {
    const contenido = await (await fetch(direccion)).blob();
    una.poner({ firma: { nombre, imagen: direccion, contenido } });
  });

async function save_reg_trab(una: Abierto): Promise<void> {
  const { actividades, obser_consultor, obser_cliente, persona_cliente } = una.estado;
  if (!exigir(una, { actividades, obser_consultor, obser_cliente, persona_cliente })) return;
  if (await una.guardar(() => guardar(una))) salir(una);
}

/** Stores the record and then its signature. What the server has done isn't done again by the next attempt. */
async function guardar(una: Abierto): Promise<boolean> {
  const { estado } = una;
  const registro = {
    usuario: estado.consultor.id,
    proyecto: estado.proyecto.id,
    fecha: estado.fecha,
    actividades: estado.actividades,
    consultor: estado.consultor.nombre,
    observaciones: estado.obser_consultor,
    delCliente: estado.obser_cliente,
    firmante: estado.persona_cliente,
  };
  if (!estado.guardado) {
    // What may have arrived keeps its number until that is known.
    const id = estado.enviado ?? (await siguienteId());
    if (id === undefined) return false;
    una.poner({ numero: id, enviado: id });
    const fin = await conAviso(() => intentar(insertar(id, registro)));
    if (fin.fin === 'rechazado') una.poner({ enviado: undefined });
    if (!(await decir(fin))) return false;
    una.poner({ guardado: true });
  }
  const { enviado, firma } = estado;
  return !firma || enviado === undefined || subirFirma(enviado, firma.contenido);
}

function salir({ estado }: Abierto): void {
  formulario.cerrar();
  if (estado.enviado !== undefined) estado.alCambiar();
}

const hayTexto = ({ estado: { actividades, obser_consultor, obser_cliente } }: Abierto): boolean =>
  Boolean(actividades || obser_consultor || obser_cliente);

async function atras_reg_act(una: Abierto): Promise<void> {
  if (!hayTexto(una) || (await confirmar('Esta seguro que desea cancelar'))) salir(una);
}
