import './comprobantes.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Check, FileText, type IconNode, Image, Pencil, Plus } from 'lucide';
import { fotoPendiente, hayCamara, hayEscaner, type OrigenFoto, tomarFoto } from '../platform/camara.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, confirmar, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { firmar } from '../shell/files/firmar.ts';
import { icono } from '../shell/iconos.ts';
import { cifra } from '../shell/numeros.ts';
import { elegirFoto } from '../shell/record/fotos.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import {
  borrarComprobante,
  type Comprobante,
  guardarComprobante,
  inicioDe,
  leerComprobantes,
  leerImagen,
  verComprobante,
} from './comprobantes.datos.ts';
import type { Parada } from './seguimiento.datos.ts';

/** Where a picture comes from; nothing when the user gave up. */
type Eleccion = () => Promise<OrigenFoto | undefined>;

interface Ranura {
  nombre: string;
  titulo: string;
  dibujo: IconNode;
  /** Missing where one signs. */
  elegir?: Eleccion;
}

const escanear: Eleccion = async () => (hayEscaner ? 'escaner' : 'camara');

async function fotografiar(): Promise<OrigenFoto | undefined> {
  const elegido = await hojaAcciones('', ['Tomar Fotografía', 'Seleccionar de galería']);
  return elegido === undefined ? undefined : elegido ? 'galeria' : 'camara';
}

const ranuras: Ranura[] = [
  { nombre: 'foto_firma1', titulo: 'Firma', dibujo: Pencil },
  { nombre: 'foto_galery1', titulo: 'Foto 1', dibujo: Image, elegir: fotografiar },
  { nombre: 'foto_galery2', titulo: 'Foto 2', dibujo: Image, elegir: fotografiar },
  { nombre: 'foto_galery3', titulo: 'Foto 3', dibujo: Image, elegir: fotografiar },
  { nombre: 'scan1', titulo: 'Documento 1', dibujo: FileText, elegir: escanear },
  { nombre: 'scan2', titulo: 'Documento 2', dibujo: FileText, elegir: escanear },
];

type Lleno = Comprobante & { direccion: string };

interface Acciones {
  /** Tells the order's own view how many there are. */
  alCambiar(cuantos: number): void;
  /** Marks the order as delivered. */
  entregar(): void;
}

interface Comprobantes extends Acciones {
  pedido: number;
  /** It has yet to be delivered. */
  pendiente: boolean;
  llenos: Lleno[];
}

type Abierto = Abierta<Comprobantes>;

const vista = crearVista<Comprobantes>(
  'v_comprobantes',
  (una): TemplateResult => html`
    <section id="v_comprobantes" class="vista" hidden>
      ${cabecera(`Comprobantes # ${cifra(una.estado.pedido)}`, { volver: () => cerrar(una) })}
      <main class="contenido">
        <div class="comprobantes">${ranuras.map((ranura) => caja(una, ranura))}</div>
        <p class="titulo-seccion">Se guardan en este dispositivo durante 90 días.</p>
        ${
          una.estado.pendiente && una.estado.llenos.length
            ? html`<div class="comprobar">
                <button @click=${() => entregar(una)}>${icono(Check)}Marcar como entregado</button>
              </div>`
            : nothing
        }
      </main>
    </section>
  `,
);

const soltar = (llenos: Lleno[]): void => {
  for (const { direccion } of llenos) URL.revokeObjectURL(direccion);
};

/** The next camera needs the memory of the pictures. */
function cerrar(una: Abierto): void {
  soltar(una.estado.llenos);
  una.poner({ llenos: [] });
  vista.cerrar();
}

function entregar(una: Abierto): void {
  cerrar(una);
  una.estado.entregar();
}

function caja(una: Abierto, ranura: Ranura): TemplateResult {
  const { nombre, titulo, dibujo } = ranura;
  const lleno = una.estado.llenos.find((uno) => uno.ranura === nombre);
  return html`
    <button id=${nombre} class="secundario comprobante" @click=${() => fotos_adjuntas(una, ranura, lleno)}>
      ${lleno ? html`<img id="${nombre}_delete" alt="" src=${lleno.direccion} />` : html`<span>${icono(Plus)}${icono(dibujo)}</span>`}
      <b>${titulo}</b>
    </button>
  `;
}

/** What stands in a slot is changed only when the user says so. */
const fotos_adjuntas = (una: Abierto, ranura: Ranura, lleno?: Lleno): Promise<void> =>
  lleno ? add_opt_fotos_adjuntas(una, ranura, lleno) : capturar(una, ranura);

async function add_opt_fotos_adjuntas(una: Abierto, ranura: Ranura, lleno: Lleno): Promise<void> {
  const elegida = await hojaAcciones(ranura.titulo, ['Cambiar imagen', 'Eliminar', 'Ver imagen']);
  if (elegida === 0) await capturar(una, ranura);
  const pregunta = `¿Eliminar "${ranura.titulo}"? No hay copia en el KIV3.`;
  if (elegida === 1 && (await confirmar(pregunta, 'Eliminar')))
    await cambiar(una, () => borrarComprobante(una.estado.pedido, ranura.nombre));
  if (elegida === 2) await verComprobante(lleno).catch((error) => console.warn('visor:', error));
}

/** The slot that a camera is open for. The device may end the app behind it. */
const enCamara = borrador<{ pedido: number; nombre: string }>('comprobante-en-camara', 'id_emp_kiv');

const escribir = async (pedido: number, nombre: string, imagen: string) =>
  guardarComprobante(pedido, nombre, await (await fetch(imagen)).blob());

function avisarSinGuardar(error: unknown): Promise<void> {
  console.warn('comprobantes:', error);
  return alerta('No se pudo guardar en este dispositivo. Revisa si queda espacio.');
}

async function capturar(una: Abierto, { nombre, elegir }: Ranura): Promise<void> {
  const { pedido } = una.estado;
  const guardar = (imagen: string) => cambiar(una, () => escribir(pedido, nombre, imagen));
  if (!elegir) return firmar(({ direccion }) => guardar(direccion));
  // A browser asks by itself, and Safari lets it only in the tap: nothing may be waited for before.
  if (!hayCamara) {
    const elegida = await elegirFoto();
    if (elegida) await guardar(direccionFoto(elegida));
    return;
  }
  const origen = await elegir();
  if (!origen) return;
  await enCamara.guardar({ pedido, nombre });
  const imagen = await tomarFoto(origen, inicioDe(pedido, nombre)).catch((error) =>
    console.info('foto:', error),
  );
  if (imagen) await guardar(direccionFoto(imagen));
  await enCamara.tomar();
}

/** Keeps the picture of a camera that the app didn't outlive, or says that it has to be taken again. */
export async function retomarFoto(): Promise<void> {
  const esperada = await enCamara.leer();
  if (!esperada) return;
  const { pedido, nombre } = esperada;
  const imagen = await fotoPendiente(inicioDe(pedido, nombre)).catch((error) => console.info('foto:', error));
  try {
    if (imagen) {
      await escribir(pedido, nombre, direccionFoto(imagen));
      // The device gives it once. Nobody may read later that it's missing.
      await enCamara.tomar();
      return await alerta(`La foto del pedido # ${pedido} se guardó entre sus comprobantes.`);
    }
    await alerta(
      `El dispositivo cerró la aplicación mientras la cámara estaba abierta. Si tomaste una foto para el pedido # ${pedido}, tómala otra vez.`,
    );
  } catch (error) {
    await avisarSinGuardar(error);
  }
  await enCamara.tomar();
}

/** A slot shows what is on the device, so a picture that wasn't written never looks like a proof. */
async function cambiar(una: Abierto, cambio: () => Promise<void>): Promise<void> {
  await una.esperar(cambio()).catch(avisarSinGuardar);
  await mostrar(una);
}

async function mostrar(una: Abierto): Promise<void> {
  const { pedido, alCambiar, llenos: anteriores } = una.estado;
  const guardados = await leerComprobantes(pedido).catch(() => undefined);
  if (!guardados) return alerta('No se pudieron leer los comprobantes de este dispositivo.');
  const leidos = await Promise.all(
    guardados.map(async (uno): Promise<Lleno[]> => {
      const anterior = anteriores.find(({ archivo }) => archivo === uno.archivo);
      if (anterior) return [anterior];
      const imagen = await leerImagen(uno).catch(() => undefined);
      return imagen ? [{ ...uno, direccion: URL.createObjectURL(imagen) }] : [];
    }),
  );
  const llenos = leidos.flat();
  soltar(anteriores.filter((uno) => !llenos.includes(uno)));
  una.poner({ llenos });
  alCambiar(llenos.length);
}

/** Opens the proofs of an order's delivery. */
export async function abrirComprobantes(
  { numero, status }: Pick<Parada, 'numero' | 'status'>,
  acciones: Acciones,
): Promise<void> {
  const una = vista.abrir({ pedido: numero, pendiente: status === 'entregar', llenos: [], ...acciones });
  await una.esperar(mostrar(una));
}
