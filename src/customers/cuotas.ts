import './cuotas.css';
import { html } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { conEspera } from '../shell/espera.ts';
import { elemento, escribir, fragmento, porId } from '../shell/fragmento.ts';
import { divisas } from '../shell/numeros.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { vistaDetalle } from '../shell/record/detalle.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { type Cuota, cuotasAbiertas } from './cuotas.datos.ts';
import { luz } from './cuotas.reglas.ts';

const abierta = apertura();

const luces = { roja: 'Vencida', amarilla: 'Vence pronto', verde: 'Al día' };

function tarjeta({ c1, c3, c4, c5 }: Cuota) {
  const color = luz(c3, tiempo.fecha(new Date()));
  return html`
    <dl class="tarjeta cuota">
      ${dato('Doc.', c5)} ${dato('Referencia', c1)}
      ${dato('Fecha vence', html`${c3}<span class="luz ${color}" role="img" aria-label=${luces[color]}></span>`)}
      ${dato('Valor', html`<strong>${divisas(c4)} <small>${sesion.leer('nombre_moneda1')}</small></strong>`)}
    </dl>
  `;
}

/** Shows what a customer still owes, in place of the list. */
export async function abrirCuotas(cliente: string, nombre: string, volver: () => void): Promise<void> {
  if (!porId('modctas_x_cob_detal'))
    document.body.append(
      elemento(
        vistaDetalle({
          id: 'modctas_x_cob_detal',
          idTitulo: 'modcts_x_c_label',
          volver,
          ids: { contenido: 'modctas_x_c_pestanas', pagina: 'modctas_x_c_pagina', boton: '' },
          pestanas: [
            [
              'Facturas',
              html`<h2 class="titulo-seccion">Facturas</h2><div id="facturas" class="tarjetas"></div>`,
            ],
          ],
        }),
      ),
    );
  const vigente = abierta.abrir();
  const facturas = porId('facturas') as HTMLElement;
  facturas.replaceChildren();
  escribir('modcts_x_c_label', nombre);
  verVista('modctas_x_cob_detal');
  const cuotas = await conEspera(() => cuotasAbiertas(cliente));
  if (!cuotas || !vigente()) return;
  facturas.replaceChildren(fragmento(cuotas.length ? html`${cuotas.map(tarjeta)}` : vacia('Sin registros')));
}

export function cerrarCuotas(): void {
  abierta.cerrar();
  cerrarVista('modctas_x_cob_detal');
}
