import { html } from 'lit-html';
import { elemento, fragmento, porId } from '../fragmento.ts';
import { modnumerico, teclearNumero } from './modnumerico.ts';

const { vars, fn } = modnumerico;
const aceptados = elemento(html`<ul id="aceptados"></ul>`);

/** Takes a value as a screen does, and leaves the keypad open when it is too much. */
function tomar(pantalla: string, cerrar: () => void): void {
  const texto = porId(pantalla)?.textContent ?? '';
  if (Number(texto) > 1000) return;
  aceptados.append(elemento(html`<li>fila ${vars.num}: "${texto}"</li>`));
  cerrar();
}

const numerico = (nombre: string, inicio: string | number, unidad: string, modo?: string) => html`
  <button
    class="secundario"
    @click=${() => fn.iniciar(inicio, 4, () => tomar('modnumericototal', fn.ocultar), unidad, modo)}
  >
    ${nombre}
  </button>
`;

const notas = 'A,B,C-,D,E,F,Primera,Segunda,Rechazo exportación,10,11,12,13,14,15,16,17,18,19,20,21'.split(
  ',',
);
const calificar = (cuantas: number) => html`
  <button
    class="secundario"
    @click=${() =>
      fn.inicia_calif(
        'B',
        3,
        () => tomar('modcalifictotal', fn.ocultar_calif),
        'Calificación',
        notas.slice(0, cuantas),
      )}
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
    aceptados.append(elemento(html`<li>${nombre}: ${numero ?? 'nada'}</li>`));
  }
}

document.body.append(
  fragmento(html`
    <main class="contenido" style="display: grid; align-content: start; gap: 8px; padding: 16px">
      ${numerico('Pedido', 0, 'CAJAS', 'pedidos_sin_decimal')}
      ${numerico('Conteo', '12', 'Pedido: 1,250.00\nKILOGRAMOS', 'cont_fisico')}
      ${numerico('Cobro', '1250.75', '')} ${calificar(6)} ${calificar(21)}
      <button class="secundario" @click=${pedirVarios}>Varios</button> ${aceptados}
    </main>
  `),
);
