import './monitor.css';
import './generales.css';
import { html } from 'lit-html';
import { Check } from 'lucide';
import { esIOS } from '../platform/dispositivo.ts';
import { alerta, avisoResultado, confirmar, dialogo, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { parseCodBarras } from '../shell/dialogs/inspector.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { teclearNumero, teclearTexto } from '../shell/dialogs/modnumerico.ts';
import { conEspera } from '../shell/espera.ts';
import { cajaDeCodigo } from '../shell/gs1.ts';
import { alLeerEn } from '../shell/lector.ts';
import { alternarOpciones, cerrarOpciones } from '../shell/list/opciones.ts';
import { toFixedDown } from '../shell/numeros.ts';
import { imprimir_network_cajas_generales } from '../shell/printing/etiquetas.ts';
import type { Impresora } from '../shell/printing/impresoras.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { avisoVoz, text_voz } from '../shell/voz.ts';
import { type Caja, marcarEtiquetada, noEncontrada, RecuperaInfoCaja } from './caja.datos.ts';
import { etiquetaGeneralLeida } from './codigos.reglas.ts';
import {
  AsignacionCajasGenerales,
  AsignaciondeListadoVerificarInfoAntes,
  type Busqueda,
  type Candidata,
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
import { avisarError, type Etiqueta, impresoraPara, imprimirEtiquetas } from './impresion.ts';
import { porTurnos } from './lecturas.ts';
import { tipos } from './monitor.vistas.ts';

type Abierto = Abierta<CajaGeneral>;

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
  }),
);

function detalles_cajas({ estado }: Abierta<Productos>, producto: ProductoPedido): void {
  vista.abrir({
    pedido: estado.pedido,
    unico: estado.productos?.length === 1,
    producto,
    tipo: 'OC',
    leido: '',
    caja: '',
    peso: '',
    asignable: false,
  });
  alLeerEn('modcajas_gen', leer);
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
    ['Escanear Código de Barras Gs1-128', 'Escanear numero de Caja'],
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

/** A box to be checked for the order. `codigo`: the product that its label names. */
interface Lectura extends Busqueda {
  una: Abierto;
  leido: string;
  origen: 'GS1' | 'NumCajaBarcode' | 'manual';
  codigo?: string;
}

function leer(leido: string): void {
  const una = vista.actual();
  const modo = sesion.leer('modo_scanCG');
  if (!una || !modos.includes(modo)) return;
  una.poner({ leido });
  const comun = { una, leido, sinPeso: true };
  if (modo === 'ScanCaja')
    return void buscar({
      ...comun,
      origen: 'NumCajaBarcode',
      caja: cajaDeCodigo(leido),
      peso: una.estado.peso,
    });
  const etiqueta = etiquetaGeneralLeida(leido, sesion.leer('empresa_GS1'));
  buscar({ ...comun, origen: 'GS1', caja: '', peso: '', ...etiqueta });
}

function buscarTecleada(una: Abierto): void {
  const { caja, peso } = una.estado;
  if (caja) buscar({ una, leido: caja, origen: 'manual', caja, peso, sinPeso: !peso });
  else alerta('Escribe el número de caja.');
}

const enTurno = porTurnos();

const buscar = (lectura: Lectura): Promise<void> =>
  enTurno(lectura.leido, async () => {
    const { una, caja, leido } = lectura;
    if (una !== vista.actual()) {
      avisarError(`La caja ${caja || leido} no se asignó: el pedido ya está completo.`);
      return false;
    }
    if (caja) return verificar(lectura);
    una.poner({ ...vacia, leido });
    avisarError('AI Invalido!');
    return false;
  });

/** Asks the server whether the box may go to the order, and gives it there where nobody needs to look. */
async function verificar(lectura: Lectura): Promise<boolean> {
  const { una, caja, peso } = lectura;
  const { pedido, producto } = una.estado;
  una.poner({ caja, peso, verificada: undefined, asignable: false });
  const respuesta = await una.esperar(VerificarInfoAntesAsignacion(pedido, producto.codigo, lectura));
  if (respuesta === undefined) {
    avisoVoz('Error');
    return false;
  }
  if (Array.isArray(respuesta) && respuesta.length) {
    verCandidatas(una, respuesta);
    return true;
  }
  if (typeof respuesta === 'string' || Array.isArray(respuesta)) {
    limpiar_textos(una);
    avisarError(typeof respuesta === 'string' ? respuesta : noEncontrada);
    return false;
  }
  mostrar(una, { caja, registro: respuesta });
  const automatica = esAutomatica() && !respuesta.estatus && lectura.origen !== 'manual';
  if (!automatica) return true;
  if (lectura.origen === 'GS1' && lectura.codigo !== respuesta.codigo) {
    limpiar_textos(una);
    avisarError(
      `El código de producto escaneado (${lectura.codigo}) no es igual al codigo de producto seleccionado (${respuesta.codigo})`,
    );
    return false;
  }
  return asignar_caja(una);
}

const esAutomatica = () => (sesion.leer('printCG_config') || 'auto') === 'auto';

function mostrar(una: Abierto, verificada: Verificada): void {
  una.poner({ verificada, ultima: verificada.registro, asignable: true });
  if (verificada.registro.estatus) text_voz('Alerta');
}

// Several boxes that a code may mean

const candidatas = crearVista<Candidatas & { una: Abierto }>('modal_list_cajas', ({ estado }) =>
  vistaCandidatas(estado, {
    volver: () => candidatas.cerrar(),
    tocar: (fila, caja) =>
      alternarOpciones(fila, [
        { nombre: 'Elegir', icono: Check, alTocar: () => info_caja_mult_select(estado.una, caja) },
      ]),
  }),
);

function verCandidatas(una: Abierto, cajas: Candidata[]): void {
  cerrarOpciones();
  candidatas.abrir({ una, cajas, producto: una.estado.producto });
  // Whoever reads another box doesn't want any of these.
  alLeerEn('modal_list_cajas', (leido) => {
    candidatas.cerrar();
    leer(leido);
  });
}

async function info_caja_mult_select(una: Abierto, { registro: elegida, caja }: Candidata): Promise<void> {
  cerrarOpciones();
  candidatas.cerrar();
  const respuesta = await una.esperar(AsignaciondeListadoVerificarInfoAntes(una.estado.pedido, elegida));
  if (respuesta === undefined) return;
  if (typeof respuesta !== 'string') return mostrar(una, { caja, registro: respuesta, elegida });
  limpiar_textos(una);
  avisarError(`${respuesta}!`);
}

// What happens to a box that was checked

/** Gives the box on the screen to the order and labels it. True when all of that went well. */
async function asignar_caja(una: Abierto): Promise<boolean> {
  const { verificada, asignable, pedido, producto } = una.estado;
  if (!verificada || !asignable) return false;
  const { caja, elegida, registro } = verificada;
  const fin = await una.esperar(
    elegida
      ? SeleccionarCajasdeLista(pedido, elegida, registro)
      : AsignacionCajasGenerales(pedido, producto.codigo, caja, toFixedDown(registro.pesoNeto, 2), registro),
  );
  if (fin.fin === 'dudoso' || (fin.fin === 'rechazado' && fin.sinVer)) avisarError(fin.motivo);
  else if (fin.fin === 'rechazado' && fin.motivo) rechazada(una, verificada, fin.motivo);
  if (fin.fin !== 'guardado') return false;
  if (sesion.leer('msj_audio') === 'true') text_voz(elegida ? 'ok' : 'Ok');
  else avisoResultado('success', 'La caja ha sido asignada correctamente!');
  contar(una, verificada);
  return recuperar_Info_caja(una, verificada);
}

/** Makes room for the next box, unless it is there already. */
function limpiarSi(una: Abierto, verificada: Verificada): void {
  if (una.estado.verificada === verificada) limpiar_textos(una);
}

function rechazada(una: Abierto, verificada: Verificada, motivo: string): void {
  if (verificada.elegida) {
    alerta(`${motivo}!`);
    return;
  }
  limpiarSi(una, verificada);
  avisarError(`${motivo}!`);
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
 * Fetches the box as the order has made it, and prints what is wanted of its labels. The user waits for them also when
 * the order is complete and its view closed.
 */
async function recuperar_Info_caja(una: Abierto, verificada: Verificada): Promise<boolean> {
  const { numero: caja, packing, entrada } = verificada.registro;
  const lugar = { packing, caja, empresa: una.estado.pedido.empresa };
  const tipo = entrada.startsWith('A') ? 'MA' : 'OC';
  const modulo = { vEntradaDoc: entrada, vModulo: 'CG' };
  const registro = await conEspera(() => RecuperaInfoCaja({ ...lugar, tipo }, modulo, { callada: true }));
  if (registro === undefined) {
    avisoVoz('Error');
    // The order has the box by now: nobody could assign it again to get its label.
    const aviso = `La caja #${caja} ya está en el pedido, pero le falta la etiqueta: el servidor no respondió.`;
    return (await confirmar(aviso, 'Reintentar', 'Sin etiqueta')) && recuperar_Info_caja(una, verificada);
  }
  if (typeof registro === 'string') {
    limpiarSi(una, verificada);
    avisarError(registro);
    return false;
  }
  const impresora = await impresoraPara('generales');
  if (!impresora) return false;
  const imprimir = (cuales: Etiqueta[]) =>
    botones({ ...registro, modelo: registro.modelo || '3' }, cuales, impresora, async () => {
      marcarEtiquetada(lugar, { callada: true });
      limpiarSi(una, verificada);
      return true;
    });
  // A label that didn't come out may be asked for again.
  for (
    let cuales = esAutomatica() ? opciones.Cliente : await elegirEtiquetas(caja);
    cuales;
    cuales = await elegirEtiquetas(caja)
  )
    if (await conEspera(() => imprimir(cuales))) break;
  return true;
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
        <h2>Impresion de Etiquetas</h2>
        <p>Caja # ${caja}</p>
        ${Object.keys(opciones).map((nombre) => html`<button class="cliente" value=${nombre}>${nombre}</button>`)}
        <button class="secundario" value="">No imprimir</button>
      </div>`,
      'etiquetas',
      { firme: true },
    )
  ];

async function botones(
  caja: Caja,
  cuales: Etiqueta[],
  impresora: Impresora,
  alImprimir: () => Promise<boolean>,
): Promise<boolean> {
  const ambas = cuales.length > 1;
  // Elsewhere only both together can be printed.
  if (esIOS && !ambas) return true;
  if (impresora.tipo === 'bluetooth') await sleep(ambas ? 900 : 1000);
  const enRed = imprimir_network_cajas_generales;
  return imprimirEtiquetas({ caja, cuales, impresora, pausa: 2100, enRed, alImprimir });
}
