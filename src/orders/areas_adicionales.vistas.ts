import { html, type TemplateResult } from 'lit-html';
import { Check } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { cabecera } from '../shell/vistas.ts';
import type { CampoAdicional } from './areas_adicionales.ts';

interface Acciones {
  atras(): void;
  calcular(campo: string): void;
  guardar_areas_adic(): void;
}

const numero = (id: string, etiqueta: string, a: Acciones) => html`
  <label class="campo">
    <span>${etiqueta}</span>
    <input id=${id} inputmode="decimal" autocomplete="off" @input=${() => a.calcular(id)} />
  </label>
`;

export const vistaAreas = (a: Acciones): TemplateResult => html`
  <section id="v_pedidos_areas_adi" class="vista" hidden>
    ${cabecera('Datos adicionales', { volver: a.atras })}
    <main class="contenido">
      <div class="formulario">
        <p class="referencia"><span>Precio de referencia</span><strong id="pd_prec_refer" class="moneda"></strong></p>
        <div class="pareja">
          ${numero('pn_soli', 'Precio solicitado', a)} ${numero('pn_desc_sol', 'Descuento solicitado %', a)}
        </div>
        <label class="campo"><span>Motivo</span><input id="pn_mot_sol" autocomplete="off" /></label>
        <div id="tab_areas" class="formulario"></div>
        <button class="enviar" @click=${a.guardar_areas_adic}>${icono(Check)}Guardar</button>
      </div>
    </main>
  </section>
`;

export const filaCampo = (
  { NumCampo, Referencia, Obligatorio, Consulta }: CampoAdicional,
  n: number,
  valor: string,
): TemplateResult => html`
  <label class="campo">
    <span>${Referencia}${Obligatorio || Consulta ? ' *' : ''}</span>
    <input id="nomb_der${n}" name=${NumCampo} autocomplete="off" .value=${valor} />
  </label>
`;
