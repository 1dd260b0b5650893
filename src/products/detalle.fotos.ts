import type { Peticion } from '../platform/red.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { porId } from '../shell/fragmento.ts';
import { modcache } from '../shell/list/modcache.ts';
import { type Carrusel, carrusel } from '../shell/record/carrusel.ts';
import {
  contarFotos,
  direccionFotos,
  type LugarFoto,
  leerFotos,
  pedirConAnillo,
  subirFoto,
} from '../shell/record/fotos.datos.ts';
import { elegirFoto, fotoInterrumpida } from '../shell/record/fotos.ts';
import { esBase64 } from '../shell/record/imagenes.ts';
import { modporcentajes } from '../shell/record/modporcentajes.ts';
import { referenciaDe } from '../shell/referencia.ts';
import type { Abierta } from '../shell/vista.ts';
import type { Detalle, Foto } from './detalle.vistas.ts';
import { vars } from './modinv.vars.ts';

type Abierto = Abierta<Detalle>;

export const sinFotos = (): Foto[] => ([1, 2, 3] as const).map((posicion) => ({ posicion }));

export const hayNuevas = ({ fotos }: Detalle): boolean => fotos.some(({ nueva }) => nueva);

let lectura: Peticion | undefined;

/** Stops photos that are still on their way. */
export const detenerFotos = (): void => lectura?.detener();

/** Loads the photos that the server has of the product. */
export async function cargarFotos(una: Abierto): Promise<void> {
  detenerFotos();
  una.poner({ leidas: undefined });
  const propia = pedirConAnillo(
    direccionFotos({ referencia: referenciaDe(una.estado.codigo), categoria: 'I' }),
    'modinv_d_anillo',
  );
  lectura = propia;
  // Here photos are what the user came for, so he sees at once that they are on their way.
  if (una.estado.conCamara) modporcentajes.fn.porcentaje(0, 'modinv_d_anillo');
  const { fin, estado, texto } = await propia.desenlace;
  if (fin === 'detenida') return;
  const filas = estado === 200 ? leerFotos(texto) : undefined;
  const almacenada = (posicion: number) =>
    filas?.find((fila) => fila.posicion === posicion && esBase64(fila.foto))?.foto;
  poner(una, {
    leidas: filas !== undefined,
    fotos: una.estado.fotos.map((foto) => ({ ...foto, almacenada: almacenada(foto.posicion) })),
  });
}

function poner(una: Abierto, cambios: Partial<Detalle>): void {
  una.poner(cambios);
  verFoto(vars.tabs_select);
}

const carruseles = new WeakMap<Element, Carrusel>();

/** Turns to one of the photos, which the next picture taken is for. */
export function verFoto(lamina: number): void {
  vars.tabs_select = lamina;
  const pista = document.querySelector<HTMLElement>('.slider');
  if (!pista) return;
  const hecho = carruseles.get(pista);
  if (hecho) return hecho.irA(lamina);
  const nuevo = carrusel(pista, {
    desde: lamina,
    idPunto: (posicion) => `circle_${posicion + 1}`,
    alCambiar: marcarFoto,
  });
  carruseles.set(pista, nuevo);
}

/** Where photos are kept up, each has a tab. */
function marcarFoto(posicion: number): void {
  vars.tabs_select = posicion;
  if (vars.tipo_html !== 'ALMACEN') return;
  for (const n of [0, 1, 2]) porId(`modinv_tab${n}`)?.setAttribute('aria-selected', String(n === posicion));
}

const cambiar = (una: Abierto, posicion: number, cambio: Partial<Foto>): void =>
  poner(una, {
    fotos: una.estado.fotos.map((foto) => (foto.posicion === posicion ? { ...foto, ...cambio } : foto)),
  });

/** What the user finds again when the device has ended the app. */
export const fotosDe = (codigo: string) => ({
  registro: referenciaDe(codigo),
  titulo: `Fotos del producto ${codigo}`,
});

/** Each place has a camera of its own: a photo never comes back in another one. */
const fotoEn = (una: Abierto, posicion: number) => {
  const { registro, titulo } = fotosDe(una.estado.codigo);
  return { registro: `${registro} ${posicion}`, titulo };
};

/** Brings back the photo of a camera that the app didn't outlive. */
export async function retomarFoto(una: Abierto): Promise<void> {
  for (const { posicion } of sinFotos()) {
    const nueva = await fotoInterrumpida({ para: fotoEn(una, posicion) });
    if (nueva) cambiar(una, posicion, { nueva });
  }
}

/** Lets the user take or choose a photo for the place on show. It is stored with `guardarFotos`. */
export async function tomarFoto(una: Abierto): Promise<void> {
  const posicion = vars.tabs_select + 1;
  const nueva = await elegirFoto({ para: fotoEn(una, posicion), galeria: [500, 400] });
  if (nueva) cambiar(una, posicion, { nueva });
}

const lugarDe = (una: Abierto, { posicion }: Foto): LugarFoto => ({
  referencia: referenciaDe(una.estado.codigo),
  categoria: 'I',
  posicion,
});

/** Whether a photo may take its place. Where the user couldn't see what the server has there, he is asked. */
async function puedeReemplazar(una: Abierto, foto: Foto): Promise<boolean> {
  if (una.estado.leidas) return true;
  const cuantas = await una.esperar(contarFotos(lugarDe(una, foto)));
  if (!cuantas) return cuantas === 0;
  return confirmar(`Ya hay una foto guardada en el lugar ${foto.posicion}. ¿Reemplazarla?`, 'Reemplazar');
}

/** Stores the new photos. True when there were some and the server has them all; the others can be sent again. */
export async function guardarFotos(una: Abierto): Promise<boolean> {
  const nuevas = una.estado.fotos.filter(({ nueva }) => nueva);
  for (const foto of nuevas) if (!(await puedeReemplazar(una, foto))) return false;
  if (!nuevas.length) return false;
  return una.guardar(async () => {
    const guardadas = await Promise.all(nuevas.map((foto) => guardar(una, foto)));
    return guardadas.every(Boolean);
  });
}

async function guardar(una: Abierto, foto: Foto): Promise<boolean> {
  const { posicion, almacenada, nueva = '' } = foto;
  if (!(await subirFoto(lugarDe(una, foto), 64000, nueva, Boolean(almacenada)))) return false;
  cambiar(una, posicion, { almacenada: nueva, nueva: undefined });
  modcache.olvidar(una.estado.codigo, 'I');
  // Those that are still on their way may have left before this one came.
  if (una.estado.leidas === undefined && una.visible()) cargarFotos(una);
  return true;
}
