import { html, nothing } from 'lit-html';
import { Ban } from 'lucide';
import { otraMoneda } from '../shell/company/monedas.datos.ts';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { importe } from '../shell/numeros.ts';
import { nombreZona } from '../shell/record/zonas.ts';
import { cabe } from '../shell/vistas.ts';
import type { FilaCliente } from './modcliente.datos.ts';

/** How a row is shown: with the balance where money is collected, with the blocked mark where orders are taken. */
export interface Uso {
  cobros: boolean;
  pedidos: boolean;
}

const bloqueado = (cliente: FilaCliente, { pedidos }: Uso) =>
  pedidos && cliente.bloqueado
    ? html`<span class="bloqueado" role="img" aria-label="Pedidos bloqueados">${icono(Ban)}</span>`
    : nothing;

const saldo = (cliente: FilaCliente) => importe(cliente.saldo, otraMoneda(cliente.moneda));

function lugar({ pais, estado }: FilaCliente): [etiqueta: string, valor: string] {
  if (estado) return ['Estado', nombreZona(pais, estado) ?? estado];
  return pais ? ['País', nombreZona(pais) ?? pais] : ['Localización', 'Sin asignar'];
}

export const filaListado = (cliente: FilaCliente, uso: Uso) => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', cliente.codigo)} ${renglon('Nombre', html`<strong>${cliente.nombre}</strong>`)}
      ${renglon('Fiscal', cliente.identificacion)} ${renglon(...lugar(cliente))}
      ${uso.cobros ? renglon('Valor', html`<strong class="cantidad">${cabe(saldo(cliente))}</strong>`) : nothing}
    </dl>
    ${uso.cobros ? nothing : bloqueado(cliente, uso)}
  </div>
`;

export const filaIndice = (cliente: FilaCliente, uso: Uso) => html`
  <div class="ficha nombre">
    <div class="datos">${cliente.nombre}</div>
    ${bloqueado(cliente, uso)}
  </div>
`;

export const filaMiniatura = (cliente: FilaCliente, uso: Uso) => html`
  <div class="ficha">
    ${celdaMiniatura('C', cliente.codigo, 'grande')}
    <div class="datos">
      <strong>${cliente.codigo}</strong>
      <p>${cliente.nombre}</p>
      ${uso.cobros ? html`<p class="cantidad">${cabe(saldo(cliente))}</p>` : nothing}
    </div>
    ${uso.cobros ? nothing : bloqueado(cliente, uso)}
  </div>
`;
