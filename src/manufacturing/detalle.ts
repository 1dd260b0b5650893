import { conBorrador } from '../shell/borrador.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { conAviso } from '../shell/escritura.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { type OrdenAbierta, textosDocumento, textosMemos, vistaOrden } from './detalle.vistas.ts';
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
    volver: () => vista.cerrar(),
    reintentar() {
      const { id, edicion, orden } = una.estado;
      if (orden) leerPartes(una, orden);
      else renderitem(id, edicion);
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

/** Waits for the choices that are on their way: the page takes them along otherwise. */
export const todoGuardado = (): Promise<boolean> =>
  conAviso(async () => {
    while (colas.size) await Promise.all(colas.values());
    return true;
  });

/** Stored as soon as they are chosen. */
const elegidos = ['tipo', 'prioridad', 'estatus'] as const;

const recuperar = conBorrador<Cambios>('orden');

/** Shows an open order, over the view in sight. With `edicion` it can be changed. */
export async function renderitem(id: number, edicion: boolean): Promise<void> {
  const una = vista.abrir({ id, edicion, pestana: 0, editando: false, leido: false, escrito: {} });
  if (edicion)
    recuperar({
      registro: referenciaDe(String(id)),
      titulo: `Orden ${id}`,
      leer() {
        const { escrito } = una.estado;
        const pendiente = una === vista.actual() || colas.has(id);
        return pendiente && Object.keys(escrito).length ? escrito : undefined;
      },
      poner(escrito) {
        una.poner({ escrito });
        // Choices that were on their way go on.
        for (const campo of elegidos) if (escrito[campo] !== undefined) cambiar(una, campo, escrito[campo]);
      },
    });
  cargarListas(una);
  const orden = await una.esperar(leer(una));
  una.poner({ leido: true });
  if (orden) leerPartes(una, orden);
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

/** Reads the order as its last write has left it. A write that begins meanwhile reads it again by itself. */
async function leer(una: Detalle): Promise<Orden | null | undefined> {
  const { id } = una.estado;
  await colas.get(id);
  const ultima = colas.get(id);
  const leidas = await leerOrden(id);
  if (!leidas || (una.estado.orden && colas.get(id) !== ultima)) return undefined;
  const [orden = null] = leidas;
  una.poner({ orden });
  return orden;
}

/** Lets the user write on the page in sight, beside what a colleague may have stored since. */
function edit(una: Detalle): void {
  una.poner({ editando: true });
  cargarListas(una);
  leer(una);
}

/** Stores changes, reads the order again and says what went wrong. True when the order has them. */
async function guardar(una: Detalle, cambios: Cambios): Promise<boolean> {
  const { id } = una.estado;
  const fin = await cambiarOrden(id, cambios);
  const aceptado = fin.fin === 'guardado';
  const leidas = await leerOrden(id, { callada: true });
  const cerrada = leidas?.length === 0;
  // The user may look at another order by now, and would take it for that one.
  const lejos = !una.visible();
  const decir = (motivo: string) => alerta(lejos ? `Orden ${id}: ${motivo}` : motivo);
  if (cerrada) decir('Esta orden ya no está abierta. No se guardó nada.');
  else if (!aceptado && fin.motivo) decir(fin.motivo);
  const hecho = aceptado && !cerrada;
  const { orden } = una.estado;
  if (orden) una.poner({ orden: leidas?.[0] ?? (hecho ? { ...orden, ...cambios } : orden) });
  return hecho;
}

/** Forgets what was written, unless it is something else by now. */
function soltar(una: Detalle, cambios: Cambios): void {
  const quedan = Object.entries(una.estado.escrito).filter(
    ([campo, valor]) => valor !== cambios[campo as Escrita],
  );
  una.poner({ escrito: Object.fromEntries(quedan) });
}

/** Stores a choice. When the server doesn't take it, the field goes back to what is stored. */
async function cambiar(una: Detalle, campo: Escrita, valor: string): Promise<void> {
  const cambio = { [campo]: valor };
  una.poner({ escrito: { ...una.estado.escrito, ...cambio } });
  await enCola(una, () => guardar(una, cambio));
  soltar(una, cambio);
}

/** Stores texts, changed or not. They stay in their fields until the server has them. */
async function grabar(una: Detalle, campos: Escrita[]): Promise<void> {
  const { orden, escrito } = una.estado;
  if (!orden) return;
  const cambios = Object.fromEntries(campos.map((campo) => [campo, escrito[campo] ?? orden[campo]]));
  if (!(await una.guardar(() => conAviso(() => enCola(una, () => guardar(una, cambios)))))) return;
  soltar(una, cambios);
  una.poner({ editando: false });
}

const refrescar = (una: Detalle) => grabar(una, textosDocumento);
const grabar_memo = (una: Detalle) => grabar(una, textosMemos);
