import { filaConfiguracion, guardarConfiguracion } from '../shell/configuracion.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { porId } from '../shell/fragmento.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { arbolZonas } from '../shell/record/zonas.ts';
import { guardarSesion } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import {
  direccionLocal,
  fotoUsuario,
  listaPrecios,
  logoEmpresa,
  prefijoGS1,
  valoresSucursal,
  zonas,
} from './cargas.datos.ts';
import { actualizar_servidores, estado } from './estado.ts';

/** True while everything that the cached row would keep has really been loaded. */
let completa: boolean;

/**
 * Loads what later screens read of the session, all at once. A load that fails leaves its keys as they were and
 * holds nobody up, so the result is always true.
 */
export async function cargarSesion(): Promise<true> {
  completa = true;
  const kiosco = edicionActual().edicion === 'kiosk';
  await Promise.all([
    buscarRedLocal(),
    restaurarOSincronizar(kiosco),
    ...(kiosco ? [cargarLogo()] : [cargarFoto(), cargarValoresSucursal(), cargarPrefijo()]),
  ]);
  return true;
}

async function buscarRedLocal(): Promise<void> {
  const { dada, direccion, mensaje } = await direccionLocal();
  if (mensaje) alerta(mensaje, 'Aceptar');
  if (!dada) return;
  if (direccion) sesion.escribir('ip_kiv', direccion);
  sesion.escribir('red_local', String(direccion !== undefined));
}

/** Logo and zones change rarely and take long: they come from the device, or from the server the first time. */
async function restaurarOSincronizar(kiosco: boolean): Promise<void> {
  const fila = await filaConfiguracion().catch(() => undefined);
  estado.sincronizar = fila === undefined;
  if (fila) {
    sesion.escribir('kiv_zonas', String(fila.kiv3_zonas || '{}'));
    sesion.escribir('foto_emp_kiv', String(fila.foto_emp_kiv ?? ''));
    sesion.escribir('logo_zpl', String(fila.logo_zpl ?? ''));
  } else if (!kiosco) {
    await Promise.all([cargarLogo(), cargarZonas()]);
  }
}

async function cargarLogo(): Promise<void> {
  const logo = await logoEmpresa();
  if (logo === undefined) {
    completa = false;
    return;
  }
  sesion.escribir('foto_emp_kiv', logo && direccionFoto(logo));
  if (edicionActual().logoZpl) await prepararEtiquetas(logo);
}

/** Box labels carry the logo. One that can't be read leaves them the logo that they had. */
async function prepararEtiquetas(logo: string): Promise<void> {
  try {
    const { logoZpl } = await import('../shell/files/logozpl.ts');
    sesion.escribir('logo_zpl', logo && (await logoZpl(direccionFoto(logo))));
  } catch (error) {
    completa = false;
    console.warn('logo:', error);
  }
}

async function cargarZonas(): Promise<void> {
  const linea = porId('splash_estado');
  if (linea)
    linea.textContent =
      'Sincronizando\nPaíses - Ciudades - Estados por primera vez\nEsto demora unos minutos...';
  const filas = await zonas();
  if (filas) sesion.escribir('kiv_zonas', JSON.stringify(arbolZonas(filas)));
  else completa = false;
}

async function cargarFoto(): Promise<void> {
  const foto = await fotoUsuario();
  if (foto !== undefined) sesion.escribir('foto_kiv', foto);
}

async function cargarValoresSucursal(): Promise<void> {
  const valores = await valoresSucursal();
  if (!valores) return;
  sesion.escribir('QS_CLI', valores.c1);
  sesion.escribir('QS_BOG', valores.c2.split(';')[2] ?? '');
  const lista = valores.c1 ? await listaPrecios(valores.c1) : '';
  if (lista !== undefined) sesion.escribir('QS_LISTP', lista);
}

async function cargarPrefijo(): Promise<void> {
  const prefijo = await prefijoGS1();
  if (prefijo !== undefined) sesion.escribir('empresa_GS1', prefijo);
}

/** Keeps the finished session: in its server's record, and what was loaded for the first time on the device. */
export async function guardarSesionCompleta(): Promise<void> {
  actualizar_servidores();
  guardarSesion();
  // Half a load isn't kept: the next login would take it for the whole. Without local databases nothing is.
  if (estado.sincronizar && completa) await guardarConfiguracion().catch(() => {});
}
