import { impresoraPrueba } from '../entorno.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { cerrarVista } from '../shell/pila.ts';
import { hayRecibos } from '../shell/printing/recibos.ts';
import { monit_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { type Acciones, type Ajustes, vistaOpciones } from './opciones.vistas.ts';

/** Reports that one of the settings was opened. */
export function registrar(codigo: string): void {
  sesion.escribir('acceso', codigo);
  monit_navegacion('');
}

/** Local databases fail as a whole, when the device has no room or another copy of the app holds them. */
export function avisarSinDatos(error: unknown): void {
  console.warn('datos locales:', error);
  alerta(
    'Este aparato no puede usar sus datos. Si está lleno, borra fotos o videos. Si no, cierra la aplicación, ábrela e inténtalo de nuevo.',
  );
}

/** The printer that test labels go to. */
export const direccionPrueba = (): string => sesion.leer('impresora_prueba') || impresoraPrueba;

function ajustes(): Ajustes {
  const { edicion } = edicionActual();
  return {
    lugar: [sesion.leer('name_suc_kiv'), sesion.leer('name_emp_kiv')].filter(Boolean).join(' · '),
    impresoraRecibos: sesion.leer('impresora'),
    impresoraPrueba: direccionPrueba(),
    voz: sesion.leer('msj_audio') === 'true',
    almacenes: edicion === 'warehouses',
    inicial: edicion === 'entry',
    recibos: hayRecibos(),
  };
}

const menu = crearVista<Ajustes & { hacer: Acciones }>('opciones2', ({ estado }) =>
  vistaOpciones(estado, estado.hacer),
);

export const verMenu = (hacer: Acciones): unknown => menu.abrir({ ...ajustes(), hacer });

export const actualizarMenu = (): void => menu.actual()?.poner(ajustes());

/** Leaves one of the views that the menu opens. */
export function toop(vista: string): void {
  cerrarVista(vista);
  actualizarMenu();
}
