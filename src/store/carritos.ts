import './carrito.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { importe } from '../shell/numeros.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { ficha } from '../shell/sending/guardados.vistas.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { cabe, cabecera, vacia } from '../shell/vistas.ts';
import { esDe, leerLineas } from './carrito.reglas.ts';
import { carritos_abrir, carritos_listar, type Guardado } from './carritos.datos.ts';
import { ajeno, aqui } from './lugar.ts';

const ir_carrito = (id: number): void => irA(`catalogo?${id}`);

/** `lugar` tells where a cart can be used, when that isn't here, and `moneda` what its prices are in. */
type Mostrado = Guardado & { lugar?: string | undefined; moneda?: string | undefined };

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
          ? carritos.map(({ id, cliente, subtotal, piezas, lugar, moneda }) =>
              ficha(
                [
                  ['Referencia', cliente],
                  ['Subtotal', cabe(importe(subtotal, moneda))],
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
      carritos: carritos.map((uno) => {
        const { lugar, lineas = [] } = leerLineas(uno.productos) ?? {};
        const deEmpresa = !lugar || esDe({ ...lugar, sucursal: '' }, aqui());
        // Another company may have another currency, which its lines name.
        const moneda = deEmpresa ? sesion.leer('QS_MON') || 'MN' : lineas[0]?.moneda;
        return { ...uno, lugar: ajeno(lugar), moneda };
      }),
    });
  };
  await listar();
  // The cart that was opened from here may have changed since, and the way back shows this page as it was.
  alEvento('reanudar', listar);
});
