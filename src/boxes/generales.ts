import './monitor.css';
import './generales.css';
import { html } from 'lit-html';
import { esIOS } from '../platform/dispositivo.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, avisoResultado, conIcono, dialogo, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { parseCodBarras } from '../shell/dialogs/inspector.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { teclearNumero, teclearTexto } from '../shell/dialogs/modnumerico.ts';
import { conAviso } from '../shell/escritura.ts';
import { conEspera } from '../shell/espera.ts';
import { cajaDeCodigo, leerGS1 } from '../shell/gs1.ts';
import { tambienEscribe } from '../shell/lector.ts';
import { cerrarOpciones } from '../shell/list/opciones.ts';
import { impresoraDe } from '../shell/printing/impresoras.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { avisoVoz, text_voz } from '../shell/voz.ts';
import { type Caja, marcarEtiquetada, noEncontrada } from './caja.datos.ts';
import { esDeProducto, etiquetaGeneralLeida } from './codigos.reglas.ts';
import {
  AsignacionCajasGenerales,
  AsignaciondeListadoVerificarInfoAntes,
  type Candidata,
  cajaAhora,
  esDeMovimiento,
  type Lectura,
  type Pedido,
  type ProductoPedido,
  ProductosPedidosCajasGenerales,
  SeleccionarCajasdeLista,
  VerificarInfoAntesAsignacion,
} from './generales.datos.ts';
import {
  type CajaGeneral,
  type Candidatas,
  type Productos,
  type Verificada,
  vistaCajaGeneral,
  vistaCandidatas,
  vistaProductos,
} from './generales.vistas.ts';
import {
  avisarError,
  comoAsignarla,
  type Etiqueta,
  impresoraPara,
  imprimirEtiquetas,
  loQueFalta,
  nombreCodigo,
  type Salida,
  sinImpresora,
} from './impresion.ts';
import { leerTodoEn, porTurnos } from './lecturas.ts';
import { type PorHacer, tipos } from './monitor.vistas.ts';

type Abierto = Abierta<CajaGeneral>;

tambienEscribe('google');

/** Lists the waiting orders anew, once one of them is done with. */
let listarPedidos = (): void => {};

// The products of an order

const productos = crearVista<Productos>('modcajas_detal', (una) =>
  vistaProductos(una.estado, {
    volver() {
      productos.cerrar();
      listarPedidos();
    },
    reintentar: () => cargarProductos(una),
    elegir: (producto) => detalles_cajas(una, producto),
  }),
);

/** Gives boxes to the orders that wait for them. */
export const modcajasgen = {
  /** Opens an order. `alVolver` lists the orders again. */
  detalles(pedido: Pedido, alVolver: () => void): void {
    listarPedidos = alVolver;
    cargarProductos(productos.abrir({ pedido, leido: false }));
  },
};

async function cargarProductos(una: Abierta<Productos>): Promise<void> {
  una.poner({ leido: false });
  const leidos = await una.esperar(ProductosPedidosCajasGenerales(una.estado.pedido));
  una.poner({ productos: leidos ?? una.estado.productos, leido: true });
}

// The boxes that aren't done with

/** A box that was read for an order and lacks something. */
interface Faltante {
  pedido: Pedido;
  producto: ProductoPedido;
  lectura: Lectura;
  /** What went wrong; empty while it's under way. */
  motivo: string;
  /** The box, once the server has named it. */
  verificada?: Verificada;
  /** It was sent to the order, or is in there and only lacks its label. */
  asignacion?: 'enviada' | 'hecha';
}

let faltantes: Faltante[] = [];
const guardadas = borrador<Faltante[]>('cajas_generales', 'id_emp_kiv');

/** Where a mere number didn't lead to one box, the next code with that number says which is meant. */
const aclara = ({ lectura }: Faltante, otra: Faltante) =>
  otra.lectura.origen !== 'GS1' && !otra.verificada && Number(otra.lectura.caja) === Number(lectura.caja);

const claveDe = ({ registro }: Verificada) => [registro.packing, registro.numero, registro.entrada].join(' ');

/** A mere number may stand on several boxes: it doesn't mean the one that the server has named for it before. */
const esMisma =
  (una: Faltante) =>
  (otra: Faltante): boolean => {
    if (otra.pedido.numero !== una.pedido.numero) return false;
    if (una.verificada && otra.verificada) return claveDe(una.verificada) === claveDe(otra.verificada);
    const { leido, caja } = una.lectura;
    return aclara(una, otra) || (otra.lectura.leido === leido && !(otra.verificada && leido === caja));
  };

let alCambiar = (): void => {};

function ponerFaltantes(nuevas: Faltante[]): void {
  faltantes = nuevas;
  guardadas.guardar(nuevas);
  vista.actual()?.poner({});
  alCambiar();
}

/** The box is done with. */
const quitar = (falta: Faltante): void => ponerFaltantes(faltantes.filter((otra) => !esMisma(falta)(otra)));

/** Notes what a box lacks, in place of what was known of it. */
const apuntar = (falta: Faltante): void =>
  ponerFaltantes([...faltantes.filter((otra) => !esMisma(falta)(otra)), falta]);

const nombreDe = ({ verificada, lectura }: Faltante) =>
  `Caja #${verificada?.registro.numero ?? lectura.caja}`;

const porHacer = (enVista?: Verificada): PorHacer[] =>
  faltantes
    .filter(({ motivo, lectura }) => motivo && lectura !== enVista?.lectura)
    .map((una) => ({
      nombre: nombreDe(una),
      motivo: `Pedido ${una.pedido.numero}. ${una.motivo}`,
      alTocar: () => repetir(una),
      alQuitar: () => quitar(una),
    }));

/** Brings back the boxes that weren't done with when the app ended. `mostrar` gets them whenever they change. */
export async function retomarFaltantes(mostrar: (cosas: PorHacer[]) => void): Promise<void> {
  alCambiar = () => mostrar(porHacer());
  const deAntes = (await guardadas.tomar()) ?? [];
  const motivoDe = ({ motivo, asignacion }: Faltante) =>
    motivo || (asignacion === 'hecha' ? 'Revisa si tiene su etiqueta' : 'No se terminó de asignar');
  // Once codes were kept that name no box.
  const cajas = deAntes.filter(({ lectura }) => lectura.caja);
  ponerFaltantes([...cajas.map((una) => ({ ...una, motivo: motivoDe(una) })), ...faltantes]);
}

/** Goes on with a box where it was left. */
async function repetir(falta: Faltante): Promise<void> {
  const { pedido, producto, lectura, asignacion } = falta;
  if (asignacion === 'hecha') return enTurno(lectura.leido, () => etiquetar(falta).then(() => true));
  let una = vista.actual();
  if (una?.estado.pedido.numero !== pedido.numero || una.estado.producto.codigo !== producto.codigo) {
    const pedida = productos.abrir({ pedido, leido: false });
    await cargarProductos(pedida);
    const suyo = pedida.estado.productos?.find(({ codigo }) => codigo === producto.codigo);
    if (!suyo || !pedida.visible()) return;
    una = detalles_cajas(pedida, suyo);
  }
  buscar(una, lectura, falta);
}

// The boxes for one of them

const vista = crearVista<CajaGeneral>('modcajas_gen', (una) =>
  vistaCajaGeneral(una.estado, {
    atras: () => atras(),
    actualizar_page: () => limpiar_textos(una),
    filtrar: () => filtrar(una),
    check_modo_barcode,
    parseCodBarras: () => parseCodBarras(una.estado.leido, 'Error GS1-128'),
    calculator: (celda) => calculator(una, celda),
    buscar: () => buscarTecleada(una),
    asignar_caja: () => enTurno('asignar', () => asignar_caja(una)),
    porHacer: porHacer(una.estado.verificada),
  }),
);

function detalles_cajas({ estado }: Abierta<Productos>, producto: ProductoPedido): Abierto {
  leerTodoEn('modcajas_gen', leer);
  return vista.abrir({
    pedido: estado.pedido,
    unico: estado.productos?.length === 1,
    producto,
    tipo: 'OC',
    leido: '',
    caja: '',
    peso: '',
    asignable: false,
  });
}

/** Back to the products, whose boxes the server counts anew. */
function atras(): void {
  vista.cerrar();
  const una = productos.actual();
  if (una) cargarProductos(una);
}

const vacia = { leido: '', caja: '', peso: '', verificada: undefined, asignable: false };

const limpiar_textos = (una: Abierto): void => una.poner(vacia);

/** The kind of document. The server learns it from the box itself. */
async function filtrar(una: Abierto): Promise<void> {
  const { tipo } = una.estado;
  const nombres = tipos.map(([, nombre]) => nombre);
  const elegido = await hojaAcciones(
    'Filtrar',
    nombres,
    tipos.findIndex(([uno]) => uno === tipo),
  );
  una.poner({ tipo: tipos[elegido ?? -1]?.[0] ?? tipo });
}

const modos = ['GS1', 'ScanCaja'];

async function check_modo_barcode(): Promise<void> {
  const elegido = await hojaAcciones(
    '',
    ['Escanear Código de Barras GS1-128', 'Escanear número de Caja'],
    modos.indexOf(sesion.leer('modo_scanCG')),
  );
  const modo = modos[elegido ?? -1];
  if (modo) sesion.escribir('modo_scanCG', modo);
}

/** The keypads for what is typed. Another number is another box, which isn't checked yet. */
async function calculator(una: Abierto, celda: 'caja' | 'peso'): Promise<void> {
  if (celda === 'peso') {
    const peso = await teclearNumero({ unidad: 'Peso' });
    if (peso !== undefined) una.poner({ peso: String(peso), asignable: false });
    return;
  }
  const caja = await teclearTexto({ unidad: 'Caja #' });
  if (caja !== undefined) una.poner({ caja, asignable: false });
}

function leer(leido: string): void {
  const una = vista.actual();
  const modo = sesion.leer('modo_scanCG');
  if (!una || !modos.includes(modo)) return;
  una.poner({ leido });
  const etiqueta = etiquetaGeneralLeida(leido, sesion.leer('empresa_GS1'));
  const lectura: Lectura =
    modo === 'ScanCaja'
      ? { leido, origen: 'NumCajaBarcode', caja: cajaDeCodigo(leido), peso: una.estado.peso }
      : { leido, origen: 'GS1', caja: '', peso: '', ...etiqueta };
  if (lectura.caja) buscar(una, lectura);
  else enTurno(leido, () => rechazarCodigo(una, leido));
}

function buscarTecleada(una: Abierto): void {
  const { caja, peso } = una.estado;
  if (caja) buscar(una, { leido: caja, origen: 'manual', caja, peso });
  else alerta('Escribe el número de caja.');
}

const enTurno = porTurnos();

/** Tells that a code names no box. Nothing is kept of it: boxes also carry the code of their product. */
async function rechazarCodigo(una: Abierto, leido: string): Promise<false> {
  una.poner({ ...vacia, leido });
  const sinPrefijo = leerGS1(leido) && !sesion.leer('empresa_GS1');
  avisarError(sinPrefijo ? 'La empresa no tiene prefijo GS1' : '¡AI inválido!', nombreCodigo(leido));
  return false;
}

/**
 * Checks a box for the order. It's noted first: its turn may be long in coming. `deAntes` is what was noted of it, where
 * its user chose that.
 */
function buscar(una: Abierto, lectura: Lectura, deAntes?: Faltante): void {
  const { pedido, producto } = una.estado;
  const nueva: Faltante = { pedido, producto, lectura, motivo: '' };
  const antes = deAntes ?? faltantes.find(esMisma(nueva));
  const falta: Faltante = antes?.asignacion ? { ...antes, ...nueva } : nueva;
  faltantes = faltantes.filter((otra) => otra !== antes);
  apuntar(falta);
  enTurno(lectura.leido, async () => {
    if (falta.asignacion === 'hecha') return etiquetar(falta).then(() => true);
    if (una !== vista.actual())
      return rechazar(falta, `La caja ${lectura.caja} no se asignó: el pedido ya está completo.`);
    if (falta.verificada && antes?.producto.codigo === producto.codigo) {
      // The assignment may have arrived, and then the server would name another box with that number, or none.
      mostrar(una, falta.verificada);
      return asignar_caja(una);
    }
    return verificar(una, falta);
  });
}

/** Tells what went wrong with a box, and keeps for later what it lacks. */
function fallar(falta: Faltante, motivo: string, leFalta?: string): false {
  apuntar({ ...falta, motivo: leFalta ?? motivo });
  avisarError(motivo, [`${nombreDe(falta)}.`, leFalta].join(' '));
  return false;
}

/**
 * The order doesn't take the box. That is kept only until the user says that he knows. The code of a product goes with its
 * notice.
 */
function rechazar(falta: Faltante, motivo: string): false {
  const rechazada = { ...falta, motivo };
  const codigo = falta.lectura.leido;
  const deProducto = esDeProducto(codigo);
  apuntar(rechazada);
  avisarError(motivo, `${deProducto ? nombreCodigo(codigo) : nombreDe(falta)}.`).then((leido) => {
    if ((leido || deProducto) && faltantes.includes(rechazada)) quitar(rechazada);
  });
  return false;
}

/** Asks the server whether the box may go to the order, and gives it there where nobody needs to look. */
async function verificar(una: Abierto, falta: Faltante): Promise<boolean> {
  const { lectura } = falta;
  const { caja, peso } = lectura;
  const { pedido, producto } = una.estado;
  una.poner({ caja, peso, verificada: undefined, asignable: false });
  const respuesta = await una.esperar(VerificarInfoAntesAsignacion(pedido, producto.codigo, lectura));
  if (respuesta === undefined) {
    avisoVoz('Error');
    apuntar({ ...falta, motivo: 'El servidor no respondió' });
    return false;
  }
  if (Array.isArray(respuesta) && respuesta.length) {
    apuntar({ ...falta, motivo: 'Falta elegir cuál es' });
    avisoVoz('Alerta');
    verCandidatas(una, respuesta, lectura);
    return true;
  }
  if (typeof respuesta === 'string' || Array.isArray(respuesta)) {
    limpiar_textos(una);
    return rechazar(falta, typeof respuesta === 'string' ? respuesta : noEncontrada);
  }
  const verificada = { registro: respuesta, lectura };
  mostrar(una, verificada);
  if (!esDeEtiqueta(lectura, respuesta))
    return fallar(
      { ...falta, verificada },
      `Su etiqueta es del packing ${lectura.packing}, y la caja encontrada es del ${respuesta.packing}`,
    );
  const automatica = esAutomatica() && !respuesta.estatus && lectura.origen !== 'manual';
  if (!automatica) {
    apuntar({ ...falta, verificada, motivo: 'Falta asignarla' });
    return true;
  }
  if (lectura.origen === 'GS1' && lectura.codigo !== respuesta.codigo) {
    limpiar_textos(una);
    return rechazar(
      falta,
      `El código de producto escaneado (${lectura.codigo}) no es igual al código de producto seleccionado (${respuesta.codigo})`,
    );
  }
  return asignar_caja(una);
}

/**
 * Whether the box that the server found may be the one with that label: it's asked for the number alone, which boxes of
 * other packings have too. Those of an inventory movement may be labelled under its number.
 */
const esDeEtiqueta = ({ packing }: Lectura, registro: Caja): boolean =>
  !packing ||
  !Number(registro.packing) ||
  esDeMovimiento(registro) ||
  [registro.packing, registro.entrada.replace(/\D/g, '')].map(Number).includes(packing);

const esAutomatica = () => (sesion.leer('printCG_config') || 'auto') === 'auto';

function mostrar(una: Abierto, verificada: Verificada): void {
  una.poner({ verificada, ultima: verificada.registro, asignable: true });
  if (verificada.registro.estatus) text_voz('Alerta');
}

// Several boxes that a code may mean

const candidatas = crearVista<Candidatas & { una: Abierto; lectura: Lectura }>(
  'modal_list_cajas',
  ({ estado }) =>
    vistaCandidatas(estado, {
      volver: () => candidatas.cerrar(),
      elegir: (caja) => info_caja_mult_select(estado.una, estado.lectura, caja),
    }),
);

function verCandidatas(una: Abierto, cajas: Candidata[], lectura: Lectura): void {
  cerrarOpciones();
  candidatas.abrir({ una, cajas, lectura, producto: una.estado.producto });
  // Whoever reads another box goes on with that one.
  leerTodoEn('modal_list_cajas', (leido) => {
    candidatas.cerrar();
    leer(leido);
  });
}

async function info_caja_mult_select(
  una: Abierto,
  lectura: Lectura,
  { registro: elegida }: Candidata,
): Promise<void> {
  candidatas.cerrar();
  const { pedido, producto } = una.estado;
  const respuesta = await una.esperar(AsignaciondeListadoVerificarInfoAntes(pedido, elegida));
  if (respuesta === undefined) return;
  if (typeof respuesta !== 'string') {
    mostrar(una, { registro: respuesta, elegida, lectura });
    return apuntar({ pedido, producto, lectura, motivo: 'Falta asignarla' });
  }
  limpiar_textos(una);
  avisarError(`${respuesta}!`);
}

// What happens to a box that was checked

/** Gives the box on the screen to the order and labels it. True when the order has it. */
async function asignar_caja(una: Abierto): Promise<boolean> {
  const { verificada, asignable, pedido, producto } = una.estado;
  if (!verificada || !asignable) return false;
  const { elegida, registro, lectura } = verificada;
  const falta: Faltante = { pedido, producto, lectura, verificada, motivo: '', asignacion: 'enviada' };
  apuntar(falta);
  const fin = await conAviso(() =>
    elegida
      ? SeleccionarCajasdeLista(pedido, elegida, registro)
      : AsignacionCajasGenerales(pedido, producto.codigo, lectura.caja, registro),
  );
  if (fin.fin !== 'guardado') {
    const negada = fin.fin === 'rechazado' && !fin.sinVer && fin.motivo;
    if (!negada) return fallar(falta, fin.motivo || 'No se terminó de asignar');
    if (!elegida) limpiarSi(una, verificada);
    return rechazar({ ...falta, asignacion: undefined }, `${fin.motivo}!`);
  }
  if (sesion.leer('msj_audio') === 'true') text_voz(elegida ? 'ok' : 'Ok');
  else avisoResultado('success', '¡La caja ha sido asignada correctamente!');
  const asignada: Faltante = { ...falta, asignacion: 'hecha' };
  apuntar(asignada);
  contar(una, verificada);
  // Its label may come later; the next box needn't wait.
  await etiquetar(asignada);
  return true;
}

/** Makes room for the next box, unless it is there already. */
function limpiarSi(una: Abierto | undefined, verificada: Verificada): void {
  if (una && una.estado.verificada === verificada) limpiar_textos(una);
}

/** Counts the box that the order has got. */
function contar(una: Abierto, verificada: Verificada): void {
  const { producto } = una.estado;
  const { porAsignar, asignadas } = producto;
  una.poner({
    producto: { ...producto, porAsignar: porAsignar - 1, asignadas: asignadas + 1 },
    ...(una.estado.verificada === verificada && { caja: '', peso: '', asignable: false }),
  });
  volverSiCompleto(una);
}

/** An order whose only product has all its boxes is done with. */
function volverSiCompleto(una: Abierto): void {
  if (!(una.estado.producto.porAsignar <= 0) || !una.estado.unico || !una.visible()) return;
  vista.cerrar();
  productos.cerrar();
  listarPedidos();
}

/**
 * Fetches the box as the order has made it, and prints what is wanted of its labels. Where that fails the box stays among
 * those that lack something: nobody could assign it again to get its label.
 */
async function etiquetar(falta: Faltante): Promise<void> {
  const { verificada, pedido } = falta;
  if (!verificada) return;
  const { numero: caja, packing } = verificada.registro;
  const registro = await conEspera(() => cajaAhora(pedido, verificada.registro));
  limpiarSi(vista.actual(), verificada);
  const automatica = esAutomatica();
  const sinEtiqueta = automatica && (await faltaImpresora());
  if (typeof registro !== 'object') {
    const motivo = registro ?? 'El servidor no respondió';
    fallar(falta, motivo, 'Ya está en el pedido, pero le falta la etiqueta.');
    if (sinEtiqueta) quitar(falta);
    return;
  }
  if (sinEtiqueta) {
    avisarSinImpresora(pedido);
    return quitar(falta);
  }
  for (;;) {
    const cuales = automatica ? opciones.Cliente : await elegirEtiquetas(caja);
    // An iPhone prints only both together.
    if (!cuales || (esIOS && cuales.length < 2)) break;
    const { impresas, fallo } = await conEspera(() => imprimir(registro, cuales));
    if (!fallo) {
      marcarEtiquetada({ packing, caja, empresa: pedido.empresa });
      break;
    }
    const faltan = cuales.filter((cual) => !impresas.includes(cual));
    fallar(falta, fallo.motivo, loQueFalta(faltan, fallo));
    if (automatica) return;
  }
  quitar(falta);
}

/** Whether no printer serves general boxes. Where that can't be found out, one may. */
const faltaImpresora = (): Promise<boolean> =>
  impresoraDe('generales').then(
    (una) => !una,
    () => false,
  );

async function imprimir(registro: Caja, cuales: Etiqueta[]): Promise<Salida> {
  const impresora = await impresoraPara('generales');
  if (!impresora) return { impresas: [], fallo: { motivo: `${sinImpresora} ${comoAsignarla}` } };
  if (impresora.tipo === 'bluetooth') await sleep(cuales.length > 1 ? 900 : 1000);
  const caja = { ...registro, modelo: registro.modelo || '3' };
  return imprimirEtiquetas({ caja, cuales, impresora, pausa: 2100 });
}

/** Orders whose user was told that their boxes get no labels here. */
const sinEtiquetas = new Set<string>();

/** Tells it once for each, and until it's read: the next box comes at once. */
function avisarSinImpresora({ numero }: Pedido): void {
  if (sinEtiquetas.has(numero)) return;
  sinEtiquetas.add(numero);
  avisoVoz('Alerta');
  dialogo(
    html`${conIcono('warning', sinImpresora)}
      <p>${comoAsignarla}</p>
      <p>Las cajas del pedido ${numero} se asignan sin etiqueta.</p>
      <div class="botones"><button value="ok" autofocus>OK</button></div>`,
    'con-icono aviso',
    { firme: true },
  );
}

const opciones: Record<string, Etiqueta[]> = {
  Principal: ['principal'],
  Cliente: ['cliente'],
  Ambos: ['principal', 'cliente'],
};

/** Which labels of a box the user wants; nothing for none. */
const elegirEtiquetas = async (caja: string): Promise<Etiqueta[] | undefined> =>
  opciones[
    await dialogo(
      html`<div id="modal_op_printer">
        <h2>Impresión de Etiquetas</h2>
        <p>Caja # ${caja}</p>
        ${Object.keys(opciones).map((nombre) => html`<button class="cliente" value=${nombre}>${nombre}</button>`)}
        <button class="secundario" value="">No imprimir</button>
      </div>`,
      // A code that is read meanwhile waits for its turn.
      'etiquetas aviso',
      { firme: true },
    )
  ];
