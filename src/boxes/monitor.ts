import './monitor.css';
import { esIOS } from '../platform/dispositivo.ts';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, hojaAcciones, confirmar as preguntar } from '../shell/dialogs/dialogos.ts';
import { parseCodBarras } from '../shell/dialogs/inspector.ts';
import { calificar, teclearNumero, teclearTexto } from '../shell/dialogs/modnumerico.ts';
import { conAviso, decir } from '../shell/escritura.ts';
import { alLeerEn } from '../shell/lector.ts';
import { avisarImpresa } from '../shell/printing/etiquetas.ts';
import { cambiosDe, sinEnviar } from '../shell/record/edicion.reglas.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { avisoVoz } from '../shell/voz.ts';
import {
  type Calidad,
  guardarCalidad,
  type LugarCaja,
  marcarEtiquetada,
  noEncontrada,
  RecuperaInfoCaja,
  type TipoDoc,
} from './caja.datos.ts';
import { cajaLeida, esDeProducto, etiquetaLeida, type ModoLectura, modosLectura } from './codigos.reglas.ts';
import {
  avisarError,
  comoAsignarla,
  type Etiqueta,
  impresoraPara,
  imprimirEtiquetas,
  loQueFalta,
  nombreCodigo,
  sinImpresora,
} from './impresion.ts';
import { leerTodoEn, porTurnos } from './lecturas.ts';
import { etiquetada, printer_data_masivo } from './masiva.ts';
import type { Packing } from './monitor.datos.ts';
import {
  type CajaCargada,
  calidadDe,
  conEtiquetaCliente,
  esMisma,
  esPropia,
  type Faltante,
  type Lectura,
  mismaCaja,
  packingDe,
  paraEtiqueta,
  sinGuardar,
} from './monitor.reglas.ts';
import { type Accion, type Monitor, vistaMonitor } from './monitor.vistas.ts';

type Abierto = Abierta<Monitor>;

const sinCalidad = { calificacion: '', comentario: '', temperatura: '', pesoVerificado: '' };

const vista = crearVista<Monitor>('moni_detalle', (una) =>
  vistaMonitor(una.estado, {
    ...(!una.estado.consulta && { atras: () => vista.cerrar() }),
    tabs: (pestana) => una.poner({ pestana }),
    check_modo_barcode: () => check_modo_barcode(una),
    parseCodBarras: () => parseCodBarras(una.estado.leido, 'Error'),
    elegirTipo: (tipo) => una.poner({ tipo }),
    elegirAccion(elegida) {
      accion = elegida;
      una.poner({ accion });
    },
    calculator: (celda) => calculator(una, celda),
    calculator_calif: () => calculator_calif(una),
    comentar: (comentario) => escribir(una, { comentario }),
    confirmar: () => confirmar(una),
    botones: (cual) => botones(una, cual),
    repetir: (uno) => repetir(una, uno),
    quitar: (uno) => quitar(una, uno),
    ver: (caja) => buscar(una, { leido: caja, caja, soloVer: true }),
    olvidar: (caja) => olvidar(una, caja),
    printer_data_masivo: () =>
      printer_data_masivo({
        ...una.estado,
        anotar: (lugar) => anotarDeCorrida(una, lugar),
      }),
  }),
);

/** What the user wants of every box, until he leaves the page. */
let accion: Accion = '';

const abrir = (estado: Partial<Monitor> & Pick<Monitor, 'titulo' | 'tipo'>): Abierto =>
  vista.abrir({
    consulta: false,
    packing: '',
    empresa: '',
    plantilla: '',
    masiva: '',
    pestana: 0,
    accion,
    leido: '',
    buscada: '',
    calidad: sinCalidad,
    activos: false,
    numeros: [],
    ajenos: [],
    faltantes: [],
    escritas: {},
    ...estado,
  });

const cuidar = conBorrador<Pick<Monitor, 'faltantes' | 'escritas'>>('packing');

/** The monitor of the packing line. */
export const modmoni_line = {
  /** Opens a packing, whose boxes are then read one after the other. */
  detalles(uno: Packing, tipo: TipoDoc): void {
    const packing = tipo === 'OC' ? uno.packing : uno.movimiento;
    const { empresa, masiva, plantilla } = uno;
    const titulo = `Packing # ${packing}`;
    const numeros = [uno.packing, uno.movimiento].map(Number);
    const una = abrir({ titulo, tipo, packing, empresa, masiva, plantilla, numeros });
    leerTodoEn('moni_detalle', leer);
    cuidar({
      registro: [tipo, empresa, packing].join(' '),
      titulo,
      leer() {
        const { faltantes, escritas } = una.estado;
        return faltantes.length || Object.keys(escritas).length ? { faltantes, escritas } : undefined;
      },
      poner({ faltantes, escritas }) {
        const deAntes = faltantes
          // Once codes were kept that name no box.
          .filter(({ caja }) => caja)
          .map((otro) => ({ ...otro, motivo: otro.motivo || 'Revisa si tiene su etiqueta' }));
        una.poner({
          faltantes: [...deAntes, ...una.estado.faltantes],
          escritas: { ...escritas, ...una.estado.escritas },
        });
        anotarOtra(una);
      },
    });
  },

  /** Shows the box of each label that is read, whatever packing it belongs to. */
  consultar(): void {
    abrir({ titulo: 'Consulta de Caja', tipo: 'OC', consulta: true });
    alLeerEn('moni_detalle', leer);
  },
};

const modoActual = () => sesion.leer('modo_scan') as ModoLectura;

const rotulosModo = [
  'Escanear Código de Barras GS1-128',
  'Escanear número de Caja (Total)',
  'Escanear número de Caja (4 Dígitos)',
];

async function check_modo_barcode({ estado: { consulta } }: Abierto): Promise<void> {
  const elegido = await hojaAcciones(
    '',
    rotulosModo.slice(0, consulta ? 1 : undefined),
    consulta ? 0 : modosLectura.indexOf(modoActual()),
  );
  const modo = modosLectura[elegido ?? -1];
  if (modo) sesion.escribir('modo_scan', modo);
}

/** A code that the line's reader has read. */
function leer(leido: string): void {
  const una = vista.actual();
  if (!una) return;
  una.poner({ leido });
  const { consulta, plantilla } = una.estado;
  buscar(una, { leido, ...(consulta ? etiquetaLeida(leido) : cajaLeida(leido, plantilla, modoActual())) });
}

const enTurno = porTurnos();

/** Looks for the box that a code stands on, or that somebody typed. It's noted first: its turn may be long in coming. */
function buscar(una: Abierto, lectura: Lectura): void {
  apuntar(una, { ...lectura, motivo: '' });
  enTurno(lectura.leido, async () => {
    // It waits for the next time that its packing is opened.
    if (una !== vista.actual()) return true;
    const motivo = await key_press(una, lectura);
    if (motivo) apuntar(una, { ...lectura, motivo });
    return !motivo;
  });
}

/** What is noted of a box. */
const notaDe = ({ estado }: Abierto, lectura: Lectura): Faltante | undefined =>
  estado.faltantes.find((otro) => esMisma(estado, otro, lectura));

/** Notes what a box lacks, in place of what was known of it. A code that names none is only told. */
function apuntar(una: Abierto, uno: Partial<Faltante> & Lectura): void {
  const { faltantes, consulta } = una.estado;
  if (consulta || !uno.caja) return;
  const antes = notaDe(una, uno);
  const nuevo = { motivo: '', ...antes, ...uno };
  una.poner({
    faltantes: antes ? faltantes.map((otro) => (otro === antes ? nuevo : otro)) : [...faltantes, nuevo],
  });
}

/** The line is done with a box. */
const quitar = (una: Abierto, lectura: Lectura): void =>
  una.poner({ faltantes: una.estado.faltantes.filter((otro) => !esMisma(una.estado, otro, lectura)) });

/**
 * Tells that a box has no place here. That is noted only until the user says that he has read it: until then many may have
 * come at once. The code of a product goes with its notice.
 */
function rechazar(una: Abierto, lectura: Lectura, dicho: string, motivo = dicho): string {
  const { leido: codigo, caja } = lectura;
  const deProducto = esDeProducto(codigo);
  avisarError(dicho, caja && !deProducto ? `Caja #${caja}` : nombreCodigo(codigo)).then((leido) => {
    if ((leido || deProducto) && notaDe(una, lectura)?.motivo === motivo) quitar(una, lectura);
  });
  return motivo;
}

/** Looks a box up and does with it what the line does with every box. The result is what went wrong, if anything did. */
async function key_press(una: Abierto, lectura: Lectura): Promise<string> {
  const { caja, soloVer } = lectura;
  const { tipo, consulta } = una.estado;
  if (!caja) return rechazar(una, lectura, '¡AI inválido!');
  if (consulta) una.poner({ packing: String(lectura.packing), empresa: sesion.leer('id_emp_kiv') });
  const { packing, empresa } = una.estado;
  una.poner({ buscada: caja });
  const registro = await una.esperar(RecuperaInfoCaja({ packing, caja, empresa, tipo }));
  una.poner({ buscada: '' });
  if (registro === undefined) {
    avisoVoz('Error');
    return 'El servidor no respondió';
  }
  if (registro === noEncontrada) {
    una.poner(sinCaja);
    return esPropia(una.estado, lectura)
      ? rechazar(una, lectura, `¡No se encontró la caja #${caja}!`, 'No se encontró')
      : rechazar(una, lectura, `No se encontró: su etiqueta es del packing ${lectura.packing}`);
  }
  if (typeof registro === 'string') return rechazar(una, lectura, registro);
  if (!consulta && !esPropia(una.estado, lectura, registro)) return rechazarAjena(una, lectura);
  const suyo = packingDe(registro, tipo, packing);
  const cargada = { packing: suyo, caja, empresa, tipo, registro, lectura };
  const escrita = una.estado.escritas[caja];
  una.poner({
    packing: suyo || packing,
    cargada,
    calidad: { ...calidadDe(registro), ...escrita },
    resumen: { ...registro, ...escrita },
    activos: true,
  });
  if (!consulta && !soloVer) return seguir(una, cargada);
  quitar(una, lectura);
  return '';
}

/**
 * A box whose label names another packing. Its number says nothing here, so nothing happens to it until the user says that
 * those boxes belong to this packing. He is asked once, and the line goes on meanwhile.
 */
function rechazarAjena(una: Abierto, lectura: Lectura): string {
  const { caja, packing: suyo = 0 } = lectura;
  const { titulo, ajenos } = una.estado;
  const motivo = `Su etiqueta es del packing ${suyo}`;
  if (ajenos.includes(suyo)) return rechazar(una, lectura, motivo);
  avisoVoz('Error');
  una.poner({ ajenos: [...ajenos, suyo] });
  const pregunta = `La caja #${caja} tiene etiqueta del packing ${suyo}.\nAquí está abierto: ${titulo}.\n¿Las cajas del ${suyo} son de este packing?`;
  preguntar(pregunta, 'Sí', 'No', { alPaso: true }).then((si) => {
    if (!si) return quitar(una, lectura);
    una.poner({ numeros: [...una.estado.numeros, suyo] });
    for (const otra of una.estado.faltantes) if (otra.packing === suyo) repetir(una, otra);
  });
  return motivo;
}

/** What follows by itself once a box is found. */
async function seguir(una: Abierto, cargada: CajaCargada): Promise<string> {
  const { accion } = una.estado;
  const { lectura, registro } = cargada;
  if (accion === '02') {
    anotarAparte(una, lectura, { ...cargada, caja: registro.numero || cargada.caja });
    return '';
  }
  const automatica = (sesion.leer('printML_config') || 'auto') === 'auto';
  if (esIOS || (!automatica && accion !== '01')) {
    quitar(una, lectura);
    return '';
  }
  if (!cajaEnVista(una)) return 'Le falta el producto';
  const suyas: Etiqueta[] = conEtiquetaCliente(registro) ? ['principal', 'cliente'] : ['principal'];
  // A label that is out already could end up on another box.
  return imprimir(una, cargada, notaDe(una, lectura)?.etiquetas ?? suyas);
}

const sinCaja = { cargada: undefined, calidad: sinCalidad, activos: false };

const limpiar_form = (una: Abierto): void => una.poner({ ...sinCaja, leido: '' });

/** Makes room for the next box, unless another one is there already or something about this one isn't stored yet. */
function limpiarSi(una: Abierto, caja: LugarCaja): void {
  const { cargada, calidad } = una.estado;
  if (!cargada || !mismaCaja(cargada.caja, caja.caja) || sinGuardar(cargada.registro, calidad)) return;
  const lugar = ['packing', 'empresa', 'tipo'] as const;
  if (lugar.every((parte) => cargada[parte] === caja[parte])) limpiar_form(una);
}

/**
 * Has the server note that a box was labelled or read; what gets no answer is sent again later. The result is what the user
 * must hear of it: who has the label in his hand needn't care for an answer that is late.
 */
async function anotar(
  una: Abierto,
  lectura: Lectura,
  lugar: LugarCaja,
  conEtiqueta: boolean,
): Promise<string> {
  const sinAnotar = { lugar, conEtiqueta, rechazada: false };
  apuntar(una, { ...lectura, motivo: '', etiquetas: undefined, sinAnotar });
  const respuesta = await marcarEtiquetada(lugar);
  if (respuesta === 'OK') {
    quitar(una, lectura);
    limpiarSi(una, lugar);
    anotarOtra(una);
    return '';
  }
  const motivo = respuesta ?? 'El servidor no respondió';
  apuntar(una, {
    ...lectura,
    motivo: conEtiqueta ? `Impresa, pero sin anotar: ${motivo}` : motivo,
    sinAnotar: { ...sinAnotar, rechazada: respuesta !== undefined },
  });
  return respuesta || !conEtiqueta ? motivo : '';
}

/** The same for a box of a run, which prints no customer's labels: one that is missing still is. */
async function anotarDeCorrida(una: Abierto, lugar: LugarCaja): Promise<string> {
  const lectura = { leido: lugar.caja, caja: lugar.caja };
  const falta = notaDe(una, lectura)?.etiquetas?.includes('cliente');
  const motivo = await anotar(una, lectura, lugar, true);
  if (falta)
    apuntar(una, {
      ...lectura,
      motivo: loQueFalta(['cliente']),
      etiquetas: ['cliente'],
      sinAnotar: undefined,
    });
  return motivo;
}

/** The same for a single box, beside the line's work. */
async function anotarAparte(
  una: Abierto,
  lectura: Lectura,
  lugar: LugarCaja,
  conEtiqueta = false,
): Promise<void> {
  const motivo = await anotar(una, lectura, lugar, conEtiqueta);
  if (motivo) avisarError(motivo, `La caja #${lugar.caja} no quedó anotada.`);
}

/** Now that the server answers, it gets the next one of those that it didn't hear of. */
function anotarOtra(una: Abierto): void {
  const otra = una.estado.faltantes.find(({ sinAnotar, motivo }) => motivo && sinAnotar?.rechazada === false);
  if (otra) repetir(una, otra);
}

/** Does what a box still lacks. */
function repetir(una: Abierto, uno: Faltante): void {
  const { motivo, etiquetas, sinAnotar, ...lectura } = uno;
  if (sinAnotar) return void anotarAparte(una, lectura, sinAnotar.lugar, sinAnotar.conEtiqueta);
  // Whoever asks for it again may be asked again.
  una.poner({ ajenos: una.estado.ajenos.filter((suyo) => suyo !== uno.packing) });
  buscar(una, lectura);
}

/** The box on the screen. Without one the user is told. */
function cajaEnVista(una: Abierto): CajaCargada | undefined {
  const { cargada } = una.estado;
  if (cargada?.registro.producto) return cargada;
  alerta('¡No ha ingresado o escaneado la caja!').then(() => una.poner({ activos: false }));
  return undefined;
}

/** Takes what is written about the box on the screen. It waits for its box also while others are read. */
function escribir(una: Abierto, cambios: Partial<Calidad>): void {
  const { cargada, calidad: antes, escritas } = una.estado;
  if (!cargada) return;
  const calidad = { ...antes, ...cambios };
  // The other values may be a colleague's by the time that this is stored.
  const suyas = cambiosDe({ ...calidad, ...sinEnviar, guardado: calidadDe(cargada.registro) });
  una.poner({ calidad, escritas: { ...escritas, [cargada.caja]: suyas } });
  if (!sinGuardar(cargada.registro, calidad)) olvidar(una, cargada.caja);
}

/** Nothing about the box waits to be stored any more. */
function olvidar(una: Abierto, caja: string): void {
  const { [caja]: _, ...escritas } = una.estado.escritas;
  una.poner({ escritas });
}

/** Stores what was written about the box. It stays on the screen until the server has it. */
async function confirmar(una: Abierto): Promise<void> {
  const cargada = cajaEnVista(una);
  if (!cargada) return;
  const { calidad } = una.estado;
  const guardada = await una.guardar(async () => {
    const fin = await conAviso(() => guardarCalidad(cargada, cargada.registro, calidad));
    if (fin.fin !== 'rechazado' || fin.sinVer || !fin.motivo) return decir(fin);
    avisarError(fin.motivo);
    una.poner({ activos: false });
    return false;
  });
  if (!guardada) return;
  olvidar(una, cargada.caja);
  if (una.estado.cargada === cargada) limpiar_form(una);
}

const porBoton: Etiqueta[][] = [['principal'], ['cliente'], ['principal', 'cliente']];

/** Prints the label of the box, that of its customer, or both. */
function botones(una: Abierto, cual: 0 | 1 | 2): void {
  const cargada = cajaEnVista(una);
  // An iPhone prints only both together.
  if (cargada && (!esIOS || cual === 2))
    enTurno(`etiqueta ${cual}`, async () => !(await imprimir(una, cargada, porBoton[cual] ?? [], 3000)));
}

/** Prints labels of a box. The result is what went wrong, if anything did; the box stays until all that it needs are out. */
async function imprimir(
  una: Abierto,
  cargada: CajaCargada,
  cuales: Etiqueta[],
  pausa?: number,
): Promise<string> {
  const { lectura, caja } = cargada;
  const impresora = await una.esperar(impresoraPara(una.estado.consulta ? 'consult_cajas' : 'line_indv'));
  if (!impresora) {
    avisarError(sinImpresora, comoAsignarla);
    return sinImpresora;
  }
  const { impresas, fallo } = await una.esperar(
    imprimirEtiquetas({ caja: paraEtiqueta(cargada), cuales, impresora, pausa }),
  );
  if (impresas.includes('principal')) etiquetada(una.estado, caja);
  const antes = notaDe(una, lectura)?.etiquetas ?? [];
  const etiquetas = [...new Set([...antes, ...cuales])].filter((cual) => !impresas.includes(cual));
  if (etiquetas.length) {
    const falta = loQueFalta(etiquetas, fallo);
    apuntar(una, { ...lectura, motivo: falta, etiquetas });
    avisarError(fallo?.motivo ?? falta, `Caja #${caja}. ${falta}`);
    return falta;
  }
  avisarImpresa();
  anotarAparte(una, lectura, cargada, true);
  limpiarSi(una, cargada);
  return '';
}

/** The keypads for the numbers of the box. */
async function calculator(una: Abierto, celda: 'caja' | 'temperatura' | 'pesoVerificado'): Promise<void> {
  if (celda === 'caja') {
    const caja = await teclearTexto({ inicio: una.estado.cargada?.caja ?? '', unidad: 'Caja #' });
    if (caja !== undefined) buscar(una, { leido: caja, caja });
    return;
  }
  if (!cajaEnVista(una)) return;
  const { calidad } = una.estado;
  const unidad = celda === 'temperatura' ? 'Temperatura' : 'Peso Verificado';
  const numero = await teclearNumero({ inicio: calidad[celda], unidad });
  if (numero !== undefined) escribir(una, { [celda]: String(numero) });
}

async function calculator_calif(una: Abierto): Promise<void> {
  const cargada = cajaEnVista(una);
  if (!cargada) return;
  const { registro } = cargada;
  const calificacion = await calificar(
    una.estado.calidad.calificacion,
    'Calificación',
    registro.calificaciones,
  );
  if (calificacion === undefined) return;
  escribir(una, { calificacion });
  una.poner({ resumen: { ...registro, calificacion } });
}
