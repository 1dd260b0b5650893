import './monitor.css';
import { esIOS } from '../platform/dispositivo.ts';
import { alerta, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { parseCodBarras } from '../shell/dialogs/inspector.ts';
import { calificar, teclearNumero, teclearTexto } from '../shell/dialogs/modnumerico.ts';
import { alLeerEn } from '../shell/lector.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import {
  guardarCalidad,
  type LugarCaja,
  marcarEtiquetada,
  noEncontrada,
  RecuperaInfoCaja,
  type TipoDoc,
} from './caja.datos.ts';
import { cajaLeida, etiquetaLeida, type ModoLectura, modosLectura } from './codigos.reglas.ts';
import { avisarError, type Etiqueta, impresoraPara, imprimirEtiquetas } from './impresion.ts';
import { porTurnos } from './lecturas.ts';
import { printer_data_masivo } from './masiva.ts';
import type { Packing } from './monitor.datos.ts';
import {
  type CajaCargada,
  calidadDe,
  conEtiquetaCliente,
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
    comentar: (comentario) => una.poner({ calidad: { ...una.estado.calidad, comentario } }),
    confirmar: () => confirmar(una),
    botones: (cual) => botones(una, cual),
    printer_data_masivo: () =>
      printer_data_masivo({ ...una.estado, alMarcar: (caja) => limpiarSi(una, caja) }),
  }),
);

/** What the user wants of every box, until he leaves the page. */
let accion: Accion = '';

function abrir(estado: Partial<Monitor> & Pick<Monitor, 'titulo' | 'tipo'>): void {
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
    ...estado,
  });
  alLeerEn('moni_detalle', leer);
}

/** The monitor of the packing line. */
export const modmoni_line = {
  /** Opens a packing, whose boxes are then read one after the other. */
  detalles(uno: Packing, tipo: TipoDoc): void {
    const packing = tipo === 'OC' ? uno.packing : uno.movimiento;
    const { empresa, masiva, plantilla } = uno;
    abrir({ titulo: `Packing # ${packing}`, tipo, packing, empresa, masiva, plantilla });
  },

  /** Shows the box of each label that is read, whatever packing it belongs to. */
  consultar: (): void => abrir({ titulo: 'Consulta de Caja', tipo: 'OC', consulta: true }),
};

const modoActual = () => sesion.leer('modo_scan') as ModoLectura;

const rotulosModo = [
  'Escanear Código de Barras Gs1-128',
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
  if (una.estado.consulta) {
    const { packing, caja } = etiquetaLeida(leido);
    buscar(una, leido, caja, String(packing));
  } else buscar(una, leido, cajaLeida(leido, una.estado.plantilla, modoActual()));
}

const enTurno = porTurnos();

/** Looks for the box that a code stands on, or that somebody typed. Some codes name its packing themselves. */
const buscar = (una: Abierto, leido: string, caja: string, packing?: string): Promise<void> =>
  enTurno(leido, async () => {
    if (una !== vista.actual()) return true;
    if (!caja) {
      avisarError('AI Invalido!');
      return false;
    }
    if (packing) una.poner({ packing, empresa: sesion.leer('id_emp_kiv') });
    return key_press(una, caja);
  });

/** Looks a box up and does with it what the line does with every box. True when all of it went well. */
async function key_press(una: Abierto, caja: string): Promise<boolean> {
  const { packing, empresa, tipo, consulta } = una.estado;
  una.poner({ buscada: caja });
  const registro = await una.esperar(RecuperaInfoCaja({ packing, caja, empresa, tipo }));
  una.poner({ buscada: '' });
  if (registro === undefined) return false;
  if (registro === noEncontrada) {
    una.poner(sinCaja);
    alerta(` No se encontró la caja #${caja}!`);
    return false;
  }
  if (typeof registro === 'string') {
    avisarError(registro);
    return false;
  }
  const cargada = { packing: packingDe(registro, tipo, packing), caja, empresa, tipo, registro };
  una.poner({
    packing: cargada.packing || packing,
    cargada,
    calidad: calidadDe(registro),
    resumen: registro,
    activos: true,
    ...(consulta && { titulo: `Consulta de Caja # ${caja}` }),
  });
  return consulta || seguir(una, cargada);
}

/** What follows by itself once a box is found. */
async function seguir(una: Abierto, cargada: CajaCargada): Promise<boolean> {
  const { accion } = una.estado;
  if (accion === '02') return marcar(una, { ...cargada, caja: cargada.registro.numero || cargada.caja });
  const automatica = (sesion.leer('printML_config') || 'auto') === 'auto';
  if (esIOS || (!automatica && accion !== '01')) return true;
  if (!cajaEnVista(una)) return false;
  return imprimir(
    una,
    cargada,
    conEtiquetaCliente(cargada.registro) ? ['principal', 'cliente'] : ['principal'],
  );
}

const sinCaja = { cargada: undefined, calidad: sinCalidad, activos: false };

const limpiar_form = (una: Abierto): void => una.poner({ ...sinCaja, leido: '' });

/** Makes room for the next box, unless another one is there already or something about this one isn't stored yet. */
function limpiarSi(una: Abierto, caja: LugarCaja): void {
  const { cargada, calidad } = una.estado;
  const esMisma = (['packing', 'empresa', 'tipo'] as const).every(
    (parte) => cargada?.[parte] === caja[parte],
  );
  if (!cargada || !esMisma || Number(cargada.caja) !== Number(caja.caja)) return;
  if (!sinGuardar(cargada.registro, calidad)) limpiar_form(una);
}

/** Notes on the server that a box was labelled or read. */
async function marcar(una: Abierto, caja: LugarCaja): Promise<boolean> {
  const respuesta = await marcarEtiquetada(caja, { callada: true });
  if (respuesta === 'OK') limpiarSi(una, caja);
  else rechazada(una, respuesta ?? `El servidor no respondió: la caja #${caja.caja} no quedó anotada.`);
  return respuesta === 'OK';
}

function rechazada(una: Abierto, motivo: string): void {
  avisarError(motivo);
  una.poner({ activos: false });
}

/** The box on the screen. Without one the user is told. */
function cajaEnVista(una: Abierto): CajaCargada | undefined {
  const { cargada } = una.estado;
  if (cargada?.registro.producto) return cargada;
  alerta('No ha ingresado o Escaneado caja!').then(() => una.poner({ activos: false }));
  return undefined;
}

/** Stores what was written about the box. It stays on the screen until the server has it. */
async function confirmar(una: Abierto): Promise<void> {
  const cargada = cajaEnVista(una);
  if (!cargada) return;
  const { calidad } = una.estado;
  const guardada = await una.guardar(async () => {
    const respuesta = await guardarCalidad(cargada, cargada.registro, calidad);
    if (respuesta && respuesta !== 'OK') rechazada(una, respuesta);
    return respuesta === 'OK';
  });
  if (guardada && una.estado.cargada === cargada) limpiar_form(una);
}

const porBoton: Etiqueta[][] = [['principal'], ['cliente'], ['principal', 'cliente']];

/** Prints the label of the box, that of its customer, or both. */
function botones(una: Abierto, cual: 0 | 1 | 2): void {
  const cargada = cajaEnVista(una);
  // Elsewhere only both together can be printed.
  if (cargada && (!esIOS || cual === 2))
    enTurno(`etiqueta ${cual}`, () => imprimir(una, cargada, porBoton[cual] ?? [], 3000));
}

const imprimir = (una: Abierto, cargada: CajaCargada, cuales: Etiqueta[], pausa = 0): Promise<boolean> =>
  una.esperar(
    impresoraPara(una.estado.consulta ? 'consult_cajas' : 'line_indv').then(
      async (impresora) =>
        impresora !== undefined &&
        imprimirEtiquetas({
          caja: paraEtiqueta(cargada),
          cuales,
          impresora,
          pausa,
          // The next box needn't wait for it.
          async alImprimir() {
            marcar(una, cargada);
            return true;
          },
        }),
    ),
  );

/** The keypads for the numbers of the box. */
async function calculator(una: Abierto, celda: 'caja' | 'temperatura' | 'pesoVerificado'): Promise<void> {
  if (celda === 'caja') {
    const caja = await teclearTexto({ inicio: una.estado.cargada?.caja ?? '', unidad: 'Caja #' });
    if (caja !== undefined) buscar(una, caja, caja);
    return;
  }
  if (!cajaEnVista(una)) return;
  const { calidad } = una.estado;
  const unidad = celda === 'temperatura' ? 'Temperatura' : 'Peso Verificado';
  const numero = await teclearNumero({ inicio: calidad[celda], unidad });
  if (numero !== undefined) una.poner({ calidad: { ...una.estado.calidad, [celda]: String(numero) } });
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
  una.poner({ calidad: { ...una.estado.calidad, calificacion }, resumen: { ...registro, calificacion } });
}
