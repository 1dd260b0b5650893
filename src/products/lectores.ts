import { alLeerCodigo, dispositivoListo, esIOS } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { conEspera } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { sesion } from '../shell/sesion.ts';
import { hayNuevas } from './detalle.fotos.ts';
import { vars } from './modinv.vars.ts';

const buscador = () => porId<HTMLInputElement>('modinv_b_var');

/** Handhelds of this maker type what they read into the field that has the focus. */
const escribeCodigos = () => sesion.leer('fabricante') === 'CHAINWAY';

/** Makes the search box ready for the next code that is typed by a reader. */
export function prepararLectura(): void {
  const campo = buscador();
  if (!campo || !escribeCodigos()) return;
  campo.value = '';
  campo.focus();
}

/** A phone's keyboard would cover the products found; a reader that types needs the box for its next code. */
export function soltarBuscador(): void {
  if (!escribeCodigos()) buscador()?.blur();
}

const aLaVista = (id: string) => porId(id)?.hidden === false;

/** A scanned code opens its product, so the next one may come while that one shows. New photos must not be lost to it. */
const muestraLeido = () =>
  aLaVista('modinv_detalles') &&
  vars.detalles_div === 'modinv_busqueda' &&
  !vars.callback_pre_render &&
  !hayNuevas();

/** Searches the codes that the handheld reads, from now on. While the search is closed they are for the page's own views. */
export function escucharLectores(buscar: () => void, cerrarProducto: () => void): void {
  alLeerCodigo((codigo) => {
    // A code that finds none or several products would otherwise leave the last one on show, as if it were theirs.
    if (muestraLeido()) cerrarProducto();
    if (aLaVista('modinv_busqueda')) ponerCodigo(codigo, buscar);
  });
  if (!esIOS) dispositivoListo.then(() => puente?.lector?.abrir());
  if (!escribeCodigos()) return;
  let pausa: ReturnType<typeof setTimeout>;
  let anterior: string | undefined;
  const campo = buscador();
  campo?.addEventListener('beforeinput', () => {
    anterior ??= campo.value;
  });
  campo?.addEventListener('input', () => {
    // A code is typed sign by sign, and its beginning may be the code of another product.
    clearTimeout(pausa);
    pausa = setTimeout(() => {
      campo.value = sinAnterior(campo.value, anterior);
      anterior = undefined;
      buscar();
    }, 100);
  });
}

/** A code that is read while the last one still stands in the box takes its place; what a user types goes on there. */
function sinAnterior(texto: string, anterior = ''): string {
  const agregado = texto.startsWith(anterior) ? texto.slice(anterior.length) : '';
  return /^\S{4}/.test(agregado) ? agregado : texto;
}

function ponerCodigo(codigo: string, buscar: () => void): void {
  const campo = buscador();
  if (!campo) return;
  campo.value = codigo;
  buscar();
}

export const hayLectorCamara = puente?.camara?.leerCodigo !== undefined;

/** Searches a code that the user holds before the camera. */
export async function leerConCamara(buscar: () => void): Promise<void> {
  const { lector, camara } = puente ?? {};
  lector?.cerrar();
  try {
    const codigo = await conEspera(async () => camara?.leerCodigo?.());
    if (codigo) ponerCodigo(codigo, buscar);
  } catch (error) {
    alerta(error instanceof Error ? error.message : String(error));
  } finally {
    lector?.abrir();
  }
}
