import { html } from 'lit-html';
import { porId } from '../shell/fragmento.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { pantalla } from '../shell/pantalla.ts';
import { traer } from '../shell/traer.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { type Catalogo, leerCatalogo } from './catalogo.datos.ts';
import { crearDetalle } from './detalle.ts';
import { type DatosGasto, informacionGasto, leerDatosGasto, sinDatos, tituloGasto } from './gasto.ts';
import { type Gasto, todosLosGastos } from './gastos.datos.ts';
import { renglonesGasto, tarjeta } from './registros.vistas.ts';

const mapa = crearVista<object>(
  'ver_imagen',
  () => html`
    <section id="ver_imagen" class="vista" hidden>
      ${cabecera('Localización', { volver: () => mapa.cerrar() })}
      <div id="ver" class="mapa"></div>
    </section>
  `,
);

const centro = { lat: 23.63, lng: -102.55 };

/** Shows the whole country, wherever the expense was made. */
async function load_map(): Promise<void> {
  const una = mapa.abrir({});
  const kit = await una.esperar(traer(() => import('../shell/map/mapa.ts'), { velo: false }));
  const caja = porId('ver');
  if (!caja || !una.visible()) return;
  if (!kit) return mapa.cerrar();
  if (!caja.classList.contains('leaflet-container')) new kit.Mapa(caja).mover(centro, 4);
}

const detalle = crearDetalle<DatosGasto>({
  ids: {
    vista: 'modinv_detalles',
    titulo: 'titulo_gasto',
    contenido: 'modinv_scroll',
    pagina: 'modinv_pest',
    boton: 'modinv_tab',
  },
  titulo: ({ datos }) => tituloGasto(datos),
  propia: 'gasto',
  leer: leerDatosGasto,
  pestanas: ({ estado }, acciones) => [
    ['Información', html`<div class="secciones">${informacionGasto(estado, acciones, load_map)}</div>`],
    ['Multidimensión', sinDatos('Multidimensión')],
    ['Anexos', sinDatos('Documentos')],
  ],
});

let catalogo: Catalogo | undefined;

const fila = (gasto: Gasto) => tarjeta(renglonesGasto(gasto, catalogo, { categoria: 'Categoría de gasto' }));

const listado = new Listado<Gasto>({
  ids: {
    vista: 'modinv_busqueda',
    buscador: 'modinv_b_var',
    cuenta: 'mod_num',
    lista: 'pedidos_lista',
    indices: 'modinv_indices',
  },
  titulo: 'Mis gastos',
  marcador: 'Buscar ...',
  sinCuenta: '0',
  aspectos: [enListado(fila)],
  coincide: ({ codigo }, texto) => codigo.toLowerCase().includes(texto.toLowerCase()),
  async listar() {
    const gastos = todosLosGastos();
    catalogo = await leerCatalogo();
    return gastos;
  },
  alTocar: ({ datos }) => detalle.abrir(datos.codigo),
});

pantalla(html`${listado.vista}`, () => {
  listado.listar();
});
