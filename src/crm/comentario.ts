import { html } from 'lit-html';
import { Save } from 'lucide';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { conBorrador } from '../shell/record/borrador.ts';
import { type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import { usuarioYek } from '../shell/yek.acceso.ts';
import { guardarUnaVez } from '../shell/yek.ts';
import { guardarComentario, hayComentario, type TablaComentarios } from './registros.datos.ts';

/** A new comment on a record. */
interface Nuevo extends ConFaltas {
  tabla: TablaComentarios;
  registro: string;
  fecha: string;
  asunto: string;
  texto: string;
  /** When it was sent, on the day `fecha`. Even without an answer the server may have it. */
  hora: string;
  alCambiar(): void;
}

const formulario = crearVista<Nuevo>(
  'modcomentario',
  (una) => html`
    <section id="modcomentario" class="vista" hidden>
      ${cabecera('Nuevo comentario', {
        volver: () => atras_coments(una),
        controles: html`<button class="simple" aria-label="Guardar" @click=${() => guardar_coments(una)}>
          ${icono(Save)}
        </button>`,
      })}
      <div class="contenido">
        <dl class="datos-registro">${dato('Usuario', usuarioYek().nombre)} ${dato('Fecha', una.estado.fecha)}</dl>
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${campo({ ...ligado(una, 'asunto'), etiqueta: 'Asunto' })}
          ${campo({ ...ligado(una, 'texto'), forma: 'parrafo', etiqueta: 'Comentario' })}
        </form>
      </div>
    </section>
  `,
);

const recuperar = conBorrador<Pick<Nuevo, 'asunto' | 'texto' | 'fecha' | 'hora'>>('comentario');

/** Opens the form over the record. `alCambiar` runs when it has a new comment, or may have one. */
export function add_coments(tabla: TablaComentarios, registro: string, alCambiar: () => void): void {
  const fecha = tiempo.fecha(new Date());
  const una = formulario.abrir({ tabla, registro, fecha, asunto: '', texto: '', hora: '', alCambiar });
  recuperar({
    registro: `${tabla.clave.sql} ${registro}`,
    leer() {
      const { asunto, texto, fecha, hora } = una.estado;
      return una.visible() && (asunto || texto) ? { asunto, texto, fecha, hora } : undefined;
    },
    poner: (entradas) => una.poner(entradas),
  });
}

function salir({ estado }: Abierta<Nuevo>): void {
  formulario.cerrar();
  if (estado.hora) estado.alCambiar();
}

async function guardar_coments(una: Abierta<Nuevo>): Promise<void> {
  const { tabla, registro, hora } = una.estado;
  const enviar = () => {
    const ahora = new Date();
    una.poner({ fecha: tiempo.fecha(ahora), hora: tiempo.horas(ahora) });
    return guardarComentario(tabla, registro, una.estado);
  };
  const yaEsta = () => hayComentario(tabla, registro, una.estado);
  if (await una.guardar(() => guardarUnaVez(hora !== '', yaEsta, enviar))) salir(una);
}

async function atras_coments(una: Abierta<Nuevo>): Promise<void> {
  if (await confirmar('Esta seguro que desea cancelar!')) salir(una);
}
