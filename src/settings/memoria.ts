import { html, nothing, type TemplateResult } from 'lit-html';
import { Trash2 } from 'lucide';
import { enDispositivo } from '../platform/dispositivo.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { conEspera } from '../shell/espera.ts';
import { icono } from '../shell/iconos.ts';
import { textoTamano } from '../shell/numeros.ts';
import { irA } from '../shell/pagina.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import {
  type Archivo,
  archivosDescargados,
  borrarArchivos,
  borrarCarritos,
  borrarMiniaturas,
  borrarPedidos,
  borrarTodo,
  type CategoriaMiniaturas,
  categorias,
  documentosSinEnviar,
  tamanosMiniaturas,
} from './memoria.datos.ts';
import { avisarSinDatos, registrar, toop } from './menu.ts';

type Tamanos = Record<CategoriaMiniaturas, number>;

const cache = crearVista<Partial<Tamanos>>('miniaturas_div', ({ estado }): TemplateResult => {
  const fila = (cual: CategoriaMiniaturas) => html`
    <button @click=${() => eliminar_miniaturas(cual)}>
      <span class="texto">${categorias[cual]}</span>
      <span id="miniaturas_${cual}">${estado[cual] ? `~${textoTamano(estado[cual])}` : nothing}</span>
      ${estado[cual] ? icono(Trash2) : nothing}
    </button>
  `;
  const [total, ...otras] = Object.keys(categorias) as [CategoriaMiniaturas, ...CategoriaMiniaturas[]];
  return html`
    <section id="miniaturas_div" class="vista" hidden>
      ${cabecera('Miniaturas', { volver: () => toop('miniaturas_div') })}
      <main class="contenido ajustes">
        <p class="suave">Fotos que las listas ya mostraron. Toca una línea para borrarlas; se vuelven a cargar solas.</p>
        <div class="entradas medidas">${otras.map(fila)}</div>
        <div class="entradas medidas">${fila(total)}</div>
      </main>
    </section>
  `;
});

/** Shows how much room the cached pictures take. */
async function miniaturas(): Promise<void> {
  const una = cache.abrir({});
  await una.esperar(tamanosMiniaturas().then(una.poner).catch(avisarSinDatos));
}

export function limp_miniaturas(): void {
  registrar('CleanMinia');
  miniaturas();
}

async function eliminar_miniaturas(cual: CategoriaMiniaturas): Promise<void> {
  if (!cache.actual()?.estado[cual] || !(await confirmar('¿Está seguro de eliminar el caché?'))) return;
  if (!(await borrar(() => borrarMiniaturas(cual)))) return;
  // To read that nothing is left would make the file again, which a full device refuses.
  if (cual === 'todos') cache.abrir({});
  else await miniaturas();
}

/** True once it's done; otherwise the user knows. */
async function borrar(trabajo: () => Promise<void>): Promise<boolean> {
  try {
    await conEspera(trabajo);
    return true;
  } catch (error) {
    avisarSinDatos(error);
    return false;
  }
}

const archivos = crearVista<{ lista?: Archivo[] }>('memoria', ({ estado: { lista } }): TemplateResult => {
  const total = lista?.reduce((suma, { tamano }) => suma + tamano, 0) ?? 0;
  return html`
    <section id="memoria" class="vista" hidden>
      ${cabecera('Archivos descargados', { volver: () => toop('memoria') })}
      <main class="contenido">
        ${enDispositivo ? nothing : vacia('Liberación de memoria solo disponible en aplicaciones nativas.')}
        ${lista?.length === 0 ? vacia('Sin archivos para liberar.') : nothing}
        <dl class="datos-registro archivos">
          ${lista?.map(({ nombre, tamano }) => html`<div class="dato"><dt>${nombre}</dt><dd>${textoTamano(tamano)}</dd></div>`)}
        </dl>
      </main>
      ${
        lista?.length
          ? html`<footer class="suma">
              <span>${lista.length} Archivos</span><span>${textoTamano(total)}</span>
              <button class="secundario" @click=${limpiarmemoria}>${icono(Trash2)} Borrar</button>
            </footer>`
          : nothing
      }
    </section>
  `;
});

export async function listararchivos(): Promise<void> {
  const una = archivos.abrir({});
  if (!enDispositivo) return;
  const lista = archivosDescargados().then((lista) => una.poner({ lista }));
  await una.esperar(lista.catch(avisarSinDatos));
}

async function limpiarmemoria(): Promise<void> {
  if (await borrar(borrarArchivos)) await listararchivos();
}

/** Clears data after a question that says what would be lost with them. */
async function preguntarYBorrar(pregunta: string, trabajo: () => Promise<void>): Promise<void> {
  try {
    const sinEnviar = await conEspera(documentosSinEnviar);
    const perdida =
      sinEnviar === 1
        ? '\n\nSe perderá 1 pedido o cotización sin enviar.'
        : `\n\nSe perderán ${sinEnviar} pedidos y cotizaciones sin enviar.`;
    if (await confirmar(sinEnviar ? pregunta + perdida : pregunta)) await conEspera(trabajo);
  } catch (error) {
    avisarSinDatos(error);
  }
}

const deLaBase = '¿Está seguro de eliminar la base de datos?';

export const liberar_pedidos = (): Promise<void> => preguntarYBorrar(deLaBase, borrarPedidos);

export async function liberar_carritos(): Promise<void> {
  if (await confirmar(deLaBase)) await borrar(borrarCarritos);
}

/** A link on any web page may open this question: it says what it is about. */
const deTodo =
  '¿Está seguro?\n\nSe borrarán de este aparato pedidos, cotizaciones, carritos, mensajes y miniaturas. Los cobros y los conteos se conservan.';

export const purgar = (): Promise<void> => preguntarYBorrar(deTodo, borrarTodo);

/** Leads back to the list of servers; the session stays until the user takes one of them. */
export const ir_servidores = (): void => irA('index?test');
