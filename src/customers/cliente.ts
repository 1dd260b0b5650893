import { html, type TemplateResult } from 'lit-html';
import { apertura, type Vigente } from '../shell/apertura.ts';
import { espera } from '../shell/espera.ts';
import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { listaDocumentos } from '../shell/files/documentos.ts';
import { elemento, escribir, fragmento, mostrar, porId } from '../shell/fragmento.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import {
  contarFotos,
  direccionFotoUnica,
  type LugarFoto,
  leerFotoUnica,
} from '../shell/record/fotos.datos.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { vacia, valorVisible } from '../shell/vistas.ts';
import { verDireccion } from '../tracking/direccion.ts';
import { type CampoDe, campos, nombresCampos } from './cliente.campos.ts';
import { type Cliente, clienteVacio, type Ficha, leerFicha, textoDeCodigo } from './cliente.datos.ts';
import { detalleVacio, direccion, idCampo, informacion, pestanasDetalle } from './cliente.vistas.ts';
import { contactosCliente } from './contactos.datos.ts';

/** The customer that the detail shows. Nothing of the one before is left in it. */
export const cliente: Cliente = clienteVacio();

const abierto = apertura();

export const tabs = (pestana: number): void => elegirPestana(pestanasDetalle, pestana);

/** Where the customer's photo stands on the server. */
export const lugarFoto = (codigo: string): LugarFoto => ({
  referencia: referenciaDe(codigo),
  categoria: 'C',
  posicion: 1,
});

/** Settles when the photo of the open customer has come, or is known not to come. */
export let fotoLeida: Promise<void> = Promise.resolve();

const pintar = (id: string, vista: TemplateResult) => porId(id)?.replaceChildren(fragmento(vista));

/** Shows a customer. `edicion` offers to edit it, once it has come. */
export async function abrirDetalle(codigo: string, edicion: boolean, volver: () => void): Promise<void> {
  if (!porId('modclidetal')) document.body.append(elemento(detalleVacio(volver, editar, tabs)));
  const vigente = abierto.abrir();
  Object.assign(cliente, clienteVacio(codigo));
  mostrar('modclidetal', true);
  mostrar('modcli_edit', false);
  escribir('modcli_nombre', codigo);
  for (const id of ['modcli_ficha', 'modcli_direccion', 'modcli_archivos', 'modcli_contactos'])
    porId(id)?.replaceChildren();
  tabs(0);
  espera(true);
  const leido = Promise.all([leerContactos(), leerFicha(codigo)]);
  fotoLeida = cargarFoto(lugarFoto(codigo), vigente);
  const [, fichas] = await leido;
  if (!vigente()) return;
  espera(false);
  const [ficha] = fichas ?? [];
  if (ficha) {
    mostrarFicha(ficha, vigente);
    mostrar('modcli_edit', edicion);
  } else if (fichas) pintar('modcli_ficha', vacia('Sin registros'));
}

export function cerrarDetalle(): void {
  abierto.cerrar();
  espera(false);
  detenerRetrato('modcli_imagen');
  mostrar('modclidetal', false);
}

async function cargarFoto(lugar: LugarFoto, vigente: Vigente): Promise<void> {
  detenerRetrato('modcli_imagen');
  if (!(await contarFotos(lugar)) || !vigente()) return;
  const foto = await cargarRetrato('modcli_imagen', direccionFotoUnica(lugar), leerFotoUnica);
  if (vigente()) cliente.imagen = foto;
}

const lecturaContactos = apertura();

/** Reads the contacts of the customer that is open. Only the newest reading counts. */
export async function leerContactos(): Promise<void> {
  const vigente = lecturaContactos.abrir();
  const contactos = await contactosCliente(cliente.codigo);
  if (!contactos || !vigente()) return;
  cliente.contactos = contactos;
  pintar('modcli_contactos', tarjetasContacto(contactos));
}

/** Shows the record with its codes at once; what they stand for follows, each as it comes. */
function mostrarFicha(ficha: Ficha, vigente: Vigente): void {
  Object.assign(cliente, ficha);
  escribir('modcli_nombre', cliente.nombre);
  pintar('modcli_ficha', informacion(cliente));
  pintar('modcli_direccion', direccion(cliente, verMapa));
  cargarDocumentos(vigente);
  for (const nombre of nombresCampos) if (conCodigo(nombre)) traducir(nombre, vigente);
}

/** Shows an address of the customer on the map. */
export function verMapa(linea: string): void {
  const { pais, ciudad, nombre } = cliente;
  verDireccion('modclidetal', nombre, pais.label, ciudad.label, linea);
}

async function editar(): Promise<void> {
  const vigente = abierto.actual();
  const { modclienteedicion } = await import('./modclienteedicion.ts');
  if (vigente()) modclienteedicion.fn.iniciar({ div: 'modclidetal' });
}

type CampoConCodigo = CampoDe<'codigo' | 'lugar'>;

const conCodigo = (nombre: keyof Ficha): nombre is CampoConCodigo =>
  ['codigo', 'lugar'].includes(campos[nombre].clase);

async function traducir(nombre: CampoConCodigo, vigente: Vigente): Promise<void> {
  const texto = await textoDeCodigo(cliente, nombre);
  if (texto === undefined || !vigente()) return;
  const valor = cliente[nombre];
  if (typeof valor === 'object') valor.label = texto;
  else if (texto) {
    cliente.descripciones[nombre as CampoDe<'lugar'>] = texto;
    cliente[nombre as CampoDe<'lugar'>] = `${valor} ${texto}`;
  }
  escribir(idCampo(nombre), String(valorVisible(typeof valor === 'object' ? texto : cliente[nombre])));
}

async function cargarDocumentos(vigente: Vigente): Promise<void> {
  const documentos = await GAD_Lista('CLNT_FICHA', { vOpc1: 'mini', vRegRel: referenciaDe(cliente.codigo) });
  if (documentos && vigente()) pintar('modcli_archivos', html`${listaDocumentos('clientes', documentos)}`);
}
