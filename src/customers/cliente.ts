import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { listaDocumentos } from '../shell/files/documentos.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import {
  contarFotos,
  direccionFotoUnica,
  type LugarFoto,
  leerFotoUnica,
} from '../shell/record/fotos.datos.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { verDireccion } from '../tracking/direccion.ts';
import { type CampoDe, campos, nombresCampos } from './cliente.campos.ts';
import { type Cliente, clienteVacio, type Ficha, leerFicha, textoDeCodigo } from './cliente.datos.ts';
import { type Detalle, pestanasDetalle, vistaCliente } from './cliente.vistas.ts';
import { contactosCliente } from './contactos.datos.ts';

/** The customer that the detail shows, or showed last. */
export let cliente: Readonly<Cliente> = clienteVacio();

export const detalle = crearVista<Detalle>('modclidetal', (uno) =>
  vistaCliente(uno.estado, { editar: () => editar(uno), elegir: tabs, verMapa }),
);

export const tabs = (pestana: number): void => elegirPestana(pestanasDetalle, pestana);

/** Where the customer's photo stands on the server. */
export const lugarFoto = (codigo: string): LugarFoto => ({
  referencia: referenciaDe(codigo),
  categoria: 'C',
  posicion: 1,
});

/** Shows a customer. `edicion` offers to edit it, once it has come. */
export async function abrirDetalle(codigo: string, edicion: boolean, volver: () => void): Promise<void> {
  const fotoLeida = Promise.resolve();
  const uno = detalle.abrir({ ...clienteVacio(codigo), edicion, volver, fotoLeida });
  cliente = uno.estado;
  tabs(0);
  uno.poner({ fotoLeida: cargarFoto(uno) });
  await uno.esperar(Promise.all([leerContactos(uno), cargarFicha(uno)]));
}

export function cerrarDetalle(): void {
  detalle.cerrar();
  detenerRetrato('modcli_imagen');
}

async function cargarFoto(uno: Abierta<Detalle>): Promise<void> {
  const lugar = lugarFoto(uno.estado.codigo);
  detenerRetrato('modcli_imagen');
  if (!(await contarFotos(lugar)) || uno !== detalle.actual()) return;
  uno.poner({ imagen: await cargarRetrato('modcli_imagen', direccionFotoUnica(lugar), leerFotoUnica) });
}

export async function leerContactos(uno: Abierta<Detalle>): Promise<void> {
  const contactos = await contactosCliente(uno.estado.codigo);
  if (contactos) uno.poner({ contactos });
}

/** Shows the record with its codes at once; what they stand for follows, each as it comes. */
async function cargarFicha(uno: Abierta<Detalle>): Promise<void> {
  const fichas = await leerFicha(uno.estado.codigo);
  if (!fichas) return;
  const [ficha] = fichas;
  uno.poner({ ...ficha, existe: ficha !== undefined });
  if (!ficha) return;
  cargarDocumentos(uno);
  for (const nombre of nombresCampos) if (conCodigo(nombre)) traducir(uno, nombre);
}

/** Shows an address of the customer on the map. */
export function verMapa(linea: string): void {
  const { pais, ciudad, nombre } = cliente;
  verDireccion('modclidetal', nombre, pais.label, ciudad.label, linea);
}

async function editar(uno: Abierta<Detalle>): Promise<void> {
  const { modclienteedicion } = await import('./modclienteedicion.ts');
  if (uno.visible()) modclienteedicion.fn.iniciar({ div: 'modclidetal' });
}

type CampoConCodigo = CampoDe<'codigo' | 'lugar'>;

const conCodigo = (nombre: keyof Ficha): nombre is CampoConCodigo =>
  ['codigo', 'lugar'].includes(campos[nombre].clase);

async function traducir(uno: Abierta<Detalle>, nombre: CampoConCodigo): Promise<void> {
  const label = await textoDeCodigo(uno.estado, nombre);
  if (label === undefined) return;
  const valor = uno.estado[nombre];
  if (typeof valor === 'object') uno.poner({ [nombre]: { ...valor, label } });
  else if (label)
    uno.poner({
      [nombre]: `${valor} ${label}`,
      descripciones: { ...uno.estado.descripciones, [nombre]: label },
    });
}

async function cargarDocumentos(uno: Abierta<Detalle>): Promise<void> {
  const vRegRel = referenciaDe(uno.estado.codigo);
  const documentos = await GAD_Lista('CLNT_FICHA', { vOpc1: 'mini', vRegRel });
  if (documentos) uno.poner({ archivos: listaDocumentos('clientes', documentos) });
}
