import { servidorEtiquetas } from '../entorno.ts';
import { claveRecordada, olvidarClave } from '../platform/credenciales.ts';
import { puente } from '../platform/puente.ts';
import { normalizar } from '../platform/red.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { edicionActual, esEtiquetas } from '../shell/ediciones.ts';
import { porId } from '../shell/fragmento.ts';
import {
  actualizar_servidores,
  cambiarServidor,
  guardarInterrumpida,
  leerServidores,
  restaurarSesion,
  type Servidor,
} from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { traer } from '../shell/traer.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { check, comprobacion } from './comprobacion.ts';
import { avisar } from './estado.ts';
import {
  type Administracion,
  type Alta,
  type Inicio,
  vistaInicio,
  vistaServidores,
  vistaServidorNuevo,
} from './servidores.vistas.ts';
import { abrirUsuario } from './usuario.ts';

/** The kiosk editions are made for tablets. */
export const noCompatible = (): boolean =>
  edicionActual().edicion === 'kiosk' && puente?.dispositivo.tableta === false;

const lista = () => leerServidores() ?? [];
const esRapido = ({ serial }: Servidor) => serial === sesion.leer('server_fast');
export const servidorRapido = (): Servidor | undefined => lista().find(esRapido);

/** The page started without a saved server: those added now become the quick one. */
let primer_server = false;

/** The start view: the server that the user works with, and the way in. */
export const inicio = crearVista<Inicio>('v_inicio', (una) => {
  const rapido = servidorRapido();
  const datos = {
    ...una.estado,
    incompatible: noCompatible(),
    hayServidores: lista().length > 0,
    rapido: rapido?.nombre_server,
    comprobacion: comprobacion(rapido?.serial),
  };
  return vistaInicio(datos, { ir_server, admin_servidor, anadir_servidor });
});

const administracion = crearVista<Administracion>('v_servidores', (una) =>
  vistaServidores(
    {
      ...una.estado,
      servidores: lista().map((servidor) => ({
        ...servidor,
        rapido: esRapido(servidor),
        comprobacion: comprobacion(servidor.serial),
      })),
    },
    {
      left_servidores,
      recueperar_conex: render_servidores,
      marcar: (marcada) => una.poner({ marcada }),
      editar: (editando) => una.poner({ editando }),
      guardar(serial, nombre_server) {
        cambiarServidor(serial, { nombre_server });
        render_servidores();
      },
      eliminar,
    },
  ),
);

const redibujar = () => {
  inicio.actual()?.poner({});
  administracion.actual()?.poner({});
};

/** Draws every server's card and asks each server whether it answers. */
export function render_servidores(): void {
  const servidores = lista();
  primer_server ||= !servidores.length;
  const abierta = administracion.actual();
  abierta?.poner({
    marcada: sesion.leer('server') || servidores[0]?.serial || '',
    editando: '',
    dibujo: abierta.estado.dibujo + 1,
  });
  for (const servidor of servidores) check(servidor, redibujar);
  redibujar();
}

async function eliminar(serial: string): Promise<void> {
  if (!(await confirmar('¿Eliminar el servidor?', 'Eliminar'))) return;
  actualizar_servidores(lista().filter((otro) => otro.serial !== serial));
  if (serial === sesion.leer('server_fast')) sesion.escribir('server_fast', '');
  olvidarClave(serial);
  render_servidores();
}

async function admin_servidor(): Promise<void> {
  if (noCompatible()) return;
  administracion.abrir({ marcada: '', editando: '', dibujo: 0 });
  render_servidores();
  const ranura = await traer(() => import('./ranura.ts'), { velo: false });
  ranura?.prepararRanura((serial) => {
    sesion.escribir('server_fast', serial);
    redibujar();
  });
}

function left_servidores(): void {
  administracion.cerrar();
  render_servidores();
}

const alta = crearVista<Alta>('v_servidor_nuevo', (una) =>
  vistaServidorNuevo(una.estado, {
    escribir: (cambios) => una.poner(cambios),
    aceptar_anadir_servidor: () => aceptar_anadir_servidor(una),
    cancelar_anadir_servidor,
  }),
);

function anadir_servidor(): void {
  if (noCompatible()) return;
  inicio.actual()?.poner({ ayuda: false });
  alta.abrir({ alias: '', direccion: '', aviso: '', soloAlias: esEtiquetas() });
  porId('servidor_alias')?.focus();
}

function aceptar_anadir_servidor(una: Abierta<Alta>): void {
  const { alias, direccion, soloAlias } = una.estado;
  if (!alias || (!soloAlias && !direccion.trim())) return avisar(una, 'Rellene todos los campos', 3000);
  const serial = `s${Date.now().toString(36)}${Math.random().toString(36).slice(2, 6)}`;
  if (primer_server) sesion.escribir('server_fast', serial);
  const ip_kiv = soloAlias ? servidorEtiquetas : normalizar(direccion);
  actualizar_servidores([...lista(), { nombre_server: alias, serial, ip_kiv, sesion: {} }]);
  render_servidores();
  cancelar_anadir_servidor();
}

const cancelar_anadir_servidor = (): void => alta.cerrar();

/** Starts from the quick server's last session and asks for the user. A server that didn't answer is asked again. */
async function ir_server(): Promise<void> {
  guardarInterrumpida();
  const servidor = servidorRapido();
  if (!servidor || noCompatible()) return;
  const { abierta, enCurso } = comprobacion(servidor.serial);
  if (!abierta) {
    if (!enCurso) check(servidor, redibujar);
    return redibujar();
  }
  restaurarSesion(servidor);
  const recordar = sesion.leer('recordarme') === 'true';
  abrirUsuario({
    userid: sesion.leer('id_kiv'),
    usuario: sesion.leer('user_kiv'),
    contra: recordar ? await claveRecordada(servidor.serial) : '',
    recordar,
  });
}
