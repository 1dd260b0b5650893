import { html, type TemplateResult } from 'lit-html';
import { ClipboardCheck, Trash2 } from 'lucide';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { entrada } from '../shell/entradas.ts';
import { escribir, mostrar } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { seccion } from '../shell/record/detalle.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { vistaLista } from '../shell/sending/guardados.vistas.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import {
  borrarGuardado,
  type Guardado,
  leerGuardados,
  reclamarConteos,
} from './modconteo.guardados.datos.ts';

const lista = crearVista<{ conteos?: Guardado[] }>(
  'modconteoguardados',
  ({ estado }): TemplateResult =>
    vistaLista(
      { vista: 'modconteoguardados', titulo: 'modconteoguardados_titulo', cuenta: 'modconteoguardados_num' },
      'Conteos sin enviar',
      lista.cerrar,
      estado.conteos?.map((uno) => [
        [
          ['Invt. Físico #', uno.conteo.documento],
          ['Conteo #', uno.conteo.conteo],
          ['Bodega', uno.conteo.bodega],
          ['Terminado', uno.momento],
          ['Productos', uno.registro.length],
        ],
        () => detalle.abrir(uno),
      ]),
    ),
);

const detalle = crearVista<Guardado>('modconteoguardado', ({ estado: uno }): TemplateResult => {
  const { conteo, registro, nombres, momento } = uno;
  return html`
    <section id="modconteoguardado" class="vista" hidden>
      ${cabecera(`Inventario # ${conteo.documento}`, {
        volver: detalle.cerrar,
        controles: html`<button class="simple" aria-label="Eliminar" @click=${() => eliminar(uno)}>${icono(Trash2)}</button>`,
      })}
      <main class="contenido">
        ${seccion(
          'Conteo',
          html`${dato('Conteo #', conteo.conteo)} ${dato('Bodega', conteo.bodega)}
            ${dato('Terminado', momento)}`,
        )}
        <h2 class="titulo-seccion">Productos</h2>
        ${registro.map(
          ({ id_prod, cant, Obs }, n) => html`<div class="contado">
            <p><strong>${id_prod}</strong> ${nombres[n]} <small class="suave">${Obs}</small></p>
            <b>${cant}</b>
          </div>`,
        )}
      </main>
    </section>
  `;
});

/** The way to the counts that are kept on this device. It shows once there are any. */
export const entradaGuardados = html`<div id="modconteo_guardados" class="entradas" hidden>
  ${entrada({
    texto: 'Conteos sin enviar',
    dibujo: ClipboardCheck,
    cuenta: 'modconteo_guardados_num',
    alTocar: verGuardados,
  })}
</div>`;

export async function contarGuardados(): Promise<void> {
  await reclamarConteos().catch(reportError);
  const { length } = await leerGuardados().catch(() => []);
  escribir('modconteo_guardados_num', length);
  mostrar('modconteo_guardados', length > 0);
}

async function verGuardados(): Promise<void> {
  const una = lista.abrir({});
  const conteos = await una.esperar(leido(leerGuardados()));
  if (conteos) una.poner({ conteos });
}

async function eliminar({ id, conteo }: Guardado): Promise<void> {
  if (
    !(await confirmar(
      `¿Eliminar el conteo del inventario # ${conteo.documento}? No está en el servidor.`,
      'Eliminar',
    ))
  )
    return;
  await leido(borrarGuardado(id));
  detalle.cerrar();
  await Promise.all([verGuardados(), contarGuardados()]);
}
