import { puente } from '../platform/puente.ts';
import { normalizar } from '../platform/red.ts';
import { alerta, avisoResultado, confirmar, pedirTexto } from '../shell/dialogs/dialogos.ts';
import { conEspera } from '../shell/espera.ts';
import { cambiarA } from '../shell/pagina.ts';
import { avisarImpresa, direccionImpresion, imprimirEtiqueta } from '../shell/printing/etiquetas.ts';
import {
  agregarDeRed,
  agregarVinculadas,
  borrarImpresoras,
  config_printer,
  delete_printer,
  impresoras,
} from '../shell/printing/impresoras.ts';
import { sesion } from '../shell/sesion.ts';
import { traer } from '../shell/traer.ts';
import { crearVista } from '../shell/vista.ts';
import { etiquetaPrueba } from './impresoras.reglas.ts';
import {
  type Impresion,
  modulos,
  type Registro,
  vistaImpresion,
  vistaImpresoras,
} from './impresoras.vistas.ts';
import { actualizarMenu, avisarSinDatos, direccionPrueba, registrar, toop } from './menu.ts';

/** What the paired devices are called: the registry knows only their addresses. */
const nombres: Record<string, string> = {};

/** Takes in the printers that an Android phone is paired with. */
export async function registrarVinculadas(): Promise<void> {
  const dispositivos = await puente?.bluetooth?.vinculados
    ?.listar()
    .catch(({ message }: Error) => void alerta(message));
  if (!dispositivos) return;
  for (const { nombre, direccion } of dispositivos) nombres[direccion] = nombre;
  await agregarVinculadas(dispositivos).catch((error) => console.warn('impresoras:', error));
}

const vista = crearVista<Registro>('impresoras', ({ estado }) =>
  vistaImpresoras(estado, {
    volver: () => toop('impresoras'),
    delete_printer: (uso, id) => cambiar(() => delete_printer(uso, id)),
    conf_printer_network,
    borrar_conf,
    cambiarServidor,
    cambiarPrueba,
  }),
);

const direcciones = () => ({ servidor: direccionImpresion(), prueba: direccionPrueba() });

export async function conf_impresora(): Promise<void> {
  registrar('ConfPrintML');
  const una = vista.abrir({ ...direcciones(), nombres });
  try {
    una.poner({ impresoras: await una.esperar(impresoras()) });
    await hacerArrastrables();
  } catch (error) {
    avisarSinDatos(error);
  }
}

/** Does a change of the registry and shows what it holds then. */
async function cambiar(cambio: () => Promise<void>): Promise<void> {
  const una = vista.actual();
  await una?.esperar(
    cambio()
      .then(impresoras)
      .then((todas) => una.poner({ impresoras: todas }))
      .catch(avisarSinDatos),
  );
}

let arrastrables = false;

/** A card goes back to its place when it's dropped; where it stands from then on is what the registry says. */
async function hacerArrastrables(): Promise<void> {
  if (arrastrables) return;
  arrastrables = true;
  const kit = await traer(() => import('sortablejs'), { velo: false });
  arrastrables = kit !== undefined;
  let siguiente: Node | null;
  for (const lista of document.querySelectorAll<HTMLElement>('#impresoras .impresoras'))
    kit?.default.create(lista, {
      group: 'impresoras',
      handle: '.asa',
      sort: false,
      forceFallback: true,
      fallbackOnBody: true,
      fallbackClass: 'arrastrada',
      ghostClass: 'lugar-libre',
      onStart({ item }) {
        siguiente = item.nextSibling;
      },
      onEnd(evento) {
        const { item, from } = evento;
        const modulo = moduloBajo((evento as unknown as { originalEvent: Event }).originalEvent);
        from.insertBefore(item, siguiente);
        if (modulo && modulo.id !== from.id)
          cambiar(() => config_printer(Number(item.dataset.id), modulo.uso));
      },
    });
}

/** Where the finger let go. The list that the library names is that of a moment before. */
function moduloBajo(suelta: Event) {
  const { clientX, clientY } = (suelta as TouchEvent).changedTouches?.[0] ?? (suelta as MouseEvent);
  const caja = document.elementFromPoint(clientX, clientY)?.closest('.modulos > section');
  return modulos.find(({ id }) => caja?.querySelector(`#${id}`));
}

async function conf_printer_network(): Promise<void> {
  const direccion = await pedirTexto('Configuración Manual de Impresora', {
    marcador: 'Dirección IP',
    revisar: (texto) => (texto.trim() ? undefined : '¡Ingrese la dirección IP!'),
  });
  if (direccion === undefined) return;
  await cambiar(async () => {
    await agregarDeRed(direccion);
    avisoResultado('success', '¡Impresora agregada correctamente!', `IP: ${direccion}`);
  });
}

async function borrar_conf(): Promise<void> {
  if (
    !(await confirmar('¿Borrar las impresoras de este aparato, también las de otros servidores?', 'Borrar'))
  )
    return;
  try {
    await conEspera(borrarImpresoras);
    cambiarA('opciones?_Opciones');
  } catch (error) {
    avisarSinDatos(error);
  }
}

function anotarDireccion(clave: 'servidor_impresion' | 'impresora_prueba', direccion: string): void {
  sesion.escribir(clave, direccion);
  vista.actual()?.poner(direcciones());
  actualizarMenu();
}

async function cambiarServidor(): Promise<void> {
  const escrita = await pedirTexto('Servidor de impresión', {
    valor: direccionImpresion(),
    marcador: 'http://',
  });
  if (escrita !== undefined) anotarDireccion('servidor_impresion', escrita.trim() && normalizar(escrita));
}

async function cambiarPrueba(): Promise<void> {
  const escrita = await pedirTexto('Impresora de la etiqueta de prueba', {
    valor: direccionPrueba(),
    marcador: 'Dirección IP',
  });
  if (escrita !== undefined) anotarDireccion('impresora_prueba', escrita.trim());
}

/** Prints the test label, once it's known where. */
export async function printer(): Promise<void> {
  if (!direccionPrueba()) await cambiarPrueba();
  const impresora = direccionPrueba();
  if (!impresora) return;
  const etiqueta = etiquetaPrueba(sesion.leer('speed_print') || '8', sesion.leer('logo_zpl'));
  const fallo = await imprimirEtiqueta({ tipo: 'network', printer: impresora }, etiqueta, '5');
  if (fallo) avisoResultado('error', fallo.motivo);
  else avisarImpresa();
}

const deGrupo = { radioCGenerales: 'printCG_config', radioMLinea: 'printML_config' } as const;

const impresion = crearVista<Impresion>('opciones_etiquetas_conf', (una) =>
  vistaImpresion(una.estado, {
    volver: () => toop('opciones_etiquetas_conf'),
    cambiarVelocidad(velocidad) {
      sesion.escribir('speed_print', velocidad);
      una.poner({ velocidad });
    },
    radio_config: ({ name, value }) => sesion.escribir(deGrupo[name as keyof typeof deGrupo], value),
  }),
);

export function conf_printer_modulos(): void {
  registrar('PrintEti');
  if (!sesion.tiene('speed_print')) sesion.escribir('speed_print', '8');
  impresion.abrir({
    velocidad: sesion.leer('speed_print'),
    generales: sesion.leer('printCG_config') || 'auto',
    linea: sesion.leer('printML_config') || 'auto',
  });
}
