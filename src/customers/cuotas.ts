import './cuotas.css';
import { html, nothing } from 'lit-html';
import { type Codigo, monedasEmpresa, nombreMoneda, otraMoneda } from '../shell/company/monedas.datos.ts';
import { divisas } from '../shell/numeros.ts';
import { noCargado, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { tiempo } from '../shell/tiempo.ts';
import { crearVista } from '../shell/vista.ts';
import { cabe, dato } from '../shell/vistas.ts';
import { type Cuota, cuotasAbiertas } from './cuotas.datos.ts';
import { luz } from './cuotas.reglas.ts';

function tarjeta({ documento, referencia, vence, saldo, moneda }: Cuota, monedas?: Codigo[]) {
  const [color, estado] = luz(vence, tiempo.fecha(new Date())) ?? [];
  return html`
    <dl class="tarjeta cuota">
      ${dato('Doc.', documento)} ${dato('Referencia', referencia)}
      ${dato('Fecha vence', html`${vence || '—'}${estado ? html`<span class="luz ${color}">${estado}</span>` : nothing}`)}
      ${dato('Valor', html`<strong>${cabe(divisas(saldo))} <small>${nombreMoneda(moneda, monedas)}</small></strong>`)}
    </dl>
  `;
}

interface Deuda {
  /** The customer's code with the company, and its name. */
  cliente: string;
  nombre: string;
  leido: boolean;
  /** Missing until the server has told them. */
  cuotas?: Cuota[];
  /** The company's currencies, once somebody needs their names. */
  monedas?: Codigo[];
}

const vista = crearVista<Deuda>('modctas_x_cob_detal', ({ estado }) =>
  vistaDetalle({
    id: 'modctas_x_cob_detal',
    idTitulo: 'modcts_x_c_label',
    titulo: estado.nombre,
    volver: () => vista.cerrar(),
    ids: { contenido: 'modctas_x_c_pestanas', pagina: 'modctas_x_c_pagina', boton: '' },
    pestanas: [
      [
        'Facturas',
        html`<h2 class="titulo-seccion">Facturas</h2>
          <div id="facturas">
            ${estado.cuotas ? tarjetas(estado.cuotas.map((una) => tarjeta(una, estado.monedas))) : noCargado(estado.leido, () => abrirCuotas(estado.cliente, estado.nombre))}
          </div>`,
      ],
    ],
  }),
);

/** Shows what a customer still owes, over the list. */
export async function abrirCuotas(cliente: string, nombre: string): Promise<void> {
  const una = vista.abrir({ cliente, nombre, leido: false });
  const cuotas = await una.esperar(cuotasAbiertas(cliente));
  una.poner({ cuotas, leido: true });
  // Few owe in another currency than the company's first, and nobody waits for its name.
  if (cuotas?.some(({ moneda }) => otraMoneda(moneda)))
    una.poner({ monedas: await monedasEmpresa({ callada: true }) });
}
