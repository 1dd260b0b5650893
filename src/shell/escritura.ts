import { cajon } from '../platform/cajon.ts';
import { type Desenlace, hayPaso, type Opciones, type Peticion as PeticionRed } from '../platform/red.ts';
import { borradoresAlDia } from './borrador.ts';
import { sesionPerdida } from './caducidad.ts';
import { alerta, confirmar, hojaAcciones } from './dialogs/dialogos.ts';
import { sleep } from './dialogs/modmensajes.ts';
import {
  enMarcha,
  type Fin,
  huella,
  juzgar,
  type Lector,
  puedeLlegarHasta,
  sinConexion,
  sinPalabras,
} from './escritura.reglas.ts';
import { conEspera, esperaVisible } from './espera.ts';
import { direccionServidor } from './servidores.ts';
import { sesion } from './sesion.ts';
import { pedirConSesion } from './solicitud.ts';

interface Peticion {
  lugar: string;
  cuerpo?: Opciones['cuerpo'];
  /** What its answer says. */
  leer: Lector;
  /** A second one would make a second record. Others may be repeated, and the last one counts. */
  unaVez?: boolean;
  /** Milliseconds that the server may think before it says a word; without them a minute. */
  limite?: number;
  /** Goes with the request until its end, and may stop it. */
  acompanar?(peticion: PeticionRed): Promise<Desenlace>;
}

/** Something that a server is to store, and how to find out whether it has. */
export interface Escritura<M = unknown> extends Peticion {
  /** Names the record that it changes. Writes of one record never overlap. */
  registro: string;
  /** What it writes there, to know the same one again. */
  contenido: string;
  /**
   * What tells this write from whatever else the server has: the number that it gives the record, its moment, how many
   * were alike before. Noted before it leaves; without any, nobody can look for it.
   */
  marcar?(): M | Promise<M | undefined>;
  /** It takes the record away, so neither it nor the other writes there can be found as the others are. */
  quita?: boolean;
  /** Whether the server has the write of that mark; nothing when it doesn't say. Its user isn't told. */
  esta?(marca: M): Promise<boolean | undefined>;
  /** The record has this name for itself alone: writes this one over an earlier attempt that did arrive. */
  corregir?(): Escritura;
  /** When its form was begun. What another form sent is another record, whatever it says. */
  formulario?: number | undefined;
  /** What its user calls it; "el cambio" when it's left out. */
  nombre?: string;
}

/** What is known of a write that left, until its fate is. */
interface Salida extends Pick<Escritura, 'quita' | 'formulario'> {
  huella: string;
  marca: unknown;
  /** Until then the server may still be at it. */
  hasta: number;
  /** The server has it. Kept as long as the record's form may save once more: that must not add another one. */
  hecha?: boolean;
  /** The server has the record, and this one changes it. */
  corrige?: boolean;
}

const salidas = cajon('escrituras');

/** Notes that the device has no room for hold as long as the page. */
const sinLugar = new Map<string, Salida>();

const notas = {
  async leer(clave: string): Promise<Salida | undefined> {
    const enDisco = () => salidas<Salida | undefined>('readonly', (lugar) => lugar.get(clave));
    const salida = sinLugar.get(clave) ?? (await enDisco().catch(() => undefined));
    // Nobody waits until a clock that was set back has caught up.
    return salida && { ...salida, hasta: Math.min(salida.hasta, Date.now() + 2 * enMarcha) };
  },
  async poner(clave: string, salida: Salida): Promise<void> {
    sinLugar.delete(clave);
    await salidas('readwrite', (lugar) => lugar.put(salida, clave)).catch((error) => {
      console.warn('salida:', error);
      sinLugar.set(clave, salida);
    });
  },
  async quitar(clave: string): Promise<void> {
    sinLugar.delete(clave);
    await salidas('readwrite', (lugar): IDBRequest => lugar.delete(clave)).catch(() => {});
  },
  /** Nobody asks for old ones any more. */
  async limpiar(): Promise<void> {
    for (const clave of await salidas<IDBValidKey[]>('readonly', (lugar) => lugar.getAllKeys())) {
      const salida = await notas.leer(String(clave));
      if (salida && salida.hasta < Date.now() - 30 * 86_400_000) await notas.quitar(String(clave));
    }
  },
};

let limpiadas = false;

/** Sends a request that changes something, once, and says what became of it. */
export async function enviarCambio({
  lugar,
  cuerpo,
  leer,
  unaVez = false,
  limite,
  acompanar = ({ desenlace }) => desenlace,
}: Peticion): Promise<Fin & { solicitud: Desenlace }> {
  if (!(await hayPaso(lugar))) {
    const solicitud: Desenlace = { fin: 'sin conexión', estado: 0, texto: '' };
    return { fin: 'rechazado', motivo: sinConexion, sinVer: true, solicitud };
  }
  const escribe = unaVez ? 'una vez' : 'repetible';
  const solicitud = await acompanar(pedirConSesion(lugar, { cuerpo, escribe, limite }));
  return { ...juzgar(solicitud, leer), solicitud };
}

/** Looks until the server has the write, or can't be at it any more. Nothing when it couldn't be asked. */
async function averiguar<M>(
  { esta }: Pick<Escritura<M>, 'esta'>,
  { marca }: Salida,
  hasta: number,
): Promise<boolean | undefined> {
  for (let mudas = 0; ; await sleep(2000)) {
    const llego = await esta?.(marca as M);
    if (llego || (llego === false && Date.now() >= hasta)) return llego;
    if (llego === undefined && mudas++) return undefined;
  }
}

const sinSaber = (nombre: string) => `No se pudo comprobar si el servidor guardó ${nombre}.
Vuelve a intentarlo cuando haya conexión: antes se comprobará si ya está.`;
const noGuardo = (nombre: string) => `El servidor no guardó ${nombre}. Inténtalo de nuevo en un momento.`;
const aunNo = (nombre: string) => `No llegó respuesta del servidor, y hasta ahora no tiene ${nombre}.
Puedes guardarlo otra vez: antes se comprobará si ya está.`;
const deAntes = `El servidor sí guardó lo que enviaste antes, como estaba entonces. Lo que cambiaste después no está.
Si lo guardas ahora, será otro registro.`;

const yaHayUno = 'El servidor ya tiene uno igual, que enviaste antes. ¿Quieres guardar otro?';

const sinBuscar = (nombre: string) =>
  `No llegó respuesta del servidor y puede que ya tenga ${nombre}. Búscalo en el KIV3 antes de repetirlo.`;
const enDuda =
  'La última vez no llegó respuesta, y puede que el servidor ya lo tenga. Búscalo en el KIV3 antes de enviarlo otra vez.';

/** A second time changes nothing more, so nobody has to look for it. */
const otraVez = (nombre: string) =>
  `No llegó respuesta del servidor. Guarda otra vez para que tenga ${nombre}.`;

const turnos = new Map<string, Promise<unknown>>();

/** Those of one record go one after the other, however often and from wherever they are asked for. */
export function enTurno<T>(clave: string, hacer: () => Promise<T>): Promise<T> {
  const turno = Promise.resolve(turnos.get(clave)).then(hacer);
  turnos.set(
    clave,
    turno.catch(() => {}),
  );
  return turno;
}

/**
 * Has a server store something, and finds out by itself what became of it. What left without a clear answer is looked up,
 * at once and again before the record is written the next time, also after the app was ended meanwhile.
 */
export function intentar<M>(una: Escritura<M>): Promise<Fin> {
  const clave = huella(`${direccionServidor()} ${sesion.leer('id_kiv')} ${una.registro}`);
  return enTurno(clave, async () => {
    const previa = sabidas.delete(clave) ? undefined : await notas.leer(clave);
    const resuelta = previa && (await resolver(una, previa));
    if (!resuelta) return salir(una, clave);
    if ('lugar' in resuelta) return salir(resuelta, clave, una);
    if (resuelta.fin !== 'dudoso') await anotarFin(una, clave, resuelta.fin === 'guardado');
    return resuelta;
  });
}

/** What the server has, as this page knows. On disk it is still noted as under way, each time by a name of its own. */
const sabidas = new Map<string, symbol>();

/**
 * Drops the note of a write that is done, once its form on disk knows that too. An app that ended in between would find
 * the form as it was, and write the same again.
 */
async function olvidar(clave: string): Promise<void> {
  const esta = Symbol(clave);
  sabidas.set(clave, esta);
  do await sleep(20);
  while (esperaVisible());
  await borradoresAlDia();
  await enTurno(clave, async () => {
    if (sabidas.get(clave) !== esta) return;
    sabidas.delete(clave);
    await notas.quitar(clave);
  });
}

/** Notes what became of a write. `existe`: the server has the record, though maybe not what was last written there. */
async function anotarFin(una: Escritura, clave: string, hecha: boolean, existe = hecha): Promise<void> {
  if (existe && una.corregir)
    await notas.poner(clave, {
      huella: hecha ? huella(una.contenido) : '',
      marca: '',
      hasta: Date.now(),
      hecha: true,
    });
  else if (hecha) olvidar(clave);
  else await notas.quitar(clave);
}

/** Sends a write, or in place of `nueva` the one that corrects the record that it made before. */
async function salir(una: Escritura, clave: string, nueva = una): Promise<Fin> {
  const { nombre = 'el cambio', quita, formulario } = una;
  const corrige = una !== nueva;
  const marca = await una.marcar?.();
  const salida = {
    huella: huella(una.contenido),
    marca,
    hasta: Date.now() + enMarcha,
    corrige,
    quita,
    formulario,
  };
  await Promise.all([notas.poner(clave, salida), borradoresAlDia()]);
  if (!limpiadas) notas.limpiar().catch(() => {});
  limpiadas = true;
  const acabar = (hecha: boolean) => anotarFin(nueva, clave, hecha, hecha || corrige);
  const { solicitud, ...fin } = await enviarCambio(una);
  if (sesionPerdida(solicitud.texto)) {
    await acabar(false);
    return { fin: 'rechazado', motivo: '' };
  }
  if (fin.fin !== 'dudoso') {
    await acabar(fin.fin === 'guardado');
    if (fin.fin === 'guardado' || !una.nombre) return fin;
    const dicho = fin.motivo === sinPalabras ? '' : `\n${fin.motivo}`;
    return { ...fin, motivo: noGuardo(nombre) + dicho };
  }
  if (fin.respondio && una.esta && marca !== undefined) {
    const llego = await una.esta(marca);
    if (llego !== undefined) await acabar(llego);
    if (llego) return { fin: 'guardado', texto: '' };
    if (llego === false)
      return { fin: 'rechazado', motivo: fin.motivo || noGuardo(nombre), sinVer: !fin.motivo };
  }
  await notas.poner(clave, { ...salida, hasta: puedeLlegarHasta(salida.hasta, solicitud) });
  if (!una.esta || salida.marca === undefined)
    return { fin: 'dudoso', motivo: una.unaVez ? sinBuscar(nombre) : otraVez(nombre) };
  const llego = await averiguar(una, salida, Date.now() + 4000);
  if (!llego) return { fin: 'dudoso', motivo: (llego === undefined ? sinSaber : aunNo)(nombre) };
  await acabar(true);
  return { fin: 'guardado', texto: '' };
}

/** Waits until the server can't be at it any more. */
const termine = ({ hasta }: Salida) => sleep(Math.max(0, hasta - Date.now()));

/** What became of an earlier attempt, or what goes out in place of this one; nothing when this one can leave. */
async function resolver(una: Escritura, previa: Salida): Promise<Fin | Escritura | undefined> {
  const igual = previa.huella === huella(una.contenido);
  if (previa.hecha) return igual ? { fin: 'guardado', texto: '' } : una.corregir?.();
  const correccion = previa.corrige && una.corregir?.();
  if (correccion) return (await resolver(correccion, previa)) ?? correccion;
  const otro = una.unaVez && una.formulario !== previa.formulario;
  if (una.quita !== previa.quita || (otro && !igual)) return void (await termine(previa));
  if (!una.esta || previa.marca === undefined) {
    // The same again changes nothing more; another one must come after it.
    if (!una.unaVez) return void (igual || (await termine(previa)));
    const elegida = await hojaAcciones(enDuda, ['Enviar otra vez', 'Ya está en el KIV3']);
    if (elegida === undefined) return { fin: 'dudoso', motivo: '' };
    if (elegida === 0) return undefined;
    return igual ? { fin: 'guardado', texto: '' } : { fin: 'rechazado', motivo: deAntes };
  }
  const llego = await averiguar(una, previa, igual && !una.unaVez ? 0 : previa.hasta);
  if (llego === undefined) return { fin: 'dudoso', motivo: sinSaber(una.nombre ?? 'el cambio') };
  if (llego && otro && (await confirmar(yaHayUno, 'Guardar otro', 'No'))) return undefined;
  if (llego && igual) return { fin: 'guardado', texto: '' };
  if (llego && una.corregir) return una.corregir();
  return llego && una.unaVez ? { fin: 'rechazado', motivo: deAntes } : undefined;
}

/** Tells the user why something wasn't stored, or that nobody knows. True when it was. */
export async function decir(fin: Fin): Promise<boolean> {
  if (fin.fin !== 'guardado' && fin.motivo) await alerta(fin.motivo);
  return fin.fin === 'guardado';
}

/** Holds the veil up for a write, and tells a user who waits for long that it is on its way. */
export const conAviso = <T>(escribir: () => Promise<T>): Promise<T> =>
  conEspera(escribir, 'Guardando. El servidor tarda, pero tu cambio sigue en camino.');

/** Has a server store something. True when it has; otherwise the user has read why not, or that nobody knows. */
export const grabar = async <M>(una: Escritura<M>): Promise<boolean> =>
  decir(await conAviso(() => intentar(una)));

/** For records that bear no mark of their own: the server has one more that says the same than before. */
export const unoMas = <V>(valores: V, contar: (valores: V) => Promise<number | undefined>) => ({
  async marcar(): Promise<{ valores: V; habia: number } | undefined> {
    const habia = await contar(valores);
    return habia === undefined ? undefined : { valores, habia };
  },
  async esta(marca: { valores: V; habia: number }): Promise<boolean | undefined> {
    const hay = await contar(marca.valores);
    return hay === undefined ? undefined : hay > marca.habia;
  },
  unaVez: true,
});
