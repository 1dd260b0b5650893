import type { DatosAviso } from '../../../src/platform/puente.ts';
import { ediciones } from '../../../src/shell/ediciones.ts';
import type { Opciones } from '../aparato.ts';

export const { aparato } = window;

interface Marco {
  app: HTMLIFrameElement;
  /** The user turned the device on its side. */
  girado: boolean;
  /** A notice slid in over the app and waits for a tap. */
  aviso: boolean;
  panel: 'usar' | 'ubicacion' | 'archivos' | 'impresoras' | 'estado';
  /** On a narrow screen the panel lies over the app. */
  panelAbierto: boolean;
}

/** What only the frame knows, beside the device. */
export const marco: Marco = {
  app: document.createElement('iframe'),
  girado: false,
  aviso: false,
  panel: 'usar',
  panelAbierto: false,
};

export function ajustar(cambios: Partial<Marco>): void {
  Object.assign(marco, cambios);
  aparato.avisarCambio();
}

/** A push message comes in, and its notice slides over the app for a while. */
export function llegaAviso(datos: DatosAviso = {}): void {
  ajustar({ aviso: true });
  setTimeout(() => ajustar({ aviso: false }), 8000);
  aparato.avisar({ datos }).catch(() => {});
}

/** Starts the app, as a tap on its icon does. Its history is new: the back button never leads out of the app. */
export function abrirApp(): void {
  const app = document.createElement('iframe');
  app.title = 'Aplicación';
  app.src = 'app/index.html';
  marco.app = app;
  aparato.cambiar({ delante: true, presentacion: true, visor: '' });
}

/** Makes another device of this one. The page's address keeps the choice, to be opened again or passed on. */
export function elegir(cambios: Partial<Opciones>): void {
  const opciones = { ...aparato.opciones, ...cambios };
  if (opciones.plataforma === 'iOS' && opciones.forma === 'terminal') opciones.forma = 'telefono';
  aparato.opciones = opciones;
  const { edicion, plataforma, forma, version } = opciones;
  history.replaceState(null, '', `?${new URLSearchParams({ edicion, plataforma, forma, version })}`);
  abrirApp();
}

export function opcionesDeLaDireccion(): Partial<Opciones> {
  const pedidas = new URLSearchParams(location.search);
  const uno = <T extends string>(nombre: string, posibles: T[]) =>
    posibles.find((posible) => posible === pedidas.get(nombre));
  const { edicion, plataforma, forma, version } = aparato.opciones;
  return {
    edicion:
      uno(
        'edicion',
        ediciones.map(({ clave }) => clave),
      ) ?? edicion,
    plataforma: uno('plataforma', ['Android', 'iOS']) ?? plataforma,
    forma: uno('forma', ['telefono', 'tableta', 'terminal']) ?? forma,
    version: pedidas.get('version') || version,
  };
}

/** Removes the app with everything it stored, and installs it again. */
export async function reinstalar(): Promise<void> {
  marco.app.remove();
  localStorage.clear();
  sessionStorage.clear();
  for (const { name } of await indexedDB.databases()) if (name) indexedDB.deleteDatabase(name);
  await borrarCarpetas();
  location.reload();
}

/** The app's database worker lets go of its files only some moments after its page is gone. */
async function borrarCarpetas() {
  const raiz = await navigator.storage.getDirectory();
  for await (const nombre of raiz.keys())
    for (let intentos = 40; intentos; intentos--) {
      try {
        await raiz.removeEntry(nombre, { recursive: true });
        break;
      } catch {
        await new Promise((seguir) => setTimeout(seguir, 50));
      }
    }
}
