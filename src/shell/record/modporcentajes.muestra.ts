import { html } from 'lit-html';
import { Camera } from 'lucide';
import { fragmento } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { modporcentajes } from './modporcentajes.ts';

const valores = [0, 25, 150, -10, Number.NaN, Number.POSITIVE_INFINITY];
document.body.append(
  fragmento(html`
    <main class="contenido" style="display: flex; flex-wrap: wrap; gap: 16px; padding: 16px">
      ${valores.map((valor) => html`<div id="valor${valor}">Cargando...</div>`)}
      <div id="repetido"></div>
      <div id="con-icono">${icono(Camera)}</div>
    </main>
  `),
);
for (const valor of valores) modporcentajes.fn.porcentaje(valor, `valor${valor}`);
for (const valor of [40, 41])
  for (const id of ['repetido', 'con-icono']) modporcentajes.fn.porcentaje(valor, id);
