import { alerta, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { conEspera } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { enLinea } from '../shell/listas.ts';
import { cuentasSinLeer } from '../shell/menu/mensajes.ts';
import { modmenu } from '../shell/menu/modmenu.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cht_leer, esPropio, guardados, guardar, propias } from './mensajes.datos.ts';
import { estaDetenido, type Globo, type Saliente, unir } from './mensajes.reglas.ts';
import { type Conversacion, vistaConversacion } from './mensajes.vistas.ts';
import { type Envio, enCamino, enviar, quitar, repetir, salientesPara, yaMostrados } from './salientes.ts';

/** What the server has, and below it what it doesn't show yet. */
const globosDe = ({ mensajes = [], salientes }: Conversacion): Globo[] => [
  ...mensajes.map((uno) => ({ propio: esPropio(uno), texto: uno.texto, momento: uno.momento })),
  ...salientes.map((saliente) => ({
    propio: true,
    texto: saliente.texto,
    momento: saliente.momento,
    saliente,
  })),
];

let alVolver = (): void => {};

/** The conversation with one user. */
export const conversacion = crearVista<Conversacion>('mensajes_chat', (una) =>
  vistaConversacion(una.estado, globosDe(una.estado), {
    atras,
    enviar(envio) {
      envio.preventDefault();
      enviar_mensaje(una);
    },
    teclear(tecla) {
      // Phones leave the last word open until it's sent, so it counts also while it's being composed.
      if (tecla.key !== 'Enter') return;
      tecla.preventDefault();
      enviar_mensaje(una);
    },
    crecer,
    desplazar() {
      const lejos = desdeElFinal() > 200;
      if (lejos !== una.estado.lejos) una.poner({ lejos });
    },
    final,
    reintentar: () => reintentar(una),
    resolver: (saliente) => resolver(una, saliente),
    mandar: ({ clave }) => reenviar(una, clave),
    eliminar: ({ clave }) => quitar(clave),
  }),
);

const hilo = () => porId('mensajes_hilo') as HTMLElement;
const campo = () => porId<HTMLTextAreaElement>('mensajes_texto') as HTMLTextAreaElement;

// The messages hang from the lower edge: there the browser counts from 0, and what is above is negative.
const desdeElFinal = () => -hilo().scrollTop;
const final = () => hilo().scrollTo(0, 0);

/** Gives the field as many lines as its text has, up to four. */
function crecer(): void {
  const caja = campo();
  caja.rows = 1;
  const { lineHeight, paddingTop, paddingBottom } = getComputedStyle(caja);
  const alto = caja.scrollHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom);
  caja.rows = Math.min(4, Math.max(1, Math.round(alto / Number.parseFloat(lineHeight))));
}

function vaciarCampo(): void {
  campo().value = '';
  crecer();
}

/**
 * How many of a user's messages weren't read yet when his conversation was opened, until they have come: the server may
 * count them as read before.
 */
const porTraer = (codigo: number): number => cuentasSinLeer('msj_por_traer').get(codigo) ?? 0;

function anotarPorTraer(codigo: number, cuantos: number): void {
  if (cuantos === porTraer(codigo)) return;
  const cuentas = [...cuentasSinLeer('msj_por_traer').set(codigo, cuantos)];
  sesion.escribir('msj_por_traer', JSON.stringify(cuentas.map(([User, Cant]) => ({ User, Cant }))));
}

/** Opens the conversation with a user: what the device keeps of it at once, and then what is new. */
export async function conversar(
  usuario: Conversacion['usuario'],
  volver: () => void,
): Promise<Abierta<Conversacion>> {
  alVolver = volver;
  const { codigo } = usuario;
  anotarPorTraer(codigo, (cuentasSinLeer().get(codigo) ?? 0) + porTraer(codigo));
  const salientes = salientesPara(codigo);
  const una = conversacion.abrir({ usuario, salientes, fallo: false, lejos: false });
  vaciarCampo();
  modmenu.fn.mensajes();
  // A text that is written before any message is there waits for it: an older one may say the same.
  const primera = leerPrimera(una);
  una.poner({ primera });
  await primera;
  return una;
}

async function leerPrimera(una: Abierta<Conversacion>): Promise<void> {
  const antes = await guardados(una.estado.usuario.codigo);
  if (antes.length) una.poner({ mensajes: unir(antes, una.estado.mensajes ?? []) });
  await leer_mensajes(una, false);
}

function atras(): void {
  conversacion.cerrar();
  alVolver();
}

/**
 * Brings what is new in a conversation. What comes is added to what is there, so readings may overlap. `callada`: the
 * user didn't ask for it, and only the conversation tells him of a failure.
 */
export async function leer_mensajes(una: Abierta<Conversacion>, callada = true): Promise<void> {
  const { codigo } = una.estado.usuario;
  const tomados = salientesPara(codigo).filter(({ estado }) => estado === 'enviado');
  const sinLeer = porTraer(codigo);
  // Without a message to go on from, the server gives the last 20 and counts all as read.
  const desde = una.estado.mensajes?.at(-1)?.ref ?? (sinLeer > 20 ? 'todos' : undefined);
  const llegados = await cht_leer(codigo, desde, callada);
  if (!llegados) return una.poner({ fallo: true });
  const leidos = desde === 'todos' ? llegados.slice(-Math.max(100, sinLeer)) : llegados;
  const mensajes = unir(una.estado.mensajes ?? [], leidos);
  una.poner({ fallo: false, mensajes });
  yaMostrados(
    codigo,
    mensajes.filter(esPropio),
    tomados.map(({ clave }) => clave),
  );
  await guardar(leidos);
  anotarPorTraer(codigo, 0);
  // Whoever has left meanwhile sees the counts and the conversations that were true before.
  if (!una.visible()) alVolver();
}

/** Asks again for what didn't come, and then sends what didn't leave. */
async function reintentar(una: Abierta<Conversacion>): Promise<void> {
  await leer_mensajes(una, false);
  if (una.estado.fallo) return;
  for (const { clave, estado } of salientesPara(una.estado.usuario.codigo))
    if (estado === 'fallido') reenviar(una, clave);
}

/** Reads the conversation until a text stands there, or can't arrive by itself any more. */
async function buscar(una: Abierta<Conversacion>, clave: number, callada: boolean): Promise<void> {
  await leer_mensajes(una, callada);
  while (enCamino(clave) && una === conversacion.actual() && !una.estado.fallo) {
    await sleep(3000);
    await leer_mensajes(una, callada);
  }
}

function enviar_mensaje(una: Abierta<Conversacion>): void {
  const texto = campo().value.trim();
  if (!texto) return;
  vaciarCampo();
  final();
  seguir(
    una,
    enviar(una.estado.usuario.codigo, texto, () => anteriores(una)),
  );
}

/** The user's messages that the conversation has, once anybody can know them. */
async function anteriores({ estado }: Abierta<Conversacion>): Promise<string[]> {
  if (!estado.mensajes) await estado.primera;
  return propias(estado.mensajes ?? []);
}

async function seguir(una: Abierta<Conversacion>, { clave, fin }: Envio): Promise<void> {
  const { codigo, nombre, apellido } = una.estado.usuario;
  const estado = await fin;
  // The conversation may be open anew by now.
  const abierta = conversacion.actual();
  if (abierta?.estado.usuario.codigo === codigo) await buscar(abierta, clave, true);
  else if (estaDetenido({ estado }))
    alerta(`No se pudo confirmar tu mensaje a ${enLinea(nombre, apellido)}. Sigue en su conversación.`);
}

const reenviar = (una: Abierta<Conversacion>, clave: number): Promise<void> =>
  seguir(
    una,
    repetir(clave, () => anteriores(una)),
  );

/** Sends a text again that a reading of its conversation didn't find. */
async function insistir(una: Abierta<Conversacion>, clave: number): Promise<void> {
  // It may be on its way again by now, also by its user's own word.
  const sigue = salientesPara(una.estado.usuario.codigo).some(
    (uno) => uno.clave === clave && estaDetenido(uno),
  );
  if (sigue && !una.estado.fallo && !enCamino(clave)) await reenviar(una, clave);
}

/** Lets the user decide about a text that didn't arrive. */
async function resolver(una: Abierta<Conversacion>, { clave, texto }: Saliente): Promise<void> {
  const elegida = await hojaAcciones(texto, ['Enviar de nuevo', 'Borrar']);
  if (elegida === 1) quitar(clave);
  if (elegida !== 0) return;
  // It may be among the server's messages by now, or soon, and would stand there twice.
  await conEspera(() => buscar(una, clave, false), 'Comprobando si tu mensaje ya llegó.');
  await insistir(una, clave);
}

/** Sends texts that may have arrived, each once it's sure that it hasn't. */
export async function asegurar(una: Abierta<Conversacion>, textos: Saliente[]): Promise<void> {
  for (const { clave } of textos) {
    if (una !== conversacion.actual()) return;
    await buscar(una, clave, true);
    await insistir(una, clave);
  }
}
