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
  type Nueva,
  type Paso,
  puedeLlegarHasta,
  type Salida,
  siguiente,
  sinConexion,
  type Visto,
} from './escritura.reglas.ts';
import {
  aunNo,
  conNombre,
  enDuda,
  noGuardo,
  sinBuscar,
  sinLoUltimo,
  sinSaber,
  yaHayUno,
} from './escritura.textos.ts';
import { conEspera, diciendo, esperaVisible } from './espera.ts';
import { rechazo } from './filas.ts';
import { direccionServidor } from './servidores.ts';
import { sesion } from './sesion.ts';
import { pedirConSesion } from './solicitud.ts';

interface Peticion extends Pick<Opciones, 'cuerpo' | 'limite'> {
  lugar: string;
  /** What its answer says. */
  leer: Lector;
  /** A second one would make a second record. Others may be repeated, and the last one counts. */
  unaVez?: boolean;
  /** Goes with the request until its end, and may stop it. */
  acompanar?(peticion: PeticionRed): Promise<Desenlace>;
}

/** Something that a server is to store, and how to find out whether it has. */
export interface Escritura<M = unknown> extends Peticion, Pick<Salida, 'hace' | 'formulario' | 'sinPrueba'> {
  /** Names the record that it changes. Writes of one record never overlap. */
  registro: string;
  /** What it writes there, to know the same one again. */
  contenido: string;
  /**
   * What tells this write from whatever else the server has: the number that it gives the record, its moment, how many
   * were alike before. Noted before it leaves; without any, nobody can look for it.
   */
  marcar?(): M | Promise<M | undefined>;
  /** Whether the server has the write of that mark; nothing when it doesn't say. Its user isn't told. */
  esta?(marca: M): Promise<boolean | undefined>;
  /**
   * Writes this one over an earlier attempt that did arrive; nothing when that can't be found now. `otra`: it would make
   * another record of it.
   */
  corregir?(antes: M): Correccion<M> | Promise<Correccion<M> | 'otra' | undefined>;
  /**
   * Its form knows whether an earlier attempt may have arrived: even if nothing is noted, or surely not, though a number
   * was noted that a server gives once more.
   */
  repetida?: boolean;
  /** What its user calls it; "el cambio" when it's left out. */
  nombre?: string;
}

/** What makes a record that is on the server into what its form holds by now. */
export interface Correccion<M> {
  /** Left out when nothing differs. */
  cambio?: Escritura;
  /** The record's mark until the server surely has the change, and then. */
  mientras: M;
  despues: M;
}

const salidas = cajon('escrituras');

/** What the page knows better than the disk: the form there isn't up to date yet, or there is no room for the note. */
const sabidas = new Map<string, { salida: Salida | undefined }>();

const notas = {
  async leer(clave: string): Promise<Salida | undefined> {
    const enDisco = () => salidas<Salida | undefined>('readonly', (lugar) => lugar.get(clave));
    const { salida } = sabidas.get(clave) ?? { salida: await enDisco().catch(() => undefined) };
    // Nobody waits until a clock that was set back has caught up.
    return salida && { ...salida, hasta: Math.min(salida.hasta, Date.now() + 2 * enMarcha) };
  },
  /** Notes what is known now; without it, nothing any more. */
  async poner(clave: string, salida?: Salida): Promise<void> {
    sabidas.delete(clave);
    await salidas(
      'readwrite',
      (lugar): IDBRequest => (salida ? lugar.put(salida, clave) : lugar.delete(clave)),
    ).catch((error) => {
      console.warn('salida:', error);
      sabidas.set(clave, { salida });
    });
  },
  /** Nobody asks for old ones any more. */
  async limpiar(): Promise<void> {
    for (const clave of await salidas<IDBValidKey[]>('readonly', (lugar) => lugar.getAllKeys())) {
      const salida = await notas.leer(String(clave));
      if (salida && salida.hasta < Date.now() - 30 * 86_400_000) await notas.poner(String(clave));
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
async function averiguar(
  { esta }: Escritura,
  { marca }: Salida,
  durante: number,
): Promise<boolean | undefined> {
  // Nobody waits for a clock that is set back meanwhile.
  const hasta = performance.now() + durante;
  for (let mudas = 0; ; await sleep(2000)) {
    const llego = await esta?.(marca);
    if (llego || (llego === false && performance.now() >= hasta)) return llego;
    if (llego === undefined && mudas++) return undefined;
  }
}

/** Tells a user who waits for an earlier write why he does. */
const trasLoAnterior = <T>(esperar: () => Promise<T>): Promise<T> =>
  diciendo('Esperando a que el servidor termine con lo que enviaste antes.', esperar);

/** Waits until a server can't be at an earlier request any more. A clock that was set back makes nobody wait longer. */
export const esperarHasta = (hasta: number): Promise<void> =>
  trasLoAnterior(() => sleep(Math.min(Math.max(0, hasta - Date.now()), 2 * enMarcha)));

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

/** A write whose turn it is, with the place of its notes. */
interface Turno {
  una: Escritura;
  clave: string;
  nueva: Nueva;
}

/**
 * Has a server store something, and finds out by itself what became of it. What left without a clear answer is looked up,
 * at once and again before the record is written the next time, also after the app was ended meanwhile.
 */
export function intentar<M>(una: Escritura<M>): Promise<Fin> {
  const clave = huella(`${direccionServidor()} ${sesion.leer('id_kiv')} ${una.registro}`);
  return enTurno(clave, async () => {
    const { hace, formulario, unaVez = false, repetida } = una;
    const nueva: Nueva = {
      huella: huella(una.contenido),
      hace,
      formulario,
      unaVez,
      buscable: Boolean(una.esta),
      corregible: Boolean(una.corregir),
    };
    const turno = { una: una as Escritura, clave, nueva };
    const perdida = repetida ? { hace, formulario, huella: '', marca: {}, hasta: 0 } : undefined;
    const antes = repetida === false ? undefined : ((await notas.leer(clave)) ?? perdida);
    return antes ? continuar(turno, antes) : salir(turno);
  });
}

const guardado: Fin = { fin: 'guardado', texto: '' };

/** Goes on after an earlier write of the record. */
async function continuar(turno: Turno, antes: Salida): Promise<Fin> {
  const { una, clave, nueva } = turno;
  const visto = await mirar(una, antes, siguiente(antes, nueva));
  switch (siguiente(antes, nueva, visto)) {
    case 'sin saber':
      return { fin: 'dudoso', motivo: sinSaber(una) };
    case 'preguntar':
      return { fin: 'dudoso', motivo: '' };
    case 'sería otra':
      await notas.poner(clave);
      return { fin: 'rechazado', motivo: sinLoUltimo };
    case 'corregir':
      return corregir(turno, antes);
    case 'esperar':
      await esperarHasta(antes.hasta);
      return salir(turno);
    case 'preguntar por otra':
      if (await confirmar(yaHayUno, 'Guardar otro', 'No')) return salir(turno);
      break;
    case 'enviar':
      return salir(turno, antes.huella === nueva.huella ? antes.hasta : 0);
  }
  await acabar(turno, antes, true, antes.sinPrueba ? antes.hasta : 0);
  return guardado;
}

/** What its user says to be on the server never leaves again, so he is asked once more. */
export const loVio = (): Promise<boolean> =>
  confirmar('¿Lo viste en el KIV3? Si no está ahí, se quedará sin enviar.', 'Sí, está ahí');

/** Whether the earlier write has arrived, as the server says, or its user where nobody else can look. */
async function mirar(una: Escritura, antes: Salida, paso: Paso): Promise<Visto | undefined> {
  if (paso === 'preguntar') {
    await esperarHasta(antes.hasta);
    const elegida = await hojaAcciones(enDuda(una), ['Enviar otra vez', 'Ya está en el KIV3']);
    if (elegida && !(await loVio())) return undefined;
    return elegida === undefined ? undefined : elegida ? 'está' : 'no está';
  }
  if (paso !== 'mirar' && paso !== 'vigilar') return undefined;
  const queda = paso === 'vigilar' ? antes.hasta - Date.now() : 0;
  // Another change doesn't mind whether one has arrived that can't come any more.
  if (paso === 'vigilar' && queda <= 0 && !una.unaVez) return 'no está';
  const mirando = () => averiguar(una, antes, queda);
  const llego = await (queda > 0 ? trasLoAnterior(mirando) : mirando());
  return llego === undefined ? 'sin respuesta' : llego ? 'está' : 'no está';
}

/** Changes what differs in the record that an earlier attempt has made. */
async function corregir({ una, clave, nueva }: Turno, antes: Salida): Promise<Fin> {
  const correccion = await una.corregir?.(antes.marca);
  if (!correccion) return { fin: 'dudoso', motivo: sinSaber(una) };
  if (correccion === 'otra') {
    await notas.poner(clave);
    return { fin: 'rechazado', motivo: sinLoUltimo };
  }
  const { cambio, mientras, despues } = correccion;
  const nota = { ...antes, hasta: Date.now(), hecha: true } as const;
  if (cambio) {
    await notas.poner(clave, { ...nota, huella: '', marca: mientras });
    const fin = await intentar(cambio);
    if (fin.fin !== 'guardado') return fin;
  }
  await notas.poner(clave, { ...nota, huella: nueva.huella, marca: despues });
  return guardado;
}

/** Sends a write, and finds out what became of it. Until `otra` an equal one may still be under way. */
async function salir(turno: Turno, otra = 0): Promise<Fin> {
  const { una, clave, nueva } = turno;
  const { huella, hace, formulario } = nueva;
  const marca = await una.marcar?.();
  const suya = Date.now() + enMarcha;
  const hasta = Math.max(suya, otra);
  const salida: Salida = {
    huella,
    hace,
    formulario,
    marca,
    hasta,
    sinPrueba: una.sinPrueba || otra > Date.now(),
  };
  await Promise.all([notas.poner(clave, salida), borradoresAlDia()]);
  if (!limpiadas) notas.limpiar().catch(() => {});
  limpiadas = true;
  const { solicitud, ...fin } = await enviarCambio(una);
  if (sesionPerdida(solicitud.texto)) {
    await acabar(turno, salida, false, otra);
    return { fin: 'rechazado', motivo: '' };
  }
  const llego = marca !== undefined && porVer(una, fin, solicitud) ? await una.esta?.(marca) : undefined;
  if (llego === undefined && fin.fin === 'dudoso') {
    const puede = fin.respondio ? 0 : puedeLlegarHasta(suya, solicitud);
    return buscar(turno, { ...salida, hasta: Math.max(hasta, puede) });
  }
  const hecha = llego ?? fin.fin === 'guardado';
  await acabar(turno, salida, hecha, otra);
  if (hecha) return fin.fin === 'guardado' ? fin : guardado;
  if (fin.fin === 'rechazado') return una.nombre ? { ...fin, motivo: conNombre(una, fin.motivo) } : fin;
  const motivo = fin.fin === 'dudoso' ? fin.motivo : '';
  return { fin: 'rechazado', motivo: motivo || noGuardo(una), sinVer: !motivo };
}

/** Whether the record itself has to tell what an answer means. Some servers refuse what they have done. */
function porVer({ unaVez }: Escritura, fin: Fin, { texto }: Desenlace): boolean | undefined {
  return fin.fin === 'dudoso'
    ? fin.respondio
    : fin.fin === 'rechazado' && unaVez && rechazo(texto) !== undefined;
}

/** Looks for a write of which nobody knows anything, as long as its user may wait for that. */
async function buscar(turno: Turno, salida: Salida): Promise<Fin> {
  const { una, clave } = turno;
  await notas.poner(clave, salida);
  if (!una.esta || salida.marca === undefined) return { fin: 'dudoso', motivo: sinBuscar(una) };
  const llego = await averiguar(una, salida, 4000);
  if (!llego) return { fin: 'dudoso', motivo: (llego === undefined ? sinSaber : aunNo)(una) };
  await acabar(turno, salida, true, salida.sinPrueba ? salida.hasta : 0);
  return guardado;
}

/** Notes what is left to know of a write that the server has, or surely doesn't. Until `otra` an equal one may still come. */
async function acabar({ una, clave }: Turno, salida: Salida, hecha: boolean, otra = 0): Promise<void> {
  // Whoever looked for that one would find this one.
  const queda = otra > Date.now() ? { ...salida, hasta: otra, marca: undefined } : undefined;
  if (!hecha) await notas.poner(clave, queda);
  else if (una.corregir) await notas.poner(clave, { ...salida, hasta: Date.now(), hecha: true });
  else cuandoSepa(clave, queda);
}

/**
 * Notes it once the form on disk knows the end too. An app that ended in between would find the form as it was, and write
 * the same again.
 */
async function cuandoSepa(clave: string, salida?: Salida): Promise<void> {
  const sabida = { salida };
  sabidas.set(clave, sabida);
  do await sleep(20);
  while (esperaVisible());
  await borradoresAlDia();
  await enTurno(clave, async () => {
    if (sabidas.get(clave) === sabida) await notas.poner(clave, salida);
  });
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
