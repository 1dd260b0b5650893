import { carpeta, nombreSeguro } from '../platform/archivos.ts';
import { abrirArchivo } from '../shell/files/visor.ts';
import { direccionServidor } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';

/** Proofs of delivery. Nobody else has them, so they outlive the page and the session. */
const lugar = carpeta('rutas');

const dias = 90;

/** A proof of an order: in which of its slots it stands, and its file. */
export interface Comprobante {
  ranura: string;
  archivo: string;
}

/** Servers and companies number their orders alike. */
const prefijo = (pedido: number) =>
  nombreSeguro(`${direccionServidor()}~${sesion.leer('id_emp_kiv')}~${pedido}~`);

/** What the files of a slot begin with. */
export const inicioDe = (pedido: number, ranura: string): string => `${prefijo(pedido)}${ranura}~`;

const tomado = (archivo: string): number => Number(/~(\d+)\.png$/.exec(archivo)?.[1]);

/** An order's proofs, one for each slot. Where a newer one was taken and the old one is still there, the newer counts. */
export async function leerComprobantes(pedido: number): Promise<Comprobante[]> {
  const inicio = prefijo(pedido);
  const archivos = (await lugar.listar()).filter((archivo) => archivo.startsWith(inicio));
  archivos.sort((a, b) => tomado(a) - tomado(b));
  const porRanura = new Map(
    archivos.map((archivo) => [archivo.slice(inicio.length).split('~')[0] ?? '', archivo]),
  );
  return [...porRanura].map(([ranura, archivo]) => ({ ranura, archivo }));
}

/** Keeps a proof. The one that it replaces goes only once the new one is written. */
export async function guardarComprobante(pedido: number, ranura: string, imagen: Blob): Promise<void> {
  const anteriores = await archivosDe(pedido, ranura);
  await lugar.escribir(`${inicioDe(pedido, ranura)}${Date.now()}.png`, imagen);
  await Promise.all(anteriores.map(lugar.borrar));
}

const archivosDe = async (pedido: number, ranura: string): Promise<string[]> =>
  (await lugar.listar()).filter((archivo) => archivo.startsWith(inicioDe(pedido, ranura)));

export async function borrarComprobante(pedido: number, ranura: string): Promise<void> {
  await Promise.all((await archivosDe(pedido, ranura)).map(lugar.borrar));
}

export const leerImagen = ({ archivo }: Comprobante): Promise<Blob | undefined> => lugar.leer(archivo);

export const verComprobante = ({ archivo }: Comprobante): Promise<void> => abrirArchivo(lugar, archivo);

/** Drops the proofs that nobody asks for any more. */
export async function borrarAntiguos(): Promise<void> {
  const limite = Date.now() - dias * 24 * 60 * 60 * 1000;
  const antiguos = (await lugar.listar()).filter((archivo) => tomado(archivo) < limite);
  await Promise.all(antiguos.map(lugar.borrar));
}
