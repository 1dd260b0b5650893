import { html } from 'lit-html';
import { Search, Wrench } from 'lucide';
import { modinv } from '../products/modinv.ts';
import type { FilaProducto } from '../products/modinv.vars.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { alternarOpciones, cerrando } from '../shell/list/opciones.ts';
import { pantalla } from '../shell/pantalla.ts';

const { busqueda, detalles } = modinv.fn;

function tocarProducto(fila: FilaProducto): void {
  const opciones = [
    { nombre: 'Ver producto', icono: Search, alTocar: () => detalles(fila.datos.codigo, 'modinv_busqueda') },
    { nombre: 'Mantener', icono: Wrench, alTocar: () => alerta('Producto arreglado') },
  ];
  alternarOpciones(fila, opciones.map(cerrando));
}

pantalla(html``, () => {
  busqueda({ titulo: 'Mantenimiento Productos', alTocar: tocarProducto });
});
