import './carrito.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { importe } from '../shell/numeros.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { ficha } from '../shell/sending/guardados.vistas.ts';
import { crearVista } from '../shell/vista.ts';
import { cabe, cabecera, vacia } from '../shell/vistas.ts';
import { leerLineas } from './carrito.reglas.ts';
import { carritos_abrir, carritos_listar, type Guardado } from './carritos.datos.ts';
import { ajeno } from './lugar.ts';

const ir_carrito = (id: number): void => irA(`catalogo?${id}`);

/** `lugar` tells where a cart can be used, when that isn't here. */
type Mostrado = Guardado & { lugar?: string | undefined };

const vista = crearVista<{ carritos: Mostrado[] }>(
  'v_carritos',
  ({ estado: { carritos } }) => html`
  <section id="v_carritos" class="vista">
    ${cabecera('Carritos de compra', {
      controles: html`<span id="num_carritos" class="cuenta">${carritos.length || '--'}</span>`,
    })}
    <main id="lista_carritos" class="contenido fichas">
      ${
        carritos.length
          ? carritos.map(({ id, cliente, subtotal, piezas, lugar }) =>
              ficha(
                [
                  ['Referencia', cliente],
                  ['Subtotal', cabe(importe(subtotal, 'MN'))],
                  ['Piezas', piezas],
                  ...(lugar ? [['Es de', lugar] satisfies [string, string]] : []),
                ],
                () => ir_carrito(id),
              ),
            )
          : vacia('Sin registros')
      }
    </main>
  </section>
`,
);

pantalla(html``, async () => {
  modulos_reg_navegacion('carrit_compra');
  const una = vista.abrir({ carritos: [] });
  const listar = async () => {
    const carritos = await leido(carritos_abrir().then(carritos_listar));
    if (!carritos) return;
    una.poner({
      carritos: carritos.map((uno) => ({ ...uno, lugar: ajeno(leerLineas(uno.productos)?.lugar) })),
    });
  };
  await listar();
  // The cart that was opened from here may have changed since, and the way back shows this page as it was.
  alEvento('reanudar', listar);
});
