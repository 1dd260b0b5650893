import { html, nothing } from 'lit-html';
import { Ban } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { divisas } from '../shell/numeros.ts';
import { nombreZona } from '../shell/record/zonas.ts';
import { cabe } from '../shell/vistas.ts';
import type { FilaCliente } from './modcliente.datos.ts';

/** How a row is shown: with the balance where money is collected, with the blocked mark where orders are taken. */
export interface Uso {
  cobros: boolean;
  pedidos: boolean;
}

const bloqueado = ({ c13 }: FilaCliente, { pedidos }: Uso) =>
  pedidos && c13 === 'true'
    ? html`<span class="bloqueado" role="img" aria-label="Pedidos bloqueados">${icono(Ban)}</span>`
    : nothing;

const saldo = ({ c9 }: FilaCliente) => `$ ${divisas(c9)}`;

function lugar({ c6, c7 }: FilaCliente): [etiqueta: string, valor: string] {
  if (c7) return ['Estado', nombreZona(c6, c7) ?? c7];
  return c6 ? ['Pais', nombreZona(c6) ?? c6] : ['Localización', 'Sin asignar'];
}

export const filaListado = (cliente: FilaCliente, uso: Uso) => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', cliente.c1)} ${renglon('Nombre', html`<strong>${cliente.c2}</strong>`)}
      ${renglon('Fiscal', cliente.c3)} ${renglon(...lugar(cliente))}
      ${uso.cobros ? renglon('Valor', html`<strong class="cantidad">${cabe(saldo(cliente))}</strong>`) : nothing}
    </dl>
    ${uso.cobros ? nothing : bloqueado(cliente, uso)}
  </div>
`;

export const filaIndice = (cliente: FilaCliente, uso: Uso) => html`
  <div class="ficha nombre">
    <div class="datos">${cliente.c2}</div>
    ${bloqueado(cliente, uso)}
  </div>
`;

export const filaMiniatura = (cliente: FilaCliente, uso: Uso) => html`
  <div class="ficha">
    ${celdaMiniatura('C', cliente.c1, 'grande')}
    <div class="datos">
      <strong>${cliente.c1}</strong>
      <p>${cliente.c2}</p>
      ${uso.cobros ? html`<p class="cantidad">${saldo(cliente)}</p>` : nothing}
    </div>
    ${uso.cobros ? nothing : bloqueado(cliente, uso)}
  </div>
`;
