import { html } from 'lit-html';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, alertasLeidas, dejarCambios, dialogo } from '../shell/dialogs/dialogos.ts';
import type { Fin } from '../shell/escritura.reglas.ts';
import { conAviso } from '../shell/escritura.ts';
import { acabaPronto } from '../shell/espera.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import {
  elecciones,
  type OrdenAbierta,
  preguntaDejado,
  textosDocumento,
  textosMemos,
  vistaOrden,
} from './detalle.vistas.ts';
import {
  type Cambios,
  cambiarOrden,
  type Escrita,
  leerComponentes,
  leerListas,
  leerOrden,
  leerProducto,
  type Orden,
} from './ordenes.datos.ts';

type Detalle = Abierta<OrdenAbierta>;

const vista = crearVista<OrdenAbierta>('ordenes_detalles', (una) =>
  vistaOrden(una.estado, {
    volver: () => salir(una),
    reintentar() {
      const { orden } = una.estado;
      if (orden) leerPartes(una, orden);
      else cargar(una);
    },
    elegir: (pestana) => una.poner({ pestana, editando: false }),
    editar: () => edit(una),
    grabar: () => (una.estado.pestana ? grabar_memo(una) : refrescar(una)),
    escribir: (campo, valor) => una.poner({ escrito: { ...una.estado.escrito, [campo]: valor } }),
    cambiar: (campo, valor) => cambiar(una, campo, valor),
  }),
);

/** The writes of each order that are on their way or wait for their turn. */
const colas = new Map<number, Promise<unknown>>();

/** The last opening of each order: its user may have left it and come back while something was on its way. */
const ultimas = new Map<number, Detalle>();

/** Writes leave one after the other, as the user made them, so that the last one counts. */
function enCola<T>({ estado: { id } }: Detalle, escribir: () => Promise<T>): Promise<T> {
  const turno = Promise.resolve(colas.get(id)).then(escribir);
  const fin: Promise<unknown> = turno
    .catch(() => {})
    .then(() => {
      if (colas.get(id) === fin) colas.delete(id);
    });
  colas.set(id, fin);
  return turno;
}

/**
 * Waits for choices that are on their way. A user who has waited for long may go on without them; false when he does.
 * `aviso` says what becomes of what he leaves.
 */
async function terminan(elegidas: Promise<unknown>, aviso: string): Promise<boolean> {
  const fin = new AbortController();
  elegidas.then(() => fin.abort());
  while (!(await conAviso(() => acabaPronto(elegidas)))) {
    const pregunta = html`<p>El servidor no contesta, y falta guardar lo que elegiste. ${aviso}</p>
      <div class="botones"><button value="dejar">Dejar para después</button><button value="" autofocus>Esperar</button></div>`;
    const respuesta = await dialogo(pregunta, 'alerta', { mensaje: true, firme: true, hasta: fin.signal });
    if (respuesta === 'dejar') return false;
  }
  return true;
}

/** Waits for all choices before the page is left, which takes them along otherwise. */
export async function puedeDejarse(): Promise<true> {
  const todas = async () => {
    while (colas.size) await Promise.all(colas.values());
  };
  // One may have been refused.
  if (await terminan(todas(), 'Si lo dejas para después, se te preguntará al abrir la orden.'))
    await alertasLeidas();
  return true;
}

const solo = (cambios: Cambios, vale: (campo: Escrita, valor: string) => boolean): Cambios =>
  Object.fromEntries(Object.entries(cambios).filter(([campo, valor]) => vale(campo as Escrita, valor)));

const esEleccion = (campo: Escrita): boolean => elecciones.includes(campo);

/** Leaves the order. Its user is asked first where that takes something that he wrote. */
async function salir({ estado: { orden, escrito } }: Detalle): Promise<void> {
  const sinGuardar = solo(escrito, (campo, valor) => !esEleccion(campo) && valor !== orden?.[campo]);
  if (!Object.keys(sinGuardar).length || (await dejarCambios())) vista.cerrar();
}

const recuperar = conBorrador<Cambios>('orden');

/** Shows an open order, over the view in sight. With `edicion` it can be changed. */
export function renderitem(id: number, edicion: boolean, codigo: string): void {
  const antes = ultimas.get(id)?.estado;
  const una = vista.abrir({
    id,
    codigo,
    edicion,
    pestana: 0,
    editando: false,
    leido: false,
    escrito: solo(antes?.escrito ?? {}, esEleccion),
    dejado: antes?.dejado ?? {},
  });
  ultimas.set(id, una);
  const recuperado =
    edicion &&
    recuperar({
      registro: referenciaDe(String(id)),
      titulo: `Orden ${id}`,
      leer() {
        const { escrito, dejado } = una.estado;
        // Choices go on without their user, what he wrote doesn't.
        const suyo = una === vista.actual() ? escrito : solo(escrito, esEleccion);
        const entradas = { ...dejado, ...suyo };
        return Object.keys(entradas).length ? entradas : undefined;
      },
      poner(entradas) {
        // Of what this page has begun itself it knows more.
        if (antes) return;
        una.poner({
          escrito: solo(entradas, (campo) => !esEleccion(campo)),
          dejado: solo(entradas, esEleccion),
        });
      },
    });
  cargar(una, recuperado);
}

async function cargar(una: Detalle, recuperado?: unknown): Promise<void> {
  una.poner({ leido: false });
  const listas = cargarListas(una);
  await una.esperar(leer(una));
  una.poner({ leido: true });
  const { orden } = una.estado;
  if (!orden) return;
  leerPartes(una, orden);
  await Promise.all([recuperado, listas]);
  preguntar(una);
}

/** Asks about choices that an earlier page left and the order doesn't have. None of them leaves before. */
async function preguntar(una: Detalle): Promise<void> {
  const { orden } = una.estado;
  if (!orden || !una.visible()) return;
  const dejado = solo(una.estado.dejado, (campo, valor) => valor !== orden[campo]);
  una.poner({ dejado });
  if (!Object.keys(dejado).length) return;
  const respuesta = await dialogo(preguntaDejado(una.estado, orden), 'alerta', {
    mensaje: true,
    firme: true,
  });
  // Without an answer he is asked the next time.
  if (!respuesta) return;
  una.poner({ dejado: {} });
  if (respuesta === 'guardar')
    for (const [campo, valor] of Object.entries(dejado)) cambiar(una, campo as Escrita, valor);
}

async function cargarListas(una: Detalle): Promise<void> {
  const listas = await leerListas();
  if (listas) una.poner({ listas });
}

/** What the order makes, and out of what. */
function leerPartes(una: Detalle, orden: Orden): void {
  una.poner({ componentes: undefined });
  leerProducto(orden).then((productos) => productos && una.poner({ producto: productos[0] }));
  leerComponentes(orden).then((componentes) => una.poner({ componentes: componentes ?? null }));
}

/** An order comes once for each line of its requisition; the list has them all. */
const suya = ({ estado: { codigo } }: Detalle, leidas: Orden[] = []): Orden | undefined =>
  leidas.find((una) => una.codigo === codigo) ?? leidas[0];

/** Reads the order. A write that begins or ends meanwhile reads it again by itself. */
async function leer(una: Detalle): Promise<void> {
  const { id } = una.estado;
  const ultima = colas.get(id);
  const leidas = await leerOrden(id);
  if (!leidas || (una.estado.orden && colas.get(id) !== ultima)) return;
  una.poner({ orden: suya(una, leidas) ?? null });
}

/** Lets the user write on the page in sight, beside what a colleague may have stored since. */
function edit(una: Detalle): void {
  una.poner({ editando: true });
  cargarListas(una);
  leer(una);
}

const abierta = (una: Detalle): Detalle => ultimas.get(una.estado.id) ?? una;

/** Stores changes, reads the order again and says what went wrong. */
async function guardar(una: Detalle, cambios: Cambios): Promise<Fin> {
  const { id } = una.estado;
  const escrito = await cambiarOrden(id, cambios);
  // Its user may be waiting, and what he changed is known without it.
  const leidas = await leerOrden(id, { callada: true, limite: 15_000 });
  const fin: Fin = leidas?.length === 0 ? { fin: 'rechazado', motivo: yaCerrada } : escrito;
  const actual = abierta(una);
  // The user may look at another order by now, and would take it for that one.
  if (fin.fin !== 'guardado' && fin.motivo)
    alerta(actual.visible() ? fin.motivo : `Orden ${id}: ${fin.motivo}`);
  const { orden } = actual.estado;
  const nueva = suya(actual, leidas) ?? (orden && fin.fin === 'guardado' ? { ...orden, ...cambios } : orden);
  if (nueva) actual.poner({ orden: nueva });
  return fin;
}

const yaCerrada = 'Esta orden ya no está abierta. No se guardó nada.';

/** What was written, but for what is no other by now. */
const sin = (escrito: Cambios, cambios: Cambios): Cambios =>
  solo(escrito, (campo, valor) => valor !== cambios[campo]);

/**
 * Stores a choice. When the server doesn't take it, the field goes back to what is stored. One that met the end of the
 * session waits for the next one.
 */
async function cambiar(una: Detalle, campo: Escrita, valor: string): Promise<void> {
  const cambio = { [campo]: valor };
  const { escrito, dejado } = una.estado;
  una.poner({ escrito: { ...escrito, ...cambio }, dejado: solo(dejado, (otro) => otro !== campo) });
  const fin = await enCola(una, () => guardar(una, cambio));
  const actual = abierta(una);
  actual.poner({
    escrito: sin(actual.estado.escrito, cambio),
    ...(fin.fin !== 'guardado' && !fin.motivo && { dejado: { ...actual.estado.dejado, ...cambio } }),
  });
}

/** Stores the texts that were written in. They stay in their fields until the server has them. */
async function grabar(una: Detalle, campos: Escrita[]): Promise<void> {
  const { orden, escrito } = una.estado;
  if (!orden) return;
  // One that is as it was counts too: what stood there before may still be on its way.
  const cambios = solo(escrito, (campo) => campos.includes(campo));
  const anteriores = Promise.resolve(colas.get(una.estado.id));
  const escribir = async () =>
    (await terminan(anteriores, 'Lo que escribiste sigue aquí.')) &&
    (!Object.keys(cambios).length ||
      (await conAviso(() => enCola(una, () => guardar(una, cambios)))).fin === 'guardado');
  if (await una.guardar(escribir)) una.poner({ escrito: sin(una.estado.escrito, cambios), editando: false });
}

const refrescar = (una: Detalle) => grabar(una, textosDocumento);
const grabar_memo = (una: Detalle) => grabar(una, textosMemos);
