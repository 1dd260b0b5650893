import { html } from 'lit-html';
import { dispositivoListo, esIOS } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { type Pasarela, pasarela } from '../products/pasarela.ts';
import { leerPrecios } from '../products/productos.datos.ts';
import { apertura } from '../shell/apertura.ts';
import { uxa, verModal } from '../shell/assistant/uxa.ts';
import { alerta, avisoBreve, pedirTexto } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { conEsperaHasta } from '../shell/espera.ts';
import { elemento, escribir, fragmento, porId } from '../shell/fragmento.ts';
import { leerConCamara } from '../shell/lector.ts';
import { ordenarPorNombre } from '../shell/list/listado.ts';
import { buscado } from '../shell/listas.ts';
import { irA } from '../shell/pagina.ts';
import { avisarFallo } from '../shell/peticiones.ts';
import { monit_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { porTandas } from '../shell/tandas.ts';
import { crearVista } from '../shell/vista.ts';
import { text_voz } from '../shell/voz.ts';
import {
  type Articulo,
  leerArticulos,
  leerFoto,
  leerGrupos,
  leerMarca,
  leerPrimero,
  leerSubgrupos,
} from './navegador.datos.ts';
import { ayuda, type Kiosko, portada, vistaKiosko } from './navegador.vistas.ts';
import { type Orden, ordenDe } from './ordenes.reglas.ts';

const vista = crearVista<Kiosko>('v_kiosko', (una) =>
  vistaKiosko(una.estado, sesion.leer('foto_emp_kiv'), {
    ...fn,
    cargar,
    cerrarFoto,
    next: () => vars.instances?.next(),
    prev: () => vars.instances?.prev(),
  }),
);

const vars = {
  /** The carousel, once there is one. */
  instances: undefined as Pasarela | undefined,
  /** Whole seconds since the last shopper did something, and what counts them. */
  time_acum: 0,
  time: undefined as ReturnType<typeof setInterval> | undefined,
  /** The next attempt to load the categories. */
  intento: undefined as ReturnType<typeof setTimeout> | undefined,
  /** What was heard last, until its speaker pauses. */
  dicho: undefined as ReturnType<typeof setTimeout> | undefined,
};

const poner = (cambios: Partial<Kiosko>): void => vista.actual()?.poner(cambios);

/** Guard what is listed, the product in front, and the picture that is shown large. */
const consulta = apertura();
const ficha = apertura();
const ampliacion = apertura();

const vacio = { articulos: [], buscando: false, centrado: undefined, fotos: [], marca: '' };

/**
 * Shows what a listing or a search finds, in place of what the last one did. The result is how many that is; nothing when
 * the shopper has been told that nobody knows, or wants something else by now.
 */
async function mostrar(
  cuales: Parameters<typeof leerArticulos>[0],
  siNinguno: string,
): Promise<number | undefined> {
  const vigente = consulta.abrir();
  ficha.cerrar();
  poner({ ...vacio, buscando: true });
  const articulos = await leerArticulos(cuales);
  if (articulos?.length && vigente()) await leerPrecios(articulos);
  if (!vigente()) return undefined;
  poner({
    ...vacio,
    articulos: ordenarPorNombre(articulos ?? [], ({ nombre }) => nombre),
    mensaje: articulos ? siNinguno : 'No se pudo cargar. Inténtalo de nuevo.',
  });
  if (articulos?.length) fn.render();
  return articulos?.length;
}

/** Nobody looks after a shop's tablet that was on before the server, so it asks again until there is an answer. */
async function cargar(): Promise<void> {
  clearTimeout(vars.intento);
  const grupos = (await leerGrupos()) ?? null;
  poner({ grupos });
  if (!grupos) vars.intento = setTimeout(cargar, 5000);
  const codigo = grupos?.[0] && (await leerPrimero(grupos[0].codigo));
  if (!codigo) return;
  poner({ portadas: await Promise.all([1, 2, 3].map((posicion) => leerFoto(codigo, posicion, 250))) });
}

function cerrarFoto(): void {
  ampliacion.cerrar();
  poner({ ampliada: undefined });
}

/** These tablets stand with their back to the wall. */
const soloFrontal = esIOS || ['SM-T510', 'SM-T515'].includes(puente?.dispositivo.modelo ?? '');

const fn = {
  iniciar(): void {
    document.body.classList.add('kiosko');
    document.body.classList.toggle('con-soporte', soloFrontal && !esIOS);
    dispositivoListo.then(() => puente?.ventana?.orientacion('vertical'));
    uxa.ordenar = ordenar;
    document.addEventListener('pointerdown', ({ target }) =>
      (target as Element).closest(deLaFoto) ? contar() : fn.inactividad(),
    );
    document.addEventListener('keydown', contar);
    vista.abrir({ ...vacio, subgrupos: [], cod_group: '', cod_sub_gropu: '', mensaje: '', portadas: [] });
    cargar();
  },

  /** Lists a category (`tipo` 0) or a subcategory of the one chosen last. */
  async listado(codigo: string, tipo: 0 | 1, nombre: string): Promise<void> {
    const [sigla, cambios] =
      tipo === 0
        ? ['GR', { cod_group: codigo, cod_sub_gropu: '', subgrupos: [] }]
        : ['SG', { cod_sub_gropu: codigo }];
    monit_navegacion(`Kiosco-${sigla}-${nombre}`, `${sigla}-${codigo}`);
    poner(cambios);
    const gru = vista.actual()?.estado.cod_group ?? '';
    if (tipo === 0)
      leerSubgrupos(codigo).then((subgrupos = []) => {
        if (vista.actual()?.estado.cod_group === codigo) poner({ subgrupos });
      });
    const trabajo = mostrar(
      tipo === 0 ? { gru } : { gru, subgru: codigo },
      `No existen productos para este ${tipo === 0 ? 'GRUPO' : 'SUBGRUPO'} seleccionado`,
    );
    await conEsperaHasta(consulta.relevo(), trabajo);
  },

  /** Fills the carousel with the products found. */
  render(): void {
    const { articulos = [] } = vista.actual()?.estado ?? {};
    const tira = elemento(html`<div class="pasarela"></div>`);
    porId('modinv_b_items')?.replaceChildren(tira);
    const agregar = (desde: number, hasta: number) =>
      tira.append(
        fragmento(html`${articulos.slice(desde, hasta).map((uno) => portada(uno, fn.image_zoom))}`),
      );
    porTandas(articulos.length, agregar, () => tira.isConnected);
    // What is said of a product needs more than half of the screen.
    const ancho = Math.min(250, 0.19 * Math.max(innerWidth, innerHeight));
    vars.instances = pasarela(tira, (posicion) => fn.descripcion(articulos[posicion]), ancho);
  },

  /** Shows the product in front. Its pictures and brand are asked for once the carousel rests. */
  async descripcion(centrado?: Articulo): Promise<void> {
    const vigente = ficha.abrir();
    poner({ centrado, fotos: [], marca: '' });
    await sleep(200);
    if (!centrado || !vigente()) return;
    const { codigo, marca } = centrado;
    leerMarca(marca).then((nombre) => vigente() && poner({ marca: nombre }));
    Promise.all([2, 3].map((posicion) => leerFoto(codigo, posicion, 100))).then(
      (fotos) => vigente() && poner({ fotos }),
    );
  },

  async search(): Promise<void> {
    const texto = await pedirTexto('Búsqueda de producto avanzada', {
      boton: 'Buscar',
      revisar: (escrito) => (escrito.trim() ? undefined : 'Ingrese nombre, descripción, código...'),
    });
    if (texto) await fn.busqueda_avanzada(buscado(texto));
  },

  /** Finds products by a text or a scanned code, in all categories. */
  async busqueda_avanzada(vBusq: string): Promise<void> {
    poner({ subgrupos: [], cod_group: '', cod_sub_gropu: '' });
    if ((await mostrar({ gru: '', vBusq }, '')) === 0)
      await avisoBreve('success', 'Producto no identificado');
  },

  async barras(): Promise<void> {
    const codigo = await leerConCamara('', { frontal: soloFrontal, conCambio: !soloFrontal });
    if (codigo && codigo !== 'SALIR') await fn.busqueda_avanzada(codigo);
  },

  /** Shows a picture of a product large, or the logo. */
  async image_zoom(codigo: string, posicion = 1, promocion = false): Promise<void> {
    const vigente = ampliacion.abrir();
    if (codigo === 'prod_logo') return poner({ ampliada: {} });
    const foto = await conEsperaHasta(ampliacion.relevo(), leerFoto(codigo, posicion, 250, avisarFallo));
    if (vigente()) poner({ ampliada: foto ? { foto, promocion } : undefined });
  },

  /** A shopper is there: the page is his for another half minute, and the last one's picture goes. */
  inactividad(): void {
    cerrarFoto();
    contar();
  },

  intervalo(): void {
    vars.time_acum++;
    if (vars.time_acum !== 30) return;
    // It would lie over the new page, with nobody before it.
    puente?.camara?.cerrar?.();
    location.reload();
  },

  async nuevo(): Promise<void> {
    await alerta('abrir Gestos');
    irA('1');
  },
};

function contar(): void {
  vars.time_acum = 0;
  clearInterval(vars.time);
  vars.time = setInterval(fn.intervalo, 1000);
}

function verAyuda(): void {
  const modal = verModal();
  escribir('uxa_search', 'Puedes decir');
  modal.querySelector('#uxa_content')?.replaceChildren(fragmento(ayuda));
}

/** Does what a shopper asked for aloud, in sight: what lay over it goes. */
function cumplir(orden: Orden): void {
  if (orden === 'ayuda') return verAyuda();
  uxa.cerrar_modal();
  if (typeof orden === 'number') {
    const codigo = vista.actual()?.estado.centrado?.codigo;
    if (codigo) fn.image_zoom(codigo, orden);
    return;
  }
  cerrarFoto();
  if (orden === 'barras') fn.barras();
  else if (orden === 'siguiente') vars.instances?.next();
  else if (orden === 'anterior') vars.instances?.prev();
}

/** Each word more comes as a phrase of its own, and may ask for something else than those before it. */
function ordenar(frase: string): void {
  clearTimeout(vars.dicho);
  vars.dicho = setTimeout(() => entender(frase), esIOS ? 0 : 700);
}

function entender(frase: string): void {
  escribir('asit_uxa', '');
  const orden = ordenDe(frase);
  if (orden) cumplir(orden);
  else if (esIOS) text_voz('Lo siento, no te entendí');
  // What is still heard of the phrase must not order anything again.
  if (orden && !esIOS) uxa.stop_uxa();
}

/** Whoever looks at a picture or speaks of it wants it to stay. */
const deLaFoto = '#myModal, #uxa_modal, .asistente';

/** The shop's tablet, where customers look for products by touch and by voice. */
export const modmenuButtons = { vars, fn };
