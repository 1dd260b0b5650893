import { html } from 'lit-html';
import { fragmento, porId } from '../shell/fragmento.ts';
import { parametro } from '../shell/pagina.ts';
import { sentencia } from '../shell/sentencia.ts';
import { modcliente } from './modcliente.ts';

/** A form that picks its customer as orders do: of the own salesman, and none whose orders are blocked. */
function elegir(div: string) {
  modcliente.fn.iniciar({
    modo: 1,
    div,
    sql_add: sentencia`AND SALESMAN = ${parametro('vendedor') ?? 'V02'}`,
    clnt_inactivo: sentencia`AND Inactivo = FALSE`,
    modulo: 'pedidos',
    callback({ datos }) {
      if (datos.c13 === 'true') return;
      (porId('elegido') as HTMLElement).textContent = JSON.stringify(datos);
      modcliente.aux.atras();
    },
  });
}

document.body.append(
  fragmento(html`
    <main id="v_pedido_nuevo" class="vista" class="contenido">
      <button @click=${() => elegir('v_pedido_nuevo')}>Cliente del pedido</button>
      <button @click=${() => elegir('otra')}>Cliente de otro documento</button>
      <pre id="elegido"></pre>
    </main>
  `),
);
