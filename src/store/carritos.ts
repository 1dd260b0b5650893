import './carrito.css';
import { html } from 'lit-html';
import { divisas } from '../shell/numeros.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { ficha } from '../shell/sending/guardados.vistas.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { carritos_abrir, carritos_listar, type Guardado } from './carritos.datos.ts';

const ir_carrito = (id: number): void => irA(`catalogo?${id}`);

const vista = crearVista<{ carritos: Guardado[] }>(
  'v_carritos',
  ({ estado: { carritos } }) => html`
  <section id="v_carritos" class="vista">
    ${cabecera('Carritos de compra', {
      controles: html`<span id="num_carritos" class="cuenta">${carritos.length || '--'}</span>`,
    })}
    <main id="lista_carritos" class="contenido fichas">
      ${
        carritos.length
          ? carritos.map(({ id, cliente, subtotal, piezas }) =>
              ficha(
                [
                  ['Referencia', cliente],
                  ['Subtotal', `${divisas(subtotal)} MN`],
                  ['Piezas', piezas],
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
  const carritos = await leido(carritos_abrir().then(carritos_listar));
  una.poner({ carritos: carritos ?? [] });
});
