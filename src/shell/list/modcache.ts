import { html, noChange, type TemplateResult } from 'lit-html';
import { Directive, directive, type ElementPart } from 'lit-html/directive.js';
import { alerta } from '../dialogs/dialogos.ts';
import { avisarFallo } from '../peticiones.ts';
import { direccionFoto, esBase64 } from '../record/imagenes.ts';
import {
  type Categoria,
  despertar,
  type FotoPedida,
  type Guardada,
  guardadas,
  guardar,
  pedirMiniatura,
  versionMiniatura,
} from './modcache.datos.ts';

/** The box that a record's picture goes into. */
export type CeldaMiniatura = HTMLElement & { foto: FotoPedida };

/**
 * The box for a record's picture, which loads by itself once it's near the screen. Until then, and without one, it shows
 * what kind of picture it waits for.
 */
export const celdaMiniatura = (
  categoria: Categoria,
  codigo: string,
  clase = '',
  tam = categoria === 'User_FP' ? 60 : 100,
): TemplateResult =>
  html`<div
    class="miniatura ${categoria === 'User_FP' ? 'persona' : ''} ${clase}"
    ${deRegistro({ categoria, codigo, tam })}
  ></div>`;

/** A view that is drawn again may use the same box for another record. */
const deRegistro = directive(
  class extends Directive {
    #registro?: string;

    render(_foto: FotoPedida): unknown {
      return noChange;
    }

    override update({ element }: ElementPart, [foto]: [FotoPedida]): unknown {
      const registro = registroDe(foto);
      if (registro !== this.#registro) asignar(element as CeldaMiniatura, foto);
      this.#registro = registro;
      return noChange;
    }
  },
);

function asignar(celda: CeldaMiniatura, foto: FotoPedida): void {
  celda.foto = foto;
  celda.classList.remove('con-foto');
  celda.style.backgroundImage = '';
  modcache.soltar([celda]);
  resueltas.delete(celda);
  modcache.init([celda]);
}

function pintar(celda: CeldaMiniatura, img: string): void {
  celda.classList.add('con-foto');
  // Only base64 text can stand here, whatever the server sent.
  celda.style.backgroundImage = img && esBase64(img) ? `url("${direccionFoto(img)}")` : '';
}

/** Boxes near the screen whose picture isn't settled. Once the device was asked what it keeps of it, that stands here. */
const cercanas = new Map<CeldaMiniatura, { guardada?: Guardada } | undefined>();
/** Boxes that need nothing more. */
const resueltas = new WeakSet<CeldaMiniatura>();
/**
 * Records that the server was asked for since the page was opened, with whether it has a picture: drawing their list anew
 * asks nothing again.
 */
const preguntadas = new Map<string, boolean>();
const registroDe = ({ categoria, codigo }: Pick<FotoPedida, 'categoria' | 'codigo'>) =>
  `${categoria} ${codigo}`;

const vigia = new IntersectionObserver(
  (cambios) => {
    for (const { target, isIntersecting } of cambios) {
      const celda = target as CeldaMiniatura;
      if (!isIntersecting) cercanas.delete(celda);
      else if (!resueltas.has(celda) && !cercanas.has(celda)) cercanas.set(celda, undefined);
    }
    leerGuardadas();
  },
  { scrollMargin: '50%' },
);

let leyendo = false;
let conBase = true;

/** Stored pictures stand at once. While the device looks for some, rows that rush by come and go without any work. */
async function leerGuardadas(): Promise<void> {
  if (leyendo) return;
  leyendo = true;
  for (let celdas = sinLeer(); celdas.length; celdas = sinLeer()) {
    const fotos = celdas.map(({ foto }) => foto);
    const locales = await guardadas(
      fotos[0]?.categoria as Categoria,
      fotos.map(({ codigo }) => codigo),
    );
    conBase = locales !== undefined;
    celdas.forEach((celda, n) => {
      if (cercanas.has(celda) && celda.foto === fotos[n])
        ponerGuardada(celda, locales?.get(celda.foto.codigo));
    });
    seguir();
  }
  leyendo = false;
}

function sinLeer(): CeldaMiniatura[] {
  const celdas = [...cercanas].filter(([, leida]) => !leida).map(([celda]) => celda);
  return celdas.filter(({ foto }) => foto.categoria === celdas[0]?.foto.categoria);
}

function ponerGuardada(celda: CeldaMiniatura, guardada?: Guardada): void {
  if (guardada) pintar(celda, guardada.img);
  const tieneFoto = preguntadas.get(registroDe(celda.foto));
  if (guardada ? tieneFoto : tieneFoto === false) resolver(celda);
  else cercanas.set(celda, { guardada });
}

function resolver(celda: CeldaMiniatura): void {
  resueltas.add(celda);
  cercanas.delete(celda);
  vigia.unobserve(celda);
}

/** Browsers have six lines to a server. Half of them stay free for the user's next tap. */
const lineas = 3;
let ocupadas = 0;

/** Gives free lines to the boxes in sight, then to the nearest ones. */
function seguir(): void {
  while (ocupadas < lineas) {
    const celda = masCercana();
    if (!celda) return;
    const guardada = cercanas.get(celda)?.guardada;
    cercanas.delete(celda);
    ocupadas++;
    completar(celda, guardada).finally(() => {
      ocupadas--;
      seguir();
    });
  }
}

function masCercana(): CeldaMiniatura | undefined {
  let elegida: CeldaMiniatura | undefined;
  let menor = Number.POSITIVE_INFINITY;
  for (const [celda, leida] of cercanas) {
    if (!leida) continue;
    const { top, bottom } = celda.getBoundingClientRect();
    const distancia = Math.max(0, -bottom, top - innerHeight);
    if (distancia < menor) [elegida, menor] = [celda, distancia];
  }
  return elegida;
}

async function completar(celda: CeldaMiniatura, guardada?: Guardada): Promise<void> {
  const { foto } = celda;
  const img = await actualizar(foto, guardada);
  // What didn't come is asked for again when the user comes back to its row.
  if (img === undefined) return;
  preguntadas.set(registroDe(foto), img !== null);
  // By now the box may stand for another record.
  if (celda.foto !== foto) return;
  if (img !== null) pintar(celda, img);
  resolver(celda);
}

/** The picture that the server has now, nothing when it has none, or `undefined` when it didn't answer. */
async function actualizar(foto: FotoPedida, guardada?: Guardada): Promise<string | null | undefined> {
  if (guardada) {
    const { version, fallo } = await versionMiniatura(foto);
    if (fallo) return avisarUnaVez(fallo);
    if (version === undefined || version === guardada.version) return guardada.img;
  }
  const nueva = await pedirMiniatura(foto, conBase ? undefined : avisarFallo);
  if (!nueva) return undefined;
  if (nueva === 'ninguna') return null;
  if (conBase && foto.categoria !== 'G')
    guardar(foto, nueva).catch((error) => console.warn('miniaturas:', error));
  return nueva.img;
}

let avisado = false;

/** Without a network every picture fails; the user hears of it once and can go on with his list. */
function avisarUnaVez(fallo: string): undefined {
  if (!avisado) alerta(fallo);
  avisado = true;
}

/** The pictures of lists: kept on the device, and fetched again only when the server has a newer one. */
export const modcache = {
  despertar,

  /** Fills boxes once they are on the page and near the screen, however many there are and whenever that is. */
  init(celdas: Iterable<CeldaMiniatura>): void {
    for (const celda of celdas) if (celda.foto && !resueltas.has(celda)) vigia.observe(celda);
  },

  /** The boxes are far from the screen. */
  soltar(celdas: Iterable<CeldaMiniatura>): void {
    for (const celda of celdas) {
      vigia.unobserve(celda);
      cercanas.delete(celda);
    }
  },

  /** The record has a new picture. */
  olvidar(codigo: string, categoria: Categoria): void {
    const registro = registroDe({ codigo, categoria });
    preguntadas.delete(registro);
    for (const celda of document.querySelectorAll<CeldaMiniatura>('.miniatura')) {
      if (!celda.foto || registroDe(celda.foto) !== registro) continue;
      resueltas.delete(celda);
      vigia.observe(celda);
    }
  },
};
