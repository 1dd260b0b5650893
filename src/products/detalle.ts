import './detalle.css';
import { html, type TemplateResult } from 'lit-html';
import { Search } from 'lucide';
import { apertura } from '../shell/apertura.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { espera } from '../shell/espera.ts';
import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { listaDocumentos } from '../shell/files/documentos.ts';
import { elemento, escribir, fragmento, mostrar, porId } from '../shell/fragmento.ts';
import { prepararLectura } from '../shell/lector.ts';
import type { ElementoFila } from '../shell/list/listado.ts';
import { pedirMiniatura } from '../shell/list/modcache.datos.ts';
import { alternarOpciones } from '../shell/list/opciones.ts';
import { bolean } from '../shell/listas.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { sesion } from '../shell/sesion.ts';
import { vacia } from '../shell/vistas.ts';
import {
  existencias,
  type Ficha,
  fichaProducto,
  logistica,
  nombreGrupo,
  nombreSubgrupo,
  type Relacionado,
  relacionados,
} from './detalle.datos.ts';
import {
  camara_almacen,
  cargarFotos,
  detenerFotos,
  esAlmacen,
  guardarFotos,
  hayNuevas,
  resetear,
  verFoto,
} from './detalle.fotos.ts';
import { porSucursal } from './detalle.reglas.ts';
import {
  detalleVacio,
  filaRelacionado,
  miniatura,
  tablaExistencias,
  verPagina,
  vistaFicha,
  vistaLogistica,
} from './detalle.vistas.ts';
import { vars } from './modinv.vars.ts';

const abierto = apertura();

const poner = (id: string, vista: TemplateResult) => porId(id)?.replaceChildren(fragmento(vista));

/**
 * Shows a product over the view `div`, which the way back shows again. Pages that open only the detail have no
 * product search to return to; they get back the view it was first opened from.
 */
export async function detalles(codigo: string, div: string): Promise<void> {
  const vigente = abierto.abrir();
  if (porId(div)) vars.detalles_div = div;
  vars.id_prod = codigo;
  vars.tabs_select = 0;
  porId('modinv_detalles')?.remove();
  document.body.append(
    elemento(detalleVacio(codigo, esAlmacen(), { atras_detalle, tabs, camara_almacen, save_imagen })),
  );
  escribir('modinv_d_titulo', codigo);
  verVista('modinv_detalles');
  espera(true);
  tabs(0);
  const pedida = fichaProducto(codigo);
  cargarFotos();
  const fichas = await pedida;
  if (!vigente()) return;
  const [ficha] = fichas ?? [];
  if (ficha) await cargarFicha(codigo, ficha, vigente);
  else poner('info_almacen', vacia(fichas ? 'Este producto no existe.' : 'No se pudieron cargar los datos.'));
  if (vigente()) espera(false);
}

/** Fills the view as the answers come. The veil waits for the stock and the measures alone. */
async function cargarFicha(codigo: string, ficha: Ficha, vigente: () => boolean): Promise<void> {
  const alLlegar = async <T>(carga: Promise<T | undefined>, dibujar: (datos: T) => void) => {
    const datos = await carga;
    if (datos !== undefined && vigente()) dibujar(datos);
  };
  escribir('modinv_d_titulo', ficha.c12);
  poner('info_almacen', vistaFicha(codigo, ficha));
  alLlegar(relacionados(ficha.c19, 'ALT'), (filas) =>
    dibujarRelacionados('modinv_d_alternativos', filas, 'Sin productos alternativos'),
  );
  alLlegar(GAD_Lista('INVT_FICHA', { vOpc1: 'mini', vRegRel: referenciaDe(codigo) }), (documentos) =>
    poner('modinv_d_archivos', listaDocumentos('inventario', documentos)),
  );
  alLlegar(relacionados(ficha.c19, 'CMP'), (filas) =>
    dibujarRelacionados('modinv_d_complementarios', filas, 'Sin productos complementarios'),
  );
  alLlegar(nombreGrupo(ficha.c16), (nombre) => escribir('modinv_d_grupo', nombre));
  if (ficha.c17) alLlegar(nombreSubgrupo(ficha.c17), (nombre) => escribir('modinv_d_subgrupo', nombre));
  await Promise.all([
    alLlegar(existencias(ficha.c19), (filas) =>
      poner('modinv_d_existencias', tablaExistencias(porSucursal(filas, sucursales()))),
    ),
    alLlegar(
      logistica(codigo),
      ([medidas]) => medidas && poner('modinv_d_logistica', vistaLogistica(medidas)),
    ),
  ]);
}

function sucursales(): { c1: string; c2: string }[] {
  try {
    return JSON.parse(sesion.leer('lista_suc_kiv_2') || '[]');
  } catch {
    return [];
  }
}

function dibujarRelacionados(id: string, filas: Relacionado[], sinFilas: string): void {
  if (!filas.length) {
    poner(id, vacia(sinFilas));
    return;
  }
  vars.callback2 ??= (fila) =>
    alternarOpciones(fila, [
      { nombre: 'Ver producto', icono: Search, alTocar: () => detalles(fila.datos.c1, 'modinv_busqueda') },
    ]);
  const alTocar = ({ currentTarget }: Event) => vars.callback2?.(currentTarget as ElementoFila<Relacionado>);
  poner(id, html`${filas.map((fila) => filaRelacionado(fila, alTocar))}`);
  porId(id)
    ?.querySelectorAll('.miniatura')
    .forEach(async (caja, n) => {
      const foto = await pedirMiniatura({ categoria: 'I', codigo: filas[n]?.c1 ?? '', tam: 100 });
      caja.replaceChildren(fragmento(miniatura(foto === 'ninguna' ? undefined : foto?.img)));
    });
}

/** Shows one of the three pages; on the page for photos, one of the three photos. */
export function tabs(pestana: number): void {
  verPagina(esAlmacen() ? 0 : pestana, pestana);
  mostrar('info_almacen', !esAlmacen());
  const existencias = porId<HTMLButtonElement>('modinv_tab2');
  if (existencias) {
    existencias.disabled = bolean(sesion.leer('ocultar_existencias'));
    existencias.classList.toggle('apagada', edicionActual().edicion !== 'warehouses');
  }
  if (esAlmacen()) verFoto(pestana);
}

export async function save_imagen(): Promise<void> {
  if (!(await guardarFotos())) return;
  vars.recargar?.();
  detalles(vars.id_prod, vars.detalles_div);
}

export async function atras_detalle(): Promise<void> {
  detenerFotos();
  if (esAlmacen() && hayNuevas()) {
    if (!(await confirmar('Sus cambios de borraran, ¿Esta seguro?', 'OK', 'Cancelar'))) return;
    vars.recargar?.();
  }
  abierto.cerrar();
  resetear();
  cerrarVista('modinv_detalles');
  prepararLectura('modinv_b_var');
}
