import { alerta } from '../shell/dialogs/dialogos.ts';
import { conBorrador } from '../shell/record/borrador.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { type OrdenAbierta, textosDe, vistaOrden } from './detalle.vistas.ts';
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
    reintentar: () => abrirOrden(una.estado.id, una.estado.edicion),
    elegir: (pestana) => una.poner({ pestana, editando: false }),
    editar: () => editar(una),
    grabar: () => grabar(una),
    escribir: (campo, valor) => una.poner({ escrito: { ...una.estado.escrito, [campo]: valor } }),
    cambiar: (campo, valor) => cambiar(una, campo, valor),
  }),
);

let cola: Promise<unknown> = Promise.resolve();

/** Writes leave one after the other, as the user made them. What is read after one shows what it did. */
function enCola<T>(trabajo: () => Promise<T>): Promise<T> {
  const turno = cola.then(trabajo);
  cola = turno.catch(() => {});
  return turno;
}

const recuperar = conBorrador<Cambios>('orden');

/** What was typed; choices are stored by themselves. */
const tecleado = ({ escrito }: OrdenAbierta): Cambios =>
  Object.fromEntries(
    [...textosDe(0), ...textosDe(2)].flatMap((campo) =>
      escrito[campo] === undefined ? [] : [[campo, escrito[campo]]],
    ),
  );

/** Shows an open order, over the view in sight. With `edicion` it can be changed. */
export async function abrirOrden(id: number, edicion: boolean): Promise<void> {
  const una = vista.abrir({ id, edicion, pestana: 0, editando: false, leido: false, escrito: {} });
  if (edicion)
    recuperar({
      registro: String(id),
      leer() {
        const textos = tecleado(una.estado);
        return una === vista.actual() && Object.keys(textos).length ? textos : undefined;
      },
      poner: (escrito) => una.poner({ escrito }),
    });
  leerListas().then((listas) => una.poner({ listas }));
  const orden = await una.esperar(enCola(() => leer(una)));
  una.poner({ leido: true });
  if (!orden) return;
  leerProducto(orden).then((productos) => una.poner({ producto: productos?.[0] }));
  leerComponentes(orden).then((componentes) => una.poner({ componentes: componentes ?? null }));
}

async function leer(una: Detalle): Promise<Orden | null | undefined> {
  const leidas = await leerOrden(una.estado.id);
  if (!leidas) return undefined;
  const [orden = null] = leidas;
  una.poner({ orden });
  return orden;
}

/** Lets the user write on the page in sight, beside what a colleague may have stored since. */
function editar(una: Detalle): void {
  una.poner({ editando: true });
  enCola(() => leer(una));
}

/** Stores changes, reads the order again and says what went wrong. True when the order has them. */
async function guardar(una: Detalle, cambios: Cambios): Promise<boolean> {
  const { id } = una.estado;
  let rechazo = '';
  const aceptado = await cambiarOrden(id, cambios, (motivo) => {
    rechazo = motivo;
  });
  const leidas = await leerOrden(id, { callada: true });
  const cerrada = leidas?.length === 0;
  if (cerrada) alerta('Esta orden ya no está abierta. No se guardó nada.');
  else if (rechazo) alerta(rechazo);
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
  await enCola(() => guardar(una, cambio));
  soltar(una, cambio);
}

/** Stores the texts of the page in sight, all of them. They stay in their fields until the server has them. */
async function grabar(una: Detalle): Promise<void> {
  const { pestana, orden, escrito } = una.estado;
  if (!orden) return;
  const cambios = Object.fromEntries(
    textosDe(pestana).map((campo) => [campo, escrito[campo] ?? orden[campo]]),
  );
  if (!(await una.guardar(() => enCola(() => guardar(una, cambios))))) return;
  soltar(una, cambios);
  una.poner({ editando: false });
}
