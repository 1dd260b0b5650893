import { html, type TemplateResult } from 'lit-html';
import { dispositivoListo } from '../../platform/dispositivo.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { edicionActual } from '../ediciones.ts';
import { espera } from '../espera.ts';
import { avisarFallo } from '../peticiones.ts';
import { direccionFoto, esBase64 } from '../record/imagenes.ts';
import {
  abrirMiniaturas,
  type Categoria,
  type Guardada,
  guardadas,
  guardar,
  pedirMiniatura,
  versionMiniatura,
} from './modcache.datos.ts';

/** The box that a record's picture goes into. */
export type CeldaMiniatura = HTMLElement & { codigo: string };

const hayBase = dispositivoListo.then(abrirMiniaturas);

/** Until its picture comes, and without one, the box shows what kind of picture it waits for. */
export const celdaMiniatura = (codigo: string, clase = ''): TemplateResult =>
  html`<div class="miniatura ${clase}" .codigo=${codigo}></div>`;

function pintar(celda: CeldaMiniatura, img: string): void {
  celda.replaceChildren();
  celda.classList.add('con-foto');
  // Only base64 text can stand here, whatever the server sent.
  celda.style.backgroundImage = img && esBase64(img) ? `url("${direccionFoto(img)}")` : '';
}

/** Records whose picture this page has compared with the server's: drawing their list anew asks nothing again. */
const comparadas = new Set<string>();
const registroDe = (codigo: string, cat: Categoria) => `${cat} ${codigo}`;
let avisado = false;

/**
 * The stored picture stands at once; the server is asked only whether it has a newer one. `locales` are the stored
 * ones, missing where the device keeps none.
 */
async function mostrar(
  celda: CeldaMiniatura,
  cat: Categoria,
  tam: number,
  locales?: Map<string, Guardada>,
): Promise<void> {
  const { codigo } = celda;
  const guardada = locales?.get(codigo);
  const registro = registroDe(codigo, cat);
  if (guardada) pintar(celda, guardada.img);
  if (comparadas.has(registro)) return;
  if (guardada) {
    const { version, fallo } = await versionMiniatura(codigo, cat);
    if (fallo) return avisarUnaVez(fallo);
    if (version === undefined || version === guardada.version) {
      comparadas.add(registro);
      return;
    }
  }
  const foto = await pedirMiniatura(codigo, cat, tam, locales ? undefined : avisarFallo);
  if (!foto) return;
  if (foto !== 'ninguna') pintar(celda, foto.img);
  if (!locales) return;
  if (foto !== 'ninguna')
    await guardar(codigo, cat, foto).catch((error) => console.warn('miniaturas:', error));
  // Only now: a list drawn anew in between would find neither the stored picture nor a reason to ask.
  comparadas.add(registro);
}

/** Without a network every picture fails; the user hears of it once and can go on with his list. */
function avisarUnaVez(fallo: string): void {
  if (!avisado) alerta(fallo);
  avisado = true;
}

/** The pictures of lists: kept on the device, and fetched again only when the server has a newer one. */
export const modcache = {
  /**
   * Fills boxes, in batches. What a full batch has done leaves the list. Several lists may be under way at once: a
   * user who scrolls on comes back to the first rows. Boxes that left the page in the meantime are passed over.
   */
  async init(lista: CeldaMiniatura[], cat: Categoria, tam: number): Promise<void> {
    const conBase = await hayBase;
    const max = conBase ? 20 : 10;
    while (lista.length) {
      if (edicionActual().miniaturasQuitanEspera) espera(false);
      const tanda = lista.slice(0, max);
      const celdas = tanda.filter(({ isConnected }) => isConnected);
      const codigos = celdas.map(({ codigo }) => codigo);
      const locales = conBase ? await guardadas(codigos, cat) : undefined;
      await Promise.all(celdas.map((celda) => mostrar(celda, cat, tam, locales)));
      if (tanda.length < max) return;
      lista.splice(0, max);
    }
  },

  /** The record has a new picture, which the next list shows. */
  olvidar(codigo: string, cat: Categoria): void {
    comparadas.delete(registroDe(codigo, cat));
  },
};
