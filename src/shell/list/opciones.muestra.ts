import { html } from 'lit-html';
import { Calculator, Search, ShoppingCart, Trash2 } from 'lucide';
import { fragmento, porId } from '../fragmento.ts';
import { enListado, Listado } from './listado.ts';
import { alternarOpciones } from './opciones.ts';

interface Producto {
  codigo: string;
  nombre: string;
  existencia: string;
}

const nombres = ['Aguacate Hass 4 kg', 'Banano orgánico', 'Mango Ataulfo', 'Piña dorada', 'Papaya Maradol'];

const productos = nombres.map(
  (nombre, n): Producto => ({ codigo: `P-${n + 1}`, nombre, existencia: `${120 - n * 7} CAJA` }),
);

const escribir = (texto: string) => {
  (porId('elegida') as HTMLElement).textContent = texto;
};

const listado = new Listado<Producto>({
  ids: { vista: 'vista', buscador: 'buscador', cuenta: 'cuenta', lista: 'lista', indices: 'indices' },
  titulo: 'Productos',
  marcador: 'Buscar producto...',
  aspectos: [
    enListado(
      ({ codigo, nombre, existencia }) => html`
        <div class="ficha">
          <div class="miniatura"></div>
          <div class="datos"><p class="suave">${codigo}</p><strong>${nombre}</strong></div>
          <span>${existencia}</span>
        </div>
      `,
    ),
  ],
  alTocar: (fila) =>
    alternarOpciones(
      fila,
      [
        { nombre: 'Agregar', icono: ShoppingCart },
        { nombre: 'Cantidad', icono: Calculator },
        { nombre: 'Detalle', icono: Search },
        { nombre: 'Quitar', icono: Trash2 },
      ].map((opcion) => ({ ...opcion, alTocar: () => escribir(`${opcion.nombre} ${fila.datos.codigo}`) })),
    ),
});
document.body.append(listado.vista, fragmento(html`<output id="elegida"></output>`));
listado.poner(productos);
