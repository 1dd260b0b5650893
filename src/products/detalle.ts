import './detalle.css';
import { Search } from 'lucide';
import { conBorrador } from '../shell/borrador.ts';
import { guardadas } from '../shell/company/empresa.datos.ts';
import { dejarCambios } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { porId } from '../shell/fragmento.ts';
import { prepararLectura } from '../shell/lector.ts';
import type { ElementoFila } from '../shell/list/listado.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { bolean } from '../shell/listas.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { sesion } from '../shell/sesion.ts';
import { traer } from '../shell/traer.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import {
  type Ficha,
  leerExistencias,
  leerFicha,
  leerLogistica,
  leerRelacionados,
  nombreGrupo,
  nombreSubgrupo,
  type Relacionado,
} from './detalle.datos.ts';
import {
  cargarFotos,
  detenerFotos,
  fotosDe,
  guardarFotos,
  hayNuevas,
  retomarFoto,
  sinFotos,
  tomarFoto,
  verFoto,
} from './detalle.fotos.ts';
import { porSucursal } from './detalle.reglas.ts';
import { type Detalle, idsDetalle, vistaProducto } from './detalle.vistas.ts';
import { vars } from './modinv.vars.ts';

type Abierto = Abierta<Detalle>;

export const detalle = crearVista<Detalle>('modinv_detalles', (uno) =>
  vistaProducto(uno.estado, {
    volver: atras_detalle,
    elegir: tabs,
    tomarFoto: () => tomarFoto(uno),
    guardarFotos: () => guardar(uno),
    cargarFotos: () => cargarFotos(uno),
    reintentar: () => uno.esperar(cargar(uno)),
    tocar: ({ currentTarget }) => vars.callback2?.(currentTarget as ElementoFila<Relacionado>),
  }),
);

/** Views that only look a product up. */
const soloConsulta = ['modprepdetal', 'modconteodetal'];

/** Shows a product over the view `div`, or in place of the one on show: the way back leads to the view below. */
export async function detalles(codigo: string, div: string, corporativo?: string): Promise<void> {
  // The server works while the view is drawn.
  const pedidas = leerFicha({ codigo, corporativo });
  const desde = detalle.actual()?.estado.desde ?? div;
  const soloFotos = vars.tipo_html === 'ALMACEN';
  const conCamara = soloFotos || edicionActual().edicion === 'warehouses';
  vars.tabs_select = 0;
  const uno = detalle.abrir({
    codigo,
    corporativo,
    desde,
    pestana: 0,
    soloFotos,
    conCamara: conCamara && !soloConsulta.includes(desde),
    fotos: sinFotos(),
  });
  prepararPestanas();
  if (uno.estado.conCamara) cuidarFotos(uno);
  cargarFotos(uno);
  await uno.esperar(cargar(uno, pedidas));
}

const recuperar = conBorrador<Record<string, string>>('fotos-producto');

/** The next camera may end the app, with the photos that were taken before. */
async function cuidarFotos(uno: Abierto): Promise<void> {
  await recuperar({
    ...fotosDe(uno.estado.codigo),
    leer() {
      const nuevas = uno.estado.fotos.flatMap(({ posicion, nueva }) => (nueva ? [[posicion, nueva]] : []));
      return uno === detalle.actual() && nuevas.length ? Object.fromEntries(nuevas) : undefined;
    },
    poner: (nuevas) =>
      uno.poner({
        fotos: uno.estado.fotos.map((foto) => ({ ...foto, nueva: foto.nueva ?? nuevas[foto.posicion] })),
      }),
  });
  await retomarFoto(uno);
}

/** The photos mark their tabs by themselves, and the stock may be nobody's business. */
function prepararPestanas(): void {
  elegirPestana(idsDetalle, 0);
  const existencias = porId<HTMLButtonElement>('modinv_tab2');
  if (!existencias) return;
  existencias.disabled = vars.tipo_html !== 'ALMACEN' && bolean(sesion.leer('ocultar_existencias'));
  existencias.classList.toggle('apagada', edicionActual().edicion !== 'warehouses');
}

/** Fills the view as the answers come. Only the product itself is waited for. */
async function cargar(uno: Abierto, pedidas = leerFicha(uno.estado)): Promise<void> {
  const { codigo } = uno.estado;
  const fichas = (await pedidas) ?? null;
  uno.poner({ fichas });
  const [ficha] = fichas ?? [];
  if (!ficha) return;
  const { corporativo, grupo, subgrupo } = ficha;
  cargarRelacionados(uno, ficha);
  cargarArchivos(uno);
  nombreGrupo(grupo).then((nombre) => uno.poner({ grupo: nombre }));
  if (subgrupo) nombreSubgrupo(subgrupo).then((nombre) => uno.poner({ subgrupo: nombre }));
  cargarExistencias(uno, corporativo);
  leerLogistica(codigo, ficha.empresa).then((logisticas) => uno.poner({ logisticas: logisticas ?? null }));
}

async function cargarRelacionados(uno: Abierto, ficha: Ficha): Promise<void> {
  vars.callback2 ??= (fila) =>
    alternarOpciones(fila, [
      {
        nombre: 'Ver producto',
        icono: Search,
        alTocar: () => detalles(fila.datos.codigo, 'modinv_busqueda', fila.datos.corporativo),
      },
    ]);
  const cargarLista = async (lista: 'alternativos' | 'complementarios', tipo: 'ALT' | 'CMP') => {
    const filas = (ficha.corporativo && (await leerRelacionados(ficha, tipo))) || null;
    const listas = !filas || !vars.valorar || (await vars.valorar(filas));
    uno.poner({ [lista]: listas ? filas : null });
  };
  await Promise.all([cargarLista('alternativos', 'ALT'), cargarLista('complementarios', 'CMP')]);
}

async function cargarArchivos(uno: Abierto): Promise<void> {
  const documentos = await GAD_Lista('INVT_FICHA', {
    vOpc1: 'mini',
    vRegRel: referenciaDe(uno.estado.codigo),
  });
  if (!documentos) return uno.poner({ archivos: null });
  const archivos = await traer(() => import('../shell/files/documentos.ts'), { velo: false });
  uno.poner({ archivos: archivos?.listaDocumentos('inventario', documentos) ?? null });
}

async function cargarExistencias(uno: Abierto, corporativo: string): Promise<void> {
  const filas = corporativo && (await leerExistencias(corporativo));
  uno.poner({ existencias: filas ? porSucursal(filas, guardadas('lista_suc_kiv_2')) : null });
}

/** Shows one of the three pages; on the page for photos, one of the three photos. */
function tabs(pestana: number): void {
  const uno = detalle.actual();
  if (!uno?.estado.soloFotos) return uno?.poner({ pestana });
  elegirPestana(idsDetalle, 0, pestana);
  verFoto(pestana);
}

async function guardar(uno: Abierto): Promise<void> {
  if (await guardarFotos(uno)) vars.recargar?.();
}

/** Leaves the product for what lies below it. Where photos are kept up, new ones are lost only when the user says so. */
export async function atras_detalle(): Promise<void> {
  const uno = detalle.actual();
  if (uno?.estado.soloFotos && hayNuevas(uno.estado)) {
    if (!(await dejarCambios())) return;
    vars.recargar?.();
  }
  detenerFotos();
  detalle.cerrar();
  prepararLectura('modinv_b_var');
}
