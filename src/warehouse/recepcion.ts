import { html } from 'lit-html';
import { verProducto } from '../products/verproducto.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { parseCodBarras } from '../shell/dialogs/inspector.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { conAviso } from '../shell/escritura.ts';
import { porId } from '../shell/fragmento.ts';
import { contarEn } from '../shell/lector.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { toFixedDown } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { enFrente } from '../shell/pila.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { exigir } from '../shell/record/formulario.ts';
import { momentoDe } from '../shell/sending/envio.reglas.ts';
import { explicarFallo, momento, preguntarEnvio } from '../shell/sending/envio.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerBodegas } from './bodegas.datos.ts';
import { dejados } from './dejados.ts';
import { dosDecimales } from './ingreso.reglas.ts';
import { avisarPerdidos, avisarSinContar, lecturas } from './lecturas.ts';
import { actualizar_lotes, datos_lotes } from './lotes.ts';
import {
  type CabeceraRecepcion,
  clases,
  type Documento,
  leerCabecera,
  leerEncargados,
  leerLineas,
  nombreMoneda,
  Recep_Inven,
  textoImportacion,
  yaRecibido,
} from './recepcion.datos.ts';
import {
  cambiadas,
  conPendiente,
  contarEtiqueta,
  detalleRecepcion,
  type Linea,
  noCabe,
  seRecibio,
} from './recepcion.reglas.ts';
import {
  completa,
  elUnico,
  filaDocumento,
  hayCambios,
  type Recepcion,
  vistaRecepcion,
} from './recepcion.vistas.ts';

type Abierto = Abierta<Recepcion>;

/** What the list shows. */
let clase: (typeof clases)[number] = clases[0];

const lista = new Listado<Documento>({
  ids: {
    vista: 'modprepbusq',
    buscador: 'modrece_merca_busq',
    cuenta: 'modnum',
    lista: 'modprep_pedidos',
    indices: 'modprep_indices',
  },
  titulo: 'Recibir mercadería',
  marcador: 'Buscar Orden de compra...',
  aspectos: [enListado(filaDocumento)],
  filtro: conmutador({
    id: 'modrece_filtro',
    nombre: 'Documentos',
    opciones: clases.map(({ nombre }) => nombre),
    alElegir: radio_filtro,
  }),
  listar: () => clase.leer({}),
  buscar(texto) {
    const { porNumero, porNombre, leer } = clase;
    return leer({ [Number.isNaN(Number(texto)) ? porNombre : porNumero]: texto });
  },
  alTocar: ({ datos }) => detalles(datos),
});

function radio_filtro(cual: number): void {
  clase = clases[cual] ?? clase;
  lista.buscador.placeholder = `Buscar ${clase.nombre}...`;
  lista.buscador.ariaLabel = `Buscar ${clase.nombre}`;
  // The others don't stay under this name, even if nothing comes.
  lista.vaciar();
  lista.listar();
}

const vista = crearVista<Recepcion>('modrecep_detal', (una) =>
  vistaRecepcion(una, {
    atras,
    reintentar: () => cargar(una),
    tabs: (pestana) => tabs(una, pestana),
    cantidades: (n) => cantidades(una, n),
    vaciar: (n) => recibir(una, n, 0),
    datos_lotes: (n) => datos_lotes(lineaDe(una, n)),
    producto_detalle: (codigo) => verProducto(codigo, 'modrecep_detal'),
    parseCodBarras: () => parseCodBarras(una.estado.codigo),
    confirmar: () => confirmar(una),
  }),
);

/** Receptions that were left although they may have arrived. */
const dudosas = dejados<{ enviado: string; salio: Linea[] }>('recepciones-dejadas');

const claveDe = ({ esOrden, id }: Documento): string => `${esOrden ? 'orden' : 'factura'} ${id}`;

function detalles(documento: Documento): void {
  const ahora = new Date();
  const una = vista.abrir({
    documento,
    seriales: [],
    porContar: [],
    leidas: [],
    codigo: '',
    moneda: '',
    importacion: '',
    pestana: 0,
    leido: false,
    enviando: false,
    enviado: '',
    fecha: tiempo.fecha(ahora),
    abierta: tiempo.horas(ahora),
    hora: tiempo.horas(ahora),
    bodega: '',
    supervisor: '',
    calificador: '',
    memo: '',
    embarcacion: '',
    procedencia: '',
    externo: '',
    transporte: '',
  });
  cargar(una);
}

/** Loads what is still missing of the document. */
async function cargar(una: Abierto): Promise<void> {
  const { documento, cabecera, lineas, bodegas, supervisores, calificadores } = una.estado;
  if (!supervisores)
    cargarLista(una, 'supervisor', {
      leer: () => leerEncargados('GNSUP'),
      guardar: (leidos) => ({ supervisores: leidos }),
      inicial: elUnico,
    });
  if (!calificadores)
    cargarLista(una, 'calificador', {
      leer: () => leerEncargados('GNCAL'),
      guardar: (leidos) => ({ calificadores: leidos }),
      inicial: elUnico,
    });
  await una.esperar(
    Promise.all([
      cabecera ?? leerCabecera(documento).then((leida) => una.poner({ cabecera: leida })),
      lineas ?? cargarLineas(una),
      bodegas ??
        cargarLista(una, 'bodega', {
          leer: () => leerBodegas('VTAS'),
          guardar: (leidas) => ({ bodegas: leidas }),
        }),
    ]),
  );
  una.poner({ leido: true });
  explicar(una);
  leidos.seguir();
}

async function cargarLineas(una: Abierto): Promise<void> {
  const { documento } = una.estado;
  const [lineas, antes] = await Promise.all([leerLineas(documento), dudosas.leer(claveDe(documento))]);
  if (!lineas) return;
  const llego = antes && seRecibio(antes.salio, lineas);
  una.poner({ lineas, propuesto: lineas.map(({ recibir }) => recibir), ...(!llego && antes) });
  if (llego) avisarLlegada(documento, antes.enviado);
}

/** Tells once that a reception which was left in doubt was made: its user might make it again. */
async function avisarLlegada(documento: Documento, enviado: string): Promise<void> {
  await alerta(
    `La recepción que enviaste el ${momentoDe(enviado)} sí llegó al KIV3. Lo que recibas ahora será otra.`,
  );
  await dudosas.anotar(claveDe(documento));
}

/** Looks up what the codes of the head stand for. */
async function explicar(una: Abierto): Promise<void> {
  const { moneda, importacion } = una.estado.cabecera ?? {};
  if (moneda) nombreMoneda(moneda).then((nombre) => una.poner({ moneda: nombre }));
  if (importacion) una.poner({ importacion: await textoImportacion(importacion) });
}

/** Shows the head or the products. An invoice's products wait until its head says how they came. */
function tabs(una: Abierto, pestana: number): void {
  const { documento, memo, embarcacion, procedencia, transporte, faltas = [] } = una.estado;
  if (pestana === 1 && !documento.esOrden && completa(una.estado)) {
    const puede = exigir(una, { memo, embarcacion, procedencia, transporte });
    // What was missing once stays marked.
    una.poner({ faltas: [...faltas, ...(una.estado.faltas ?? [])] });
    if (!puede) return;
  }
  modmensajes.fn.finmensaje();
  una.poner({ pestana });
}

const lineaDe = (una: Abierto, n: number): Linea => una.estado.lineas?.[n] as Linea;

function recibir(una: Abierto, n: number, cantidad: number): void {
  const lineas = una.estado.lineas?.map((linea, m) => (m === n ? { ...linea, recibir: cantidad } : linea));
  una.poner({ lineas });
}

async function cantidades(una: Abierto, n: number): Promise<void> {
  const { recibir: inicio, nombre, unidad, cantidad } = lineaDe(una, n);
  const nueva = await teclearNumero({
    inicio: toFixedDown(inicio, 2),
    nombre,
    unidad,
    modo: 'cont_fisico',
  });
  if (nueva === undefined) return;
  const nuevas = toFixedDown(nueva, 2);
  if (nuevas <= dosDecimales(cantidad)) recibir(una, n, nuevas);
  else alerta(noCabe(cantidad));
}

/** The labels of boxes that have come. They wait while the products are on their way, or at the server. */
const leidos = lecturas(vista.actual, ({ lineas, enviando }) => !!lineas && !enviando, contar);

function contar(una: Abierto, codigos: readonly string[]): void {
  const { lineas = [], seriales, leidas } = una.estado;
  let cuenta = { lineas, seriales, leidas };
  for (const codigo of codigos) {
    const { negados, ...nueva } = contarEtiqueta(cuenta, codigo);
    cuenta = { ...cuenta, ...nueva };
    avisarSinContar(...negados);
  }
  una.poner({ ...cuenta, codigo: codigos.at(-1) ?? '' });
  mostrarLeida(una);
}

/** Brings the counted product into sight, or says what has come of it where that isn't to be seen. */
function mostrarLeida(una: Abierto): void {
  const [n] = una.estado.leidas;
  if (n === undefined) return;
  const linea = lineaDe(una, n);
  const { codigo, recibir: cantidad, unidad } = linea;
  actualizar_lotes(linea);
  porId('recep_merca_prod')?.children[n]?.scrollIntoView({ block: 'nearest' });
  if (una.estado.pestana === 1 && enFrente('modrecep_detal')) return;
  modmensajes.fn.finmensaje();
  modmensajes.fn.mensaje(`${codigo}: ${toFixedDown(cantidad, 2)} ${unidad}`, 'var(--bien)', 3000);
}

async function confirmar(una: Abierto): Promise<void> {
  if (!completa(una.estado)) {
    // The user fills in what he couldn't see until now.
    await cargar(una);
    if (completa(una.estado)) tabs(una, 0);
    return;
  }
  const { enviado, documento, salio = una.estado.lineas ?? [] } = una.estado;
  let llego = false;
  const buscar = async () => {
    llego = (await yaRecibido(documento, salio)) === true;
    return llego;
  };
  if (enviado && (await una.esperar(buscar()))) return terminar(una);
  const { bodegas, bodega } = una.estado;
  const almacen = bodegas?.find(([codigo]) => codigo === bodega)?.[1] || bodega || 'ninguno';
  const pregunta = `¿Está seguro de realizar la recepción?\n\nAlmacén: ${almacen}`;
  const respuesta = await preguntarEnvio(pregunta, enviado, buscar);
  if (respuesta === 'ya llegó') return terminar(una, llego);
  if (respuesta !== 'enviar') return;
  // What was read behind the question belongs to it.
  leidos.seguir();
  const { lineas = [] } = una.estado;
  const detalle = detalleRecepcion(lineas);
  if (!detalle.length) return alerta('Usted no ha ingresado ninguna Unidad en Recepción', 'OK');
  una.poner({ enviando: true });
  const leer = () => leerLineas(documento, { callada: true, limite: 15_000 });
  const ahora = await una.esperar(conAviso(leer));
  // What left before may have arrived behind the question.
  if (enviado && ahora && seRecibio(salio, ahora)) return terminar(una);
  const sale = conPendiente(lineas, ahora ?? (enviado ? salio : undefined));
  // Who comes back after the device ended the app must know that it left.
  una.poner({ enviado: momento(), salio: sale });
  const hecho = await una.esperar(
    conAviso(async () => {
      await enCurso.alDia();
      const hecho = await Recep_Inven(cabeceraRecepcion(una.estado), detalle);
      // The answer may be lost, or that of a second request of the browser's own.
      const preguntar = hecho.fin === 'rechazado' ? hecho.motivo !== '' : hecho.fin === 'sin respuesta';
      return { ...hecho, llego: preguntar && (await yaRecibido(documento, sale)) };
    }),
  );
  if (hecho.fin === 'aceptado' || hecho.llego) return terminar(una);
  // A refusal says nothing of an earlier attempt, which may have arrived all the same.
  una.poner({
    enviando: false,
    ...(hecho.enviado ? { enviado: hecho.enviado } : { enviado, salio }),
  });
  leidos.seguir();
  await explicarFallo(hecho, { boton: 'OK' });
}

/** The reception is made, as the server says, or its user who found it there. */
async function terminar(una: Abierto, loDice = true): Promise<void> {
  await dudosas.anotar(claveDe(una.estado.documento));
  await enCurso.soltar();
  if (loDice) await alerta('¡La recepción ha sido creada correctamente!', 'OK');
  await empezarDeNuevo(una);
}

/** The page starts afresh. What was counted since the reception left is in none, and its user hears of it. */
async function empezarDeNuevo({ estado }: Abierto): Promise<void> {
  const { lineas = [], salio = lineas, porContar } = estado;
  await Promise.all([
    avisarSinContar(...cambiadas(salio, lineas)),
    avisarPerdidos(porContar, 'Leídos después de enviarla. No están en la recepción; cuéntalos aparte:'),
  ]);
  location.reload();
}

const cabeceraRecepcion = (uno: Recepcion): CabeceraRecepcion => ({
  opcion: uno.documento.esOrden ? 1 : 0,
  id_consu: ' ',
  doc_num: uno.documento.numero,
  prov_cod: uno.documento.codigo,
  fec_rec: uno.fecha,
  suc_ori: sesion.leer('id_suc_kiv'),
  bod_cod: uno.bodega,
  memo: uno.memo,
  hor_rec: uno.hora,
  nom_emb: uno.embarcacion,
  proc: uno.procedencia,
  cod_cal: uno.calificador,
  rec_ext: uno.externo,
  chof: uno.transporte,
  cod_sup: uno.supervisor,
});

/** What was counted outlives the app and the session that it was counted in. */
const enCurso = borrador<Recepcion>('recepcion', 'id_emp_kiv', 'id_suc_kiv').mantener(vista);

/** Closes the document. What was counted or typed is lost only when the user says so. */
async function atras(): Promise<boolean> {
  const una = vista.actual();
  if (!una) return true;
  if (hayCambios(una.estado) && !(await dejarCambios())) return false;
  const { documento, lineas, enviado, salio, porContar } = una.estado;
  // It closes at once: a code that is read now would count for nobody.
  await Promise.all([
    lineas && dudosas.anotar(claveDe(documento), enviado && salio ? { enviado, salio } : undefined),
    enCurso.soltar(),
  ]);
  await avisarPerdidos(porContar);
  return true;
}

async function seguir(): Promise<void> {
  const recepcion = await enCurso.retomar();
  if (!recepcion || vista.actual()) return;
  modmensajes.fn.mensaje('Sigue donde te quedaste', 'var(--bien)', 4000);
  await cargar(vista.abrir({ ...recepcion, enviando: false }));
}

pantalla(html`${lista.vista}`, () => {
  alSalir(atras);
  for (const una of ['modrecep_detal', 'modo_datos_lotes', 'modinv_detalles'])
    contarEn(una, leidos.leer, leidos.seguir);
  lista.listar();
  seguir();
});
