import { html } from 'lit-html';
import { Eye, Trash2 } from 'lucide';
import { type Fila, texto } from '../filas.ts';
import { fragmento, porId } from '../fragmento.ts';
import { leerTabla } from '../peticiones.ts';
import { contiene, sentencia } from '../sentencia.ts';
import { enIndice, enListado, Listado } from './listado.ts';
import { renglon } from './listado.vistas.ts';
import { alternarOpciones } from './opciones.ts';

const columnas = { codigo: texto('VENDOR_ID'), nombre: texto('VENDOR_NAME') };

const escribir = (hecho: string) => {
  (porId('hecho') as HTMLElement).textContent = hecho;
};

const listado = new Listado<Fila<typeof columnas>>({
  ids: { vista: 'vista', buscador: 'buscador', cuenta: 'cuenta', lista: 'lista', indices: 'indices' },
  titulo: 'Proveedores',
  marcador: 'Buscar proveedor...',
  aspectos: [
    enListado(
      ({ codigo, nombre }) =>
        html`<dl class="ficha renglones">${renglon('ID', codigo)} ${renglon('Nombre', nombre)}</dl>`,
    ),
    enIndice(({ nombre }) => html`<div class="ficha nombre">${nombre}</div>`),
  ],
  nombre: ({ nombre }) => nombre,
  buscar: (buscado) =>
    leerTabla(columnas, sentencia`FROM PROV_Ficha_Principal WHERE VENDOR_NAME LIKE ${contiene(buscado)}`),
  listar: () => leerTabla(columnas, sentencia`FROM PROV_Ficha_Principal WHERE 1 = 1`),
  alTocar: (fila) =>
    alternarOpciones(
      fila,
      [
        { nombre: 'Ver', icono: Eye },
        { nombre: 'Quitar', icono: Trash2 },
      ].map((opcion) => ({ ...opcion, alTocar: () => escribir(`${opcion.nombre} ${fila.datos.codigo}`) })),
    ),
});
listado.abrirComo('selector', 'Elige un proveedor');

document.body.append(
  listado.vista,
  fragmento(html`
    <label><input type="checkbox" @change=${({ target }: Event) =>
      listado.filtrar(
        (target as HTMLInputElement).checked ? ({ nombre }) => nombre.startsWith('L') : undefined,
      )} />Solo con L</label>
    <output id="hecho"></output>
  `),
);
