import { html, type TemplateResult } from 'lit-html';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { apertura } from './apertura.ts';
import { alerta } from './dialogos.ts';
import { edicionActual } from './ediciones.ts';
import { espera } from './espera.ts';
import {
  abrirMiniaturas,
  type Categoria,
  type Guardada,
  guardadas,
  guardar,
  pedirMiniatura,
  versionMiniatura,
} from './modcache.datos.ts';
import { sesion } from './sesion.ts';

/** A record of a list and the number of its row. */
export type Pendiente = [codigo: string, fila: number];

const hayBase = dispositivoListo.then(abrirMiniaturas);
const tandas = apertura();

const marca = (codigo: string, fila: number) => `${codigo}-${sesion.leer('id_emp_kiv')}${fila}`;

/** The box that a record's picture goes into. Until then, and without one, it shows what kind of picture it waits for. */
export const celdaMiniatura = (codigo: string, fila: number, clase = ''): TemplateResult =>
  html`<div class="miniatura ${clase}" data-miniatura=${marca(codigo, fila)}></div>`;

function pintar([codigo, fila]: Pendiente, img: string): void {
  for (const celda of document.querySelectorAll<HTMLElement>(
    `[data-miniatura="${CSS.escape(marca(codigo, fila))}"]`,
  )) {
    celda.replaceChildren();
    celda.classList.add('con-foto');
    // Only base64 text can stand here, whatever the server sent.
    celda.style.backgroundImage = /^[\w+/=\s]+$/.test(img) ? `url("data:image/png;base64,${img}")` : '';
  }
}

/**
 * Shows a record's picture. The stored one stands at once; the server is asked only whether it has a newer one.
 * The result is the reason when the server didn't answer.
 */
async function mostrar(
  pendiente: Pendiente,
  cat: Categoria,
  tam: number,
  guardada: Guardada | undefined,
  conBase: boolean,
): Promise<string | undefined> {
  const [codigo] = pendiente;
  if (guardada) {
    pintar(pendiente, guardada.img);
    const { version, fallo } = await versionMiniatura(codigo, cat);
    if (fallo || version === undefined || version === guardada.version) return fallo;
  }
  const { foto, fallo } = await pedirMiniatura(codigo, cat, tam);
  if (!foto) return fallo;
  pintar(pendiente, foto.img);
  if (conBase) await guardar(codigo, cat, foto).catch((error) => console.warn('miniaturas:', error));
  return undefined;
}

/** The pictures of lists: kept on the device, and fetched again only when the server has a newer one. */
export const modcache = {
  /**
   * Shows the pictures of a list, in batches. What a full batch has done leaves the list; a later call takes
   * over from an earlier one.
   */
  async init(lista: Pendiente[], cat: Categoria, tam: number): Promise<void> {
    const vigente = tandas.abrir();
    const conBase = await hayBase;
    const max = conBase ? 20 : 10;
    let avisado = false;
    while (vigente() && lista.length) {
      if (edicionActual().miniaturasQuitanEspera) espera(false);
      const tanda = lista.slice(0, max);
      const locales = conBase
        ? await guardadas(
            tanda.map(([codigo]) => codigo),
            cat,
          )
        : new Map<string, Guardada>();
      const fallos = await Promise.all(
        tanda.map((pendiente) => mostrar(pendiente, cat, tam, locales.get(pendiente[0]), conBase)),
      );
      const fallo = fallos.find(Boolean);
      if (fallo && !avisado) {
        avisado = true;
        alerta(fallo);
      }
      if (!vigente() || tanda.length < max) return;
      lista.splice(0, max);
    }
  },
};
