import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { listaDocumentos } from '../shell/files/documentos.ts';
import { verDireccion } from '../shell/map/direccion.ts';
import { cargarDetalle } from '../shell/record/detalle.ts';
import { contarFotos, direccionFotoUnica, leerFotoUnica } from '../shell/record/fotos.datos.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { traer } from '../shell/traer.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { campos } from './cliente.campos.ts';
import { leerFicha, lugarFoto } from './cliente.datos.ts';
import { textoVisible } from './cliente.reglas.ts';
import { type Cliente, vistaCliente } from './cliente.vistas.ts';
import { contactosCliente } from './contactos.datos.ts';
import { cargarFicha } from './fichas.ts';

/** The record of one customer. */
export type Detalle = Abierta<Cliente>;

const detalle = crearVista<Cliente>('modclidetal', (uno) =>
  vistaCliente(uno.estado, {
    volver: cerrarDetalle,
    reintentar: () => abrirDetalle(uno.estado.codigo, uno.estado.edicion, lista),
    editar: () => editar(uno),
    elegir: (pestana) => uno.poner({ pestana }),
    verMapa: (linea) => verMapa(uno, linea),
  }),
);

/** The list that a customer is opened from. */
export interface Lista {
  fn: { releer(): void; detalles(codigo: string): void };
}

let lista: Lista;

/** Shows a customer. `edicion` offers to edit it, once it has come. */
export async function abrirDetalle(codigo: string, edicion: boolean, desde: Lista): Promise<void> {
  lista = desde;
  // The server works while the view is drawn.
  const ficha = leerFicha(codigo);
  const contactos = contactosCliente(codigo);
  const foto = Promise.resolve('');
  const uno = detalle.abrir({ codigo, edicion, pestana: 0, textos: {}, foto, leido: false });
  uno.poner({ foto: cargarFoto(uno) });
  await cargarDetalle(
    uno,
    leerCliente(uno, ficha),
    contactos.then((leidos) => leidos && uno.poner({ contactos: leidos })),
  );
}

function cerrarDetalle(): void {
  detalle.cerrar();
  detenerRetrato('modcli_imagen');
}

async function cargarFoto(uno: Detalle): Promise<string> {
  const lugar = lugarFoto(uno.estado.codigo);
  detenerRetrato('modcli_imagen');
  if (!(await contarFotos(lugar)) || uno !== detalle.actual()) return '';
  return cargarRetrato('modcli_imagen', direccionFotoUnica(lugar), leerFotoUnica);
}

async function leerCliente(uno: Detalle, pedida: ReturnType<typeof leerFicha>): Promise<unknown> {
  const ficha = await cargarFicha(uno, campos, pedida);
  if (ficha) cargarDocumentos(uno);
  return ficha;
}

async function cargarDocumentos(uno: Detalle): Promise<void> {
  const vRegRel = referenciaDe(uno.estado.codigo);
  const documentos = await GAD_Lista('CLNT_FICHA', { vOpc1: 'mini', vRegRel });
  if (documentos) uno.poner({ archivos: listaDocumentos('clientes', documentos) });
}

/** Shows an address of the customer on the map. */
function verMapa({ estado: { ficha, textos } }: Detalle, linea: string): void {
  if (!ficha) return;
  const texto = (zona: 'pais' | 'ciudad') => textoVisible(ficha, textos, zona);
  verDireccion('modclidetal', ficha.nombre, texto('pais'), texto('ciudad'), linea);
}

async function editar(uno: Detalle): Promise<void> {
  const edicion = await traer(() => import('./modclienteedicion.ts'));
  if (uno.visible()) edicion?.modclienteedicion.iniciar(uno, lista);
}
