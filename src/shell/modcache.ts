import { html, type TemplateResult } from 'lit-html';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { apertura } from './apertura.ts';
import { alerta } from './dialogos.ts';
import { edicionActual } from './ediciones.ts';
import { espera } from './espera.ts';
import { direccionFoto, esBase64 } from './imagenes.ts';
import {
  abrirMiniaturas,
  type Categoria,
  type Guardada,
  guardadas,
  guardar,
  pedirMiniatura,
  versionMiniatura,
} from './modcache.datos.ts';
import { avisarFallo } from './peticiones.ts';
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
    celda.style.backgroundImage = img && esBase64(img) ? `url("${direccionFoto(img)}")` : '';
  }
}

/** Records whose picture this page has compared with the server's: drawing their list anew asks nothing again. */
const comparadas = new Set<string>();
let avisado = false;

/** The stored picture stands at once; the server is asked only whether it has a newer one. */
async function mostrar(
  pendiente: Pendiente,
  cat: Categoria,
  tam: number,
  guardada: Guardada | undefined,
  conBase: boolean,
): Promise<void> {
  const [codigo] = pendiente;
  const registro = `${cat} ${codigo}`;
  if (guardada) pintar(pendiente, guardada.img);
  if (comparadas.has(registro)) return;
  if (guardada) {
    const { version, fallo } = await versionMiniatura(codigo, cat);
    if (fallo) return avisarUnaVez(fallo);
    if (version === undefined || version === guardada.version) {
      comparadas.add(registro);
      return;
    }
  }
  const foto = await pedirMiniatura(codigo, cat, tam, conBase ? undefined : avisarFallo);
  if (!foto) return;
  if (foto !== 'ninguna') pintar(pendiente, foto.img);
  if (!conBase) return;
  comparadas.add(registro);
  if (foto !== 'ninguna')
    await guardar(codigo, cat, foto).catch((error) => console.warn('miniaturas:', error));
}

/** Without a network every picture fails; the user hears of it once and can go on with his list. */
function avisarUnaVez(fallo: string): void {
  if (!avisado) alerta(fallo);
  avisado = true;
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
    while (vigente() && lista.length) {
      if (edicionActual().miniaturasQuitanEspera) espera(false);
      const tanda = lista.slice(0, max);
      const locales = conBase
        ? await guardadas(
            tanda.map(([codigo]) => codigo),
            cat,
          )
        : new Map<string, Guardada>();
      await Promise.all(
        tanda.map((pendiente) => mostrar(pendiente, cat, tam, locales.get(pendiente[0]), conBase)),
      );
      if (!vigente() || tanda.length < max) return;
      lista.splice(0, max);
    }
  },
};
