import { html } from 'lit-html';
import {
  BellRing,
  Boxes,
  ChartColumn,
  ContactRound,
  HandCoins,
  MapPinned,
  PackageSearch,
  ScanBarcode,
  ShoppingCart,
  Smartphone,
  X,
} from 'lucide';
import { elemento, porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { carrusel } from '../shell/record/carrusel.ts';

const laminas = [
  [Smartphone, 'Tu empresa en el bolsillo', 'Trabaja con los datos de tu servidor, estés donde estés.'],
  [ShoppingCart, 'Toma pedidos', 'Elige cliente y productos; los precios y promociones llegan del servidor.'],
  [PackageSearch, 'Consulta productos', 'Existencias por bodega, precios, fotos y documentos.'],
  [ContactRound, 'Conoce a tus clientes', 'Contactos, direcciones y saldos a un toque.'],
  [HandCoins, 'Cobra en la calle', 'Aplica pagos a las cuotas abiertas e imprime el recibo.'],
  [ScanBarcode, 'Cuenta y recibe', 'El lector de tu equipo llena los documentos de bodega.'],
  [Boxes, 'Etiqueta cajas', 'Imprime etiquetas de caja en la línea de empaque.'],
  [ChartColumn, 'Mira cómo va todo', 'Tableros y gráficos preparados por tu servidor.'],
  [MapPinned, 'Sigue las rutas', 'Ubicaciones y entregas en el mapa.'],
  [BellRing, 'Mantente al día', 'Mensajes de tus compañeros y avisos al instante.'],
] as const;

/** Shows what the app can do. The close button shows on the slides at the two positions, counted from 0. */
export function Guia_didactica(primera: number, ultima: number, alCerrar: () => void): void {
  const cerrar = () => {
    cerrarVista('v_tutorial');
    vista.remove();
    alCerrar();
  };
  const vista = elemento(html`
    <main id="v_tutorial" class="vista tutorial" hidden>
      <button id="b_publi" class="simple" aria-label="Cerrar" hidden @click=${cerrar}>${icono(X)}</button>
      <div class="laminas">
        ${laminas
          .slice(0, ultima + 1)
          .map(
            ([dibujo, titulo, texto]) => html`<div>${icono(dibujo)}<h2>${titulo}</h2><p>${texto}</p></div>`,
          )}
      </div>
    </main>
  `);
  document.body.append(vista);
  verVista('v_tutorial');
  carrusel(vista.querySelector('.laminas') as HTMLElement, {
    alCambiar(posicion) {
      (porId('b_publi') as HTMLElement).hidden = posicion !== primera && posicion !== ultima;
    },
  });
}
