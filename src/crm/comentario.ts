import { html } from 'lit-html';
import { conBorrador } from '../shell/borrador.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { barraEnviar, type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import { usuarioYek } from '../shell/yek.acceso.ts';
import { guardarComentario, type TablaComentarios } from './registros.datos.ts';

/** A new comment on a record. */
interface Nuevo extends ConFaltas {
  tabla: TablaComentarios;
  registro: string;
  asunto: string;
  texto: string;
  /** It was sent. Even without an answer the server may have it. */
  enviado: boolean;
  /** When it was begun. */
  formulario: number;
  alCambiar(): void;
}

const formulario = crearVista<Nuevo>(
  'modcomentario',
  (una) => html`
    <section id="modcomentario" class="vista" hidden>
      ${cabecera('Nuevo comentario', { volver: () => atras_coments(una) })}
      <main class="contenido">
        <dl class="datos-registro">${dato('Usuario', usuarioYek().nombre)} ${dato('Fecha', tiempo.fecha(new Date()))}</dl>
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${campo({ ...ligado(una, 'asunto'), etiqueta: 'Asunto' })}
          ${campo({ ...ligado(una, 'texto'), forma: 'parrafo', etiqueta: 'Comentario' })}
        </form>
      </main>
      ${barraEnviar('Guardar', () => guardar_coments(una))}
    </section>
  `,
);

const recuperar = conBorrador<Pick<Nuevo, 'asunto' | 'texto' | 'enviado' | 'formulario'>>('comentario');

/** Opens the form over the record. `alCambiar` runs when it has a new comment, or may have one. */
export function add_coments(
  tabla: TablaComentarios,
  { id, nombre }: { id: string; nombre: string },
  alCambiar: () => void,
): void {
  const una = formulario.abrir({
    tabla,
    registro: id,
    asunto: '',
    texto: '',
    enviado: false,
    formulario: Date.now(),
    alCambiar,
  });
  recuperar({
    registro: `${tabla.clave.sql} ${id}`,
    titulo: `Comentario de ${nombre || id}`,
    leer() {
      const { asunto, texto, enviado, formulario: desde } = una.estado;
      return una === formulario.actual() && (asunto || texto)
        ? { asunto, texto, enviado, formulario: desde }
        : undefined;
    },
    poner: (entradas) => una.poner(entradas),
  });
}

function salir({ estado }: Abierta<Nuevo>): void {
  formulario.cerrar();
  if (estado.enviado) estado.alCambiar();
}

async function guardar_coments(una: Abierta<Nuevo>): Promise<void> {
  const { tabla, registro } = una.estado;
  una.poner({ enviado: true });
  if (await una.guardar(() => guardarComentario(tabla, registro, una.estado))) salir(una);
}

async function atras_coments(una: Abierta<Nuevo>): Promise<void> {
  if (await confirmar('¿Está seguro de que desea cancelar?', 'Salir', 'Seguir aquí')) salir(una);
}
