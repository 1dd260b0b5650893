import { dejarProducto, verProducto } from '../products/verproducto.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, confirmar as preguntar } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { conAviso, esperarHasta } from '../shell/escritura.ts';
import { acabaPronto } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { cuantos, redondear } from '../shell/numeros.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { type Abierta, alCambiarVistas, crearVista } from '../shell/vista.ts';
import { nombreBodega } from './bodegas.datos.ts';
import { alAbrir, alDejar, type Saldo } from './cola.reglas.ts';
import { type Cambio, Cola } from './cola.ts';
import { dejados } from './dejados.ts';
import {
  type Documento,
  type Producto,
  ST_Anular,
  ST_Confirmar,
  ST_EnvioProductoDoc,
  ST_ListarDocs,
  ST_ManejoCantidad,
  yaTerminado,
} from './ingreso.datos.ts';
import { contadasPorOtro, leerEtiqueta, sinContarAqui } from './ingreso.reglas.ts';
import { filaDocumento, type Ingreso, vistaIngreso } from './ingreso.vistas.ts';
import { noEsCaja, noEstaProducto, sinCantidad } from './lecturas.reglas.ts';
import { avisarPerdidos, avisarSinContar, lecturas } from './lecturas.ts';

type Abierto = Abierta<Ingreso>;

export const lista = new Listado<Documento>({
  ids: {
    vista: 'modlistaIngresos',
    buscador: 'modingresos_busq',
    cuenta: 'modingresos_num',
    lista: 'datos_listaIngresos',
    indices: 'modingresos_indices',
  },
  titulo: 'Recibir transferencias',
  marcador: 'Filtrar por número...',
  aspectos: [enListado(filaDocumento)],
  listar: () => ST_ListarDocs(),
  coincide: ({ numero }, texto) => numero.includes(texto.trim()),
  acciones: { volver: () => cerrarVista('modlistaIngresos') },
  alTocar: ({ datos }) => detalles(datos),
});
lista.abrirComo('selector', 'Recibir transferencias');
lista.vista.hidden = true;

/** Lists what other warehouses send. */
export function nuevo_ingreso_list(): void {
  verVista('modlistaIngresos');
  lista.listar();
}

const vista = crearVista<Ingreso>('v_nevo_ingreso', (una) =>
  vistaIngreso(una.estado, {
    atras_ingreso: dejar,
    reintentar: () => cargar(una),
    tabs_ingreso: (pestana) => una.poner({ pestana }),
    cantidades: (linea) => cantidades(una, linea),
    producto_detalle: (codigo) => verProducto(codigo, 'v_nevo_ingreso'),
    confirmar_egreso: () => terminar(una, 'confirmar', ST_Confirmar, 'Confirmación Finalizada'),
    anular: () => terminar(una, 'anular', ST_Anular, 'Anulación Finalizada'),
  }),
);

/** The lines, by their numbers, of which the server may have or get something that doesn't count. */
const dudosas = dejados<Record<string, Saldo>>('transferencias-dejadas');

/** The quantities of the open document, on their way to the server. */
let cola: Cola | undefined;

async function detalles(documento: Documento): Promise<void> {
  cola = undefined;
  const una = vista.abrir({
    documento,
    bodegaOrigen: '',
    bodegaDestino: '',
    lineas: [],
    sinRespuesta: false,
    porContar: [],
    terminando: false,
    pestana: 0,
    leido: false,
  });
  nombrarBodegas(una);
  await cargar(una);
}

function nombrarBodegas(una: Abierto): void {
  const { documento, bodegaOrigen, bodegaDestino } = una.estado;
  if (!bodegaOrigen)
    nombreBodega(documento.bodegaOrigen).then((nombre) => una.poner({ bodegaOrigen: nombre }));
  if (!bodegaDestino)
    nombreBodega(documento.bodegaDestino).then((nombre) => una.poner({ bodegaDestino: nombre }));
}

async function cargar(una: Abierto): Promise<void> {
  const { numero } = una.estado.documento;
  const productos = await una.esperar(ST_EnvioProductoDoc(numero));
  const antes = await dudosas.leer(numero);
  una.poner({ leido: true });
  if (!productos || una !== vista.actual()) return;
  // Whatever the server has, the user counts afresh.
  const lineas = productos.map(({ anterior, registro }) => ({
    cantidad: '0',
    cambios: [],
    quedara: '0',
    ...alAbrir(anterior, antes?.[registro]),
  }));
  empezar(una, productos, lineas);
}

/** Lets the user count from these quantities on. */
function empezar(una: Abierto, productos: Producto[], lineas: Ingreso['lineas']): void {
  const nueva = new Cola(
    lineas,
    (linea, cantidad) => ST_ManejoCantidad(productos[linea]?.registro ?? '', cantidad),
    () => una.poner({ lineas: nueva.lineas, sinRespuesta: nueva.sinRespuesta }),
  );
  cola = nueva;
  una.poner({ productos, lineas: nueva.lineas });
  // Each by itself, as it was read: those that fit count.
  for (const [n, { cambios }] of lineas.entries()) for (const cambio of cambios) cambiar(una, n, cambio);
  leidos.seguir();
}

/** Changes a quantity while the user goes on, who is told only when the server refuses it. */
async function cambiar(una: Abierto, linea: number, cambio: Cambio): Promise<void> {
  avisarRechazo(una, linea, await cola?.cambiar(linea, cambio));
}

function avisarRechazo({ estado: { productos } }: Abierto, linea: number, motivo?: string): void {
  if (motivo) avisarSinContar([motivo, productos?.[linea]?.nombre ?? '']);
}

/** Asks how much of a product has come, and asks again what the server refuses. */
async function cantidades(
  una: Abierto,
  linea: number,
  inicio = una.estado.lineas[linea]?.quedara,
): Promise<void> {
  const { nombre, unidad } = una.estado.productos?.[linea] ?? {};
  const numero = await teclearNumero({ inicio, nombre, unidad, modo: 'cont_fisico' });
  if (numero === undefined || !cola) return;
  const cantidad = redondear(numero, 2);
  const cambio = cola.cambiar(linea, { total: cantidad });
  const tarda = acabaPronto(cola.terminar()).then(() => undefined);
  const motivo = await una.esperar(Promise.race([cambio, tarda]));
  // It goes on by itself, and the user with his work.
  if (motivo === undefined) return avisarRechazo(una, linea, await cambio);
  if (!motivo) return;
  await alerta(motivo);
  if (una.visible()) await cantidades(una, linea, cantidad);
}

/** The labels of boxes that have come. They wait while the products are on their way, or the document ends. */
export const leidos = lecturas(
  vista.actual,
  ({ productos, terminando }) => !!productos && !terminando,
  contar,
);

function contar(una: Abierto, codigos: readonly string[]): void {
  // What was read is on its line.
  if (!una.visible()) dejarProducto();
  for (const codigo of codigos) {
    const { alterno, cantidad } = leerEtiqueta(codigo) ?? {};
    const leida = una.estado.productos?.findIndex((uno) => alterno && uno.alterno === alterno) ?? -1;
    if (alterno === undefined) avisarSinContar([noEsCaja, codigo]);
    else if (leida < 0) avisarSinContar([noEstaProducto, codigo]);
    else if (cantidad === undefined) avisarSinContar([sinCantidad, codigo]);
    else sumar(una, leida, cantidad);
  }
}

function sumar(una: Abierto, leida: number, cantidad: number): void {
  una.poner({ leida, pestana: 1 });
  porId('ing_productos')?.children[leida]?.scrollIntoView({ block: 'nearest' });
  cambiar(una, leida, { mas: cantidad });
}

/** Whether the server has all that was counted, and nothing else can come. If not, the user knows. */
async function todoEnviado(una: Abierto): Promise<boolean> {
  if (!cola) return true;
  if (await cola.reposar(esperarHasta)) {
    // The next codes wait.
    una.poner({ terminando: true });
    if (await cola.asentar((linea, motivo) => avisarRechazo(una, linea, motivo))) return true;
  }
  const { porEnviar, sinRespuesta } = cola;
  const faltan = porEnviar ? ` Cantidades por enviar: ${porEnviar}.` : '';
  if (sinRespuesta) alerta(`El servidor no responde.${faltan} Inténtalo de nuevo en un momento.`);
  return false;
}

/** Whether the document may be confirmed with what somebody else has counted since. Without an answer nobody knows of any. */
async function valeLoUltimo({ estado: { documento, productos = [], lineas } }: Abierto): Promise<boolean> {
  const leer = () => ST_EnvioProductoDoc(documento.numero, { callada: true, limite: 15_000 });
  const ahora = await conAviso(leer);
  const otras = contadasPorOtro(productos, lineas, ahora ?? []);
  // What is asked stands first: the end of a long list is out of sight.
  const pregunta = `El KIV3 tiene otras cantidades, quizás porque también contó otra persona. ¿Confirmar con lo que tiene el KIV3?\n\n${otras.join('\n')}`;
  return !otras.length || preguntar(pregunta, 'Confirmar');
}

/** Ends a document on the server: it is confirmed once that has all its quantities, and annulled whatever it has. */
async function terminar(
  una: Abierto,
  accion: 'confirmar' | 'anular',
  enviar: typeof ST_Confirmar,
  hecho: string,
): Promise<void> {
  const { documento, productos = [], lineas } = una.estado;
  const otras = accion === 'confirmar' ? sinContarAqui(productos, lineas) : [];
  const ademas = otras.length
    ? `\n\nEl KIV3 tiene de antes ${cuantos(otras.length, 'producto')} que ahora no contaste. Si algo no llegó, cancela y escríbele un cero, aunque ya diga 0:\n\n${otras.join('\n')}`
    : '';
  const pregunta = `¿Está seguro de que desea ${accion} el ajuste #${documento.numero}?${ademas}`;
  if (!(await preguntar(pregunta, 'OK'))) return;
  // What was read behind the question belongs to it.
  leidos.seguir();
  const terminado = await una.guardar(async () => {
    if (accion === 'anular') cola?.detener();
    else if (!(await conAviso(() => todoEnviado(una))) || !(await valeLoUltimo(una))) return false;
    una.poner({ terminando: true });
    await enCurso.alDia();
    return enviar(documento, hecho);
  });
  if (!terminado) {
    una.poner({ terminando: false });
    cola?.seguir();
    leidos.seguir();
    // What the server refuses may have been done by an earlier attempt, or by somebody else.
    if ((await yaTerminado(documento.numero, { callada: true })) && una.visible()) await darPorTerminado(una);
    return;
  }
  await dudosas.anotar(documento.numero);
  await enCurso.soltar();
  verVista('v_menu');
  await alerta(hecho);
  await avisarPerdidos(
    una.estado.porContar,
    'Leídos mientras se enviaba. No están en el ajuste; cuéntalos aparte:',
  );
}

/** What was counted outlives the app and the session that it was counted in. */
const enCurso = borrador<Ingreso>('transferencia', 'id_emp_kiv', 'id_suc_kiv').mantener(vista);

/** What has to be known of the document when it's opened again. */
function sinAsentar({ productos = [], lineas }: Ingreso): Record<string, Saldo> | undefined {
  const unas = productos.flatMap(({ registro }, n) => {
    const linea = lineas[n];
    return linea?.sueltas.length ? [[registro, alDejar(linea)] as const] : [];
  });
  return unas.length ? Object.fromEntries(unas) : undefined;
}

/** Whether the server has all that was counted, or the user gives up the rest. It may answer while he is asked. */
async function puedeDejarse(una: Abierto, cola: Cola): Promise<boolean> {
  await una.esperar(acabaPronto(cola.terminar()));
  const { porEnviar } = cola;
  if (!porEnviar) return true;
  const enviado = new AbortController();
  const dejarDeMirar = alCambiarVistas(() => cola.porEnviar || enviado.abort());
  const pregunta = `El servidor no responde. Cantidades por enviar: ${porEnviar}. Si sales, no contarán.`;
  const sale = await preguntar(pregunta, 'Salir', 'Cancelar', { hasta: enviado.signal });
  dejarDeMirar();
  return sale || enviado.signal.aborted;
}

/** Closes the document, if it may be left. */
export async function dejar(): Promise<boolean> {
  const una = vista.actual();
  if (!una) return true;
  if (cola && !(await puedeDejarse(una, cola))) return false;
  cola?.detener();
  const { documento, productos, porContar } = una.estado;
  // It closes at once: a code that is read now would count for nobody.
  await Promise.all([
    productos && dudosas.anotar(documento.numero, sinAsentar(una.estado)),
    enCurso.soltar(),
  ]);
  await avisarPerdidos(porContar);
  return true;
}

/** The server forgot the session: nothing more is sent until the user is back. */
export const interrumpir = (): void => cola?.detener();

async function darPorTerminado({ estado: { documento, porContar } }: Abierto): Promise<void> {
  await enCurso.soltar();
  verVista('v_menu');
  await alerta(`El ajuste #${documento.numero} ya está terminado en el servidor.`);
  await avisarPerdidos(porContar);
}

export async function seguir(): Promise<void> {
  const ingreso = await enCurso.retomar();
  if (!ingreso || vista.actual()) return;
  modmensajes.fn.mensaje('Sigue donde te quedaste', 'var(--bien)', 4000);
  const una = vista.abrir(ingreso);
  if (ingreso.terminando && (await una.esperar(yaTerminado(ingreso.documento.numero))))
    return darPorTerminado(una);
  una.poner({ terminando: false });
  nombrarBodegas(una);
  if (ingreso.productos) empezar(una, ingreso.productos, ingreso.lineas);
  else await cargar(una);
}
