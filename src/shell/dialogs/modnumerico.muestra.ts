import { html } from 'lit-html';
import { elemento, fragmento } from '../fragmento.ts';
import { calificar, teclearNumero, teclearTexto } from './modnumerico.ts';

const aceptados = elemento(html`<ul id="aceptados"></ul>`);
const anotar = (texto: unknown) => aceptados.append(elemento(html`<li>${texto ?? 'nada'}</li>`));

const numerico = (nombre: string, inicio: string | number, unidad: string, modo = '') => html`
  <button
    class="secundario"
    @click=${async () => anotar(await teclearTexto({ inicio, unidad, modo, revisar: (numero) => (numero > 1000 ? 'Es demasiado.' : undefined) }))}
  >
    ${nombre}
  </button>
`;

const notas = 'A,B,C-,D,E,F,Primera,Segunda,Rechazo exportación,10,11,12,13,14,15,16,17,18,19,20,21'.split(
  ',',
);
const conNotas = (cuantas: number) => html`
  <button
    class="secundario"
    @click=${async () => anotar(await calificar('B', 'Calificación', notas.slice(0, cuantas)))}
  >
    ${cuantas} notas
  </button>
`;

async function pedirVarios(): Promise<void> {
  for (const nombre of ['Arroz blanco súper extra Don Mateo 1 kg', 'Lenteja Don Mateo 500 g']) {
    const numero = await teclearNumero({
      inicio: 1,
      nombre,
      unidad: 'PZA',
      modo: 'cont_fisico',
      revisar: (cuantos) => (cuantos > 500 ? 'Solo quedan 500.' : undefined),
    });
    anotar(`${nombre}: ${numero ?? 'nada'}`);
  }
}

document.body.append(
  fragmento(html`
    <main class="contenido" style="display: grid; align-content: start; gap: 8px; padding: 16px">
      ${numerico('Pedido', 0, 'CAJAS', 'pedidos_sin_decimal')}
      ${numerico('Conteo', '12', 'Pedido: 1,250.00\nKILOGRAMOS', 'cont_fisico')}
      ${numerico('Cobro', '1250.75', '')} ${conNotas(6)} ${conNotas(21)}
      <button class="secundario" @click=${pedirVarios}>Varios</button> ${aceptados}
    </main>
  `),
);
