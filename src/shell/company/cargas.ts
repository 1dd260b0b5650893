import type { Fila } from '../../platform/sqlite.ts';
import { filaConfiguracion } from '../configuracion.ts';
import { edicionActual } from '../ediciones.ts';
import { direccionFoto } from '../record/imagenes.ts';
import { arbolZonas } from '../record/zonas.ts';
import { sesion, type ValoresSesion } from '../sesion.ts';
import {
  fotoUsuario,
  listaPrecios,
  logoEmpresa,
  parametrosEmpresa,
  valoresSucursal,
  zonas,
} from './cargas.datos.ts';

export interface Cargada {
  /** What came, as keys of the session. A load that failed leaves its keys out. */
  valores: ValoresSesion;
  /** Logo and zones were asked of the server and are whole, so the device may keep them for the next time. */
  nueva: boolean;
}

/**
 * Loads what the screens read of the session's user, company and branch, all at once. A load that fails holds nobody
 * up. `alTardar` runs when the long ones begin. `deNuevo` asks the server for what the device keeps as well.
 */
export async function cargarEmpresa(alTardar: () => void, deNuevo = false): Promise<Cargada> {
  const kiosco = edicionActual().edicion === 'kiosk';
  const [estables, ...otras] = await Promise.all([
    restaurar(kiosco, alTardar, deNuevo),
    ...(kiosco ? [logo] : [foto, predeterminados, parametros]).map(sinDetener),
  ]);
  return { ...estables, valores: Object.assign(estables.valores, ...otras) };
}

async function sinDetener(cargar: () => Promise<ValoresSesion>): Promise<ValoresSesion> {
  try {
    return await cargar();
  } catch (error) {
    console.warn('carga:', error);
    return {};
  }
}

const deFila = ({ kiv3_zonas, foto_emp_kiv, logo_zpl }: Fila): ValoresSesion => ({
  kiv_zonas: String(kiv3_zonas || '{}'),
  foto_emp_kiv: String(foto_emp_kiv ?? ''),
  logo_zpl: String(logo_zpl ?? ''),
});

/** Logo and zones change rarely and take long: they come from the device, or from the server the first time. */
async function restaurar(kiosco: boolean, alTardar: () => void, deNuevo: boolean): Promise<Cargada> {
  const fila = await filaConfiguracion().catch(() => undefined);
  const guardados = fila ? deFila(fila) : {};
  if (fila && !deNuevo) return { valores: guardados, nueva: false };
  if (kiosco) return { valores: {}, nueva: true };
  alTardar();
  const partes = await Promise.all([logo, arbol].map(sinDetener));
  const traidos: ValoresSesion = Object.assign({}, ...partes);
  const faltan = [
    traidos.foto_emp_kiv,
    traidos.kiv_zonas,
    edicionActual().logoZpl ? traidos.logo_zpl : '',
  ].includes(undefined);
  return { valores: { ...guardados, ...traidos }, nueva: !faltan };
}

async function logo(): Promise<ValoresSesion> {
  const imagen = await logoEmpresa();
  if (imagen === undefined) return {};
  const foto_emp_kiv = imagen && direccionFoto(imagen);
  if (!edicionActual().logoZpl) return { foto_emp_kiv };
  return { foto_emp_kiv, ...(await sinDetener(() => paraEtiquetas(foto_emp_kiv))) };
}

/** Box labels carry the logo. One that can't be read leaves them the logo that they had. */
async function paraEtiquetas(imagen: string): Promise<ValoresSesion> {
  if (!imagen) return { logo_zpl: '' };
  const { logoZpl } = await import('../files/logozpl.ts');
  // After a change of company only the device still has it.
  const anterior = async () => sesion.leer('logo_zpl') || String((await filaConfiguracion())?.logo_zpl ?? '');
  return { logo_zpl: await logoZpl(imagen).catch(anterior) };
}

async function arbol(): Promise<ValoresSesion> {
  const filas = await zonas();
  return filas ? { kiv_zonas: JSON.stringify(arbolZonas(filas)) } : {};
}

const foto = async (): Promise<ValoresSesion> => ({ foto_kiv: await fotoUsuario() });

/**
 * What the branch sells with where no customer is chosen: customer, warehouse and price list. What the server has no row for
 * stays as it was.
 */
export async function predeterminados(): Promise<ValoresSesion> {
  const filas = await valoresSucursal();
  if (!filas) return {};
  const [suyos] = filas;
  const QS_CLI = suyos?.cliente ?? sesion.leer('QS_CLI');
  const QS_BOG = suyos ? (suyos.bodegas.split(';')[2] ?? '') : sesion.leer('QS_BOG');
  return { QS_CLI, QS_BOG, QS_LISTP: QS_CLI && (await listaPrecios(QS_CLI)) };
}

async function parametros(): Promise<ValoresSesion> {
  const suyos = await parametrosEmpresa();
  return {
    empresa_GS1: suyos?.prefijo,
    QS_MON: suyos?.moneda || undefined,
    nombre_moneda1: suyos?.nombreMoneda.toLowerCase() || undefined,
  };
}
